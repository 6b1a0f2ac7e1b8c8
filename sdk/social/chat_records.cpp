/*
 * Writes emoji and donation records as JSON and reads them and system records back, giving none
 * when a needed key is missing or unfit.
 */
#include "sdk/social/chat_records.h"

#include "platform/base/json.h"

namespace Kalvon::SDK::ChatCustomMessageTypes {
namespace {

// Broken JSON becomes a default Value, so the Read methods treat it like a missing key.
base::Value Parsed(std::string_view content) { return base::ParseJson(content).value_or(base::Value()); }

}  // namespace

std::string Emoji::Write() const { return base::WriteJson(base::Value::Map({{"emojiIndex", emojiIndex}})); }

std::optional<Emoji> Emoji::Read(std::string_view content) {
  std::optional<std::int32_t> index = Parsed(content)["emojiIndex"].As<std::int32_t>();
  // An index of -1 is refused and 0 passes; no upper limit is checked here.
  if (!index || *index < 0) return std::nullopt;
  return Emoji{*index};
}

std::string Donation::Write() const { return base::WriteJson(base::Value::Map({{"donationId", donationId}})); }

std::optional<Donation> Donation::Read(std::string_view content) {
  std::optional<std::string> id = Parsed(content)["donationId"].As<std::string>();
  if (!id) return std::nullopt;
  return Donation{*id};
}

std::optional<System> System::Read(std::string_view content) {
  base::Value record = Parsed(content);
  std::optional<std::int32_t> type = record["Type"].As<std::int32_t>();
  if (!type) return std::nullopt;
  // The cast also takes numbers outside 101 to 105, so code that switches on the type must expect
  // a value without a name.
  return System{static_cast<SystemMessageTypes>(*type), record["PlayFabId"].As<std::string>().value_or(""),
                record["Message"].As<std::string>().value_or("")};
}

}  // namespace Kalvon::SDK::ChatCustomMessageTypes
