#pragma once
// Under which token the attribution service knows each analytics event.

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct AnalyticDefinitionData {
  std::string name;
  std::string adjustToken;

  explicit AnalyticDefinitionData(const Value& row) {
    Read(row, "name", name);
    Read(row, "adjustToken", adjustToken, EOnNotFound::Nothing);
  }
};

using AnalyticsGameData = ListedValuesDictionary<std::string, AnalyticDefinitionData>;  // by event name

}  // namespace Kalvon::SDK
