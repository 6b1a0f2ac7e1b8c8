// The steps that keep the script in time with the match.

#include "game/match/kalvon_game_match.h"
#include "game/tutorial/game_steps.h"
#include "game/tutorial/handlers.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/base/logger.h"
#include "sdk/core/core.h"
#include "sdk/tutorial/tutorial_step.h"
#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Waits until the match has a setup whose id equals the first argument exactly. Without a match or
// a setup it goes on waiting.
class WaitMatchStartWithTypeCommand : public SDK::TutorialStep {
 public:
  explicit WaitMatchStartWithTypeCommand(const SDK::StepRow& row) : m_matchType(row.Text(0)) {}

 private:
  void Update() override {
    const SDK::MatchController* match = GetCore().MatchController();
    if (match && match->Setup() && match->Setup()->id == m_matchType) Complete();
  }

  std::string m_matchType;
};

class WaitForQuantumSimulationStartedCommand : public SDK::TutorialStep {
  void Update() override {
    // Game data is reached through the frame, so both exist once this step is done.
    if (TutorialMatch::GameData()) Complete();
  }
};

// Until the first play is about to begin and can be seen; it may hold the match there.
class WaitForMatchSceneCommand : public SDK::TutorialStep {
 public:
  explicit WaitForMatchSceneCommand(const SDK::StepRow& row) : m_startPaused(row.JsonBool(0)) {}

 private:
  void Update() override {
    const ZarnGameData* game = TutorialMatch::GameData();
    if (!game) return;
    if (const GamePhase phase = game->currentState.gamePhase;
        phase != GamePhase::PreSnap && phase != GamePhase::Kickoff) {
      return;
    }
    Frame& f = *TutorialMatch::CurrentFrame();
    // The pause comes before the scene check, so the match is already held while the scene still
    // loads. If pausing fails and the match is not paused already, the next update tries again. A
    // match that may not be changed skips the pause and only waits for the scene.
    if (m_startPaused && TutorialMatch::CanBeChanged() && !f.PauseMatch() && !f.IsMatchPaused()) return;
    const auto* scenes = Handler<IWaitForSceneTypeReady>();
    if (scenes && scenes->IsSceneReady("Match")) Complete();
  }

  bool m_startPaused;
};

class WaitGamePhaseCommand : public SDK::TutorialStep {
 public:
  explicit WaitGamePhaseCommand(const SDK::StepRow& row) : m_phase(base::EnumOf<GamePhase>(row.Text(0))) {}

  bool Completed() const override {
    const ZarnGameData* game = TutorialMatch::GameData();
    // A name that is no phase leaves m_phase empty. An empty optional equals no phase, so the step
    // goes on waiting and logs at each query while there is game data.
    if (game && !m_phase) {
      Helpers::LogError(*TutorialMatch::CurrentFrame(),
                        "[Tutorial Commands] waitGamePhase command not supported gamephase");
    }
    return game && game->currentState.gamePhase == m_phase;
  }

 private:
  std::optional<GamePhase> m_phase;
};

// Whole seconds of the match's ticks, which go on in a pause.
class InGameDelayCommand : public SDK::TutorialStep {
 public:
  // The argument is in milliseconds and the division drops the rest: 2500 waits 2 seconds, and 999
  // waits none.
  explicit InGameDelayCommand(const SDK::StepRow& row) : m_seconds(row.Integer(0) / 1000) {}

 private:
  void Execute() override {
    if (!GetCore().MatchController()) return Complete();
    // Held weakly, so that the step notices when the token of this match is gone and ends, instead
    // of counting on in another match.
    m_match = GetCore().MatchController()->Token();
    m_delayInSeconds = m_seconds;
  }
  void Update() override {
    if (m_match.expired() || !GetCore().MatchController() || m_delayInSeconds <= 0) return Complete();
    const Frame* f = TutorialMatch::CurrentFrame();
    // Updates and ticks need not keep step. Time is taken off only when the frame number differs
    // from the one seen last, so a frame met in two updates counts once.
    if (f && std::exchange(m_tick, f->Number()) != f->Number()) m_delayInSeconds -= f->DeltaTime();
  }

  std::int32_t m_seconds, m_tick = 0;
  FP m_delayInSeconds = 0;
  std::weak_ptr<const void> m_match;
};

// "Touchdown", "Tackle", "InterceptedPass", "Down1", or "Down4", which pauses until its popup is closed.
class WaitForGameEventCommand : public SDK::TutorialStep {
 public:
  // The popup's id and message are used by "Down4" only.
  explicit WaitForGameEventCommand(const SDK::StepRow& row)
      : m_event(row.Text(0)), m_popupId(row.Text(1)), m_popupMessage(row.Text(2)) {}

