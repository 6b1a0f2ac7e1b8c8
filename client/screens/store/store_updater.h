#pragma once
// Keeps the list of stores for every screen, and fetches it again when one opens or closes. It lives on the app core.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
class CoreStore;
}

namespace Kalvon::ZarnVorda {

using StoreList = std::vector<std::shared_ptr<SDK::CoreStore>>;

class StoreUpdater : public MonoSingleton<StoreUpdater> {
  DECLARE_FIELDS();

 public:
  StoreList Stores() const;  // those that may be shown at this moment
  bool HasData() const { return !m_stores.empty(); }

  bool Initializing() const { return m_initializing; }
  bool GettingStores() const { return m_gettingStores; }
  static bool IsLoading();  // either of the two; false without an updater

  Task<> GetStoresAsync(bool updateLatest);  // dropped while another one runs
  void GetSegments();
  Event<> OnStoresFetched;

 private:
  void OnFrame() override;
  void InitializeStores();

  StoreList m_stores;
  bool m_initializing = true, m_gettingStores = false;
};

}  // namespace Kalvon::ZarnVorda
