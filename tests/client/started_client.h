#pragma once
// The game as its program starts it, against the real server, without a display and on a clock that only the test
// moves. An error in the log that the test has not taken fails it; with SHOW_LOG set the whole log is printed.
//
//   StartedClient game;  // the established player, on Home
//   game.Play(R"(tap tab_button_store
//                until "Daily deals")");
//   EXPECT_EQ(game.User().Alias(), "Robin");

#include "client/app/core/client_program.h"
#include "platform/base/chance.h"
#include "platform/base/logger.h"
#include "platform/engine/test/harness.h"
#include "sdk/core/core.h"
#include "support/temporary_folder.h"
#include "support/test_world.h"

namespace Kalvon::ZarnVorda {
class HouseOpponents;
}

struct ClientOptions {
  bool established = true;  // otherwise a new player
  bool offline = false;
  std::string tag = {};
  base::Value settings = {};  // over the remote settings
  bool start = true;          // false: the test calls Start or Begin, after EditData for example
  bool pictures = false;      // for Screenshot and the word "picture"
  bool popups = false;        // those that come by themselves; they wait until Play("popups on")
  std::string layout = {};    // for classes that the game does not place: content with the address "test"
  bool house = false;         // who waits alone for an online match gets the house opponent, a process of his own
};

// What the engine finds when it starts, and leaves when it ends.
class ClientWorld {
 public:
  // Changes this test's copy of a JSON file of data/backend, data/gamedata or data/profiles. The server reads most of
  // them when it starts.
  void EditData(const std::string& file, const std::function<void(base::Value&)>& edit);
  void ChangeSettings(const base::Value& settings);
  void SetMatchLength(int seconds);
  void WithServer(const std::function<void(services::IBackend&)>& action);  // for server::Ban
  const std::filesystem::path& Folder() const { return m_folder.Path(); }   // a ConsoleProcess finds the server there

  InterceptedBackend::Intercept intercept;  // sees every request before the server does, and may answer in its place

 protected:
  explicit ClientWorld(const ClientOptions& options);
  ~ClientWorld();
  engine::Options EngineOptions(const ClientOptions& options) const;

  std::unique_ptr<Kalvon::ZarnVorda::HouseOpponents> m_opponents;

 private:
  services::ServiceOptions ServicesOf(const ClientOptions& options);

  TemporaryFolder m_folder;                // before the seed could decide its name
  base::RepeatableRun m_repeatable{2026};  // every run deals the same cards
  std::optional<base::LogListener> m_shownLog;
  Kalvon::ZarnVorda::ClientProgram m_program;
};

// The words of all labels of that name that are switched on, in the order of the scene.
std::vector<std::string> Labels(const engine::Object& below, std::string_view name);

class StartedClient : public ClientWorld, public engine::Harness {
 public:
  explicit StartedClient(ClientOptions options = {});
  ~StartedClient() { intercept = nullptr; }  // what it has captured may be gone

  void Start();         // from the first frame to a menu that takes taps
  void AwaitMenu();     // after a match or a reset
  void AwaitRestart();  // one that the game is about to make, up to its new menu
  void Restart();
  void StartTraining();  // up to the match's own controls

  Kalvon::SDK::Core& GetCore() const;
  Kalvon::SDK::User& User() const { return *GetCore().User(); }
  int Coins() const;
  int Gems() const;
  int Copies(const std::string& card) const;  // spare ones, of a card that he owns

  std::string Belongings();  // on Home: money, experience, chests, cards and deck

  std::string Words(std::string_view name);  // of the first label at or below that object
  static bool IsWaiting();                   // behind the "please wait" popup
  static bool IsOpeningChest();
  void EmptyTheChest();
  std::string TakeMailedCode();  // the six digits of the one mail that the server has sent

  void Do(const std::string& instruction);  // a text command, to its end
  // The words of "game --help", of which "picture" does nothing without pictures. Throws at a line that does not hold.
  void Play(std::string_view script);
  template <class T>
  T Await(base::Task<T> task) {
    if (!WaitUntil([&] { return task.Done(); })) throw std::runtime_error("The task has not ended");
    return task.Result();
  }

 private:
  bool m_hasPictures;
};
