/*
 * Runs the deck page: the cells of the current deck, the owned cards of one half, offence or
 * defence, and the cards still to be found. A tap on a cell opens the one shared menu on it, and
 * either m_collectionItem or m_selectedDeckCard remembers that cell. Use on a collection card
 * starts the switch mode, in which scrolling is locked and a tap on a deck cell swaps the two
 * cards. Changing the deck, the half, the sorting or the page ends that mode first, since it hangs
 * on cells that are about to change.
 */
#include "client/screens/cards/deck_builder.h"

#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/cards/card_cell.h"
#include "client/screens/cards/card_info_popup.h"
#include "client/screens/cards/card_sort.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/replace_menu.h"
#include "client/tutorial/highlight_element.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/bar.h"
#include "client/ui/controls/button_looks.h"
#include "client/ui/controls/tab_button.h"
#include "client/ui/effects/top_bar_flights.h"
#include "client/ui/popups/fade_background.h"
#include "game/analytics/card_analytics.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

// Where a replacement was started; kept during the switch mode and passed on to the analytics.
constexpr char kSourceDeckUI[] = "mainmenu_deck", kSourceCardInfo[] = "card_info";
constexpr ECardSort kDeckSorts[] = {ECardSort::Position,   ECardSort::Level,   ECardSort::Rarity,
                                    ECardSort::RarityDesc, ECardSort::Stadium, ECardSort::EnergyCost};

// The menu's buttons lie where the bar is.
void KeepCardBarHidden(SelectableItemBase& item, bool hidden) {
  // Cells of another type are left as they are. The flag covers later updates of the cell, the
  // direct call its present look.
  auto* cell = dynamic_cast<ZarnSelectableItem*>(&item);
  if (!cell) return;
  cell->SetHideCardBarAfterUpdate(hidden);
  if (hidden) cell->HideCardBar();
}

}  // namespace

DEFINE_FIELDS(ZarnManageDeckUI, ManageDeckUI, m_scrollRect, m_layout, m_categoryButtonOffensive,
              m_categoryButtonDefensive, m_tabsDeckButtons, m_deckItemMenu, m_hideOnSwitchCard, m_cardsNotInCollection,
              m_averageEnergy, m_switchCardContainer, m_fadeBackground, m_cardInfoPopup, m_foundLabel, m_maxStamina,
              m_energyBar, m_deckElementPrefix, m_deckCollectionPrefix, m_experienceSpawnOnUpgradeVFX);

// ---- Setting up

void ZarnManageDeckUI::Init() {
  // Without a menu nothing is bound and m_initialized stays false, so OnEnable does nothing
  // either.
  if (!m_deckItemMenu) return;
  BindTabs();
  BindMenu();

  m_sortUI = GetObject().Get<CardSortUI>();
  m_sortUI->Setup(kDeckSorts);
  m_sortUI->OnSortChanged.Add(*this, [this] {
    StopSwitchMode();
    UpdateCollectionsCards(true);
  });
  engine::Localization::Changed().Add(*this, [this] {
    m_sortUI->UpdateSetup(kDeckSorts);
    UpdateFoundNumber();
    SetAverageEnergyCostUI();
  });

  // The cells can change with each update, so their tutorial names and listeners are made anew
  // each time.
  OnUpdateDeckCardsComplete.Add(
      *this, [this] { AddTutorialComponents(DeckCards(), m_deckElementPrefix, false, m_deckHighlights); });
  OnUpdateCollectionCardsComplete.Add(*this, [this] {
    AddTutorialComponents(OwnedCards(), m_deckCollectionPrefix, true, m_collectionHighlights);
    UpdateFoundNumber();
  });
  // An update during the switch mode must not bring this section back, as ShowSwitchMode has
  // hidden it.
  OnUpdateNotInCollectionCardsComplete.Add(*this, [this] { ShowCardsToBeFound(!IsInSwitchMode()); });
  // Comes after the listeners, so that the first update already reaches them.
  m_initialized = ForceCompleteUpdate = true;
  SendLayoutToTop(0);
  UpdateContent();
}

