#include "client/match/start/waiting_screen.h"

#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/start/group_fade.h"
#include "client/match/start/helmet_carousel.h"
#include "client/match/start/info_windows.h"
#include "client/match/start/player_banner.h"
#include "client/match/start/player_looks.h"
#include "client/match/start/starting_screen.h"
#include "client/ui/common/simple_pool.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/sound/sound_manager.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"

namespace Kalvon::ZarnVorda {
namespace {

void SetWaitingSoundState(std::string_view state) {
  if (WWiseManager* sound = WWiseManager::Instance()) sound->SetState(state);
}

void ShowStartingTitle(std::string_view text, float scale, float alpha, float duration) {
  if (auto* starting = ZarnStartingMatchUI::Instance()) starting->ShowTitleText(text, Vec3(scale), alpha, duration);
}

}  // namespace

DEFINE_FIELDS(ZarnWaitingOpponentUI, WaitingOpponentUI, m_background, m_titleText, m_progressInfoText,
              m_containerProgressInfo, m_cancelText, m_cancellingText, m_cancelButtonText,
              m_matchmakingCarouselController, m_matchmakingInfoWindowUI, m_initialScale, m_durationAnimation,
              m_initialDelay);

void ZarnWaitingOpponentUI::OnFrame() {
  if (m_timer > 0) {
    m_timer -= engine::Time().step;
    return;
  }
  if (!std::exchange(m_registerCallbacks, true)) ClaimNotifications();
  SetShown(m_remainingTimeText, m_showCountDown);
  if (const std::optional<float> seconds = EstimatedTime()) ShowRemainingTime(*seconds);
}

void ZarnWaitingOpponentUI::ShowRemainingTime(float timeInSeconds) {
  if (m_remainingTimeText && !m_remainingTimeText->GetObject().ActiveSelf()) return;
  SetText(m_progressInfoText, ZarnLoc::GetEstimatedTimeLoc());
  SetText(m_remainingTimeText, fmt::format("{}s", static_cast<int>(timeInSeconds)));
}

// ---- The course of a search

void ZarnWaitingOpponentUI::ClaimNotifications() {
  UnityCore* app = UnityCore::Instance();
  if (!app) return Logger::LogError("[ZarnStartingMatchUI.Start] The Unity Core instance is null...");
  auto claim = [this](Event<>& hook, void (ZarnWaitingOpponentUI::*handler)()) {
    hook.Clear();
    hook.Add(*this, std::bind_front(handler, this));
  };
  claim(app->MatchRequested, &ZarnWaitingOpponentUI::OnMatchRequested);
  claim(app->Matchmaking, &ZarnWaitingOpponentUI::OnMatchmaking);
  claim(app->MatchJoinedRoom, &ZarnWaitingOpponentUI::OnMatchJoinedRoom);
  claim(app->MatchWarmUp, &ZarnWaitingOpponentUI::OnMatchWarmUp);
}

void ZarnWaitingOpponentUI::OnMatchRequested() {
  if (IsLocalMatchOrReplay()) return;
  const SDK::PhotonOnlineSession* session = SDK::Core::Instance()->OnlineMatchSession();
  if (!session) return Logger::LogError("[ZarnWaitingOpponentUI.OnMatchRequested] OnlineMatchSession is null...");

  if (m_matchmakingInfoWindowUI) m_matchmakingInfoWindowUI->Setup();
  if (IsRematch()) {
    if (auto* starting = ZarnStartingMatchUI::Instance()) starting->OnMatchFound();
    return;
  }
  if (m_matchmakingCarouselController) m_matchmakingCarouselController->Setup();
  SetText(m_titleText, ZarnLoc::GetFindingOpponentLoc());
  SetText(m_progressInfoText, ZarnLoc::GetSearchingLoc());
  Show(true);
}

void ZarnWaitingOpponentUI::OnMatchmaking() {
  m_showCountDown = true;
  Logger::Log("[ZarnWaitingOpponentUI.OnMatchmaking]");
}

void ZarnWaitingOpponentUI::ShowOpponentFound() {
  SetShown(m_titleText, false);
  SetText(m_progressInfoText, "");  // it may still announce the estimated time, which goes with the search
  ShowStartingTitle(ZarnLoc::GetOpponentFoundLoc(), 1, 1, m_durationAnimation);
  EndSearch();
}

void ZarnWaitingOpponentUI::OnMatchJoinedRoom() {
  ShowStartingTitle(ZarnLoc::GetGameStartingLoc(), 1, 1, 0);
  SetText(m_progressInfoText, ZarnLoc::GetWaitingForOpponentLoc());
  EndSearch();
  if (auto* starting = ZarnStartingMatchUI::Instance()) starting->SetPlayersSynchronized(false);
  Logger::Log("[ZarnWaitingOpponentUI.OnMatchJoinedRoom]");
}

void ZarnWaitingOpponentUI::EndSearch() {
  m_showCountDown = false;
  if (!m_matchmakingInfoWindowUI) return;
  m_matchmakingInfoWindowUI->SetActiveSwipe(false);
  m_matchmakingInfoWindowUI->FadeTapWindowsContainer(0, m_durationAnimation);
}

void ZarnWaitingOpponentUI::OnMatchWarmUp() {
  Logger::Log("[ZarnWaitingOpponentUI.OnMatchWarmUp]");
  SetShown(m_cancelButton, false);
}

void ZarnWaitingOpponentUI::OnMatchPlaying() {
  FadeBackdrop(m_background, 0, m_durationAnimation);
  FadeGroup(m_containerProgressInfo, 0, m_durationAnimation);
  if (!ZarnStartingMatchUI::HasInstance() || !m_matchmakingInfoWindowUI) return;
  m_matchmakingInfoWindowUI->FadeContainer(0, m_durationAnimation, [this] {
    m_matchmakingInfoWindowUI->Reset();
    if (auto* starting = ZarnStartingMatchUI::Instance()) {
      starting->CurrentUserData().ShowContent();
      starting->OpponentData().ShowContent();
    }
  });
}

// ---- Showing and hiding

// The session knows of it before there is a match.
bool ZarnWaitingOpponentUI::IsRematch() const {
  const SDK::PhotonOnlineSession* session = SDK::Core::Instance()->OnlineMatchSession();
  return session && session->IsRematch();
}

void ZarnWaitingOpponentUI::Show(bool show) {
  if (IsLocalMatchOrReplay()) return;
  if (show) BeginShowing();
  SetCancelButtonContent(m_cancelText, true);
  if (m_debugStatusText) m_debugStatusText->GetObject().Parent()->SetActive(false);
  SetActiveState(show);
}

void ZarnWaitingOpponentUI::BeginShowing() {
  FadeBackdrop(m_background, 1, 0);
  if (auto* starting = ZarnStartingMatchUI::Instance()) {
    starting->FadeBackground(1, 0);
    starting->OnMatchControllerAvailable(true);
  }
  SetWaitingSoundState("Matching");
  m_showCountDown = m_userCancelled = false;
  m_timer = m_initialDelay;
  FadeGroup(m_containerProgressInfo, 1, 0);
  m_visualRoot->SetActive(true);
  SetShown(m_containerProgressInfo, true);
  SetShown(m_progressInfoText, true);
  SetShown(m_titleText, !IsRematch());
  SetShown(m_cancelButton, !IsRematch());
  ShowStartingTitle("", m_initialScale, 0, 0);
}

void ZarnWaitingOpponentUI::SetActiveWaiting(bool enable) {
  m_visualRoot->SetActive(enable);
  SetActiveState(enable);
}

void ZarnWaitingOpponentUI::SetActiveState(bool active) {
  m_active = active;
  if (!active) SetStatusText(m_originalStatusText);
  m_navigationLock.SetHeld(active);
}

void ZarnWaitingOpponentUI::FadeCarousel(float endValue, float duration, std::function<void()> onComplete) {
  if (!m_matchmakingCarouselController) return;
  m_matchmakingCarouselController->FadeContainer(endValue, duration, std::move(onComplete));
}

void ZarnWaitingOpponentUI::DestroyCarousel() {
  if (m_matchmakingCarouselController) m_matchmakingCarouselController->Reset();
}

// ---- Giving up

void ZarnWaitingOpponentUI::Cancel() {
  SetCancellingState();
  m_userCancelled = true;
  WaitingOpponentUI::Cancel();
}

void ZarnWaitingOpponentUI::SetCancellingState() {
  SetCancelButtonContent(m_cancellingText, false);
  const SDK::MatchController* match = MatchHelpers::GetMatch();
  if (match && match->State() == SDK::MatchController::EState::MatchmakingCancelled && !m_userCancelled) {
    Run(ShowDisconnectError());
  }
}

void ZarnWaitingOpponentUI::OnCancel() {
  WaitingOpponentUI::OnCancel();
  if (auto* starting = ZarnStartingMatchUI::Instance()) starting->OnMatchControllerAvailable(false);
  SetWaitingSoundState("Menu");
  SetCancellingState();
}

void ZarnWaitingOpponentUI::OnCancelMatchDuringWarmUp() {
  Run(ShowDisconnectError());
  OnCancel();
}

void ZarnWaitingOpponentUI::SetCancelButtonContent(std::string_view key, bool interactable) {
  SetText(m_cancelButtonText, UnityCore::GetTranslationOrDefault(key));
  if (m_cancelButton) m_cancelButton->interactable = interactable;
}

// The popup belongs to the menu, which may still be on its way back, or be loaded anew from the next frame on.
Routine ZarnWaitingOpponentUI::ShowDisconnectError() {
  do {
    co_await engine::RealSeconds{0.1f};
  } while (!ResponsePopup::HasInstance() || UnityCore::Instance()->MainMenuBeingLoaded());
  TellPlayer(ZarnLoc::GetError(kOpponentDisconnectedMsgKey));
}

// ---- Tips

DEFINE_FIELDS(TipsChanger, Component, m_gameTipsCategory, m_tipText);

void TipsChanger::OnWake() {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core || !core->GameData()) return;
  const SDK::GameData& data = *core->GameData();
  std::int32_t seconds = 0;
  base::TryGetInt(data.general.sourceData, "GameTipsDuration", seconds, base::EOnNotFound::Warning);
  m_changeTipDuration = static_cast<float>(seconds);

  const base::Value sheet = SDK::ReadList(data.sourceData, "gameTips", base::EOnNotFound::LogError);
  for (const base::Value& row : sheet.Items()) m_tipsKeys.push_back(base::TextOf(row["key"]));
  IListExt::Shuffle(m_tipsKeys);
  ShowTip(0);
}

void TipsChanger::OnFrame() {
  if (m_changeTipTime > 0) {
    m_changeTipTime -= engine::Time().step;
  } else {
    ShowTip(m_currentTip + 1);
  }
}

void TipsChanger::ShowTip(std::size_t index) {
  if (m_tipsKeys.empty()) return;
  m_currentTip = index % m_tipsKeys.size();
  SetText(m_tipText, UnityCore::GetTranslationOrDefault(m_gameTipsCategory + "/" + m_tipsKeys[m_currentTip]));
  m_changeTipTime = m_changeTipDuration;
}

}  // namespace Kalvon::ZarnVorda
