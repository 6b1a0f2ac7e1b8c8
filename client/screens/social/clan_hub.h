#pragma once
// The clan page of the menu. It shows the tab that fits the player: finder and founding for one without a clan, chat
// and members for a member, the clan's settings for its administrator.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class ClanChatUIController;
class TabSwitchUIHandler;
class UIItemBase;
class ZarnUnlockThresholds;

class ClanHubUI : public MonoSingleton<ClanHubUI> {
  DECLARE_FIELDS();

 public:
  enum class TabTypes { Finder, Create, Chat, MembersList, Admin, Loading };  // the order of the tab views

  virtual void Show(TabTypes tabType);  // when clans are open to the player
  void ShowClanHub(TabTypes tabType);
  void Hide();
  bool IsBeingShown() const;

  void UpdateView();
  void DisconnectFromClanChat();

 protected:
  void OnSingletonAwake() override;
  virtual void OnJoinClanRequest(bool result, const std::string& message);

 private:
  void UpdateTabButtons(bool userHasClan);
  std::array<Ref<engine::Toggle>, 6> TabButtons() const;

  Ref<UIItemBase> container;
  Ref<TabSwitchUIHandler> tabsHandler;
  Ref<engine::Toggle> clansFindTabButton, clansCreateTabButton, clansChatTabButton, clanMembersTabButton;
  Ref<engine::Toggle> clansEditTabButton, loadingTabButton;  // these two may be absent
  Ref<ClanChatUIController> m_clanChatController;
};

// With a lock over the page, and it obeys the backend's notifications about the clan.
class ZarnClanHubUI : public ClanHubUI {
  DECLARE_FIELDS();

 public:
  void Show(TabTypes tabType) override;

 private:
  void OnStart() override;
  void OnJoinClanRequest(bool result, const std::string& message) override;
  void UpdateClanNotification();

  Ref<Object> m_socialRoot;
  Ref<ZarnUnlockThresholds> m_lockView;
};

// On the loading tab: while that is shown the page takes no touch.
class ZarnSocialLoadingTab : public Component {
  DECLARE_FIELDS();

 public:
  void OnShow() { ChangeInputState(false); }
  void OnHide() { ChangeInputState(true); }
  void ChangeInputState(bool state);

 private:
  Ref<CanvasGroup> m_containerCanvas;
};

}  // namespace Kalvon::ZarnVorda
