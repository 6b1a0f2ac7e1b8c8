#pragma once
// Opponents for a player who waits alone: consoles that play one match as an online bot, each with a profile of its own
// on this machine's server. They end with this object, and with this program however that ends.

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/child_process.h"
#include "platform/base/clock.h"
#include "platform/base/folders.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {
class Core;
}

namespace Kalvon::ZarnVorda {

class HouseOpponents {
 public:
  // What a stepped console says when it has done a line.
  static constexpr std::string_view kAcknowledgement = "[ready]";
  static constexpr int kOtherVersion = 3;  // a console's exit code when this program is not of its version

  struct Options {
    std::filesystem::path console = base::ProgramFolder() / "console";
    std::filesystem::path dataHome = {};  // in place of XDG_DATA_HOME
    bool stepped = false;                 // for a program on handed-in time: their clocks move only by KeepStep
  };

  explicit HouseOpponents(Options options) : m_options(std::move(options)) {}

  // Lets this bot of the game data play in that queue, unless somebody is on his way there or all are busy. False when
  // nobody will ever come: the game has been updated while this program was open, or its console is gone.
  bool Start(const std::string& queue, const base::Value& bot);

  // Between two frames: lets the stepped ones catch up with this program's clock, and waits until they have.
  void KeepStep();

  // For the opponent's own core: he leaves when the match has ended, when it is deserted, or when nobody has come.
  static void PlayOneMatch(SDK::Core& core);

 private:
  struct Opponent {
    std::string queue, profile;
    std::unique_ptr<base::ChildProcess> console;
    std::int64_t started = base::SteadyNow();
    std::int64_t clock = started;  // how far he has come
    int linesDue = 1;              // acknowledgements that he owes: for his start, and for each line

    void Tell(std::string_view line);
  };

  std::string FreeProfile(const std::string& name) const;
  static bool AwaitAcknowledgements(Opponent& opponent);

  Options m_options;
  std::vector<std::shared_ptr<Opponent>> m_opponents;
};

}  // namespace Kalvon::ZarnVorda
