/*
 * Switches aids for the fourth down on and off as the match's events ask. One component places two
 * lines at set distances from the goal line before it shows them; the other only toggles an
 * object. Both listen from OnStart on.
 */
#include "client/match/effects/down_markers.h"

#include "client/match/stage/conversions.h"
#include "client/match/stage/field_rotator.h"
#include "client/match/stage/quantum_helper.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP kKickRangeYards = 40, kSafeKickYards = 30;

}  // namespace

DEFINE_FIELDS(FieldGoalHelpers, Component, m_rangeLine, m_safeDistanceLine);

void FieldGoalHelpers::OnStart() {
  EventShowFieldGoalHelpers::OnRaised.Add(*this, [this](const auto&) { Show(); });
  EventHideFieldGoalHelpers::OnRaised.Add(*this, [this](const auto&) { m_rangeLine->Parent()->SetActive(false); });
}

void FieldGoalHelpers::Show() {
  ZarnGameData* game = QuantumHelper::GameData();
  // Only the player whose team is attacking gets to see the lines.
  if (!game || !QuantumHelper::IsLocalTeam(game->GetOffenseTeamGameData().team)) return;
  Frame& frame = *QuantumHelper::CurrentFrame();
  const FP goalLine = game->GetDefenseTeamGameData().GetEndZoneClosestZ(frame);
  const int attack = game->GetOffenseTeamGameData().Direction();

  // Moves a line along z only, back from the goal line against the attack. If a yard were one
  // unit, a goal line at 50 and a direction of 1 would put 40 yards at 10; at -50 and -1, at -10.
  const auto place = [&](Object& line, FP yards) {
    line.SetPosition({Vec2(line.Position()), ToFloat(goalLine - frame.YardsToFieldUnits(yards) * attack)});
    // Only now is it known: the field turns when the match begins, long after the scene has started.
    line.SetLocalEuler({0, 0, FieldOpponentRotator::IsFieldRotated() ? 180 : 0});
  };
  place(*m_rangeLine, kKickRangeYards);
  place(*m_safeDistanceLine, kSafeKickYards);
  m_rangeLine->Parent()->SetActive(true);
}

DEFINE_FIELDS(EnableVFXOnFourthDown, Component, m_gameObject, m_teamIdx);

void EnableVFXOnFourthDown::OnStart() {
  EventShowVFXOnFourthDown::OnRaised.Add(*this, [this](const EventShowVFXOnFourthDown& event) {
    // Shown for the other team's index, whereas hiding does not ask for the team.
    if (event.teamIdx != m_teamIdx) m_gameObject->SetActive(true);
  });
  EventHideVFXOnFourthDown::OnRaised.Add(*this, [this](const auto&) { m_gameObject->SetActive(false); });
}

}  // namespace Kalvon::ZarnVorda
