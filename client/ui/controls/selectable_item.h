#pragma once
// The base of the card cells of deck and collection. A cell follows the player's data by itself.

#include "client/engine.h"
#include "client/ui/common/ui_element.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class SelectableItemBase : public Component, public engine::IPointerClick {
  DECLARE_FIELDS();

 public:
  void SetAsDeckCard(int deckSlot);  // of the current deck, at the level at which it is owned
  void SetAsCollectionCard(const SDK::CardTemplate* cardTemplate);
  void ChangeCard(const SDK::CardTemplate* cardTemplate);  // in the same slot
  void UpdateCardStatus();                                 // to the owned level; empty when it is not owned
  void SetCardRepetitions();

  const SDK::CardTemplate* CurrentCard() const { return m_currentCard; }  // none: an empty slot
  int DeckSlot() const { return m_deckSlot; }
  void SetDeckSlot(int slot) { m_deckSlot = slot; }
  bool IsDeckCard() const { return m_deckSlot >= 0; }
  int CardRepetitions() const { return m_cardRepetitions; }  // spare copies; -1 for what is not owned
  void SetCardRepetitions(int repetitions) { m_cardRepetitions = repetitions; }
  bool CanUpgrade() const;  // there is a next level, and copies and currencies are enough

  virtual void UpdateContent(const SDK::CardTemplate* cardTemplate, bool forceResetToDefaultState) = 0;
  virtual void Highlight(bool highlight) = 0;
  virtual void Hide(bool hide) = 0;

  virtual void OnItemSelected() { ItemSelectedEvent.Raise(*this); }
  void OnPointerClick(const engine::PointerEvent&) override { OnItemSelected(); }
  Event<SelectableItemBase&> ItemSelectedEvent;

 protected:
  void OnStart() override;

  int m_deckSlot = -1;
  const SDK::CardTemplate* m_currentCard = nullptr;
  int m_cardRepetitions = -1;
};

// Hands its cells out in order and hides the others without destroying them. It fades only cells whose template has
// no canvas group of its own.
class SelectableItemBasePool : public std::vector<Ref<SelectableItemBase>> {
 public:
  explicit SelectableItemBasePool(Ref<SelectableItemBase> itemTemplate = nullptr)
      : m_template(std::move(itemTemplate)) {}

  SelectableItemBase& GetElement(Object& parent);  // not shown yet
  void ShowElement(SelectableItemBase& element);
  void ResetPool(const std::function<void(SelectableItemBase&)>& onResetItem = {});  // cells fade, but stay active
  void RemoveUnusedItems(std::size_t usedCount);
  void RemoveFromPool(std::size_t index);  // hides it

 private:
  void SetAlpha(SelectableItemBase& element, float alpha) const;

  Ref<SelectableItemBase> m_template;
  std::size_t m_currentIndex = 0;
};

// A cell as the tutorial sees it; its components are "card" and "info".
class SelectableItemUIElement : public UIElement {
  DECLARE_FIELDS();

 public:
  UIElement* GetButton(std::string_view element) const;
  void Highlight(bool highlighted) override;
  void Highlight(const std::string& componentName, bool highlighted) override;
  void Enable(bool enabled) override;
  void Enable(const std::string& componentName, bool enabled) override;

 private:
  Ref<UIElement> m_cardButton, m_infoButton;
};

}  // namespace Kalvon::ZarnVorda
