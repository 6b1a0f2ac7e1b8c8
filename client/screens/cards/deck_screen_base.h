#pragma once
// Three lists of cells: the current deck, the player's other cards, and those that he has not found yet. The screen
// never edits a deck. It raises an event, which the menu answers at once with a command, and then reads the profile.

#include "client/app/core/singleton.h"
#include "client/ui/controls/selectable_item.h"

namespace Kalvon::ZarnVorda {

class ManageDeckUI : public MonoSingleton<ManageDeckUI> {
  DECLARE_FIELDS();

 public:
  struct CardCopy {
    int repetitions = -1;
    const SDK::CardTemplate* cardTemplate = nullptr;
    int deckIndex = 0;  // its slot in the whole deck
    bool operator==(const CardCopy&) const = default;
  };
  using CardCopies = std::vector<CardCopy>;
  using Cells = std::vector<Ref<SelectableItemBase>>;

  virtual void Show() { m_visualRoot->SetActive(true); }
  virtual void Hide() { m_visualRoot->SetActive(false); }
  virtual void UpdateContent();  // builds anew only the lists that have changed
  virtual void SetDeck(int deckIndex);
  static bool DeckIsUnloked(int deckId);  // from 1

  CardCopies GetCardCopiesInDeck() const;        // in the order of the slots
  CardCopies GetCardCopiesInCollection() const;  // sorted
  bool IsDeckCollectionChanged() const { return m_changeDeck || m_cardsCopiesInDeck != GetCardCopiesInDeck(); }
  bool IsCardsInCollectionChanged() const;

  const Cells& DeckCards() const { return m_deck.cells; }  // with absent ones for the slots that show no card
  const Cells& OwnedCards() const { return m_collection.cells; }
  const Cells& CardsToBeFound() const { return m_notFound.cells; }
  const std::vector<Ref<Button>>& DeckButtons() const { return m_deckButtons; }

  bool ForceCompleteUpdate = false;  // for the next update
  Event<int /*deck*/> SetDeckEvent;
  Event<int /*slot*/, const std::string& /*card*/> SetDeckSlotEvent;
  Event<> OnDeckUpdate;
  Event<> OnUpdateDeckCardsComplete, OnUpdateCollectionCardsComplete, OnUpdateNotInCollectionCardsComplete;

 protected:
  void OnSingletonAwake() override;
  void OnStart() override { UpdateContent(); }
  virtual void Initialize();
  void UpdateDeckCards(bool forceUpdate);  // without force these build only a list that is empty
  void UpdateCollectionsCards(bool forceUpdate);
  void UpdateCardsNotInCollection(bool forceUpdate);

  virtual void OnUpdateCardContent(SelectableItemBase&) {}  // for each cell that is placed
  virtual int CompareCards(const SDK::CardTemplate&, const SDK::CardTemplate&) const { return 0; }
  virtual bool CanShowCard(const SDK::CardTemplate&) const { return true; }
  virtual bool CanShowCardNotInCollection(const SDK::CardTemplate&) const { return true; }
  virtual int NumberOfCardsInDeck() const;

  virtual void CollectionItemSelected(SelectableItemBase& item);
  virtual void DeckItemSelected(SelectableItemBase& item) { DropHeldCard(item); }
  virtual void ReleaseHeldCard();
  bool DropHeldCard(SelectableItemBase& deckCell);  // whether the deck has taken it

  Ref<Rect> m_deckContainer;
  Ref<SelectableItemBase> m_collectionItem;  // the one that is held

 private:
  struct List {
    SelectableItemBasePool pool;
    Cells cells;
    std::vector<base::Subscription> taps;
    engine::RoutineHandle build;
  };

  void Rebuild(List& list, Routine build);
  Routine BuildDeck(CardCopies copies);
  Routine BuildCollection(CardCopies copies);
  Routine BuildNotInCollection();
  Routine Place(List& list, SelectableItemBase& cell, float delay);
  void CheckDeckLocks();
  void UpdateDeckLabel();

  Ref<Object> m_visualRoot;
  Ref<SelectableItemBase> m_cellTemplate, m_notFoundCellTemplate;
  Ref<Rect> m_collectionContainer, m_cardsToBeFoundContainer;
  float m_delayOnLoadDeckCards = 0, m_delayOnLoadCollectionCards = 0, m_delayOnLoadNotInCollectionCards = 0;
  std::vector<Ref<Button>> m_deckButtons;
  Ref<Text> m_deckLabel;

  List m_deck, m_collection, m_notFound;
  CardCopies m_cardsCopiesInDeck, m_cardsCopiesInCollection;  // from which the cells were last built
  bool m_changeDeck = false;
};

// The screen as the tutorial sees it. Its components are "deck.2" and the ids of cards, as in "c910001.info".
class ManageDeckUIElement : public UIElement {
  DECLARE_FIELDS();

 public:
  void Highlight(bool highlighted) override;
  void Highlight(const std::string& component, bool highlighted) override;
  void Enable(bool enabled) override;
  void Enable(const std::string& component, bool blocked) override;

 private:
  void OnWake() override { m_deckUI = GetObject().Get<ManageDeckUI>(); }
  std::vector<UIElement*> ElementsOfCells(const std::optional<std::string>& card) const;  // of all, or of that card

  Ref<ManageDeckUI> m_deckUI;
};

}  // namespace Kalvon::ZarnVorda
