/*
 * Picks a sign for each unit of one team from its archetype, the play type and its place on the
 * field, and takes it from the pool of that sign's id. Init has to come first, since it fills the
 * pools. A changed play type makes all signs appear anew in a cascade, so deployments and ghost
 * updates ask FollowPlayType before they touch a single sign. The last play type, carrier
 * archetype and ghost id are remembered to tell when a sign must be exchanged.
 */
#include "client/match/underlays/team_underlays.h"

#include "client/devtools/debug_config.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/stage/conversions.h"
#include "client/match/underlays/underlay_controller.h"
#include "client/match/underlays/unit_ghost.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kTimeToCascade = 0.08f;

ArchetypeUnderlaysController& Underlays() { return *ArchetypeUnderlaysController::Instance(); }

// The controller creates the collections only when there is a configuration, so it is not tested
// for null here.
const ZarnDebugConfig& Switches() { return *ZarnConfig::Config(); }

// A dragged quarterback would take the ball, so the carrier shows that one's sign.
const UnitAttributes& ShownAttributes(Frame& f, const ZarnUnit& unit) {
  const UnitGhost* ghost = Underlays().CurrentGhost();
  const bool replaced =
      ghost && ghost->Attributes().Role() == ZarnPosition::OQuarterback && f.GetGameData().IsBallCarrier(unit.Ref());
  return replaced ? ghost->Attributes() : *unit.GetAttributes();
}

}  // namespace

void TeamUnderlayColection::Init(EntityRefOf<Team> team, const AFUCollection& collection, Colour tint) {
  m_team = team;
  m_tint = tint;
  for (const AFUCollection::Entry& entry : collection.afus) m_afuPools.try_emplace(entry.id, entry.prefab);
}

bool TeamUnderlayColection::IsShown() const {
  return MatchHelpers::IsLocalTeam(m_team.index) || Underlays().ShowEnemyTeamUnderlays();
}

// ---- Which sign

PlayType TeamUnderlayColection::GetPlayType(Frame& f) const {
  if (Underlays().TempPlayType() != PlayType::None && Switches().updateAFUWithGhostPlayType) {
    return Underlays().TempPlayType();
  }
  const Coach& coach = *f.GetGameData().GetCoach(f, m_team);
  // Whatever is not a run by the offence counts as a pass, so the defence gets its pass signs even
  // against a called run.
  return coach.isPlayingOffense && coach.playType == PlayType::Run ? PlayType::Run : PlayType::Pass;
}

std::string TeamUnderlayColection::GetAFUPrefabId(Frame& f, const UnitAttributes& attributes,
                                                  FPVector2 position) const {
  const AFUData* data = Underlays().GetAFUData(attributes.Archetype());
  if (!data) return {};
  const bool back =
      Switches().allowBackfieldUnderlays && f.GetGameData().IsInBackfield(f, attributes.Role(), position, m_team);
  // With run signs switched off, a run falls through to the pass signs: a unit in the backfield
  // then gets backPassPrefabId.
  if (GetPlayType(f) == PlayType::Run && Switches().showRunUnderlays) {
    return back ? data->backRunPrefabId : data->frontRunPrefabId;
  }
  return back ? data->backPassPrefabId : data->frontPassPrefabId;
}

UnderlayBase* TeamUnderlayColection::GetAFUInstance(const std::string& id) {
  const auto pool = m_afuPools.find(id);
  return pool == m_afuPools.end() ? nullptr : &pool->second.GetElement(GetObject(), m_tint);
}

// It takes the place of the sign that he has.
UnderlayBase* TeamUnderlayColection::GetAFU(Frame& f, const ZarnUnit& unit) {
  // Done before the new sign is fetched, so that the old one is free again and the same object can
  // be handed out if the id has not changed.
  for (UnderlayBase* earlier : GetObject().GetAllBelow<UnderlayBase>(true)) {
    if (earlier->UnitRef() == unit.Ref()) earlier->TurnOff();
  }
  const UnitAttributes& attributes = ShownAttributes(f, unit);
  UnderlayBase* underlay = GetAFUInstance(GetAFUPrefabId(f, attributes, unit.GetXZPosition()));
  if (f.GetGameData().IsBallCarrier(unit.Ref())) m_currentQBArchetype = attributes.Archetype();
  if (underlay) underlay->Init(unit.Ref(), m_team);
  return underlay;
}

// ---- The units on the field

void TeamUnderlayColection::HideAllAFUs() {
  // Ends a cascade that is still running. Otherwise it could switch on signs that have meanwhile
  // been handed out again for something else.
  StopAll();
  for (auto& [id, pool] : m_afuPools) pool.ResetPool();
  m_ghostUnderlay = nullptr;
}

