/*
 * Compares two cards of one role. Choosing the first card rebuilds the stat rows and the list of
 * candidates, and the head of that list becomes the second card; the tab's cells and the arrows
 * then change only the second. Each choice is raised as an event, to which the views of that side
 * are connected on waking. The cells of the tab are made by a routine that reads the list bit by
 * bit, so SelectCard has to set the first card before InstatiateCards is called.
 */
#include "client/screens/cards/card_compare.h"

#include "client/screens/cards/card_info_popup.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/compare_sides.h"
#include "client/screens/cards/deck_builder.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/fade_background.h"
#include "game/analytics/card_analytics.h"
#include "sdk/analytics/analytics.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

// Not until none is left: one may refuse to close.
void CloseOpenPopups() {
  constexpr int kMostPopups = 4;
  for (int i = 0; i < kMostPopups; ++i) FadeBackgroundUI::CloseLastPopupInStack();
}

}  // namespace

void ZarnCardCompareInfo::CardCompareItem::Describe(engine::Fields& fields) {
  fields("cardHeader, cardSpecialAbility, cardStatus", cardHeader, cardSpecialAbility, cardStatus);
}

DEFINE_FIELDS(ZarnCardCompareInfo, MonoSingleton, m_root, m_canvasGroup, m_delayOnLoadCollectionCards, m_card1, m_card2,
              m_statsParent, m_statPrefab, m_previousCardBtn, m_nextCardBtn, m_closeBtn, m_selectableItemPrefab,
              m_selectableCardToBeFound);

void ZarnCardCompareInfo::OnSingletonAwake() {
  m_cardsCollectionPool = SelectableItemBasePool(m_selectableItemPrefab);
  m_cardsNotFoundPool = SelectableItemBasePool(m_selectableCardToBeFound);
  Connect(m_card1, SelectedFirstCardEvent);
  Connect(m_card2, SelectedSecondCardEvent);
  OnTap(m_nextCardBtn, *this, [this] { Next(); });
  OnTap(m_previousCardBtn, *this, [this] { Previous(); });
  OnTap(m_closeBtn, *this, [this] { Hide(); });
}

// The side is captured by value, so the listener holds its own references. Each of its three views
// may be missing.
void ZarnCardCompareInfo::Connect(const CardCompareItem& side, Event<const ZarnCardTemplate&>& selected) {
  selected.Add(*this, [side](const ZarnCardTemplate& card) {
    if (side.cardSpecialAbility) side.cardSpecialAbility->SetSelectedCard(card);
    if (side.cardStatus) side.cardStatus->SetSelectedCard(card);
    if (side.cardHeader) side.cardHeader->SetSelectedCard(card);
  });
  if (side.cardStatus) {
    side.cardStatus->ClickedUseButton.Add(*this, [this](const auto& card) { ClickedUseButton(card); });
  }
}

// ---- The two cards

void ZarnCardCompareInfo::SelectCard(const SDK::CardTemplate* card, bool isFirstCard, bool updateStats) {
  if (isFirstCard) {
    // This calls SelectCard again for the second card, with updateStats false, so that the stats
    // are compared once, below, when both cards are set.
    SelectFirstCard(card);
  } else {
    // An empty list gives null here. No event is raised then, and UpdateStats returns early.
    m_secondCard = ZarnCardTemplate::Of(card);
    if (m_secondCard) SelectedSecondCardEvent.Raise(*m_secondCard);
  }
  if (updateStats) UpdateStats();
}

void ZarnCardCompareInfo::SelectFirstCard(const SDK::CardTemplate* card) {
  m_firstCard = ZarnCardTemplate::Of(card);
  if (m_firstCard) SelectedFirstCardEvent.Raise(*m_firstCard);
  engine::DestroyChildren(*m_statsParent);
  m_stats.clear();
  // One row for each stat of the first card. The rows start hidden, and UpdateStats shows them
  // once there are values for both cards.
  for (const CardStatInfoDefinition& stat : CardStatInfoUtil::OfCard(card, "ZarnCardCompareInfo.CreateStats")) {
    m_stats.push_back(engine::Copy(*m_statPrefab, m_statsParent));
    m_stats.back()->SetUnitAttribute(stat.skill);
    m_stats.back()->SetActive(false);
  }
  ListCardsToCompare();
  m_currentListIdx = 0;
  SelectCard(m_cardsToCompare.empty() ? nullptr : m_cardsToCompare.front(), false, false);
}

