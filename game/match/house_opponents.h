#pragma once
// Opponents for a player who waits alone: for each queue one console that plays as an online bot, with a profile of its
// own on this machine's server. They end with this object, and with this program however that ends.

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "platform/base/child_process.h"
#include "platform/base/folders.h"

namespace Kalvon::SDK {
class Core;
}

namespace Kalvon::ZarnVorda {

class HouseOpponents {
 public:
  // What a stepped console says when it has done a line.
  static constexpr std::string_view kAcknowledgement = "[ready]";

  struct Options {
    std::filesystem::path console = base::ProgramFolder() / "console";
    std::filesystem::path dataHome = {};  // in place of XDG_DATA_HOME
    bool stepped = false;                 // for a program on handed-in time: their clocks move only by KeepStep
  };

  explicit HouseOpponents(Options options) : m_options(std::move(options)) {}

  bool Start(const std::string& queue);  // unless he is there already; false, with an error in the log, when he is not

  // Between two frames: lets the stepped ones catch up with this program's clock, and waits until they have.
  void KeepStep();

  // For the opponent's own core. Playing a deserted match to its end,
  // he would keep the next player waiting for minutes.
  static void LeaveDesertedMatches(SDK::Core& core);

 private:
  struct Opponent {
    std::unique_ptr<base::ChildProcess> console;
    std::int64_t clock;  // how far he has come, as SteadyNow says it
    int linesDue = 1;    // acknowledgements that he owes: for his start, and for each line

    void Tell(std::string_view line);
  };

  static bool AwaitAcknowledgements(Opponent& opponent);

  Options m_options;
  std::map<std::string, Opponent> m_byQueue;
};

}  // namespace Kalvon::ZarnVorda
