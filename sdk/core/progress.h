#pragma once
// How far the app has come. Loading screens show it, and the log tells the path of each run by it.

namespace Kalvon::SDK {

// The numbers are shown as percentages.
enum class ProgressStage {
  Idle = 0,
  Boot_Startup = 1,
  Boot_InvalidConfig = 6,
  Clan_JoinRequest = 19,
  Match_Init = 20,
  Match_Requested = 21,
  Match_RequestCancelled = 22,
  Match_RematchRequested = 23,
  Match_RematchReceived = 24,
  Match_PrepareRematch = 25,
  Match_UnableFindRematchOpponent = 26,
  Match_AllOpponentDisconnected = 27,
  Match_WarmUp = 33,
  Match_CancelDuringWarmUp = 34,
  Match_AbortError = 36,
  Match_Finished = 37,
  Match_Rewards = 38,
  Match_Exited = 39,
  Boot_StoreUpdater = 42,
  Boot_InitAnalytics = 43,
  Boot_CreateObjects = 44,
  Boot_Authenticate = 45,
  Boot_InitExperiments = 46,
  Boot_InitPlayer = 47,
  Boot_GetTitleData = 48,
  Boot_LoadSupportLinks = 49,
  Boot_ConnectionMonitor = 50,
  Boot_StoreData = 51,
  Boot_CardDefinitions = 52,
  Boot_TutorialManager = 53,
  Boot_InitClan = 54,
  Boot_UserUpdateData = 55,
  Boot_CheckDeprecatedCards = 56,
  Boot_DeprecatedRequestPlayerProfile = 57,
  Boot_LoadTutorialStatus = 58,
  Boot_WaitClockAndClan = 59,
  Boot_Achievements = 60,
  Boot_DonationsListener = 61,
  Boot_LeaderboardManagement = 62,
  Boot_LeaderboardClient = 63,
  Boot_WaitNews = 69,
  Boot_InitDivisions = 70,
  Boot_InitFinishedEvent = 71,
  Boot_CoreBuildersCustomization = 72,
  Boot_PlatformNotifications = 73,
  Boot_NotificationTracker = 74,
  Boot_RegisterHomeBannerEvents = 75,
  Boot_CheckRejoinMatch = 76,
  Boot_RejoinMatch = 77,
  Boot_GooglePlay = 79,
  Boot_WaitLoadAssets = 80,
  Boot_WaitRejoinMatch = 81,
  Boot_LoadMainMenu = 82,
  Boot_Completed = 83,
  Scene_LoadStart = 84,
  Scene_LoadEnd = 90,
  Scene_WaitActivateCondition = 91,
  Match_Playing = 92,
  Scene_LoadCancelActivate = 93,
  Scene_LoadFailed = 94,
  Scene_Activate = 95,
  Scene_ActivateOk = 96,
  Scene_OnLoadedOk = 97,
  Scene_OnSceneInitialized = 98,
  Shutdown_Start = 99,
  Shutdown_End = 100,
};

enum class AssetLoaderProgressStage {
  Idle = 0,
  WaitBundlesCache = 1,
  DownloadBundlesStart = 2,
  DownloadBundlesFailed = 99,
  DownloadBundlesEnd = 100,
  PreloadAssetsStart = 0,
  PreloadAssetsEnd = 100,
};

// It belongs to the run, which begins before the first core and goes on between two. Core offers it under its own name.
class CoreProgress {
 public:
  static ProgressStage ProgressStatus();
  static int ProgressPercentage();
  static void SetProgressStatus(ProgressStage stage);
  // A share from 0 to 1 of the way between two stages; the stage stays.
  static void SetProgressPercentage(float percentage, ProgressStage startStage, ProgressStage endStage);

  static AssetLoaderProgressStage AssetLoaderProgressStatus();
  static int AssetLoaderProgressPercentage();
  static void SetAssetLoaderProgressStatus(AssetLoaderProgressStage stage);
  static void SetAssetLoaderProgressPercentage(float percentage, AssetLoaderProgressStage startStage,
                                               AssetLoaderProgressStage endStage);

  static int GetProgressPercentage(float percentage, int startPercentage, int endPercentage);

 protected:
  static void SetProgressStatusSilently(ProgressStage stage);
};

}  // namespace Kalvon::SDK
