/*
 * Takes the football out of a started game and leaves the rest of the match handling in place.
 * PlainGame puts its own builders into the options, the core gets its match controllers and
 * recordings from them, and so the match of such a game is a PlainMatch. That match notes the
 * calls it receives in public fields, which a test reads through Match(). The waiting methods run
 * the app until a condition holds, and Refuse makes chosen requests fail meanwhile.
 */
#pragma once
// The app with a match that has no football in it: it plays from its first update until the test ends it.
//
//   PlainGame game;
//   game->RequestNewMatch("localTraining");
//   game.WaitFor(EState::Playing);
//   game.Match().Finish(7, 3);

#include <gmock/gmock.h>

#include "game/match/kalvon_game_builders.h"
#include "platform/services/hub.h"
#include "sdk/core/core_builders.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/match/recorded_match.h"
#include "sdk/recording/match_recording.h"
#include "sdk/tutorial/step_builder.h"
#include "sdk/user/user.h"
#include "support/started_game.h"

namespace Kalvon::SDK {

using EState = MatchController::EState;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Adds to a recording base what a concrete class needs: its record and the class names. The record
// is public because PlainMatch::Record fills it from outside.
template <class Recording, class Record>
class PlainRecording : public Recording {
 public:
  struct Data : Record {
    std::string_view ClassName() const override { return "PlainData"; }
  } data;

  const RecordData& GetRecordData() const override { return data; }

 protected:
  // Starts from a fresh record, so nothing of an earlier one remains when it is filled again.
  RecordData& CreateRecordData() override { return data = {}; }
  std::string_view ClassName() const override { return "PlainRecording"; }
};
using PlainReplay = PlainRecording<MatchReplay, ReplayData>;
using PlainSnapshot = PlainRecording<MatchSnapshot, SnapshotData>;

class PlainMatch : public MatchController {
 public:
  using MatchController::AbortMatchChecksumError;
  using MatchController::MatchController;
  using MatchController::SendEmojiToRoom;

  // Both scores go in before the match is finished, so that it ends with them: Finish(7, 3) hands
  // 7 to the first team and 3 to the second. The task is detached, so the call does not wait for
  // it; a test that needs the end has to run the game until then. Both teams must exist.
  void Finish(std::int32_t first, std::int32_t second) {
    Teams()[0]->UpdateScore(first);
    Teams()[1]->UpdateScore(second);
    base::Detach(FinishMatchAsync());
  }

  // These four fields only grow during the life of a match: nothing here resets them, so a test
  // compares them with what it has caused so far.
  float seconds = 0;
  int reconnects = 0;
  std::vector<std::int32_t> selections;
  std::vector<WorldPosition> drops;

  void SelectCard(const std::string& userId, std::int32_t handIndex) override {
    selections.push_back(handIndex);
    GetTeamMember(userId)->UpdateSelectedCard(handIndex);
  }
  bool PlaySelectedCard(const std::string& userId, WorldPosition position, std::int32_t) override {
    drops.push_back(position);
    // No card stays selected after the drop. It succeeds at whatever position it is given, as
    // there is no field to check it against.
    GetTeamMember(userId)->UpdateSelectedCard(-1);
    return true;
  }
  std::shared_ptr<MatchReplay> GenerateMatchReplay() override { return Record<PlainReplay>(); }
  std::shared_ptr<MatchSnapshot> TakeSnapshot() override { return Record<PlainSnapshot>(); }
  void InternalReconnect() override { ++reconnects; }

 private:
  template <class Recording>
  std::shared_ptr<Recording> Record() {
    auto recording = std::make_shared<Recording>();
    // The record has to be filled before it is encoded, or the recording would carry an empty one.
    CreateFromMatch(recording->data, *this);
    recording->EncodeData();
    return recording;
  }

