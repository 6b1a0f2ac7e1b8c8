/*
 * Keeps the tutorial's elements by id, makes new ones from templates and switches them by address.
 * Instantiate copies a template under the root of the current handler, registers the copy and lets
 * its CloseEvent undo both. References to elements and to the handler can be empty, so lookups
 * test them before use. The scene's handler announces itself to the manager on start and withdraws
 * when it is destroyed.
 */
#include "client/tutorial/element_registry.h"

#include "client/app/core/app_core.h"
#include "game/tutorial/handler_lookup.h"

namespace Kalvon::ZarnVorda {

void TutorialElementRegistry::OnHandlerDestroyed(ITutorialUIHandler& handler) {
  // Another handler may have taken the place already, and the end of the old one must not clear
  // it.
  if (m_handler.Get() == &handler) m_handler = nullptr;
}

bool TutorialElementRegistry::Add(UIElement& element) {
  const std::string& id = element.ElementIdentifier();
  if (base::IsBlank(id) || Find(id)) return false;
  // Find passes over dead elements, so their ids are free again; their entries go here, before the
  // list grows.
  std::erase_if(m_registeredUIElements, [](const Entry& entry) { return !entry.element; });
  m_registeredUIElements.push_back({id, element});
  return true;
}

bool TutorialElementRegistry::Remove(const UIElement& element) {
  // Compares the element and not its id, so one that was refused as a duplicate does not remove
  // the holder of the id.
  return std::erase_if(m_registeredUIElements, [&](const Entry& entry) { return entry.element.Get() == &element; }) > 0;
}

UIElement* TutorialElementRegistry::Find(std::string_view elementId) const {
  for (const Entry& entry : m_registeredUIElements) {
    if (entry.element && base::EqualsIgnoringCase(entry.id, elementId)) return entry.element.Get();
  }
  return nullptr;
}

std::vector<Ref<UIElement>> TutorialElementRegistry::All() const {
  std::vector<Ref<UIElement>> all;
  for (const Entry& entry : m_registeredUIElements) {
    if (entry.element) all.push_back(entry.element);
  }
  return all;
}

engine::Asset<engine::Template> TutorialElementRegistry::GetUIElementAsset(std::string_view elementId) {
  const UnityCore* app = UnityCore::Instance();
  return app && app->UICollection() ? app->UICollection()->GetAsset(elementId) : nullptr;
}

UIElement* TutorialElementRegistry::Instantiate(const std::string& elementId, bool logWarning) {
  const engine::Asset<engine::Template> asset = GetUIElementAsset(elementId);
  const UIElement* source = asset ? asset->root->Get<UIElement>() : nullptr;
  Rect* root = m_handler ? m_handler->GetUIRoot() : nullptr;
  if (!source || !root) {
    // When both are missing, the message names the template.
    Logger::LogError("Couldn't create UI element {}: it has no {}", elementId, source ? "root" : "template");
    return nullptr;
  }

  UIElement& element = engine::Copy(*source, root->GetObject());
  if (element.DontRegister() && logWarning) {
    Logger::LogWarning("Dynamically instantiated object must always be registered");
  }
  // The id must be set before the registration, which reads it from the element and refuses a
  // blank one.
  element.SetDontRegister(false);
  element.SetElementIdentifier(elementId);
  RegisterUIElement(element);
  element.CloseEvent.Add(element, [](UIElement& closed) {
    // Looked up when the element closes, so the callback keeps no pointer to this registry.
    if (auto* registry = FindTutorialHandler<ITutorialUIManager>()) registry->UnRegisterUIElement(closed);
    engine::Destroy(closed.GetObject());
  });
  return &element;
}

void TutorialElementRegistry::HighlightAddress(const Lookup& find, const std::string& address, bool enabled) {
  std::string id;
  std::optional<std::string> component;
  UIElement::GetAdressAndSubAdress(address, id, component);
  if (UIElement* element = find(id)) component ? element->Highlight(*component, enabled) : element->Highlight(enabled);
}

void TutorialElementRegistry::EnableAddress(const Lookup& find, const std::string& address, bool enable) const {
  if (base::EqualsIgnoringCase(address, "all")) {
    // All returns a list of its own, so elements may come and go in the registry while this loop
    // runs.
    for (const Ref<UIElement>& element : All()) element->Enable(enable);
    return;
  }
  std::string id;
  std::optional<std::string> component;
  UIElement::GetAdressAndSubAdress(address, id, component);
  if (UIElement* element = find(id)) component ? element->Enable(*component, enable) : element->Enable(enable);
}

// Tells the manager where its scene wants the tutorial's popups.
class TutorialUIHandler : public Component, public ITutorialUIHandler {
  FIELDS(TutorialUIHandler, Component, m_uiRoot);

 public:
  Rect* GetUIRoot() const override { return m_uiRoot.Get(); }

 private:
  void OnStart() override {
    Logger::Log("Registered tutorial UI handler");
    auto* manager = FindTutorialHandler<ITutorialUIManager>();
    manager ? manager->SetTutorialHandler(*this) : Logger::LogWarning("Couldn't set tutorial handler...");
  }
  void OnDestroy() override {
    if (auto* manager = FindTutorialHandler<ITutorialUIManager>()) manager->OnHandlerDestroyed(*this);
  }

  Ref<Rect> m_uiRoot;
};

}  // namespace Kalvon::ZarnVorda
