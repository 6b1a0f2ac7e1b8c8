/*
 * Keeps the card lists of a deck screen in step with the signed-in user's profile. UpdateContent
 * compares the profile with the snapshots from which the cells were last dealt, and a list that
 * differs is rebuilt by a routine that places its cells one at a time, so a list may be read while
 * it is still growing. A tap on a collection cell holds its card and a tap on a deck cell drops it
 * there, after which the profile tells whether the deck took it. The tutorial element at the end
 * reaches the same cells and the deck buttons by name.
 */
#include "client/screens/cards/deck_screen_base.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "platform/base/text.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Asked anew at each use and not stored, because another deck may have become the current one
// since the last call.
const SDK::Deck& DeckOnScreen() { return SDK::SignedInUser().CurrentDeck(); }

}  // namespace

DEFINE_FIELDS(ManageDeckUI, MonoSingleton, m_visualRoot, m_cellTemplate, m_notFoundCellTemplate, m_deckContainer,
              m_collectionContainer, m_cardsToBeFoundContainer, m_delayOnLoadDeckCards, m_delayOnLoadCollectionCards,
              m_delayOnLoadNotInCollectionCards, m_deckButtons, m_deckLabel);

void ManageDeckUI::OnSingletonAwake() {
  m_deck.pool = m_collection.pool = SelectableItemBasePool(m_cellTemplate);
  m_notFound.pool = SelectableItemBasePool(m_notFoundCellTemplate);
  for (int i = 0; i < std::ssize(m_deckButtons); ++i) m_deckButtons[i]->clicked.Add(*this, [this, i] { SetDeck(i); });
  SDK::SignedInUser().UserDataReceivedEvent.Add(*this, [this] { UpdateContent(); });
}

// ---- What the lists hold

int ManageDeckUI::NumberOfCardsInDeck() const { return DeckOnScreen().CardsCount(); }

// Empty slots and cards that CanShowCard refuses are left out, but each entry keeps its slot in
// the whole deck. With slot 1 empty, the cards of slots 0 and 2 become entries 0 and 1 with
// deckIndex 0 and 2.
ManageDeckUI::CardCopies ManageDeckUI::GetCardCopiesInDeck() const {
  const SDK::CardTemplates cards = DeckOnScreen().GetCardTemplates();
  CardCopies copies;
  for (int slot = 0; slot < std::ssize(cards); ++slot) {
    const SDK::CardTemplate* card = cards[slot];
    if (card && CanShowCard(*card)) copies.push_back({CardsUtils::GetCopies(*card), card, slot});
  }
  return copies;
}

ManageDeckUI::CardCopies ManageDeckUI::GetCardCopiesInCollection() const {
  CardCopies copies;
  for (const SDK::CardTemplate* card : SDK::SignedInUser().CardCollection().GetOwnedCardTemplate()) {
    // A card that stands in the current deck is left out here, so that it does not appear in both
    // lists.
    if (DeckOnScreen().GetCardSlot(card->CardName()) >= 0 || !CanShowCard(*card)) continue;
    copies.push_back({CardsUtils::GetCopies(*card), card});
  }
  // Cards that compare as equal keep the order of the collection. With the base CompareCards,
  // which returns 0, nothing moves.
  std::ranges::stable_sort(copies, [this](const CardCopy& x, const CardCopy& y) {
    return CompareCards(*x.cardTemplate, *y.cardTemplate) < 0;
  });
  return copies;
}

// The snapshots are compared in order, so a new sorting alone is enough to count as a change.
bool ManageDeckUI::IsCardsInCollectionChanged() const {
  return m_changeDeck || m_cardsCopiesInCollection != GetCardCopiesInCollection();
}

// ---- Building them

void ManageDeckUI::UpdateContent() {
  Initialize();
  UpdateDeckLabel();
  CheckDeckLocks();
  OnDeckUpdate.Raise();
}

