#pragma once
// The developers' small menu: what a player may switch for his own next match, and which backend answers.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class DebugWidgets;

class DebugOptionsMenuBaseUI : public MonoSingleton<DebugOptionsMenuBaseUI> {
 public:
  void Describe(engine::Fields& fields) override;

  void Initialized();  // opens it; the widgets are built the first time
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }
  const std::string& KeyDefaultTab() const { return m_keyDefaultTab; }
  const std::vector<std::string>& KeysTab() const { return m_keysTab; }

 protected:
  virtual void FillView(DebugWidgets& widgets) = 0;

 private:
  Ref<Object> m_visualRoot;
  Ref<Button> m_closeBtn;
  Ref<DebugWidgets> m_widgets;
  std::string m_keyDefaultTab;
  std::vector<std::string> m_keysTab;
};

class DebugOptionsMenuUI : public DebugOptionsMenuBaseUI {
  DECLARE_FIELDS();

  void FillView(DebugWidgets& widgets) override;
};

}  // namespace Kalvon::ZarnVorda
