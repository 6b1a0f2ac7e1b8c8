/*
 * Puts the images of the favourite team on two parts of the menu. Both components read the stored
 * choice at start and then follow the profile screen's event, provided that screen exists by then.
 * The team id is first turned into an asset id, which names the image to load; the images are set
 * when the load calls back. Without a user both leave the layout as it is.
 */
#include "client/app/menu/team_icons.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/zarn_utils.h"
#include "client/screens/account/favorite_team_picker.h"
#include "client/screens/social/profile_screen.h"
#include "game/match/kalvon_game_builders.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/custom_game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnMenuStadiumTag, Component, m_tagItem, m_tagTriangleItem, m_tagMaskImage);

void ZarnMenuStadiumTag::OnStart() {
  const SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  if (auto* profile = ZarnProfileInspectUI::Instance()) {
    profile->OnSetFavoriteTeam.Add(*this, [this](const std::string& teamId) { SetTeam(teamId); });
  }
  FavoriteTeamData& teams = KalvonGameBuilders::Of(*SDK::Core::Instance()).CustomGameData().favoriteTeam;
  SetTeam(teams.GetFavoriteTeamId(user->CustomData()));
}

void ZarnMenuStadiumTag::SetTeam(std::string_view id) {
  std::string assetId = ZarnFavoriteTeamUtils::GetAssetId(id).value_or("");
  if (assetId.empty()) assetId = ZarnUtils::GetDefaultFavoriteTeamAssetID();
  // The triangle has its own image, loaded by address, while the two images below share one sprite
  // from the team collection.
  m_tagLoader.Load("ZarnStadiumTags/" + assetId + ".png", [this](auto sprite) { m_tagTriangleItem->sprite = sprite; });
  for (const Ref<Image>& image : {m_tagItem, m_tagMaskImage}) {
    if (image) image->sprite = UnityCore::Instance()->FavoriteTeamCollection()->GetAsset(assetId);
  }
}

DEFINE_FIELDS(ZarnFavTeamMainMenuTab, Component, m_selectedIcon, m_deselectedIcon, m_fadeDuration, m_addressablePrefix,
              m_addressableSuffix, m_addressableImageExtension);

void ZarnFavTeamMainMenuTab::OnStart() {
  const SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  if (auto* profile = ZarnProfileInspectUI::Instance()) {
    profile->OnSetFavoriteTeam.Add(*this, [this](const std::string& teamId) { NewFavTeamSelected(teamId); });
  }
  const base::Value* chosen = user->CustomData().Find("favTeam");
  // With no stored choice the default helmet is loaded directly, without the dimming that a change
  // of team brings.
  if (!chosen) return ShowIcons(ZarnUtils::GetDefaultFavoriteTeamAssetID());
  NewFavTeamSelected(chosen->As<std::string>().value_or(""));
}

void ZarnFavTeamMainMenuTab::NewFavTeamSelected(std::string_view newFavTeamId) {
  // Only the selected icon is dimmed while the new helmet loads. ShowIcons brings it back to full
  // once the image is there.
  FadeTo(*m_selectedIcon, 0.5f, m_fadeDuration);
  m_favTeamSprite.Unload();
  ShowIcons(ZarnFavoriteTeamUtils::GetAssetId(newFavTeamId).value_or(""));
}

void ZarnFavTeamMainMenuTab::ShowIcons(const std::string& assetId) {
  if (assetId.empty()) return;
  // With the default parts, an asset id "abc" gives "TeamHelmets/abc_fav_game_icon.png".
  const std::string address = m_addressablePrefix + assetId + m_addressableSuffix + m_addressableImageExtension;
  m_favTeamSprite.Load(address, [this](engine::Asset<Sprite> helmet) {
    // A failed load changes neither icon.
    if (!helmet) return;
    for (const Ref<Image>& icon : {m_selectedIcon, m_deselectedIcon}) {
      // The fade to half may still be running if the image comes quickly, and two fades would pull
      // the same icon in different directions.
      KillTweens(*icon);
      FadeTo(*icon, 1, m_fadeDuration);
      icon->sprite = helmet;
    }
  });
}

}  // namespace Kalvon::ZarnVorda
