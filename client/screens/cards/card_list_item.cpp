/*
 * Fills a list entry with a card's name, level and picture. The Setup overloads that take
 * arguments differ in where the card comes from: the definitions, the player's collection or the
 * caller. Each stores it in m_cardTemplate, warns when it is null, and ends in the Setup without
 * arguments, which draws from that pointer. The entry does not own the card, so the template has
 * to outlive its use here.
 */
#include "client/screens/cards/card_list_item.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardBaseUIItem, Component, m_elementName, m_elementIcon, m_level);

void CardBaseUIItem::Setup(const std::string& cardId, int level) {
  m_cardTemplate = SDK::Core::Instance()->CardDef()->GetCardTemplate(cardId, level);
  if (!m_cardTemplate) {
    Logger::LogWarning("Unable to configure card asset. card with name [{}{}] not found", cardId, level);
  }
  Setup();
}

void CardBaseUIItem::Setup(const std::string& cardId) {
  m_cardTemplate = SDK::SignedInUser().CardCollection().GetCurrentlyOwnedCardTemplate(cardId);
  if (!m_cardTemplate) Logger::LogWarning("Unable to configure card asset. card with name [{}] not found", cardId);
  Setup();
}

void CardBaseUIItem::Setup(const SDK::CardTemplate* card) {
  m_cardTemplate = card;
  if (!card) Logger::LogWarning("Unable to configure card asset. card not found");
  Setup();
}

void CardBaseUIItem::Setup() {
  // Both steps are virtual, so a subclass can change the labels or the picture alone.
  SetupUI();
  ConfigureElementIcon();
}

void CardBaseUIItem::SetupUI() {
  SetText(m_level, "Lvl " + (m_cardTemplate ? std::to_string(m_cardTemplate->Level()) : ""));
  SetText(m_elementName, m_cardTemplate ? m_cardTemplate->Data().displayName : "");
}

void CardBaseUIItem::ConfigureElementIcon() {
  // The asset lookup needs a card, and an entry without a picture can skip it.
  if (!m_elementIcon || !m_cardTemplate) return;
  const auto assets = UnityCore::Instance()->GetCardAssets(*m_cardTemplate);
  // Without assets the icon keeps the sprite it has.
  if (!assets) return Logger::LogError("Coudln't find sprite for cardTemplate: {}", m_cardTemplate->CardName());
  m_elementIcon->sprite = assets->uiImage;
}

DEFINE_FIELDS(CardMatchUIItem, Component, m_cardUIItem);

}  // namespace Kalvon::ZarnVorda
