#include "platform/simulation/assets.h"

#include <fmt/core.h>

#include <algorithm>
#include <unordered_map>

#include "platform/simulation/log.h"

namespace simulation {
namespace {

struct Content {
  std::vector<std::shared_ptr<Asset>> numbered;
  std::unordered_map<std::string_view, Asset*> byGuid;
};
Content& TheContent() {
  static Content content;
  return content;
}

}  // namespace

void AssetDatabase::Init(std::vector<std::shared_ptr<Asset>> numbered) {
  Content& content = TheContent();
  content.byGuid.clear();
  content.numbered = std::move(numbered);
  for (std::size_t id = 0; id < content.numbered.size(); ++id) {
    Asset* asset = content.numbered[id].get();
    if (!asset) continue;
    asset->id = static_cast<std::int32_t>(id);
    if (!asset->guid.empty()) content.byGuid.try_emplace(asset->guid, asset);
  }
  s_assets = content.numbered.data();
  s_count = content.numbered.size();
  ++s_generation;
}

void AssetDatabase::Dispose() { Init({}); }

Asset* AssetDatabase::Find(std::string_view guid) {
  const auto& byGuid = TheContent().byGuid;
  auto found = byGuid.find(guid);
  return found == byGuid.end() ? nullptr : found->second;
}

void AssetTypesDictionary::AddType(Asset* asset) {
  if (asset && !GetAssetObject(asset->GetClass())) m_assets.push_back(asset);
}

Asset* AssetTypesDictionary::GetAssetObject(const AssetClass& assetClass) const {
  auto found = std::ranges::find(m_assets, &assetClass, [](const Asset* asset) { return &asset->GetClass(); });
  return found == m_assets.end() ? nullptr : *found;
}

void detail::ThrowNoAsset(std::string_view className) { throw SimulationError(fmt::format("no {} asset", className)); }

}  // namespace simulation
