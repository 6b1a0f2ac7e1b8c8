// The game.

#include <fmt/core.h>
#include <malloc.h>
#include <unistd.h>

#include <fstream>
#include <iostream>
#include <span>

#include "client/app/core/client_program.h"
#include "client/app/core/game_script.h"
#include "client/devtools/developer_tools.h"
#include "game/match/house_opponents.h"
#include "game/start/app_end.h"
#include "game/start/app_start.h"
#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/folders.h"
#include "platform/base/logger.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/services/later_starts.h"
#include "platform/services/services.h"
#include "platform/services/state_folder.h"
#include "server/server.h"

namespace Kalvon::ZarnVorda {
namespace {

// Runs the game for one profile, from the command line to the last guest. main parses the words;
// Play prepares the services, takes the profile's lock and runs a ClientProgram, in a window or
// offscreen by a script. Meanwhile HouseOpponents starts the bots that the services ask for. The
// order of the ends matters: the program goes first, then the lock is given up, and a hub that the
// program hosted can go on serving users who are still in its rooms.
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

// An invitation comes as it was copied, also with words around its address.
std::string_view QueryOfInvitation(std::string_view text) {
  // A search without a hit gives npos, which min turns into the text's end, so a text without such
  // an address comes out empty. An address that ends in "x?code=7)." gives "?code=7": the full
  // stop and the bracket are cut off before the query is looked for.
  text.remove_prefix(std::min(text.find("https://"), text.size()));
  text = text.substr(0, text.find_first_of(" \t\n"));
  text = text.substr(0, text.find_last_not_of(".,!?)") + 1);
  return text.substr(std::min(text.find('?'), text.size()));
}

std::optional<Arguments> Parse(std::span<char*> words) {
  Arguments arguments;
  arguments.engine.size = engine::IVec2(0);
  std::string size;
  const std::map<std::string_view, std::string*> withValue = {{"--profile", &arguments.profile},
                                                              {"--tag", &arguments.choices.configTag},
                                                              {"--new-player", &arguments.newPlayerFile},
                                                              {"--script", &arguments.script},
                                                              {"--tool", &arguments.tool},
                                                              {"--size", &size}};
  for (std::size_t i = 0; i < words.size(); ++i) {
    const std::string_view word = words[i];
    // An option with a value that stands last fails this test and is refused further down, since
    // it is no link either.
    if (withValue.contains(word) && i + 1 < words.size()) {
      *withValue.at(word) = words[++i];
    } else if (word == "--offline") {
      arguments.choices.offline = true;
    } else if (const std::string_view query = QueryOfInvitation(word); !query.empty()) {
      // The query moves to the game's own scheme, so what reads the links later meets one form of
      // invitation.
      arguments.engine.arguments.push_back(fmt::format("zarnvorda://open{}", query));
    } else if (word.find("://") != word.npos) {
      arguments.engine.arguments.emplace_back(word);
    } else {
      return std::nullopt;
    }
  }
  if (!size.empty()) {
    const std::optional<engine::IVec2> pixels = engine::ReadWindowSize(size);
    if (!pixels) return std::nullopt;
    arguments.engine.size = *pixels;
  }
  // Refuses an unknown tool before anything is started or locked.
  if (!arguments.tool.empty() && !std::ranges::count(kToolScenes, arguments.tool, &ToolScene::name)) {
    return std::nullopt;
  }
  return arguments;
}

// Pictures and songs come and go with the scenes, on many threads. Left to itself the allocator soon puts them between
// the small things of each thread's own heap, where their room is not given back. What every frame needs anew it keeps:
// without a graphics card that is many megabytes, and to fetch them each time takes longer than the drawing.
void KeepLargeBlocksApart() {
  // Blocks from 200 KiB on get a mapping of their own, which goes back to the system when freed.
  // Up to 64 MiB of free room at the heap's top is kept for the next frames, and at most two
  // arenas serve all threads.
  mallopt(M_MMAP_THRESHOLD, 200 << 10);
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_ARENA_MAX, 2);
}

int PlayInWindow(ClientProgram& program, engine::Options options) {
  engine::Engine engine(std::move(options));
  // The result isn't needed: the call is made for its effect, once the engine exists and before
  // the first frame.
  program.Services();
  return engine.Run();
}

int PlayScript(ClientProgram& program, engine::Options options, const std::string& script, HouseOpponents& opponents) {
  options.drawing = engine::Drawing::Offscreen;
  options.sound = false;
  engine::Driver driver(std::move(options), base::UtcNow());
  program.Services();
  // Moves the opponents on between the driver's frames, in keeping with the stepped mode that Play
  // has given them.
  driver.betweenFrames.Add(program, [&] { opponents.KeepStep(); });
  driver.Begin();
  return GameScript(driver, std::cout).RunFile(script);
}

int Play(Arguments arguments) {
  KeepLargeBlocksApart();
  const bool isScripted = !arguments.script.empty();
  services::ServiceOptions services = ServicesOfProfile(arguments.profile, base::ShippedDataFolder());
  if (!arguments.newPlayerFile.empty()) services.newPlayerFile = std::filesystem::canonical(arguments.newPlayerFile);
  services.openBackend = [](const services::ServiceOptions& options, services::IHubLinks& links) {
    std::unique_ptr<services::IBackend> backend = server::OpenBackend(options, links);
    // Get needs a ClientProgram, so the backend must not be opened before Play has created one.
    ClientProgram::Get().unreadableGame = server::SetAside(*backend);
    return backend;
  };
  services.manual = services.awaitAnswers = isScripted;
  arguments.engine.data = services.dataFolder;
  arguments.engine.profile = services.profileFolder;

  base::MakeFolders(services.profileFolder);
  base::Descriptor profileLock;
  // A script runs without the lock, also beside a game that is open on the same profile.
  if (!isScripted) {
    profileLock = engine::LockProfile(services.profileFolder, arguments.engine.arguments);
    if (!profileLock) {
      const std::string running = services::StateFolder(services.stateFolder).HolderVersion();  // empty: about to start
      if (!running.empty() && running != services.version) {
        fmt::print("Another version of the game is still open: here is its window. Close it, then start this one.\n");
      } else if (!arguments.engine.arguments.empty()) {
        fmt::print("The game runs already: the link opens in its window.\n");
      } else {
        fmt::print("The game runs already: here is its window. With --profile NAME it starts for another player.\n");
      }
      return 0;
    }
  }

  std::shared_ptr<services::Hub> hub;  // goes last: the opponents play on it
  // Stands outside the block below, because the program's services call into it through
  // startHouseBot: it must outlive the program.
  HouseOpponents opponents({.stepped = isScripted});
  services.startHouseBot = [&](const std::string& queue, const base::Value& bot) {
    return opponents.Start(queue, bot);
  };
  int exitCode = 0;
  {
    // The locals of this block end in reverse order: first the program, then the logger is shut
    // down while its listener still exists, and the file closes last. The file must also be opened
    // before the services are moved into the program, as its path comes from them.
    std::ofstream file(services.profileFolder / "game.log");
    base::LogListener log([&](const base::Logger::LogDescriptor& entry) {
      // Flushes after each entry, so that the log is complete up to a crash.
      file << entry.ToString() << std::endl;
      if (entry.level <= base::Logger::LogLevel::Error && !isScripted) fmt::print(stderr, "{}\n", entry.ToString());
    });
    base::OnExit flush(base::Logger::Shutdown);
    ClientProgram program(std::move(services), arguments.choices);
    program.toolScene = arguments.tool;
    exitCode = isScripted ? PlayScript(program, std::move(arguments.engine), arguments.script, opponents)
                          : PlayInWindow(program, std::move(arguments.engine));
    AwaitShutdown();
    // Shares the hub before the program goes, which would otherwise take it along. It stays empty
    // when this program hosts none.
    if (services::Hub* own = program.Services().HostedHub()) hub = own->shared_from_this();
  }
  profileLock.Close();  // whoever starts the game from now on gets a window of his own
  if (hub && !isScripted) ServeOthers([&] { return !hub->UsersInRooms().empty(); });
  return exitCode;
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
  // Read now, because the arguments are moved away before a failure can be caught.
  const bool isScripted = !arguments->script.empty();
  try {
    return Play(*std::move(arguments));
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    // Started from a desktop, the game has no terminal where the message could be read, so a
    // window shows it. A script gets no window, which nobody might close.
    const bool hasReader = isScripted || isatty(STDERR_FILENO);
    if (!hasReader) engine::Window::TellFailure("Zarn Vorda", failure.what());
    return 1;
  }
}
