// The app without a screen, driven by lines of text.

#include "game/console/console.h"

#include <fmt/core.h>

#include <span>

#include "game/match/house_opponents.h"
#include "game/start/app_start.h"
#include "platform/base/folders.h"

namespace {

// Turns the words of the command line into ConsoleOptions, hands them to Console together with the
// shipped data folder, and passes on the exit code of its Run. Words that Parse cannot read end
// the program with this text on the error stream and code 2; an exception ends it with its message
// there.
constexpr std::string_view kUsage = R"(console [--profile NAME] [--offline] [--stepped] [--house]
Starts the app without a screen and runs each line of standard input as an instruction: "help" lists them,
"wait SECONDS" and "wait STATE" let time pass, and the end of the input shuts the app down.
  --profile NAME  as another player of this machine
  --offline       without the backend; nothing is kept
  --stepped       the clock moves only by "wait", and every line is acknowledged
  --house         as the opponent that the game starts for a lone player: leaves a match when that player has
)";

std::optional<Kalvon::ZarnVorda::ConsoleOptions> Parse(std::span<char*> words) {
  Kalvon::ZarnVorda::ConsoleOptions options;
  for (std::size_t i = 0; i < words.size(); ++i) {
    std::string_view word = words[i];
    // The name is taken with ++i, so the loop does not read it as an option. A --profile at the
    // very end fails this test, matches no other branch and is refused.
    if (word == "--profile" && i + 1 < words.size()) {
      options.profile = words[++i];
    } else if (word == "--offline") {
      options.offline = true;
    } else if (word == "--house") {
      options.house = true;
    } else if (word == "--stepped") {
      options.stepped = true;
    } else {
      return std::nullopt;
    }
  }
  return options;
}

}  // namespace

int main(int count, char** arguments) {
  if (count == 2 && arguments[1] == std::string_view("--help")) {
    fmt::print("{}", kUsage);
    return 0;
  }
  auto options = Parse({arguments + 1, static_cast<std::size_t>(count - 1)});
  if (!options) {
    fmt::print(stderr, "{}", kUsage);
    return 2;
  }
  try {
    return Kalvon::ZarnVorda::Console(*options, base::ShippedDataFolder()).Run();
  } catch (const Kalvon::ZarnVorda::OtherVersionRuns& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    // The code is a constant of HouseOpponents, so its meaning is shared with that class; other
    // exceptions give 1.
    return Kalvon::ZarnVorda::HouseOpponents::kOtherVersion;
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 1;
  }
}
