#pragma once
// Links from one place in the menu to another: a tab's name, "social", or "store/STORE ID/ITEM ID".

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class SectionStorePanel;

class ZarnDeepLink : public MonoSingleton<ZarnDeepLink> {
  DECLARE_FIELDS();

 public:
  void Open(const std::string& address);
  void OpenTab(std::string_view tabName);

 private:
  Routine HandleStoreCommand(std::string storeId, std::string itemId);

  Ref<Object> m_inputBlocker;
  Ref<SectionStorePanel> m_selectedSection;  // a link without a store that is there means the one before
  engine::RoutineHandle m_storeCommand;
};

class ZarnDeepLinkButton : public Component {
  DECLARE_FIELDS();

 public:
  void SetupLink(std::string address);  // in place of all that the button did
  bool Interactable() const { return m_button->interactable; }
  void SetInteractable(bool interactable) { m_button->interactable = interactable; }

  Event<> OnClick;  // before the link opens, so that its owner can close

 private:
  Ref<Button> m_button;
};

}  // namespace Kalvon::ZarnVorda