void TeamUnderlayColection::OnPlayTypeChanged(Frame& f) {
  HideAllAFUs();
  if (!IsShown()) return;
  m_currentPlayType = GetPlayType(f);
  // Equal display orders keep the order in which the units were found: 2, 1, 1 shows both ones
  // first, then the two.
  std::multimap<int, Ref<UnderlayBase>> ordered;
  for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
    const UnitAttributes& attributes = *unit.GetAttributes();
    const bool benched = attributes.Role() == ZarnPosition::OQuarterback && !f.GetGameData().IsBallCarrier(unit.Ref());
    const AFUData* data = Underlays().GetAFUData(attributes.Archetype());
    if (unit.team != m_team || benched || !data) continue;
    if (UnderlayBase* underlay = GetAFU(f, unit)) ordered.emplace(data->displayOrder, underlay);
  }
  Run(ShowOrdered(std::move(ordered)));
}

// Takes the map by value because the routine outlives its caller. The first sign shows at once and
// the fourth after three waits, about 0.24 seconds. A sign may have been given back during a wait,
// hence the test of On.
Routine TeamUnderlayColection::ShowOrdered(std::multimap<int, Ref<UnderlayBase>> underlays) {
  for (const auto& entry : underlays) {
    if (entry.second->On()) entry.second->SetState(true);
    co_await engine::Seconds{kTimeToCascade};
  }
}

bool TeamUnderlayColection::FollowPlayType(Frame& f) {
  if (GetPlayType(f) == m_currentPlayType || !Switches().updateAFUOnPlayTypeChange) return false;
  OnPlayTypeChanged(f);
  return true;
}

void TeamUnderlayColection::ShowUnderlay(Frame& f, EntityRefOf<ZarnUnit> deployed) {
  const ZarnUnit* unit = f.Get(deployed);
  // FollowPlayType stands before the test of the team because a unit of either team may come with
  // a new play type. If it rebuilt the signs, the deployed unit has been dealt with already.
  if (!unit || FollowPlayType(f) || unit->team != m_team || unit->IsFreeUnit() || !IsShown()) return;
  if (UnderlayBase* underlay = GetAFU(f, *unit)) underlay->SetState(true);
}

// ---- The dragged card

void TeamUnderlayColection::ShowGhost(Frame& f, const UnitGhost& ghost) {
  const UnitAttributes& attributes = ghost.Attributes();
  const bool isQuarterback = attributes.Role() == ZarnPosition::OQuarterback;
  if (!FollowPlayType(f) && isQuarterback) UpdateQBAFU(f, true);

  const Vec3 position = ghost.GetObject().Position();
  const bool hidden = isQuarterback && !Switches().showQBGhostUnderlay;
  const std::string id = hidden ? "" : GetAFUPrefabId(f, attributes, ToField(position));
  // The id alone is not enough: HideAllAFUs and ResetGhost take the sign away but leave the id,
  // and then the same id must fetch a sign again.
  if (std::exchange(m_currentGhostPrefabId, id) != id || !m_ghostUnderlay) {
    if (m_ghostUnderlay) m_ghostUnderlay->TurnOff();
    m_ghostUnderlay = GetAFUInstance(id);
    if (!m_ghostUnderlay) return;
    m_ghostUnderlay->InitGhost(attributes, m_team);
  }
  m_ghostUnderlay->SetGhostPosition(position);
  m_ghostUnderlay->SetState(true);
}

void TeamUnderlayColection::ResetGhost(Frame& f, bool updateAfus) {
  if (m_ghostUnderlay) m_ghostUnderlay->TurnOff();
  m_ghostUnderlay = nullptr;
  // A rebuild already covers the ball carrier, so he is updated only without one. When updateAfus
  // is false, neither happens and just the ghost's sign goes.
  if (!updateAfus || !FollowPlayType(f)) UpdateQBAFU(f, updateAfus);
}

void TeamUnderlayColection::UpdateQBAFU(Frame& f, bool updateAfus) {
  const ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f);
  if (!updateAfus || !carrier || carrier->team != m_team || !IsShown()) return;
  // Compares with the archetype last shown: dragging quarterback B over carrier A changes the sign
  // once, later frames find B again and do nothing, and letting go brings A back.
  if (ShownAttributes(f, *carrier).Archetype() == m_currentQBArchetype) return;
  if (UnderlayBase* underlay = GetAFU(f, *carrier)) underlay->SetState(true);
}

DEFINE_FIELDS(AFUCollection, DataAsset, afus);

}  // namespace Kalvon::ZarnVorda
