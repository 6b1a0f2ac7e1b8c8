#pragma once
// Lets this program play online matches unattended, one after the other, as one of the game data's bots, and report to
// a monitor. Once started it stays a bot for the life of its Core.

#include <memory>

#include "platform/base/task.h"
#include "sdk/match/online_bot_config.h"

namespace Kalvon::SDK {

class BaseMatchUserController;
struct BotData;
class Core;
struct EventDefinition;

class OnlineBotController : public base::Lifetime {
 public:
  explicit OnlineBotController(Core& core) : m_core(core) {}
  ~OnlineBotController();

  // The index spreads several bots over the events. False, with an error in the log, when nothing was started.
  bool Start(const std::string& configFile, const std::string& configId, std::int32_t botIdx, std::string reportUrl);
  void Stop();  // a match that has begun is played to its end

  bool IsEnabled() const { return m_botData != nullptr; }
  bool IsBotToOnlyMatchHumans() const { return IsEnabled() && !m_config.canSearchRooms; }
  // Whether the rules for players are lifted for this bot. No configuration switches it on.
  bool RegisterAsBot() const { return false; }

  const OnlineBotConfig& Config() const { return m_config; }
  std::int32_t BotIdx() const { return m_botIdx; }
  const BotData* GetBotData() const { return m_botData; }  // null until it is enabled
  std::string BotDataId() const;
  std::unique_ptr<BaseMatchUserController> GetMatchUserController() const;  // a new bot for each match

 private:
  base::Task<> Wait(std::int64_t milliseconds) const;
  base::Task<> Run();
  base::Task<> PlayOneMatch();
  base::Task<> SelectEventToPlayAsync();
  bool MayPlay(const EventDefinition& event) const;
  base::Task<bool> WaitForOpponentAsync();
  base::Task<> WaitFinishMatchAsync();

  void CheckSendReport(std::string_view botState);
  void PostponeReport();
  base::Task<> SendReport(std::string botState);
  OnlineBotReport MakeReport(std::string botState) const;
  void CheckMonitorNotificationMessages(const std::string& response);

  void BotLog(std::string_view message) const;
  void BotLogError(std::string_view message) const;
  void BotLogException(std::string_view message) const;  // the one that is being handled

  Core& m_core;
  OnlineBotConfig m_config;
  std::int32_t m_botIdx = 0;
  const BotData* m_botData = nullptr;
  std::string m_reportUrl;
  std::int64_t m_nextReportTimeMs = 0;
  std::int32_t m_matchesCount = 0;
  const EventDefinition* m_selectedEvent = nullptr;
  bool m_stopRequested = false;
};

}  // namespace Kalvon::SDK
