/*
 * Fetches the stores and hands out those that may be shown now. OnFrame waits for the core and its
 * game data, then InitializeStores adds the handlers for later changes and starts the first fetch.
 * Fetches do not overlap: a call during another one returns at once, without raising
 * OnStoresFetched.
 */
#include "client/screens/store/store_updater.h"

#include "sdk/core/core.h"
#include "sdk/store/core_store.h"
#include "sdk/store/store.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(StoreUpdater, MonoSingleton);

// The core knows which stores are open only when it has both the game data and the player.
void StoreUpdater::OnFrame() {
  const SDK::Core* core = SDK::Core::Instance();
  if (m_initializing && core && core->StoreGameData()) InitializeStores();
}

void StoreUpdater::InitializeStores() {
  Logger::Log("InitializeStores called");
  SDK::RunningCore().StoreGameData()->UpdateAvailableShopsEvent.Add(*this, [this] {
    Logger::Log("----- >>>> StoreGameData_UpdateAvailableShopsEvent");
    base::Detach(GetStoresAsync(true));
  });
  SDK::RunningCore().OnNewDay.Add(*this, [this] { base::Detach(GetStoresAsync(true)); });  // before the next check
  m_initializing = false;
  base::Detach(GetStoresAsync(false));
}

Task<> StoreUpdater::GetStoresAsync(bool updateLatest) {
  if (m_gettingStores) co_return;
  {
    m_gettingStores = true;
    // Clears the flag when this block ends, after a failure too, so the listeners of
    // OnStoresFetched find this fetch over and may start another.
    base::OnExit settle([this] { m_gettingStores = false; });
    try {
      co_await SDK::SignedInUser().RefreshSegments();
      Logger::Log("----- >>>> GetStoresAsync");
      // Assigned only on success, so a failed fetch keeps the earlier list; the event is raised
      // all the same.
      m_stores = co_await SDK::RunningCore().Store()->GetCoreStoresAsync(updateLatest);
      if (m_stores.empty()) Logger::LogError("No stores to show!");
    } catch (const std::exception&) {
      Logger::LogError("Error while GetStoresAsync");
    }
  }
  OnStoresFetched.Raise();
}

void StoreUpdater::GetSegments() { base::Detach(SDK::SignedInUser().RefreshSegments()); }

StoreList StoreUpdater::Stores() const {
  StoreList shown;
  // Asked at each call, so the result can change between two fetches.
  std::ranges::copy_if(m_stores, std::back_inserter(shown), &SDK::CoreStore::CanShowStore);
  return shown;
}

bool StoreUpdater::IsLoading() { return HasInstance() && (Instance()->m_initializing || Instance()->m_gettingStores); }

}  // namespace Kalvon::ZarnVorda
