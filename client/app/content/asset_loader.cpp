/*
 * Gets the content ready at the start of the app: it initialises the content system, downloads
 * bundles by label, adds the localization sources and preloads pictures and templates. The steps
 * report failure by throwing, and a common wrapper repeats a failed step until it succeeds or the
 * app core is gone. Progress goes to SDK::Core along the way. Apart from this sequence, it checks
 * addresses and works out which storage bucket fits the device.
 */
#include "client/app/content/asset_loader.h"

#include "client/app/core/app_core.h"
#include "client/app/core/checkpoint.h"
#include "platform/base/main_queue.h"
#include "platform/engine/input/input.h"
#include "sdk/analytics/app_launch_settings.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/error_codes.h"

namespace Kalvon::ZarnVorda {

using ContentStage = SDK::AssetLoaderProgressStage;

DEFINE_FIELDS(AssetLoader, MonoSingleton, m_minimalBundlesLabel, m_optionalBundlesLabel, m_preloadBundlesLabel,
              m_languageSources, m_assetBundlesKeyString);

// The order matters: labels can be resolved only after initialisation, and localization and
// preloading wait until the minimal bundles are there. Each awaited step holds back the next until
// it has succeeded.
Task<> AssetLoader::InitAssetsAsync() {
  using Step = std::function<Task<>()>;
  // The steps are functions that make tasks, not tasks, because every new attempt needs a fresh
  // one.
  const Step initialise = [this] { return InitAddressablesAsync(); };
  const Step minimal = [this] { return CheckContentUpdateAsync(m_minimalBundlesLabel, "minimal bundles"); };
  const Step optional = [this] { return CheckContentUpdateAsync(m_optionalBundlesLabel, "optional bundles"); };
  const Step languages = [this] { return LoadAllLocalizationAssetsAsync(); };
  const Step preload = [this] { return PreloadAssetsAsync(); };

  co_await RetryUntilSuccessAsync(initialise, "Init Addressables",
                                  "Failed to init addressables. Check possible invalid groups!");
  co_await RetryUntilSuccessAsync(minimal, "Check minimal bundles",
                                  "Failed to check or download updated minimal content.");
  // Not awaited, so optional content doesn't delay the start however often it has to be retried.
  // The coroutine owns copies of the step and the texts and can go on after this function has
  // ended, but the step still uses this object.
  base::Detach(RetryUntilSuccessAsync(optional, "Check optional bundles",
                                      "Failed to check or download updated optional content."));
  if (!m_languageSources.empty()) {
    co_await RetryUntilSuccessAsync(languages, "Loading localization", "Failed to load ingame localization asset.");
  }
  if (!m_preloadBundlesLabel.empty()) {
    co_await RetryUntilSuccessAsync(preload, "Preload assets", "Failed to preload assets");
  }
}

// Gives up the load handles that PreloadAssetsAsync has kept since the start.
void AssetLoader::Shutdown() { m_preloads.clear(); }

// There is no limit to the attempts. The core is checked before each one, and once it is gone the
// exception at the end tells an awaiting caller that the step was never completed.
Task<> AssetLoader::RetryUntilSuccessAsync(std::function<Task<>()> task, std::string statusMsg, std::string errorMsg) {
  Logger::Log("{}", statusMsg);
  // Lives as long as the coroutine, so it spans all attempts and the pauses between them.
  Checkpoint timer(statusMsg);
  for (int attempt = 0; UnityCore::HasInstance(); ++attempt) {
    try {
      co_await task();
      co_return;
    } catch (const std::exception& failure) {
      Logger::LogException(std::current_exception(), "[Attempt #{}] {} {}", attempt, errorMsg, failure.what());
    }
    // Stands behind the handler because co_await is not allowed inside a catch block.
    co_await base::MainQueue::Delay(500);
  }
  throw std::runtime_error("Aborting initialization!" + statusMsg);
}

Task<> AssetLoader::InitAddressablesAsync() { return engine::Content::Initialise().Wait(); }

Task<> AssetLoader::CheckContentUpdateAsync(std::string label, std::string bundlesDesc) {
  // A missing label counts as done: the same empty label would fail on every attempt, and throwing
  // would keep the start waiting forever.
  if (label.empty()) {
    Logger::LogWarning({.context = "Undefined bundles label, can't download any content for " + bundlesDesc}, "{}",
                       base::NameOf(SDK::ErrorCodesCore::BootUndefinedBundlesLabel));
    co_return;
  }
  SDK::Core::SetAssetLoaderProgressStatus(ContentStage::WaitBundlesCache);
  while (!engine::Content::CacheReady()) co_await base::MainQueue::NextFrame();
  auto size = engine::Content::DownloadSize(label);
  co_await size.Wait();
  // No result means that the query failed, and throwing brings a retry. A result of 0 bytes is a
  // success with nothing left to fetch.
  if (!size.Result()) throw std::runtime_error("Failed to get content update size for " + bundlesDesc);
  const std::int64_t bytes = size.Result()->count;
  if (bytes == 0) co_return Logger::Log("Nothing to download for {}", bundlesDesc);
  // The shift divides by 1,048,576 and rounds down: 5,000,000 bytes are logged as 4MB, and less
  // than one megabyte as 0MB.
  Logger::Log("Download size: {} -- {}MB for {}", bytes, bytes >> 20, bundlesDesc);
  co_await Download(label, bundlesDesc);
}

Task<> AssetLoader::Download(std::string label, std::string bundlesDesc) {
  SDK::Core::SetAssetLoaderProgressStatus(ContentStage::DownloadBundlesStart);
  auto download = engine::Content::Download(label);
  auto timer = base::Profiler::BeginTimer("bundle_download_start", true);
  // Polls once per frame. The loop ends on failure as well as on success, so the status has to be
  // examined afterwards.
  for (int logged = 0; !download.Done();) {
    const float share = download.Progress();
    // Squaring makes the logged steps sparse at first: a share of 0.5 gives step 2 and 0.9 gives
    // step 8. A line is written only when the step changes, not in every frame.
    const int step = static_cast<int>(share * share * 10);
    if (std::exchange(logged, step) != step) Logger::Log("downloading assets: {} for {}", share * share, bundlesDesc);
    SDK::Core::SetAssetLoaderProgressPercentage(share, ContentStage::DownloadBundlesStart,
                                                ContentStage::DownloadBundlesEnd);
    co_await base::MainQueue::NextFrame();
  }
  base::Profiler::EndTimer(timer);
  // The core may have gone during the download, or have no launch settings; the measured time is
  // then not passed on.
  if (auto* launch = UnityCore::HasInstance() ? UnityCore::Instance()->LaunchSettings() : nullptr) {
    launch->SetAppLaunchSettingsBundleDownload(*timer);
  }
  // Reported for either outcome; a failure then replaces it with its own stage. The exception
  // makes the wrapper repeat the whole check, beginning with the size, and not just the download.
  SDK::Core::SetAssetLoaderProgressStatus(ContentStage::DownloadBundlesEnd);
  if (download.Status() == engine::LoadStatus::Succeeded) co_return;
  SDK::Core::SetAssetLoaderProgressStatus(ContentStage::DownloadBundlesFailed);
  throw std::runtime_error("Failed to download content update for " + bundlesDesc);
}

Task<> AssetLoader::LoadAllLocalizationAssetsAsync() {
  // The sources load one after another, so they are added in the order of the list. One that can't
  // be loaded ends the step, and its index is in the message.
  for (std::size_t i = 0; i < m_languageSources.size(); ++i) {
    auto load = engine::Content::Get(m_languageSources[i]);
    co_await load.Wait();
    if (!load.Result()) {
      Logger::Log("operation exception: {}", load.Error());
      throw std::runtime_error(fmt::format("Null language source! ID in list: {}", i));
    }
    Logger::Log("Add localization source: {}", load.Result()->name);
    engine::Localization::AddSource(load.Result());
  }
  Logger::Log("{} {}", engine::Localization::Language(), engine::Localization::Code());
  // Once at the end, when the labels can draw on all the sources.
  engine::Localization::RenewLabels();
}

// Pictures and templates: whoever asks for one later finds it read.
Task<> AssetLoader::PreloadAssetsAsync() {
  SDK::Core::SetAssetLoaderProgressStatus(ContentStage::PreloadAssetsStart);
  auto locations = engine::Content::Locations(m_preloadBundlesLabel);
  co_await locations.Wait();
  Logger::Log("Preload assets for label: {}", m_preloadBundlesLabel);
  base::Profiler::BeginTimer("preload_addressable_start", true);
  // A repeated attempt starts from an empty list, so that old handles don't count in the share
  // below.
  m_preloads.clear();
  for (const engine::Location& location : *locations.Result()) {
    // Every kind other than a picture is loaded as a template, so the preload label should mark
    // nothing else.
    const bool isPicture = location.kind == "Picture";
    const auto& type = isPicture ? engine::AssetTypeOf<Sprite>() : engine::AssetTypeOf<engine::Template>();
    // All loads start here without waiting for each other, and the list keeps their handles after
    // they are done.
    m_preloads.emplace_back(engine::detail::StartLoad(type, location.address, false));
  }
  const auto waiting = [this] { return std::ranges::count_if(m_preloads, [](auto& load) { return !load.Done(); }); };
  // The loop ends when no load is pending. With 20 loads and 5 pending the share is 0.75 and the
  // step 7. An empty list has nothing pending, so the division by its size is not reached.
  for (int logged = 0; const std::ptrdiff_t rest = waiting();) {  // one that fails holds nothing up
    const float share = 1 - static_cast<float>(rest) / static_cast<float>(m_preloads.size());
    const int step = static_cast<int>(share * 10);
    if (std::exchange(logged, step) != step) Logger::Log("preloading assets: {}", share);
    SDK::Core::SetAssetLoaderProgressPercentage(share, ContentStage::PreloadAssetsStart,
                                                ContentStage::PreloadAssetsEnd);
    co_await base::MainQueue::NextFrame();
  }
  Logger::Log("Preload DONE!");
  SDK::Core::SetAssetLoaderProgressStatus(ContentStage::PreloadAssetsEnd);
}

// Asks only for locations and loads nothing. A failed query and an empty answer both give false,
// and the logged status tells them apart.
Task<bool> AssetLoader::ValidateAddress(std::string address) {
  auto locations = engine::Content::Locations(address);
  co_await locations.Wait();
  if (locations.Result() && !locations.Result()->empty()) co_return true;
  Logger::Log("$Cant find resource locations for address:{} status:{} count:0", address,
              base::NameOf(locations.Status()));
  co_return false;
}

SDK::QualitySettings AssetLoader::GetQuality() {
  using engine::Screen;
  // Takes the height in portrait and the width otherwise. A portrait screen of 1080 by 1920 counts
  // as 1920 and gets HD, as does a length of exactly 1080; 960 gets SD.
  const int length = Screen::Current() == Screen::Orientation::Portrait ? Screen::Height() : Screen::Width();
  return length < 1080 ? SDK::QualitySettings::SD : SDK::QualitySettings::HD;
}

// Fills the platform and the name of the quality into the configured template. An empty template
// is logged as an error but doesn't stop the call, so the caller still gets a string.
std::string AssetLoader::GetAssetsBucketKey() const {
  if (m_assetBundlesKeyString.empty()) {
    Logger::LogError(SDK::ErrorCodesCore::BootAssetBundlesKeyStringEmpty,
                     "AssetBundlesKeyString is empty, cannot load asset bundle configs!");
  }
  return base::Replace(base::Replace(m_assetBundlesKeyString, "{platform}", "android"), "{quality}",
                       base::NameOf(GetQuality()));
}

// Null when no core config is selected or when it has no entry for the key; both are logged with
// the same message. Callers have to check the pointer before using it.
const SDK::AssetBundlesConfig::BucketInfo* AssetLoader::Bucket() const {
  const std::string key = GetAssetsBucketKey();
  const SDK::CoreConfig* config = UnityCore::SelectedCoreConfig();
  const auto* bucket = config ? config->assetBundles.GetBundlesInfo(key) : nullptr;
  if (!bucket) Logger::LogError("Failed to get asset bundles bucket info for key: {}", key);
  return bucket;
}

}  // namespace Kalvon::ZarnVorda
