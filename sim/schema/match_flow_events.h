/*
 * Defines the messages by which the match tells the HUD what to show, hide or highlight. Each
 * struct passes EventOf its own type, its fixed number and whether it is synced. Fields lists the
 * payload for the framework, so a new member must be added there as well. The numbers have gaps
 * because the other event headers draw on the same range; play_events.h, for one, holds 3, 4 and
 * 61 to 88.
 */
#pragma once
// Events that carry the course of the match to the HUD: card plays, phases, banners and play calls.

#include "platform/simulation/assets.h"
#include "platform/simulation/events.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// The emoji index has the same width as in EmojiCommand, so no value is cut short on the way.
struct EventEmojiTriggered : EventOf<EventEmojiTriggered, 0, true> {
  std::uint8_t teamIdx, userIdx;
  std::int32_t emojiIndex;
  using Fields =
      FieldList<&EventEmojiTriggered::teamIdx, &EventEmojiTriggered::userIdx, &EventEmojiTriggered::emojiIndex>;
};

// Raised with a result, not only for success: type may also say that the card was queued, invalid
// or canceled, so listeners must look at it before they show a card as played.
struct EventPlayCard : EventOf<EventPlayCard, 1, true> {
  std::uint8_t handIndex, teamIdx, userTeamMemberIdx;
  PlayCardType type;
  AssetRef<CardData> card;
  using Fields = FieldList<&EventPlayCard::handIndex, &EventPlayCard::teamIdx, &EventPlayCard::userTeamMemberIdx,
                           &EventPlayCard::type, &EventPlayCard::card>;
};

// The id is a byte, as in DummyBtnCommand.
struct EventDummyBtn : EventOf<EventDummyBtn, 2, true> {
  std::uint8_t id;
  using Fields = FieldList<&EventDummyBtn::id>;
};

// Has no payload and therefore no Fields; its arrival is the whole message.
struct EventActivatePhaseTimer : EventOf<EventActivatePhaseTimer, 5, true> {};

struct EventShowFumbleNotificationUI : EventOf<EventShowFumbleNotificationUI, 6, true> {
  FP time;
  using Fields = FieldList<&EventShowFumbleNotificationUI::time>;
};

struct EventShowScoreUI : EventOf<EventShowScoreUI, 7, true> {
  // The type also has values that are no score, such as Tackle or OutOfBounds, so a listener needs
  // a branch for them.
  StopPlayType scoreType;
  FP time;
  using Fields = FieldList<&EventShowScoreUI::scoreType, &EventShowScoreUI::time>;
};

// Differs from EventShowPlayPhaseUI by having no delay; both take their text from
// PlayPhaseMessage.
struct EventShowHalfTimeUI : EventOf<EventShowHalfTimeUI, 8, true> {
  PlayPhaseMessage message;
  FP time;
  using Fields = FieldList<&EventShowHalfTimeUI::message, &EventShowHalfTimeUI::time>;
};

struct EventShowPlayPhaseUI : EventOf<EventShowPlayPhaseUI, 9, true> {
  PlayPhaseMessage message;
  // Two numbers of the same type: exchanging them compiles without complaint.
  FP time, delay;
  using Fields = FieldList<&EventShowPlayPhaseUI::message, &EventShowPlayPhaseUI::time, &EventShowPlayPhaseUI::delay>;
};

// Nothing raises it; its number and payload stay.
struct EventUpdatePhaseName : EventOf<EventUpdatePhaseName, 13, false> {
  GamePhase phase;
  using Fields = FieldList<&EventUpdatePhaseName::phase>;
};

// Carries a reference and not the time left, so the listener reads the timer from the frame and
// must expect that it may be gone.
struct EventShowDeploymentClock : EventOf<EventShowDeploymentClock, 15, true> {
  EntityRefOf<ZarnDeployTimer> timer;
  using Fields = FieldList<&EventShowDeploymentClock::timer>;
};

// Like the deployment clock, this names the entity only; the stamina itself has to be read from
// the unit.
struct EventShowStaminaBar : EventOf<EventShowStaminaBar, 16, true> {
  EntityRefOf<ZarnUnit> unit;
  using Fields = FieldList<&EventShowStaminaBar::unit>;
};

struct EventShowOvertimeUI : EventOf<EventShowOvertimeUI, 18, true> {};

// For each team before a play: the zones that it can cover. Only the defence of a snap has any.
struct EventSetupCoverageZone : EventOf<EventSetupCoverageZone, 22, false> {
  // There is room for three zones, so areaCount must not exceed 3. Centre and size belong together
  // by their number: areaCenter2 goes with areaSize2.
  std::uint8_t teamIdx, areaCount;
  FPVector2 areaCenter1, areaCenter2, areaCenter3, areaSize1, areaSize2, areaSize3;
  using Fields = FieldList<&EventSetupCoverageZone::teamIdx, &EventSetupCoverageZone::areaCount,
                           &EventSetupCoverageZone::areaCenter1, &EventSetupCoverageZone::areaCenter2,
                           &EventSetupCoverageZone::areaCenter3, &EventSetupCoverageZone::areaSize1,
                           &EventSetupCoverageZone::areaSize2, &EventSetupCoverageZone::areaSize3>;
};

