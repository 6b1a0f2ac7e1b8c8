/*
 * Adds a loading ball to the waiting popup, along with optional blocks on touches and page
 * movement. Hiding lifts both blocks, however the popup was shown.
 */
#include "client/app/menu/wait_popup.h"

#include "client/app/screens/loading_ball.h"

namespace Kalvon::ZarnVorda {

const bool GamePleaseWaitPopup::s_known = engine::AddType<GamePleaseWaitPopup>("GamePleaseWaitPopup");

void GamePleaseWaitPopup::Describe(engine::Fields& fields) {
  PleaseWaitPopup::Describe(fields);
  fields("m_loadingBall, m_inputBlocker", m_loadingBall, m_inputBlocker);
}

void GamePleaseWaitPopup::Show() {
  PleaseWaitPopup::Show();
  SetActiveLoadingBall(true);
}

void GamePleaseWaitPopup::Show(bool blockInput, bool blockNav) {
  Show();
  // Both blocks are set either way, so showing it again with false lifts an earlier one. The plain
  // Show leaves them as they were.
  ChangeInputBlockerState(blockInput);
  ChangeNavigationEnable(!blockNav);
}

void GamePleaseWaitPopup::Hide() {
  PleaseWaitPopup::Hide();
  SetActiveLoadingBall(false);
  ChangeInputBlockerState(false);
  ChangeNavigationEnable(true);
}

void GamePleaseWaitPopup::SetActiveLoadingBall(bool enable) {
  constexpr float kFadeSeconds = 0.25f;
  enable ? m_loadingBall->FadeIn(kFadeSeconds, true) : m_loadingBall->FadeOut(kFadeSeconds);
}

}  // namespace Kalvon::ZarnVorda
