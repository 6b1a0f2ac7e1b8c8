/*
 * Copies a unit's model, dresses it in the local team's style, fades it to half alpha and places
 * it on the field. Once awake, the ghost lives by events, which move it or destroy it. Card order
 * ties it to its unit: SetCardOrder stores a number that the deploy and relocate handlers compare
 * with the unit's own.
 */
#include "client/match/underlays/unit_ghost.h"

#include "client/match/hud/match_helpers.h"
#include "client/match/looks/team_style.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/field_rotator.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/underlays/underlay_controller.h"
#include "client/match/units/followers.h"
#include "sdk/match/match_team.h"
#include "sim/host/card_template.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

UnitGhost& UnitGhost::Create(const ZarnCardTemplate& card, const Object& model, Vec3 position, bool showUnderlay) {
  Object& copy = Copy(model);
  if (const DebugConfigFields* config = QuantumHelper::Config()) {
    copy.SetLocalScale(copy.LocalScale() * ToFloat(config->unitSize));
  }
  TeamStyleUpdater& style = *copy.Get<TeamStyleUpdater>();
  style.Initialize(true, card.Data().name, *card.GetUnitAttributes(), MatchHelpers::GetLocalTeam()->TeamIdx());

  ZarnUnitFade& fade = copy.Add<ZarnUnitFade>();
  // Fade events from the match are ignored, so the alpha set below stays.
  fade.useEvent = false;
  // Must come before the alpha and shadow calls, which reach only renderers already listed.
  fade.AddRenderers(style.Renders());
  fade.SetAlpha(0.5f);
  fade.SetCastsShadow(false);

  copy.SetPosition(position);
  copy.SetActive(true);
  if (FieldOpponentRotator::IsFieldRotated()) copy.SetEuler({0, 180, 0});
  UnitGhost& ghost = copy.Add<UnitGhost>();
  // Only the address is kept, so the card must outlive the ghost.
  ghost.m_template = &card;
  ghost.m_showUnderlay = showUnderlay;
  return ghost;
}

const UnitAttributes& UnitGhost::Attributes() const { return *m_template->GetUnitAttributes(); }

void UnitGhost::OnFrame() {
  auto* underlays = ArchetypeUnderlaysController::Instance();
  if (underlays && m_showUnderlay) underlays->UpdateGhostUnderlay(*this);
}

void UnitGhost::OnDestroy() {
  if (auto* underlays = ArchetypeUnderlaysController::Instance()) underlays->ResetGhost();
}

// Not at its start: a card that is played by a tap may be refused before that.
void UnitGhost::OnWake() {
  EventCleanField::OnRaised.Add(*this, [this](const auto&) { Destroy(GetObject()); });
  EventPlayCard::OnRaised.Add(*this, [this](const EventPlayCard& event) {
    // The order isn't compared here: a refusal of any local card removes the ghost.
    const bool refused = event.type == PlayCardType::Invalid || event.type == PlayCardType::Canceled;
    if (refused && MatchHelpers::IsLocalTeam(event.teamIdx)) Destroy(GetObject());
  });
  EventUnitDeployed::OnRaised.Add(*this, [this](const EventUnitDeployed& event) {
    if (!QuantumHelper::CurrentFrame()) return;
    const ZarnUnit* unit = QuantumHelper::FindUnit(event.unit);
    // A unit that can't be found also ends the ghost. With order 7 stored, a unit of order 8
    // leaves it standing.
    if (!unit || unit->orderPlayed == m_cardOrder) Destroy(GetObject());
  });
  EventRelocateUnit::OnRaised.Add(*this, [this](const EventRelocateUnit& event) {
    // Here an unknown unit changes nothing.
    const ZarnUnit* unit = QuantumHelper::FindUnit(event.unit);
    if (unit && unit->orderPlayed == m_cardOrder) GetObject().SetPosition(ToWorld(unit->GetXZPosition()));
  });
}

}  // namespace Kalvon::ZarnVorda