 private:
  // Touchdowns, tackles and interceptions complete the step through the subscriptions made here,
  // while the two downs are polled in Update.
  void Execute() override {
    m_atFourthDown = false;
    if (!HasMatch()) return;
    if (m_event == "Touchdown") EventOnTouchdown::OnRaised.Add(*this, [this](const auto&) { Complete(); });
    if (m_event == "Tackle") EventOnTackle::OnRaised.Add(*this, [this](const auto&) { Complete(); });
    if (m_event == "InterceptedPass") {
      EventOnPassResolution::OnRaised.Add(*this, [this](const EventOnPassResolution& pass) {
        Frame* f = TutorialMatch::CurrentFrame();
        // A pass can be resolved in other ways too, so only an interception counts, and only if
        // its unit is found in the current frame.
        if (f && f->Get(pass.unit) && pass.resolutionType == PassResolutionType::Interception) Complete();
      });
    }
    // The play buttons are hidden for the whole wait; UpdateFourthDown shows them again when it
    // ends the step.
    if (m_event == "Down4") ShowPlayCalls(false);
  }

  void Update() override {
    if (!HasMatch()) return;
    if (m_event == "Down1" && IsBeforeDown(1)) Complete();
    if (m_event == "Down4") UpdateFourthDown(*TutorialMatch::CurrentFrame());
  }

  // Works in two stages, told apart by m_atFourthDown. First it waits for the fourth down, pauses
  // the match and opens the popup; then it waits until the popup is closed, shows the play buttons
  // and resumes. The end of the match finishes either stage.
  void UpdateFourthDown(Frame& f) {
    const bool isOver = f.GetMatchState()->matchState == MatchState::Finish;
    // Without a popup id nothing counts as open, so such a pause ends on the next update.
    if (isOver || (m_atFourthDown && !IsPopupOpen())) {
      ShowPlayCalls(true);
      // Only a pause that this step made is lifted.
      if (m_atFourthDown) f.ResumeMatch();
      return Complete();
    }
    // The down counts only while the team of user 0 has the offense.
    if (m_atFourthDown || !IsBeforeDown(4) || !f.GetGameData().IsOffenseTeam(&f.GetUser(0))) return;
    // If the match can't be paused the flag stays false, and the next update tries again.
    m_atFourthDown = TutorialMatch::CanBeChanged() && f.PauseMatch();
    if (!m_atFourthDown || m_popupId.empty() || m_popupMessage.empty() || IsPopupOpen()) return;
    if (auto* popups = Handler<SDK::IShowPopUp>()) popups->ShowSimplePopUp(m_popupId, m_popupMessage, "");
  }

  // Without one there is nothing to wait for.
  bool HasMatch() {
    if (TutorialMatch::GameData()) return true;
    base::Logger::LogError("[Tutorial Commands] can't execute WaitForGameEvent command -- frame null");
    // Ending the step keeps the script from hanging when the match goes away during the wait.
    // Callers must return at once on false, because the step is then done and there may be no
    // frame.
    Complete();
    return false;
  }
  static bool IsBeforeDown(int down) {
    // Reads the game data without a null check, so HasMatch must have returned true in the same
    // update.
    const GameState& state = TutorialMatch::GameData()->currentState;
    return state.downs == down && state.gamePhase == GamePhase::PreSnap;
  }
  bool IsPopupOpen() {
    const auto* popups = m_popupId.empty() ? nullptr : Handler<SDK::IWaitClosePopUpHandler>();
    return popups && popups->IsPopUpOpen(m_popupId);
  }
  void ShowPlayCalls(bool show) {
    if (auto* buttons = Handler<ISetPlayButton>()) buttons->SetShowButton(show);
  }

  std::string m_event, m_popupId, m_popupMessage;
  bool m_atFourthDown = false;
};

}  // namespace

// The step classes are hidden in the unnamed namespace, so a new one can be built from outside
// only if it is listed here.
StepBuilders WaitStepBuilders() {
  return {
      SDK::BuilderOf<WaitMatchStartWithTypeCommand>("WaitMatchStartWithType"),
      SDK::BuilderOf<WaitForQuantumSimulationStartedCommand>("WaitForQuantumSimulationStarted"),
      SDK::BuilderOf<WaitForMatchSceneCommand>("WaitForMatchScene"),
      SDK::BuilderOf<WaitGamePhaseCommand>("WaitGamePhase"),
      SDK::BuilderOf<InGameDelayCommand>("InGameDelay"),
      SDK::BuilderOf<WaitForGameEventCommand>("WaitForGameEvent"),
  };
}

}  // namespace Kalvon::ZarnVorda
