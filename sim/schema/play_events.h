/*
 * Reports what happened on the field, so that listeners need not work it out by comparing frames.
 * The participants are given as references to entities, with a few values of the moment beside
 * them; everything else has to be looked up in the frame. One action can raise more than one kind
 * of event, so a listener that keeps count has to choose which to follow. As in
 * match_flow_events.h, each type has a fixed number and a Fields list that must name every member
 * of the payload.
 */
#pragma once
// Events that report the football: snaps, passes, tackles, scores, buffs and abilities. All of them are synced.

#include "platform/simulation/assets.h"
#include "platform/simulation/events.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Source and target are untyped references, so the type of each has to be checked before it is
// used as a unit.
struct EventBuffActivated : EventOf<EventBuffActivated, 3, true> {
  AssetRef<BuffAsset> buff;
  EntityRef source, target;
  // The enumeration squeezed into a byte: 0 is None, 1 Unit, 2 SpecialAbility. It needs a cast
  // before it can be compared.
  std::uint8_t sourceType;  // BuffSourceTypes
  FP magnitude;
  std::uint8_t idx;  // slot of the buff
  using Fields = FieldList<&EventBuffActivated::buff, &EventBuffActivated::source, &EventBuffActivated::target,
                           &EventBuffActivated::sourceType, &EventBuffActivated::magnitude, &EventBuffActivated::idx>;
};

// Repeats the payload of EventBuffActivated, so a listener can find the effect that it started by
// target and slot and end it.
struct EventBuffDeactivated : EventOf<EventBuffDeactivated, 4, true> {
  AssetRef<BuffAsset> buff;
  EntityRef source, target;
  std::uint8_t sourceType;  // BuffSourceTypes
  FP magnitude;
  std::uint8_t idx;  // slot of the buff
  using Fields =
      FieldList<&EventBuffDeactivated::buff, &EventBuffDeactivated::source, &EventBuffDeactivated::target,
                &EventBuffDeactivated::sourceType, &EventBuffDeactivated::magnitude, &EventBuffDeactivated::idx>;
};

// Unit, user and team are all named, so points can be credited at each level without a search.
struct EventOnScore : EventOf<EventOnScore, 61, true> {
  EntityRefOf<ZarnUnit> unit;
  EntityRefOf<User> user;
  EntityRefOf<Team> team;
  std::int16_t points;
  using Fields = FieldList<&EventOnScore::unit, &EventOnScore::user, &EventOnScore::team, &EventOnScore::points>;
};

// Here the scorer is a typed reference; the cinematic event for a touchdown carries an untyped
// one.
struct EventOnTouchdown : EventOf<EventOnTouchdown, 62, true> {
  EntityRefOf<ZarnUnit> touchdownUnit;
  // Lets a listener tell apart touchdowns from different phases, such as Kickoff and Snap.
  GamePhase mainPhase;
  using Fields = FieldList<&EventOnTouchdown::touchdownUnit, &EventOnTouchdown::mainPhase>;
};

struct EventOnTackle : EventOf<EventOnTackle, 63, true> {
  // The tackler comes first. Both have the same type, so the compiler does not notice when they
  // are exchanged.
  EntityRefOf<ZarnUnit> tackler, tackled;
  TackleInteractionType tackleInteraction;
  GamePhase mainPhase;
  // Single coordinates and not points: from them only a distance along one axis can be had, not
  // the place on the field.
  FP initialLoSPos, runnerPos;
  using Fields = FieldList<&EventOnTackle::tackler, &EventOnTackle::tackled, &EventOnTackle::tackleInteraction,
                           &EventOnTackle::mainPhase, &EventOnTackle::initialLoSPos, &EventOnTackle::runnerPos>;
};

struct EventOnFumble : EventOf<EventOnFumble, 64, true> {
  // The order is the reverse of EventOnTackle: here the one who lost the ball comes first and the
  // tackler second.
  EntityRefOf<ZarnUnit> fumbled, tackler;
  using Fields = FieldList<&EventOnFumble::fumbled, &EventOnFumble::tackler>;
};

