/*
 * Decides which stores the player can see at the moment and reports when that set changes.
 * CheckCurrentStores is the timed entry: it calls UpdateAvailableShops, which puts the definitions
 * through CanShowStore and compares the outcome with m_availableShops from the last pass. The map
 * m_seen holds the first look at a store, from which its offer can end before the closing time.
 * LoadStoreShowSpanTimeIds has to fill it before the first StoreSeen, since StoreSeen writes the
 * whole map back to the profile.
 */
#include "sdk/gamedata/stores.h"

namespace Kalvon::SDK {
namespace {

constexpr std::string_view SeenKey = "storeShowSpanTimeId";

std::optional<UnixMs> ReadTime(const Value& row, std::string_view key) {
  UnixMs time = 0;
  return Read(row, key, time, EOnNotFound::Nothing) ? std::optional(time) : std::nullopt;
}

}  // namespace

StoreDefinition::StoreDefinition(const Value& row)
    : opening(ReadTime(row, "opening")), closing(ReadTime(row, "closing")), sourceData(row) {
  Read(row, "storeId", storeId, EOnNotFound::LogError);
  Read(row, "displayName", displayName, EOnNotFound::LogError);
  Read(row, "segment", segment, EOnNotFound::Nothing);
  Read(row, "offerSpanTime", offerSpanTime, EOnNotFound::Nothing);
  Read(row, "experiment_variant", experimentVariant, EOnNotFound::Nothing);
  Read(row, "experiment_hides_store", experimentStoreToBeHidden, EOnNotFound::Nothing);
  if (!experimentVariant.empty()) {
    Logger::Log("ExperimentStore {} of {} hides {}", storeId, experimentVariant, experimentStoreToBeHidden);
  }
}

std::vector<StoreDefinition> ReadStores(const Value& titleData) {
  return ReadRows<StoreDefinition>(ReadList(titleData, "shops", EOnNotFound::LogError), "shops");
}

// Both limits belong to the open time: with closing at 5000 the store is still active at 5000 and
// no longer at 5001.
bool StoreGameData::IsActiveNow(const StoreDefinition& store) const {
  UnixMs now = m_clock.Now();
  if (store.opening && now < *store.opening) return false;
  if (store.closing && now > *store.closing) return false;
  std::optional<UnixMs> offerEnd = ClosingOfferSpanTime(store);
  return !offerEnd || now <= *offerEnd;
}

// The segment is passed on even when empty, so HasSegment has to accept an empty one for stores
// meant for all.
bool StoreGameData::CanShowStore(const StoreDefinition& store) const {
  return IsActiveNow(store) && m_visitor.HasSegment(store.segment) &&
         (store.experimentVariant.empty() || m_visitor.HasExperimentVariant(store.experimentVariant));
}

std::optional<UnixMs> StoreGameData::ClosingOfferSpanTime(const StoreDefinition& store) const {
  std::optional<UnixMs> seen = GetDateTheStoreWasBeenSeen(store.storeId);
  if (!seen || store.offerSpanTime <= 0) return std::nullopt;
  UnixMs span = 0, end = 0;
  // Seconds become milliseconds: seen at 1000000 with a span of 3600 gives 4600000. A span too
  // large for 64 bits counts as no end instead of wrapping into the past.
  bool endless = __builtin_mul_overflow(store.offerSpanTime, 1000, &span) || __builtin_add_overflow(*seen, span, &end);
  return endless ? INT64_MAX : end;
}

std::int64_t StoreGameData::RemainingTime(const StoreDefinition& store) const {
  std::optional<UnixMs> offerEnd = ClosingOfferSpanTime(store);
  if (!store.closing && !offerEnd) return INT64_MAX;
  // The earlier limit counts, and a missing one stands as the largest number so that the other is
  // taken: closing 10000, offer end 8000 and now 9000 give -1000.
  UnixMs end = std::min(store.closing.value_or(INT64_MAX), offerEnd.value_or(INT64_MAX));
  return end - m_clock.Now();
}

void StoreGameData::LoadStoreShowSpanTimeIds() {
  Value remembered = m_visitor.GetCustomData(SeenKey);
  for (const auto& [storeId, value] : remembered.Entries()) {
    UnixMs time = 0;
    // The reader takes null for 0, which would end the offer for good.
    if (!value.IsNone() && Read(remembered, storeId, time, EOnNotFound::Nothing)) {
      m_seen.emplace(storeId, time);
    } else {
      Logger::LogWarning("The time at which store {} was seen is no number", storeId);
    }
  }
}

std::optional<UnixMs> StoreGameData::GetDateTheStoreWasBeenSeen(std::string_view storeId) const {
  auto found = m_seen.find(storeId);
  return found == m_seen.end() ? std::nullopt : std::optional(found->second);
}

void StoreGameData::StoreSeen(std::string_view storeId) {
  // Only the first look sets the time; a later one neither prolongs the offer nor writes to the
  // profile.
  if (!m_seen.emplace(storeId, m_clock.ServerTime()).second) return;
  Value all = Value::Map();
  for (const auto& [id, time] : m_seen) all.Set(id, time);
  m_visitor.SetCustomData(std::string(SeenKey), all);
}

bool StoreGameData::UpdateAvailableShops(std::vector<StoreChange>* storeChanges) {
  std::set<std::string, std::less<>> active;
  std::vector<std::string_view> hidden;
  for (const StoreDefinition& store : m_stores) {
    if (!CanShowStore(store)) continue;
    active.insert(store.storeId);
    if (!store.experimentVariant.empty()) hidden.push_back(store.experimentStoreToBeHidden);
  }
  // Erased only after the loop, since the store to be hidden may come later in m_stores than the
  // one that hides it. A store that is itself hidden still hides its own.
  for (std::string_view id : hidden) {
    if (auto found = active.find(id); found != active.end()) active.erase(found);
  }
  for (const std::string& id : active) {
    if (m_availableShops.contains(id)) continue;
    Logger::Log("Store {} changed status to active", id);
    if (storeChanges) storeChanges->push_back({id, StoreChange::EShopState::Activated});
  }
  for (const std::string& id : m_availableShops) {
    if (active.contains(id)) continue;
    Logger::Log("Store {} changed status to inactive", id);
    if (storeChanges) storeChanges->push_back({id, StoreChange::EShopState::Deactivated});
  }
  // The set is copied, not moved, because the comparison with the old one still reads it.
  return std::exchange(m_availableShops, active) != active;
}

void StoreGameData::CheckCurrentStores(double now) {
  if (now < m_nextStoresCheck) return;
  m_nextStoresCheck = now + StoresCheckInterval;
  try {
    bool changed = UpdateAvailableShops();
    if ((!changed && !m_segmentChanged) || m_updateInProgress) return;
    Logger::Log("UpdateAvailableShops : {}", m_segmentChanged ? "segments changed !" : "shops have changed!");
    // Cleared before the event, so that a segment change reported by a listener is kept for the
    // next check.
    m_segmentChanged = false;
    UpdateAvailableShopsEvent.Raise();
  } catch (...) {
    Logger::LogException(std::current_exception(), "Couldn't update shops!");
  }
}

void StoreGameData::OnSegmentChanged() {
  Logger::Log("--->>> OnSegmentChanged");
  m_segmentChanged = true;
}

}  // namespace Kalvon::SDK
