/*
 * Implements what the hints have in common: reading a table row, the flags that the manager steers
 * by, and helpers for the match, the screen and the zones on the field. In each tick the manager
 * calls Update, which checks that there is a frame and game data and hands over to the hint's own
 * Watch. A hint reports through m_trigger, Completed and Stop, and the manager draws the
 * consequences at its next turn. Most helpers rely on the checks in Update and dereference the
 * match directly, so they belong inside Watch.
 */
#include "game/tutorial/hint_state.h"

#include <ranges>

#include "game/match/kalvon_game_match.h"
#include "game/tutorial/card_drag.h"
#include "game/tutorial/hint_manager.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/simulation/float_conversion.h"
#include "sdk/analytics/analytics.h"
#include "sim/host/card_template.h"
#include "sim/rules/game_params.h"
#include "sim/schema/frame.h"
#include "sim/units/unit_lists.h"

namespace Kalvon::ZarnVorda {
namespace {

std::int32_t LocalTeamIndex() { return KalvonGameMatch::Current()->LocalPlayerIndex(); }

// Needs a running match, as Current() is dereferenced directly.
const SDK::MatchTeamMember& LocalMember() {
  return KalvonGameMatch::Current()->MemberOf(static_cast<std::size_t>(LocalTeamIndex()));
}

// Takes one off the size and keeps the sign: 5 gives 4, -5 gives -4, and 0 stays 0.
std::int32_t OneStepTowardsZero(std::int32_t value) { return value - (value > 0) + (value < 0); }

}  // namespace

// ---- Life

void JustInTimeBase::Build(const base::Value& row, bool canShowLogs) {
  using base::EOnNotFound;
  m_stateName = base::TextOf(row["state"]);
  TryGetInt(row, "priority", m_priority, EOnNotFound::LogError);
  TryGetBool(row, "canRepeat", m_canRepeat, EOnNotFound::Nothing);
  // The setting of the whole set is the fallback for a row without its own.
  TryGetBool(row, "forceShowLogs", m_canShowLogs, EOnNotFound::Nothing, canShowLogs);
  if (m_canRepeat && row["repeatCooldown"].IsNone()) base::NotFoundAction(EOnNotFound::Warning, "repeatCooldown");
  // The column is in milliseconds, the field in seconds: 500 becomes 0.5, and a missing value
  // becomes 2.
  m_cooldownInS = base::ToFloat(row["repeatCooldown"]).value_or(2000) / 1000;
  // Taken once, so the hint goes on reporting for the step that was current when it was built.
  if (const SDK::Tutorial* tutorial = CurrentTutorialManager()->CurrentTutorial()) {
    m_tutorialStep = tutorial->CurrentTutorialInstruction();
  }

  if (!row["stateBlockers"].IsNone()) ReadBlockers(base::TextOf(row["stateBlockers"]));
  if (row["custom"].IsNone()) return;
  // The exception ends here, so an unreadable text costs the hint its parameters but does not stop
  // the set from being built.
  try {
    SetupCustomParameters(base::DeserializeDictionary(base::TextOf(row["custom"])));
  } catch (const std::exception&) {
    StateErrorMessage("its custom parameters are left out");
  }
}

// The list "0,3" makes the hint wait for both DropQB and DropRB. The numbers follow the order of
// EJitStates, so new values belong at its end.
void JustInTimeBase::ReadBlockers(const std::string& list) {
  for (std::string_view piece : base::Split(list, ',')) {
    if (const std::optional<std::int32_t> kind = base::IntOf(piece)) {
      m_triggerBlockers.push_back(static_cast<EJitStates>(*kind));
    } else {
      StateErrorMessage(fmt::format("the blocker \"{}\" is no number", piece));
    }
  }
}

void JustInTimeBase::SetJitManager(JustInTimeManager& manager) {
  // The only place where blockers are removed. The event comes just for hints that leave for good,
  // so a blocker whose hint repeats or is not in the set holds this one back for as long as the
  // set runs.
  manager.OnStopState.Add(*this,
                          [this](const JustInTimeBase& stopped) { std::erase(m_triggerBlockers, stopped.State()); });
}

void JustInTimeBase::Update() {
  if (!TutorialMatch::CurrentFrame()) return StateErrorMessage("Can't execute frame is null...");
  if (!TutorialMatch::GameData()) return StateErrorMessage("GameData is null...");
  Watch(*TutorialMatch::CurrentFrame());
}

void JustInTimeBase::Pause() {
  StateMessage("Pause");
  m_await = true;
}

void JustInTimeBase::UnPause() {
  StateMessage("UnPause");
  m_await = false;
}

bool JustInTimeBase::Paused() const {
  if (m_await) StateMessage("Awaiting...");
  return m_await;
}

// With a cooldown of 2 and ticks of 0.5 seconds, the counter goes 1.5, 1, 0.5, 0, and the fourth
// call returns false. That call also clears the trigger, by which the manager sees that the hint
// is watching again.
bool JustInTimeBase::IsOnCooldown() {
  const Frame* f = TutorialMatch::CurrentFrame();
  if (!m_canRepeat || !m_completed || !f) return false;
  m_cooldownCounter -= ToFloat(f->DeltaTime());
  if (m_cooldownCounter <= 0) m_completed = m_trigger = false;
  return m_completed;
}

void JustInTimeBase::Reset() { m_hasCardPlayed = m_stop = false; }

// Leaves m_trigger set, because the manager still has the hint among the triggered ones and
// removes it from there. The counter is filled before OnComplete, so listeners find the state
// settled.
void JustInTimeBase::Completed() {
  StateMessage("Completed...");
  SendAnalytics("Completed...");
  m_completed = true;
  m_cooldownCounter = m_cooldownInS;
  if (m_canRepeat) Reset();
  OnComplete.Raise();
}

void JustInTimeBase::Stop() {
  StateMessage("Stopped...");
  m_stop = true;
}

void JustInTimeBase::StateMessage(std::string_view text) const {
  if (m_canShowLogs) base::Logger::Log("State {}: {}", m_stateName, text);
}

void JustInTimeBase::StateErrorMessage(std::string_view text) const {
  base::Logger::LogError("State {}: {}", m_stateName, text);
}

// ---- The match

ZarnGameData& JustInTimeBase::Game() { return *TutorialMatch::GameData(); }
User& JustInTimeBase::LocalUser() { return TutorialMatch::CurrentFrame()->GetUser(LocalTeamIndex()); }
bool JustInTimeBase::OnPreSnap() { return Game().OnSnap() && Game().currentState.gamePhase == GamePhase::PreSnap; }
bool JustInTimeBase::OnOffense() { return Game().IsOffenseTeam(&LocalUser()); }

bool JustInTimeBase::CannotShowPopup() {
  const GamePhase phase = Game().currentState.gamePhase;
  return phase == GamePhase::Punt || phase == GamePhase::FieldGoalAttempt || phase == GamePhase::DeadBall;
}

// True when a quarterback of the offense is on the field who is no free unit. References may lead
// to no unit, hence the check.
bool JustInTimeBase::HasReplacedDefaultQB(Frame& f) {
  return std::ranges::any_of(Game().GetOffenseTeamGameData().GetAllUnits(), [&](EntityRefOf<ZarnUnit> reference) {
    const ZarnUnit* unit = f.Get(reference);
    return unit && unit->GetAttributes()->Role() == ZarnPosition::OQuarterback && !unit->IsFreeUnit();
  });
}

// The length that the rules set, not the number of cards held. The -1 lets the loop in
// GetPositionOnHand end before its first pass.
std::int32_t JustInTimeBase::GetHandLenght() {
  Frame* f = TutorialMatch::CurrentFrame();
  return f ? f->Globals().gameParams->handLength : -1;
}

// Null for every index outside the hand, -1 included, so callers can pass on a position without
// checking it.
const ZarnCardTemplate* JustInTimeBase::GetCardTemplateByIdxInHand(std::int32_t index) {
  if (!TutorialMatch::CurrentFrame()) return nullptr;
  const SDK::MatchTeamMember::Cards& hand = LocalMember().CardsInHand();
  return index >= 0 && index < std::ssize(hand) ? ZarnCardTemplate::Of(hand[index]) : nullptr;
}

// Returns the first match from the left end of the index range, or -1. Cards without unit
// attributes are passed over.
std::int32_t JustInTimeBase::GetPositionOnHand(ZarnPosition role) {
  for (std::int32_t position = 0; position < GetHandLenght(); ++position) {
    const ZarnCardTemplate* card = GetCardTemplateByIdxInHand(position);
    if (card && card->GetUnitAttributes() && card->GetUnitAttributes()->Role() == role) return position;
  }
  return -1;
}

// The result of GetPositionOnHand can go straight in: -1 finds no card and gives false. Energy
// equal to the cost is enough.
bool JustInTimeBase::HasEnoughEnergy(std::int32_t position) {
  const ZarnCardTemplate* card = GetCardTemplateByIdxInHand(position);
  return card && LocalUser().manaBar.value >= card->ManaCost();
}

// With 4 energy and cards costing 2 and 5 this is false, since the dearest card decides. The test
// for cards is needed because all_of is true for an empty range.
bool JustInTimeBase::HasEnoughEnergyToPlayAnyCard() {
  const auto cards = static_cast<std::int32_t>(LocalMember().CardsInHand().size());
  return cards > 0 && std::ranges::all_of(std::views::iota(0, cards), HasEnoughEnergy);
}

bool JustInTimeBase::HasRoomOnField(Frame& f) {
  const int units = Game().GetTeamGameData(LocalUser().team).GetUnitsCount();
  return Game().CanPlayCards() && units < f.GetDebugConfig()->fields.maxUnitsPerTeam;
}

bool JustInTimeBase::CanFinishMatch(Frame& f) { return f.GetTimer()->value <= 0; }

// The player with index 1 looks at the field from the other end, so the sign turns: 2 and 0.5 give
// 2.5 for index 0 and -2.5 for index 1.
float JustInTimeBase::AdjustDropAreaPosBasedOnPlayerSide(float yHeight, float offsetFromLoS) {
  return LocalTeamIndex() == 1 ? -(yHeight + offsetFromLoS) : yHeight + offsetFromLoS;
}

void JustInTimeBase::ForceUserTeamWin() { KalvonGameMatch::Current()->ForceUserTeamWin(LocalMember().UserId()); }

bool JustInTimeBase::PausedMatch(Frame& f) {
  // PauseMatch stands last because it changes the match, and must not run when an earlier
  // condition forbids it. A missing drag handler counts as no drag.
  const auto* hand = FindTutorialHandler<ICardDrag>();
  if ((hand && hand->IsDraggingCard()) || !TutorialMatch::CanBeChanged() || !f.PauseMatch()) return false;
  f.PauseAllManaBars();
  return true;
}

void JustInTimeBase::ResumeMatch(Frame& f) {
  if (TutorialMatch::CanBeChanged()) {
    f.ResumeMatch();
    f.ResumeAllManaBars();
  }
  // Outside the condition, so the match UI comes back even when the match can no longer be
  // changed.
  ActivateAllGameUI(true);
}

// Listens for one card only: a card of another member leaves the subscription in place, the local
// player's first one ends it. A repeating hint has to call this again.
void JustInTimeBase::ListenForPlayedCard() {
  m_playedCards = KalvonGameMatch::Current()->OnCardPlayedEvent.Add([this](SDK::MatchTeamMember& member, const auto&) {
    if (&member != &LocalMember()) return;
    m_playedCards.End();
    SendAnalytics("Card Played");
    m_hasCardPlayed = true;
  });
}

// ---- The screen

bool JustInTimeBase::IsPopUpOpen(const std::string& popUpId) {
  const auto* popups = FindTutorialHandler<SDK::IWaitClosePopUpHandler>();
  return popups && popups->IsPopUpOpen(popUpId);
}

void JustInTimeBase::Enable(const std::string& element, bool enable) {
  Call(&SDK::IEnableElement::Enable, element, enable);
}

void JustInTimeBase::ActivateAllGameUI(bool enable) {
  for (const char* element :
       {"match_ui_flag_down_counter", "match_ui_down_counter.1", "match_ui_down_counter.2", "match_ui_down_counter.3",
        "match_ui_tdcounter_player", "match_ui_clock", "match_ui_tdcounter_bot"}) {
    Enable(element, enable);
  }
}

void JustInTimeBase::ActivateCardSelect(bool enable) {
  Enable("CardSelect", enable);
  SendAnalytics(enable ? "Enable cards before pop ups" : "Disabled cards before pop ups");
}

void JustInTimeBase::SendAnalytics(std::string_view tag) const {
  SDK::Analytics::SendMicroStepTutorialEvent(tag, m_priority, m_tutorialStep);
}

// ---- Zones

bool JustInTimeBase::BeginZone(const Zone& zone, std::string_view operation) {
  // Only a zone that is switched on needs the ball carrier; switching off has to work without one.
  // ShowAtBallCarrier relies on this check when it dereferences the position.
  if (zone.enable && !TutorialMatch::BallCarrierPosition()) {
    StateErrorMessage(fmt::format("[{}] ballCarrier is null...", operation));
    return false;
  }
  if (zone.deletePreviousArea) Call(&IChangePlayCardZone::DestroyPlayCardZone);
  return true;
}

void JustInTimeBase::ShowAtBallCarrier(Frame& f, const Zone& zone, std::int32_t offset, std::int32_t drawnOffset,
                                       FP dropHeight) {
  // The rule about where cards land changes only while the match can be changed; the drawing below
  // follows in either case.
  if (zone.overrideDropZone && TutorialMatch::CanBeChanged()) {
    // The area handed to the match is one narrower than the drawn one: for a quarterback zone of 6
    // by 4 it is 5 by 3.
    zone.enable ? TutorialMatch::OverridePlayCardsZone(f, *TutorialMatch::BallCarrierPosition() + FPVector2{0, offset},
                                                       {zone.width - 1, dropHeight})
                : TutorialMatch::ReleasePlayCardsZone(f);
  }
  Call(&IChangePlayCardZone::ChangePlayCardZoneToQBDestiny, zone.enable, zone.width, zone.height, 0, drawnOffset,
       zone.overrideDropZone, zone.messageHelper);
}

void JustInTimeBase::ChangePlayCardZoneToQBDestiny(Frame& f, const Zone& zone) {
  if (BeginZone(zone, "ChangePlayCardZoneToQBDestiny")) ShowAtBallCarrier(f, zone, 0, 0, zone.height - 1);
}

void JustInTimeBase::ChangePlayCardZoneToRBDestiny(Frame& f, const Zone& zone, std::int32_t offSetY) {
  if (!BeginZone(zone, "ChangePlayCardZoneToRBDestiny")) return;
  // An offSetY of 3 becomes 2 for index 0 and -2 for index 1. An offSetY of 0 keeps the carrier's
  // position for the rule but is drawn 1 further, on both sides.
  const std::int32_t offset = OneStepTowardsZero(LocalTeamIndex() == 1 ? -offSetY : offSetY);
  ShowAtBallCarrier(f, zone, offset, offSetY == 0 ? 1 : offset, 0);
}

void JustInTimeBase::ShowBehindLine(Frame& f, const Zone& zone, std::initializer_list<float> places) {
  if (!BeginZone(zone, "ChangePlayCardZoneToWRDestiny")) return;
  const float line = ToFloat(Game().GetLineOfScrimmage(f)->Z());
  // With the line at 10 and a height of 4, the centre lies at 7.5 for index 0 and 12.5 for index
  // 1. The half is an integer division, so a height of 5 gives the same.
  const float y = line - AdjustDropAreaPosBasedOnPlayerSide(static_cast<float>(zone.height / 2), 0.5f);
  for (float x : places) {
    Call(&IChangePlayCardZone::ChangePlayCardZone, zone.enable, x, y, zone.width, zone.height, false,
         zone.messageHelper);
  }
}

void JustInTimeBase::ShowPlayCardZoneInPassPosition(Frame& f, const Zone& zone) {
  const CountsBySide units = CountUnitsInFieldSides(f, ListOfUnits(f));
  const int left = units.left, right = units.right;
  // With 3 units left and 1 right the zone goes to x 4, the other way round to -4; equal numbers
  // give both.
  left == right ? ShowBehindLine(f, zone, {-4, 4}) : ShowBehindLine(f, zone, {left > right ? 4.f : -4.f});
}

void JustInTimeBase::ShowPlayCardZoneInBlockPosition(Frame& f, const Zone& zone) { ShowBehindLine(f, zone, {-3, 3}); }

}  // namespace Kalvon::ZarnVorda
