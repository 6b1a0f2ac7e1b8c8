/*
 * Follows the SDK's match events and keeps two separate states: m_start for the two start screens,
 * m_scene for the scene the app is in. StartLoadingMatchScene picks an address and LoadMatchScene
 * queues it with the scene loader, whose callback leads through MatchSceneLoaded and
 * SetUpMatchScene into play. These coroutines carry a Match and test IsOver after their waits,
 * because the controller may be gone by then. OnMatchExited takes the app back to the menu, and
 * messages about a failed match wait in TellAtMenu until the menu can show them.
 */
#include "client/app/scenes/match_scene_flow.h"

#include "client/app/core/app_core.h"
#include "client/app/scenes/scene_loader.h"
#include "client/app/screens/loading_ui.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/stage/unity_db.h"
#include "client/match/stage/view_updater.h"
#include "client/match/start/player_looks.h"
#include "client/match/start/starting_screen.h"
#include "client/match/start/waiting_screen.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "game/match/quantum_match_controller.h"
#include "platform/base/main_queue.h"
#include "platform/engine/input/input.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/player_progression.h"
#include "sdk/match/online_session.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using MatchStage = SDK::MatchController::EState;

// The scene loader polls this while it holds a finished scene back. Playing is accepted in each
// mode, since a slow load may miss the earlier state altogether.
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
  // A replay is shown in the stadium of the user's own entry in it, or of the first team's first
  // member if the user did not play. Without a stadium id there, the user's current stadium
  // serves, as in the other modes. A first team is expected to have a member.
  if (match.Mode() == SDK::MatchMode::Replay) {
    const SDK::MatchTeamMember* member = match.GetTeamMember(user.UserID());
    if (!member && !match.Teams().empty()) member = match.Teams().front()->Members().front().get();
    if (member && !member->StadiumId().value_or("").empty()) return *member->StadiumId();
  }
  return user.CurrentStadium() ? user.CurrentStadium()->id : "";
}

// Start-up has made sure of it, and of the starting screen, before any of the SDK's events is followed.
ZarnWaitingOpponentUI& WaitingScreen(const UnityCore& app) {
  return static_cast<ZarnWaitingOpponentUI&>(*app.WaitingOpponentUI());
}

}  // namespace

// The match that is current now, for as long as it goes on.
class MatchSceneFlow::Match {
 public:
  // Takes whichever controller is current, so it has to be made before a wait and carried across
  // it. Made after the wait, it could mean the next match.
  Match() : m_controller(static_cast<QuantumMatchController*>(SDK::Core::Instance()->MatchController())) {
    if (m_controller) m_life = m_controller->Token();
  }

  // The token is tested before anything else. It was never set if there was no controller, so a
  // Match without one counts as over.
  bool IsOver() const { return m_life.expired() || SDK::MatchController::IsMatchCancelled(true); }
  QuantumMatchController* operator->() const { return m_controller; }  // only while it is not over
  QuantumMatchController& operator*() const { return *m_controller; }

 private:
  QuantumMatchController* m_controller;
  // Weak, so that a waiting coroutine does not keep a finished match alive.
  std::weak_ptr<const void> m_life;
};

MatchSceneFlow::MatchSceneFlow(UnityCore& app) : m_app(app) {}

MatchSceneFlow::~MatchSceneFlow() {
  // Ended here because the base's destructor runs only after the members have gone.
  EndLifetime();
  UnityDB::Dispose();
}

