#pragma once
// The underlays of one team: which sign each unit gets for the play that is called, and in what order they appear.

#include <map>

#include "client/match/underlays/underlay.h"

namespace Kalvon::ZarnVorda {

class UnitGhost;

// An archetype's signs, as ids of the collection.
struct AFUData {
  std::string frontRunPrefabId, backRunPrefabId, frontPassPrefabId, backPassPrefabId;
  int displayOrder = 0;
};

class AFUCollection : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  struct Entry {
    RECORD(id, prefab);
    std::string id;
    engine::Asset<engine::Template> prefab;
  };
  std::vector<Entry> afus;
};

class TeamUnderlayColection : public Component {
 public:
  void Init(EntityRefOf<Team> team, const AFUCollection& collection, Colour tint);

  void ShowUnderlay(Frame& f, EntityRefOf<ZarnUnit> deployed);
  void OnPlayTypeChanged(Frame& f);  // all appear anew
  void HideAllAFUs();
  void ShowGhost(Frame& f, const UnitGhost& ghost);
  void ResetGhost(Frame& f, bool updateAfus);

 private:
  bool IsShown() const;
  PlayType GetPlayType(Frame& f) const;
  bool FollowPlayType(Frame& f);  // true when that made all appear anew
  std::string GetAFUPrefabId(Frame& f, const UnitAttributes& attributes, FPVector2 position) const;
  UnderlayBase* GetAFUInstance(const std::string& id);  // null for "None", like every id without a template
  UnderlayBase* GetAFU(Frame& f, const ZarnUnit& unit);
  void UpdateQBAFU(Frame& f, bool updateAfus);
  Routine ShowOrdered(std::multimap<int, Ref<UnderlayBase>> underlays);

  EntityRefOf<Team> m_team{};
  Colour m_tint;
  PlayType m_currentPlayType = PlayType::Pass;
  std::map<std::string, UnderlayBasePool> m_afuPools;
  std::string m_currentGhostPrefabId, m_currentQBArchetype;
  Ref<UnderlayBase> m_ghostUnderlay;
};

}  // namespace Kalvon::ZarnVorda
