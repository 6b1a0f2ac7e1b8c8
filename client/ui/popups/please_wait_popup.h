#pragma once
// Covers the screen while a request is under way.

#include "client/app/core/singleton.h"
#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class PleaseWaitPopup : public MonoSingleton<PleaseWaitPopup> {
  DECLARE_FIELDS();

 public:
  virtual void Hide() { m_visualRoot->SetActive(false); }
  virtual void Show() { m_visualRoot->SetActive(true); }
  bool IsVisible() const { return m_visualRoot->ActiveInScene(); }
  static void SetVisible(bool visible);  // nothing without a popup

  // Shows the popup, where there is one, until the last of these has gone:
  //
  //   PleaseWaitPopup::Scope waiting;
  //   auto result = co_await Request();
  class [[nodiscard]] Scope {
   public:
    Scope();
    Scope(const Scope&) = delete;
    ~Scope() { End(); }
    void End();  // sooner

   private:
    Ref<PleaseWaitPopup> m_popup;
  };

 protected:
  void OnStart() override { m_visualRoot->SetFirst(); }

  Ref<Object> m_visualRoot;

 private:
  int m_scopes = 0;
};

}  // namespace Kalvon::ZarnVorda
