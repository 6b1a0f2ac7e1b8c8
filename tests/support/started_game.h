#pragma once
// The app as the console starts it, against the real server, in a folder of its own and on a clock that only the test
// moves. An error in the log that the test has not taken fails it; with SHOW_LOG set the whole log is printed.
//
//   StartedGame game;  // a new player, at the menu
//   game.Do("setalias Robin en");
//   game.Restart();
//   EXPECT_EQ(game.User().Alias(), "Robin");

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/date_time.h"
#include "platform/services/common.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "support/other_player.h"

namespace services {
class Hub;
class IBackend;
struct Request;
}  // namespace services
namespace Kalvon::ZarnVorda {
class HeadlessApp;
}

struct GameOptions {
  std::int64_t utc = 1'773'230'400'000;  // a Wednesday noon
  bool offline = false;
  bool established = false;   // every new account begins as profiles/established_player.json
  base::Value settings = {};  // over the remote settings
  bool start = true;          // false: the test calls Start or Launch, after EditData for example
  std::function<void(Kalvon::SDK::Core&)> prepare = {};  // with each new core, before it is initialised
  std::function<std::unique_ptr<Kalvon::SDK::CoreBuilders>()> builders = {};  // in place of the game's
};

class StartedGame {
 public:
  using Core = Kalvon::SDK::Core;
  static constexpr std::int64_t Patience = 60'000;

  explicit StartedGame(GameOptions options = {});
  ~StartedGame();

  Core& GetCore() const;
  Core* operator->() const { return &GetCore(); }
  Kalvon::SDK::User& User() const { return *GetCore().User(); }
  template <class T>
  T* State() const {
    return GetCore().GameStateManager()->GetState<T>();
  }
  template <class T>
  bool InState() const {
    return State<T>() != nullptr;
  }
  template <class T>
  T& Command() const {  // of the menu
    return State<Kalvon::SDK::MenuState>()->Command<T>();
  }

  // Runs the instruction to its end and a few frames more. Gives what was logged meanwhile, one entry a line.
  std::string Do(const std::string& instruction);

  // Time, in milliseconds. It passes in frames of one tick of the match.
  void Frame();
  void Run(std::int64_t span);
  bool RunUntil(const std::function<bool()>& condition, std::int64_t patience = Patience);  // false fails the test
  void Jump(std::int64_t span);  // at once, as if the machine had slept, and then a few seconds in frames
  void JumpDays(int days) { Jump(days * base::DayMs); }
  template <class T>
  T Await(base::Task<T> task) {
    if (!RunUntil([&] { return task.Done(); })) throw std::runtime_error("The task has not ended");
    return task.Result();
  }

  // The log.
  std::vector<std::string> TakeErrors();  // the messages of errors and exceptions, which are thereby expected
  std::string TakeLog();                  // everything since the last Do or TakeLog

  // The program's life. Stop also closes the server, unless another player is connected.
  void Launch();  // only begins; frames do the rest
  void Start();   // up to the menu and the first badges, news and stores
  void Stop();
  void Kill();  // destroys the app without a shutdown
  void Restart();
  void SwitchTo(const std::string& profile);  // restarts as another player of this machine; the first is "first"
  Kalvon::ZarnVorda::HeadlessApp& App() const;

  // The world around it.
  OtherPlayer& Other(const std::string& name);  // the same account as SwitchTo(name)
  services::Hub& Hub();
  void WithServer(const std::function<void(services::IBackend&)>& action);  // for server::Ban
  // Sees every request before the server does, and may answer in its place.
  std::function<std::optional<services::Outcome<base::Value>>(const services::Request&)> intercept;
  const std::filesystem::path& Folder() const;
  // Changes this test's copy of a JSON file of data/backend, data/gamedata or data/profiles. The server reads most of
  // them when it starts.
  void EditData(const std::string& file, const std::function<void(base::Value&)>& edit);
  void ChangeSettings(const base::Value& settings);  // a key without a value is removed

 private:
  struct World;
  std::unique_ptr<World> m_world;
};
