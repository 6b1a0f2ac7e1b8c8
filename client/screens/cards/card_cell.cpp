/*
 * Shows a card in a cell: UpdateContent passes the template to the face, then to the copies bar,
 * then tells the badge to look again. The cell remembers the template that it showed last, and a
 * different one ends a running highlight and resets the input state. A cell that follows the
 * player updates its status when his data arrives, if he owns the card. The two small classes at
 * the end use the same path, one to whiten the archetype labels afterwards, the other to feed the
 * cell beside it.
 */
#include "client/screens/cards/card_cell.h"

#include "client/screens/cards/card_badge.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/copies_bar.h"
#include "client/ui/common/views.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/engine/services/localization.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnSelectableItem, SelectableItemBase, m_content, m_highlightPivot, m_onRewardsState, m_onStoreState,
              m_onProfileState, m_onChestRewardState, m_cardContent, m_cardsBar, m_useShortName, m_cardBadge,
              m_inputStateUI, m_isNotInCollectionVariant, m_followsPlayer);

void ZarnSelectableItem::OnWake() {
  engine::Localization::Changed().Add(*this, [this] { m_cardContent.OnLocalizationChange(); });
}

// Unlike a cell of the base, one that shows a card which the player has not got keeps it.
void ZarnSelectableItem::OnStart() {
  if (!m_followsPlayer) return;
  SDK::SignedInUser().UserDataReceivedEvent.Add(*this, [this] {
    if (m_currentCard && SDK::SignedInUser().CardCollection().HasCard(m_currentCard->CardName())) UpdateCardStatus();
  });
}

void ZarnSelectableItem::UpdateContent(const SDK::CardTemplate* shown, bool forceResetToDefaultState) {
  const ZarnCardTemplate* card = ZarnCardTemplate::Of(shown);
  // Null only renames the object: the return below leaves the face, the bar and the remembered
  // template as they were.
  GetObject().name = "SelectableItem_" + (card ? card->CardName() : "Empty");
  if (!card) return;
  // Templates are compared by pointer, so showing the same one again keeps a running highlight.
  // The first card of a cell resets nothing unless forced, as there is no last template yet.
  if (forceResetToDefaultState || (m_lastTemplate && m_lastTemplate != card)) {
    m_highlight.Kill();
    if (m_highlightPivot) m_highlightPivot->SetLocalScale(Vec3(1));
    ResetInputState();
  }
  m_currentCard = m_lastTemplate = card;
  m_cardContent.SetContent(card, m_useShortName);
  SetBar(*card);
  if (m_isNotInCollectionVariant) WhitenArchetypes();
  if (m_cardBadge) m_cardBadge->UpdateState();
}

// With 12 copies and a next level that costs 20, the bar gets the value 12 and the maximum 20. A
// card without a next cost has no level left to gain.
void ZarnSelectableItem::SetBar(const ZarnCardTemplate& card) {
  if (!m_cardsBar) return;
  if (const SDK::UpgradeRequirement* cost = card.NextUpgradeCost()) {
    m_cardsBar->SetValue(CardsUtils::GetCopies(card));
    m_cardsBar->SetMaxValue(cost->cardCount);
    m_cardsBar->SetAsNormalLevel();
  } else {
    m_cardsBar->SetAsMaxLevel();
  }
  if (m_hideCardBarAfterUpdate) HideCardBar();
}

void ZarnSelectableItem::HideCardBar() {
  if (m_cardsBar) m_cardsBar->SetIsBarVisible(false);
}

void ZarnSelectableItem::Hide(bool hide) {
  m_content->SetActive(!hide);
  if (m_cardsBar) m_cardsBar->SetIsBarVisible(!hide);
}

void ZarnSelectableItem::Highlight(bool highlight) {
  constexpr float kHighlightScale = 1.1f, kSeconds = 0.25f;
  if (!m_highlightPivot) return;
  // Stopped before the scale is read, so that the new tween starts from where the old one got to.
  m_highlight.Kill();
  const float scale = highlight ? kHighlightScale : 1;
  // No tween is made for a pivot that is already there: from 1.1 back to 1 the difference is 0.1
  // and it runs, from 1 to 1 it does not.
  if (std::abs(scale - m_highlightPivot->LocalScale().x) > 0.01f) {
    m_highlight = engine::ScaleTo(*m_highlightPivot, Vec3(scale), kSeconds).SetEase(engine::Ease::Linear);
  }
  if (!highlight) ResetInputState();
}

void ZarnSelectableItem::OnItemSelected() {
  if (auto* guide = FindTutorialHandler<IUpgradeCard>()) guide->SelectCard(GetObject().SiblingIndex());
  SelectableItemBase::OnItemSelected();
}

void ZarnSelectableItem::ResetInputState() {
  if (m_inputStateUI) m_inputStateUI->ResetToDefaultState();
}

void ZarnSelectableItem::WhitenArchetypes() {
  for (const Ref<Text>& label : m_cardContent.m_archetypes) label->colour = Colour{1, 1, 1, 1};
}

DEFINE_FIELDS(ZarnSelectableItemNotInCollection, ZarnSelectableItem);

// The wish to force a reset is dropped. The labels are whitened after the base has filled the
// face, because filling it paints them in the rarity's colour.
void ZarnSelectableItemNotInCollection::UpdateContent(const SDK::CardTemplate* card, bool) {
  ZarnSelectableItem::UpdateContent(card, false);
  WhitenArchetypes();
}

DEFINE_FIELDS(ZarnCardUIItem, CardBaseUIItem);

void ZarnCardUIItem::SetupUI() {
  if (m_cardTemplate) Ref(GetObject().Get<ZarnSelectableItem>())->UpdateContent(m_cardTemplate, false);
}

}  // namespace Kalvon::ZarnVorda
