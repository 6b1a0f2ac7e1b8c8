#pragma once
// The chests that a player holds. They ask the running core for the time and for their contents, so there must be one
// with game data for as long as they are used.

#include <memory>

#include "platform/base/date_time.h"
#include "sdk/gamedata/unlock_process.h"

namespace Kalvon::SDK {

class Chest;

inline constexpr std::string_view TimedChestClass = "chest-timed";
inline constexpr std::string_view FreeChestClass = "chest-free";
inline constexpr std::string_view StatChestClass = "chest-stat";

// How screens see an unlocking.
using IUnlockable = BaseUnLockProcess;

class ChestUnlockProcess final : public BaseUnLockProcess {
 public:
  ChestUnlockProcess(const SDK::Chest& chest, const Value& customData);

  const SDK::Chest& Chest() const { return m_chest; }
  std::string Type() const override;
  std::string Name() const override;
  std::string InstanceId() const override;
  std::int32_t ProcessIndex() const override;

 private:
  const SDK::Chest& m_chest;
};

class Chest {
 public:
  explicit Chest(const Value& data);
  Chest(const Chest&) = delete;
  virtual ~Chest() = default;

  // A locked chest of the signed-in player's stadium that only this device knows. An unknown id is an exception.
  static std::shared_ptr<Chest> CreateTimedChest(const std::string& chestId);
  // What offline mode shows in the place of a free chest. It has no definition and cannot be opened.
  static std::shared_ptr<Chest> CreateOfflineFreeChest();

  const std::string& ItemId() const { return m_itemId; }  // of its definition in the game data
  const std::string& ItemInstanceId() const { return m_itemInstanceId; }
  const std::string& ItemClass() const { return m_itemClass; }
  const std::string& DisplayName() const { return m_displayName; }
  std::int32_t RemainingUses() const { return m_remainingUses; }
  std::int32_t Index() const { return m_index; }  // its slot, from 0
  void SetIndex(std::int32_t index) { m_index = index; }

  virtual ChestUnlockProcess* UnlockData() { return &m_unlockData; }  // null for a stat chest
  bool CanSpeedUpUnlockProcess();

  Value ToDictionary() const;

 private:
  std::string m_itemId;
  std::string m_itemInstanceId;
  std::string m_itemClass;
  std::string m_displayName;
  std::string m_purchaseDate;
  std::int32_t m_remainingUses = 0;
  std::int32_t m_catalogVersion = 0;
  std::int32_t m_unitPrice = 0;
  std::int32_t m_index = 0;
  ChestUnlockProcess m_unlockData;
};

// A chest that fills with points from a start date on.
class StatChest final : public Chest {
 public:
  enum class State { None, Waiting, Active, ReadyToClaim };

  explicit StatChest(const Value& data);

  ChestUnlockProcess* UnlockData() override { return nullptr; }
  const StatChestCustomData& CustomData() const { return m_customData; }
  std::int16_t Points() const { return m_customData.points; }
  std::int16_t TargetPoints() const { return m_customData.targetPoints; }
  UnixMs StartTimeTs() const { return m_customData.startDateTs; }
  base::DateTime StartDate() const { return {StartTimeTs()}; }
  std::int64_t RemainingTime() const;  // milliseconds until the start date; the time warp plays no part
  bool CanBeClaimed() const;

  // As it was when the chest was read, or last calculated.
  State CurrentState() const { return m_currentState; }
  void CalculateCurrentState();

  // What it gives in its stadium. None, with an error in the log, for a chest that the game data does not know.
  std::optional<BundleContents> GetChestContent() const;

 private:
  StatChestCustomData m_customData;
  State m_currentState = State::None;
};

}  // namespace Kalvon::SDK