struct EventOnInterception : EventOf<EventOnInterception, 65, true> {
  // Three references of one type: the thrower, the one intercepted and the one who intercepted, in
  // this order.
  EntityRefOf<ZarnUnit> qbUnit, interceptedUnit, interceptorUnit;
  using Fields = FieldList<&EventOnInterception::qbUnit, &EventOnInterception::interceptedUnit,
                           &EventOnInterception::interceptorUnit>;
};

// Stands for good and missed kicks alike, so successful must be read before anything is
// celebrated.
struct EventOnFieldGoal : EventOf<EventOnFieldGoal, 66, true> {
  EntityRefOf<ZarnUnit> kicker;
  bool successful;
  using Fields = FieldList<&EventOnFieldGoal::kicker, &EventOnFieldGoal::successful>;
};

struct EventOnHalftime : EventOf<EventOnHalftime, 67, true> {};

// Names the snapper only; who receives the ball is not part of the message.
struct EventOnSnap : EventOf<EventOnSnap, 68, true> {
  EntityRefOf<ZarnUnit> snapper;
  using Fields = FieldList<&EventOnSnap::snapper>;
};

// Gives the phase that ends and the one that follows, in this order. turnOver is sent along
// because the phases alone do not tell whether possession changed.
struct EventOnPlayResult : EventOf<EventOnPlayResult, 69, true> {
  GamePhase currentGamePhase, nextGamePhase;
  bool turnOver;
  using Fields =
      FieldList<&EventOnPlayResult::currentGamePhase, &EventOnPlayResult::nextGamePhase, &EventOnPlayResult::turnOver>;
};

// The throw itself, before its outcome is known; the outcome comes with EventOnPassResolution.
struct EventOnPassThrown : EventOf<EventOnPassThrown, 70, true> {
  EntityRefOf<ZarnUnit> quarterback, unit;
  QuarterbackPassingPlayState playState;
  // A whole number and not an FP, unlike most measures in these events.
  std::int32_t opennessScore;
  using Fields = FieldList<&EventOnPassThrown::quarterback, &EventOnPassThrown::unit, &EventOnPassThrown::playState,
                           &EventOnPassThrown::opennessScore>;
};

// The giver comes first and the receiver second.
struct EventOnHandoff : EventOf<EventOnHandoff, 71, true> {
  EntityRefOf<ZarnUnit> quarterback, unit;
  using Fields = FieldList<&EventOnHandoff::quarterback, &EventOnHandoff::unit>;
};

// Its eventType also has Pass and Handoff, which have events of their own in EventOnPassThrown and
// EventOnHandoff; a listener that counts both kinds may count an action twice.
struct EventOnQuarterback : EventOf<EventOnQuarterback, 72, true> {
  EntityRefOf<ZarnUnit> quarterback;
  QBEventType eventType;
  std::int16_t safetyScore;
  using Fields =
      FieldList<&EventOnQuarterback::quarterback, &EventOnQuarterback::eventType, &EventOnQuarterback::safetyScore>;
};

// resolutionType tells how the pass ended, so a listener for completions must filter out
// Incomplete, Interception and Knockdown.
struct EventOnPassResolution : EventOf<EventOnPassResolution, 73, true> {
  EntityRefOf<ZarnUnit> quarterback, unit;
  PassResolutionType resolutionType;
  // The type allows more than passes, for example Kick or Run; the passes are the values from
  // PassOutOfBounds to PassHailMary.
  TransferType passType;
  // An unsigned byte holds 0 to 255 and no loss: -3 stored here would read as 253.
  std::uint8_t yards;
  using Fields = FieldList<&EventOnPassResolution::quarterback, &EventOnPassResolution::unit,
                           &EventOnPassResolution::resolutionType, &EventOnPassResolution::passType,
                           &EventOnPassResolution::yards>;
};

// playState tells where the quarterback stood in the play, for example InPocket or RollOut, which
// EventOnTackle does not carry.
struct EventOnSack : EventOf<EventOnSack, 74, true> {
  EntityRefOf<ZarnUnit> tackler, tackled;
  QuarterbackPassingPlayState playState;
  using Fields = FieldList<&EventOnSack::tackler, &EventOnSack::tackled, &EventOnSack::playState>;
};

