#pragma once
// Brings the content up to date while the SDK starts. A step that fails is repeated until it succeeds.

#include "client/app/core/singleton.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/asset_bundles_config.h"
#include "sdk/core/device_info.h"

namespace Kalvon::ZarnVorda {

class AssetLoader : public MonoSingleton<AssetLoader> {
  DECLARE_FIELDS();

 public:
  Task<> InitAssetsAsync();
  void Shutdown();  // lets go of what was preloaded

  static SDK::QualitySettings GetQuality();
  std::string GetAssetsBucketKey() const;
  const SDK::AssetBundlesConfig::BucketInfo* Bucket() const;  // of this device; none is an error in the log

  static Task<bool> ValidateAddress(std::string address);
  template <class T>
  static Task<engine::Asset<T>> TryLoadAddressable(std::string address, bool validate) {
    bool exists = true;
    if (validate) exists = co_await ValidateAddress(address);
    if (!exists) co_return nullptr;
    engine::Load<T> load = engine::Content::Get<T>(address);
    co_await load.Wait();
    co_return load.Result();
  }

 private:
  Task<> RetryUntilSuccessAsync(std::function<Task<>()> task, std::string statusMsg, std::string errorMsg);
  Task<> InitAddressablesAsync();
  Task<> CheckContentUpdateAsync(std::string label, std::string bundlesDesc);
  Task<> Download(std::string label, std::string bundlesDesc);
  Task<> LoadAllLocalizationAssetsAsync();
  Task<> PreloadAssetsAsync();

  std::string m_minimalBundlesLabel, m_optionalBundlesLabel, m_preloadBundlesLabel;
  std::vector<engine::ContentRef<engine::LanguageSource>> m_languageSources;  // beyond those of languages/
  std::string m_assetBundlesKeyString = "{platform}";

  std::vector<engine::Load<void>> m_preloads;
};

}  // namespace Kalvon::ZarnVorda
