/*
 * Gathers title-wide settings in one plain struct, with two nested groups that each load
 * themselves from a Value. The members have initial values, so a default-constructed object
 * already has its timings and retry counts before data arrives. Some times are std::chrono
 * durations and others bare integers, whose unit the type cannot check.
 */
#pragma once
// Single values of the title data: limits, time-outs, how to repeat requests.

#include <chrono>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

// Two styles of unit meet here: the threshold is a bare count of seconds, while both delays carry
// milliseconds in their type.
struct BackendParameters {
  std::int32_t endpointFailThresholdSeconds = 10;
  std::chrono::milliseconds requestRetryDelay{500};
  std::chrono::milliseconds maxRetryDelay{4000};
  std::int32_t maxRetries = 5;

  void LoadFromDeserializedObject(const Value& parameters);
};

struct ConnectionMonitorParameters {
  std::int32_t checkInterval = 100;  // milliseconds, like the others
  std::int32_t backendKeepAliveInterval = 5000;
  std::int32_t healthyConnectionThreshold = 1000;

  void LoadFromDeserializedObject(const Value& parameters);
};

// Times are milliseconds unless the name of their key says otherwise.
struct GeneralGameData {
  std::int32_t freeChestCount = 0;
  std::int32_t changeAliasLimit = 0;
  std::int32_t changeAliasCost = 0;
  std::string changeAliasCurrency;
  std::int32_t badgeCountCap = 0;
  std::int32_t leaguesMemberCountCap = 0;
  std::string defaultLanguageCode;
  std::int32_t remoteFunctionRetries = 10;
  std::int32_t matchEndTimeout = 5000;
  std::int32_t longTimeout = 5000;
  std::int32_t defaultTimeout = 1500;
  // Convert before comparing with the neighbouring timeouts: 1 here equals 60000 of their units.
  std::int32_t backgroundRestartTime = 1;  // minutes
  std::int32_t rejoinMatchTimeout = 15000;
  std::int32_t photonReconnectDelay = 1000;
  std::int32_t createMatchTimeout = 15000;
  std::int32_t enterMatchTimeout = 15000;
  std::string defaultTimeZone;
  std::chrono::milliseconds intervalDefaultTimeZone{0};
  std::int32_t quantumSessionInitTimeout = 20000;
  std::int32_t maxNumberOfUpcomingEvents = 3;
  std::int64_t onlineStatusTime = 20000;
  std::int64_t onlineStatusTimeCheck = 20000;
  std::int32_t splunkCycleMs = 3000;
  BackendParameters backendParameters;
  ConnectionMonitorParameters connectionMonitorParams;
  Value sourceData;

  GeneralGameData() = default;
  // Explicit, so that a Value never turns into settings by implicit conversion.
  explicit GeneralGameData(const Value& parameters);
};

}  // namespace Kalvon::SDK
