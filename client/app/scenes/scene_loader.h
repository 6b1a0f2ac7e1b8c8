#pragma once
// The one queue through which every change of scene goes. A load runs
//
//   bridge scene --> read --> wait for activation or cancel --> activate --> loaded --> initialized, or cancelled

#include <deque>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Loads the assets of one scene. It stands beside the app core, since it begins before its scene is there.
class SceneAssetsLoader : public Component {
 public:
  Task<> LoadAsync();  // also when it is loaded already
  Task<> Unload();
  bool IsDone() const { return m_loaded; }
  virtual Task<> OnSceneLoaded();  // once the scene is active

 protected:
  virtual Task<> InternalLoad() = 0;
  virtual Task<> InternalUnload() = 0;

 private:
  bool m_loaded = false;
};

// All but the address may be empty.
struct LoadSceneParameters {
  std::string sceneAddress;
  std::string fallbackSceneAddress = {};  // when the scene is not wholly on the device
  engine::SceneMode loadSceneMode = engine::SceneMode::Single;
  std::function<bool()> activateCondition = {};
  std::function<bool()> cancelCondition = {};  // a cancelled scene is activated all the same
  std::function<Task<>()> onSceneLoaded = {};
  std::function<void()> onSceneInitialized = {};
  std::function<void()> onSceneLoadedAfterCancel = {};
  std::function<void()> onFailed = {};
};

class SceneLoader : public base::Lifetime {
 public:
  SceneLoader(std::string mainMenuScene, std::string bridgeScene)
      : m_mainMenuScene(std::move(mainMenuScene)), m_bridgeScene(std::move(bridgeScene)) {}
  ~SceneLoader();

  void ReadMainMenuAhead();  // its next load finds the scene read

  // A request for the scene that was loaded last is dropped, unless that is the main menu.
  void LoadScene(LoadSceneParameters request);
  bool IsSceneBeingLoaded() const { return m_draining; }
  int SceneQueueCount() const { return static_cast<int>(m_loadSceneQueue.size()); }

 private:
  Task<> Drain();
  Task<> LoadSceneAsync(LoadSceneParameters request);
  Task<engine::SceneLoad> Read(LoadSceneParameters request);
  Task<> Activate(LoadSceneParameters request, engine::SceneLoad scene);

  const std::string m_mainMenuScene, m_bridgeScene;
  std::deque<LoadSceneParameters> m_loadSceneQueue;
  std::string m_lastLoadedSceneAddress;
  std::optional<engine::SceneLoad> m_menuReadAhead;
  bool m_draining = false;
};

}  // namespace Kalvon::ZarnVorda
