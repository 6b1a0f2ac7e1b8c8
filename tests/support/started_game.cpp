/*
 * Drives the app frame by frame on a manual clock and keeps what must outlast a single run of it.
 * Waiting of any kind comes down to Frame, which moves the clock, waits for the workers and runs
 * the app or, without one, the main queue. World holds the folder, the hub, the other players and
 * the log, so a restarted app finds the state of the one before. Launch creates the app, Start
 * brings it to the running phase, and Stop winds it down before destroying it.
 */
#include "support/started_game.h"

#include <gtest/gtest.h>

#include <map>

#include "game/console/headless_app.h"
#include "platform/base/clock.h"
#include "platform/base/failure.h"
#include "platform/base/file.h"
#include "platform/base/folders.h"
#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/base/profiler.h"
#include "platform/services/hub.h"
#include "platform/services/services.h"
#include "server/server.h"
#include "support/direct_player.h"
#include "support/temporary_folder.h"
#include "support/test_world.h"

namespace fs = std::filesystem;
using base::Value;
using Kalvon::ZarnVorda::HeadlessApp;

namespace {

constexpr int FramesPerSecond = 16;
constexpr int SettlingFrames = 12;  // for what an instruction or the start has begun without waiting for it

}  // namespace

struct StartedGame::World {
  World(StartedGame& owner, GameOptions given) : game(owner), options(std::move(given)), clock(options.utc) {}

  // The services folder is the same for all names, the profile folder is not. The first call also
  // opens the hub, which later calls share until Stop lets go of it.
  services::ServiceOptions ServicesOf(const std::string& name) {
    services::ServiceOptions services;
    services.stateFolder = folder.Path() / "zarnvorda/services";
    services.profileFolder = folder.Path() / "zarnvorda/profiles" / name;
    services.dataFolder = folder.Path() / "data";
    if (options.established) services.newPlayerFile = services.dataFolder / "profiles/established_player.json";
    services.manual = true;
    services.openBackend = [this](const services::ServiceOptions& given, services::IHubLinks& links) {
      // The wrapper refers to the game's own intercept, so a function assigned later takes effect
      // without reopening. WithServer relies on this type for its cast.
      return std::make_unique<InterceptedBackend>(server::OpenBackend(given, links), game.intercept);
    };
    if (!hub) hub = Required(services::Hub::Open(services));
    services.hub = hub;
    return services;
  }

  void Note(const base::Logger::LogDescriptor& entry) {
    if (std::getenv("SHOW_LOG")) fmt::print("{}\n", entry.ToString());
    log += entry.message + "\n";
    // Lower levels are the graver ones: Error itself and whatever lies below it count as errors.
    if (entry.level > base::Logger::LogLevel::Error) return;
    errors.push_back(entry.message);
    errorReport += entry.ToString() + "\n";
  }

  StartedGame& game;
  GameOptions options;
  base::ManualClock clock;
  std::int64_t frames = 0;
  // Declared before the hub and the app, so it is destroyed after them and they never outlive
  // their files.
  TemporaryFolder folder;
  std::string log, errorReport;
  std::vector<std::string> errors;
  // Comes after the log and the error lists, because Note writes to them as soon as an entry
  // arrives.
  base::LogListener listener{[this](const base::Logger::LogDescriptor& entry) { Note(entry); }};
  std::shared_ptr<services::Hub> hub;
  std::map<std::string, std::unique_ptr<OtherPlayer>> others;
  std::string profile = "first";
  std::unique_ptr<HeadlessApp> app;
};

StartedGame::StartedGame(GameOptions options) : m_world(std::make_unique<World>(*this, std::move(options))) {
  base::MainQueue::Run(base::SteadyNow());
  // The copy must exist before the settings in it are edited, and both must be done before the
  // server reads them at the start.
  MirrorData(Folder() / "data");
  if (m_world->options.settings.IsMap()) ChangeSettings(m_world->options.settings);
  if (m_world->options.start) Start();
}

StartedGame::~StartedGame() {
  intercept = nullptr;  // what it has captured may be gone
  // Stop keeps the hub open while there are other players, so they go first.
  m_world->others.clear();
  Stop();
  if (!m_world->errors.empty()) ADD_FAILURE() << "Errors that the test has not taken:\n" << m_world->errorReport;
}

StartedGame::Core& StartedGame::GetCore() const {
  if (!App().GetCore()) throw std::logic_error("The game has no core");
  return *App().GetCore();
}

HeadlessApp& StartedGame::App() const {
  if (!m_world->app) throw std::logic_error("The game has not been started");
  return *m_world->app;
}

