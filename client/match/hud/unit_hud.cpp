/*
 * Turns simulation events into labels on the field. The manager makes a stamina bar or a
 * deployment clock from a prefab and, for bars, picks offset and style by side. A bar then runs
 * without the manager: in each late frame it looks up its unit in the current simulation frame,
 * copies stamina and position, decides whether the name shows, and destroys itself once the unit
 * is gone. In a resumed match the manager makes the bars itself and remembers those units, so that
 * later events add no second bar.
 */
#include "client/match/hud/unit_hud.h"

#include "client/match/hud/countdowns.h"
#include "client/match/hud/field_labels.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/units/unit.h"
#include "platform/simulation/float_conversion.h"
#include "sdk/match/match_controller.h"
#include "sim/host/card_template.h"
#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kUnitHudFade = 0.25f;

bool IsBunchedUp(Frame& f, const ZarnUnit& unit) {
  constexpr int kCrowd = 5;  // with the unit itself
  int near = 0;
  // The unit is at distance 0 from itself and so is counted: four others within 2 make a crowd of
  // 5.
  for (const ZarnUnit& other : f.All<ZarnUnit>()) near += unit.DistanceFromUnit(other) <= 2;
  return near >= kCrowd;
}

}  // namespace

DEFINE_FIELDS(Stamina, Component, m_labelShowTime, m_barUI);

void Stamina::Init(Frame& f, const ZarnUnit& unit, Vec3 offset, const ZarnBarStyle& teamStyle) {
  m_unitRef = unit.Ref();
  m_offset = OffsetAsSeen(offset);
  const ZarnCardTemplate& card = *ZarnCardTemplate::Of(unit.GetCard());
  m_barUI->SetLabel(card.OnFieldName());
  m_barUI->SetLevel(card.Level());
  m_barUI->SetStyle(teamStyle);
  // A free unit takes its present stamina as the maximum, so its bar starts full. Other units are
  // measured against their base attribute and may start below it.
  m_barUI->SetMaxValue(ToFloat(unit.IsFreeUnit()
                                   ? UnitStamina::GetCurrentStamina(unit)
                                   : unit.GetAttributes()->GetBaseAttributeValue(UnitAttributeEnum::Stamina)));
  if (!unit.IsFreeUnit()) m_barUI->ShowLabel();
  if (!f.GetDebugConfig()->fields.hideOnFieldLabels) {
    m_barUI->Show(ToFloat(f.GetGameData().matchData->unitDeployFallTime));
  }
  FaceCamera(GetObject());
  UpdateValueAndPosition(unit);
}

void Stamina::OnLateFrame() {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f) return;
  const ZarnUnit* unit = f->Get(m_unitRef);
  if (!unit) return engine::Destroy(GetObject());
  UpdateValueAndPosition(*unit);
  UpdateBarVisuals(*f, *unit);
}

void Stamina::UpdateValueAndPosition(const ZarnUnit& unit) {
  m_barUI->SetValue(ToFloat(UnitStamina::GetCurrentStamina(unit)));
  Unit* view = Unit::Of(m_unitRef);
  if (!view || !view->StaminaBarRefPoint()) return;
  if (!view->StaminaBar()) view->SetStaminaBar(this);
  const Vec3 over = view->StaminaBarRefPoint()->Position();
  // Height comes from the model and only x and z from the reference point, so the bar does not
  // follow that point up and down.
  GetObject().SetPosition(InFrontOfUnits(Vec3(over.x, view->Model()->Position().y, over.z) + m_offset));
}