void ZarnManageDeckUI::BindTabs() {
  for (int i = 0; i < std::ssize(m_tabsDeckButtons); ++i) {
    m_tabsDeckButtons[i]->OnClickEvent.Add(*this, [this, i](HighlightButtonUI&) { OnDeckTab(i); });
  }
  m_categoryButtonOffensive->OnClickEvent.Add(*this, [this] { UpdateCategory(ZarnCardCategory::Offense, true); });
  m_categoryButtonDefensive->OnClickEvent.Add(*this, [this] { UpdateCategory(ZarnCardCategory::Defense, true); });
  m_categoryButtonOffensive->TurnOn();
  if (const UIManager* menu = UIManager::Instance()) {
    ZarnNavigationBar& bar = *menu->NavigationBar();
    bar.DeckTab().OnClickEvent.Add(*this, [this] { SendLayoutToTop(0); });
    // Leaving the page by the navigation bar ends the switch mode, but only once the transition is
    // over and another tab is on.
    bar.GetNavigation()->OnTransitionFinished.Add(*this, [this, &bar] {
      if (!bar.DeckTab().IsOn()) StopSwitchMode();
    });
  }
}

void ZarnManageDeckUI::BindMenu() {
  m_deckItemMenu->Initialize(*m_scrollRect);
  m_deckItemMenu->Deactivate();
  m_deckItemMenu->InfoTapped.Add(*this, [this] { ShowCardInfo(); });
  m_deckItemMenu->CompareTapped.Add(*this, [this] {
    // Compare is the same popup, opened first and then turned to another tab.
    ShowCardInfo();
    if (m_cardInfoPopup) m_cardInfoPopup->ChangeTab("Compare");
  });
  m_deckItemMenu->UseTapped.Add(*this, [this] { OnSwitchCardMode(kSourceDeckUI); });
  m_fadeBackground->OnPointerUpAction.Add(*this, [this] { StopSwitchMode(); });
  if (!m_cardInfoPopup) return;
  m_cardInfoPopup->SetUseButtonAction(*this, [this](ZarnCardInfoPopUp& popup) {
    if (const ZarnCardTemplate* card = ZarnCardTemplate::Of(popup.Card())) EnterReplaceMode(*card, kSourceCardInfo);
  });
}

void ZarnManageDeckUI::OnEnable() {
  // OnEnable can come before Init has bound anything.
  if (!m_initialized) return;
  SendLayoutToTop(0);
  UpdateContent();
}

// ---- What it shows

void ZarnManageDeckUI::Initialize() {
  ManageDeckUI::Initialize();
  HighlightCurrentDeckTab();
  SetAverageEnergyCostUI();
}

// Decides for owned cards as well, so development cards pass here; CanShowCardNotInCollection
// leaves them out for those who have none.
bool ZarnManageDeckUI::CanShowCard(const SDK::CardTemplate& shown) const {
  const ZarnCardTemplate* card = ZarnCardTemplate::Of(&shown);
  return card && card->Category() == m_currentCategory && card->Data().rarity->name != CardsUtils::ONLY_GAME_RARITY;
}

bool ZarnManageDeckUI::CanShowCardNotInCollection(const SDK::CardTemplate& card) const {
  return CanShowCard(card) && CardsUtils::CanBeFound(card);
}

int ZarnManageDeckUI::CompareCards(const SDK::CardTemplate& x, const SDK::CardTemplate& y) const {
  // Without the sorting control all cards count as equal.
  return m_sortUI ? m_sortUI->CompareCards(x, y) : 0;
}

