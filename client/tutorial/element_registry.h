#pragma once
// What the two tutorial UI managers share: the living elements by id, and the root under which new ones are made.

#include "client/engine.h"
#include "client/ui/common/ui_element.h"

namespace Kalvon::ZarnVorda {

class ITutorialUIHandler {
 public:
  virtual ~ITutorialUIHandler() = default;
  virtual Rect* GetUIRoot() const = 0;
};

// Ids match in any case. The first element of an id keeps it, and a blank id is none.
class TutorialElementRegistry : public ITutorialUIManager {
 public:
  void RegisterUIElement(UIElement& element) override { Add(element); }
  void UnRegisterUIElement(UIElement& element) override { Remove(element); }
  void SetTutorialHandler(ITutorialUIHandler& handler) override { m_handler = handler; }
  void OnHandlerDestroyed(ITutorialUIHandler& handler) override;

  static engine::Asset<engine::Template> GetUIElementAsset(std::string_view elementId);

 protected:
  bool Add(UIElement& element);
  bool Remove(const UIElement& element);
  UIElement* Find(std::string_view elementId) const;
  std::vector<Ref<UIElement>> All() const;  // in the order of their registration

  // A copy of the template of that id, which is destroyed when it closes.
  // Null, and an error in the log, without template or root.
  UIElement* Instantiate(const std::string& elementId, bool logWarning);

  // An address is an id, optionally followed by a dot and a component. Enable also takes "all".
  using Lookup = std::function<UIElement*(const std::string& elementId)>;
  static void HighlightAddress(const Lookup& find, const std::string& address, bool enabled);
  void EnableAddress(const Lookup& find, const std::string& address, bool enable) const;

 private:
  struct Entry {
    std::string id;
    Ref<UIElement> element;
  };

  std::vector<Entry> m_registeredUIElements;
  Ref<ITutorialUIHandler> m_handler;
};

}  // namespace Kalvon::ZarnVorda
