/*
 * Turns the asset bundle settings into buckets that can be looked up by key, compared and printed.
 * ReadBuckets first brings both accepted forms to one map, which is kept as the source data. The
 * constructor then reads the entries one by one, so a bad one costs only itself.
 */
#include "sdk/core/asset_bundles_config.h"

#include "platform/base/text.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {
namespace {

// The buckets come as a map, or under an older key as the JSON text of one.
Value ReadBuckets(const Value& data) {
  Value buckets;
  if (base::TryGetDictionary(data, "assetbundlesjson", buckets, EOnNotFound::Warning)) return buckets;
  std::string text;
  Read(data, "assetbundles", text, EOnNotFound::Warning);
  if (base::IsBlank(text)) return {};
  try {
    return base::DeserializeDictionary(text);
  } catch (const std::exception&) {
    // Unreadable JSON is logged and treated like missing data, so the config still comes into
    // being, without buckets.
    Logger::LogException(std::current_exception(), "Failed to deserialize asset bundles info");
    return {};
  }
}

}  // namespace

std::optional<AssetBundlesConfig::BucketInfo> AssetBundlesConfig::BucketInfo::CreateFromDict(const Value& dict) {
  BucketInfo bucket;
  // The checks stop at the first failure, so of several missing fields only the first is logged.
  bool whole = dict.IsMap() && Read(dict, "id", bucket.bucketId, EOnNotFound::LogError) &&
               Read(dict, "badge", bucket.badgeName, EOnNotFound::LogError) &&
               Read(dict, "catalog", bucket.catalogName, EOnNotFound::LogError);
  return whole ? std::optional(bucket) : std::nullopt;
}

AssetBundlesConfig::AssetBundlesConfig(const Value& data) : m_sourceData(ReadBuckets(data)) {
  for (const auto& [key, row] : m_sourceData.Entries()) {
    if (std::optional<BucketInfo> bucket = BucketInfo::CreateFromDict(row)) {
      m_buckets.emplace_back(key, std::move(*bucket));
    } else {
      Logger::LogError("Incorrect bucket info for asset bundles key: {}", key);
    }
  }
}

// The pointer leads into this config's own list and must not outlive it; null means the key is
// unknown or its bucket was left out.
const AssetBundlesConfig::BucketInfo* AssetBundlesConfig::GetBundlesInfo(std::string_view bucketKey) const {
  for (const auto& [key, bucket] : m_buckets) {
    if (key == bucketKey) return &bucket;
  }
  return nullptr;
}

// Goes one way only: {a} equals {a, b}, but not the reverse, and a config without buckets equals
// every other.
bool AssetBundlesConfig::Equals(const AssetBundlesConfig& other) const {
  return std::ranges::all_of(m_buckets, [&](const auto& entry) {
    const BucketInfo* counterpart = other.GetBundlesInfo(entry.first);
    return counterpart && *counterpart == entry.second;
  });
}

std::string AssetBundlesConfig::ToString() const {
  std::vector<std::string> lines;
  for (const auto& [key, bucket] : m_buckets) {
    lines.push_back(
        fmt::format("[{}, Id:{} Badge:{} Catalog:{}]", key, bucket.bucketId, bucket.badgeName, bucket.catalogName));
  }
  return fmt::to_string(fmt::join(lines, "\n"));
}

}  // namespace Kalvon::SDK
