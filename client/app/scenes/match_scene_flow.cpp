#include "client/app/scenes/match_scene_flow.h"

#include "client/app/core/app_core.h"
#include "client/app/scenes/scene_loader.h"
#include "client/app/screens/loading_ui.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/stage/unity_db.h"
#include "client/match/stage/view_updater.h"
#include "client/match/start/waiting_screen_base.h"
#include "game/match/quantum_match_controller.h"
#include "platform/base/main_queue.h"
#include "platform/engine/input/input.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/player_progression.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using MatchStage = SDK::MatchController::EState;

bool MayShowScene(const SDK::MatchController& match) {
  // Online the warm-up waits for both players, who say that they are ready once their scenes are there.
  switch (match.Mode()) {
    case SDK::MatchMode::Offline:
      return match.State() == MatchStage::WarmUp || match.State() == MatchStage::Playing;
    case SDK::MatchMode::Online:
      return match.State() == MatchStage::Matchmaking || match.State() == MatchStage::Playing;
    case SDK::MatchMode::Replay:
      return match.State() == MatchStage::Playing;
  }
  return false;
}

std::string StadiumIdOf(const SDK::MatchController& match) {
  const SDK::User& user = *match.GetCore().User();
  if (match.Mode() == SDK::MatchMode::Replay) {
    const SDK::MatchTeamMember* member = match.GetTeamMember(user.UserID());
    if (!member && !match.Teams().empty()) member = match.Teams().front()->Members().front().get();
    if (member && !member->StadiumId().value_or("").empty()) return *member->StadiumId();
  }
  return user.CurrentStadium() ? user.CurrentStadium()->id : "";
}

}  // namespace

// The match that is current now, for as long as it goes on.
class MatchSceneFlow::Match {
 public:
  Match() : m_controller(static_cast<QuantumMatchController*>(SDK::Core::Instance()->MatchController())) {
    if (m_controller) m_life = m_controller->Token();
  }

  bool IsOver() const { return m_life.expired() || SDK::MatchController::IsMatchCancelled(true); }
  QuantumMatchController* operator->() const { return m_controller; }  // only while it is not over
  QuantumMatchController& operator*() const { return *m_controller; }

 private:
  QuantumMatchController* m_controller;
  std::weak_ptr<const void> m_life;
};

// Start-up has made sure of the waiting screen before any of the SDK's events is followed.
MatchSceneFlow::MatchSceneFlow(UnityCore& app) : m_app(app) {
  app.MatchRequested.Add(*this, [&app] { app.WaitingOpponentUI()->Show(true); });
  app.PrepareRematch.Add(*this, [&app] {
    app.WaitingOpponentUI()->Show(true);
    app.WaitingOpponentUI()->SetStatusText(UnityCore::GetTranslationOrDefault("Start/rematchWaiting"));
  });
}

MatchSceneFlow::~MatchSceneFlow() {
  EndLifetime();
  UnityDB::Dispose();
}

void MatchSceneFlow::Follow(SDK::Core& core) {
  auto allowSleep = [this] { engine::Screen::SetSleepTimeout(m_app.m_sleepTimeout); };
  core.OnMatchRequested.Add(*this, [] { engine::Screen::SetSleepTimeout(-1); });
  core.OnMatchRequestCancelled.Add(*this, allowSleep);
  core.OnMatchExited.Add(*this, allowSleep);

  const std::pair<Event<>&, Event<>&> hooks[] = {{core.OnMatchRequested, m_app.MatchRequested},
                                                 {core.OnMatchmaking, m_app.Matchmaking},
                                                 {core.OnMatchFound, m_app.MatchFound},
                                                 {core.OnMatchJoinedRoom, m_app.MatchJoinedRoom},
                                                 {core.OnMatchTeamsReady, m_app.MatchTeamsReady},
                                                 {core.OnMatchPlayerCustomData, m_app.MatchPlayerCustomData},
                                                 {core.OnMatchPlayersSynchronized, m_app.MatchPlayersSynchronized},
                                                 {core.OnMatchReconnect, m_app.MatchReconnect},
                                                 {core.OnMatchWarmUp, m_app.MatchWarmUp},
                                                 {core.OnMatchPlaying, m_app.MatchPlaying},
                                                 {core.OnCancelMatchDuringWarmUp, m_app.CancelMatchDuringWarmUp},
                                                 {core.OnPrepareRematch, m_app.PrepareRematch}};
  for (const auto& [event, hook] : hooks) event.Add(*this, [&hook = hook] { hook.Raise(); });
  core.OnMatchAttributes.Add(*this, [this](const base::Value& attributes) { m_app.MatchAttributes.Raise(attributes); });

  core.OnMatchInit.Add(*this, [this] { Match()->OnSyncQuantumDB.Add(*this, UnityDB::OnSyncQuantumDB); });
  core.OnMatchJoinedRoom.Add(*this, [this] { OnMatchJoinedRoom(); });
  core.OnMatchWarmUp.Add(*this, [this] { OnMatchWarmUp(); });
  core.OnCancelMatchDuringWarmUp.Add(*this, [this] { base::Detach(OnCancelMatchDuringWarmUp()); });
  core.OnMatchExited.Add(*this, [this] { base::Detach(OnMatchExited()); });
  core.OnMatchRequestCancelled.Add(*this, [this] { OnMatchRequestCancelled(); });
}

// ---- Into a match

void MatchSceneFlow::OnMatchJoinedRoom() {
  Match()->UpdatePlayerSynchronizationKeyState(false);
  StartLoadingMatchScene();
}

