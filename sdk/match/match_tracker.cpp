/*
 * Keeps a bounded list of matches, newest at the back, and derives the rematch limits from it.
 * RegisterNewMatch is the way in; the questions about an opponent read the list backwards through
 * OpponentMatchesList and stop at the first match against someone else. Nothing derived is stored,
 * so the answers follow the list at once.
 */
#include "sdk/match/match_tracker.h"

#include <ranges>

#include "sdk/core/core.h"
#include "sdk/gamedata/events.h"
#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::SDK {

// Of the event only the id travels.
Value MatchPlayed::ToJson() const {
  Value json = Value::Map({{"MatchType", matchType},
                           {"MatchId", matchId},
                           {"OpponentId", opponentId},
                           {"StadiumId", stadiumId},
                           {"IsRematch", isRematch}});
  if (event) json.Set("Event", Value::Map({{"Id", event->id}}));
  return json;
}

MatchPlayed MatchPlayed::FromJson(const Value& json, const EventsGameData& events) {
  MatchPlayed match;
  // A missing field is no error here and leaves the default of MatchPlayed in place.
  Read(json, "MatchType", match.matchType, EOnNotFound::Nothing);
  Read(json, "MatchId", match.matchId, EOnNotFound::Nothing);
  Read(json, "OpponentId", match.opponentId, EOnNotFound::Nothing);
  Read(json, "StadiumId", match.stadiumId, EOnNotFound::Nothing);
  Read(json, "IsRematch", match.isRematch, EOnNotFound::Nothing);
  match.event = events.definitions.Find(base::TextOf(json["Event"]["Id"]));
  // Without a known event id the match type is tried as one. If that fails too, the event stays
  // null, which ToJson and ToString allow for.
  if (!match.event) match.event = events.definitions.Find(match.matchType);
  return match;
}

void MatchTracker::RegisterNewMatch(MatchPlayed newMatch) {
  const TutorialManager* tutorial = m_core.TutorialManager();
  if (tutorial && tutorial->OfflineFTUEMode()) return;
  if (std::ranges::count(m_matchHistory, newMatch.matchId, &MatchPlayed::matchId) > 0) return;
  m_matchHistory.push_back(std::move(newMatch));
  // One match comes in per call, so removing one keeps the limit: with a limit of 50, the 51st
  // pushes out the first. Pointers from GetLastMatchPlayed don't survive such a change of the
  // list.
  if (m_matchHistory.size() > m_maxHistory) m_matchHistory.erase(m_matchHistory.begin());
}

const MatchPlayed* MatchTracker::GetLastMatchPlayed() const { return Any() ? &m_matchHistory.back() : nullptr; }

std::string MatchTracker::LastPlayerId() const { return Any() ? m_matchHistory.back().opponentId : std::string(); }

std::vector<MatchPlayed> MatchTracker::OpponentMatchesList(std::string_view opponentId) const {
  // With the opponents A, B, A, A from oldest to newest, asking for A gives the last two matches;
  // asking for B gives none.
  auto other = std::find_if(m_matchHistory.rbegin(), m_matchHistory.rend(),
                            [&](const MatchPlayed& match) { return match.opponentId != opponentId; });
  return {m_matchHistory.rbegin(), other};
}

std::int32_t MatchTracker::ConsecutiveSameOpponentMatches(std::string_view opponentId) const {
  return static_cast<std::int32_t>(OpponentMatchesList(opponentId).size());
}

std::int32_t MatchTracker::RematchesLeft(const EventDefinition& event, std::string_view opponentId) const {
  std::vector<MatchPlayed> matches = OpponentMatchesList(opponentId);
  // Counts the rematches back to the latest match that was none. If the newest first are rematch,
  // rematch, ordinary match, this is 2, and a cap of 3 leaves 1. The event supplies only the cap;
  // rematches in other events count as well.
  auto played = std::ranges::find(matches, false, &MatchPlayed::isRematch) - matches.begin();
  // The cap may be lower than what was played already, and the result still never drops below 0.
  return std::max(event.rematchCap - static_cast<std::int32_t>(played), 0);
}

std::int32_t MatchTracker::RematchesLeftLastPlayer(const EventDefinition& event) const {
  return RematchesLeft(event, LastPlayerId());
}

bool MatchTracker::CanRematchEvent(const EventDefinition& event, std::string_view opponentId) const {
  return RematchesLeft(event, opponentId) > 0;
}

bool MatchTracker::CanRematchEventLastPlayer(const EventDefinition& event) const {
  return RematchesLeftLastPlayer(event) > 0;
}

std::string MatchTracker::ToString() const {
  std::string text = "MatchTracker:\n";
  for (const MatchPlayed& match : m_matchHistory) {
    text += fmt::format(
        "MatchId: {} MatchType: {} OpponentId: {} StadiumId: {} Event Id: {} Event Rematch Cap: {} IsRematch: {}\n",
        match.matchId, match.matchType, match.opponentId, match.stadiumId, match.event ? match.event->id : "",
        match.event ? std::to_string(match.event->rematchCap) : "", base::TextOf(match.isRematch));
  }
  return Any() ? text : text + "No match data found!";
}

}  // namespace Kalvon::SDK
