#pragma once
// Where the content for each platform comes from.

#include "platform/base/value.h"

namespace Kalvon::SDK {

class AssetBundlesConfig {
 public:
  struct BucketInfo {
    std::string bucketId, badgeName, catalogName;

    static std::optional<BucketInfo> CreateFromDict(const base::Value& dict);
    bool operator==(const BucketInfo&) const = default;
  };

  explicit AssetBundlesConfig(const base::Value& data);  // a broken bucket is logged and left out

  const BucketInfo* GetBundlesInfo(std::string_view bucketKey) const;
  const base::Value& SourceData() const { return m_sourceData; }

  bool Equals(const AssetBundlesConfig& other) const;  // also when the other one has more buckets
  std::string ToString() const;

 private:
  base::Value m_sourceData;
  std::vector<std::pair<std::string, BucketInfo>> m_buckets;
};

}  // namespace Kalvon::SDK
