#pragma once
// Plays whole matches between bots in the app, for the balance of the game. What "testbots NAME" leaves in its folder:
//
//   report_NAME.json      how many matches of each series were healthy, and what was wrong with the others
//   Stats_SERIES.csv      the figures of the healthy ones
//   SERIES/replay_0 ...   every match
//
// It only watches. Whatever changes the core is queued for the core's tick.

#include <filesystem>

#include "game/devtools/bots_match_stats_table.h"
#include "platform/base/task.h"

namespace Kalvon::SDK {

class Core;
class MatchController;

class BotsMatchController : public base::Lifetime {
 public:
  // Every series of the file; true when all matches were healthy. A relative folder lies in the player's folder, and
  // without one it is TestBots/NAME_TIME there. A file that cannot be written is an exception.
  static base::Task<bool> RunBotsMatch(Core& core, std::string botsMatchConfigName, std::string outputFolder);

  BotsMatchController(Core& core, BotsMatchConfig config, const std::filesystem::path& outputFolder);
  ~BotsMatchController();

  base::Task<bool> Run();  // a start that is refused ends the series

  const std::string& GetConfigName() const { return m_config.name; }
  std::int32_t GetSuccessfulMatchCount() const { return m_matchSuccessCount; }
  std::int32_t GetTotalMatchCount() const { return m_config.count; }
  base::Value Report() const;

 private:
  // Of the running match, as last seen: it may be gone when it is judged.
  struct MatchInfo {
    std::int32_t matchIndex = 0;
    std::int32_t exceptionsBefore = 0;
    bool started = false;
    std::int32_t lastSimulationFrame = 0;
    float simulationTime = 0;
    std::string error = {};  // empty: healthy
  };

  base::Task<> OnTick(void (BotsMatchController::*action)());
  void StartMatch();
  base::Task<> WatchMatch();
  bool EvaluateHealth(const MatchController& match);
  void FinishMatch();
  void RecordResult(const MatchController* match);
  void SaveReplay(MatchController& match) const;

  void TestLog(std::string_view message) const;
  void TestLogError(std::string_view message) const;

  Core& m_core;
  BotsMatchConfig m_config;
  std::filesystem::path m_outputDirName, m_statsFileName;
  BotsMatchStatsTable m_stats;
  MatchInfo m_match;
  std::int32_t m_matchSuccessCount = 0;
  std::vector<MatchInfo> m_failedMatches;
};

}  // namespace Kalvon::SDK
