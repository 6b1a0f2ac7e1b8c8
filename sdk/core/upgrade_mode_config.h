#pragma once
// The prompts that ask for a newer version of the app: the soft one can be dismissed, the hard one cannot.

#include "platform/base/value.h"

namespace Kalvon::SDK {

struct UpgradeModeConfig {
  std::string hardPromptMessage, hardPromptTitle;
  std::string softPromptMessage, softPromptTitle;
  std::string buttonAndroidUrl, buttonIosUrl;
  bool buttonVisible = false;
  bool hardPrompt = false;
  bool softPrompt = false;

  explicit UpgradeModeConfig(const base::Value& data);

  bool Equals(const UpgradeModeConfig& other) const;  // whatever buttonIosUrl says
  std::string ToString() const;
};

}  // namespace Kalvon::SDK
