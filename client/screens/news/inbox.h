#pragma once
// The player's mail, a tab of his profile. Each showing fetches it anew; hiding it counts it as read.

#include "client/app/core/singleton.h"
#include "platform/base/date_time.h"

namespace Kalvon::ZarnVorda {

class InboxMessageUI;
class LoadingBall;

class InboxUI : public MonoSingleton<InboxUI> {
  DECLARE_FIELDS();

 public:
  virtual void Show();
  virtual void Hide();              // mail with a reward to claim stays unread
  virtual Task<> UpdateMessages();  // who asks while a refresh runs waits for that one

  virtual std::string SentTimeToString(base::DateTime time) const;
  virtual std::string ExpiryTimeToString(base::DateTime time) const;
  virtual std::string FormatTimespan(std::int64_t milliseconds, const std::string& format) const;  // {0}d {1}h {2}m

 protected:
  void OnSingletonAwake() override;
  virtual Task<Ref<InboxMessageUI>> GetInboxMessagePrefab(std::string messageStyle);
  virtual void HandlePleaseWaitPopup(bool show);

 private:
  Task<> Refresh();

  Ref<Object> m_inboxRoot, m_listArea;
  Ref<Button> m_closeButton;
  Ref<InboxMessageUI> m_defaultMessageUI;
  bool m_forceDefaultUI = false;
  std::string m_sentTimeLocalization, m_expiryTimeLocalization;

  std::vector<Ref<InboxMessageUI>> m_messageUIs;
  std::map<std::string, engine::Asset<engine::Template>> m_preloadMessageAssetsOp;  // by address
  std::optional<Task<>> m_refresh;
  int m_unread = 0;
};

// It waits with a small spinner, and finds the template of a style in a folder.
class ZarnInboxUI : public InboxUI {
  DECLARE_FIELDS();

  Task<Ref<InboxMessageUI>> GetInboxMessagePrefab(std::string messageStyle) override;
  void HandlePleaseWaitPopup(bool show) override;

  Ref<LoadingBall> m_loading;
  std::string m_messageTemplatesAddressableGroup = "InboxMessageTemplates/",
              m_messageTemplatesFileExtension = ".prefab";
};

}  // namespace Kalvon::ZarnVorda