std::string StartedGame::Do(const std::string& instruction) {
  // Drops what was logged earlier, so the result holds only what this instruction and the 12
  // frames after it have logged.
  TakeLog();
  Await(GetCore().GameStateManager()->EnqueueInstructionAwaitExecution(instruction));
  for (int i = 0; i < SettlingFrames; ++i) Frame();
  return TakeLog();
}

void StartedGame::Frame() {
  std::int64_t frame = m_world->frames++;
  // A frame is 62.5 ms, which whole milliseconds cannot hold. The difference of the rounded totals
  // gives 62, 63, 62 and so on, so 16 frames make exactly 1000 ms.
  m_world->clock.Advance((frame + 1) * 1000 / FramesPerSecond - frame * 1000 / FramesPerSecond);
  base::MainQueue::WaitForWorkers();
  m_world->app ? m_world->app->Frame(1.0f / FramesPerSecond) : base::MainQueue::Run(base::SteadyNow());
}

void StartedGame::Run(std::int64_t span) {
  // Rounds up to whole frames: 100 ms on a new clock take two frames, or 125 ms.
  for (std::int64_t until = base::SteadyNow() + span; base::SteadyNow() < until;) Frame();
}

bool StartedGame::RunUntil(const std::function<bool()>& condition, std::int64_t patience) {
  // A condition that already holds costs no frame. The patience is counted on the manual clock,
  // not in real time.
  for (std::int64_t until = base::SteadyNow() + patience; !condition(); Frame()) {
    if (base::SteadyNow() < until) continue;
    const std::string& log = m_world->log;
    ADD_FAILURE() << "Waited in vain. The log ends:\n"
                  << log.substr(log.size() - std::min<std::size_t>(log.size(), 1500));
    return false;
  }
  return true;
}

void StartedGame::Jump(std::int64_t span) {
  m_world->clock.Advance(span);
  Run(6000);
}

std::vector<std::string> StartedGame::TakeErrors() {
  m_world->errorReport.clear();
  return std::exchange(m_world->errors, {});
}

std::string StartedGame::TakeLog() { return std::exchange(m_world->log, {}); }

void StartedGame::Launch() {
  base::Profiler::Init();
  m_world->app = std::make_unique<HeadlessApp>(m_world->ServicesOf(m_world->profile), m_world->options.offline);
  App().CreateBuilders = m_world->options.builders;
  // Has to be added before the first frame, since the core is created in the frames that follow.
  if (m_world->options.prepare) App().OnCoreCreated.Add(App(), m_world->options.prepare);
}

void StartedGame::Start() {
  Launch();
  // Waits for the end as well, so that a failed start is reported with its text at once and not
  // after the whole patience.
  RunUntil(
      [&] { return App().GetPhase() == HeadlessApp::Phase::Running || App().GetPhase() == HeadlessApp::Phase::Ended; });
  if (App().GetPhase() != HeadlessApp::Phase::Running) {
    throw std::runtime_error("No menu. " + App().EndingText() + "\n" + m_world->errorReport);
  }
  for (int i = 0; i < SettlingFrames; ++i) Frame();
}

void StartedGame::Stop() {
  if (m_world->app) {
    App().Stop();
    RunUntil([&] { return App().GetPhase() == HeadlessApp::Phase::Ended; });
    m_world->app.reset();
  }
  // An open hub is used again by the next Launch; otherwise ServicesOf opens a new one on the same
  // folder.
  if (m_world->others.empty()) m_world->hub.reset();
  Frame();
}

void StartedGame::Kill() { m_world->app.reset(); }

void StartedGame::Restart() {
  Stop();
  Start();
}

void StartedGame::SwitchTo(const std::string& profile) {
  m_world->profile = profile;
  Restart();
}

OtherPlayer& StartedGame::Other(const std::string& name) {
  std::unique_ptr<OtherPlayer>& other = m_world->others[name];
  // Made at the first call and kept until the game is destroyed, even across restarts.
  if (!other) other = std::make_unique<DirectPlayer<StartedGame>>(*this, m_world->ServicesOf(name));
  return *other;
}

services::Hub& StartedGame::Hub() { return *m_world->ServicesOf(m_world->profile).hub; }

void StartedGame::WithServer(const std::function<void(services::IBackend&)>& action) {
  Hub().WithBackend([&](services::IBackend& backend) { action(static_cast<InterceptedBackend&>(backend).Server()); });
}

const fs::path& StartedGame::Folder() const { return m_world->folder.Path(); }

void StartedGame::EditData(const std::string& file, const std::function<void(Value&)>& edit) {
  EditMirroredData(Folder() / "data" / file, edit);
}

void StartedGame::ChangeSettings(const Value& settings) { ChangeMirroredSettings(Folder() / "data", settings); }
