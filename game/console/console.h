#pragma once
// The app in a shell. Each line of standard input is an instruction, and they run one after the other; the end of the
// input shuts the app down. The console has one word of its own: "wait SECONDS" or "wait STATE".

#include <optional>
#include <string>

#include "game/console/console_output.h"
#include "game/console/headless_app.h"
#include "game/match/house_opponents.h"
#include "platform/base/clock.h"

namespace Kalvon::ZarnVorda {

struct ConsoleOptions {
  std::string profile;  // empty: the one that the window has too
  bool offline = false;
  bool house = false;  // started by another program, as its house opponent

  // For another program that drives this one. After start-up the clock moves only by "wait"; an instruction is merely
  // begun; and the start, like every line, is acknowledged by a line of its own: HouseOpponents::kAcknowledgement.
  bool stepped = false;
};

class Console {
 public:
  Console(ConsoleOptions options, const std::filesystem::path& dataFolder);
  int Run();  // the program's exit status

 private:
  bool Frame();  // false once the app has ended
  bool RunWhile(const std::function<bool()>& condition);
  std::optional<std::string> ReadLine();
  void Execute(const std::string& line);
  void Wait(const std::vector<std::string>& words);
  bool IsBusy() const;
  bool IsIn(const std::string& stateName) const;

  ConsoleOptions m_options;
  std::optional<base::ManualClock> m_steppedClock;
  ConsoleOutput m_output;
  HeadlessApp m_app;
  HouseOpponents m_houseOpponents{HouseOpponents::Options{}};  // they end before the server does
  std::int64_t m_lastFrame;
  std::string m_input;
  bool m_inputEnded = false;
};

}  // namespace Kalvon::ZarnVorda
