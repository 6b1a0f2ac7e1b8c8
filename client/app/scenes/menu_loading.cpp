// How the app core brings up the main menu: at the start, and after every match.

#include "client/app/core/app_core.h"
#include "client/app/core/client_program.h"
#include "client/app/scenes/scene_loader.h"
#include "client/app/screens/loading_ui.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {

// Logs a standard exception so that the steps after it still run. An empty action is allowed.
static void LogFailureOf(const std::function<void()>& action, std::string_view message = {}) {
  try {
    if (action) action();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "{}", message);
  }
}

// Takes the task by value, so the coroutine keeps it for as long as it waits.
static Task<> AwaitMenuAssets(std::optional<Task<>> assets) {
  if (!assets) co_return;
  Logger::Log("Wait main menu scene assets");
  co_await *assets;
  Logger::Log("Wait main menu scene assets DONE");
}

Task<> UnityCore::LoadMainMenuScene(std::function<void()> onInitialized) {
  // Stays set until OnMainMenuSceneInitialized; messages held in MatchSceneFlow::TellAtMenu wait
  // for that.
  m_mainMenuBeingLoaded = true;
  if (m_matchSceneAssetsLoader) {
    Logger::Log("Unload match scene assets");
    co_await m_matchSceneAssetsLoader->Unload();
  }
  std::optional<Task<>> assets;
  if (m_mainMenuSceneAssetsLoader) {
    Logger::Log("Load main menu scene assets");
    assets = m_mainMenuSceneAssetsLoader->LoadAsync();
  }
  if (LoadingUI()) {
    LoadingUI()->Show(true, false);
    // Gives the loading screen a frame before the scene is requested.
    co_await base::MainQueue::NextFrame();
  }

  LoadSceneParameters request{.sceneAddress = m_mainMenuSceneAddress.address};
  // The loader awaits this after activation and before onSceneInitialized, so the menu is set up
  // only when its assets have come or their load has failed.
  request.onSceneLoaded = [assets] { return AwaitMenuAssets(assets); };
  request.onSceneInitialized = [this, onInitialized] {
    // The flag is still unset on the first run, which makes firstTime true. The two calls are
    // guarded separately, so a failure in the first does not keep the caller's callback from
    // running.
    LogFailureOf([this] { OnMainMenuSceneInitialized(!m_mainMenuLoadedOnce); },
                 "LoadMainMenu onInit callback exception 1");
    LogFailureOf(onInitialized, "onInitialized onInit callback exception 2");
  };
  request.onFailed = [this] { OnCoreInitializationFailed(); };
  m_sceneLoader->LoadScene(std::move(request));

  while (!m_mainMenuLoadedOnce) co_await base::MainQueue::NextFrame();
  // Only the first load is waited for. On later returns the flag is already set, and the rate
  // changes as soon as the request is queued.
  engine::SetTargetFrameRate(m_targetMenuFrameRate);
}

void UnityCore::OnMainMenuSceneInitialized(bool firstTime) {
  ClientProgram& loader = ClientProgram::Get();
  if (LoadingUI()) LoadingUI()->Show(false, false);
  if (SDK::Core* core = SDK::Core::Instance()) core->IsPlayerReadyToRematch = [] { return true; };
  // Both flags change before the events are raised, so listeners already find the menu loaded.
  m_mainMenuLoadedOnce = true;
  m_mainMenuBeingLoaded = false;
  OnMainMenuLoaded.Raise(firstTime);
  if (firstTime) {
    loader.GameInitializedEvent.Raise();
    OnFirstMainMenuInitialization.Raise();
  }
  // Guarded one by one, so a failing listener of the first event does not hold back the second.
  LogFailureOf([&] { loader.MainMenuLoadedEvent.Raise(); });
  LogFailureOf([&] { OnMainMenuInitialized.Raise(firstTime); });
}

void UnityCore::LoadSceneWithUnloadBridge(std::function<void()> onSceneInitialized) {
  m_sceneLoader->LoadScene(
      {.sceneAddress = m_unloadBridgeSceneAddress.address, .onSceneInitialized = std::move(onSceneInitialized)});
}

}  // namespace Kalvon::ZarnVorda
