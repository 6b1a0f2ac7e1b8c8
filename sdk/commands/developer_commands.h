#pragma once
// The way into the settings. The other commands of its table are for developers, and exist as text only.

#include "platform/base/event.h"
#include "sdk/core/command.h"

namespace Kalvon::SDK {

// The menu answers by opening the settings.
class CommandSettingsDef : public CommandDef {
 public:
  void Execute() { OnExecuted.Raise(); }
  base::Event<> OnExecuted;
};

}  // namespace Kalvon::SDK
