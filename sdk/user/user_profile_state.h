#pragma once
// One snapshot of the profile document, as it came or read already.

#include <memory>

#include "platform/base/date_time.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

struct PersistentData;

struct UserProfileState {
  base::Value dictionary;  // none when the request for it has failed
  std::shared_ptr<PersistentData> persistentData;

  UserProfileState() = default;
  explicit UserProfileState(base::Value document) : dictionary(std::move(document)) {}
  explicit UserProfileState(std::shared_ptr<PersistentData> data) : persistentData(std::move(data)) {}

  bool HasProfile() const { return IsDataProcessed() || dictionary.IsMap(); }
  bool IsDataProcessed() const { return persistentData != nullptr; }
  base::DateTime GetTimeStamp() const;  // the earliest date for a document without a readable one
  void ProcessData();                   // a document that cannot be read is logged and stays unprocessed
};

}  // namespace Kalvon::SDK
