#pragma once
// The player's chest slots. Every profile brings new chest objects; whoever holds an old one keeps it as it was.

#include "sdk/user/chest.h"

namespace Kalvon::SDK {

template <class C>
using ChestsById = ListedValuesDictionary<std::string, std::shared_ptr<C>>;  // by instance id

// The "chestSlots" of a profile document.
struct ChestCollectionUserData {
  ChestsById<Chest> timedChests;
  ChestsById<Chest> freeChests;
  ChestsById<StatChest> statChests;

  ChestCollectionUserData() = default;
  explicit ChestCollectionUserData(const Value& chestSlots);  // a broken slot fails it as a whole

  std::shared_ptr<Chest> GetTimedChestByIndex(std::int32_t index) const;
  Value ToDictionary() const;
};

// Look-ups give null when there is no such chest.
class ChestCollection {
 public:
  const ChestsById<Chest>& TimedChests() const { return m_data->timedChests; }
  const ChestsById<Chest>& FreeChests() const { return m_data->freeChests; }
  const ChestsById<StatChest>& StatChests() const { return m_data->statChests; }

  std::shared_ptr<Chest> GetTimedChestByIndex(std::int32_t index) const { return m_data->GetTimedChestByIndex(index); }
  std::shared_ptr<Chest> GetTimedChestById(std::string_view instanceId) const;
  std::shared_ptr<Chest> GetFreeChestById(std::string_view instanceId) const;
  std::shared_ptr<StatChest> GetStatChest() const;

  std::vector<std::shared_ptr<IUnlockable>> GetTimedChests() const;
  std::vector<std::shared_ptr<IUnlockable>> GetFreeChests() const;  // having none is an error in the log

  void UpdateUserData(std::shared_ptr<const ChestCollectionUserData> data) { m_data = std::move(data); }

 private:
  std::shared_ptr<const ChestCollectionUserData> m_data = std::make_shared<ChestCollectionUserData>();
};

}  // namespace Kalvon::SDK
