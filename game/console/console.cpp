/*
 * Drives a HeadlessApp from standard input. Run alternates between letting the app run until it is
 * no longer busy and executing the next line, which is either a wait handled here or an
 * instruction for the core's state manager. Everything advances through Frame, which ticks the app
 * and tells the output of its state and instructions. In stepped mode time stands still except
 * where RunWhile and Wait advance the manual clock.
 */
#include "game/console/console.h"

#include <poll.h>
#include <unistd.h>

#include <charconv>
#include <thread>

#include "game/start/app_start.h"
#include "platform/base/file.h"
#include "platform/base/folders.h"
#include "platform/base/main_queue.h"
#include "platform/base/profiler.h"
#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "server/server.h"

namespace Kalvon::ZarnVorda {
namespace {

using Phase = HeadlessApp::Phase;

constexpr int kIdleFrameMs = 16;
// RunWhile sleeps about 1 ms for each of these steps, so a stepped start-up can pass faster than
// real time.
constexpr int kSteppedFrameMs = 20;
constexpr double kLongestWaitSeconds = 86'400;
constexpr std::int64_t kLongestWaitForStateMs = 15 * base::MinuteMs;

// The folder has to exist before the log file in it is opened, since a file stream creates no
// folders.
std::filesystem::path MadeProfileFolder(const ConsoleOptions& options) {
  std::filesystem::path folder = base::ProfileFolder(options.profile);
  base::MakeFolders(folder);
  return folder;
}

services::ServiceOptions ServicesOfConsole(const ConsoleOptions& console, const std::filesystem::path& dataFolder,
                                           decltype(services::ServiceOptions::startHouseBot) startHouseBot) {
  services::ServiceOptions options = ServicesOfProfile(console.profile, dataFolder);
  options.openBackend = server::OpenBackend;
  options.manual = options.awaitAnswers = console.stepped;
  if (!console.stepped) options.startHouseBot = std::move(startHouseBot);  // he would live by another clock
  return options;
}

std::optional<base::ManualClock> ClockOfConsole(const ConsoleOptions& options) {
  return options.stepped ? std::make_optional<base::ManualClock>(base::UtcNow()) : std::nullopt;
}

}  // namespace

// The order of the members matters: the stepped clock exists before the app and the first frame's
// time. Only the address of m_houseOpponents is taken here, since it is constructed after m_app,
// so no opponent may be started while m_app is being constructed.
Console::Console(ConsoleOptions options, const std::filesystem::path& dataFolder)
    : m_options(std::move(options)),
      m_steppedClock(ClockOfConsole(m_options)),
      m_output(MadeProfileFolder(m_options) / "console.log"),
      m_app(ServicesOfConsole(m_options, dataFolder, std::bind_front(&HouseOpponents::Start, &m_houseOpponents)),
            m_options.offline),
      m_lastFrame(base::SteadyNow()) {
  if (m_options.house) m_app.OnCoreCreated.Add(m_app, HouseOpponents::PlayOneMatch);
  m_app.OnStopping.Add(m_app, [this] { m_output.ExpectNoAnswers(); });
}

int Console::Run() {
  base::Profiler::Init();
  base::Logger::Init(false);
  // RunWhile is false only when the app has ended, which ends the loop as well. In stepped mode
  // the acknowledgement comes once after the start and once after each line.
  while (RunWhile([this] { return IsBusy(); })) {
    if (m_options.stepped) ConsoleOutput::Print(HouseOpponents::kAcknowledgement);
    std::optional<std::string> line = ReadLine();
    if (!line) break;
    Execute(*line);
  }
  // Late answers of the last command still get their moment before the shutdown.
  if (!m_options.stepped) RunWhile([this] { return m_output.AwaitsAnswers(); });
  m_app.Stop();
  // The condition never fails, so this runs frames until the shutdown is through.
  RunWhile([] { return true; });

  if (m_app.GetEnding() == HeadlessApp::Ending::Shutdown) return 0;
  ConsoleOutput::Print(m_app.EndingText());
  return 1;
}

bool Console::Frame() {
  std::int64_t now = base::SteadyNow();
  // Milliseconds become seconds: a step of 20 gives 0.02.
  m_app.Frame(static_cast<float>(now - std::exchange(m_lastFrame, now)) / 1000);

  bool running = m_app.GetPhase() == Phase::Running;
  const SDK::GameStateManager* states = running ? m_app.GetCore()->GameStateManager() : nullptr;
  std::string path;
  // Goes from the deepest state outwards and puts each parent in front, so C within B within A
  // reads "A > B > C".
  for (const SDK::CoreState* state = states ? states->GetDeepestState() : nullptr; state;
       state = state->ParentState()) {
    path = state->Name() + (path.empty() ? "" : " > " + path);
  }
  m_output.ShowState(path);
  if (states) m_output.SetInstructionRunning(!states->AllInstructionsDone());
  return m_app.GetPhase() != Phase::Ended;
}

// What other players do comes in real time, also to a program whose own clock is stepped.
bool Console::RunWhile(const std::function<bool()>& condition) {
  // A frame always runs before the condition is looked at. True means that the condition no longer
  // holds, false that the app has ended.
  while (Frame()) {
    if (!condition()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    if (m_steppedClock) m_steppedClock->Advance(kSteppedFrameMs);
  }
  return false;
}

bool Console::IsBusy() const {
  if (m_app.GetPhase() != Phase::Running) return true;
  return !m_options.stepped && !m_app.GetCore()->GameStateManager()->AllInstructionsDone();
}

// The app goes on meanwhile. None at the end of the input, or of the app.
std::optional<std::string> Console::ReadLine() {
  while (!m_inputEnded && m_input.find('\n') == m_input.npos) {
    pollfd input{STDIN_FILENO, POLLIN, 0};
    if (poll(&input, 1, m_options.stepped ? 1 : kIdleFrameMs) > 0) {
      char bytes[4096];
      ssize_t count = read(STDIN_FILENO, bytes, sizeof bytes);
      // Both the end of the input and a failed read end it; a last line without a line break is
      // still returned.
      m_inputEnded = count <= 0;
      if (count > 0) m_input.append(bytes, static_cast<std::size_t>(count));
    } else if (m_options.stepped) {
      base::MainQueue::Run(base::SteadyNow());  // no time passes, but other programs may need this one's server
    } else if (!RunWhile([this] { return IsBusy(); })) {
      return std::nullopt;
    }
  }
  if (m_input.empty()) return std::nullopt;
  std::string line = m_input.substr(0, m_input.find('\n'));
  m_input.erase(0, line.size() + 1);
  return line;
}

void Console::Execute(const std::string& line) {
  if (base::IsBlank(line)) return;
  std::optional<std::vector<std::string>> words = SDK::ParseText(line);
  if (words && base::EqualsIgnoringCase(words->front(), "wait")) return Wait(*words);
  m_app.GetCore()->GameStateManager()->EnqueueInstruction(line);
  // Set at once rather than by the next frame, so that answers given before then are shown.
  m_output.SetInstructionRunning(true);
}

void Console::Wait(const std::vector<std::string>& words) {
  std::string what = words.size() == 2 ? base::ToLower(words[1]) : "";
  double seconds = 0;
  auto [end, error] = std::from_chars(what.data(), what.data() + what.size(), seconds);

  // The whole word has to be a number: "2.5" waits 2500 ms, while "2.5s" falls through to the help
  // text.
  if (error == std::errc() && end == what.data() + what.size() && seconds >= 0 && seconds <= kLongestWaitSeconds) {
    std::int64_t until = base::SteadyNow() + std::llround(seconds * 1000);
    if (!m_steppedClock) {
      RunWhile([&] { return base::SteadyNow() < until; });
      return;
    }
    while (base::SteadyNow() < until && Frame()) {
      // The last step is cut to fit: a wait of 50 ms advances by 20, 20 and 10.
      m_steppedClock->Advance(std::min<std::int64_t>(kSteppedFrameMs, until - base::SteadyNow()));
    }
  } else if (what.ends_with("state")) {
    std::int64_t until = base::SteadyNow() + kLongestWaitForStateMs;
    // An app that ends meanwhile is not reported as a timeout.
    bool running = RunWhile([&] { return !IsIn(what) && base::SteadyNow() < until; });
    if (running && !IsIn(what)) base::Logger::LogError("Gave up waiting for {}", words[1]);
  } else {
    ConsoleOutput::Print("wait: Lets the app run for a while\nSample: wait 2.5 / wait MatchFinishedState");
  }
}

// The end of a name is enough, since the game derives states of its own: ZarnMenuState is a MenuState.
bool Console::IsIn(const std::string& stateName) const {
  // The name has to come in lower case, as Wait passes it; parents of the deepest state count too.
  if (m_app.GetPhase() != Phase::Running) return false;
  const SDK::CoreState* state = m_app.GetCore()->GameStateManager()->GetDeepestState();
  while (state && !base::ToLower(state->Name()).ends_with(stateName)) state = state->ParentState();
  return state != nullptr;
}

}  // namespace Kalvon::ZarnVorda