void MatchSceneFlow::OnMatchWarmUp() {
  if (Match()->Mode() != SDK::MatchMode::Online) StartLoadingMatchScene();
}

void MatchSceneFlow::StartLoadingMatchScene() {
  m_hasLeftMenu = true;
  m_app.BeforeLoadingMatchScene.Raise();
  const Match match;
  std::string scene = m_app.OverrideScene;
  // The type of a match that is rejoined is not known yet.
  if (scene.empty() && match->Setup()) scene = m_app.GetMatchScene(match->Setup()->id, StadiumIdOf(*match));
  if (scene.empty()) {
    if (match->Setup()) Logger::LogError("Match Override Scene  not found, loading default scene");
    scene = m_app.m_matchScenes.defaultScene.address;
  }
  ShowLoading(true);
  base::Detach(LoadMatchScene(match, scene));
}

Task<> MatchSceneFlow::LoadMatchScene(Match match, std::string scene) {
  if (match->Mode() == SDK::MatchMode::Online) {
    co_await base::MainQueue::Delay(static_cast<std::int64_t>(m_app.m_matchSceneLoadDelay * 1000));
  }
  if (match.IsOver()) co_return;
  if (m_app.m_mainMenuSceneAssetsLoader) co_await m_app.m_mainMenuSceneAssetsLoader->Unload();
  m_sceneAssets.reset();
  if (m_app.m_matchSceneAssetsLoader) m_sceneAssets = m_app.m_matchSceneAssetsLoader->LoadAsync();

  LoadSceneParameters request{.sceneAddress = scene};
  if (const std::string& usual = m_app.m_matchScenes.defaultScene.address; usual != scene) {
    request.fallbackSceneAddress = usual;
  }
  request.activateCondition = [match] { return !match.IsOver() && MayShowScene(*match); };
  request.cancelCondition = [match] { return match.IsOver(); };
  request.onSceneInitialized = [this, match] { base::Detach(MatchSceneLoaded(match)); };
  m_app.m_sceneLoader->LoadScene(std::move(request));
}

Task<> MatchSceneFlow::MatchSceneLoaded(Match match) {
  co_await SetUpMatchScene(match);
  if (match.IsOver()) co_return;  // the loading screen stays for the way back
  ShowLoading(false, true);
  while (!match.IsOver() && match->State() != MatchStage::Playing) co_await base::MainQueue::NextFrame();
  if (match.IsOver()) co_return;

  Object& app = m_app.GetObject();
  if (!app.Get<QuantumRunner>()) app.Add<QuantumRunner>();
  if (!app.Get<EntityPrefabViewUpdater>()) app.Add<EntityPrefabViewUpdater>();
  app.Get<EntityPrefabViewUpdater>()->OnGameStart(match->Hosted()->Game());

  m_app.OverrideScene.clear();
  m_app.OnMatchSceneInitialized.Raise();
  engine::SetTargetFrameRate(m_app.m_targetFrameRate);
}

Task<> MatchSceneFlow::SetUpMatchScene(Match match) {
  if (Ref<SceneAssetsLoader> assets = m_app.m_matchSceneAssetsLoader) {
    co_await assets->OnSceneLoaded();
    if (m_sceneAssets) co_await *m_sceneAssets;
    if (match.IsOver()) base::Detach(assets->Unload());
  }
  if (match.IsOver()) co_return;

  const bool isReplay = match->Mode() == SDK::MatchMode::Replay;
  auto screen = engine::Content::Get(isReplay ? m_app.m_matchReplayUIPrefab : m_app.m_matchIngameUIPrefab);
  co_await screen.Wait();
  if (match.IsOver()) co_return;
  if (screen.Result()) engine::Copy(*screen.Result()->root);
  match->UpdatePlayerSynchronizationKeyState(true);

  do {
    co_await base::MainQueue::NextFrame();
  } while (!match.IsOver() && !match->QuantumCallbacks());
  if (match.IsOver()) co_return;
  GameCallbacks& callbacks = *match->QuantumCallbacks();
  callbacks.AddDisposableObject(std::make_shared<ListenerDispatcher>(callbacks));
  UnityDB::Init(true);
}

// ---- Out of it

void MatchSceneFlow::OnMatchRequestCancelled() {
  m_app.WaitingOpponentUI()->OnCancel();
  if (m_hasLeftMenu) base::Detach(OnMatchExited());  // the room was joined already, and no exit will follow
}

Task<> MatchSceneFlow::OnCancelMatchDuringWarmUp() {
  m_app.WaitingOpponentUI()->SetCancellingState();
  while (m_leaving || m_app.m_sceneLoader->IsSceneBeingLoaded()) co_await base::MainQueue::Delay(500);
  m_app.WaitingOpponentUI()->OnCancelMatchDuringWarmUp();
}

Task<> MatchSceneFlow::OnMatchExited() {
  m_hasLeftMenu = false;
  m_leaving = true;
  SDK::Core::Instance()->IsPlayerReadyToRematch = [] { return false; };
  // Forced, since a match that never came to play has left its count behind.
  ShowLoading(true, true);
  co_await base::MainQueue::NextFrame();
  m_leaving = false;
  UnityDB::Dispose();
  if (auto* views = m_app.GetObject().Get<EntityPrefabViewUpdater>()) Destroy(*views);
  if (auto* runner = m_app.GetObject().Get<QuantumRunner>()) Destroy(*runner);
  co_await m_app.LoadMainMenuScene([this] { ShowLoading(false); });
}

void MatchSceneFlow::ShowLoading(bool show, bool forced) {
  if (LoadingUI* loading = m_app.LoadingUI()) loading->Show(show, forced);
}

}  // namespace Kalvon::ZarnVorda