void ZarnManageDeckUI::OnUpdateCardContent(SelectableItemBase& item) {
  constexpr float kPulseScale = 1.05f, kHalfPulseSeconds = 0.15f;
  Object& body = *item.GetObject().Child(0);
  // A pulse still running would fight with the new one over the scale. The new one starts from
  // wherever the old one stopped and ends at 1.
  engine::KillTweens(body);
  engine::Sequence pulse(body);
  pulse.Append(engine::ScaleTo(body, Vec3(kPulseScale), kHalfPulseSeconds));
  pulse.Append(engine::ScaleTo(body, Vec3(1), kHalfPulseSeconds));
}

void ZarnManageDeckUI::HighlightCurrentDeckTab() {
  const int current = SDK::SignedInUser().CurrentDeck().DeckIndex();
  for (int i = 0; i < std::ssize(m_tabsDeckButtons); ++i) m_tabsDeckButtons[i]->Highlight(i == current);
}

void ZarnManageDeckUI::SetAverageEnergyCostUI() {
  constexpr double kCardsInHalfDeck = 8;
  if (!m_energyBar) return;
  int sum = 0;
  for (const CardCopy& copy : GetCardCopiesInDeck()) sum += copy.cardTemplate->ManaCost();
  // The sum is divided by 8 even when fewer cards are there. A sum of 29 gives 3.625 and shows
  // 3.6; 26 gives 3.25, a tie, and shows 3.2, while 30 gives 3.75 and shows 3.8.
  const double average = std::nearbyint(sum / kCardsInHalfDeck * 10) / 10;  // a tie goes to the even digit
  m_energyBar->SetMaxValue(m_maxStamina);
  m_energyBar->SetValue(average);
  m_energyBar->SetMainLabelText(engine::FormatNumber(average, "0.#"));
}

void ZarnManageDeckUI::UpdateFoundNumber() {
  SetText(m_foundLabel, ZarnLoc::GetFound(OwnedCards().size() + GetCardCopiesInDeck().size(), GetTotalCardsCount()));
}

int ZarnManageDeckUI::GetTotalCardsCount() const {
  return std::ranges::count_if(SDK::GetCardTemplateByMinLevel(SDK::RunningCore().CardDef()->All()),
                               [this](const SDK::CardTemplate* card) { return CanShowCard(*card); });
}

// ---- Tabs

void ZarnManageDeckUI::OnDeckTab(int deckIndex) {
  SDK::User& user = SDK::SignedInUser();
  // Tabs count from 0, but the check for unlocked decks counts from 1: the first tab asks for deck
  // 1. A tap on the current deck changes nothing.
  if (deckIndex == user.CurrentDeck().DeckIndex() || !user.GetDeck(deckIndex) || !DeckIsUnloked(deckIndex + 1)) return;
  StopSwitchMode();
  SetDeck(deckIndex);
}

void ZarnManageDeckUI::UpdateCategory(ZarnCardCategory category, bool update) {
  StopSwitchMode();
  m_currentCategory = category;
  // Without update only the category is noted, and the cells stay until the next update.
  if (!update) return;
  ForceCompleteUpdate = true;
  UpdateContent();
}

// ---- The menu of a cell

void ZarnManageDeckUI::CollectionItemSelected(SelectableItemBase& item) {
  // A second tap on the same cell keeps the menu open. EnterReplaceMode relies on this too: a cell
  // already selected stays selected.
  if (m_collectionItem == Ref(item)) return;
  // Has to come before the assignment, because it clears both remembered cells.
  DeselectCards();
  m_collectionItem = item;
  OpenMenuOn(item, true);
}

void ZarnManageDeckUI::DeckItemSelected(SelectableItemBase& item) {
  // In this mode the deck cell is the place for the held card and is not selected itself.
  if (IsInSwitchMode()) return ReplaceWithHeldCard(item);
  if (m_selectedDeckCard == Ref(item)) return;
  DeselectCards();
  m_selectedDeckCard = item;
  OpenMenuOn(item, false);
}

