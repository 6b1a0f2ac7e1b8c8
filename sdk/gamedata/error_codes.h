/*
 * Numbers the start-up errors so that a log entry can name its cause by a short code.
 */
#pragma once
// The codes that errors of start-up carry in the log: "[CORE_005]".

namespace Kalvon::SDK {

// The values follow from the position, from Default = 0 to BootFailedToProcessGameData = 4 and
// onwards. Inserting or moving an entry renumbers those behind it, so new ones belong at the end.
enum class ErrorCodesCore {
  Default,
  BootCoreInitFailed,
  BootPlatformNotificationsManagerNoHandler,
  PlatformNotificationsConfigNoConfigClass,
  BootFailedToProcessGameData,
  BootFailedToAuthenticate,
  BootFailedToGetUserProfile,
  BootFailedToInitPhoton,
  BootFailedToFindTutorialStep,
  BootCanNotFindTutorialIdInGameData,
  BootFailedToParseVersionFile,
  BootFailedUpdateOfflineModeResponseFiles,
  BootRemoteConfigException,
  BootRemoteConfigMaxTriesReached,
  BootRemoteConfigInvalidConfig,
  BootLoadingUINotFound,
  BootMaintenanceUINotFound,
  BootFailedToInitAdjust,
  BootUndefinedBundlesLabel,
  BootAssetBundlesKeyStringEmpty,
  BootWaitingForOpponentUINotFound,
  BootFailedRetrieveAttributionAdjustID,
  TestError,
  ChecksumError,
  CriticalMemoryError,
  FireBaseInitError,
};

}  // namespace Kalvon::SDK
