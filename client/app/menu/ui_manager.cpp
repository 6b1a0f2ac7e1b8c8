/*
 * Starts the main menu and ties its screens to the core, the store, the tutorials and the
 * navigation locks. Waking connects the listeners, as the core may be ready before or after it.
 * Starting then runs a routine that waits for the resources bar, announces that the UI is ready
 * and sets the counters going. Page movement is blocked and released by id, following the locks
 * that others hold. The end of a first tutorial can lead to another.
 */
#include "client/app/menu/ui_manager.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/match_panel.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/resources_bar.h"
#include "client/screens/cards/card_compare.h"
#include "client/screens/cards/card_info_popup_base.h"
#include "client/screens/cards/deck_builder.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/progress/level_up_window.h"
#include "client/screens/store/store_screen.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/tutorial/tutorial_widgets.h"
#include "client/ui/popups/navigation_lock.h"
#include "client/ui/popups/rewards_popup.h"
#include "client/ui/sound/sound_manager.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/account_link_reward.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

const bool UIManager::s_known = engine::AddType<UIManager>("UIManager");

void UIManager::Describe(engine::Fields& fields) {
  MonoSingleton::Describe(fields);
  fields("m_deckUI", m_deckUI);
  fields("m_storeUI", m_storeUI);
  fields("m_levelUpNotificationWindow", m_levelUpNotificationWindow);
  fields("m_resourcesUI, m_matchUI, m_rewardsPopup, m_navigationBar, m_optionsMenuContainer, m_canvasScaler",
         m_resourcesUI, m_matchUI, m_rewardsPopup, m_navigationBar, m_optionsMenuContainer, m_canvasScaler);
}

void UIManager::OnSingletonAwake() {
  // The info popup and the comparison get the same function, so that both show a card's values
  // alike.
  CardInfoPopUp::SetStatsExtractor(SetValuesToShow);
  ZarnCardCompareInfo::SetStatsExtractor(SetValuesToShow);
  StoreUI::SetPopup([self = Ref(this)](const SDK::ItemCollection& items) { self->ShowPopupFromStore(items); });
  NavigationLock::EnableNavigation().Add(*this, [this](bool enable) { EnableNavigation(enable); });
  NavigationLock::SetToggleable().Add(*this, [this](bool itis) { IsNavigationToggleable(itis); });
  // A lock may have been taken before this menu was listening, so the present state is applied
  // once by hand.
  EnableNavigation(!NavigationLock::IsAnyHeld());
  if (WWiseManager* sound = WWiseManager::Instance()) sound->LoadMenuBank();
  if (SDK::Core* core = SDK::Core::Instance()) {
    // If the core has already finished, its event has passed and waiting for it would be in vain.
    if (core->CoreInitFinished()) return OnCoreInit();
    core->CoreInitializationFinished.Add(*this, [this] { OnCoreInit(); });
  }
}

void UIManager::OnCoreInit() {
  const SDK::Core& core = *SDK::Core::Instance();
  std::vector<std::string> codes;
  for (const auto& currency : core.GameData()->currency) codes.push_back(currency.currencyCode);
  // The order of the currencies in the game data matters: the first two codes become the names the
  // resources bar compares with. With fewer than two, at() throws.
  BaseResourcesUI::SetCurrencyNames(codes.at(0), codes.at(1));
  core.TutorialManager()->OnTutorialFinished.Add(*this, [this](const std::string& id) { OnTutorialComplete(id); });
}

Routine UIManager::FinishStarting() {
  // The resources bar does not count while this popup is open, so closing it starts the count that
  // was held back.
  if (m_rewardsPopup) m_rewardsPopup->OnCloseEvent.Add(*this, [this] { m_resourcesUI->AnimateAll(); });
  const SDK::Core* core = SDK::Core::Instance();
  const SDK::ItemCollection* rewards = core ? core->LastMatchRewards() : nullptr;
  Logger::Log("rewards.Count : {}", rewards ? std::to_string(rewards->Count()) : "");
  while (!m_resourcesUI->Initialized()) co_await engine::NextFrame{};
  UnityCore* app = UnityCore::Instance();
  if (app && app->IsCloseToBeginMaintenanceMode(false)) app->MaintenanceModeShow();
  // Raised after the wait above, so listeners can rely on an initialized resources bar.
  OnUIInitialized.Raise();
  m_resourcesUI->AnimateAll();  // to the balance with the last match's rewards
}

