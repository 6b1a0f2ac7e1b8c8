#pragma once
// Content by address: loads, labels, packed resources and scenes.
//
//   Content::Get<Sprite>("Cards/card_c1").WhenDone(*this, [this](auto& load) { m_picture->sprite = load.Result(); });
//
// An address is a name in the catalogue, never a path, so it may come from other players. Nothing finishes inside the
// call that asks for it. What was loaded lives as long as somebody holds it, whatever becomes of the load.

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/draw/assets.h"

namespace engine {

enum class LoadStatus { None, Succeeded, Failed };

namespace detail {

// What a load and its handles share.
class LoadState {
 public:
  using Callback = std::function<void(const std::shared_ptr<LoadState>&)>;

  LoadStatus status = LoadStatus::None;
  std::string error;
  std::shared_ptr<void> result;
  bool cancelled = false;
  base::TaskSource<> end;

  void Cancel();
  static void WhenDone(const std::shared_ptr<LoadState>& state, const Lifetime& owner, Callback call);
  static void Finish(const std::shared_ptr<LoadState>& state, std::shared_ptr<void> result, std::string error);

 private:
  std::vector<std::pair<std::weak_ptr<const void>, Callback>> m_calls;
};

}  // namespace detail

// A handle of one load. It may be dropped: the load goes on, and so do its callbacks.
template <class T>
class Load {
 public:
  Load() = default;
  explicit Load(std::shared_ptr<detail::LoadState> state) : m_state(std::move(state)) {}
  Load(Load&&) noexcept = default;
  Load& operator=(Load&&) noexcept = default;

  bool Valid() const { return m_state != nullptr; }
  bool Done() const { return Status() != LoadStatus::None; }
  LoadStatus Status() const { return m_state ? m_state->status : LoadStatus::None; }
  float Progress() const { return Done() ? 1.0f : 0.0f; }
  std::string Error() const { return m_state ? m_state->error : std::string(); }
  Asset<T> Result() const {  // null until it has succeeded
    return m_state ? std::static_pointer_cast<T>(m_state->result) : nullptr;
  }
  Task<> Wait() const { return m_state->end.GetTask(); }  // ends when done, also after a failure
  void WhenDone(const Lifetime& owner, std::function<void(Load<T>&)> call) const {
    detail::LoadState::WhenDone(m_state, owner, [call = std::move(call)](const auto& state) {
      Load<T> load(state);
      call(load);
    });
  }
  void Release() {  // before the end it cancels: nothing is called any more, and who waits ends
    if (m_state && !Done()) m_state->Cancel();
    m_state.reset();
  }

 private:
  std::shared_ptr<detail::LoadState> m_state;
};

struct Location {
  std::string address, kind;
};
struct Bytes {
  std::int64_t count;
};
struct Nothing {};
struct TextFile {
  std::string name, text;
  std::vector<std::byte> bytes;
};

namespace detail {
std::shared_ptr<LoadState> StartLoad(const AssetType& type, std::string address, bool packed);
std::shared_ptr<LoadState> StartLabel(const AssetType& type, std::string label,
                                      std::function<void(std::shared_ptr<void>)> each,
                                      std::function<std::shared_ptr<void>()> all);
std::shared_ptr<void> LoadPacked(const AssetType& type, std::string_view path);
}  // namespace detail

namespace Content {
Load<Nothing> Initialise();
bool CacheReady();
Load<Bytes> DownloadSize(std::string key);  // key: address or label. Everything is on the device already
Load<Nothing> Download(std::string key);
Load<std::vector<Location>> Locations(std::string key);  // empty when nothing has the key

// T: Template, Sprite, Texture, TextFile, a data asset, or what has an asset reader.
template <class T>
Load<T> Get(std::string address) {
  return Load<T>(detail::StartLoad(AssetTypeOf<T>(), std::move(address), false));
}
template <class T>
Load<T> Get(const ContentRef<T>& reference) {
  return Get<T>(reference.address);
}
// Everything with the label; what cannot be read is reported and left out.
template <class T>
Load<std::vector<Asset<T>>> GetAll(std::string label, std::function<void(Asset<T>)> each = {}) {
  auto all = std::make_shared<std::vector<Asset<T>>>();
  auto add = [all, each = std::move(each)](std::shared_ptr<void> loaded) {
    all->push_back(std::static_pointer_cast<T>(std::move(loaded)));
    if (each) each(all->back());
  };
  return Load<std::vector<Asset<T>>>(
      detail::StartLabel(AssetTypeOf<T>(), std::move(label), std::move(add), [all] { return all; }));
}

std::vector<std::string> Check();  // loads everything; one line per fault
}  // namespace Content

// What is packed with the program: the same kinds of files in data/resources/, there before any content is.
template <class T>
Asset<T> Resource(std::string_view path) {
  return std::static_pointer_cast<T>(detail::LoadPacked(AssetTypeOf<T>(), path));
}
template <class T>
Load<T> ResourceAsync(std::string path) {
  return Load<T>(detail::StartLoad(AssetTypeOf<T>(), std::move(path), true));
}

// How files of a further kind are read, such as sounds. Null when the bytes make no sense.
using ReadAsset = std::shared_ptr<void> (*)(std::span<const std::byte> file, std::string name);
bool AddAssetReader(const std::type_info& type, ReadAsset read);

enum class SceneMode { Single, Additive };

// A scene that is read, and then replaces the open ones or comes beside them. No object exists before.
class SceneLoad {
 public:
  struct State;
  explicit SceneLoad(std::shared_ptr<State> state = nullptr) : m_state(std::move(state)) {}

  float Progress() const;
  bool Done() const;  // read; and switched to, unless that waits for Activate()
  LoadStatus Status() const;
  std::string SceneName() const;
  Task<> Wait() const;
  void Activate();  // in the next frame
  bool Activated() const;
  void Release();  // before the switch it cancels

 private:
  std::shared_ptr<State> m_state;
};

namespace Scenes {
SceneLoad Load(std::string address, SceneMode mode = SceneMode::Single, bool activate = true, int priority = 0);
SceneLoad LoadByName(std::string name, SceneMode mode = SceneMode::Single);  // read at once, there in the next frame
SceneLoad LoadByIndex(int index);
std::string ActiveName();
Event<const std::string&, SceneMode>& Loaded();
Event<const std::string&>& ActiveChanged();
}  // namespace Scenes

}  // namespace engine
