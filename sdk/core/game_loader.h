#pragma once
// The app's own start-up as the SDK sees it.

#include "platform/base/event.h"

namespace Kalvon::SDK {

class Core;

class IGameLoader {
 public:
  virtual ~IGameLoader() = default;
  virtual bool GameInitFinished() const = 0;
  virtual bool LoadingMainMenu() const = 0;

  base::Event<> GameInitializedEvent;
  base::Event<> MainMenuLoadedEvent;
};

// For an app without screens: the menu is there when start-up has finished, and again when a match is left.
class DummyGameLoader : public IGameLoader, public base::Lifetime {
 public:
  explicit DummyGameLoader(Core& core);
  bool GameInitFinished() const override;
  bool LoadingMainMenu() const override { return false; }

 private:
  Core& m_core;
};

}  // namespace Kalvon::SDK
