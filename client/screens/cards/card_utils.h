#pragma once
// What many screens ask about a card.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class UnitAttributes;
class ZarnCardTemplate;

namespace CardsUtils {

// From the app's sprite collection; null for what that does not hold.
engine::Asset<Sprite> GetSprite(std::string_view id);
engine::Asset<Sprite> GetArchetypeBackground(const UnitAttributes& attributes, std::string_view rarity);
engine::Asset<Sprite> GetArchetypeBackground(const ZarnCardTemplate* card);
engine::Asset<Sprite> GetArchetypeIcon(const UnitAttributes& attributes);
engine::Asset<Sprite> GetArchetypeIcon(const ZarnCardTemplate* card);
engine::Asset<Sprite> GetPositionBackground(const ZarnCardTemplate* card);

void ShowSprite(const Ref<Image>& image, engine::Asset<Sprite> sprite);  // without either nothing changes

}  // namespace CardsUtils
}  // namespace Kalvon::ZarnVorda
