#pragma once
// Content by id. A collection is a file of collections/ that names folders, lists entries, or both:
//
//   <SpriteAddressableCollection m_folders="avatars/">        "avatars/avatar1" has the id "avatar1"
//     <m_list m_id="default" m_assetRef="ui/avatar"/>
//   </SpriteAddressableCollection>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class CardAssets : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  engine::Asset<Sprite> uiImage;
};

class UnitAssets : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  engine::Asset<engine::Template> entityPreviewPrefab, entityPrefab;
};

// Its entries are loaded on request, and found only while they are loaded.
class IdAddressableCollection : public engine::DataAsset {
 public:
  struct Entry {
    RECORD(m_id, m_assetRef);
    std::string m_id;
    engine::ContentRef<void> m_assetRef;
  };

  void Describe(engine::Fields& fields) override {
    fields("m_folders, m_idPrefix, m_list", m_folders, m_idPrefix, m_list);
  }
  void OnLoaded() override;

  const std::vector<Entry>& Entries() const { return m_list; }  // the listed ones, then those of the folders
  bool Contains(std::string_view id) const { return m_indexes.contains(id); }
  std::string GetAssetReference(std::string_view id) const;  // the address; an unknown id is an error in the log
  int LoadedAssetsCount() const;                             // -1 before the first load or release

  // All loads of one call run side by side. Unknown ids are passed over, failed ones stay unloaded.
  Task<> LoadEntries(std::vector<std::string> ids);
  Task<> LoadEntriesById(std::string id);
  Task<> LoadEntriesByIdx(std::vector<int> idxs);
  Task<> LoadAllEntries();
  int ReleaseEntries(const std::vector<std::string>& ids);  // how many were loaded
  int ReleaseAllLoadedEntries();

 protected:
  using Loaded = std::shared_ptr<void>;

  explicit IdAddressableCollection(const engine::AssetType& fileType) : m_fileType(fileType) {}
  virtual Loaded EntryOf(Loaded file) const { return file; }
  Loaded Find(std::string_view id) const;
  Loaded Find(int idx) const;

 private:
  const engine::AssetType& m_fileType;
  std::vector<std::string> m_folders;  // beginnings of addresses
  std::string m_idPrefix;              // what their files have before the id
  std::vector<Entry> m_list;
  std::map<std::string, std::size_t, std::less<>> m_indexes;
  std::vector<Loaded> m_loadedEntries;  // by index
  std::vector<std::size_t> m_loadOrder;
  bool m_used = false;
};

template <class V, class File = V>
class AddressableCollectionOf : public IdAddressableCollection {
 public:
  AddressableCollectionOf() : IdAddressableCollection(engine::AssetTypeOf<File>()) {}

  // Null for what is unknown or not loaded. The number counts the loaded ones, in the order in which they came.
  engine::Asset<V> GetAsset(std::string_view id) const { return std::static_pointer_cast<V>(Find(id)); }
  engine::Asset<V> GetAsset(int idx) const { return std::static_pointer_cast<V>(Find(idx)); }
};

class SpriteAddressableCollection : public AddressableCollectionOf<Sprite> {
  DECLARE_FIELDS();
};

class GameObjectAddressableCollection : public AddressableCollectionOf<engine::Template> {
  DECLARE_FIELDS();
};

class UnitAssetsAddressableCollection : public AddressableCollectionOf<UnitAssets> {
  DECLARE_FIELDS();
};

// A card's record holds nothing but its picture, so the entries name the pictures.
class CardAssetsAddressableCollection : public AddressableCollectionOf<CardAssets, Sprite> {
  DECLARE_FIELDS();
  Loaded EntryOf(Loaded file) const override;
};

void ReportUnfitAsset(std::string_view id, std::string_view expected, const engine::DataAsset* found);

// The asset as a T. One that is missing or of another class is an error in the log.
template <class T>
engine::Asset<T> AssetAs(std::string_view id, const engine::Asset<engine::DataAsset>& asset) {
  engine::Asset<T> fitting = std::dynamic_pointer_cast<T>(asset);
  if (!fitting) ReportUnfitAsset(id, base::TypeName<T>(), asset.get());
  return fitting;
}

// The authored records of the match.
class AssetBaseAddressableCollection : public AddressableCollectionOf<engine::DataAsset> {
  DECLARE_FIELDS();

 public:
  template <class T>
  engine::Asset<T> FindAsset(std::string_view id) const {
    return AssetAs<T>(id, GetAsset(id));
  }
};

// Its entries come with it.
template <class T>
class IdCollection : public engine::DataAsset {
 public:
  struct IdValue {
    RECORD(m_id, m_asset);
    std::string m_id;
    engine::Asset<T> m_asset;
  };

  void Describe(engine::Fields& fields) override { fields("m_list", m_list); }

  const std::vector<IdValue>& Entities() const { return m_list; }
  engine::Asset<T> GetAsset(std::string_view id) const {
    if (id.empty()) {
      Logger::Log("Can't find null index in dictionary!");
      return nullptr;
    }
    auto found = std::ranges::find(m_list, id, &IdValue::m_id);
    if (found != m_list.end()) return found->m_asset;
    Logger::LogError("Entity Asset not found id: {}", id);
    return nullptr;
  }

 private:
  std::vector<IdValue> m_list;
};

class CardAssetsCollection : public IdCollection<CardAssets> {
  DECLARE_FIELDS();
};

class UnitAssetsCollection : public IdCollection<UnitAssets> {
  DECLARE_FIELDS();
};

class QuantumAssetsCollection : public IdCollection<engine::DataAsset> {
  DECLARE_FIELDS();

 public:
  template <class T>
  engine::Asset<T> FindAsset(std::string_view id) const {
    return AssetAs<T>(id, GetAsset(id));
  }
};

class SpritesCollection : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  engine::Asset<Sprite> GetSprite(const std::string& id) const;  // null for an unknown id

 private:
  std::map<std::string, engine::Asset<Sprite>> m_spriteMap;
};

}  // namespace Kalvon::ZarnVorda