void MatchSceneFlow::Follow(SDK::Core& core) {
  auto allowSleep = [this] { engine::Screen::SetSleepTimeout(m_app.m_sleepTimeout); };
  // The app's own sleep timeout is out of force from the request on; a cancelled request or the
  // exit brings it back.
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
  // The capture refers to the app core's event itself and not to the pair, so it stays valid once
  // this table is gone.
  for (const auto& [event, hook] : hooks) event.Add(*this, [&hook = hook] { hook.Raise(); });
  // Kept out of the table because it passes an argument on.
  core.OnMatchAttributes.Add(*this, [this](const base::Value& attributes) { m_app.MatchAttributes.Raise(attributes); });

  core.OnMatchRequested.Add(*this, [this] { OnMatchRequested(); });
  // Not AdvanceStart: the last match has left the start at Gone, from where that would show
  // nothing.
  core.OnPrepareRematch.Add(*this, [this] { ShowStart(Start::Searching); });
  core.OnMatchFound.Add(*this, [this] { AdvanceStart(Start::Found); });
  core.OnMatchPlayerCustomData.Add(*this, [this] {
    // At other stages the banners are not due, and the data are left alone.
    if (m_start == Start::Joined) ZarnStartingMatchUI::Instance()->OnMatchPlayerCustomData();
  });
  core.OnMatchPlaying.Add(*this, [this] { AdvanceStart(Start::Versus); });

  // This event belongs to the match's controller, so it is subscribed to at each match's init and
  // not once for all.
  core.OnMatchInit.Add(*this, [this] { Match()->OnSyncQuantumDB.Add(*this, UnityDB::OnSyncQuantumDB); });
  core.OnMatchJoinedRoom.Add(*this, [this] { OnMatchJoinedRoom(); });
  core.OnMatchWarmUp.Add(*this, [this] { OnMatchWarmUp(); });
  core.OnCancelMatchDuringWarmUp.Add(*this, [this] { CancelStart(); });
  core.OnMatchFinished.Add(*this, [this] { base::Detach(LeaveUnseenMatch()); });
  core.OnMatchAbortError.Add(*this, [this] { base::Detach(LeaveUnseenMatch()); });
  core.OnLeaveMatchOnError.Add(*this, [this] { OnLeaveMatchOnError(); });
  core.OnMatchExited.Add(*this, [this] { base::Detach(OnMatchExited()); });
  core.OnMatchRequestCancelled.Add(*this, [this] { OnMatchRequestCancelled(); });
}

// ---- The start of an online match

void MatchSceneFlow::ShowStart(Start stage) {
  using Waiting = ZarnWaitingOpponentUI;
  using Starting = ZarnStartingMatchUI;
  // One row for each Start value. ShowStart dereferences what it finds, so a new stage needs a row
  // here as well.
  static constexpr struct Screens {
    Start stage;
    void (Waiting::*waiting)();
    void (Starting::*starting)();  // null: it stays as it is
  } kScreens[] = {
      {Start::Gone, &Waiting::Hide, &Starting::Hide},
      {Start::Searching, &Waiting::OnMatchRequested, &Starting::Hide},
      {Start::Found, &Waiting::ShowOpponentFound, &Starting::OnMatchFound},
      {Start::Joined, &Waiting::OnMatchJoinedRoom, &Starting::OnMatchJoinedRoom},
      {Start::WarmUp, &Waiting::OnMatchWarmUp, nullptr},
      {Start::Versus, &Waiting::OnMatchPlaying, &Starting::OnMatchPlaying},
  };
  // Set before the screens are told, so that whatever they call already sees the new stage.
  m_start = stage;
  const Screens& shown = *std::ranges::find(kScreens, stage, &Screens::stage);
  (WaitingScreen(m_app).*shown.waiting)();
  if (shown.starting) (ZarnStartingMatchUI::Instance()->*shown.starting)();
}

void MatchSceneFlow::AdvanceStart(Start stage) {
  // Gone can be left only through OnMatchRequested and OnPrepareRematch. A rejoined match that
  // reaches its room therefore passes here without showing a start screen.
  if (m_start != Start::Gone) ShowStart(stage);
}