void Stamina::UpdateBarVisuals(Frame& f, const ZarnUnit& unit) {
  m_labelShowTime -= engine::Time().step;
  const GameState& state = f.GetGameData().currentState;
  const bool matters = CanShowLabel(f, unit);
  // Mattering uses up the time a new unit's name has left. With the default of 2 seconds, a name
  // that matters from 0.5 to 1 second is no longer wanted after that, although a second would have
  // remained.
  if (matters) m_labelShowTime = 0;
  const bool isWanted = matters || (m_labelShowTime > 0 && !unit.IsFreeUnit());
  // In a scrum names would cover one another and the players: only that of the ball's holder always shows.
  const bool goesFirst = state.unitHasBall == m_unitRef || state.touchdownUnit == m_unitRef;
  isWanted && (goesFirst || m_barUI->HasRoomForLabel()) ? m_barUI->ShowLabel() : m_barUI->HideLabel(kUnitHudFade);

  // A touchdown leaves only the scorer's name.
  if (state.gamePhase == GamePhase::DeadBall && !state.touchdownUnit.IsNone()) {
    state.touchdownUnit == m_unitRef ? m_barUI->HideStaminaIndicator(kUnitHudFade) : m_barUI->Hide();
  } else if (!f.GetDebugConfig()->fields.hideOnFieldLabels) {
    // Repeated in each frame outside a touchdown, so bars that one has hidden come back without a
    // separate signal.
    m_barUI->Show(kUnitHudFade);
  }
}

bool Stamina::CanShowLabel(Frame& f, const ZarnUnit& unit) {
  if (unit.IsFreeUnit()) return false;
  ZarnGameData& data = f.GetGameData();
  const GameState& state = data.currentState;
  const Coach& offense = *data.GetOffenseCoach(f);
  const EntityRefOf<ZarnUnit> self = unit.Ref();
  // The name travels with the ball: the carrier has it until there is a candidate to run, the
  // candidate until there is a runner, and then the runner.
  if (self == state.ballCarrier && state.ballRunnerCandidate.IsNone()) return true;
  if (self == state.ballRunnerCandidate && state.ballRunner.IsNone()) return true;
  if (self == state.ballRunner || self == state.touchdownUnit) return true;
  if (self == offense.closestBlockerToCarrier || self == offense.closestTacklerToCarrier) return true;
  // Outside live play every unit that is not free qualifies. The crowd test walks over all units,
  // so it comes last, after the cheap comparisons.
  return !data.IsLive() || IsBunchedUp(f, unit);
}

DEFINE_FIELDS(ZarnUnitUIManager, Component, m_deploymentClockPrefab, m_staminaBarPrefab, m_staminaBarOpponentPrefab,
              m_deployClockOffset, m_staminaBarOffset, m_staminaOpponentBarOffset, blueBarStyle, redBarStyle);

void ZarnUnitUIManager::OnStart() {
  EventShowStaminaBar::OnRaised.Add(*this, [this](const EventShowStaminaBar& event) { OnShowStaminaBar(event.unit); });
  EventShowDeploymentClock::OnRaised.Add(*this, [this](const EventShowDeploymentClock& event) {
    CreateFieldLabel(*m_deploymentClockPrefab).Get<DeployClock>()->Init(event.timer, m_deployClockOffset);
  });
  if (MatchHelpers::GetMatch() && MatchHelpers::GetMatch()->Snapshot()) Run(ShowBarsOfResumedMatch());
}

// Those who are on the field were announced before the player came back.
Routine ZarnUnitUIManager::ShowBarsOfResumedMatch() {
  while (!QuantumRunner::Default() || !QuantumHelper::CurrentFrame()) co_await engine::NextFrame{};
  for (const ZarnUnit& unit : QuantumHelper::CurrentFrame()->All<ZarnUnit>()) {
    if (!unit.HasATeam()) continue;
    // The unit joins the list only after its bar is made, because OnShowStaminaBar turns away
    // units that are on it.
    OnShowStaminaBar(unit.Ref());
    m_resumedUnits.push_back(unit.Ref());
  }
}

void ZarnUnitUIManager::OnShowStaminaBar(EntityRefOf<ZarnUnit> unitRef) {
  const ZarnUnit* unit = QuantumHelper::FindUnit(unitRef);
  if (!unit || std::ranges::count(m_resumedUnits, unitRef)) return;
  const bool own = QuantumHelper::IsLocalTeam(unit->team);
  Stamina& hud = *CreateFieldLabel(own ? *m_staminaBarPrefab : *m_staminaBarOpponentPrefab).Get<Stamina>();
  hud.Init(*QuantumHelper::CurrentFrame(), *unit, own ? m_staminaBarOffset : m_staminaOpponentBarOffset,
           own ? *blueBarStyle : *redBarStyle);
}

}  // namespace Kalvon::ZarnVorda
