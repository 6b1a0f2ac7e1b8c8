/*
 * Runs the screen that is up while an opponent is sought, and the tips that change on it. A
 * request shows everything afresh; finding an opponent or joining the room ends the search but
 * keeps the info page in view; the start of play fades the rest away. The estimated time is
 * refreshed per frame and depends on the visibility of its text, which EndSearch turns off.
 */
#include "client/match/start/waiting_screen.h"

#include "client/app/core/app_core.h"
#include "client/match/start/group_fade.h"
#include "client/match/start/helmet_carousel.h"
#include "client/match/start/info_windows.h"
#include "client/ui/common/simple_pool.h"
#include "client/ui/common/views.h"
#include "client/ui/sound/sound_manager.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/online_session.h"

namespace Kalvon::ZarnVorda {
namespace {

void SetWaitingSoundState(std::string_view state) {
  if (WWiseManager* sound = WWiseManager::Instance()) sound->SetState(state);
}

}  // namespace

DEFINE_FIELDS(ZarnWaitingOpponentUI, WaitingOpponentUI, m_background, m_titleText, m_progressInfoText,
              m_containerProgressInfo, m_cancelText, m_cancellingText, m_cancelButtonText,
              m_matchmakingCarouselController, m_matchmakingInfoWindowUI, m_durationAnimation, m_initialDelay);

void ZarnWaitingOpponentUI::OnFrame() {
  // The estimate is held back until the initial delay set in Show has run out.
  if (m_timer > 0) {
    m_timer -= engine::Time().step;
  } else if (const std::optional<float> seconds = EstimatedTime()) {
    ShowRemainingTime(*seconds);
  }
}

void ZarnWaitingOpponentUI::ShowRemainingTime(float timeInSeconds) {
  // A hidden text means that the search is over. Without this check the next frame would write the
  // estimate over the message that replaced it.
  if (m_remainingTimeText && !m_remainingTimeText->GetObject().ActiveSelf()) return;
  // Fractions are cut off: 12.9 shows "12s", and 0.8 counts as 0, which brings back the searching
  // text without a number.
  const int seconds = static_cast<int>(timeInSeconds);
  SetText(m_progressInfoText, seconds > 0 ? ZarnLoc::GetEstimatedTimeLoc() : ZarnLoc::GetSearchingLoc());
  SetText(m_remainingTimeText, seconds > 0 ? fmt::format("{}s", seconds) : "");
}

// ---- The course of a start

void ZarnWaitingOpponentUI::OnMatchRequested() {
  // Comes first because it clears what the last wait left behind; the texts below would otherwise
  // be set on an old state.
  Show(true);
  if (m_matchmakingInfoWindowUI) m_matchmakingInfoWindowUI->Setup();
  // A rematch has its opponent already, so it leaves out the carousel and the title. Show has
  // hidden the title and the cancel button for the same case.
  if (IsRematch()) return SetText(m_progressInfoText, UnityCore::GetTranslationOrDefault("Start/rematchWaiting"));
  if (m_matchmakingCarouselController) m_matchmakingCarouselController->Setup();
  SetText(m_titleText, ZarnLoc::GetFindingOpponentLoc());
  SetText(m_progressInfoText, ZarnLoc::GetSearchingLoc());
}

void ZarnWaitingOpponentUI::ShowOpponentFound() {
  SetShown(m_titleText, false);
  SetText(m_progressInfoText, "");  // it may still announce the estimated time, which goes with the search
  if (auto* carousel = m_matchmakingCarouselController.Get()) {
    // The carousel is reset when its fade has ended, so that it doesn't vanish while still
    // visible.
    carousel->FadeContainer(0, m_durationAnimation, [carousel] { carousel->Reset(); });
  }
  EndSearch();
}

void ZarnWaitingOpponentUI::OnMatchJoinedRoom() {
  SetText(m_progressInfoText, ZarnLoc::GetWaitingForOpponentLoc());
  EndSearch();
}

// Can run twice in one start, once for the found opponent and once for the joined room; the second
// call repeats the same targets. The dots fade out and swiping stops, but the current page stays.
void ZarnWaitingOpponentUI::EndSearch() {
  SetShown(m_remainingTimeText, false);
  if (!m_matchmakingInfoWindowUI) return;
  m_matchmakingInfoWindowUI->SetActiveSwipe(false);
  m_matchmakingInfoWindowUI->FadeTapWindowsContainer(0, m_durationAnimation);
}

void ZarnWaitingOpponentUI::OnMatchWarmUp() { SetShown(m_cancelButton, false); }

void ZarnWaitingOpponentUI::OnMatchPlaying() {
  FadeBackdrop(m_background, 0, m_durationAnimation);
  FadeGroup(m_containerProgressInfo, 0, m_durationAnimation);
  if (!m_matchmakingInfoWindowUI) return;
  // Emptied after the fade, for otherwise the pages would disappear at once.
  m_matchmakingInfoWindowUI->FadeContainer(0, m_durationAnimation, [this] { m_matchmakingInfoWindowUI->Reset(); });
}

// ---- Showing and hiding

// The session knows of it before there is a match.
bool ZarnWaitingOpponentUI::IsRematch() const {
  const SDK::PhotonOnlineSession* session = SDK::Core::Instance()->OnlineMatchSession();
  return session && session->IsRematch();
}

void ZarnWaitingOpponentUI::Show(bool show) {
  m_active = show;
  m_visualRoot->SetActive(show);
  m_navigationLock.SetHeld(show);
  // Hiding stops here. What follows prepares a new wait and undoes the later steps: the faded
  // backdrop and progress text, the hidden time and button, the cancelling label.
  if (!show) return;
  SetWaitingSoundState("Matching");
  FadeBackdrop(m_background, 1, 0);
  FadeGroup(m_containerProgressInfo, 1, 0);
  SetText(m_remainingTimeText, "");
  // Also lets ShowRemainingTime work again, since that returns while the text is inactive.
  SetShown(m_remainingTimeText, true);
  SetShown(m_titleText, !IsRematch());
  SetShown(m_cancelButton, !IsRematch());
  SetCancelButtonContent(m_cancelText, true);
  m_userCancelled = false;
  m_timer = m_initialDelay;
}

// ---- Giving up

void ZarnWaitingOpponentUI::Cancel() {
  // The button is disabled and the flag set before the base class takes over, so both are in place
  // for whatever that call sets off.
  SetCancellingState();
  m_userCancelled = true;
  WaitingOpponentUI::Cancel();
}

void ZarnWaitingOpponentUI::SetCancellingState() { SetCancelButtonContent(m_cancellingText, false); }

void ZarnWaitingOpponentUI::OnCancel() {
  WaitingOpponentUI::OnCancel();
  SetWaitingSoundState("Menu");
}

void ZarnWaitingOpponentUI::SetCancelButtonContent(std::string_view key, bool interactable) {
  SetText(m_cancelButtonText, UnityCore::GetTranslationOrDefault(key));
  if (m_cancelButton) m_cancelButton->interactable = interactable;
}

// ---- Tips

DEFINE_FIELDS(TipsChanger, Component, m_gameTipsCategory, m_tipText);

// Reads the interval and the keys once and shuffles them once, so the tips then repeat in the same
// order. The interval has to be read before ShowTip, which starts the countdown with it.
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
  // Wraps round at the end: with 5 tips, index 5 becomes 0. The check for an empty list above
  // keeps the divisor from being zero.
  m_currentTip = index % m_tipsKeys.size();
  if (m_tipText) m_tipText->SetTerm(m_gameTipsCategory + "/" + m_tipsKeys[m_currentTip]);
  m_changeTipTime = m_changeTipDuration;
}

}  // namespace Kalvon::ZarnVorda
