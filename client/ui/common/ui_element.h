#pragma once
// What the tutorial can find by its id, highlight, lock and close.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ITutorialUIHandler;
class UIElement;

// The tutorial's registry of elements; a handler of the SDK's tutorial manager.
class ITutorialUIManager {
 public:
  virtual ~ITutorialUIManager() = default;
  virtual void RegisterUIElement(UIElement& element) = 0;
  virtual void UnRegisterUIElement(UIElement& element) = 0;
  virtual void SetTutorialHandler(ITutorialUIHandler& handler) = 0;
  virtual void OnHandlerDestroyed(ITutorialUIHandler& handler) = 0;
};

// Registered from its start to its destruction.
class UIElement : public Component {
  DECLARE_FIELDS();

 public:
  const std::string& ElementIdentifier() const { return m_elementIdentifier; }
  void SetElementIdentifier(std::string identifier) { m_elementIdentifier = std::move(identifier); }
  bool DontRegister() const { return m_dontRegister; }
  void SetDontRegister(bool dontRegister) { m_dontRegister = dontRegister; }
  bool SceneElement() const { return !m_instantiatedByManager; }

  virtual void Close();  // derived classes hide their visuals first
  Event<UIElement&> CloseEvent;

  // These only warn; what the tutorial drives overrides them.
  virtual void Highlight(bool highlighted);
  virtual void Highlight(const std::string& component, bool highlighted);
  virtual void Enable(bool enable);
  virtual void Enable(const std::string& component, bool enable);

  // An address is an element's id, optionally followed by a dot and a component: "card.info", "deck.3".
  static void CondCall(std::string_view address, const std::function<void(const std::string&)>& withComponent,
                       const std::function<void()>& withoutComponent);
  static void GetAdressAndSubAdress(std::string_view fullAdress, std::string& address,
                                    std::optional<std::string>& subAddress);
  // False without a component (the index is -1), and for one that is no number (0).
  static bool GetAdressAndSubIndex(std::string_view fullAdress, std::string& address, int& subAddress);

 protected:
  void OnStart() override;
  void OnDestroy() override;

  std::string m_elementIdentifier;
  bool m_instantiatedByManager = false;
  bool m_dontRegister = false;
};

}  // namespace Kalvon::ZarnVorda