  // A recording with this mark stands for one whose frame or inputs the simulation refuses.
  void InternalStartMatch() override {
    // Only the presence of the key counts, not its value. Throwing comes first, so an online
    // session gets no signal from a damaged match.
    if (CustomData().Find("damaged")) throw std::runtime_error("The frame cannot be read");
    if (Mode() == MatchMode::Online) m_core.OnlineMatchSession()->SignalSimulationStarted();
  }
  void InternalUpdateSimulation(float timeDelta) override {
    MatchController::InternalUpdateSimulation(timeDelta);
    seconds += timeDelta;
    // The base update runs first, so this tests the state it has left. There is no countdown: one
    // update in warm-up is enough.
    if (State() == EState::WarmUp) StartPlaying();
  }
};

class PlainBuilders : public CoreBuilders {
  std::unique_ptr<MatchController> CreateMatchController(Core& core) override {
    return std::make_unique<PlainMatch>(core);
  }
  std::shared_ptr<MatchReplay> CreateMatchReplay() override { return std::make_shared<PlainReplay>(); }
  std::shared_ptr<MatchSnapshot> CreateMatchSnapshot() override { return std::make_shared<PlainSnapshot>(); }
  std::vector<MatchTestDefinition> GetMatchTestDefinitions() override { return {}; }
  std::vector<DefaultStepBuilder> TutorialStepBuilders() override {
    return ZarnVorda::KalvonGameBuilders().TutorialStepBuilders();  // the shipped tutorials name them
  }
};

class PlainGame : public StartedGame {
 public:
  explicit PlainGame(GameOptions options = {}) : StartedGame(WithPlainMatch(std::move(options))) {}

  PlainMatch& Match() const {
    if (!GetCore().MatchController()) throw std::logic_error("There is no match");
    // The cast is unchecked. It holds because WithPlainMatch installs PlainBuilders, whose
    // controllers are PlainMatch objects.
    return static_cast<PlainMatch&>(*GetCore().MatchController());
  }
  PhotonOnlineSession& Session() const { return *GetCore().OnlineMatchSession(); }

  bool WaitFor(EState state) {
    // Match() throws when there is none, so its presence is tested first. A wait may therefore
    // begin before the match is made.
    return RunUntil([&] { return GetCore().MatchController() && Match().State() == state; });
  }
  // Without a match, and in no room: all is ready for the next one.
  bool WaitForMenu(std::int64_t patience = Patience) {
    return RunUntil(
        [&] {
          return !GetCore().MatchController() && InState<MenuState>() && Session().SessionState().IsIdle() &&
                 Session().IsConnectionReady() && !Session().InRoom();
        },
        patience);
  }

  // The backend fails each of these requests while the condition holds.
  void Refuse(std::string request, std::function<bool()> condition) {
    // Captured by value, as the handler outlives this call. The condition is asked anew at each
    // request of that name, so a test can end the failure by changing what it reads. With nullopt
    // the request takes its usual way. A second Refuse replaces the first.
    intercept = [=](const services::Request& sent) -> std::optional<services::Outcome<Value>> {
      if (sent.arguments["name"].As<std::string>() != request || !condition()) return std::nullopt;
      return services::MakeError(services::ErrorCode::InternalError, "The backend is down");
    };
  }
  std::int32_t Matches(std::string_view outcome) {
    Run(500);  // the profile catches up by itself after a match
    Await(User().RefreshProfileAsync());
    // A statistic that is not there yet reads as 0.
    return User().Statistics()["matches." + std::string(outcome)].As<std::int32_t>().value_or(0);
  }

 private:
  // Static, since it runs before the base class is constructed. Builders given by the caller are
  // replaced.
  static GameOptions WithPlainMatch(GameOptions options) {
    options.builders = [] { return std::make_unique<PlainBuilders>(); };
    return options;
  }
};

// The names of the match events in a log, in their order.
inline std::vector<std::string> MatchEventsIn(const std::string& log) {
  constexpr std::string_view Mark = "[Match Event] ";
  std::vector<std::string> names;
  for (std::size_t at = log.find(Mark); at != log.npos; at = log.find(Mark, at)) {
    at += Mark.size();
    // In "[Match Event] Goal. " the mark fills 0 to 13, so the name starts at 14 and the dot at 18
    // ends it after 4 characters. A name that runs to the end of the log is taken whole, since
    // substr cuts an overlong count.
    names.push_back(log.substr(at, log.find_first_of(". \n", at) - at));
  }
  return names;
}

}  // namespace Kalvon::SDK
