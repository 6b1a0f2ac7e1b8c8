// The game.

#include <fmt/core.h>
#include <malloc.h>

#include <fstream>
#include <iostream>
#include <span>

#include "client/app/core/client_program.h"
#include "client/app/core/game_script.h"
#include "client/devtools/developer_tools.h"
#include "game/match/house_opponents.h"
#include "game/start/app_start.h"
#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/folders.h"
#include "platform/base/logger.h"
#include "server/server.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::string_view kUsage = R"(game [options] [zarnvorda://LINK | https://INVITATION]
Starts the game. Its log is game.log in the profile's folder.
  --profile NAME     as another player of this machine
  --offline          without the backend; nothing is kept
  --tag TAG          the configuration tag, such as "dev"
  --new-player FILE  the profile with which a new account begins, such as data/profiles/established_player.json
  --tool NAME        opens a scene for developers:
)";

std::string ToolsUsage() {
  std::string lines;
  for (const ToolScene& tool : kToolScenes) lines += fmt::format("      {:21}{}\n", tool.name, tool.purpose);
  return lines;
}

struct Arguments {
  std::string profile, newPlayerFile, script, tool;
  ProgramChoices choices;
  engine::Options engine;
};

std::optional<Arguments> Parse(std::span<char*> words) {
  Arguments arguments;
  std::string size = "540x960";
  const std::map<std::string_view, std::string*> withValue = {{"--profile", &arguments.profile},
                                                              {"--tag", &arguments.choices.configTag},
                                                              {"--new-player", &arguments.newPlayerFile},
                                                              {"--script", &arguments.script},
                                                              {"--tool", &arguments.tool},
                                                              {"--size", &size}};
  for (std::size_t i = 0; i < words.size(); ++i) {
    const std::string_view word = words[i];
    if (withValue.contains(word) && i + 1 < words.size()) {
      *withValue.at(word) = words[++i];
    } else if (word == "--offline") {
      arguments.choices.offline = true;
    } else if (word.starts_with("https://") && word.find('?') != word.npos) {  // an invitation, as it was copied
      arguments.engine.arguments.push_back(fmt::format("zarnvorda://open{}", word.substr(word.find('?'))));
    } else if (word.find("://") != word.npos) {
      arguments.engine.arguments.emplace_back(word);
    } else {
      return std::nullopt;
    }
  }
  const std::optional<engine::IVec2> pixels = engine::ReadWindowSize(size);
  if (!pixels) return std::nullopt;
  if (!arguments.tool.empty() && !std::ranges::count(kToolScenes, arguments.tool, &ToolScene::name)) {
    return std::nullopt;
  }
  arguments.engine.size = *pixels;
  return arguments;
}

// Pictures and songs come and go with the scenes, on many threads. Left to itself the allocator soon puts them between
// the small things of each thread's own heap, where their room is not given back.
void KeepLargeBlocksApart() {
  mallopt(M_MMAP_THRESHOLD, 200 << 10);
  mallopt(M_TRIM_THRESHOLD, 8 << 20);
  mallopt(M_ARENA_MAX, 2);
}

int Play(Arguments arguments) {
  KeepLargeBlocksApart();
  const bool isScripted = !arguments.script.empty();
  services::ServiceOptions services = ServicesOfProfile(arguments.profile, base::ShippedDataFolder());
  if (!arguments.newPlayerFile.empty()) services.newPlayerFile = std::filesystem::canonical(arguments.newPlayerFile);
  services.openBackend = server::OpenBackend;
  services.manual = services.awaitAnswers = isScripted;
  arguments.engine.data = services.dataFolder;
  arguments.engine.profile = services.profileFolder;

  base::MakeFolders(services.profileFolder);
  std::ofstream file;  // opened by the first entry: a second start that only hands over a link leaves it alone
  base::LogListener log([&, path = services.profileFolder / "game.log"](const base::Logger::LogDescriptor& entry) {
    if (!file.is_open()) file.open(path);
    file << entry.ToString() << std::endl;
    if (entry.level <= base::Logger::LogLevel::Error && !isScripted) fmt::print(stderr, "{}\n", entry.ToString());
  });
  base::OnExit flush(base::Logger::Shutdown);

  std::optional<HouseOpponents> opponents;
  services.startHouseBot = [&opponents](const std::string& queue) { return opponents && opponents->Start(queue); };
  ClientProgram program(std::move(services), arguments.choices);
  program.toolScene = arguments.tool;
  opponents.emplace(HouseOpponents::Options{.stepped = isScripted});
  base::OnExit dismiss([&] { opponents.reset(); });  // before their server ends
  if (!isScripted) {
    engine::Engine engine(std::move(arguments.engine));
    program.Services();
    return engine.Run();
  }
  arguments.engine.drawing = engine::Drawing::Offscreen;
  arguments.engine.sound = false;
  engine::Driver driver(std::move(arguments.engine), base::UtcNow());
  program.Services();
  driver.betweenFrames.Add(program, [&] { opponents->KeepStep(); });
  driver.Begin();
  return GameScript(driver, std::cout).RunFile(arguments.script);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda

int main(int count, char** words) {
  using namespace Kalvon::ZarnVorda;
  std::optional<Arguments> arguments = Parse({words + 1, static_cast<std::size_t>(count - 1)});
  if (!arguments) {
    const bool isAskedFor = words[1] == std::string_view("--help");
    fmt::print(isAskedFor ? stdout : stderr, "{}{}{}{}", kUsage, ToolsUsage(), engine::Script::kUsage,
               GameScript::kOwnUsage);
    return isAskedFor ? 0 : 2;
  }
  try {
    return Play(*std::move(arguments));
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 1;
  }
}
