// The collections that the app core keeps for everybody.

#include "client/app/core/app_core.h"
#include "client/app/scenes/scene_loader.h"

namespace Kalvon::ZarnVorda {

template <class T>
static Task<> LoadAddressableCollection(UnityCore&, const char* logName, std::string address,
                                        engine::Asset<T>& collection) {
  if (address.empty()) co_return Logger::Log("Skipping load for {} collection. null or invalid runtime key", logName);
  const double start = engine::Time().realTime;
  Logger::Log("Loading collection with id {}.", address);
  engine::Load<T> load = engine::Content::Get<T>(address);
  co_await load.Wait();
  Logger::Log("Loading operation completed in {:.3f}s", engine::Time().realTime - start);
  collection = load.Result();
  if (!collection) co_return Logger::Log("Failed to load collection");
  co_await collection->LoadAllEntries();
}

// Side by side: one after the other, each would cost the start several frames.
Task<> UnityCore::LoadAssets() {
  Logger::Log("[UnityCore] Start loading Addressable Collections");
  std::vector<Task<>> loads;
  auto load = [&](const char* logName, const Collection& reference, auto& collection) {
    loads.push_back(LoadAddressableCollection(*this, logName, reference.address, collection));
  };
  load("cardAssets", m_cardAssetsCollectionRef, m_cardAssets);
  load("sprites", m_spritesCollectionRef, m_sprites);
  load("profileAvatar", m_profileAvatarCollectionRef, m_profileAvatars);
  load("clanAvatar", m_clanAvatarCollectionRef, m_clanAvatars);
  load("unitAssets", m_unitAssetsCollectionRef, m_unitAssets);
  load("emotes", m_emotesCollectionRef, m_emotes);
  load("quantumAssets", m_quantumAssetsCollectionRef, m_quantumAssets);
  load("quantumNonCard", m_quantumNonCardPrefabsRef, m_quantumNonCardsPrefabs);
  load("uiAssets", m_uiAssetsCollectionRef, m_uiAssets);
  load("tag", m_tagCollectionRef, m_tags);
  load("favoriteTeamAvatar", m_favoriteTeamAvatarCollectionRef, m_favoriteTeams);
  for (const Task<>& running : loads) co_await running;
  m_assetsLoaded = true;
  Logger::Log("[UnityCore] Finish loading Addressable Collections");
}

void UnityCore::ReleaseAssets() {
  auto release = [](auto&... collections) { ((collections ? collections->ReleaseAllLoadedEntries() : 0), ...); };
  release(m_cardAssets, m_sprites, m_unitAssets, m_emotes, m_quantumAssets, m_quantumNonCardsPrefabs, m_profileAvatars,
          m_clanAvatars, m_uiAssets, m_tags, m_favoriteTeams);
  if (m_mainMenuSceneAssetsLoader) base::Detach(m_mainMenuSceneAssetsLoader->Unload());
  if (m_matchSceneAssetsLoader) base::Detach(m_matchSceneAssetsLoader->Unload());
}

}  // namespace Kalvon::ZarnVorda
