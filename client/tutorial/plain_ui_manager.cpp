/*
 * Answers tutorial steps with widgets that are looked up or created by id in the element registry.
 * It registers itself as the handler on waking, and popups, highlights and enabling then go
 * through its two lookups, one for an element that must be there and one for an element that must
 * not be. The id of the last simple popup is kept, so that a step can ask whether it is still
 * open.
 */
#include "client/tutorial/plain_ui_manager.h"

#include "client/ui/popups/plain_popups.h"
#include "game/tutorial/handler_lookup.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(TutorialUIManager, MonoSingleton);

void TutorialUIManager::OnSingletonAwake() {
  // The handlers are registered from this one place, so the object has to outlive a change of
  // scene to go on serving them.
  engine::KeepAcrossScenes(GetObject());
  RegisterHandlers();
}

void TutorialUIManager::RegisterHandlers() {
  Logger::Log("TutorialUIManager RegisterHandlers");
  RegisterTutorialHandler<ITutorialUIManager, IShowPopUp, IHighlight, IHighlightLastMessage, IHighlightUnit,
                          IWaitClosePopUpHandler, IEnableElement>(*this);
}

void TutorialUIManager::RegisterUIElement(UIElement& element) {
  if (Add(element)) Logger::Log("Registered UI element: {}", element.ElementIdentifier());
}

void TutorialUIManager::UnRegisterUIElement(UIElement& element) {
  if (base::IsBlank(element.ElementIdentifier())) return;
  if (All().empty()) Logger::Log("m_registeredUIElements.DataCount: 0");
  if (Remove(element)) Logger::Log("Unregistering ui element: {}", element.ElementIdentifier());
}

UIElement* TutorialUIManager::GetActiveUIElement(const std::string& elementId) const {
  UIElement* element = Find(elementId);
  if (!element) Logger::LogError("Couldn't get active UI element: {}", elementId);
  return element;
}

UIElement* TutorialUIManager::InstantiateUIELement(const std::string& elementId) {
  // An id that is already registered gives null, not the existing element, so a caller cannot
  // overwrite a widget that is in use.
  if (!Find(elementId)) return Instantiate(elementId, true);
  Logger::LogError("UIElement already being shown: {}", elementId);
  return nullptr;
}

void TutorialUIManager::ShowSimplePopUp(const std::string& popUpId, const std::string& message, const std::string&) {
  // Stored before the popup is created, so the id is remembered even if the next line yields
  // nothing. A second call with an open popup's id leaves its old message standing.
  m_lastTutorialPopup = popUpId;
  if (auto* popup = dynamic_cast<UISimplePopUp*>(InstantiateUIELement(popUpId))) popup->Show(message);
}

void TutorialUIManager::Highlight(const std::string& elementId, bool enabled) {
  HighlightAddress(std::bind_front(&TutorialUIManager::GetActiveUIElement, this), elementId, enabled);
}

void TutorialUIManager::Enable(const std::string& element, bool enable) {
  EnableAddress(std::bind_front(&TutorialUIManager::GetActiveUIElement, this), element, enable);
}

// These three fail on purpose: popups and highlights are ZarnTutorialUIManager's, and that is the one that is placed.
void TutorialUIManager::ShowPopUp(const std::string&, const std::string&, const std::string&) {
  throw std::logic_error("ShowPopUp is not implemented");
}

void TutorialUIManager::HighlightLastTutorialMessage() {
  throw std::logic_error("HighlightLastTutorialMessage is not implemented");
}

void TutorialUIManager::HighlightUnit(const std::string&) {
  throw std::logic_error("HighlightUnit is not implemented");
}

}  // namespace Kalvon::ZarnVorda
