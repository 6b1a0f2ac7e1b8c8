/*
 * Connects the events of the match with the underlays of both teams and with the marker for
 * turnovers. Init waits for the simulation, loads the table of signs for each archetype, creates
 * one collection for each team and only then listens for phases and deployments. A dragged card
 * comes in through UpdateGhostUnderlay and leaves through ResetGhost. The collections and signs
 * read the current ghost and the temporary play back from here, so these must be set before the
 * collections are called.
 */
#include "client/match/underlays/underlay_controller.h"

#include "client/devtools/debug_config.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/underlays/unit_ghost.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

// An arrow where the ball changed sides, which goes after two seconds.
class UnderlayFumble : public Component {
  FIELDS(UnderlayFumble, Component, arrow);

 public:
  void SetArrowTurn(float degrees) { arrow->GetObject().SetLocalEuler({0, 0, degrees}); }
  void SetArrowColor(Colour colour) { arrow->colour = colour; }

 private:
  void OnStart() override { Destroy(GetObject(), 2); }

  Ref<engine::SpriteRenderer> arrow;
};

DEFINE_FIELDS(ArchetypeUnderlaysController, MonoSingleton, m_afuCollection, m_turnoverMarker, m_localTint, m_enemyTint);

Routine ArchetypeUnderlaysController::Init() {
  co_await engine::Until{[] { return QuantumHelper::Config() && MatchHelpers::GetLocalTeam(); }};
  // Turnovers are subscribed to before the early return below, so their marker also appears when
  // the signs are switched off.
  EventOnInterception::OnRaised.Add(*this,
                                    [this](const auto& event) { SetInterceptionUnderlay(event.interceptorUnit); });
  EventOnFumbleRecovered::OnRaised.Add(*this, [this](const auto& event) { SetInterceptionUnderlay(event.unit); });
  // Leaves m_underlaysCollection empty, which UpdateGhostUnderlay takes as a sign to do nothing.
  if (!QuantumHelper::Config()->showAfus || !ZarnConfig::Config()) co_return;

  InitializeArchetypesAFUData();
  m_showEnemyTeamUnderlays = QuantumHelper::Config()->showEnemyTeamUnderlays;
  for (const Team& team : QuantumHelper::CurrentFrame()->All<Team>()) {
    auto& collection = engine::CreateObject("TeamUnderlays", GetObject()).Add<TeamUnderlayColection>();
    collection.Init(team.Ref(), *m_afuCollection, TintOf(team.Ref()));
    m_underlaysCollection[team.Ref().index] = collection;
  }
  EventChangeGamePhase::OnRaised.Add(*this, [this](const auto& event) { OnPhaseChanged(event.gamePhase); });
  EventUnitDeployed::OnRaised.Add(*this, [this](const EventUnitDeployed& event) {
    if (!CanShowUnderlay()) return;
    // Both collections are told, since each sorts out foreign units itself and may have to follow
    // a new play type.
    for (auto& [team, underlays] : m_underlaysCollection) {
      underlays->ShowUnderlay(*QuantumHelper::CurrentFrame(), event.unit);
    }
  });
}

void ArchetypeUnderlaysController::InitializeArchetypesAFUData() {
  constexpr auto kLog = base::EOnNotFound::LogError;
  const std::string& chosen = ZarnConfig::Config()->afuDataSheet;  // empty without debug options
  const std::string sheet = chosen.empty() ? "archetypesCAFUData" : chosen;
  const base::Value rows = SDK::ReadList(SDK::LoadedGameData().sourceData, sheet, kLog);
  for (const base::Value& row : rows.Items()) {
    std::string archetype;
    // A row without an archetype has no key and is passed over. Where one of the other columns is
    // missing, the row still counts.
    if (!base::TryGetString(row, "archetype", archetype, kLog) || archetype.empty()) continue;
    AFUData data;
    base::TryGetString(row, "afuFrontRun", data.frontRunPrefabId, kLog);
    base::TryGetString(row, "afuBackRun", data.backRunPrefabId, kLog);
    base::TryGetString(row, "afuFrontPass", data.frontPassPrefabId, kLog);
    base::TryGetString(row, "afuBackPass", data.backPassPrefabId, kLog);
    base::TryGetInt(row, "afuDisplayOrder", data.displayOrder, kLog);
    // The first row for an archetype wins and a later one is only reported.
    if (!m_archetypesAFUData.try_emplace(archetype, data).second) {
      Logger::LogError("There are two rows of underlays for {}", archetype);
    }
  }
}

