/*
 * Reads the general parameters, a single flat map, into GeneralGameData and its two nested groups.
 * The constructor reads its own keys, has ReadTimeZone handle the time zone, and then passes the
 * same map to both LoadFromDeserializedObject methods. Durations given as whole milliseconds go
 * through ReadMilliseconds, while the time zone is text that ParseTimeSpan takes apart.
 */
#include "sdk/gamedata/general_game_data.h"

#include <charconv>
#include <optional>

#include "platform/base/date_time.h"

namespace Kalvon::SDK {
namespace {

using std::chrono::milliseconds;

void ReadMilliseconds(const Value& parameters, std::string_view key, milliseconds& to) {
  std::int32_t value = 0;
  // Assigned only after a successful read, so a missing key leaves the default of the member
  // standing.
  if (Read(parameters, key, value, EOnNotFound::Nothing)) to = milliseconds(value);
}

// "-05:00:00", "1.02:00:00" (a day and two hours), "00:00:00.5".
std::optional<milliseconds> ParseTimeSpan(std::string_view text) {
  bool negative = text.starts_with('-');
  if (negative) text.remove_prefix(1);
  // Takes a number from the front together with the character that must follow it; an end of 0
  // means that the text must stop there. Being a closure over text, it moves on with each call, so
  // the calls below must keep the order of the parts.
  auto number = [&](char end) -> std::optional<std::int64_t> {
    std::int64_t value = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    std::size_t length = static_cast<std::size_t>(result.ptr - text.data());
    bool atEnd = end == 0 ? length == text.size() : length < text.size() && text[length] == end;
    if (result.ec != std::errc() || value < 0 || !atEnd) return std::nullopt;
    text.remove_prefix(length + (end != 0));
    return value;
  };

  std::int64_t days = 0, thousandths = 0;
  // A point before the first colon ends the days: in "1.02:00:00" it stands at 1 and the colon at
  // 4. In "00:00:00.5" it stands at 8, behind the colon at 2, and starts a fraction.
  if (text.find('.') < text.find(':')) {
    auto value = number('.');
    // The cap keeps the span in milliseconds within 64 bits; ten million days are about 8.64e14.
    if (!value || *value > 10'000'000) return std::nullopt;
    days = *value;
  }
  auto hours = number(':');
  // The minutes must be followed by a colon as well, so "05:00" without seconds is refused.
  auto minutes = hours ? number(':') : std::nullopt;
  if (!minutes) return std::nullopt;
  bool hasFraction = text.find('.') != text.npos;
  auto seconds = number(hasFraction ? '.' : '\0');
  if (seconds && hasFraction) {
    // Three digits, filled up with zeros on the right, are the milliseconds: "5" becomes "500",
    // and "1234" is cut to "123". They are copied before the next call removes them from the text.
    std::string digits(text.substr(0, 3));
    digits.resize(3, '0');
    // Its value is not used; the call checks that there is at least one digit and that only digits
    // follow.
    auto fraction = number('\0');
    if (!fraction) return std::nullopt;
    std::from_chars(digits.data(), digits.data() + 3, thousandths);
  }
  if (!seconds || *hours > 23 || *minutes > 59 || *seconds > 59) return std::nullopt;
  // "1.02:00:00" has (1 * 24 + 2) * 60 = 1560 minutes. The sign comes last and so covers all
  // parts: "-05:00:00" is 300 minutes, negated.
  milliseconds span(((days * 24 + *hours) * 60 + *minutes) * base::MinuteMs + *seconds * base::SecondMs + thousandths);
  return negative ? -span : span;
}

void ReadTimeZone(const Value& parameters, GeneralGameData& data) {
  std::string text, trimmed;
  if (!Read(parameters, "defaultTimeZone", text, EOnNotFound::Nothing)) return;
  // The key is read a second time without outer blanks for the parser, while defaultTimeZone keeps
  // the text as it was sent.
  ReadTrimmed(parameters, "defaultTimeZone", trimmed, EOnNotFound::Nothing);
  if (auto span = ParseTimeSpan(trimmed)) {
    // Text and interval are set together, so they always describe the same zone; when parsing
    // fails both keep what they had.
    data.intervalDefaultTimeZone = *span;
    data.defaultTimeZone = text;
  } else {
    Logger::LogError("Error: parse DefaultTimeZone value: {}", trimmed);
  }
}

}  // namespace

// The two delays are given in milliseconds, as their keys say; the fail threshold is read as a
// plain number.
void BackendParameters::LoadFromDeserializedObject(const Value& parameters) {
  Read(parameters, "endpointFailThresholdSeconds", endpointFailThresholdSeconds, EOnNotFound::Nothing);
  ReadMilliseconds(parameters, "baseBackendRetryDelayMS", requestRetryDelay);
  ReadMilliseconds(parameters, "maxBackendRetryDelayMS", maxRetryDelay);
  Read(parameters, "maxCommunicationRetries", maxRetries, EOnNotFound::Nothing);
}

void ConnectionMonitorParameters::LoadFromDeserializedObject(const Value& parameters) {
  Read(parameters, "ConnectionCheckInterval", checkInterval, EOnNotFound::Nothing);
  Read(parameters, "BackendKeepAliveInterval", backendKeepAliveInterval, EOnNotFound::Nothing);
  Read(parameters, "HealthyConnectionThreshold", healthyConnectionThreshold, EOnNotFound::Nothing);
}

GeneralGameData::GeneralGameData(const Value& parameters) : sourceData(parameters) {
  // Missing keys in this first block are reported but do not stop the loading. Those of the next
  // block are optional and are passed over in silence.
  Read(parameters, "freeChestCount", freeChestCount, EOnNotFound::LogError);
  Read(parameters, "changeAliasLimit", changeAliasLimit, EOnNotFound::LogError);
  Read(parameters, "changeAliasCost", changeAliasCost, EOnNotFound::LogError);
  Read(parameters, "BadgeCountCap", badgeCountCap, EOnNotFound::LogError);
  Read(parameters, "leaguesMemberCountCap", leaguesMemberCountCap, EOnNotFound::LogError);
  Read(parameters, "changeAliasCurrency", changeAliasCurrency, EOnNotFound::LogError);
  Read(parameters, "defaultLanguageCode", defaultLanguageCode, EOnNotFound::Warning);

  Read(parameters, "maxRemoteFunctionRetries", remoteFunctionRetries, EOnNotFound::Nothing);
  Read(parameters, "MatchEndTimeout", matchEndTimeout, EOnNotFound::Nothing);
  Read(parameters, "LongTimeout", longTimeout, EOnNotFound::Nothing);
  Read(parameters, "DefaultTimeout", defaultTimeout, EOnNotFound::Nothing);
  Read(parameters, "BackgroundRestartTime", backgroundRestartTime, EOnNotFound::Nothing);
  Read(parameters, "RejoinMatchTimeout", rejoinMatchTimeout, EOnNotFound::Nothing);
  Read(parameters, "PhotonReconnectDelay", photonReconnectDelay, EOnNotFound::Nothing);
  Read(parameters, "CreateMatchTimeout", createMatchTimeout, EOnNotFound::Nothing);
  Read(parameters, "EnterMatchTimeout", enterMatchTimeout, EOnNotFound::Nothing);
  // The members are already initialised when the body runs, so the helper can write to this object
  // and leave defaults in place.
  ReadTimeZone(parameters, *this);
  Read(parameters, "QuantumSessionInitTimeout", quantumSessionInitTimeout, EOnNotFound::Nothing);
  Read(parameters, "maxNumberOfUpcomingEvents", maxNumberOfUpcomingEvents, EOnNotFound::Nothing);
  Read(parameters, "onlineStatusTime", onlineStatusTime, EOnNotFound::Nothing);
  Read(parameters, "onlineStatusTimeCheck", onlineStatusTimeCheck, EOnNotFound::Nothing);
  Read(parameters, "splunkcyclems", splunkCycleMs, EOnNotFound::Nothing);

  // Both groups get the whole map, because their keys lie beside the others and not in maps of
  // their own.
  backendParameters.LoadFromDeserializedObject(parameters);
  connectionMonitorParams.LoadFromDeserializedObject(parameters);
}

}  // namespace Kalvon::SDK