// A card without unit attributes matches nothing, not even another such card, and without a first
// card the answer is false for all.
bool ZarnCardCompareInfo::IsSameRole(const ZarnCardTemplate& card) const {
  const UnitAttributes *first = CardsUtils::GetAttributes(m_firstCard), *other = card.GetUnitAttributes();
  return first && other && first->Role() == other->Role();
}

void ZarnCardCompareInfo::ListCardsToCompare() {
  SDK::CardTemplates owned = SDK::SignedInUser().CardCollection().GetOwnedCardTemplate();
  SDK::CardTemplates others = CardsUtils::GetCardsNotInCollection();
  std::erase_if(others, [](const SDK::CardTemplate* card) { return !CardsUtils::CanBeFound(*card); });
  // Both sorts are stable, so equal cards keep the order in which they came: levels 3, 5, 3 become
  // 5, 3, 3 with the two 3s unswapped.
  std::ranges::stable_sort(owned, std::greater{}, &SDK::CardTemplate::Level);
  std::ranges::stable_sort(others, {}, [](const SDK::CardTemplate* card) { return card->Data().stadium; });
  m_cardsToCompare.clear();
  for (const SDK::CardTemplates& group : {owned, others}) {
    for (const SDK::CardTemplate* each : group) {
      const ZarnCardTemplate* card = ZarnCardTemplate::Of(each);
      // IsSameRole has to stand before the comparison of names: it is false when there is no first
      // card, and so keeps m_firstCard from being dereferenced.
      if (card && IsSameRole(*card) && card->CardName() != m_firstCard->CardName()) m_cardsToCompare.push_back(card);
    }
  }
}

void ZarnCardCompareInfo::UpdateStats() {
  if (!m_firstCard || !m_secondCard) return;
  // Recorded for each pair that is compared, so stepping through the list with the arrows sends an
  // event at every step.
  ZarnDiveAnalytics::RecordEventCardCompared(*m_firstCard, *m_secondCard);
  const std::optional<CardStats> first = ExtractStats(StatsExtractor, m_firstCard);
  if (!first) return;
  const CardStats second = StatsExtractor(m_secondCard);
  // Values are paired by their position, not by key, and the shortest list sets the end: 6 rows
  // with 6 and 5 values fill the first 5 rows.
  for (std::size_t i = 0; i < std::min({m_stats.size(), first->size(), second.size()}); ++i) {
    m_stats[i]->SetActive(true);
    m_stats[i]->UpdateValue({(*first)[i].key, (*first)[i].value}, CardStatUIItem::Data(second[i].key, second[i].value));
  }
}

// ---- The popup's tab

void ZarnCardCompareInfo::InstatiateCards() {
  // A routine still at work would go on adding cells to the pools that are emptied here. The taps
  // go next, as they belong to the cells of the old list.
  Stop(m_filling);
  m_cellTaps.clear();
  for (SelectableItemBasePool* pool : {&m_cardsCollectionPool, &m_cardsNotFoundPool}) {
    pool->ResetPool();
    pool->RemoveUnusedItems(0);
  }
  m_filling = Run(InstantiateCardsInCompareTab());
}