const AFUData* ArchetypeUnderlaysController::GetAFUData(const std::string& archetype) const {
  const auto found = m_archetypesAFUData.find(archetype);
  // The pointer stays good while the table is unchanged, because a std::map does not move its
  // entries when others are added.
  return found == m_archetypesAFUData.end() ? nullptr : &found->second;
}

Colour ArchetypeUnderlaysController::TintOf(EntityRefOf<Team> team) const {
  return MatchHelpers::IsLocalTeam(team.index) ? m_localTint : m_enemyTint;
}

bool ArchetypeUnderlaysController::CanShowUnderlay() {
  const ZarnGameData* data = QuantumHelper::GameData();
  return data && data->OnSnap() && data->currentState.gamePhase == GamePhase::PreSnap;
}

void ArchetypeUnderlaysController::OnPhaseChanged(GamePhase phase) {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f) return;
  const bool isOver = phase == GamePhase::DeadBall;  // half time also comes between two downs
  for (auto& [team, underlays] : m_underlaysCollection) {
    // Signs are cleared at a dead ball or when no ordinary play is on, and built anew at PreSnap.
    // Other phases of an ordinary play do neither, so signs still showing at the snap run out by
    // their own timers.
    if (isOver || !f->GetGameData().OnSnap()) underlays->HideAllAFUs();
    if (phase == GamePhase::PreSnap && CanShowUnderlay()) underlays->OnPlayTypeChanged(*f);
  }
}

// ---- The dragged card

void ArchetypeUnderlaysController::SetTempPlayType(PlayType playType, bool isGhostPlayTarget) {
  m_tempPlayType = playType;
  m_isGhostPlayTarget = isGhostPlayTarget;
}

const UnitGhost* ArchetypeUnderlaysController::CurrentGhost() const { return m_currentGhost.Get(); }

void ArchetypeUnderlaysController::UpdateGhostUnderlay(UnitGhost& ghost) {
  if (m_underlaysCollection.empty() || !CanShowUnderlay()) {
    // Happens once for each drag, as ResetGhost clears m_currentGhost.
    if (m_currentGhost) ResetGhost();
    return;
  }
  // Must be set before ShowGhost, which looks here to see whether the ball carrier should show the
  // dragged quarterback's sign.
  m_currentGhost = ghost;
  for (auto& [team, underlays] : m_underlaysCollection) {
    if (MatchHelpers::IsLocalTeam(team)) underlays->ShowGhost(*QuantumHelper::CurrentFrame(), ghost);
  }
}

void ArchetypeUnderlaysController::ResetGhost() {
  // Cleared before the collections are called, so that the ball carrier gets his own sign back and
  // not the ghost's.
  m_currentGhost = nullptr;
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f) return;
  for (auto& [team, underlays] : m_underlaysCollection) {
    // Once signs may no longer show, the false passed here keeps the reset from bringing any of
    // them back.
    if (underlays && underlays->ActiveAndEnabled()) underlays->ResetGhost(*f, CanShowUnderlay());
  }
}

// ---- Turnovers

void ArchetypeUnderlaysController::SetInterceptionUnderlay(EntityRefOf<ZarnUnit> unitRef) {
  const ZarnUnit* unit = QuantumHelper::FindUnit(unitRef);
  if (!unit || !m_turnoverMarker) return;
  // Each turnover gets its own copy, which destroys itself. The template's root must carry an
  // UnderlayFumble.
  UnderlayFumble& marker = *engine::Copy(*m_turnoverMarker->root).Get<UnderlayFumble>();
  marker.SetArrowColor(TintOf(unit->team));
  marker.SetArrowTurn(unit->GetZDirectionToGoal(*QuantumHelper::CurrentFrame()) == 1 ? 0 : 180);
  // Lies at 0.2, above the signs of the units, which are put at 0.04.
  marker.GetObject().SetPosition(ToWorld(unit->GetXZPosition(), 0.2f));
}

}  // namespace Kalvon::ZarnVorda
