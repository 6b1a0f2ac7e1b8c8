#include "client/match/result/final_whistle.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

EventInfo StepPlayedIn(const SDK::MatchController* match) {
  const bool counts = match && match->Mode() != SDK::MatchMode::Replay && match->Event() && match->Event()->hasSteps;
  return counts ? EventInfo(*match->Event()) : EventInfo();
}

}  // namespace

FinalWhistle::FinalWhistle(SDK::Core& core)
    : skillRating(core.User()->SkillRating()),
      stadiumIndex(core.User()->CurrentStadiumIndex()),
      event(StepPlayedIn(core.MatchController())) {
  core.OnRematchRequestReceived.Add(*this, [this](const std::string& alias) { rematchRequester = alias; });
  core.OnAllOpponentsDisconnected.Add(*this, [this] { opponentHasLeft = true; });
}

}  // namespace Kalvon::ZarnVorda