void MatchSceneFlow::OnMatchRequested() {
  // Other matches leave the start at Gone, which silences the later AdvanceStart calls.
  if (!IsOnlineMatch()) return;
  ShowStart(Start::Searching);
  // Searching is gone through first, so the waiting screen gets its request call before it is told
  // of the opponent.
  if (Match()->IsRematch()) ShowStart(Start::Found);
}

// ---- Into a match

void MatchSceneFlow::OnMatchJoinedRoom() {
  AdvanceStart(Start::Joined);
  // Not ready yet: SetUpMatchScene sets it to true once the scene and its screen are there.
  Match()->UpdatePlayerSynchronizationKeyState(false);
  StartLoadingMatchScene();
}

void MatchSceneFlow::OnMatchWarmUp() {
  AdvanceStart(Start::WarmUp);
  // An online match has begun to load when its room was joined; starting here too would queue the
  // scene twice.
  if (Match()->Mode() != SDK::MatchMode::Online) StartLoadingMatchScene();
}

void MatchSceneFlow::StartLoadingMatchScene() {
  // From now until play, an end of the match is handled by LeaveUnseenMatch, and a cancelled
  // request has to bring the menu back.
  m_scene = Scene::Loading;
  m_app.BeforeLoadingMatchScene.Raise();
  const Match match;
  std::string scene = m_app.OverrideScene;
  // The type of a match that is rejoined is not known yet.
  if (scene.empty() && match->Setup()) scene = m_app.GetMatchScene(match->Setup()->id, StadiumIdOf(*match));
  if (scene.empty()) {
    // Missing setup is expected when rejoining, so only a known type without a scene is logged.
    if (match->Setup()) Logger::LogError("Match Override Scene  not found, loading default scene");
    scene = m_app.m_matchScenes.defaultScene.address;
  }
  ShowLoading(true);
  base::Detach(LoadMatchScene(match, scene));
}

Task<> MatchSceneFlow::LoadMatchScene(Match match, std::string scene) {
  if (match->Mode() == SDK::MatchMode::Online) {
    // The setting is in seconds: 1.5 waits 1500 ms. The other modes load at once.
    co_await base::MainQueue::Delay(static_cast<std::int64_t>(m_app.m_matchSceneLoadDelay * 1000));
  }
  if (match.IsOver()) co_return;
  // The menu's assets go before those of the match are asked for, so that the two sets need not be
  // held together.
  if (m_app.m_mainMenuSceneAssetsLoader) co_await m_app.m_mainMenuSceneAssetsLoader->Unload();
  // Drops an earlier match's task, which SetUpMatchScene would otherwise wait for.
  m_sceneAssets.reset();
  if (m_app.m_matchSceneAssetsLoader) m_sceneAssets = m_app.m_matchSceneAssetsLoader->LoadAsync();

  LoadSceneParameters request{.sceneAddress = scene};
  // A fallback equal to the scene itself would be pointless. The loader turns to it when the
  // wanted scene still has data to download.
  if (const std::string& usual = m_app.m_matchScenes.defaultScene.address; usual != scene) {
    request.fallbackSceneAddress = usual;
  }
  // The closures hold their own copies of the match, since they outlive this coroutine: LoadScene
  // only queues the request.
  request.activateCondition = [match] { return !match.IsOver() && MayShowScene(*match); };
  // Ends the loader's wait for a match that is over. The scene is still activated, but
  // onSceneInitialized is then not called.
  request.cancelCondition = [match] { return match.IsOver(); };
  request.onSceneInitialized = [this, match] { base::Detach(MatchSceneLoaded(match)); };
  request.onFailed = [match] {
    // The failure is passed to the match as a state, so it ends the way other cancelled starts do.
    if (!match.IsOver()) match->SetState(MatchStage::CancelMatchDuringWarmUp);
  };
  m_app.m_sceneLoader->LoadScene(std::move(request));
}