void ZarnManageDeckUI::OpenMenuOn(SelectableItemBase& item, bool showUse) {
  item.Highlight(true);
  KeepCardBarHidden(item, true);
  m_deckItemMenu->Activate(item, showUse);
  // Comes last, since it measures where the menu lies once it is on the cell.
  CalculateLayoutPositionToShowMenu();
}

void ZarnManageDeckUI::DeselectCards() {
  m_deckItemMenu->Deactivate();
  Deselect(m_selectedDeckCard);
  Deselect(m_collectionItem);
}

void ZarnManageDeckUI::Deselect(Ref<SelectableItemBase>& cell) {
  if (!cell) return;
  KeepCardBarHidden(*cell, false);
  // The reference is emptied before the highlight goes, so whatever that sets off finds no
  // selected cell any more.
  std::exchange(cell, nullptr)->Highlight(false);
}

void ZarnManageDeckUI::ShowCardInfo() {
  ZarnCardInfoPopUp::Inspect(m_deckItemMenu->GetCurrentTemplate(), false, false);
  if (m_cardInfoPopup) m_cardInfoPopup->SetLastCardSelectedInDeck(m_deckItemMenu->CurrentItem());
}

// ---- Replacing a card

// The comparison may have been opened over another page, and on a card of the other half. Below the popup new data may
// have dealt the cells anew.
void ZarnManageDeckUI::EnterReplaceMode(const ZarnCardTemplate& card, std::string source) {
  // The click goes through UpdateCategory, which drops the selection and fills the cells with the
  // other half. The search below must therefore come after it.
  if (card.Category() != m_currentCategory) {
    (card.Category() == ZarnCardCategory::Offense ? m_categoryButtonOffensive : m_categoryButtonDefensive)
        ->InvokeClick();
  }
  // Searched by name, so a template of another level still finds its cell.
  const auto cell = std::ranges::find(OwnedCards(), card.CardName(), [](const Ref<SelectableItemBase>& each) {
    return each->CurrentCard()->CardName();
  });
  // A card that is in the deck or not owned has no cell here. The mode is not entered then, and
  // the page is not changed.
  if (cell == OwnedCards().end()) {
    return Logger::LogWarning("[ZarnManageDeckUI.EnterReplaceMode] Couldn't find SelectableItem of the selected card");
  }
  if (const UIManager* menu = UIManager::Instance(); menu && !menu->NavigationBar()->DeckTab().IsOn()) {
    menu->NavigationBar()->DeckTab().InvokeClick();
  }
  // Sets m_collectionItem, without which OnSwitchCardMode returns at once.
  CollectionItemSelected(**cell);
  OnSwitchCardMode(std::move(source));
}

void ZarnManageDeckUI::OnSwitchCardMode(std::string source) {
  if (!m_collectionItem) return;
  m_replaceModeSource = std::move(source);
  // The deck lies at the top and has to be in view, because the player cannot scroll once the mode
  // is on.
  SendLayoutToTop(0);
  m_deckItemMenu->GetObject().SetParent(m_switchCardContainer, engine::Keep::Local);
  m_deckItemMenu->EnableSwitchCardUI();
  ShowSwitchMode(true);
}

// Outside the switch mode this merely closes the menu and drops the selection, so callers need not
// ask which mode is on.
void ZarnManageDeckUI::StopSwitchMode() {
  DeselectCards();
  if (IsInSwitchMode()) ShowSwitchMode(false);
}

void ZarnManageDeckUI::ReleaseHeldCard() { StopSwitchMode(); }

// Turns everything the mode changes on or off together; whatever is added for one direction needs
// its counterpart in the other.
void ZarnManageDeckUI::ShowSwitchMode(bool on) {
  m_scrollRect->SetEnabled(!on);
  m_switchCardContainer->SetActive(on);
  m_fadeBackground->SetActive(on);
  SetShown(m_hideOnSwitchCard, !on);
  SetShown(m_averageEnergy, !on);
  ShowCardsToBeFound(!on);
  for (const Ref<SelectableItemBase>& cell : DeckCards()) {
    if (auto* feedback = cell ? cell->GetObject().Get<ZarnInputStateUI>() : nullptr) feedback->SetEnabled(!on);
  }
}

