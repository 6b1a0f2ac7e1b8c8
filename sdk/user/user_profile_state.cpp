#include "sdk/user/user_profile_state.h"

#include "sdk/user/persistent_data.h"

namespace Kalvon::SDK {

base::DateTime UserProfileState::GetTimeStamp() const {
  if (persistentData) return persistentData->timeStamp;
  return dictionary.IsMap() ? PersistentData::GetTimeStamp(dictionary).value_or(base::DateTime()) : base::DateTime();
}

void UserProfileState::ProcessData() {
  try {
    if (!persistentData) persistentData = std::make_shared<PersistentData>(dictionary);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while validating persistent data");
  }
}

}  // namespace Kalvon::SDK
