// The user's past matches, and whether his profile knows of the last one.

#include "platform/base/text.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/match/match_stats.h"
#include "sdk/match/match_tracker.h"
#include "sdk/match/online_bot.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

Task<bool> User::RequestMatchReplay(std::string matchId) {
  const std::string failure = "Failed to RequestMatchReplay";
  matchId = std::string(base::Trim(matchId));
  // A blank id sends no request, but listeners still get the error event, and a replay fetched
  // earlier stays.
  if (matchId.empty()) {
    Logger::Log("{}", failure);
    UpdatedMatchReplayErrorEvent.Raise(failure);
    co_return false;
  }
  try {
    Logger::Log("RequestMatchReplay: {}", matchId);
    // Dropped before the request, so that after a failure no replay of an earlier match is taken
    // for this one.
    m_matchReplay.reset();
    RequestResult<std::string> result =
        co_await Backend().DownloadMatchReplay(matchId, Transaction("DownloadMatchReplay"));
    // A match without a recording is answered by a success without one.
    if (!result.success || !result.data) {
      // The backend's message is preferred; one that is blank after trimming is replaced by a
      // general text, so listeners don't get an empty reason.
      std::string reason(base::Trim(result.message));
      UpdatedMatchReplayErrorEvent.Raise(reason.empty() ? "Failed to request match replay " : reason);
      co_return false;
    }
    // Stored before the event, so listeners find it in place.
    m_matchReplay = result.data;
    UpdatedMatchReplayEvent.Raise(*result.data);
    co_return true;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "{}", failure);
    co_return false;
  }
}

Task<> User::RequestMatchesReplay(std::optional<PaginateRequest> page) {
  try {
    // Stays null while the request runs and after a failure. A success without data gives an empty
    // list instead, so "no matches" differs from "not known".
    m_matches.reset();
    auto result = co_await Backend().GetMatches(page, Transaction("User.RequestMatchesReplay"));
    if (result.success) {
      m_matches = std::make_shared<std::vector<MatchStats>>(std::move(result.data).value_or(std::vector<MatchStats>()));
    }
    // Raised for a refused request as well as for a success, with the list already in place. An
    // exception from the request skips it and goes to the caller.
    UpdatedMatchesListEvent.Raise(result.success, result.responseCode, result.message);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to RequestMatchesReplay");
    throw;
  }
}

// True means that there is nothing left to wait for, which includes a registered bot and a player
// without a last match. Otherwise the profile must name the same match and have it finished: if
// "m2" was played and the profile still says "m1", the answer is false. The flag changes only what
// is logged.
bool User::IsProfileUpdatedWithMatchInfo(bool verboseLogs) const {
  if (m_core.OnlineBotController().IsEnabled() && m_core.OnlineBotController().RegisterAsBot()) return true;
  const MatchPlayed* played = m_core.MatchTracker() ? m_core.MatchTracker()->GetLastMatchPlayed() : nullptr;
  if (!played) return true;

  if (played->matchId != LastMatchInfo().matchId) {
    if (verboseLogs) {
      Logger::Log("User profile matchId doesn't match the expected value yet: Current: [{}]  Expected: [{}]",
                  LastMatchInfo().matchId, played->matchId);
    }
    return false;
  }
  // The right match id is not enough: the profile can name the match while its finishing time is
  // still 0.
  bool finished = LastMatchInfo().finishedAt != 0;
  if (!finished && verboseLogs) {
    Logger::Log("MatchID [{}] is not detected as finished, (FinishedAt has value=0)", played->matchId);
  }
  return finished;
}

Task<> User::FinishLastMatchInfo() { co_await Backend().FinishLastMatchInfo(Transaction("User.FinishLastMatchInfo")); }

}  // namespace Kalvon::SDK
