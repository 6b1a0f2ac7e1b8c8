#pragma once
// An http or https address, read by the same code that would connect to it.

#include <optional>
#include <string>

namespace services {

struct WebAddress {
  bool secure = false;
  std::string host;                 // in lower case
  std::optional<std::string> path;  // decoded once, dots left as they are; none when it holds control characters
};

std::optional<WebAddress> ParseWebAddress(const std::string& text);

}  // namespace services