void ZarnManageDeckUI::ShowCardsToBeFound(bool show) {
  // An empty section stays hidden even when it is asked for.
  SetShown(m_cardsNotInCollection, show && !CardsToBeFound().empty());
}

void ZarnManageDeckUI::ReplaceWithHeldCard(SelectableItemBase& deckCell) {
  // Read before the drop, after which the cell holds the new card and the old one could no longer
  // be reported.
  const ZarnCardTemplate* replaced = ZarnCardTemplate::Of(deckCell.CurrentCard());
  // If the drop does not succeed, nothing pulses, is refreshed or is recorded.
  if (!DropHeldCard(deckCell)) return;
  OnUpdateCardContent(deckCell);
  UpdateCollectionsCards(true);
  SetAverageEnergyCostUI();
  ZarnDiveAnalytics::RecordEventCardReplaced(*ZarnCardTemplate::Of(deckCell.CurrentCard()), *replaced,
                                             m_replaceModeSource);
}

// ---- Scrolling

void ZarnManageDeckUI::SendLayoutToTop(float yPos) {
  // A smooth scroll still under way would pull the layout off again, and so would the momentum of
  // a swipe.
  m_smoothScroll.Kill();
  m_scrollRect->StopMovement();
  m_layout->SetAnchoredPosition({m_layout->AnchoredPosition().x, yPos});
}

void ZarnManageDeckUI::CalculateLayoutPositionToShowMenu() {
  CalculateLayoutPositionToShowCardInsideScreen(m_deckItemMenu->GetObject());
}

void ZarnManageDeckUI::CalculateLayoutPositionToShowCardInsideScreen(const Object& objectRef) {
  constexpr float kRoomBelow = 400, kSeconds = 0.25f;
  const float depth = -m_layout->GetObject().PointToLocal(objectRef.Position()).y;
  // With the menu 900 down and a page 1000 high, the target is 900 + 400 - 1000 = 300. A layout at
  // 120 moves to 300; one at 350 stays, as this only ever scrolls further down. The depth is
  // negated because y falls towards the bottom.
  const float target = depth + kRoomBelow - GetRect()->Height();
  if (target <= m_layout->AnchoredPosition().y) return;
  m_smoothScroll.Kill();
  m_smoothScroll = engine::AnchorYTo(*m_layout, target, kSeconds).SetEase(engine::Ease::Linear);
  // Momentum left in the scroll view would work against the tween, so it is stopped at each step.
  m_smoothScroll.OnStep([scroll = m_scrollRect] { scroll->StopMovement(); });
}

// ---- For the tutorial

void ZarnManageDeckUI::AddTutorialComponents(const Cells& cells, const std::string& prefix, bool scrollsIntoView,
                                             std::vector<base::Subscription>& listening) {
  // Drops the listeners of the former cells first; a cell used again would otherwise answer twice.
  listening.clear();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    auto* element = cells[i] ? cells[i]->GetObject().Get<TutorialMenuHighlightElement>() : nullptr;
    if (!element) continue;
    // The name ends in the cell's position, from 0 on, so it belongs to a place in the list and
    // not to a card.
    element->RegisterAs(prefix + std::to_string(i));
    // Scrolling comes back only outside the switch mode, which keeps it locked for itself.
    listening.push_back(element->HighlightOff.Add([this] { m_scrollRect->SetEnabled(!IsInSwitchMode()); }));
    listening.push_back(element->HighlightOn.Add([=, this] {
      m_scrollRect->SetEnabled(false);
      // A collection cell may lie far down and is scrolled to; the deck cells are at the top.
      scrollsIntoView ? CalculateLayoutPositionToShowCardInsideScreen(element->GetObject()) : SendLayoutToTop(0);
    }));
  }
}

}  // namespace Kalvon::ZarnVorda
