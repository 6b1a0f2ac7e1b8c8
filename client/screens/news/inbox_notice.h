#pragma once
// What tells the player of his mail outside the inbox.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// The number of unread messages.
class InboxBadgeUI : public Component {
  DECLARE_FIELDS();

 public:
  virtual void UpdateBadge();

 protected:
  void OnEnable() override;
  void OnDisable() override { m_unread.End(); }

  Ref<Text> m_unreadCount;

 private:
  Ref<Object> m_badgeRoot;
  base::Subscription m_unread;
};

// Introduces the inbox. Once it has been hidden, the player's custom data says so.
class ZarnInboxIntroductionBanner : public Component {
  DECLARE_FIELDS();

 public:
  static constexpr char kIntroductionMessageKey[] = "InboxIntroductionMessage";
  static inline Event<> OnHide;

  static bool WasSeen();
  static void SetIntroductionMessageInProfile();

 private:
  void OnDisable() override;
};

// On Home: it fades in with unread mail, and leads to the inbox.
class ZarnInboxNotification : public InboxBadgeUI {
  DECLARE_FIELDS();

 public:
  static constexpr char kInboxTabID[] = "Inbox";

  void UpdateBadge() override;
  static bool CanShowNotifications();
  void OpenInbox() { Run(ShowInbox()); }
  void FadeIn() { FadeTo(m_fadeMaxValue); }

 private:
  void OnWake() override;
  void OnStart() override { Run(Introduce()); }
  Routine Introduce();
  Routine ShowInbox();
  void OnHideInboxIntroductionMessage();
  void FadeTo(float alpha);

  Ref<CanvasGroup> m_rootCanvas;
  Ref<Button> m_inboxButton;
  Ref<ZarnInboxIntroductionBanner> m_introduction;  // shown with the first mail; may be absent
  float m_fadeMinValue = 0, m_fadeMaxValue = 1, m_fadeDuration = 1;
  bool m_canShowNotification = true;
};

}  // namespace Kalvon::ZarnVorda
