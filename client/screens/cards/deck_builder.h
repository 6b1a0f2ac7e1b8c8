#pragma once
// The deck page. It shows one half of the deck, offense or defense, and the cards that could stand in it.
//
//   tap a cell --> its menu --> Use --> the card floats over a dimmed page --> tap a deck cell: replaced
//                        '--> Info, Upgrade, Compare: the card popup

#include "client/screens/cards/deck_screen_base.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

class BarUI;
class CardSortUI;
class FadeBackgroundUI;
class HighlightButtonUI;
class ReplaceDeckCardItem;
class SpawnAndDirectVFXExperienceAfterCardUpgrade;
class TabButton;
class ZarnCardInfoPopUp;
class ZarnCardTemplate;

class ZarnManageDeckUI : public ManageDeckUI {
  DECLARE_FIELDS();

 public:
  static ZarnManageDeckUI* Instance() { return dynamic_cast<ZarnManageDeckUI*>(ManageDeckUI::Instance()); }

  void UpdateCategory(ZarnCardCategory category, bool update);
  // As if Use had been tapped on the card's cell. The source is for analytics.
  void EnterReplaceMode(const ZarnCardTemplate& card, std::string source);
  void StopSwitchMode();
  bool IsInSwitchMode() const { return m_switchCardContainer->ActiveSelf(); }
  void DeselectCards();

  void CalculateLayoutPositionToShowMenu();
  void CalculateLayoutPositionToShowCardInsideScreen(const Object& objectRef);  // scrolls down to it

  ScrollView& Scroll() const { return *m_scrollRect; }
  ReplaceDeckCardItem* DeckItemMenu() const { return m_deckItemMenu.Get(); }
  SpawnAndDirectVFXExperienceAfterCardUpgrade* ExperienceSpawnOnUpgradeVFX() const {
    return m_experienceSpawnOnUpgradeVFX.Get();
  }

 private:
  void OnStart() override { Init(); }
  void OnEnable() override;
  void Init();
  void BindTabs();
  void BindMenu();
  void Initialize() override;

  void OnUpdateCardContent(SelectableItemBase& item) override;
  int CompareCards(const SDK::CardTemplate& x, const SDK::CardTemplate& y) const override;
  bool CanShowCard(const SDK::CardTemplate& card) const override;
  bool CanShowCardNotInCollection(const SDK::CardTemplate& card) const override;
  int NumberOfCardsInDeck() const override { return ManageDeckUI::NumberOfCardsInDeck() / 2; }

  void CollectionItemSelected(SelectableItemBase& item) override;
  void DeckItemSelected(SelectableItemBase& item) override;
  void ReleaseHeldCard() override;
  void Deselect(Ref<SelectableItemBase>& cell);
  void OpenMenuOn(SelectableItemBase& item, bool showUse);
  void ShowCardInfo();
  void OnSwitchCardMode(std::string source);
  void ShowSwitchMode(bool on);
  void ShowCardsToBeFound(bool show);  // without a heading when he has them all
  void ReplaceWithHeldCard(SelectableItemBase& deckCell);
  void OnDeckTab(int deckIndex);
  void HighlightCurrentDeckTab();

  void SetAverageEnergyCostUI();
  void UpdateFoundNumber();
  int GetTotalCardsCount() const;
  void SendLayoutToTop(float yPos);
  void AddTutorialComponents(const Cells& cells, const std::string& prefix, bool scrollsIntoView,
                             std::vector<base::Subscription>& listening);

  Ref<ScrollView> m_scrollRect;
  Ref<Rect> m_layout;
  Ref<TabButton> m_categoryButtonOffensive, m_categoryButtonDefensive;
  std::vector<Ref<HighlightButtonUI>> m_tabsDeckButtons;
  Ref<ReplaceDeckCardItem> m_deckItemMenu;
  std::vector<Ref<Object>> m_hideOnSwitchCard;
  Ref<Object> m_cardsNotInCollection, m_averageEnergy, m_switchCardContainer;
  Ref<FadeBackgroundUI> m_fadeBackground;
  Ref<ZarnCardInfoPopUp> m_cardInfoPopup;
  Ref<Text> m_foundLabel;
  int m_maxStamina = 10;
  Ref<BarUI> m_energyBar;
  std::string m_deckElementPrefix = "deck_element_", m_deckCollectionPrefix = "deck_collection_element_";
  Ref<SpawnAndDirectVFXExperienceAfterCardUpgrade> m_experienceSpawnOnUpgradeVFX;

  Ref<CardSortUI> m_sortUI;
  ZarnCardCategory m_currentCategory = ZarnCardCategory::Offense;
  bool m_initialized = false;
  Ref<SelectableItemBase> m_selectedDeckCard;
  std::string m_replaceModeSource;
  engine::Tween m_smoothScroll;
  std::vector<base::Subscription> m_deckHighlights, m_collectionHighlights;
};

}  // namespace Kalvon::ZarnVorda
