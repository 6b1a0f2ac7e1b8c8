/*
 * Ties the game's states to their views. MakeClientBuilders gives CreateCore the builders that
 * make this client's own menu and match states, and InitializeGameStates sets which views are made
 * with each state. ZarnInitializer adds the latter to the app's event before it starts the core,
 * because the core's builder event is passed on through that one.
 */
#include "client/app/core/state_views.h"

#include "client/app/core/app_core.h"
#include "client/app/core/client_program.h"
#include "client/app/menu/menu_view.h"
#include "client/devtools/debug_config.h"
#include "client/match/hud/match_views.h"
#include "client/match/start/waiting_screen_base.h"
#include "client/screens/account/alias_view.h"
#include "client/screens/account/menu_login.h"
#include "client/screens/account/own_account_view.h"
#include "client/screens/account/settings_view.h"
#include "game/devtools/bots_match_controller.h"
#include "game/match/kalvon_game_builders.h"
#include "sdk/core/game_state_builder.h"
#include "sdk/core/settings_states.h"
#include "sdk/core/waiting_opponent_state.h"

namespace Kalvon::ZarnVorda {
namespace {

class ClientBuilders : public KalvonGameBuilders {
  void SetupGameStateBuilder(SDK::GameStateBuilder& builder) override {
    // Registered under the SDK's type, so a request for a MenuState yields a ZarnMainMenuState,
    // the type for which InitializeGameStates sets the views.
    builder.RegisterBuilder<SDK::MenuState>([](SDK::Core& core) { return std::make_unique<ZarnMainMenuState>(core); });
    builder.RegisterBuilder<SDK::MatchGameState>(
        [](SDK::Core& core) { return std::make_unique<ZarnMatchGameState>(core); });
  }
};

// Each view is made with its state, in this order, and lives as long as that.
template <class State, class... Views>
void SetViews(SDK::GameStateBuilder& builder) {
  builder.SetViewInitialization<State>([](State& state) {
    std::vector<std::shared_ptr<void>> views{std::make_shared<Views>(state)...};
    // The handler does nothing when called; its captured copy of the vector is what keeps the
    // views alive. A shared_ptr<void> remembers how to destroy what it was made with, so views of
    // unrelated types fit into one vector.
    state.EventOnExitState.Add(state, [views] {});
  });
}

void InitializeGameStates(SDK::GameStateBuilder& builder) {
  SetViews<ZarnMainMenuState, DeckManagementView, ZarnMenuLoginView>(builder);
  SetViews<SDK::SettingsMenuState, MenuSettingsView>(builder);
  SetViews<SDK::PlayerSettingsState, PlayerSettingsView>(builder);
  SetViews<SDK::LoginState, LoginSettingsView>(builder);
  SetViews<SDK::WaitingOpponentState, WaitingOpponentView>(builder);
  SetViews<ZarnMatchGameState, MatchView>(builder);
  SetViews<SDK::MatchFinishedState, MatchFinishedView>(builder);
  SetViews<SDK::ReplayState, ReplayView>(builder);
}

}  // namespace

// Starts the app core once it knows the views.
class ZarnInitializer : public Component {
  FIELDS(ZarnInitializer, Component);

  // OnStart below decides on the start of the core instead.
  void OnWake() override { ClientProgram::Get().initOnStart = false; }
  void OnStart() override {
    // Has to come before InitUnityCore, or the builder event could pass with no views set.
    UnityCore::Instance()->SetupGameStateBuilder.Add(*this, InitializeGameStates);
    if (!ClientProgram::Get().startsByHand) UnityCore::Instance()->InitUnityCore();
  }
};

// Makes the debug configuration of the first remote settings that come.
class ZarnConfigInitializer : public Component {
  FIELDS(ZarnConfigInitializer, Component);

  void OnStart() override {
    m_listening = UnityCore::Instance()->OnRemoteSettings.Add([this](const base::Value& settings) {
      // Ends the subscription on the first call, so settings fetched later do not make the
      // configuration again.
      m_listening.End();
      ZarnConfig::Init(settings);
    });
  }

  base::Subscription m_listening;
};

std::unique_ptr<SDK::CoreBuilders> MakeClientBuilders() {
  auto builders = std::make_unique<ClientBuilders>();
  builders->RunBotsMatch = SDK::BotsMatchController::RunBotsMatch;
  return builders;
}

}  // namespace Kalvon::ZarnVorda