Task<> MatchSceneFlow::MatchSceneLoaded(Match match) {
  // Also reports this player ready, without which an online match would not get to the play
  // awaited below.
  co_await SetUpMatchScene(match);
  if (match.IsOver()) co_return;  // the loading screen stays for the way back
  ShowLoading(false, true);
  while (!match.IsOver() && match->State() != MatchStage::Playing) co_await base::MainQueue::NextFrame();
  if (match.IsOver()) co_return;

  Object& app = m_app.GetObject();
  // Added only where missing, so an existing component is not doubled. OnMatchExited destroys
  // both.
  if (!app.Get<QuantumRunner>()) app.Add<QuantumRunner>();
  if (!app.Get<EntityPrefabViewUpdater>()) app.Add<EntityPrefabViewUpdater>();
  app.Get<EntityPrefabViewUpdater>()->OnGameStart(match->Hosted()->Game());

  // The match has been seen from here on, so LeaveUnseenMatch no longer exits it.
  m_scene = Scene::Match;
  // An override holds for one match that comes to play.
  m_app.OverrideScene.clear();
  m_app.OnMatchSceneInitialized.Raise();
  engine::SetTargetFrameRate(m_app.m_targetFrameRate);

  if (m_start == Start::Gone) co_return;
  ShowStart(Start::Versus);  // anew: only now it is known who receives the kick-off
  // Seconds to milliseconds, rounded: 2.5 becomes 2500.
  co_await base::MainQueue::Delay(std::llrint(ZarnStartingMatchUI::Instance()->CinematicTime() * 1000));
  // After an early end another search may already be on show, and it must not be hidden.
  if (!match.IsOver()) ShowStart(Start::Gone);
}

Task<> MatchSceneFlow::SetUpMatchScene(Match match) {
  if (Ref<SceneAssetsLoader> assets = m_app.m_matchSceneAssetsLoader) {
    co_await assets->OnSceneLoaded();
    // Waits for the load begun in LoadMatchScene, which ran beside the reading of the scene.
    if (m_sceneAssets) co_await *m_sceneAssets;
    // On its way back the menu may have tried to unload while the load was still running, which
    // does nothing. The assets of a match that is over are therefore given up here.
    if (match.IsOver()) base::Detach(assets->Unload());
  }
  if (match.IsOver()) co_return;

  const bool isReplay = match->Mode() == SDK::MatchMode::Replay;
  auto screen = engine::Content::Get(isReplay ? m_app.m_matchReplayUIPrefab : m_app.m_matchIngameUIPrefab);
  co_await screen.Wait();
  if (match.IsOver()) co_return;
  // Without the prefab the match goes on, only without this screen.
  if (screen.Result()) engine::Copy(*screen.Result()->root);
  // Comes after the screen is in place, because the opponent's warm-up may start as soon as both
  // are ready.
  match->UpdatePlayerSynchronizationKeyState(true);

  // At least one frame passes, then as many as the match needs to create its callbacks. The loop
  // also ends with the match, hence the test after it.
  do {
    co_await base::MainQueue::NextFrame();
  } while (!match.IsOver() && !match->QuantumCallbacks());
  if (match.IsOver()) co_return;
  GameCallbacks& callbacks = *match->QuantumCallbacks();
  callbacks.AddDisposableObject(std::make_shared<ListenerDispatcher>(callbacks));
  // Undone by UnityDB::Dispose in OnMatchExited, or in the destructor.
  UnityDB::Init(true);
}

// ---- Out of it

// Its scene waits for play, which has ended before the scene was there. The result goes to the backend all the same.
Task<> MatchSceneFlow::LeaveUnseenMatch() {
  // A match whose scene has come to play, or that never began to load, is not exited from here.
  if (m_scene != Scene::Loading) co_return;
  // Taken before the frame's wait, so that a match which goes in that frame is noticed and no
  // later one is exited.
  const Match match;
  co_await base::MainQueue::NextFrame();
  if (match.IsOver()) co_return;
  SDK::Core& core = *SDK::Core::Instance();
  core.ExitCurrentMatch();
  base::Detach(core.User()->RefreshProfileAsync());  // no result screen waits for it
}