// Has the same payload as EventUpdatePlayTypeUI but is a separate message, so a listener for one
// does not hear the other.
struct EventHighlightSetPlayButton : EventOf<EventHighlightSetPlayButton, 24, false> {
  std::uint8_t teamIdx;
  PlayType playType;
  using Fields = FieldList<&EventHighlightSetPlayButton::teamIdx, &EventHighlightSetPlayButton::playType>;
};

// The synced report of a phase. EventPhaseChange carries the same payload but is not synced, so
// the two are not interchangeable for a listener.
struct EventChangeGamePhase : EventOf<EventChangeGamePhase, 25, true> {
  GamePhase gamePhase;
  using Fields = FieldList<&EventChangeGamePhase::gamePhase>;
};

// Goes to one team, with the choice that is selected and the choices on offer.
struct EventShowPlayDecisionUI : EventOf<EventShowPlayDecisionUI, 26, false> {
  std::uint8_t teamIdx;
  PlayType selectedPlayType;
  // For example Pass (1) and Run (2) give 2 + 4 = 6, and Punt (3) added gives 14. selectedPlayType
  // beside it is a plain number, not a bit.
  std::int32_t playTypes;  // bit n offers the play type n
  FP time;
  using Fields = FieldList<&EventShowPlayDecisionUI::teamIdx, &EventShowPlayDecisionUI::selectedPlayType,
                           &EventShowPlayDecisionUI::playTypes, &EventShowPlayDecisionUI::time>;
};

// Names no team, so it cannot be aimed at one side; EventHidePlayDecisionButtonsUI can.
struct EventHidePlayDecisionUI : EventOf<EventHidePlayDecisionUI, 27, false> {
  bool endByTime;
  using Fields = FieldList<&EventHidePlayDecisionUI::endByTime>;
};

struct EventHidePlayDecisionButtonsUI : EventOf<EventHidePlayDecisionButtonsUI, 28, false> {
  std::uint8_t teamIdx;
  using Fields = FieldList<&EventHidePlayDecisionButtonsUI::teamIdx>;
};

// One event for both directions: show tells which.
struct EventToggleMatchStatusUI : EventOf<EventToggleMatchStatusUI, 29, false> {
  bool show;
  FP time;
  using Fields = FieldList<&EventToggleMatchStatusUI::show, &EventToggleMatchStatusUI::time>;
};

// Turns card selection on or off for the one team it names.
struct EventSetInteractableCardSelectorUI : EventOf<EventSetInteractableCardSelectorUI, 30, false> {
  bool interactable;
  std::uint8_t teamIdx;
  using Fields =
      FieldList<&EventSetInteractableCardSelectorUI::interactable, &EventSetInteractableCardSelectorUI::teamIdx>;
};

struct EventShowEndCinematic : EventOf<EventShowEndCinematic, 31, false> {};

// When the play after a touchdown is set up.
struct EventReturnToDefaultCinematic : EventOf<EventReturnToDefaultCinematic, 32, false> {};

// With the touchdown; the unit is the one who scored.
struct EventShowTouchDownCinematic : EventOf<EventShowTouchDownCinematic, 33, false> {
  // An untyped reference, unlike touchdownUnit in EventOnTouchdown: its type must be checked
  // before it is used as a ZarnUnit.
  EntityRef unit;
  using Fields = FieldList<&EventShowTouchDownCinematic::unit>;
};

struct EventCleanField : EventOf<EventCleanField, 37, false> {};

// Not synced; see EventChangeGamePhase for the synced one.
struct EventPhaseChange : EventOf<EventPhaseChange, 38, false> {
  GamePhase phase;
  using Fields = FieldList<&EventPhaseChange::phase>;
};

struct EventUpdatePlayTypeUI : EventOf<EventUpdatePlayTypeUI, 39, false> {
  std::uint8_t teamIdx;
  PlayType playType;
  using Fields = FieldList<&EventUpdatePlayTypeUI::teamIdx, &EventUpdatePlayTypeUI::playType>;
};

// The position is a point in two dimensions; a height has to come from the listener.
struct EventMatchNotification : EventOf<EventMatchNotification, 53, true> {
  FPVector2 position;
  MatchNotificationType matchNotificationType;
  bool showCircle;
  using Fields = FieldList<&EventMatchNotification::position, &EventMatchNotification::matchNotificationType,
                           &EventMatchNotification::showCircle>;
};

// Nothing raises it; its number and payload stay.
struct EventOnLastSeconds : EventOf<EventOnLastSeconds, 54, false> {
  FP manaSpeedUpFactor;
  using Fields = FieldList<&EventOnLastSeconds::manaSpeedUpFactor>;
};

// Its counterpart is EventHideFieldGoalHelpers; neither has a payload, so the pair cannot tell
// teams apart.
struct EventShowFieldGoalHelpers : EventOf<EventShowFieldGoalHelpers, 56, false> {};

struct EventHideFieldGoalHelpers : EventOf<EventHideFieldGoalHelpers, 57, false> {};

// Showing names a team, but EventHideVFXOnFourthDown does not, so a listener must itself remember
// for whom the effect runs.
struct EventShowVFXOnFourthDown : EventOf<EventShowVFXOnFourthDown, 59, true> {
  std::uint8_t teamIdx;
  using Fields = FieldList<&EventShowVFXOnFourthDown::teamIdx>;
};

struct EventHideVFXOnFourthDown : EventOf<EventHideVFXOnFourthDown, 60, true> {};

}  // namespace Kalvon::ZarnVorda
