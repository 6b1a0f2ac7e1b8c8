/*
 * Declares the engine module behind loads and scenes, and the state that a SceneLoad handle shares
 * with it. Loads run as tasks that hold a shared state of their own, so a handle may go first; on
 * the way they pass Wait() and, while loads are held, m_held. Scene states to be switched to queue
 * up in m_due. One system is reachable at a time, through Get() or Find().
 */
#pragma once
// The content of the running engine: its tables, running loads and scene switches. For the engine's own use.

#include <deque>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "platform/engine/content/asset_store.h"
#include "platform/engine/content/content.h"
#include "platform/engine/core/module.h"

namespace engine {

struct SceneLoad::State {
  std::string name;
  SceneMode mode = SceneMode::Single;
  bool activate = true, activated = false, cancelled = false;
  LoadStatus status = LoadStatus::None;
  bool fog = false;
  std::vector<std::unique_ptr<Object>> objects;  // until they stand in the scene
  base::TaskSource<> end;
};

class ContentSystem final : public Module, public Lifetime {
 public:
  explicit ContentSystem(const Options& options);
  ~ContentSystem() override;
  static ContentSystem& Get();  // throws when no engine runs
  static ContentSystem* Find();

  AssetStore& Store();      // data/content/
  AssetStore& Resources();  // data/resources/

  Task<> Run(std::shared_ptr<detail::LoadState> state, const AssetType& type, std::string address, bool packed);
  Task<> RunLabel(std::shared_ptr<detail::LoadState> state, const AssetType& type, std::string label,
                  std::function<void(std::shared_ptr<void>)> each, std::function<std::shared_ptr<void>()> all);
  Task<> Answer(std::shared_ptr<detail::LoadState> state, std::shared_ptr<void> result);  // known already
  Task<> RunScene(std::shared_ptr<SceneLoad::State> state, std::string address);
  void ReadScene(const std::shared_ptr<SceneLoad::State>& state, const ContentFile& file);
  // Queues the state and returns; no scene changes inside this call.
  void Switch(std::shared_ptr<SceneLoad::State> state) { m_due.push_back(std::move(state)); }

  // Tests decide when loads end, and how.
  void HoldLoads(bool hold);
  bool FinishLoad(std::string_view address, bool succeed);

  Event<const std::string&, SceneMode> sceneLoaded;
  Event<const std::string&> activeSceneChanged;

 private:
  void Begin() override;
  void Run(FrameStep step) override;
  // The destructor ends the lifetime too, so this may be the first of two calls.
  void Stop() override { EndLifetime(); }
  void SwitchTo(SceneLoad::State& state);
  Task<bool> Wait(std::string address, std::uint64_t frame);  // false: the load shall fail
  Task<bool> Hold(std::string address);
  static Task<std::vector<Asset<Texture>>> ReadAhead(AssetStore& store, std::vector<const ContentFile*> files);
  std::unique_ptr<AssetStore> OpenStore(std::string_view folder, std::string_view catalogue);

  std::filesystem::path m_data;
  // Null until Store() or Resources() is first called.
  std::unique_ptr<AssetStore> m_store, m_resources;
  std::set<std::string> m_reported;
  std::vector<std::shared_ptr<SceneLoad::State>> m_due;
  bool m_hold = false;
  // A load that waits for FinishLoad() or the end of holding. A label load stands here under its
  // label. The value given to go tells it whether to succeed.
  struct Held {
    std::string address;
    base::TaskSource<bool> go;
  };
  std::vector<Held> m_held;
};

}  // namespace engine