void MatchSceneFlow::OnMatchRequestCancelled() {
  CancelStart();
  if (m_scene != Scene::Menu) base::Detach(OnMatchExited());  // the room was joined already, and no exit will follow
}

// Whoever has not given up himself is told what has happened.
void MatchSceneFlow::CancelStart() {
  const SDK::Core& core = *SDK::Core::Instance();
  // Read before AdvanceStart sets the stage to Gone. A stage of Gone counts as having had an
  // opponent.
  const bool hadOpponent = m_start != Start::Searching;
  AdvanceStart(Start::Gone);
  WaitingScreen(m_app).OnCancel();
  const SDK::MatchController* match = core.MatchController();  // null after a refused request
  if (!match) return;
  std::string reason;
  switch (match->Mode()) {
    case SDK::MatchMode::Online:
      if (WaitingScreen(m_app).UserCancelled()) return;
      // Without an opponent the reason is an outdated client or else a search without result; with
      // one it is the own connection or else the opponent's. A broken connection at Found gives
      // "matchLost_msg".
      reason = ZarnLoc::GetError(!hadOpponent && core.OnlineMatchSession()->IsOutdated() ? "updated_msg"
                                 : !hadOpponent                                          ? "searchEnded_msg"
                                 : core.OnlineMatchSession()->IsConnectionInErrorState() ? "matchLost_msg"
                                                                                         : "opponentDisconnected_msg");
      break;
    case SDK::MatchMode::Offline:
      reason = ZarnLoc::GetError("default_msg");
      break;
    case SDK::MatchMode::Replay:
      reason = UnityCore::GetTranslationOrDefault("Replays/loadMatchError");
      break;
  }
  // The flag and the text are read now, as the match may be gone when the menu is ready.
  base::Detach(TellAtMenu([isRematch = match->IsRematch(), reason] {
    isRematch ? SDK::Core::Instance()->InvokeOnUnableToFindRematchOpponent() : TellPlayer(reason);
  }));
}

void MatchSceneFlow::OnLeaveMatchOnError() {
  const SDK::Core& core = *SDK::Core::Instance();
  const bool isReplay = core.MatchController()->Mode() == SDK::MatchMode::Replay;
  const char* reason = isReplay                                   ? "replayEnds_msg"  // somebody had left the match
                       : core.OnlineMatchSession()->WasReplaced() ? "matchElsewhere_msg"
                                                                  : "matchLost_msg";
  // The reason is settled while the controller is still there; only its text is looked up later.
  base::Detach(TellAtMenu([reason] { TellPlayer(ZarnLoc::GetError(reason)); }));
}

// The popup belongs to the menu, which may still be on its way back, or be loaded anew from the next frame on.
Task<> MatchSceneFlow::TellAtMenu(std::function<void()> tell) {
  // Waits before the first test, so that an exit caused by the same event can begin. m_leaving
  // covers the frame before the menu is asked for, and the loader's and the app's flags cover the
  // load itself.
  do {
    co_await base::MainQueue::Delay(100);
  } while (m_leaving || m_app.m_sceneLoader->IsSceneBeingLoaded() || m_app.MainMenuBeingLoaded() ||
           !ResponsePopup::HasInstance());
  tell();
}

Task<> MatchSceneFlow::OnMatchExited() {
  AdvanceStart(Start::Gone);
  m_scene = Scene::Menu;
  m_leaving = true;
  // Holds until OnMainMenuSceneInitialized puts back an answer of true.
  SDK::Core::Instance()->IsPlayerReadyToRematch = [] { return false; };
  // Forced, since a match that never came to play has left its count behind.
  ShowLoading(true, true);
  co_await base::MainQueue::NextFrame();
  // LoadMainMenuScene raises its own flag as its first step and takes over from this one.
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
