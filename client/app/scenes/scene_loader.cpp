/*
 * Loads scenes one after another from a queue. LoadScene adds a request and starts Drain if it is
 * not running; each request then passes through LoadSceneAsync, which settles the address, lets
 * Read bring the scene in unactivated and lets Activate wait for the request's conditions and run
 * its callbacks. Progress is reported to the SDK's core on the way. SceneAssetsLoader, the base
 * for assets that go with a scene, pairs each unload with a finished load.
 */
#include "client/app/scenes/scene_loader.h"

#include "client/app/core/checkpoint.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::MainQueue;
using SDK::ProgressStage;

constexpr int kScenePriority = 100;

void CallSceneCallback(const std::function<void()>& callback, std::string_view what) {
  try {
    if (callback) callback();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while executing {} callback", what);
  }
}

}  // namespace

Task<> SceneAssetsLoader::LoadAsync() {
  Checkpoint timer("SceneAssetsLoader.LoadAsync", false);
  co_await InternalLoad();
  // Set only when the load has finished; if it throws, the flag stays as it was.
  m_loaded = true;
}

Task<> SceneAssetsLoader::Unload() {
  // Also returns at once while a first load is still running, so a caller who gives up early has
  // to unload again after it.
  if (!m_loaded) co_return;
  Checkpoint timer("SceneAssetsLoader.Unload", false);
  co_await InternalUnload();
  m_loaded = false;
}

Task<> SceneAssetsLoader::OnSceneLoaded() { co_return; }

SceneLoader::~SceneLoader() {
  EndLifetime();
  // Still held only if the menu was never requested after being read ahead.
  if (m_menuReadAhead) m_menuReadAhead->Release();
}

void SceneLoader::ReadMainMenuAhead() {
  // Read but not activated; Read hands it to the first request for the menu.
  m_menuReadAhead = engine::Scenes::Load(m_mainMenuScene, engine::SceneMode::Single, false, kScenePriority);
}

void SceneLoader::LoadScene(LoadSceneParameters request) {
  m_loadSceneQueue.push_back(std::move(request));
  // A running Drain picks the new request up by itself, and a second one would load two scenes at
  // once.
  if (!m_draining) base::Detach(Drain());
}

Task<> SceneLoader::Drain() {
  m_draining = true;
  while (!m_loadSceneQueue.empty()) {
    LoadSceneParameters request = std::move(m_loadSceneQueue.front());
    m_loadSceneQueue.pop_front();
    try {
      co_await LoadSceneAsync(request);
    } catch (...) {  // those behind it still want their scenes
      Logger::LogException(std::current_exception(), "Task execution failed");
    }
  }
  m_draining = false;
}

Task<> SceneLoader::LoadSceneAsync(LoadSceneParameters request) {
  if (!request.fallbackSceneAddress.empty()) {
    auto missing = engine::Content::DownloadSize(request.sceneAddress);
    co_await missing.Wait();
    // A scene counts as ready only if nothing is left to download. A count of 0 keeps it, while a
    // larger one, or a failed query, takes the fallback.
    if (!missing.Result() || missing.Result()->count > 0) {
      Logger::Log("Requested scene is not up to date. using given fallback instead");
      request.sceneAddress = request.fallbackSceneAddress;
    }
  }
  // The scene loaded last is not loaded again, and none of the request's callbacks run. The menu
  // is exempt, as it is loaded anew on purpose.
  if (request.sceneAddress == m_lastLoadedSceneAddress && request.sceneAddress != m_mainMenuScene) co_return;

  Checkpoint timer(fmt::format("load_scene_from_{}_to_{}", engine::Scenes::ActiveName(), request.sceneAddress), false);
  // Cleared first, so that after a failed load the same scene can be requested again.
  m_lastLoadedSceneAddress.clear();
  engine::SceneLoad scene = co_await Read(request);
  if (scene.Status() != engine::LoadStatus::Succeeded) {
    SDK::Core::SetProgressStatus(ProgressStage::Scene_LoadFailed);
    Logger::Log("Failed to load scene");
    co_return CallSceneCallback(request.onFailed, "scene failure");
  }
  SDK::Core::SetProgressStatus(ProgressStage::Scene_LoadEnd);
  Logger::Log("Finished loading scene {}", scene.SceneName());
  Logger::Log("Wait until loaded {}", request.sceneAddress);
  m_lastLoadedSceneAddress = request.sceneAddress;
  co_await Activate(request, scene);
  SDK::Core::CollectMemory();
}

