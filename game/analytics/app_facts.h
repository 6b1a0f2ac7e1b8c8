#pragma once
// What the reports say of the device and the screens. An app that has none leaves them empty.

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

struct AppFacts {
  std::function<std::string(const std::string& term)> translate = [](const std::string& term) { return term; };
  std::function<bool()> areNotificationsEnabled = [] { return false; };
  std::function<base::Value()> deepLinkQuery = [] { return base::Value(); };
  std::function<base::Value()> appLaunchSettings = [] { return base::Value(); };
  std::function<std::optional<std::vector<std::string>>()> shownStores = [] { return std::nullopt; };  // their ids
};

}  // namespace Kalvon::ZarnVorda
