/*
 * Turns the ids that screens know into the names under which asset dictionaries keep their
 * content, and passes the owner and the callback on. Cards get a prefix, chests go through an
 * alias table and the game data, and stadiums and teams are looked up by their id unchanged. The
 * dictionaries load at their first request and are emptied together when the singleton is
 * destroyed.
 */
#include "client/app/content/addressable_loader.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {

// Searches the chests in order and takes the first with this id. Before the core or its game data
// exist there is nothing to search, so the default is returned. A chest that is found but has no
// modelID gives an empty name, not the default.
std::string ChestModelName(std::string_view chestId) {
  const SDK::GameData* data = SDK::Core::Instance() ? SDK::Core::Instance()->GameData() : nullptr;
  const base::Value chests = data ? data->sourceData["chests"] : base::Value();
  for (const base::Value& chest : chests.Items()) {
    if (chest["id"].As<std::string_view>() == chestId) return chest["modelID"].As<std::string>().value_or("");
  }
  return "Free_lootbox";
}

DEFINE_FIELDS(ZarnAddressableLoader, MonoSingleton, m_cards, m_chestsAssets, m_stadiumsAssets, m_favoriteTeamAssets,
              m_dictionaryAssets, m_teamAvatarAssets);

void ZarnAddressableLoader::GetCardSprite(const base::Lifetime& owner, const std::string& cardId,
                                          OnAsset<Sprite> onComplete) {
  // Card "12" is looked up as "card_12", so the assets must carry the prefix in their names.
  m_cards.GetAsset(owner, "card_" + cardId, std::move(onComplete));
}

void ZarnAddressableLoader::GetChestAssets(const base::Lifetime& owner, const std::string& assetsId,
                                           OnAsset<ChestAssetsSet> onComplete) {
  // Two steps: the alias leads to a chest id, and the chest id to the model whose name the asset
  // set bears.
  const std::string chestId = m_dictionaryAssets ? m_dictionaryAssets->FindAssetByAlias(assetsId) : "";
  m_chestsAssets.GetAsset(owner, ChestModelName(chestId), std::move(onComplete));
}

void ZarnAddressableLoader::GetStadiumAssets(const base::Lifetime& owner, const std::string& assetsId,
                                             OnAsset<StadiumAssetsSet> onComplete) {
  m_stadiumsAssets.GetAsset(owner, assetsId, std::move(onComplete));
}

void ZarnAddressableLoader::GetFavoriteTeamAssets(const base::Lifetime& owner, const std::string& teamId,
                                                  OnAsset<FavoriteTeamAssetsSet> onComplete) {
  m_favoriteTeamAssets.GetAsset(owner, teamId, std::move(onComplete));
}

std::string ZarnAddressableLoader::GetTeamAvatarID(const std::string& teamId) const {
  // Without the table the team id itself serves as the avatar id.
  return m_teamAvatarAssets ? m_teamAvatarAssets->FindAvatarIdByTeam(teamId) : teamId;
}

// Releasing also renews each dictionary's lifetime, so a load that finishes later adds nothing to
// it.
void ZarnAddressableLoader::OnSingletonDestroy() {
  m_cards.ReleaseAssets();
  m_chestsAssets.ReleaseAssets();
  m_stadiumsAssets.ReleaseAssets();
  m_favoriteTeamAssets.ReleaseAssets();
}

}  // namespace Kalvon::ZarnVorda
