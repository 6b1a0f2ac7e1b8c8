/*
 * Answers what the rules ask of a match and keeps no state of its own: all of it lies in the
 * globals and entities of the frame. Singletons are reached through the references in Globals,
 * teams and users by their index. Lookups come in two kinds, those that return null and those that
 * log and throw, and the rest is built on them. The pause functions work as a pair, and IsComplete
 * checks that a started match has everything the others rely on.
 */
#include "sim/schema/frame.h"

#include "platform/simulation/log.h"
#include "sim/rules/game_params.h"
#include "sim/schema/match_game.h"
#include "sim/units/play_field.h"

// The headers declare this and the next template extern, so other files do not generate their
// code; without these two lines the program would not link.
template class simulation::FrameOf<Kalvon::ZarnVorda::Frame, Kalvon::ZarnVorda::MatchSchema>;
template class simulation::GameOf<Kalvon::ZarnVorda::Frame>;

namespace Kalvon::ZarnVorda {
namespace {

// Turns a pointer that may be null into a reference, so callers of GetGameData, GetTeam and
// GetUser need no check. The error is logged before the throw, so it is on record even if someone
// catches it.
template <class T>
T& Existing(T* entity, const char* error) {
  if (entity) return *entity;
  SimulationLog().Exception(error);
  throw SimulationError(error);
}

// Teams and users are numbered by their places in the pool.
template <class T>
T* ByIndex(Frame& f, std::int32_t index) {
  // Compares the entity's own index instead of counting turns of the loop. An index that no entity
  // has gives null, which GetTeam and GetUser turn into an exception.
  for (T& entity : f.All<T>()) {
    if (entity.Index() == index) return &entity;
  }
  return nullptr;
}

// Between the goal lines; 0 without a field.
FP FieldLength(Frame& f) {
  // The field runs along y. Only a missing field is provided for; gameParams itself must already
  // be set.
  const PlayField* field = f.Globals().gameParams->playField.Instance();
  return field ? field->GetSizeWithoutBordersAndEndZones(f).y : 0;
}

void CancelCardDrag(Frame& f, const User& user) {
  // Only the selection is reset; the cards stay in the hand.
  if (CardsHand* hand = f.Get(user.cardsHand)) hand->selectedCardIndex = CardsHand::NoSelection;
}

}  // namespace

ZarnGameData* Frame::GetGameDataInstance() { return Get(Globals().gameData); }
ZarnGameData& Frame::GetGameData() { return Existing(GetGameDataInstance(), "There is no game data"); }
ZarnMatchState* Frame::GetMatchState() { return Get(Globals().matchState); }
Timer* Frame::GetTimer() { return Get(Globals().timer); }
DebugConfig* Frame::GetDebugConfig() { return Get(Globals().debugConfig); }

AssetRef<ZarnAnimationData> Frame::AnimationData() {
  const ZarnGameData* gameData = GetGameDataInstance();
  // Without game data this is an empty reference, not an error.
  return gameData ? gameData->animationData : AssetRef<ZarnAnimationData>{};
}

Team& Frame::GetTeam(std::int32_t teamIdx) { return Existing(ByIndex<Team>(*this, teamIdx), "Couldn't find Team"); }
User& Frame::GetUser(std::int32_t userIdx) { return Existing(ByIndex<User>(*this, userIdx), "Couldn't find user"); }

// On a field 50 units long, 10 yards are 10 * 50 / 100 = 5 units. Multiplying first keeps the
// fraction that dividing first would round off in fixed point.
FP Frame::YardsToFieldUnits(FP yards) { return yards * FieldLength(*this) / 100; }

FP Frame::FieldUnitsToYards(FP units) {
  FP length = FieldLength(*this);
  // The reverse: 5 units on a length of 50 are 5 * 100 / 50 = 10 yards. Without a field the length
  // is 0, and the test avoids dividing by it.
  return length == 0 ? 0 : units * 100 / length;
}

void Frame::CancelCardDragForAllUsers() {
  for (const User& user : All<User>()) CancelCardDrag(*this, user);
}

void Frame::CancelCardDragForTeam(std::int32_t teamIdx) {
  const Team& team = GetTeam(teamIdx);
  // Only the first membersCount places are in use. A member that no longer exists is skipped,
  // whereas an unknown team has already thrown.
  for (int i = 0; i < team.membersCount; ++i) {
    if (const User* user = Get(team.members[i])) CancelCardDrag(*this, *user);
  }
}

void Frame::PauseAllManaBars() {
  Each<ManaBar>([](Entity&, ManaBar& bar) { bar.Pause(); });
}

void Frame::ResumeAllManaBars() {
  Each<ManaBar>([](Entity&, ManaBar& bar) { bar.Resume(); });
}

bool Frame::CanUpdateSystems() {
  const ZarnGameData* gameData = GetGameDataInstance();
  // gameData is tested before it is read, so without game data the answer is simply no.
  return Globals().matchStarted && !Globals().matchFinished && gameData && gameData->canUpdateSystems;
}

bool Frame::PauseMatch() {
  ZarnMatchState* state = GetMatchState();
  // A second pause must stop here: it would find the clock already halted, note that as
  // matchTimeWasPaused, and ResumeMatch would then leave the clock standing.
  if (!state || state->paused || !state->canBePaused) return false;
  if (Timer* clock = GetTimer()) {
    // Remembers whether the rules had already stopped the clock before this pause.
    state->matchTimeWasPaused = clock->paused;
    clock->SetPause(true);
  }
  state->paused = true;
  return true;
}

void Frame::ResumeMatch() {
  ZarnMatchState* state = GetMatchState();
  if (!state || !state->paused) return;
  // Starts the clock only if PauseMatch was what stopped it.
  if (Timer* clock = GetTimer(); clock && !state->matchTimeWasPaused) clock->SetPause(false);
  // Cleared here because PauseMatch writes it only when there is a clock.
  state->matchTimeWasPaused = false;
  state->paused = false;
}

bool Frame::IsMatchPaused() {
  const ZarnMatchState* state = GetMatchState();
  return state && state->paused;
}

void Frame::SetMatchCanBePaused(bool canBePaused) {
  // Bars new pauses only; one that is running goes on, and ResumeMatch does not ask for this flag.
  if (ZarnMatchState* state = GetMatchState()) state->canBePaused = canBePaused;
}

bool Frame::IsComplete() {
  // Before the start the singletons may still be missing, so nothing is demanded.
  if (!Globals().matchStarted) return true;
  // True when every reference leads to an entity; stops at the first that does not.
  auto areThere = [&](auto... references) { return (... && Get(references)); };
  const ZarnGameData* gameData = GetGameDataInstance();
  if (!gameData || !areThere(Globals().matchState, Globals().timer, Globals().debugConfig, gameData->ball,
                             gameData->lineOfScrimmage)) {
    return false;
  }
  for (const TeamGameData& data : gameData->teamsData) {
    if (!areThere(data.team, data.coach)) return false;
  }
  for (const Team& team : All<Team>()) {
    for (int i = 0; i < team.membersCount; ++i) {
      if (!areThere(team.members[i])) return false;
    }
  }
  for (const User& user : All<User>()) {
    if (!areThere(user.team, user.cardsHand, user.deploymentArea)) return false;
  }
  for (const CardsHand& hand : All<CardsHand>()) {
    // Equal is allowed, as a full array is valid; a larger count would make readers run past its
    // end.
    if (hand.cardsCount > hand.cards.Size() || hand.nextCardsCount > hand.nextCards.Size()) return false;
  }
  for (const PlayCardAction& action : All<PlayCardAction>()) {
    if (!areThere(action.team, action.user)) return false;
  }
  for (const Coach& coach : All<Coach>()) {
    if (!areThere(coach.team)) return false;
  }
  for (const ZarnUnit& unit : All<ZarnUnit>()) {
    if (unit.HasATeam() && !areThere(unit.team)) return false;  // one that leaves the field has none
    // A unit's states are destroyed with what uses them: none of them may be something that the match needs.
    for (EntityRef state :
         {unit.lockBehaviourState, unit.behaviourController.behaviourState, unit.positionController.positionState}) {
      for (std::int32_t needed : {Team::Type, User::Type, Coach::Type, CardsHand::Type, Ball::Type, ScrimmageLine::Type,
                                  ZarnGameData::Type, ZarnMatchState::Type, Timer::Type, DebugConfig::Type}) {
        // An empty reference is fine. The references are untyped, so a wrong kind of entity can
        // only be caught by its type number.
        if (!state.IsNone() && state.type == needed) return false;
      }
    }
  }
  return true;
}

}  // namespace Kalvon::ZarnVorda
