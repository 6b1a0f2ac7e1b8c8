/*
 * Looks up scene addresses by match type and stadium, falling back step by step.
 */
#include "client/app/scenes/match_scenes.h"

namespace Kalvon::ZarnVorda {

std::string MatchScenesCollection::GetScene(const std::string& matchTypeId, const std::string& stadiumId) const {
  for (const MatchSceneCollection& scenes : scenesByMatchType) {
    // The first collection that lists the type decides, and later ones are not consulted. An
    // unknown stadium gets that collection's own default scene, not the general one.
    if (std::ranges::find(scenes.matchTypeIds, matchTypeId) == scenes.matchTypeIds.end()) continue;
    auto ofStadium = scenes.scenesByStadium.find(stadiumId);
    return (ofStadium == scenes.scenesByStadium.end() ? scenes.defaultScene : ofStadium->second).address;
  }
  Logger::LogWarning("Match Scene for matchType {} and stadium {} not found, loading default Scene", matchTypeId,
                     stadiumId);
  return defaultScene.address;
}

std::vector<std::pair<std::string, SceneAddress>> MatchScenesCollection::GetStadiums() const {
  std::vector<std::pair<std::string, SceneAddress>> stadiums{{"FTUE", defaultScene}};
  for (const MatchSceneCollection& ofType : scenesByMatchType) {
    // Other match types add nothing. If several collections list this one, their stadiums are
    // joined without removing repeats.
    if (!std::ranges::count(ofType.matchTypeIds, "ladderOnline")) continue;
    stadiums.insert(stadiums.end(), ofType.scenesByStadium.begin(), ofType.scenesByStadium.end());
  }
  return stadiums;
}

}  // namespace Kalvon::ZarnVorda
