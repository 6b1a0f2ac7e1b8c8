#pragma once
// The answer to a request that starts, speeds up or opens a chest.

#include <optional>

#include "sdk/gamedata/items.h"
#include "sdk/user/user_profile_state.h"

namespace Kalvon::SDK {

class Chest;

struct ChestUnlockResult {
  enum class EResultCode {
    Error,
    UnlockProcessStarted,
    UnlockAlreadyInProgress,
    ChestNotFound,
    AnotherChestUnlockInProgress,
    ChestOpened,
    UnlockWithCurrenciesInsufficientFunds,
  };

  std::int32_t resultCode = 0;
  std::shared_ptr<Chest> chest;  // the answer's copy, not the profile's; may be null
  ItemCollection rewards;
  UserProfileState status;  // the profile after the opening; only of an opened chest

  explicit ChestUnlockResult(ResponseCode code) : resultCode(static_cast<std::int32_t>(code)) {}
  // From the whole envelope; a broken one is an exception. The chest of a started unlocking is told its slot.
  explicit ChestUnlockResult(const Value& answer, std::optional<std::int32_t> slotIndex = {});

  EResultCode Result() const;

  // Each element is an item or a list of items.
  static ItemCollection GetItemsFromRewardsResult(const Value& list);
};

}  // namespace Kalvon::SDK
