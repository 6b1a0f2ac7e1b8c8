/*
 * Connects the content references of each asset set to the shared loading in AssetsSet. A load
 * method picks one reference and passes it to LoadAsset with the caller's lifetime and callback,
 * and the base keeps one loader per address. The dictionary and avatar sets load nothing here:
 * they translate one key into another, which the caller then uses.
 */
#include "client/app/content/asset_sets.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ChestAssetsSet, AssetsSet, m_model, m_sprite, m_disabledSprite);

auto ChestAssetsSet::LoadModel(const base::Lifetime& holder, OnAsset<engine::Template> onComplete)
    -> Loader<engine::Template> {
  return LoadAsset(holder, m_model, std::move(onComplete));
}

// If this reference and m_model name the same address, both calls meet in one loader, because both
// ask for a Template.
auto ChestAssetsSet::LoadSprite(const base::Lifetime& holder, OnAsset<engine::Template> onComplete)
    -> Loader<engine::Template> {
  return LoadAsset(holder, m_sprite, std::move(onComplete));
}

auto ChestAssetsSet::LoadDisabledSprite(const base::Lifetime& holder, OnAsset<engine::Template> onComplete)
    -> Loader<engine::Template> {
  return LoadAsset(holder, m_disabledSprite, std::move(onComplete));
}

DEFINE_FIELDS(FavoriteTeamAssetsSet, AssetsSet, m_textureFlag, m_textureBannerShort, m_textureBannerLong,
              m_textureEndZone, m_primaryColor, m_secondaryColor, m_vfxColor);

auto FavoriteTeamAssetsSet::LoadTextureFlag(const base::Lifetime& holder, OnAsset<engine::Texture> onComplete)
    -> Loader<engine::Texture> {
  return LoadAsset(holder, m_textureFlag, std::move(onComplete));
}

auto FavoriteTeamAssetsSet::LoadTextureBannerShort(const base::Lifetime& holder, OnAsset<engine::Texture> onComplete)
    -> Loader<engine::Texture> {
  return LoadAsset(holder, m_textureBannerShort, std::move(onComplete));
}

auto FavoriteTeamAssetsSet::LoadTextureBannerLong(const base::Lifetime& holder, OnAsset<engine::Texture> onComplete)
    -> Loader<engine::Texture> {
  return LoadAsset(holder, m_textureBannerLong, std::move(onComplete));
}

auto FavoriteTeamAssetsSet::LoadTextureEndZone(const base::Lifetime& holder, OnAsset<engine::Texture> onComplete)
    -> Loader<engine::Texture> {
  return LoadAsset(holder, m_textureEndZone, std::move(onComplete));
}

// With a table that maps "a" to "b", "a" gives "b" and "c" gives "c". An entry mapped to an empty
// string gives that empty string, not the key.
static std::string MappedOrSame(const std::map<std::string, std::string>& table, const std::string& key) {
  auto found = table.find(key);
  return found == table.end() ? key : found->second;
}

DEFINE_FIELDS(DictionaryAssetSet, AssetsSet, m_aliases);

std::string DictionaryAssetSet::FindAssetByAlias(const std::string& alias) const {
  return MappedOrSame(m_aliases, alias);
}

DEFINE_FIELDS(AvatarAssetSet, AssetsSet, m_teams);

std::string AvatarAssetSet::FindAvatarIdByTeam(const std::string& teamId) const {
  return MappedOrSame(m_teams, teamId);
}

// The scene is given out as a plain address, so it has no loader in the base's dictionary.
DEFINE_FIELDS(StadiumAssetsSet, AssetsSet, m_locKey, m_sceneAddress);

}  // namespace Kalvon::ZarnVorda
