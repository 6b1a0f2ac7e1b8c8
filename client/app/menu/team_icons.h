#pragma once
// Where the menu wears the colours of the player's favourite team.

#include "client/app/content/addressable_asset.h"

namespace Kalvon::ZarnVorda {

class ZarnMenuStadiumTag : public Component {
  DECLARE_FIELDS();

 public:
  void SetTeam(std::string_view id);  // an unknown one: the default team

 private:
  void OnStart() override;

  Ref<Image> m_tagItem, m_tagTriangleItem, m_tagMaskImage;
  AddressableAsset<Sprite> m_tagLoader;
};

// The helmet on Home's tab.
class ZarnFavTeamMainMenuTab : public Component {
  DECLARE_FIELDS();

 public:
  void NewFavTeamSelected(std::string_view newFavTeamId);  // the icon is dim until that helmet has come

 private:
  void OnStart() override;
  void ShowIcons(const std::string& assetId);

  Ref<Image> m_selectedIcon, m_deselectedIcon;
  float m_fadeDuration = 0.55f;
  std::string m_addressablePrefix = "TeamHelmets/", m_addressableSuffix = "_fav_game_icon",
              m_addressableImageExtension = ".png";
  AddressableAsset<Sprite> m_favTeamSprite;
};

}  // namespace Kalvon::ZarnVorda
