#include "game/match/house_opponents.h"

#include <chrono>
#include <limits>

#include "game/match/quantum_match_controller.h"
#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/match/session_in_room.h"

namespace Kalvon::ZarnVorda {

namespace {

constexpr std::size_t kMostOpponents = 4;
constexpr std::int64_t kWayToQueueMs = 15'000;
constexpr int kLongestSearchSeconds = 60;
constexpr std::int64_t kStepMs = 50, kLongestStepMs = 1000;  // a jump of the clock is not played through

// Whoever has only lost his connection or his program is still among the room's players, and may come back for as long
// as his game would try to. The report settles the match for the one who has left.
base::Task<> LeaveUnlessHeReturns(SDK::Core& core) {
  constexpr auto kLongestAbsenceMs = static_cast<std::int64_t>(SDK::OnlineSessionInRoom::ReconnectSeconds * 1000);
  for (const std::int64_t leftAt = base::SteadyNow();;) {
    co_await base::MainQueue::NextFrame();
    SDK::MatchController* match = core.MatchController();
    const services::IRoom* room = core.OnlineMatchSession()->Room();
    if (!match || match->State() != SDK::MatchController::EState::Playing) co_return;
    if (!room) continue;  // his own link is lost too
    if (room->PlayerCount() > 1) co_return;
    if (room->Players().size() < 2 || base::SteadyNow() - leftAt >= kLongestAbsenceMs) {
      co_return static_cast<QuantumMatchController*>(match)->EndDeserted();
    }
  }
}

}  // namespace

// A console shuts down at the end of its input, which comes when this program has gone.
bool HouseOpponents::Start(const std::string& queue, const base::Value& bot) {
  bool isOutdated = false;
  std::erase_if(m_opponents, [&](const auto& opponent) {
    if (opponent->console->IsRunning()) return false;
    isOutdated |= opponent->console->ExitCode() == kOtherVersion;
    return true;
  });
  if (isOutdated) return false;
  for (const auto& opponent : m_opponents) {
    if (opponent->queue == queue && base::SteadyNow() - opponent->started < kWayToQueueMs) return true;
  }
  if (m_opponents.size() >= kMostOpponents) return true;

  try {
    const std::string id = base::TextOf(bot["id"]), profile = FreeProfile("bot-" + id);
    const std::filesystem::path& home = m_options.dataHome;
    const std::filesystem::path settings = (home.empty() ? base::ProfileFolder(profile) : home / profile) / "bot.json";
    const auto role = base::Value::Map({{"id", queue},
                                        {"botDataId", id},
                                        {"alias", base::Value::List({bot["name"]})},
                                        {"eventTypes", base::Value::List({queue})},
                                        {"maxMatchmakingDuration", kLongestSearchSeconds},
                                        // By a clock that also goes on while the machine sleeps.
                                        {"maxMatchDuration", std::numeric_limits<std::int32_t>::max()}});
    if (!base::WriteFile(settings, base::WriteJson(base::Value::List({role})))) {
      throw std::runtime_error("Cannot write " + settings.string());
    }

    std::vector<std::string> arguments = {"--profile", profile, "--house"};
    if (m_options.stepped) arguments.emplace_back("--stepped");
    base::ChildProcess::Options options{.isHeard = m_options.stepped};
    if (!home.empty()) options.environment = {"XDG_DATA_HOME=" + home.string()};
    auto opponent = std::make_shared<Opponent>(
        queue, profile, std::make_unique<base::ChildProcess>(m_options.console, arguments, options));
    opponent->Tell(fmt::format("setavatar {}", base::TextOf(bot["avatarId"])));
    opponent->Tell(fmt::format("setcustomdata favTeam:{}", base::TextOf(bot["favoriteTeamId"])));
    opponent->Tell(fmt::format("onlinebot \"{}\" {} 0 https://monitor.invalid/", settings.string(), queue));
    m_opponents.push_back(std::move(opponent));
    return true;
  } catch (const std::exception& failure) {
    base::Logger::LogError("No house opponent for {}: {}", queue, failure.what());
    return std::filesystem::exists(m_options.console);
  }
}

// Somebody who plays in two matches at once needs two accounts.
std::string HouseOpponents::FreeProfile(const std::string& name) const {
  std::string profile = name;
  auto isTaken = [&](const auto& opponent) { return opponent->profile == profile; };
  for (int number = 2; std::ranges::any_of(m_opponents, isTaken); ++number) {
    profile = fmt::format("{}-{}", name, number);
  }
  return profile;
}

void HouseOpponents::Opponent::Tell(std::string_view line) {
  console->Write(fmt::format("{}\n", line));
  ++linesDue;
}

void HouseOpponents::KeepStep() {
  for (const auto& opponent : std::vector(m_opponents)) {  // another one may be called for meanwhile
    const std::int64_t behind = base::SteadyNow() - opponent->clock;
    if (behind < kStepMs) continue;
    opponent->clock += behind;
    opponent->Tell(fmt::format("wait {}", static_cast<double>(std::min(behind, kLongestStepMs)) / 1000));
    if (!AwaitAcknowledgements(*opponent)) std::erase(m_opponents, opponent);
  }
}

// False when he has left, or does not answer.
bool HouseOpponents::AwaitAcknowledgements(Opponent& opponent) {
  const auto giveUp = std::chrono::steady_clock::now() + std::chrono::minutes(5);
  const std::string mark = fmt::format("{}\n", kAcknowledgement);
  for (std::string heard; opponent.linesDue > 0;) {
    base::MainQueue::Run(0);  // he needs this program's server; no time passes in it
    const std::optional<std::string> more = opponent.console->Read();
    if (!more) return false;
    if (std::chrono::steady_clock::now() > giveUp) {
      base::Logger::LogError("The house opponent for {} does not answer", opponent.queue);
      return false;
    }
    heard += *more;
    for (std::size_t at; (at = heard.find(mark)) != heard.npos; --opponent.linesDue) heard.erase(0, at + mark.size());
  }
  return true;
}

void HouseOpponents::PlayOneMatch(SDK::Core& core) {
  core.OnAllOpponentsDisconnected.Add(core, [&core] { base::Detach(LeaveUnlessHeReturns(core)); });
  core.OnMatchExited.Add(core, [&core] { core.RequestShutdown(); });
  core.OnMatchRequestCancelled.Add(core, [&core] { core.RequestShutdown(); });
}

}  // namespace Kalvon::ZarnVorda
