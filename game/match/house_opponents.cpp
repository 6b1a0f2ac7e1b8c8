#include "game/match/house_opponents.h"

#include <chrono>

#include "game/match/quantum_match_controller.h"
#include "platform/base/clock.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"

namespace Kalvon::ZarnVorda {

// A console shuts down at the end of its input, which comes when this program has gone.
bool HouseOpponents::Start(const std::string& queue) {
  auto known = m_byQueue.find(queue);
  if (known != m_byQueue.end() && known->second.console->IsRunning()) return true;
  m_byQueue.erase(queue);
  try {
    std::vector<std::string> arguments = {"--profile", "bot-" + queue, "--house"};
    if (m_options.stepped) arguments.emplace_back("--stepped");
    base::ChildProcess::Options options{.isHeard = m_options.stepped};
    if (!m_options.dataHome.empty()) options.environment = {"XDG_DATA_HOME=" + m_options.dataHome.string()};
    Opponent opponent{std::make_unique<base::ChildProcess>(m_options.console, arguments, options), base::SteadyNow()};
    opponent.Tell("setavatar avatar4");  // not the face with which every player begins, nor his team
    opponent.Tell("setcustomdata favTeam:team04");
    opponent.Tell(fmt::format("onlinebot TestBots/online.json {} 0 https://monitor.invalid/", queue));
    m_byQueue.emplace(queue, std::move(opponent));
    return true;
  } catch (const std::exception& failure) {
    base::Logger::LogError("No house opponent for {}: {}", queue, failure.what());
    return false;
  }
}

void HouseOpponents::Opponent::Tell(std::string_view line) {
  console->Write(fmt::format("{}\n", line));
  ++linesDue;
}

void HouseOpponents::KeepStep() {
  constexpr std::int64_t kStepMs = 50, kLongestStepMs = 1000;  // a jump of the clock is not played through
  for (auto entry = m_byQueue.begin(); entry != m_byQueue.end();) {
    auto& [queue, opponent] = *entry++;
    const std::int64_t behind = base::SteadyNow() - opponent.clock;
    if (behind < kStepMs) continue;
    opponent.clock += behind;
    opponent.Tell(fmt::format("wait {}", static_cast<double>(std::min(behind, kLongestStepMs)) / 1000));
    if (AwaitAcknowledgements(opponent)) continue;
    base::Logger::LogError("The house opponent for {} does not answer", queue);
    m_byQueue.erase(std::prev(entry));
  }
}

bool HouseOpponents::AwaitAcknowledgements(Opponent& opponent) {
  const auto giveUp = std::chrono::steady_clock::now() + std::chrono::minutes(5);
  const std::string mark = fmt::format("{}\n", kAcknowledgement);
  for (std::string heard; opponent.linesDue > 0;) {
    base::MainQueue::Run(0);  // he needs this program's server; no time passes in it
    const std::optional<std::string> more = opponent.console->Read();
    if (!more || std::chrono::steady_clock::now() > giveUp) return false;
    heard += *more;
    for (std::size_t at; (at = heard.find(mark)) != heard.npos; --opponent.linesDue) heard.erase(0, at + mark.size());
  }
  return true;
}

// Whoever has only lost his connection is still among the room's players, and may come back. The report settles the
// match for the one who has left.
void HouseOpponents::LeaveDesertedMatches(SDK::Core& core) {
  auto leaveIfAlone = [](SDK::Core& own) {
    const SDK::MatchController* match = own.MatchController();
    const services::IRoom* room = own.OnlineMatchSession()->Room();
    if (!match || match->State() != SDK::MatchController::EState::Playing) return;
    if (room && room->Players().size() < 2) static_cast<QuantumMatchController&>(*own.MatchController()).EndDeserted();
  };
  core.OnAllOpponentsDisconnected.Add(core, [&core, leaveIfAlone] { core.EnqueueAction(leaveIfAlone); });
}

}  // namespace Kalvon::ZarnVorda
