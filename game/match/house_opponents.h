#pragma once
// Opponents for a player who waits alone: for each queue one console that plays as an online bot, with a profile of its
// own on this machine's server. They end with this object, and with this program however that ends.

#include <filesystem>
#include <map>
#include <string>

#include "platform/base/child_process.h"
#include "platform/base/folders.h"

namespace Kalvon::SDK {
class Core;
}

namespace Kalvon::ZarnVorda {

class HouseOpponents {
 public:
  explicit HouseOpponents(std::filesystem::path console = base::ProgramFolder() / "console")
      : m_console(std::move(console)) {}

  bool Start(const std::string& queue);  // unless he is there already; false, with an error in the log, when he is not

  // For the opponent's own core. Playing a deserted match to its end, he would keep the next player waiting for
  // minutes.
  static void LeaveDesertedMatches(SDK::Core& core);

 private:
  std::filesystem::path m_console;
  std::map<std::string, base::ChildProcess> m_byQueue;
};

}  // namespace Kalvon::ZarnVorda