// Both questions are asked first: building a list renews the snapshot that answers them.
void ManageDeckUI::Initialize() {
  const bool deckChanged = ForceCompleteUpdate || IsDeckCollectionChanged();
  const bool collectionChanged = ForceCompleteUpdate || IsCardsInCollectionChanged();
  ForceCompleteUpdate = m_changeDeck = false;
  UpdateDeckCards(deckChanged);
  // A card that goes into the deck leaves this list and the one it replaces comes back, so a
  // change of the deck rebuilds it too.
  UpdateCollectionsCards(deckChanged || collectionChanged);
  UpdateCardsNotInCollection(collectionChanged);
}

void ManageDeckUI::UpdateDeckCards(bool forceUpdate) {
  if (!forceUpdate && !m_cardsCopiesInDeck.empty()) return;
  m_cardsCopiesInDeck = GetCardCopiesInDeck();
  Rebuild(m_deck, BuildDeck(m_cardsCopiesInDeck));
}

void ManageDeckUI::UpdateCollectionsCards(bool forceUpdate) {
  if (!forceUpdate && !m_cardsCopiesInCollection.empty()) return;
  m_cardsCopiesInCollection = GetCardCopiesInCollection();
  Rebuild(m_collection, BuildCollection(m_cardsCopiesInCollection));
}

void ManageDeckUI::UpdateCardsNotInCollection(bool forceUpdate) {
  if (forceUpdate || m_notFound.cells.empty()) Rebuild(m_notFound, BuildNotInCollection());
}

// The old build is stopped first, or it would go on adding cells to the list that is being
// emptied. The subscriptions go with the cells, because the deck and collection builds subscribe
// again to each cell they deal.
void ManageDeckUI::Rebuild(List& list, Routine build) {
  Stop(list.build);
  list.taps.clear();
  list.cells.clear();
  list.pool.ResetPool();
  list.build = Run(std::move(build));
}

Routine ManageDeckUI::Place(List& list, SelectableItemBase& cell, float delay) {
  list.cells.push_back(cell);
  OnUpdateCardContent(cell);
  list.pool.ShowElement(cell);
  co_await CardsUtils::PauseBetweenCells(delay);
}

// The copies are taken by value: the routine pauses between cells, and DropHeldCard may replace
// the snapshot in the meantime.
Routine ManageDeckUI::BuildDeck(CardCopies copies) {
  for (const CardCopy& copy : copies) {
    SelectableItemBase& cell = m_deck.pool.GetElement(m_deckContainer->GetObject());
    cell.SetAsDeckCard(copy.deckIndex);
    m_deck.taps.push_back(cell.ItemSelectedEvent.Add([this](SelectableItemBase& item) { DeckItemSelected(item); }));
    co_await Place(m_deck, cell, m_delayOnLoadDeckCards);
  }
  m_deck.pool.RemoveUnusedItems(copies.size());
  // Pads the list with empty references, at its end and not where the gap is, so an index here is
  // not a slot. With 3 cards shown and NumberOfCardsInDeck giving 4, the fourth entry is empty.
  // The maximum keeps cells from being cut off when more are shown than that number.
  m_deck.cells.resize(std::max<std::size_t>(copies.size(), NumberOfCardsInDeck()));
  OnUpdateDeckCardsComplete.Raise();
}

