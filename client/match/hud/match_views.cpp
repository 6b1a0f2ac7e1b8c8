/*
 * Turns the buttons of the status bar and the plays of the hand into commands of the SDK's state,
 * and gives the result screen its whistle. The replay and match views look for the bar on each
 * tick until there is one, while the finished view looks once, in its constructor.
 */
#include "client/match/hud/match_views.h"

#include "client/match/hud/status_bar.h"
#include "client/match/result/final_whistle.h"
#include "client/match/result/result_screen_base.h"
#include "game/match/game_states.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/play_commands.h"

namespace Kalvon::ZarnVorda {

ReplayView::ReplayView(SDK::CoreState& state) : m_state(state) {
  // Binding waits for a tick also because Initialize is virtual: called from this constructor, it
  // would not reach the override in MatchView.
  state.EventTick.Add(*this, [this](float) { OnTick(); });
  state.EventOnExitState.Add(*this, [this] { EndLifetime(); });
}

void ReplayView::OnTick() {
  ZarnMatchStatusUI* statusBar = ZarnMatchStatusUI::Instance();
  // The bar is tested first, so the flag stays false until there is one and Initialize then runs
  // once.
  if (statusBar && !std::exchange(m_initialized, true)) Initialize(*statusBar);
}

void ReplayView::Initialize(ZarnMatchStatusUI& statusBar) {
  statusBar.ExitMatchButton.Add(*this, [this] { m_state.Command<SDK::CommandQuitMatch>().Execute(); });
}

void MatchView::Initialize(ZarnMatchStatusUI& statusBar) {
  ReplayView::Initialize(statusBar);
  statusBar.ForceUserWinButton.Add(*this, [this] { m_state.Command<ForceWinDef>().Execute(); });
  statusBar.ForceOpponentWinButton.Add(*this, [this] { m_state.Command<ForceLoseDef>().Execute(); });

  CardSelectorUI* hand = statusBar.CardSelectorUI();
  if (!hand) return;  // a replay plays in this state too
  hand->EventCardSelected.Add(*this, [this](int handIdx) {
    m_state.Command<SDK::CommandSelectCardInput>().Execute(static_cast<std::uint8_t>(handIdx));
  });
  hand->EventCardPlayed.Add(*this, [this](Vec3 point, const SDK::CardTemplate* card, int handIdx) {
    // The field is spanned by x and z, so the height of the point is left out.
    if (card) m_state.Command<SDK::CommandDropCardInput>().Execute({point.x, point.z}, handIdx);
  });
}

MatchFinishedView::MatchFinishedView(SDK::CoreState& state) {
  MatchStatusUI* statusBar = MatchStatusUI::Instance();
  if (!statusBar) return;
  auto whistle = std::make_shared<FinalWhistle>(state.GetCore());
  // The handler shares the whistle and so keeps it alive until a result screen comes to take it.
  statusBar->OnMatchResultDIsplayed.Add(*this, [this, whistle](MatchResultUI& result) {
    m_resultUI = result;
    result.SetFinalWhistle(whistle);
  });
}

}  // namespace Kalvon::ZarnVorda
