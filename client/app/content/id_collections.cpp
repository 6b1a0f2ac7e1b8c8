/*
 * Finds content by id and keeps loaded what was asked for. OnLoaded must run first: it settles
 * m_list and gives each id its position there, which m_indexes, m_loadedEntries and m_loadOrder
 * all use. The load calls come down to LoadEntriesByIdx, which fills a slot and notes its position
 * in m_loadOrder; a release undoes both together.
 */
#include "client/app/content/id_collections.h"

#include <numeric>

#include "platform/engine/content/listing.h"
#include "platform/engine/core/module.h"

namespace Kalvon::ZarnVorda {

static bool IsMissingId(std::string_view id) {
  if (id.empty()) Logger::Log("Can't find null id in dictionary!");
  return id.empty();
}

// Listed entries are indexed before the folders are searched, so a listed id wins over a file with
// the same id. A repeated id within the list goes to Fault, while one from a folder is passed
// over.
void IdAddressableCollection::OnLoaded() {
  for (std::size_t i = 0; i < m_list.size(); ++i) {
    if (!m_indexes.try_emplace(m_list[i].m_id, i).second) Fault("the id \"" + m_list[i].m_id + "\" stands twice");
  }
  for (const std::string& folder : m_folders) {
    for (const std::string& address : engine::Content::AddressesFrom(folder, m_fileType)) {
      // Cuts after the folder's last slash: "avatars/" has it at 7, so "avatars/avatar1" is cut at
      // 8. A folder "ui/ava" turns "ui/avatar" into "avatar". Without a slash, npos + 1 wraps to 0
      // and the whole address stays.
      std::string id = address.substr(folder.rfind('/') + 1);
      if (id.starts_with(m_idPrefix)) id.erase(0, m_idPrefix.size());
      if (m_indexes.try_emplace(id, m_list.size()).second) m_list.push_back({id, {address}});
    }
  }
  // Sized only once the list is complete, so that each position in m_list has a slot.
  m_loadedEntries.resize(m_list.size());
}

std::string IdAddressableCollection::GetAssetReference(std::string_view id) const {
  if (IsMissingId(id)) return {};
  auto index = m_indexes.find(id);
  if (index != m_indexes.end()) return m_list[index->second].m_assetRef.address;
  Logger::LogError("Asset Reference not found id: {}", id);
  return {};
}

int IdAddressableCollection::LoadedAssetsCount() const { return m_used ? static_cast<int>(m_loadOrder.size()) : -1; }

IdAddressableCollection::Loaded IdAddressableCollection::Find(std::string_view id) const {
  if (IsMissingId(id)) return nullptr;
  auto index = m_indexes.find(id);
  return index == m_indexes.end() ? nullptr : m_loadedEntries[index->second];
}

// The number is a place in the order of loading, not in m_list. After positions 4 and 2 were
// loaded, 0 finds entry 4; once that is released, 0 finds entry 2.
IdAddressableCollection::Loaded IdAddressableCollection::Find(int idx) const {
  if (idx < 0 || idx >= std::ssize(m_loadOrder)) return nullptr;
  return m_loadedEntries[m_loadOrder[static_cast<std::size_t>(idx)]];
}

Task<> IdAddressableCollection::LoadEntries(std::vector<std::string> ids) {
  std::vector<int> idxs;
  for (const std::string& id : ids) {
    if (auto index = m_indexes.find(id); index != m_indexes.end()) idxs.push_back(static_cast<int>(index->second));
  }
  // Called even when no id was known, which still marks the collection as used: the count then
  // goes from -1 to 0.
  return LoadEntriesByIdx(std::move(idxs));
}

Task<> IdAddressableCollection::LoadEntriesById(std::string id) { return LoadEntries({std::move(id)}); }

Task<> IdAddressableCollection::LoadAllEntries() {
  std::vector<int> idxs(m_list.size());
  std::iota(idxs.begin(), idxs.end(), 0);
  return LoadEntriesByIdx(std::move(idxs));
}

Task<> IdAddressableCollection::LoadEntriesByIdx(std::vector<int> idxs) {
  m_used = true;
  std::vector<std::pair<std::size_t, engine::Load<void>>> loads;
  for (int idx : idxs) {
    const auto index = static_cast<std::size_t>(idx);
    // A negative index has become a huge unsigned number by now, so this one comparison rejects it
    // too.
    if (index >= m_list.size() || m_loadedEntries[index]) continue;
    loads.emplace_back(index, engine::detail::StartLoad(m_fileType, m_list[index].m_assetRef.address, false));
  }
  for (auto& load : loads) {
    // Waits in the order of the request, not of completion, so m_loadOrder doesn't depend on which
    // file of this call arrives first.
    co_await load.second.Wait();
    // Checked again because a repeated index, or another call during the wait, may have filled the
    // slot. A second entry in m_loadOrder would make the count too high.
    if (!load.second.Result() || m_loadedEntries[load.first]) continue;  // it may have been asked for twice
    m_loadedEntries[load.first] = EntryOf(load.second.Result());
    m_loadOrder.push_back(load.first);
  }
}

int IdAddressableCollection::ReleaseEntries(const std::vector<std::string>& ids) {
  m_used |= !ids.empty();
  int released = 0;
  for (const std::string& id : ids) {
    auto index = m_indexes.find(id);
    if (index == m_indexes.end()) continue;
    m_loadedEntries[index->second] = nullptr;
    // Erases nothing for an entry that isn't loaded, so an id given twice counts once. Only the
    // collection's own share is dropped; an asset someone still holds lives on.
    released += static_cast<int>(std::erase(m_loadOrder, index->second));
  }
  return released;
}

int IdAddressableCollection::ReleaseAllLoadedEntries() {
  m_used = true;
  std::ranges::fill(m_loadedEntries, nullptr);
  return static_cast<int>(std::exchange(m_loadOrder, {}).size());
}

DEFINE_FIELDS(CardAssetsAddressableCollection, IdAddressableCollection);

// Runs once per stored load, so those who ask for the card share one record. The cast relies on
// the class being declared with Sprite as its file type.
IdAddressableCollection::Loaded CardAssetsAddressableCollection::EntryOf(Loaded file) const {
  auto assets = std::make_shared<CardAssets>();
  assets->uiImage = std::static_pointer_cast<Sprite>(file);
  return assets;
}

void ReportUnfitAsset(std::string_view id, std::string_view expected, const engine::DataAsset* found) {
  // Must come before the typeid below, which throws on a null pointer.
  if (!found) return Logger::LogError("Could not find {} {} in QuantumAssetsCollection", expected, id);
  Logger::LogError("Wrong tupe of asset {} in QuantumAssetsCollection, expected {} but it's {}", id, expected,
                   engine::ReadableName(typeid(*found)));
}

DEFINE_FIELDS(SpritesCollection, DataAsset, m_spriteMap);

engine::Asset<Sprite> SpritesCollection::GetSprite(const std::string& id) const {
  auto found = m_spriteMap.find(id);
  return found == m_spriteMap.end() ? nullptr : found->second;
}

DEFINE_FIELDS(CardAssets, DataAsset, uiImage);

DEFINE_FIELDS(UnitAssets, DataAsset, entityPreviewPrefab, entityPrefab);

DEFINE_FIELDS(SpriteAddressableCollection, IdAddressableCollection);

DEFINE_FIELDS(GameObjectAddressableCollection, IdAddressableCollection);

DEFINE_FIELDS(UnitAssetsAddressableCollection, IdAddressableCollection);

DEFINE_FIELDS(AssetBaseAddressableCollection, IdAddressableCollection);

DEFINE_FIELDS(CardAssetsCollection, IdCollection);

DEFINE_FIELDS(UnitAssetsCollection, IdCollection);

DEFINE_FIELDS(QuantumAssetsCollection, IdCollection);

}  // namespace Kalvon::ZarnVorda
