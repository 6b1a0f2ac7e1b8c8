#include "client/app/content/asset_sets.h"

namespace Kalvon::ZarnVorda {

auto ChestAssetsSet::LoadModel(const base::Lifetime& holder, OnAsset<engine::Template> onComplete)
    -> Loader<engine::Template> {
  return LoadAsset(holder, m_model, std::move(onComplete));
}

auto ChestAssetsSet::LoadSprite(const base::Lifetime& holder, OnAsset<engine::Template> onComplete)
    -> Loader<engine::Template> {
  return LoadAsset(holder, m_sprite, std::move(onComplete));
}

auto ChestAssetsSet::LoadDisabledSprite(const base::Lifetime& holder, OnAsset<engine::Template> onComplete)
    -> Loader<engine::Template> {
  return LoadAsset(holder, m_disabledSprite, std::move(onComplete));
}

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

static std::string MappedOrSame(const std::map<std::string, std::string>& table, const std::string& key) {
  auto found = table.find(key);
  return found == table.end() ? key : found->second;
}

std::string DictionaryAssetSet::FindAssetByAlias(const std::string& alias) const {
  return MappedOrSame(m_aliases, alias);
}
std::string AvatarAssetSet::FindAvatarIdByTeam(const std::string& teamId) const {
  return MappedOrSame(m_teams, teamId);
}

}  // namespace Kalvon::ZarnVorda
