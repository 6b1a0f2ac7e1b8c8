#pragma once
// Decides when the teams' underlays show, which is before the snap of an ordinary play,
// and marks the place of a turnover.

#include "client/app/core/singleton.h"
#include "client/match/underlays/team_underlays.h"

namespace Kalvon::ZarnVorda {

class ArchetypeUnderlaysController : public MonoSingleton<ArchetypeUnderlaysController> {
  DECLARE_FIELDS();

 public:
  const AFUData* GetAFUData(const std::string& archetype) const;  // null for an unknown one
  bool ShowEnemyTeamUnderlays() const { return m_showEnemyTeamUnderlays; }
  static bool CanShowUnderlay();

  // The play that the dragged card would bring about, and whether it would be meant for that card.
  void SetTempPlayType(PlayType playType, bool isGhostPlayTarget);
  PlayType TempPlayType() const { return m_tempPlayType; }
  bool IsGhostPlayTarget() const { return m_isGhostPlayTarget; }

  const UnitGhost* CurrentGhost() const;
  void UpdateGhostUnderlay(UnitGhost& ghost);
  void ResetGhost();

 private:
  void OnStart() override { Run(Init()); }
  Routine Init();
  void InitializeArchetypesAFUData();
  void OnPhaseChanged(GamePhase phase);
  void SetInterceptionUnderlay(EntityRefOf<ZarnUnit> unitRef);
  Colour TintOf(EntityRefOf<Team> team) const;

  engine::Asset<AFUCollection> m_afuCollection;
  engine::Asset<engine::Template> m_turnoverMarker;
  Colour m_localTint, m_enemyTint;

  std::map<int /*team*/, Ref<TeamUnderlayColection>> m_underlaysCollection;
  std::map<std::string, AFUData> m_archetypesAFUData;
  bool m_showEnemyTeamUnderlays = false;
  PlayType m_tempPlayType = PlayType::None;
  bool m_isGhostPlayTarget = false;
  Ref<UnitGhost> m_currentGhost;
};

}  // namespace Kalvon::ZarnVorda
