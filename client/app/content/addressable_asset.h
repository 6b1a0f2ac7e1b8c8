#pragma once
// Content that a screen loads when it needs it. As members of a component these end with it, and call nothing after.
//
//   m_helmet.Load("TeamHelmets/" + id, [this](engine::Asset<Sprite> sprite) { m_icon->sprite = sprite; });

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

template <class T>
using OnAsset = std::function<void(engine::Asset<T>)>;

class BaseAddressableAsset : public base::Lifetime {
 public:
  virtual ~BaseAddressableAsset() { EndLifetime(); }
  virtual void Unload() = 0;
};

// A slot for one item. Another address replaces it, and a load that is replaced calls nobody.
template <class T>
class AddressableAsset final : public BaseAddressableAsset {
 public:
  // The callback gets null after a failure, and is called at once for what the slot holds already.
  // Without an address nothing happens.
  void Load(std::string address, OnAsset<T> onComplete = {}) {
    base::Detach(LoadAsync(std::move(address), std::move(onComplete)));
  }
  Task<> LoadAsync(std::string address, OnAsset<T> onComplete = {}) {
    if (address.empty()) co_return;
    if (!m_result || address != m_loadedAddress) {
      Unload();
      const int request = m_request;
      engine::Load<T> load = engine::Content::Get<T>(address);
      co_await load.Wait();
      if (request != m_request) co_return;
      m_result = load.Result();
      m_loadedAddress = address;
    }
    if (onComplete) onComplete(m_result);
  }
  void Unload() override {
    ++m_request;
    m_result = nullptr;
  }

  bool IsValid() const { return m_result != nullptr; }
  const engine::Asset<T>& GetResult() const { return m_result; }

 private:
  engine::Asset<T> m_result;
  std::string m_loadedAddress;
  int m_request = 0;
};

// One item with many holders, each of whom unloads once. Who asks while it loads waits for the same load.
template <class T>
class RefAddressableAsset final : public BaseAddressableAsset {
 public:
  explicit RefAddressableAsset(engine::ContentRef<T> address) : m_address(std::move(address)) {}

  void Load(const base::Lifetime& holder, OnAsset<T> onComplete) {
    if (m_address.Valid()) base::Detach(Hold(holder.Token(), std::move(onComplete)));
  }
  void Unload() override {
    if (m_loadCount > 0 && --m_loadCount == 0) m_load = {};
  }

  bool IsValid() const { return m_loadCount > 0; }
  engine::Asset<T> GetResult() const { return m_load.Result(); }

 private:
  Task<> Hold(std::weak_ptr<const void> holder, OnAsset<T> onComplete) {
    while (!GetResult()) {  // a holder who was served first may have let go again
      if (!m_load.Valid() || m_load.Done()) m_load = engine::Content::Get(m_address);
      co_await m_load.Wait();
      if (m_load.Status() == engine::LoadStatus::Failed) break;
    }
    if (holder.expired()) co_return;
    if (GetResult()) ++m_loadCount;
    if (onComplete) onComplete(GetResult());
  }

  engine::ContentRef<T> m_address;
  engine::Load<T> m_load;
  int m_loadCount = 0;
};

// A batch of named items with one callback for all. Its owner calls Update in every frame.
template <class T>
class AddressableAssetList {
 public:
  explicit AddressableAssetList(std::function<void()> onAssetsLoaded = {})
      : m_onAssetsLoaded(std::move(onAssetsLoaded)) {}
  AddressableAssetList(const AddressableAssetList&) = delete;

  void AddAssetToLoad(const std::string& assetName, const std::string& assetPrefix, const std::string& assetSuffix) {
    m_assetsToLoad.try_emplace(assetName, assetPrefix + assetName + assetSuffix);
  }
  void StartLoad() { m_state = State::Initialize; }
  bool LoadComplete() const { return m_state == State::Loaded; }  // from the callback until the next Update

  void Update() {
    if (m_state == State::Initialize) {
      Unload();
      for (const auto& [name, address] : m_assetsToLoad) {
        m_slots[name].Load(address, [this, name = name](engine::Asset<T> item) { OnAssetLoaded(name, item); });
      }
      m_state = State::Loading;
    } else if (m_state == State::Loading && m_finished == m_slots.size()) {
      if (m_onAssetsLoaded) m_onAssetsLoaded();
      m_state = State::Loaded;
    } else if (m_state == State::Loaded) {
      m_state = State::Idle;
    }
  }

  engine::Asset<T> TryGetAsset(const std::string& assetName) const {  // null is an error in the log
    auto slot = m_slots.find(assetName);
    if (slot != m_slots.end() && slot->second.IsValid()) return slot->second.GetResult();
    Logger::LogError("[Addressable Asset List] asset {} not found", assetName);
    return nullptr;
  }

  void Unload() {
    m_slots.clear();
    m_finished = 0;
  }
  void Reset() {
    m_assetsToLoad.clear();
    m_state = State::Idle;
    Unload();
  }

 private:
  enum class State { Idle, Initialize, Loading, Loaded };

  void OnAssetLoaded(const std::string& name, const engine::Asset<T>& item) {
    ++m_finished;
    if (!item) Logger::LogError("[Addressable Asset List] Failed to load asset {}", name);
  }

  std::map<std::string, std::string> m_assetsToLoad;
  std::map<std::string, AddressableAsset<T>> m_slots;
  std::size_t m_finished = 0;
  State m_state = State::Idle;
  std::function<void()> m_onAssetsLoaded;
};

// Everything that has one of some labels, by name. It loads once, at the first request.
template <class T>
class AddressableDictionary : public base::Lifetime {
 public:
  RECORD(m_labels);

  void LoadAssets() {
    if (std::exchange(m_loadStart, true)) return;
    for (const std::string& label : m_labels) {
      m_loads.push_back(engine::Content::GetAll<T>(label, [this, life = Token()](engine::Asset<T> asset) {
        if (!life.expired()) AddAsset(asset->name, asset);
      }));
    }
  }
  void AddAsset(const std::string& assetName, engine::Asset<T> asset) {
    if (m_loadedAssets.try_emplace(assetName, std::move(asset)).second) return;
    Logger::LogWarning("[Addressable Dictionary] there are two assets named {}", assetName);
  }

  // At once when it is there. For a name that no label holds nobody is called.
  void GetAsset(const base::Lifetime& owner, std::string assetName, OnAsset<T> onComplete) {
    LoadAssets();
    base::Detach(Deliver(owner.Token(), std::move(assetName), std::move(onComplete)));
  }

  void ReleaseAssets() {
    RenewLifetime();
    m_loads.clear();
    m_loadedAssets.clear();
  }

  std::vector<std::string> m_labels;

 private:
  Task<> Deliver(std::weak_ptr<const void> owner, std::string assetName, OnAsset<T> onComplete) {
    for (std::size_t i = 0; i < m_loads.size() && !m_loadedAssets.contains(assetName); ++i) co_await m_loads[i].Wait();
    auto found = m_loadedAssets.find(assetName);
    if (found != m_loadedAssets.end() && !owner.expired()) onComplete(found->second);
  }

  std::vector<engine::Load<std::vector<engine::Asset<T>>>> m_loads;
  std::map<std::string, engine::Asset<T>> m_loadedAssets;
  bool m_loadStart = false;
};

}  // namespace Kalvon::ZarnVorda
