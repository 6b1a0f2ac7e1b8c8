/*
 * Keeps card cells in step with the signed-in user's collection, pools them for reuse and exposes
 * their buttons by name. Setting a cell from a deck slot, from the collection or after new user
 * data ends in ChangeCard, which derived cells see through UpdateContent. The pool works in
 * rounds: ResetPool rewinds it, GetElement hands out cells, ShowElement makes them visible and
 * RemoveUnusedItems hides the rest.
 */
#include "client/ui/controls/selectable_item.h"

#include "sdk/user/card_upgrade.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(SelectableItemBase, Component, m_deckSlot);

void SelectableItemBase::OnStart() {
  SDK::SignedInUser().UserDataReceivedEvent.Add(*this, [this] { UpdateCardStatus(); });
}

void SelectableItemBase::SetAsDeckCard(int deckSlot) {
  const SDK::User& user = SDK::SignedInUser();
  const std::vector<std::string>& names = user.CurrentDeck().CardNames();
  // A slot outside the deck or one with an empty name gives an empty cell, which still keeps its
  // slot number.
  const bool hasCard = deckSlot >= 0 && deckSlot < std::ssize(names) && !names[deckSlot].empty();
  m_deckSlot = deckSlot;
  ChangeCard(hasCard ? user.CardCollection().GetCurrentlyOwnedCardTemplate(names[deckSlot]) : nullptr);
}

void SelectableItemBase::SetAsCollectionCard(const SDK::CardTemplate* cardTemplate) {
  m_deckSlot = -1;
  ChangeCard(cardTemplate);
}

void SelectableItemBase::ChangeCard(const SDK::CardTemplate* cardTemplate) {
  m_currentCard = cardTemplate;
  // The count is refreshed before UpdateContent, so that an override reading CardRepetitions sees
  // the new card's value.
  SetCardRepetitions();
  UpdateContent(m_currentCard, false);
}

void SelectableItemBase::UpdateCardStatus() {
  if (!m_currentCard) return;
  // The template is looked up again by name because the owned level may have changed. A cell
  // emptied here has no name left, so later updates skip it until a card is set again.
  ChangeCard(SDK::SignedInUser().CardCollection().GetCurrentlyOwnedCardTemplate(m_currentCard->CardName()));
}

void SelectableItemBase::SetCardRepetitions() {
  const SDK::CardStatus* status =
      m_currentCard ? SDK::SignedInUser().CardCollection().GetCardStatus(m_currentCard->CardName()) : nullptr;
  m_cardRepetitions = status ? status->repetitions : -1;
}

bool SelectableItemBase::CanUpgrade() const {
  const SDK::User& user = SDK::SignedInUser();
  return m_currentCard && SDK::CanUpgradeCard(*m_currentCard, user.CardCollection(), user.Currency());
}

SelectableItemBase& SelectableItemBasePool::GetElement(Object& parent) {
  // With three cells in the pool, the first three calls after a reset reuse them in order and the
  // fourth copies the template.
  if (m_currentIndex < size()) {
    at(m_currentIndex)->GetObject().SetParent(parent);
  } else {
    push_back(engine::Copy(*m_template, parent));
    // The added group is what SetAlpha fades; a template with its own group passes that on to its
    // copies, whose alpha stays untouched.
    if (!back()->GetObject().Get<CanvasGroup>()) back()->GetObject().Add<CanvasGroup>();
  }
  return *at(m_currentIndex++);
}

void SelectableItemBasePool::SetAlpha(SelectableItemBase& element, float alpha) const {
  CanvasGroup* group = element.GetObject().Get<CanvasGroup>();
  if (group && !m_template->GetObject().Get<CanvasGroup>()) group->alpha = alpha;
}

void SelectableItemBasePool::ShowElement(SelectableItemBase& element) {
  SetAlpha(element, 1);
  element.SetActive(true);
}

void SelectableItemBasePool::ResetPool(const std::function<void(SelectableItemBase&)>& onResetItem) {
  m_currentIndex = 0;
  // Cells destroyed elsewhere leave null references, which must go before the loop below
  // dereferences every entry.
  std::erase(*this, Ref<SelectableItemBase>());
  for (const Ref<SelectableItemBase>& element : *this) {
    SetAlpha(*element, 0);
    if (onResetItem) onResetItem(*element);
  }
}

void SelectableItemBasePool::RemoveUnusedItems(std::size_t usedCount) {
  // Hides from the back: with five cells and two used, indices 4, 3 and 2. The vector keeps its
  // size, so the hidden cells can be handed out again.
  for (std::size_t index = size(); index > usedCount; --index) RemoveFromPool(index - 1);
}

void SelectableItemBasePool::RemoveFromPool(std::size_t index) {
  SetAlpha(*at(index), 0);
  at(index)->SetActive(false);
}

DEFINE_FIELDS(SelectableItemUIElement, UIElement, m_cardButton, m_infoButton);

UIElement* SelectableItemUIElement::GetButton(std::string_view element) const {
  if (element == "card") return m_cardButton.Get();
  if (element == "info") return m_infoButton.Get();
  Logger::LogError("Couldn't get component");
  return nullptr;
}

void SelectableItemUIElement::Highlight(bool highlighted) {
  for (const char* button : {"card", "info"}) Highlight(button, highlighted);
}

void SelectableItemUIElement::Highlight(const std::string& componentName, bool highlighted) {
  // An unknown name is logged by GetButton and otherwise ignored.
  if (UIElement* button = GetButton(componentName)) button->Highlight(highlighted);
}

void SelectableItemUIElement::Enable(bool enabled) {
  for (const char* button : {"card", "info"}) Enable(button, enabled);
}

void SelectableItemUIElement::Enable(const std::string& componentName, bool enabled) {
  if (UIElement* button = GetButton(componentName)) button->Enable(enabled);
}

}  // namespace Kalvon::ZarnVorda