// A held cell that is dealt another card, or none, is let go: the wrong card would go into the deck.
Routine ManageDeckUI::BuildCollection(CardCopies copies) {
  for (const CardCopy& copy : copies) {
    SelectableItemBase& cell = m_collection.pool.GetElement(m_collectionContainer->GetObject());
    // The cell still shows its old card here, so this must be asked before SetAsCollectionCard
    // gives it the new one.
    if (m_collectionItem == Ref(cell) && cell.CurrentCard()->CardName() != copy.cardTemplate->CardName()) {
      ReleaseHeldCard();
    }
    cell.SetAsCollectionCard(copy.cardTemplate);
    m_collection.taps.push_back(
        cell.ItemSelectedEvent.Add([this](SelectableItemBase& item) { CollectionItemSelected(item); }));
    co_await Place(m_collection, cell, m_delayOnLoadCollectionCards);
  }
  // Only after the loop is the list whole, so only now does a held cell that is missing from it
  // count as unused.
  if (m_collectionItem && !std::ranges::count(m_collection.cells, m_collectionItem)) ReleaseHeldCard();
  m_collection.pool.RemoveUnusedItems(copies.size());
  OnUpdateCollectionCardsComplete.Raise();
}

Routine ManageDeckUI::BuildNotInCollection() {
  const SDK::CardTemplates cards = CardsUtils::GetCardsNotInCollection();
  for (const SDK::CardTemplate* card : cards) {
    if (!m_cardsToBeFoundContainer || !CanShowCardNotInCollection(*card)) continue;
    SelectableItemBase& cell = m_notFound.pool.GetElement(m_cardsToBeFoundContainer->GetObject());
    cell.ChangeCard(card);
    co_await Place(m_notFound, cell, m_delayOnLoadNotInCollectionCards);
  }
  // Counts the cells and not the cards, since the loop may have skipped some of them.
  m_notFound.pool.RemoveUnusedItems(m_notFound.cells.size());
  OnUpdateNotInCollectionCardsComplete.Raise();
}

// ---- Decks

void ManageDeckUI::SetDeck(int deckIndex) {
  // The flag rebuilds the deck and collection lists even if both decks hold the same cards. The
  // event goes out before the update, which shows whichever deck is current by then.
  m_changeDeck = true;
  SetDeckEvent.Raise(deckIndex);
  UpdateContent();
}

// A deck without an unlock threshold in the game data is open. For the others the answer comes
// from UnityCore, so deck 2 asks about "DeckSlot2".
bool ManageDeckUI::DeckIsUnloked(int deckId) {
  const std::string feature = fmt::format("DeckSlot{}", deckId);
  return !SDK::LoadedGameData().unlockThresholds.GetByFeature(feature) || UnityCore::UnlockThresholds(feature);
}

void ManageDeckUI::CheckDeckLocks() {
  for (int i = 0; i < std::ssize(m_deckButtons); ++i) {
    Button& button = *m_deckButtons[i];
    // Buttons count from 0 and decks from 1: the first button asks about "DeckSlot1".
    button.interactable = DeckIsUnloked(i + 1);
    if (Image* image = button.GetImage()) image->colour = button.interactable ? Colour{1, 1, 1, 1} : Colour{1, 0, 0, 1};
  }
}

void ManageDeckUI::UpdateDeckLabel() {
  if (m_deckLabel) m_deckLabel->text = fmt::format("Deck [{}] cards:", DeckOnScreen().DeckIndex() + 1);
}

// ---- Picking and dropping

void ManageDeckUI::CollectionItemSelected(SelectableItemBase& item) {
  // Must be read before the release, which clears m_collectionItem. A second tap on the held cell
  // thus only lets it go.
  const bool wasHeld = m_collectionItem == Ref(item);
  ReleaseHeldCard();
  if (wasHeld) return;
  m_collectionItem = item;
  item.Highlight(true);
}

void ManageDeckUI::ReleaseHeldCard() {
  if (const auto held = std::exchange(m_collectionItem, nullptr)) held->Highlight(false);
}

