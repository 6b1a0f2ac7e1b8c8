#pragma once
// The main menu as a whole: it holds its screens, and locks its pages for whoever lies over them.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
class ItemCollection;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class Navigation;
class UIRewardsPopup;
class ZarnLevelUpNotificationWindow;
class ZarnManageDeckUI;
class ZarnMatchUI;
class ZarnNavigationBar;
class ZarnResourcesUI;
class ZarnStoreUI;

class UIManager : public MonoSingleton<UIManager> {
 public:
  void Describe(engine::Fields& fields) override;

  // Null in a menu without that screen.
  ZarnManageDeckUI* DeckUI() const { return m_deckUI.Get(); }
  ZarnStoreUI* StoreUI() const { return m_storeUI.Get(); }
  ZarnResourcesUI* ResourcesUI() const { return m_resourcesUI.Get(); }
  ZarnMatchUI* MatchUI() const { return m_matchUI.Get(); }
  UIRewardsPopup* Rewards() const { return m_rewardsPopup.Get(); }
  ZarnNavigationBar* NavigationBar() const { return m_navigationBar.Get(); }
  ZarnLevelUpNotificationWindow* LevelUpNotificationWindow() const { return m_levelUpNotificationWindow.Get(); }
  Rect* OptionsMenuContainer() const { return m_optionsMenuContainer.Get(); }
  engine::CanvasScaler* CanvasScaler() const { return m_canvasScaler.Get(); }
  void SetStoreUI(Ref<ZarnStoreUI> storeUI) { m_storeUI = std::move(storeUI); }

  static Navigation* MenuNavigation();  // null where there is no menu
  void ShowNavigationUI(bool show) { SetActive(show); }
  void IsNavigationToggleable(bool itis);  // while it is not, the next one does nothing
  void EnableNavigation(bool enable, const std::string& id = "uiManager");
  static void SetAutomaticNavigationDisableOnStart(bool enable);

  bool IsRewardsPopupBeingShown() const;
  void ShowPopupFromStore(const SDK::ItemCollection& item);
  Task<> CheckSecureAccountRewards();  // asks for the reward of a secured account, and shows it

  Event<> OnUIInitialized;

 private:
  void OnSingletonAwake() override;
  void OnStart() override { Run(FinishStarting()); }
  void OnCoreInit();
  Routine FinishStarting();
  void OnTutorialComplete(const std::string& tutorial);
  Routine StartBotsMatchesTutorial(std::string id);

  Ref<ZarnManageDeckUI> m_deckUI;
  Ref<ZarnStoreUI> m_storeUI;
  Ref<ZarnResourcesUI> m_resourcesUI;
  Ref<ZarnMatchUI> m_matchUI;
  Ref<UIRewardsPopup> m_rewardsPopup;
  Ref<ZarnNavigationBar> m_navigationBar;
  Ref<ZarnLevelUpNotificationWindow> m_levelUpNotificationWindow;
  Ref<Rect> m_optionsMenuContainer;
  Ref<engine::CanvasScaler> m_canvasScaler;
  static const bool s_known;
};

}  // namespace Kalvon::ZarnVorda
