#include "client/screens/cards/card_utils.h"

#include "client/app/core/app_core.h"
#include "client/ui/text/zarn_loc.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda::CardsUtils {

engine::Asset<Sprite> GetSprite(std::string_view id) {
  const auto* sprites = UnityCore::Instance() ? UnityCore::Instance()->SpriteCollection() : nullptr;
  return sprites ? sprites->GetAsset(id) : nullptr;
}

engine::Asset<Sprite> GetArchetypeBackground(const UnitAttributes& attributes, std::string_view rarity) {
  return GetSprite(fmt::format("{}_archetype_bg_{}", ZarnLoc::GetRole(attributes.Role()), rarity));
}

engine::Asset<Sprite> GetArchetypeBackground(const ZarnCardTemplate* card) {
  const UnitAttributes* attributes = card ? card->GetUnitAttributes() : nullptr;
  return attributes ? GetArchetypeBackground(*attributes, card->Data().rarity->name) : nullptr;
}

engine::Asset<Sprite> GetArchetypeIcon(const UnitAttributes& attributes) {
  return GetSprite(attributes.Archetype() + "_archetype_icon");
}

engine::Asset<Sprite> GetArchetypeIcon(const ZarnCardTemplate* card) {
  const UnitAttributes* attributes = card ? card->GetUnitAttributes() : nullptr;
  return attributes ? GetArchetypeIcon(*attributes) : nullptr;
}

engine::Asset<Sprite> GetPositionBackground(const ZarnCardTemplate* card) {
  return card ? GetSprite(card->Data().rarity->name + "_position_bg") : nullptr;
}

void ShowSprite(const Ref<Image>& image, engine::Asset<Sprite> sprite) {
  if (image && sprite) image->sprite = std::move(sprite);
}

}  // namespace Kalvon::ZarnVorda::CardsUtils
