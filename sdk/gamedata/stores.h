#pragma once
// The game's stores: when each is open, and for whom.

#include <map>
#include <optional>
#include <set>

#include "platform/base/event.h"
#include "sdk/gamedata/dates.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct StoreDefinition {
  std::string storeId;
  std::string displayName;
  std::optional<UnixMs> opening;
  std::optional<UnixMs> closing;
  std::string segment;                    // players for whom it is; empty: all
  std::int64_t offerSpanTime = 0;         // seconds that it stays open once the player has seen it; 0: no such limit
  std::string experimentVariant;          // only for players of this variant
  std::string experimentStoreToBeHidden;  // the store whose place it then takes
  Value sourceData;

  explicit StoreDefinition(const Value& row);
};

std::vector<StoreDefinition> ReadStores(const Value& titleData);

// How many purchases are allowed; the player's profile counts them under the id.
struct PurchaseLimit {
  std::string id;
  std::int32_t maxLimit = 0;
};

struct StoreChange {
  enum class EShopState { Activated, Deactivated };

  std::string storeId;
  EShopState stateChange = EShopState::Activated;

  bool operator==(const StoreChange&) const = default;
};

// The player who looks at the stores.
class StoreVisitor {
 public:
  virtual ~StoreVisitor() = default;
  virtual bool HasSegment(std::string_view segment) const = 0;
  virtual bool HasExperimentVariant(std::string_view variant) const = 0;
  // Kept with the profile under "storeShowSpanTimeId".
  virtual Value GetCustomData(std::string_view key) const = 0;
  virtual void SetCustomData(std::string key, Value value) = 0;
};

// Which stores are open now.
class StoreGameData {
 public:
  // All of them must outlive this.
  StoreGameData(const std::vector<StoreDefinition>& stores, const PlayerClock& clock, StoreVisitor& visitor)
      : m_stores(stores), m_clock(clock), m_visitor(visitor) {}

  const std::vector<StoreDefinition>& StoreData() const { return m_stores; }
  const std::set<std::string, std::less<>>& AvailableShops() const { return m_availableShops; }

  bool IsActiveNow(const StoreDefinition& store) const;
  bool CanShowStore(const StoreDefinition& store) const;

  // When the offer that began with the player's first look ends.
  std::optional<UnixMs> ClosingOfferSpanTime(const StoreDefinition& store) const;
  // Milliseconds, below 0 once it has closed; the largest number for a store that never closes.
  std::int64_t RemainingTime(const StoreDefinition& store) const;
  std::string RemainingTimeString(const StoreDefinition& store) const { return ToTimeText(RemainingTime(store)); }

  // Takes over what the profile remembers of earlier runs.
  void LoadStoreShowSpanTimeIds();
  bool HasStoreBeenSeen(std::string_view storeId) const { return m_seen.contains(storeId); }
  std::optional<UnixMs> GetDateTheStoreWasBeenSeen(std::string_view storeId) const;
  void StoreSeen(std::string_view storeId);

  // Looks again which stores are open. True when that has changed; a list that is given gets each change added.
  bool UpdateAvailableShops(std::vector<StoreChange>* storeChanges = nullptr);

  // Does so every five seconds, and tells the listeners. "now" is the time since the start in seconds.
  void CheckCurrentStores(double now);
  void OnSegmentChanged();
  void UpdateInProgress(bool running) { m_updateInProgress = running; }  // a refresh of the stores' items
  base::Event<> UpdateAvailableShopsEvent;

 private:
  static constexpr double StoresCheckInterval = 5.0;

  const std::vector<StoreDefinition>& m_stores;
  const PlayerClock& m_clock;
  StoreVisitor& m_visitor;
  double m_nextStoresCheck = 0;
  bool m_segmentChanged = false;
  bool m_updateInProgress = false;
  std::set<std::string, std::less<>> m_availableShops;
  std::map<std::string, UnixMs, std::less<>> m_seen;  // the player's first look at a store
};

}  // namespace Kalvon::SDK
