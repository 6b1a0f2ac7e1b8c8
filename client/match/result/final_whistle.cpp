/*
 * Takes a snapshot of the rating, stadium, event and leaver while it is constructed, and
 * afterwards listens to the core for a rematch request or the opponents' disconnection. The
 * snapshot members are const, so the object has to be made before the profile takes in the match.
 * Who has left is worked out from the room in an online match and from the user's history in a
 * replay; other modes name nobody.
 */
#include "client/match/result/final_whistle.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_stats.h"
#include "sdk/match/online_session.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

EventInfo StepPlayedIn(const SDK::MatchController* match) {
  // A replay must not bring event steps again, so it gets an empty EventInfo, like a match without
  // steps.
  const bool counts = match && match->Mode() != SDK::MatchMode::Replay && match->Event() && match->Event()->hasSteps;
  return counts ? EventInfo(*match->Event()) : EventInfo();
}

// Whoever has only lost his link or his program still has his place in the room.
std::string LeaverOfRoom(const SDK::Core& core) {
  const services::IRoom* room = core.OnlineMatchSession()->Room();
  for (const auto& team : core.MatchController()->Teams()) {
    // One player stands for the whole team, so a team needs at least one member here.
    const std::string& player = team->Members()[0]->UserId();
    // Without a room nobody is named.
    if (room && std::ranges::count(room->Players(), player, &services::RoomPlayer::userId) == 0) return player;
  }
  return {};
}

// A recording does not tell it. The history does, from which nearly all replays are opened.
std::string LeaverOfReplay(const SDK::Core& core) {
  const std::vector<SDK::MatchStats>* history = core.User()->Matches();
  if (!history) return {};
  // The history's id needs to match just the end of the running match's id, which may carry a
  // prefix.
  const auto match = std::ranges::find_if(
      *history, [&](const auto& past) { return core.MatchController()->MatchID().ends_with(past.matchId); });
  return match == history->end() ? "" : base::TextOf(match->statistics["leftBy"]);
}

std::string Leaver(const SDK::Core& core) {
  if (!core.MatchController()) return {};
  const SDK::MatchMode mode = core.MatchController()->Mode();
  return mode == SDK::MatchMode::Online   ? LeaverOfRoom(core)
         : mode == SDK::MatchMode::Replay ? LeaverOfReplay(core)
                                          : "";
}

}  // namespace

FinalWhistle::FinalWhistle(SDK::Core& core)
    : skillRating(core.User()->SkillRating()),
      stadiumIndex(core.User()->CurrentStadiumIndex()),
      event(StepPlayedIn(core.MatchController())),
      leaver(Leaver(core)) {
  core.OnRematchRequestReceived.Add(*this, [this](const std::string& alias) { rematchRequester = alias; });
  core.OnAllOpponentsDisconnected.Add(*this, [this] { opponentHasLeft = true; });
}

}  // namespace Kalvon::ZarnVorda
