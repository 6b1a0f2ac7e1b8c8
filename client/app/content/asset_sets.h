#pragma once
// Records that name the content of one chest, stadium or team. ZarnAddressableLoader hands them out.

#include "client/app/content/addressable_asset.h"

namespace Kalvon::ZarnVorda {

class AssetsSet : public engine::DataAsset {
 public:
  template <class T>
  using Loader = std::shared_ptr<RefAddressableAsset<T>>;

  // All who ask for one address share its loader. The callback ends with the holder, who unloads when he is done.
  template <class T>
  Loader<T> LoadAsset(const base::Lifetime& holder, const engine::ContentRef<T>& address, OnAsset<T> onComplete) {
    std::shared_ptr<BaseAddressableAsset>& known = m_dictionary[address.address];
    Loader<T> loader = std::dynamic_pointer_cast<RefAddressableAsset<T>>(known);
    if (!loader) known = loader = std::make_shared<RefAddressableAsset<T>>(address);
    loader->Load(holder, std::move(onComplete));
    return loader;
  }

 private:
  std::map<std::string, std::shared_ptr<BaseAddressableAsset>> m_dictionary;
};

class ChestAssetsSet : public AssetsSet {
  DECLARE_FIELDS();

 public:
  Loader<engine::Template> LoadModel(const base::Lifetime& holder, OnAsset<engine::Template> onComplete);
  Loader<engine::Template> LoadSprite(const base::Lifetime& holder, OnAsset<engine::Template> onComplete);
  Loader<engine::Template> LoadDisabledSprite(const base::Lifetime& holder, OnAsset<engine::Template> onComplete);

 private:
  engine::ContentRef<engine::Template> m_model, m_sprite, m_disabledSprite;  // the two pictures fill their parent
};

class StadiumAssetsSet : public AssetsSet {
  DECLARE_FIELDS();

 public:
  const std::string& LocKey() const { return m_locKey; }
  const std::string& SceneAddress() const { return m_sceneAddress; }

 private:
  std::string m_locKey, m_sceneAddress;
};

class FavoriteTeamAssetsSet : public AssetsSet {
  DECLARE_FIELDS();

 public:
  Loader<engine::Texture> LoadTextureFlag(const base::Lifetime& holder, OnAsset<engine::Texture> onComplete);
  Loader<engine::Texture> LoadTextureBannerShort(const base::Lifetime& holder, OnAsset<engine::Texture> onComplete);
  Loader<engine::Texture> LoadTextureBannerLong(const base::Lifetime& holder, OnAsset<engine::Texture> onComplete);
  Loader<engine::Texture> LoadTextureEndZone(const base::Lifetime& holder, OnAsset<engine::Texture> onComplete);

  Colour GetPrimaryColor() const { return m_primaryColor; }
  Colour GetSecondaryColor() const { return m_secondaryColor; }
  Colour GetVfxColor() const { return m_vfxColor; }

 private:
  engine::ContentRef<engine::Texture> m_textureFlag, m_textureBannerShort, m_textureBannerLong, m_textureEndZone;
  Colour m_primaryColor{}, m_secondaryColor{}, m_vfxColor{};
};

// These two answer with the key itself when they do not know it.
class DictionaryAssetSet : public AssetsSet {
  DECLARE_FIELDS();

 public:
  std::string FindAssetByAlias(const std::string& alias) const;

 private:
  std::map<std::string, std::string> m_aliases;
};

class AvatarAssetSet : public AssetsSet {
  DECLARE_FIELDS();

 public:
  std::string FindAvatarIdByTeam(const std::string& teamId) const;

 private:
  std::map<std::string, std::string> m_teams;
};

}  // namespace Kalvon::ZarnVorda
