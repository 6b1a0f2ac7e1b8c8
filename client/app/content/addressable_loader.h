#pragma once
// Where screens get the content of cards, chests, stadiums and teams. A callback ends with its owner; for an unknown id
// it is never called.

#include "client/app/content/asset_sets.h"
#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

std::string ChestModelName(std::string_view chestId);  // of the game data; "Free_lootbox" for an unknown chest

class ZarnAddressableLoader : public MonoSingleton<ZarnAddressableLoader> {
  DECLARE_FIELDS();

 public:
  void GetCardSprite(const base::Lifetime& owner, const std::string& cardId, OnAsset<Sprite> onComplete);
  void GetChestAssets(const base::Lifetime& owner, const std::string& assetsId, OnAsset<ChestAssetsSet> onComplete);
  void GetStadiumAssets(const base::Lifetime& owner, const std::string& assetsId, OnAsset<StadiumAssetsSet> onComplete);
  void GetFavoriteTeamAssets(const base::Lifetime& owner, const std::string& teamId,
                             OnAsset<FavoriteTeamAssetsSet> onComplete);
  std::string GetTeamAvatarID(const std::string& teamId) const;

 private:
  void OnSingletonDestroy() override;

  AddressableDictionary<Sprite> m_cards;
  AddressableDictionary<ChestAssetsSet> m_chestsAssets;
  AddressableDictionary<StadiumAssetsSet> m_stadiumsAssets;
  AddressableDictionary<FavoriteTeamAssetsSet> m_favoriteTeamAssets;
  engine::Asset<DictionaryAssetSet> m_dictionaryAssets;
  engine::Asset<AvatarAssetSet> m_teamAvatarAssets;
};

}  // namespace Kalvon::ZarnVorda
