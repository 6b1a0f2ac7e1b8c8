/*
 * Turns the payload of the reward request into a success flag, an error text or a collection of
 * items; success may be true beside an error, when the rewards are no list.
 */
#include "sdk/user/account_link_reward.h"

#include "sdk/user/chest_unlock_result.h"

namespace Kalvon::SDK {

ResolveAccountLinkRewardResult::ResolveAccountLinkRewardResult(const Value& payload) {
  if (!payload.IsMap()) {
    error = "No response payload";
    return;
  }
  Read(payload, "success", success);
  if (!success) {
    base::TryGetString(payload, "error", error, EOnNotFound::LogError, "unknown error");
  } else if (Value list = ReadList(payload, "rewards", EOnNotFound::Warning); list.IsList()) {
    rewards = ChestUnlockResult::GetItemsFromRewardsResult(list);
  } else {
    error = "no rewards found";
  }
}

}  // namespace Kalvon::SDK
