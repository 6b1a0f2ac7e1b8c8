/*
 * Plays series of bot matches one after another and writes down how they went. RunBotsMatch makes
 * one controller for each series, whose Run starts a match, watches it and finishes it before the
 * next. Starting and finishing are queued on the core, while the watching polls between delays on
 * the main queue. m_match carries the current match through these steps, and an error left in it
 * by the watch makes the match a failed one.
 */
#include "game/devtools/bots_match_controller.h"

#include "game/devtools/bots_match_config_container.h"
#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/recording/match_recording.h"

namespace Kalvon::SDK {
namespace {

// The limit for one unchanged simulation frame. WatchMatch applies it before play too, so a start
// that hangs is also given up.
constexpr std::int64_t kLongestStandstillMs = base::MinuteMs;

// A running total of the whole log, so only the difference between two calls says something about
// a match.
std::int32_t ExceptionsSoFar() { return Logger::GetLogCount(Logger::LogLevel::Exception); }

// A name from a file must not lead out of the output folder.
std::string AsFileName(std::string name) {
  // "a/../b" becomes "a_.._b". A name that is just ".." has no slash to replace and gets its own
  // case below.
  std::ranges::replace(name, '/', '_');
  return name == ".." ? "__" : name;
}

std::string LocalTimeStamp() {  // "20231001_130509"
  // The first 19 characters are "2023-10-01T13:05:09"; what follows the seconds is cut off before
  // the separators are removed or replaced.
  std::string text = base::ToIsoText(base::ToLocalTime(base::DateTime::Now())).substr(0, 19);
  std::erase_if(text, [](char character) { return character == '-' || character == ':'; });
  std::ranges::replace(text, 'T', '_');
  return text;
}

void RequireWritten(bool written, const std::filesystem::path& path) {
  if (!written) throw std::runtime_error("Cannot write " + path.string());
}

}  // namespace

// The strings are taken by value and live in the coroutine's frame. The core is only referenced
// and must outlast the run.
base::Task<bool> BotsMatchController::RunBotsMatch(Core& core, std::string botsMatchConfigName,
                                                   std::string outputFolder) {
  const auto container = BotsMatchConfigContainer::LoadFromFile(core, botsMatchConfigName);
  if (!container) co_return false;
  const std::string name = AsFileName(botsMatchConfigName);
  if (outputFolder.empty()) {
    outputFolder = fmt::format("{}/{}_{}", BotsMatchConfigContainer::BasePath, name, LocalTimeStamp());
  }
  // With std::filesystem an absolute right-hand side replaces the left, so an absolute
  // outputFolder is used as it stands.
  const std::filesystem::path folder = core.ProfileFolder() / outputFolder;
  RequireWritten(base::MakeFolders(folder), folder);

  bool allHealthy = true;
  Value reports = Value::List();
  std::string quickReport;
  for (const BotsMatchConfig& config : container->elements) {
    BotsMatchController controller(core, config, folder);
    const bool healthy = co_await controller.Run();
    // A failed series clears the flag but does not end the loop, so the later ones are still
    // played and reported.
    allHealthy &= healthy;
    reports.Add(controller.Report());
    quickReport += fmt::format("{}: {} OK, {} Failed\n", config.name, controller.GetSuccessfulMatchCount(),
                               config.count - controller.GetSuccessfulMatchCount());
  }
  Logger::Write(allHealthy ? Logger::LogLevel::Info : Logger::LogLevel::Error, {}, quickReport);

  // Written once, after the last series. An exception on the way there leaves the folder without a
  // report.
  const std::filesystem::path reportFile = folder / ("report_" + name + ".json");
  RequireWritten(base::WriteFile(reportFile, base::FormatJson(base::WriteJson(reports))), reportFile);
  Logger::Log("The report is in {}", reportFile.string());
  co_return allHealthy;
}

// The paths and the table are built from m_config, as the parameter has been moved from by then.
// This relies on m_config being declared before them in the class.
BotsMatchController::BotsMatchController(Core& core, BotsMatchConfig config, const std::filesystem::path& outputFolder)
    : m_core(core),
      m_config(std::move(config)),
      m_outputDirName(outputFolder / AsFileName(m_config.name)),
      m_statsFileName(outputFolder / AsFileName("Stats_" + m_config.name + ".csv")),
      m_stats(m_config) {
  RequireWritten(base::MakeFolders(m_outputDirName), m_outputDirName);
}

// An action may still be queued on the core. Ending the lifetime before the members go lets the
// test in OnTick skip it.
BotsMatchController::~BotsMatchController() { EndLifetime(); }

base::Task<bool> BotsMatchController::Run() {
  for (std::int32_t index = 0; index < m_config.count; ++index) {
    TestLog(fmt::format("Start match {}", index));
    // Replacing the whole record clears the error and the frame of the match before. The
    // exceptions are counted before the start is queued, so those logged during the start weigh on
    // this match.
    m_match = {.matchIndex = index, .exceptionsBefore = ExceptionsSoFar()};
    TestLog("Wait match controller to start");
    co_await OnTick(&BotsMatchController::StartMatch);
    // Stays false both when the core refuses and when StartMatch throws, since OnTick only logs
    // the exception.
    if (!m_match.started) {
      TestLogError("Start match failed!");
      co_return false;
    }
    base::TaskSource<> backAtMenu;  // which the screens load anew; a match that starts earlier would fail
    // Registered before the match is watched and left, so the return to the menu cannot pass
    // unnoticed before the wait at the end of the loop.
    m_core.ExecuteOnceAtMainMenu([backAtMenu]() mutable { backAtMenu.Set(); });
    co_await WatchMatch();
    TestLog("Wait match controller to be shutdown");
    co_await OnTick(&BotsMatchController::FinishMatch);
    co_await backAtMenu.GetTask();
  }
  // The text begins with the header line, so a second series of the same name adds its own header
  // and rows below the first.
  RequireWritten(base::AppendToFile(m_statsFileName, m_stats.ToText()), m_statsFileName);
  co_return m_failedMatches.empty();
}

// Ends when the action has run. Its failure goes to the log.
base::Task<> BotsMatchController::OnTick(void (BotsMatchController::*action)()) {
  base::TaskSource<> done;
  m_core.EnqueueAction([this, life = Token(), action, done](Core&) mutable {
    try {
      // The action runs later, when the controller may be gone, so the token is tested before this
      // is touched.
      if (!life.expired()) (this->*action)();
    } catch (const std::exception&) {
      Logger::LogException(std::current_exception());
    }
    // Outside the try block and the test of the token, so the waiting coroutine goes on even if
    // the action threw or was skipped. Otherwise Run would hang here.
    done.Set();
  });
  co_await done.GetTask();
}

void BotsMatchController::StartMatch() {
  TestLog("Start bot match");
  // OnTick hands back no result, so the core's answer is left in m_match for Run.
  m_match.started = m_core.StartBotsMatch(m_config);
}

base::Task<> BotsMatchController::WatchMatch() {
  using enum MatchController::EState;
  std::int64_t movedAt = base::SteadyNow();
  // The controller is fetched anew on each pass, because it may have gone during the delay. The
  // comparison relies on the order of the states.
  while (m_core.MatchController() && m_core.MatchController()->State() <= Results) {
    const MatchController& match = *m_core.MatchController();
    if (match.GetSimulationLastFrame() != m_match.lastSimulationFrame) movedAt = base::SteadyNow();
    m_match.lastSimulationFrame = match.GetSimulationLastFrame();
    m_match.simulationTime = match.GetSimulationTime();

    const bool isJudged = match.State() == Playing || match.State() == Results;
    // Results is judged once more before the watch ends, so an exception logged late still counts.
    // A failed judgement leaves its reason in m_match.error.
    if ((isJudged && !EvaluateHealth(match)) || match.State() == Results) co_return;
    // If frame 500 was first seen at 10,000 ms and is still the last one at 70,000 ms, the match
    // is given up.
    if (base::SteadyNow() - movedAt >= kLongestStandstillMs) {
      m_match.error = fmt::format("Health check FAILED! The match stands still in {}", base::NameOf(match.State()));
      co_return;
    }
    co_await base::MainQueue::Delay(1);
  }
  m_match.error = "Health check FAILED! The match has ended without a result";
}

bool BotsMatchController::EvaluateHealth(const MatchController& match) {
  const std::int32_t exceptions = ExceptionsSoFar() - m_match.exceptionsBefore;
  // A single new exception decides the matter, and the match's own check is then not asked.
  if (exceptions < 1) return match.CheckMatchHealth(m_match.error);
  m_match.error = fmt::format("Health check FAILED! exceptions: {}", exceptions);
  return false;
}

// The match is left whatever happens, or no other could start.
void BotsMatchController::FinishMatch() {
  MatchController* match = m_core.MatchController();
  // Runs after the result and the replay, which both need the match, and also when one of them
  // throws.
  base::OnExit leave([&] {
    if (!match) return;
    TestLog("Exit match");
    m_core.ExitCurrentMatch();
    // Leaving may already have removed the match. The clean-up is only for the case that the same
    // controller is still there.
    if (m_core.MatchController() == match) m_core.CleanupMatch();
  });
  // Comes before the replay, so a replay that throws does not cost the result.
  RecordResult(match);
  if (!match) return TestLogError("Match is null before saving replay!");
  SaveReplay(*match);
}

void BotsMatchController::RecordResult(const MatchController* match) {
  // The match can vanish between the watch and this tick, so a null match fails even with an empty
  // error.
  if (!match || !m_match.error.empty()) {
    TestLogError("Test Failed: " + m_match.error);
    m_failedMatches.push_back(m_match);
    return;
  }
  TestLog("Update successful match stats");
  ++m_matchSuccessCount;
  std::vector<std::int32_t> scores;
  for (const auto& team : match->Teams()) scores.push_back(team->Score());
  m_stats.AddRow(m_match.matchIndex, scores, match->LastMatchStats()->statistics["teams"]);
}

void BotsMatchController::SaveReplay(MatchController& match) const {
  std::shared_ptr<MatchReplay> replay = match.Replay();
  if (!replay) {
    TestLog("Generate replay");
    replay = match.GenerateMatchReplay();
  }
  TestLog("Save replay");
  replay->SaveToFile(m_outputDirName / fmt::format("replay_{}", m_match.matchIndex));
}

Value BotsMatchController::Report() const {
  Value failures = Value::List();
  for (const MatchInfo& match : m_failedMatches) {
    failures.Add(Value::Map({{"matchIndex", match.matchIndex},
                             {"matchLastFrame", match.lastSimulationFrame},
                             {"matchTime", double{match.simulationTime}},
                             {"error", match.error}}));
  }
  // "failed" is the rest of the configured count and includes matches that never ran: with count
  // 5, two healthy matches and a third refused at its start, it is 3 while failedList is empty.
  return Value::Map({{"name", m_config.name},
                     {"outputDir", m_outputDirName.string()},
                     {"succeeded", m_matchSuccessCount},
                     {"failed", m_config.count - m_matchSuccessCount},
                     {"failedList", failures}});
}

void BotsMatchController::TestLog(std::string_view message) const {
  Logger::Log("[BotsMatch-{}] {}", m_config.name, message);
}

void BotsMatchController::TestLogError(std::string_view message) const {
  Logger::LogError("[BotsMatch-{}] {}", m_config.name, message);
}

}  // namespace Kalvon::SDK