// Marks a beginning only and says nothing about the result.
struct EventOnTackleStruggleBegan : EventOf<EventOnTackleStruggleBegan, 75, true> {
  EntityRefOf<ZarnUnit> tackler, tackled;
  using Fields = FieldList<&EventOnTackleStruggleBegan::tackler, &EventOnTackleStruggleBegan::tackled>;
};

// failType separates a tackler who was juked from one whose hold was broken.
struct EventOnTackleFailed : EventOf<EventOnTackleFailed, 76, true> {
  EntityRefOf<ZarnUnit> tackler, tackled;
  TackleFailType failType;
  using Fields =
      FieldList<&EventOnTackleFailed::tackler, &EventOnTackleFailed::tackled, &EventOnTackleFailed::failType>;
};

// Raised whichever side recovers the ball; only turnOver tells whether possession changed.
struct EventOnFumbleRecovered : EventOf<EventOnFumbleRecovered, 77, true> {
  EntityRefOf<ZarnUnit> unit, thrower;
  bool turnOver;
  using Fields =
      FieldList<&EventOnFumbleRecovered::unit, &EventOnFumbleRecovered::thrower, &EventOnFumbleRecovered::turnOver>;
};

// Punts, touchbacks and kickoffs carry the same single unit but are separate types, so a listener
// registers for each.
struct EventOnPunt : EventOf<EventOnPunt, 78, true> {
  EntityRefOf<ZarnUnit> unit;
  using Fields = FieldList<&EventOnPunt::unit>;
};

// Same order as EventOnTackle: tackler, then tackled.
struct EventOnSafety : EventOf<EventOnSafety, 79, true> {
  EntityRefOf<ZarnUnit> tackler, tackled;
  using Fields = FieldList<&EventOnSafety::tackler, &EventOnSafety::tackled>;
};

struct EventOnTouchback : EventOf<EventOnTouchback, 80, true> {
  EntityRefOf<ZarnUnit> unit;
  using Fields = FieldList<&EventOnTouchback::unit>;
};

// Says nothing of the team concerned; a listener has to take that from the frame.
struct EventOnTurnoverOnDowns : EventOf<EventOnTurnoverOnDowns, 81, true> {};

// The references are called tackler and tackled, while BlockResolutionType speaks of blocker and
// target. Find out where the event is raised which is which before giving either side the win.
struct EventOnBlockStruggleResolution : EventOf<EventOnBlockStruggleResolution, 82, true> {
  EntityRefOf<ZarnUnit> tackler, tackled;
  BlockResolutionType resolutionType;
  FP duration;
  using Fields = FieldList<&EventOnBlockStruggleResolution::tackler, &EventOnBlockStruggleResolution::tackled,
                           &EventOnBlockStruggleResolution::resolutionType, &EventOnBlockStruggleResolution::duration>;
};

struct EventOnKickoff : EventOf<EventOnKickoff, 83, true> {
  EntityRefOf<ZarnUnit> unit;
  using Fields = FieldList<&EventOnKickoff::unit>;
};

// Carries no result: the score has to be read from the match.
struct EventOnEndOfGame : EventOf<EventOnEndOfGame, 84, true> {};

struct EventOnOvertimeStart : EventOf<EventOnOvertimeStart, 85, true> {};

// Nothing raises it; its number and payload stay.
struct EventOnEnergyEvent : EventOf<EventOnEnergyEvent, 86, true> {
  EntityRefOf<ZarnUnit> unit;
  using Fields = FieldList<&EventOnEnergyEvent::unit>;
};

// The source is untyped, so its kind must be checked first.
struct EventActivateSpecialAbility : EventOf<EventActivateSpecialAbility, 87, true> {
  AssetRef<SpecialAbility> specialAbility;
  EntityRef source;
  using Fields = FieldList<&EventActivateSpecialAbility::specialAbility, &EventActivateSpecialAbility::source>;
};

// Has the payload of EventActivateSpecialAbility, so ability and source together identify the
// effect to be ended.
struct EventDeactivateSpecialAbility : EventOf<EventDeactivateSpecialAbility, 88, true> {
  AssetRef<SpecialAbility> specialAbility;
  EntityRef source;
  using Fields = FieldList<&EventDeactivateSpecialAbility::specialAbility, &EventDeactivateSpecialAbility::source>;
};

}  // namespace Kalvon::ZarnVorda