Routine ZarnCardCompareInfo::InstantiateCardsInCompareTab() {
  const ZarnCardInfoPopUp* popup = ZarnCardInfoPopUp::Instance();
  const Ref<Rect> tab = popup ? popup->CompareTabContainer() : nullptr;
  if (!tab) co_return Logger::LogError("[ZarnCardCompareInfo.InstantiateCardsInCompareTab] Compare tab is null");
  co_await engine::NextFrame{};
  // Read by index, with the size asked anew at each pass, since SelectFirstCard can rebuild the
  // list while this routine is paused; an iterator would not survive that.
  for (int i = 0; i < std::ssize(m_cardsToCompare); ++i) {
    const ZarnCardTemplate* card = m_cardsToCompare[i];
    SelectableItemBasePool& pool = CardsUtils::IsOwned(*card) ? m_cardsCollectionPool : m_cardsNotFoundPool;
    SelectableItemBase& cell = pool.GetElement(tab->GetObject());
    cell.ChangeCard(card);
    // Two pools fill one container, and the index gives each cell the place of its card in the
    // list, whichever pool it came from.
    cell.GetObject().SetSiblingIndex(i);
    // The tap holds the card and not the index: its place is looked up when the tap comes, in the
    // list of that moment.
    m_cellTaps.push_back(cell.ItemSelectedEvent.Add([this, card](SelectableItemBase&) { SelectCardToCompare(card); }));
    pool.ShowElement(cell);
    co_await CardsUtils::PauseBetweenCells(m_delayOnLoadCollectionCards);
  }
  tab->SetAnchoredPosition(Vec2(0));
}

void ZarnCardCompareInfo::SelectCardToCompare(const SDK::CardTemplate* card) {
  const auto found = std::ranges::find(m_cardsToCompare, card);
  if (found != m_cardsToCompare.end()) return SelectCardToCompare(static_cast<int>(found - m_cardsToCompare.begin()));
  Logger::LogError(
      "[ZarnCardCompareInfo.SelectCardToCompare] Can't select card. Selected card couldn't be found in list to "
      "compare");
}

void ZarnCardCompareInfo::SelectCardToCompare(int index) {
  if (index < 0 || index >= std::ssize(m_cardsToCompare)) {
    return Logger::LogError("[ZarnCardCompareInfo.SelectCardToCompare] Can't select card. Index out of bounds");
  }
  // Stored after the check of bounds, so the index stays valid, and the arrows go on from the card
  // that was tapped.
  m_currentListIdx = index;
  SelectCard(m_cardsToCompare[index], false, true);
  Show();
}

// ---- The screen

void ZarnCardCompareInfo::Show() {
  constexpr float kFadeSeconds = 0.5f;
  m_root->SetActive(true);
  engine::FadeTo(*m_canvasGroup, 1, kFadeSeconds).SetEase(engine::Ease::OutExpo);
  SDK::Analytics::SendMenuNavEvent("card_compare_button", "card_compare");
}

void ZarnCardCompareInfo::Show(const SDK::CardTemplate* card) {
  Show();
  SelectCard(card, true, true);
}

void ZarnCardCompareInfo::Hide() {
  // A fade still running would go on raising the alpha after it is set to 0.
  engine::KillTweens(*m_canvasGroup);
  m_canvasGroup->alpha = 0;
  m_root->SetActive(false);
}

void ZarnCardCompareInfo::Step(int by) {
  const int count = std::ssize(m_cardsToCompare);
  if (count == 0) return;
  // Adding the count keeps the sum from falling below zero, where % in C++ would give a negative
  // index. With 5 cards, Previous from 0 gives (0 - 1 + 5) % 5 = 4, and Next from 4 gives 10 % 5 =
  // 0.
  m_currentListIdx = (m_currentListIdx + by + count) % count;
  SelectCard(m_cardsToCompare[m_currentListIdx], false, true);
}

// All that covers the deck page closes first: the card may have been opened from a profile or the stadium road.
void ZarnCardCompareInfo::ClickedUseButton(const ZarnCardTemplate& card) {
  Hide();
  if (CardInfoPopUp* popup = CardInfoPopUp::Instance()) popup->Hide();
  CloseOpenPopups();
  if (ZarnManageDeckUI* deck = ZarnManageDeckUI::Instance()) deck->EnterReplaceMode(card, "card_compare");
}

}  // namespace Kalvon::ZarnVorda
