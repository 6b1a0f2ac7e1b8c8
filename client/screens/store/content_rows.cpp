/*
 * Fills rows of text and icon for the contents of a bundle, for prices and for limits. An
 * ItemGroup copies a row prefab for each line it is given and picks the ItemText setter by the
 * line's type. ZarnItemGroup does the same with a CurrencyText row, whatever the type. The setters
 * end in one of the SetIcon overloads or hide the icon.
 */
#include "client/screens/store/content_rows.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/bundles.h"
#include "sdk/gamedata/saturate.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ItemText, Component, _label, _icon);

void ItemText::SetValueCurrency(std::string_view id, int amount) {
  // Zero and negative amounts take this way too, so no icon is looked up for them.
  if (amount < 1) return SetFree();
  _label->text = std::to_string(amount);
  SetIcon(fmt::format("currency{}", id), false);
}

void ItemText::SetValueCard(std::string_view id, int amount) {
  if (amount < 1) return SetFree();
  _label->text = std::to_string(amount);
  SetIcon(id, true);
}

void ItemText::SetValue(int amount, std::string_view value) {
  _label->text = fmt::format("{} x {}", amount, value);
  SetIcon(value, false);
}

void ItemText::SetFree() {
  _label->text = ZarnLoc::GetTranslationOrDefault("FREE!");
  _icon->SetActive(false);
}

// A card's icon comes from its asset, found by id; other ids name a sprite directly.
void ItemText::SetIcon(std::string_view id, bool isCard) {
  if (!isCard) return SetIcon(CardsUtils::GetSprite(id));
  const engine::Asset<CardAssets> card = Ref(UnityCore::Instance())->CardAssets()->GetAsset(id);
  SetIcon(card ? card->uiImage : nullptr);
}

void ItemText::SetIcon(engine::Asset<Sprite> sprite) {
  _icon->sprite = std::move(sprite);
  _icon->SetActive(true);
}

// It puts the message in front of the text already there, so the label must be written first. A
// blank message changes nothing.
void ItemText::SetMessage(std::string_view message) {
  if (!base::IsBlank(message)) _label->text = fmt::format("{} {}", base::Trim(message), _label->text);
}

void ItemText::SetCounter(int count, int max, engine::Asset<Sprite> icon, std::string_view messageAvailable,
                          std::string_view messageNotAvailable) {
  // With 3 used of 5 the label reads "2/5"; with 7 used of 5 it reads "0/5" and not "-2/5".
  const int left = std::max(max - count, 0);  // the limit may have been lowered since
  _label->text = fmt::format("{}/{}", left, max);
  SetMessage(left > 0 ? messageAvailable : messageNotAvailable);
  left > 0 ? _icon->SetActive(false) : SetIcon(std::move(icon));
}

DEFINE_FIELDS(ItemGroup, Component, m_items, m_prefabItem, m_nameLabel);

void ItemGroup::Initialized(const SDK::BundleContentDefinition& line) {
  m_nameLabel->text = line.itemType;
  ItemText& row = *Ref(engine::Copy(*m_prefabItem, m_items).GetBelow<ItemText>(true));
  // The quantity is brought into the range of int, which the row setters take.
  const int quantity = SDK::Saturate(line.quantity);
  if (line.itemType == "currency") return row.SetValueCurrency(line.itemId, quantity);
  if (line.itemType == "card") return row.SetValueCard(line.itemId, quantity);
  row.SetValue(quantity, line.itemId);
}

DEFINE_FIELDS(ZarnItemGroup, ItemGroup, m_prefabCurrencyText);

void ZarnItemGroup::Initialized(const SDK::BundleContentDefinition& line) {
  m_nameLabel->text = line.itemType;
  engine::Copy(*m_prefabCurrencyText, m_items).SetValue(line.itemId, SDK::Saturate(line.quantity));
}

}  // namespace Kalvon::ZarnVorda
