#pragma once
// Paints the two teams into the end zones, and hangs up the player's own flags and banners.

#include "client/app/content/asset_sets.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

class ZarnTeamLogoOnField : public Component {
  DECLARE_FIELDS();

 private:
  using Zone = engine::MeshRenderer;
  using Picture = engine::Asset<engine::Texture>;

  void OnWake() override;
  void OnStart() override { Run(Decorate()); }
  void OnDestroy() override;
  Routine Decorate();
  void OnLocalFavoriteTeamLoaded(FavoriteTeamAssetsSet& team, bool bothTeamIsSame);
  void SetRendererWithTag(std::string_view tag, const Picture& texture);
  void SetEndZone(const Picture& texture, Zone& endZone, Zone& defaultEndZone);
  void FadeIn(Zone& zone, const Picture& texture);

  // Each team's art lies in the end zone that it attacks, over the default art that bears its own side's name.
  Ref<Zone> m_localEndZone, m_opponentEndZone, m_localDefaultEndZone, m_opponentDefaultEndZone;
  std::vector<AssetsSet::Loader<engine::Texture>> m_listTexture2D;
};

// Particles in the colour of a favourite team: the player's, until another one is named. Hidden while it has none.
class GameplayFavoriteTeamVfx : public Component {
  DECLARE_FIELDS();

 public:
  static void GetFavoriteTeamVfxColor(const base::Lifetime& owner, const std::string& favoriteTeamId,
                                      std::function<void(Colour)> onComplete);
  void SetFavoriteTeam(const std::string& teamId);
  void SetVfxColor(Colour favoriteColor);

 private:
  void OnStart() override;
  std::vector<Ref<engine::Particles>> m_particleSystemArray;
};

}  // namespace Kalvon::ZarnVorda
