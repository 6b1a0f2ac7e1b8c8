#pragma once
// Which scene a match is played in: that of its type and stadium, else that of its type, else the default one.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

using SceneAddress = engine::ContentRef<void>;

struct MatchScenesCollection {
  struct MatchSceneCollection {
    RECORD(matchTypeIds, defaultScene, scenesByStadium);
    std::vector<std::string> matchTypeIds;
    SceneAddress defaultScene;
    std::map<std::string, SceneAddress> scenesByStadium;
  };

  RECORD(defaultScene, scenesByMatchType);
  SceneAddress defaultScene;
  std::vector<MatchSceneCollection> scenesByMatchType;

  std::string GetScene(const std::string& matchTypeId, const std::string& stadiumId) const;

  // What a developer may train in, with ids: the default scene, and then the ladder's stadiums.
  std::vector<std::pair<std::string, SceneAddress>> GetStadiums() const;
};

}  // namespace Kalvon::ZarnVorda
