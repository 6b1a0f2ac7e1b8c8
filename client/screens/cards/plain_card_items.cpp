/*
 * Fills simple card views with text, icon and numbers. CardUIItem looks the card up again in the
 * player's collection by its name and sets its copies against the cost of the next level, while
 * CardAttributesUI prints the template it is given.
 */
#include "client/screens/cards/plain_card_items.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardUIItem, SelectableItemBase, m_elementName, m_elementIcon, m_level, m_amountBar, upgradableIndicator,
              defaultBarColor, upgradableColor);

// Only the name is used, so the level shown is that of the owned card and not of the template
// passed in. Null leaves the old content standing.
void CardUIItem::UpdateContent(const SDK::CardTemplate* card, bool) {
  if (card) Setup(card->CardName());
}

void CardUIItem::Setup(const std::string& cardId) {
  const SDK::CardTemplate* card = SDK::SignedInUser().CardCollection().GetCurrentlyOwnedCardTemplate(cardId);
  if (!card) return Logger::LogWarning("Unable to configure card asset. card with name [{}] not found", cardId);
  SetText(m_elementName, card->Data().displayName);
  SetText(m_level, fmt::format("Level {}", card->Level()));
  if (const auto assets = UnityCore::Instance()->GetCardAssets(*card)) {
    CardsUtils::ShowSprite(m_elementIcon, assets->uiImage);
  }

  // The cost is looked up under the level the card would reach, not its present one. With 12
  // copies and 20 required the bar keeps its default colour and the indicator is hidden; from 20
  // copies on both change.
  const auto* cost = card->Data().rarity->upgrade.GetUpgradeCost(CardsUtils::GetNextLevel(*card).Level());
  const int copies = CardsUtils::GetCopies(*card), required = cost ? cost->cardCount : 0;
  m_amountBar->SetMaxValue(required);
  m_amountBar->SetValue(copies);
  m_amountBar->SetMainLabelText(std::to_string(copies));
  m_amountBar->SetMaxLabelText(std::to_string(required));
  m_amountBar->SetColor(copies >= required ? upgradableColor : defaultBarColor);
  SetShown(upgradableIndicator, copies >= required);
}

DEFINE_FIELDS(CardAttributesUI, Component, m_image, m_elixirCost, m_cardCountText, m_levelText, m_backGround);

void CardAttributesUI::SetCardData(const SDK::CardTemplate* card) {
  SetText(m_elixirCost, card ? std::to_string(card->ManaCost()) : "");
  SetText(m_levelText, card ? std::to_string(card->Level()) : "");
  if (!card) SetText(m_cardCountText, "");
}

void CardAttributesUI::ShowExtraLabels(bool show) {
  SetShown(m_levelText, show);
  SetShown(m_cardCountText, show);
}

DEFINE_FIELDS(ZarnCardAssets, CardAssets, statsUIImage);

}  // namespace Kalvon::ZarnVorda