bool ManageDeckUI::DropHeldCard(SelectableItemBase& deckCell) {
  // A copy of the reference, because ReleaseHeldCard empties the member while the cell is still
  // needed below.
  const Ref<SelectableItemBase> held = m_collectionItem;
  if (!held) return false;
  const SDK::CardTemplate *card = held->CurrentCard(), *replaced = deckCell.CurrentCard();
  ReleaseHeldCard();
  SetDeckSlotEvent.Raise(deckCell.DeckSlot(), card->CardName());
  // The profile decides. If the card is not in this slot after the event, both cells keep their
  // cards, though the held one has been released.
  if (DeckOnScreen().GetCardSlot(card->CardName()) != deckCell.DeckSlot()) return false;
  held->SetAsCollectionCard(replaced);
  deckCell.ChangeCard(card);
  // The two cells have swapped cards in place, so the deck's snapshot is renewed to spare the next
  // update a rebuild. The collection's snapshot is not renewed here, so that list can still be
  // dealt again in sorted order.
  m_cardsCopiesInDeck = GetCardCopiesInDeck();
  return true;
}

// ---- For the tutorial

namespace {

UIElement* TutorialElementOf(const Ref<Component>& view) { return view ? view->GetObject().Get<UIElement>() : nullptr; }

}  // namespace

DEFINE_FIELDS(ManageDeckUIElement, UIElement);

// The id has to come in lower case, as only the cell's own card name is lowered before the
// comparison. Cells without a UIElement, and the empty entries of the deck list, are passed over.
std::vector<UIElement*> ManageDeckUIElement::ElementsOfCells(const std::optional<std::string>& card) const {
  std::vector<UIElement*> elements;
  for (const ManageDeckUI::Cells* cells : {&m_deckUI->DeckCards(), &m_deckUI->OwnedCards()}) {
    for (const Ref<SelectableItemBase>& cell : *cells) {
      UIElement* element = TutorialElementOf(cell);
      if (element && (!card || base::ToLower(cell->CurrentCard()->CardName()) == *card)) elements.push_back(element);
    }
  }
  return elements;
}

void ManageDeckUIElement::Highlight(bool highlighted) {
  for (const Ref<Button>& button : m_deckUI->DeckButtons()) {
    if (UIElement* element = TutorialElementOf(button)) element->Highlight(highlighted);
  }
  for (UIElement* element : ElementsOfCells(std::nullopt)) element->Highlight(highlighted);
}

void ManageDeckUIElement::Highlight(const std::string& component, bool highlighted) {
  std::string address;
  int number = 0;
  if (GetAdressAndSubIndex(component, address, number) && base::ToLower(address) == "deck") {
    const std::vector<Ref<Button>>& buttons = m_deckUI->DeckButtons();
    // "deck.2" takes buttons[1]. A number below 1 or beyond the last button gives null, which is
    // logged instead of read out of range.
    UIElement* element =
        number >= 1 && number <= std::ssize(buttons) ? TutorialElementOf(buttons[number - 1]) : nullptr;
    return element ? element->Enable(highlighted) : Logger::LogError("Deck button has no UI element");
  }
  const std::vector<UIElement*> elements = ElementsOfCells(address);
  for (UIElement* element : elements) {
    CondCall(
        component, [&](const std::string& part) { element->Highlight(part, highlighted); },
        [&] { element->Highlight(highlighted); });
  }
  if (!elements.empty()) return;
  Logger::LogError("{};{}", address, number);
  Logger::LogError("Couldn't find object to highlight: {}", component);
}

void ManageDeckUIElement::Enable(bool enabled) {
  for (const Ref<Button>& button : m_deckUI->DeckButtons()) button->interactable = enabled;
  for (UIElement* element : ElementsOfCells(std::nullopt)) element->Enable(enabled);
}

void ManageDeckUIElement::Enable(const std::string& component, bool blocked) {
  // "c910001.info" is searched as "c910001". Without a dot, find returns npos and substr keeps the
  // whole name. An id that no cell shows changes nothing.
  for (UIElement* element : ElementsOfCells(component.substr(0, component.find('.')))) {
    CondCall(
        component, [&](const std::string& part) { element->Enable(part, blocked); }, [&] { element->Enable(blocked); });
  }
}

}  // namespace Kalvon::ZarnVorda
