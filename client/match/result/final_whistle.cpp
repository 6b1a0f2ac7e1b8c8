#include "client/match/result/final_whistle.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

EventInfo StepPlayedIn(const SDK::MatchController* match) {
  const bool counts = match && match->Mode() != SDK::MatchMode::Replay && match->Event() && match->Event()->hasSteps;
  return counts ? EventInfo(*match->Event()) : EventInfo();
}

// Whoever has only lost his link or his program still has his place in the room.
bool HasOpponentLeft(const SDK::Core& core) {
  const SDK::MatchController* match = core.MatchController();
  if (!match || match->Mode() != SDK::MatchMode::Online) return false;
  const services::IRoom* room = core.OnlineMatchSession()->Room();
  return room && room->Players().size() < 2;
}

}  // namespace

FinalWhistle::FinalWhistle(SDK::Core& core)
    : skillRating(core.User()->SkillRating()),
      stadiumIndex(core.User()->CurrentStadiumIndex()),
      event(StepPlayedIn(core.MatchController())),
      isForfeited(HasOpponentLeft(core)) {
  core.OnRematchRequestReceived.Add(*this, [this](const std::string& alias) { rematchRequester = alias; });
  core.OnAllOpponentsDisconnected.Add(*this, [this] { opponentHasLeft = true; });
}

}  // namespace Kalvon::ZarnVorda
