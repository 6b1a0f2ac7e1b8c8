/*
 * Turns two core events into the loader's own: finished initialization raises menu-loaded and then
 * game-initialized, while a left match raises menu-loaded alone.
 */
#include "sdk/core/game_loader.h"

#include "sdk/core/core.h"

namespace Kalvon::SDK {

DummyGameLoader::DummyGameLoader(Core& core) : m_core(core) {
  core.CoreInitializationFinished.Add(*this, [this] {
    MainMenuLoadedEvent.Raise();
    GameInitializedEvent.Raise();
  });
  core.OnMatchExited.Add(*this, [this] { MainMenuLoadedEvent.Raise(); });
}

bool DummyGameLoader::GameInitFinished() const { return m_core.CoreInitFinished(); }

}  // namespace Kalvon::SDK
