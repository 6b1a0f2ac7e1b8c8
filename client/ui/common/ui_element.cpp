/*
 * Enters an element in the tutorial's registry at its start, takes it out at its destruction, and
 * splits the dotted addresses that name an element and its component. The registry is looked up
 * anew for each of the two calls and may be absent, in which case nothing is done. What the
 * registry throws is logged and goes no further, so the element's own start and destruction carry
 * on. CondCall and GetAdressAndSubIndex both build on GetAdressAndSubAdress.
 */
#include "client/ui/common/ui_element.h"

#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::ZarnVorda {
namespace {

// Null when the core, its tutorial manager or the handler is absent; callers must test for it.
ITutorialUIManager* ElementRegistry() {
  SDK::Core* core = SDK::Core::Instance();
  return core && core->TutorialManager() ? core->TutorialManager()->FindHandler<ITutorialUIManager>() : nullptr;
}

}  // namespace

DEFINE_FIELDS(UIElement, Component, m_elementIdentifier, m_instantiatedByManager, m_dontRegister, &UIElement::Close);

void UIElement::OnStart() {
  ITutorialUIManager* registry = ElementRegistry();
  // The flag is read again in OnDestroy, so it has to keep its value from here on if the two calls
  // are to pair up.
  if (m_dontRegister || !registry) return;
  try {
    registry->RegisterUIElement(*this);
  } catch (...) {
    Logger::LogException(std::current_exception(), "Error while registering UIElement: gameobject [{}] elementId: [{}]",
                         GetObject().name, m_elementIdentifier);
  }
}

void UIElement::OnDestroy() {
  ITutorialUIManager* registry = ElementRegistry();
  if (m_dontRegister || !registry) return;
  try {
    registry->UnRegisterUIElement(*this);
  } catch (...) {
    Logger::LogException(std::current_exception(),
                         "Error while unregistering UIElement: gameobject[{}] elementId: [{}]", GetObject().name,
                         m_elementIdentifier);
  }
}

void UIElement::Close() { CloseEvent.Raise(*this); }

void UIElement::Highlight(bool) { Logger::LogWarning("Not implemented"); }
void UIElement::Highlight(const std::string&, bool) { Logger::LogWarning("Not implemented"); }
void UIElement::Enable(bool) { Logger::LogWarning("Not implemented"); }
void UIElement::Enable(const std::string&, bool) { Logger::LogWarning("Not implemented"); }

void UIElement::CondCall(std::string_view address, const std::function<void(const std::string&)>& withComponent,
                         const std::function<void()>& withoutComponent) {
  std::string element;
  std::optional<std::string> component;
  GetAdressAndSubAdress(address, element, component);
  component ? withComponent(*component) : withoutComponent();
}

void UIElement::GetAdressAndSubAdress(std::string_view fullAdress, std::string& address,
                                      std::optional<std::string>& subAddress) {
  const std::size_t dot = fullAdress.find('.');
  // Only the first dot splits: "a.b.c" gives "a" and "b.c". A trailing dot, as in "card.", gives
  // an empty component, which still counts as having one.
  subAddress = dot == fullAdress.npos ? std::nullopt : std::optional<std::string>(fullAdress.substr(dot + 1));
  // Without a dot the count is npos, and substr then takes the whole text.
  address = fullAdress.substr(0, dot);
}

bool UIElement::GetAdressAndSubIndex(std::string_view fullAdress, std::string& address, int& subAddress) {
  std::optional<std::string> component;
  GetAdressAndSubAdress(fullAdress, address, component);
  // Set before the early return, so the caller gets a defined index on every path: "deck.3" gives
  // 3 and true, "deck" gives -1 and "deck.x" gives 0, both with false.
  subAddress = -1;
  if (!component) return false;
  const std::optional<int> index = base::IntOf(*component);
  subAddress = index.value_or(0);
  return index.has_value();
}

}  // namespace Kalvon::ZarnVorda
