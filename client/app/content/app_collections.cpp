// The collections that the app core keeps for everybody.

#include "client/app/core/app_core.h"
#include "client/app/scenes/scene_loader.h"

namespace Kalvon::ZarnVorda {

// Loads the collection first and then its entries. A missing address or a failed load is logged
// and ends the task normally, so the caller goes on to the next collection. The strings are taken
// by value because the coroutine may outlive the caller's temporaries; the collection is a
// reference and has to stay alive until the task is done.
template <class T>
static Task<> LoadAddressableCollection(UnityCore&, std::string logName, std::string address,
                                        engine::Asset<T>& collection) {
  if (address.empty()) co_return Logger::Log("Skipping load for {} collection. null or invalid runtime key", logName);
  const double start = engine::Time().realTime;
  Logger::Log("Loading collection with id {}.", address);
  engine::Load<T> load = engine::Content::Get<T>(address);
  co_await load.Wait();
  Logger::Log("Loading operation completed in {:.3f}s", engine::Time().realTime - start);
  // Stored before its entries are read, so a non-null collection may still be loading them.
  collection = load.Result();
  if (!collection) co_return Logger::Log("Failed to load collection");
  co_await collection->LoadAllEntries();
}

Task<> UnityCore::LoadAssets() {
  Logger::Log("[UnityCore] Start loading Addressable Collections");
  // The generic parameter lets one helper serve members of different collection types. It is no
  // coroutine itself and only hands back the task.
  auto load = [this](const char* logName, const Collection& reference, auto& collection) {
    return LoadAddressableCollection(*this, logName, reference.address, collection);
  };
  // Each load begins when the one before has ended, so the times add up.
  co_await load("cardAssets", m_cardAssetsCollectionRef, m_cardAssets);
  co_await load("sprites", m_spritesCollectionRef, m_sprites);
  co_await load("profileAvatar", m_profileAvatarCollectionRef, m_profileAvatars);
  co_await load("clanAvatar", m_clanAvatarCollectionRef, m_clanAvatars);
  co_await load("unitAssets", m_unitAssetsCollectionRef, m_unitAssets);
  co_await load("emotes", m_emotesCollectionRef, m_emotes);
  co_await load("quantumAssets", m_quantumAssetsCollectionRef, m_quantumAssets);
  co_await load("quantumNonCard", m_quantumNonCardPrefabsRef, m_quantumNonCardsPrefabs);
  co_await load("uiAssets", m_uiAssetsCollectionRef, m_uiAssets);
  co_await load("tag", m_tagCollectionRef, m_tags);
  co_await load("favoriteTeamAvatar", m_favoriteTeamAvatarCollectionRef, m_favoriteTeams);
  // Says that all loads have been tried, not that they succeeded: a collection can still be null
  // here, and its users must check.
  m_assetsLoaded = true;
  Logger::Log("[UnityCore] Finish loading Addressable Collections");
}

void UnityCore::ReleaseAssets() {
  // The fold goes through the collections from left to right and skips those that are null; the 0
  // merely gives the conditional a second value.
  auto release = [](auto&... collections) { ((collections ? collections->ReleaseAllLoadedEntries() : 0), ...); };
  release(m_cardAssets, m_sprites, m_unitAssets, m_emotes, m_quantumAssets, m_quantumNonCardsPrefabs, m_profileAvatars,
          m_clanAvatars, m_uiAssets, m_tags, m_favoriteTeams);
  // This function can't wait for a task, so the scene loaders may still be unloading when it
  // returns.
  if (m_mainMenuSceneAssetsLoader) base::Detach(m_mainMenuSceneAssetsLoader->Unload());
  if (m_matchSceneAssetsLoader) base::Detach(m_matchSceneAssetsLoader->Unload());
}

}  // namespace Kalvon::ZarnVorda