Task<engine::SceneLoad> SceneLoader::Read(LoadSceneParameters request) {
  Logger::Log("Loading scene {}", request.sceneAddress);
  SDK::Core::SetProgressStatus(ProgressStage::Scene_LoadStart);
  if (!m_bridgeScene.empty()) {  // the open scenes go before the next one comes
    engine::SceneLoad bridge = engine::Scenes::Load(m_bridgeScene, engine::SceneMode::Single, true, kScenePriority);
    while (!bridge.Done()) co_await MainQueue::NextFrame();
  }
  const bool isReadAhead = m_menuReadAhead && request.sceneAddress == m_mainMenuScene;
  // The scene read ahead serves once: the exchange empties the member, and the next request for
  // the menu reads it afresh.
  engine::SceneLoad scene =
      isReadAhead ? *std::exchange(m_menuReadAhead, std::nullopt)
                  : engine::Scenes::Load(request.sceneAddress, request.loadSceneMode, false, kScenePriority);
  while (!scene.Done()) {
    SDK::Core::SetProgressPercentage(scene.Progress(), ProgressStage::Scene_LoadStart, ProgressStage::Scene_LoadEnd);
    co_await MainQueue::NextFrame();
  }
  co_return scene;
}

Task<> SceneLoader::Activate(LoadSceneParameters request, engine::SceneLoad scene) {
  bool cancelled = false;
  // Once seen, a cancel sticks, even if the condition later says otherwise.
  auto isCancelled = [&] { return cancelled = cancelled || (request.cancelCondition && request.cancelCondition()); };

  Logger::Log("Wait for condition to activate scene {}", scene.SceneName());
  SDK::Core::SetProgressStatus(ProgressStage::Scene_WaitActivateCondition);
  for (bool goesOn = false; !goesOn;) {
    // A cancel ends the wait too. The scene is activated all the same, and the cancel is dealt
    // with below.
    goesOn = !request.activateCondition || request.activateCondition() || isCancelled();
    co_await MainQueue::NextFrame();
  }
  Logger::Log("Now activate scene {}", scene.SceneName());
  SDK::Core::SetProgressStatus(ProgressStage::Scene_Activate);
  scene.Activate();
  while (!scene.Activated()) co_await MainQueue::NextFrame();
  SDK::Core::SetProgressStatus(ProgressStage::Scene_ActivateOk);
  co_await MainQueue::NextFrame();
  Logger::Log("Finished loading and activating scene {}", scene.SceneName());

  try {
    // Awaited, so a request can hold up its initialization until its assets are there. A standard
    // exception is logged and the scene goes on.
    if (request.onSceneLoaded) co_await request.onSceneLoaded();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error in scene loaded callback");
  }
  SDK::Core::SetProgressStatus(ProgressStage::Scene_OnLoadedOk);
  // Asked again, since the cancel may have come during activation or the callback above.
  // onSceneInitialized is then left out.
  if (isCancelled()) {
    SDK::Core::SetProgressStatus(ProgressStage::Scene_LoadCancelActivate);
    Logger::Log("Cancel Match Loading");
    co_return CallSceneCallback(request.onSceneLoadedAfterCancel, "scene loaded after cancel");
  }
  co_await MainQueue::NextFrame();
  co_await MainQueue::NextFrame();
  SDK::Core::SetProgressStatus(ProgressStage::Scene_OnSceneInitialized);
  CallSceneCallback(request.onSceneInitialized, "SceneInitialized");
}

}  // namespace Kalvon::ZarnVorda
