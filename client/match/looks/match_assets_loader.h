#pragma once
// Has the uniforms made for every card that can come onto the field, while the match scene loads, and keeps them.

#include "client/app/scenes/scene_loader.h"
#include "client/match/looks/textures_factory.h"

namespace Kalvon::ZarnVorda {

class ZarnMatchAssetsLoader : public SceneAssetsLoader {
  DECLARE_FIELDS();

 public:
  static const ZarnMatchAssetsLoader* Current();  // the app core's; may be null

  static bool PlayersDecksInSync();
  static std::vector<std::string> GetFreeUnitCards();  // those that this match brings
  static std::vector<TeamCardsSet> GetCardsSet(const std::vector<std::string>& freeUnits);  // one for each member

  const UniformTexturesSet* GetUnitTextures(std::string_view id, int teamIdx) const;  // null is an error in the log
  Task<> OnSceneLoaded() override;

 private:
  Task<> InternalLoad() override;
  Task<> InternalUnload() override;

  TeamTexturesList m_teamTexturesList;
  int m_loadsBegun = 0, m_lastLoadEnded = 0;  // the load of a match that was given up may still be running
};

}  // namespace Kalvon::ZarnVorda
