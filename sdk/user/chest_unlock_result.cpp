/*
 * Unpacks the backend's answer to a chest request and translates its response code into an outcome
 * of the unlocking. The code has to be read first, because Result() depends on it and decides
 * whether the status is read and the slot is set.
 */
#include "sdk/user/chest_unlock_result.h"

#include "sdk/user/chest.h"

namespace Kalvon::SDK {

ChestUnlockResult::ChestUnlockResult(const Value& answer, std::optional<std::int32_t> slotIndex) {
  Read(answer, "code", resultCode);
  const Value& payload = answer["payload"];
  // Chest and rewards are taken whatever the code says, so a chest alone does not mean that the
  // request succeeded.
  if (payload["chest"].IsMap()) chest = std::make_shared<Chest>(payload["chest"]);
  if (payload["unlockResult"].IsList()) rewards = GetItemsFromRewardsResult(payload["unlockResult"]);

  EResultCode result = Result();
  if (result == EResultCode::ChestOpened) status = UserProfileState(ReadMap(payload, "status", EOnNotFound::LogError));
  if (result == EResultCode::UnlockProcessStarted && chest && slotIndex) chest->SetIndex(*slotIndex);
}

ChestUnlockResult::EResultCode ChestUnlockResult::Result() const {
  switch (static_cast<ResponseCode>(resultCode)) {
    case ResponseCode::SUCCESS:
      return EResultCode::ChestOpened;
    case ResponseCode::READY:
      return EResultCode::UnlockProcessStarted;
    case ResponseCode::NOT_READY:
      return EResultCode::UnlockAlreadyInProgress;
    case ResponseCode::BAD_REQUEST:
      return EResultCode::ChestNotFound;
    case ResponseCode::INSUFFICIENT_FUNDS:
      return EResultCode::UnlockWithCurrenciesInsufficientFunds;
    case ResponseCode::FORBIDDEN:
      return EResultCode::AnotherChestUnlockInProgress;
    default:
      // Any code without a case ends here, as Error.
      Logger::LogError("Result code not set properly");
      return EResultCode::Error;
  }
}

ItemCollection ChestUnlockResult::GetItemsFromRewardsResult(const Value& list) {
  Value items = Value::List();
  for (const Value& element : list.Items()) {
    // Flattens one level: [A, [B, C]] becomes [A, B, C]. A list inside an inner list is added as
    // it stands.
    if (!element.IsList()) items.Add(element);
    for (const Value& item : element.Items()) items.Add(item);
  }
  return ItemCollection(items);
}

}  // namespace Kalvon::SDK
