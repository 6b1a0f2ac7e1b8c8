#pragma once
// The unlocking of a chest: how long it still takes, and what it costs to end it now.

#include "sdk/gamedata/chests.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {

class BaseUnLockProcess {
 public:
  // What a process asks the game. Both must outlive it.
  struct Surroundings {
    const PlayerClock& clock;
    const ChestGameData& chests;
  };

  // Not started: all times 0, no price.
  explicit BaseUnLockProcess(Surroundings surroundings) : m_surroundings(surroundings) {}
  // One that is running.
  BaseUnLockProcess(Surroundings surroundings, UnixMs start, UnixMs end, std::string id, std::int32_t index);
  // From a chest's "CustomData".
  BaseUnLockProcess(Surroundings surroundings, const Value& data, std::int32_t index);
  virtual ~BaseUnLockProcess() = default;

  virtual std::string Type() const { return m_type; }  // the chest's id
  virtual std::string Name() const { return m_name; }
  virtual std::string InstanceId() const { return m_id; }
  virtual std::int32_t ProcessIndex() const { return m_index; }  // the chest slot
  void SetType(std::string type) { m_type = std::move(type); }
  void SetName(std::string name) { m_name = std::move(name); }
  void SetInstanceId(std::string id) { m_id = std::move(id); }

  UnixMs UnlockStart() const { return m_unlockStart; }
  UnixMs UnlockEnd() const { return m_unlockEnd; }
  bool Unlocking() const { return m_unlocking; }
  std::int64_t ProcessTotalTime() const { return m_processTotalTime; }  // milliseconds
  std::int32_t Stadium() const { return m_stadium; }                    // whose contents the chest gives
  void SetTimes(UnixMs start, UnixMs end, std::int64_t totalTime);
  void SetUnlocking(bool unlocking) { m_unlocking = unlocking; }
  void SetStadium(std::int32_t stadium) { m_stadium = stadium; }

  // Milliseconds. A developer's time warp shortens it, also below 0.
  std::int64_t RemainingTime() const;
  std::string UnlockDurationAsString() const { return ToTimeText(ProcessTotalTime()); }
  std::string RemainingTimeAsString() const { return ToTimeText(RemainingTime()); }

  // The price while the whole time is left; none for a chest that cannot be opened early.
  const std::optional<SDK::InstantUnlockCost>& InstantUnlockCost() const { return m_instantUnlockCost; }
  void SetInstantUnlockCost(SDK::InstantUnlockCost cost) { m_instantUnlockCost = std::move(cost); }
  bool CanSpeedUpUnlockProcess() const { return m_instantUnlockCost.has_value(); }

  // The price now, in proportion to the time left; at least 1 while any is left.
  std::int32_t RemainingUnlockCost() const;
  // The payment that goes with the request; none when there is nothing to pay.
  Value RemainingUnlockDataToDictionary() const;

  // None, with an error in the log, for a chest that the game data does not know.
  const std::optional<BundleContents>& GetChestContent();

  Value Tserialize() const;

 private:
  Surroundings m_surroundings;
  std::string m_id;
  std::string m_type;
  std::string m_name;
  UnixMs m_unlockEnd = 0;
  UnixMs m_unlockStart = 0;
  bool m_unlocking = false;
  std::int64_t m_processTotalTime = 0;
  std::int32_t m_index = 0;
  std::int32_t m_stadium = 0;
  std::optional<SDK::InstantUnlockCost> m_instantUnlockCost;
  std::optional<BundleContents> m_bundleContentDefinitions;  // kept once it is known
};

}  // namespace Kalvon::SDK