Navigation* UIManager::MenuNavigation() {
  const UIManager* menu = Instance();
  return menu && menu->m_navigationBar ? menu->m_navigationBar->GetNavigation() : nullptr;
}

void UIManager::IsNavigationToggleable(bool itis) {
  // This has to come first, because EnableNavigation does nothing while the pages are not
  // toggleable. Turning it on thus catches up with locks taken or released in between; turning it
  // off leaves the blockers as they are.
  if (Navigation* pages = MenuNavigation()) pages->SetIsToggeable(itis);
  EnableNavigation(!NavigationLock::IsAnyHeld());  // what has changed meanwhile
}

void UIManager::EnableNavigation(bool enable, const std::string& id) {
  Navigation* pages = MenuNavigation();
  if (!pages || !pages->IsToggeable()) return;
  // Only the blocker with this id is touched, so callers using different ids do not undo each
  // other.
  enable ? pages->RemoveNavigationBlocker(id) : pages->AddNavigationBlocker(id);
}

void UIManager::SetAutomaticNavigationDisableOnStart(bool enable) { Navigation::AutoDisableOnStart = enable; }

bool UIManager::IsRewardsPopupBeingShown() const { return m_rewardsPopup && m_rewardsPopup->IsBeingShown(); }

void UIManager::ShowPopupFromStore(const SDK::ItemCollection& item) { m_rewardsPopup->Show(item); }

Task<> UIManager::CheckSecureAccountRewards() {
  const Ref<ZarnChestRewardsUI> screen = ZarnChestRewardsUI::Instance();
  // Has to happen before the request, since the balances may already include the reward once the
  // answer is here. The saved state is then either used by ShowReward or dropped by the reset.
  if (screen) screen->SaveCurrenciesAndCardsBeforeShow();
  const auto result = co_await SDK::SignedInUser().ResolveAccountLinkReward();
  // No result and an unsuccessful one are treated alike.
  if (result && result->success) {
    Logger::Log("This user should receive rewards for linking his account. Rewards: {}", result->rewards.Count());
    // The screen is checked again because it may have gone while the request was running.
    if (screen) screen->ShowReward(result->rewards, "freeChest");
  } else {
    Logger::Log("This user should not receive rewards for linking his account. Error: {}", result ? result->error : "");
    if (screen) screen->ResetSavedCurrenciesAndCards();
  }
}

void UIManager::OnTutorialComplete(const std::string& tutorial) {
  // Other tutorials have no follow-up, and a player who skipped is not led into another one.
  if (!TutorialUtils::IsFTUETutorialID(tutorial) || SkipTutorialButton::TutorialWasSkipped) return;
  const base::Value& general = SDK::LoadedGameData().general.sourceData;
  std::string id;
  // Without this entry in the general data there is a warning and no further tutorial.
  if (TryGetString(general, "botsMatchesTutorialId", id, base::EOnNotFound::Warning)) Run(StartBotsMatchesTutorial(id));
}

// The id is taken by value, because the caller's string is gone long before the wait ends.
Routine UIManager::StartBotsMatchesTutorial(std::string id) {
  // The core is looked up anew in each frame, and if it disappears the wait ends without starting
  // anything. The new tutorial starts only when no other is running.
  while (const SDK::Core* core = SDK::Core::Instance()) {
    SDK::TutorialManager* tutorials = core->TutorialManager();
    if (tutorials && !tutorials->IsTutorialRunning()) co_return tutorials->StartTutorial(id, false);
    co_await engine::NextFrame{};
  }
}

}  // namespace Kalvon::ZarnVorda
