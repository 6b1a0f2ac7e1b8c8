#pragma once
// Two cards of one position side by side. The first is the card of the open popup, whose Compare tab lists the others.

#include "client/app/core/singleton.h"
#include "client/screens/cards/card_stats.h"
#include "client/ui/controls/selectable_item.h"

namespace Kalvon::ZarnVorda {

class ZarnCardCompareCardHeader;
class ZarnCardCompareCardStatUIItem;
class ZarnCardCompareCardStatus;
class ZarnCardCompareSpecialAbility;
class ZarnCardTemplate;

class ZarnCardCompareInfo : public MonoSingleton<ZarnCardCompareInfo> {
  DECLARE_FIELDS();

 public:
  // A first card renews the list, and the list's first becomes the second card.
  void SelectCard(const SDK::CardTemplate* card, bool isFirstCard, bool updateStats);
  void InstatiateCards();  // fills the popup's tab in the next frame

  void Show();
  void Show(const SDK::CardTemplate* card);
  void Hide();
  void SelectCardToCompare(const SDK::CardTemplate* card);  // these two open the screen
  void SelectCardToCompare(int index);
  void Next() { Step(1); }
  void Previous() { Step(-1); }

  // Those that the player owns by falling level, then the others by stadium.
  const std::vector<const ZarnCardTemplate*>& CardsToCompare() const { return m_cardsToCompare; }
  bool IsSameRole(const ZarnCardTemplate& card) const;

  static void SetStatsExtractor(CardStatsExtractor extractor) { StatsExtractor = std::move(extractor); }

  Event<const ZarnCardTemplate&> SelectedFirstCardEvent, SelectedSecondCardEvent;

 private:
  struct CardCompareItem {
    Ref<ZarnCardCompareCardHeader> cardHeader;
    Ref<ZarnCardCompareSpecialAbility> cardSpecialAbility;
    Ref<ZarnCardCompareCardStatus> cardStatus;
    void Describe(engine::Fields& fields);
  };

  void OnSingletonAwake() override;
  void Connect(const CardCompareItem& side, Event<const ZarnCardTemplate&>& selected);
  void SelectFirstCard(const SDK::CardTemplate* card);
  void ListCardsToCompare();
  Routine InstantiateCardsInCompareTab();
  void UpdateStats();
  void Step(int by);
  void ClickedUseButton(const ZarnCardTemplate& card);

  static inline CardStatsExtractor StatsExtractor;

  Ref<Object> m_root;
  Ref<CanvasGroup> m_canvasGroup;
  float m_delayOnLoadCollectionCards = 0.003f;
  CardCompareItem m_card1, m_card2;
  Ref<Object> m_statsParent;
  Ref<ZarnCardCompareCardStatUIItem> m_statPrefab;
  Ref<Button> m_previousCardBtn, m_nextCardBtn, m_closeBtn;
  Ref<SelectableItemBase> m_selectableItemPrefab, m_selectableCardToBeFound;

  const ZarnCardTemplate *m_firstCard = nullptr, *m_secondCard = nullptr;
  std::vector<const ZarnCardTemplate*> m_cardsToCompare;
  int m_currentListIdx = 0;
  std::vector<Ref<ZarnCardCompareCardStatUIItem>> m_stats;
  SelectableItemBasePool m_cardsCollectionPool, m_cardsNotFoundPool;
  std::vector<base::Subscription> m_cellTaps;
  engine::RoutineHandle m_filling;
};

}  // namespace Kalvon::ZarnVorda
