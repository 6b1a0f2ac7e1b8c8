/*
 * Switches the screen on and off and fills its texts from the SDK's match request. Show is the
 * centre: it sets m_active, which lets OnFrame poll the estimate and the debug status, and it
 * renews the listeners through which the opponent's name and avatar arrive. Cancel merely passes
 * the player's wish on, and the screen stays up until OnCancel or another Show(false) takes it
 * down.
 */
#include "client/match/start/waiting_screen_base.h"

#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/start/player_looks.h"
#include "client/ui/common/views.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/core/waiting_opponent_state.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/match/session_matchmaking.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(WaitingOpponentUI, Component, m_visualRoot, m_cancelButton, m_statusText, m_remainingTimeText,
              m_opponentRoot, m_opponentAvatar, m_opponentName, m_showDebugText, m_debugStatusText);

void WaitingOpponentUI::OnWake() {
  OnTap(m_cancelButton, *this, [this] { Cancel(); });
  if (!m_showDebugText) SetShown(m_debugStatusText, false);
}

void WaitingOpponentUI::OnStart() {
  // Kept so that Show(false) can put this text back after SetStatusText has replaced it.
  if (m_statusText) m_originalStatusText = m_statusText->text;
  if (UnityCore* app = UnityCore::Instance()) app->OnMatchSceneInitialized.Add(*this, [this] { Show(false); });
}

void WaitingOpponentUI::OnFrame() {
  if (!m_active) return;
  UpdateRemainingTime();
  const SDK::Core* core = SDK::Core::Instance();
  if (m_showDebugText && core && core->OnlineMatchSession()) {
    SetText(m_debugStatusText, core->OnlineMatchSession()->DebugStatus());
  }
}

void WaitingOpponentUI::Show(bool show) {
  m_active = show;
  m_visualRoot->SetActive(show);
  // Emptied on both paths, so that a second Show(true) starts with fresh subscriptions instead of
  // adding to the earlier ones.
  m_matchListeners.clear();
  if (show) {
    ShowOpponentRoot(false);
    ShowCancelButton(true);
  } else {
    SetStatusText(m_originalStatusText);
  }

  // The root has been switched by now, so without a match the screen still shows or hides and
  // merely hears no events.
  if (!MatchHelpers::GetMatch()) {
    return Logger::LogWarning("WaitingOpponentUI cant set match listeners because MatchController is unavailable");
  }
  if (!show) return;
  SDK::Core& core = *SDK::Core::Instance();
  m_matchListeners.push_back(core.OnMatchFound.Add([this] { OnMatchFound(); }));
  m_matchListeners.push_back(
      core.OnMatchAttributes.Add([this](const base::Value& attributes) { OnMatchAttributes(attributes); }));
}

void WaitingOpponentUI::SetStatusText(std::string_view text) { SetText(m_statusText, text); }

void WaitingOpponentUI::Cancel() {
  if (SDK::Core* core = SDK::Core::Instance()) core->CancelMatchRequest();
  // Hidden at once, so that the wish cannot be tapped a second time while the answer is awaited.
  ShowCancelButton(false);
}

std::optional<float> WaitingOpponentUI::EstimatedTime() {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core || !core->OnlineMatchSession()) return {};
  // Only the matchmaking state offers an estimate; in another state the cast gives null and the
  // remaining time is blanked.
  auto* search = dynamic_cast<SDK::OnlineSessionMatchmaking*>(&core->OnlineMatchSession()->SessionState());
  return search ? search->GetEstimatedTimeToFindOpponent() : std::nullopt;
}

void WaitingOpponentUI::UpdateRemainingTime() {
  if (const std::optional<float> seconds = EstimatedTime()) return ShowRemainingTime(*seconds);
  HideRemainingTime();
}

void WaitingOpponentUI::ShowRemainingTime(float timeInSeconds) {
  // The cast cuts the fraction off, so 12.9 seconds reads "12 s".
  SetText(m_remainingTimeText, fmt::format("{} s", static_cast<int>(timeInSeconds)));
}

void WaitingOpponentUI::HideRemainingTime() { SetText(m_remainingTimeText, ""); }

bool WaitingOpponentUI::IsRematch() const { return MatchHelpers::GetMatch() && MatchHelpers::GetMatch()->IsRematch(); }

// A rematch overrides the wish to show, so even Show(true) leaves the button hidden there.
void WaitingOpponentUI::ShowCancelButton(bool show) { SetShown(m_cancelButton, show && !IsRematch()); }

void WaitingOpponentUI::ShowOpponentRoot(bool show) { SetShown(m_opponentRoot, show); }

void WaitingOpponentUI::OnMatchAttributes(const base::Value& attributes) {
  ShowOpponentRoot(true);
  base::Value display;
  if (!base::TryGetDictionary(attributes, "Display", display, base::EOnNotFound::Warning) || !display.IsMap()) return;
  std::string text;
  if (m_opponentName && base::TryGetString(display, "Alias", text, base::EOnNotFound::Warning)) {
    m_opponentName->text = text;
  }
  // A missing avatar raises no warning, unlike a missing alias, and leaves the sprite as it was.
  if (m_opponentAvatar && base::TryGetString(display, "Avatar", text, base::EOnNotFound::Nothing)) {
    m_opponentAvatar->sprite = AvatarOrDefault(text);
  }
}

WaitingOpponentView::WaitingOpponentView(SDK::WaitingOpponentState& state) : m_state(&state) {
  // Cleared when the state is left, so that the view keeps no pointer to it and IsBound turns
  // false.
  state.EventOnExitState.Add(*this, [this] { m_state = nullptr; });
}

}  // namespace Kalvon::ZarnVorda
