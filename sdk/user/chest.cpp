/*
 * Builds chests from maps in the backend's format; chests made on the device get such a map too,
 * so that both kinds pass through the same constructor. A chest contains its unlock process, which
 * refers back to it for id, name and slot. A stat chest hides that process and works out its state
 * from its points and its start date against the player's clock. The signed-in user and the loaded
 * game data are needed as soon as a chest is constructed.
 */
#include "sdk/user/chest.h"

#include "platform/base/clock.h"
#include "platform/base/random_id.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// A chest as the backend would have sent it.
Value MadeUpChest(std::string_view itemId, std::string_view itemClass, std::string purchaseDate,
                  std::int32_t catalogVersion, std::int32_t unitPrice) {
  // There is no CustomData in it, so stadium, times and cost of the unlocking have to be set
  // afterwards where they matter.
  return Value::Map({{"ItemId", itemId},
                     {"ItemInstanceId", base::NewRandomId()},
                     {"ItemClass", itemClass},
                     {"PurchaseDate", std::move(purchaseDate)},
                     {"RemainingUses", 1},
                     {"CatalogVersion", catalogVersion},
                     {"DisplayName", ""},
                     {"UnitPrice", unitPrice}});
}

}  // namespace

// Runs while the chest is still being constructed, so it may store the reference but not read the
// chest's fields, which are empty until the body of Chest's constructor. The reference also is a
// reason why a chest cannot be copied: the copy's process would still point at the old chest.
ChestUnlockProcess::ChestUnlockProcess(const SDK::Chest& chest, const Value& customData)
    : BaseUnLockProcess({SignedInUser().PlayerClock(), LoadedGameData().chestGameData}, customData, 0),
      m_chest(chest) {}

std::string ChestUnlockProcess::Type() const { return m_chest.ItemId(); }
std::string ChestUnlockProcess::Name() const { return m_chest.DisplayName(); }
std::string ChestUnlockProcess::InstanceId() const { return m_chest.ItemInstanceId(); }
// Asked of the chest at each call, because SetIndex comes after the construction.
std::int32_t ChestUnlockProcess::ProcessIndex() const { return m_chest.Index(); }

Chest::Chest(const Value& data) : m_unlockData(*this, data["CustomData"]) {
  Read(data, "ItemId", m_itemId, EOnNotFound::LogError);
  Read(data, "ItemInstanceId", m_itemInstanceId, EOnNotFound::LogError);
  Read(data, "ItemClass", m_itemClass, EOnNotFound::LogError);
  Read(data, "PurchaseDate", m_purchaseDate, EOnNotFound::LogError);
  Read(data, "RemainingUses", m_remainingUses, EOnNotFound::LogError);
  Read(data, "CatalogVersion", m_catalogVersion, EOnNotFound::LogError);
  Read(data, "DisplayName", m_displayName, EOnNotFound::LogError);
  Read(data, "UnitPrice", m_unitPrice, EOnNotFound::LogError);
}

std::shared_ptr<Chest> Chest::CreateTimedChest(const std::string& chestId) {
  const ChestDefinition* definition = LoadedGameData().chestGameData.GetById(chestId);
  if (!definition) throw std::runtime_error("Couldn't find chest definition in gamedata, ID: " + chestId);

  auto chest = std::make_shared<Chest>(MadeUpChest(chestId, TimedChestClass, "", 0, 0));
  ChestUnlockProcess& process = chest->m_unlockData;
  // One reading of the clock serves for both ends, so that they lie exactly unlockTime apart:
  // 3,600,000 gives an end one hour after the start.
  UnixMs now = base::UtcNow();
  process.SetStadium(SignedInUser().CurrentStadiumIndex());
  process.SetTimes(now, now + definition->unlockTime, definition->unlockTime);
  process.SetInstantUnlockCost({definition->unlockCurrency, Saturate(definition->unlockCost)});
  return chest;
}

std::shared_ptr<Chest> Chest::CreateOfflineFreeChest() {
  // The first ten characters of the ISO text are year, month and day; the time of day is cut off.
  std::string today = base::ToIsoText(base::DateTime::Now()).substr(0, 10);
  return std::make_shared<Chest>(MadeUpChest(base::NewRandomId(), FreeChestClass, today, 1, 100));
}

// Goes through the virtual UnlockData(), so a stat chest, which gives null there, answers false.
bool Chest::CanSpeedUpUnlockProcess() { return UnlockData() && UnlockData()->CanSpeedUpUnlockProcess(); }

// The keys differ from those that the constructor reads, and the slot is not among them, so a
// chest cannot be restored from this.
Value Chest::ToDictionary() const {
  return Value::Map({{"m_itemId", m_itemId},
                     {"m_itemClass", m_itemClass},
                     {"m_remainingUses", m_remainingUses},
                     {"m_purchaseDate", m_purchaseDate},
                     {"m_itemInstanceId", m_itemInstanceId},
                     {"m_catalogVersion", m_catalogVersion},
                     {"m_displayName", m_displayName},
                     {"m_unitprice", m_unitPrice},
                     {"m_unlockData", m_unlockData.Tserialize()}});
}

// The state can be calculated only after m_customData has been read, as both points and start date
// come from there.
StatChest::StatChest(const Value& data) : Chest(data), m_customData(data["CustomData"]) { CalculateCurrentState(); }

// The clock is rounded down to a full second, so the result changes once per second. With a start
// at 12,000 and a clock of 10,999 it is 12,000 - 10,000 = 2,000. After the start it is 0, not
// negative.
std::int64_t StatChest::RemainingTime() const {
  UnixMs wholeSeconds = SignedInUser().PlayerClock().ServerTime() / 1000 * 1000;
  return StartTimeTs() > wholeSeconds ? StartTimeTs() - wholeSeconds : 0;
}

// Asks the clock anew instead of using m_currentState, which may be out of date. The clock is not
// rounded here, and at the very millisecond of the start the answer is still false.
bool StatChest::CanBeClaimed() const {
  return Points() >= TargetPoints() && SignedInUser().PlayerClock().ServerTime() > StartTimeTs();
}

// Waiting comes first: a chest with enough points is not ready before its start date. Reaching the
// target exactly is enough, such as 50 of 50.
void StatChest::CalculateCurrentState() {
  if (RemainingTime() > 0) {
    m_currentState = State::Waiting;
  } else {
    m_currentState = Points() >= TargetPoints() ? State::ReadyToClaim : State::Active;
  }
}

// The stadium is the one stored with the chest, not the player's current one.
std::optional<BundleContents> StatChest::GetChestContent() const {
  return LoadedGameData().chestGameData.GetBundleContentDefinition(ItemId(), m_customData.stadium);
}

}  // namespace Kalvon::SDK
