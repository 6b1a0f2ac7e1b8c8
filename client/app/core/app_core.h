#pragma once
// The one object that lives from the first frame until the app ends or is reset. It starts and ticks the SDK, changes
// the scenes, answers trouble with its screen, and holds what every screen looks up.
//
//   start-up road --> main menu <--> match scene          ResetGame: everything ends, and the first scene begins anew
//         '--> upgrade prompt, maintenance, ban, failure

#include "client/app/content/id_collections.h"
#include "client/app/core/singleton.h"
#include "client/app/scenes/match_scenes.h"

namespace services {
class Services;
}

namespace Kalvon::SDK {
class AppLaunchSettings;
class BasicUserProfile;
struct CardGameData;
class CardTemplate;
class Clan;
class CoreConfig;
class CoreStoreItem;
class GameStateBuilder;
class MaintenanceConfig;
enum class ResponseCode : std::int32_t;
struct UserStatusOnline;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class AnalyticsSenders;
class DeepLinkController;
class InitAssetsLoader;
class LoadingUI;
class MaintenanceBaseUI;
class MatchSceneFlow;
class PushNotifications;
class SceneAssetsLoader;
class SceneLoader;
class StartUpRoad;
class UnityLoggerListener;
class WaitingOpponentUI;

class UnityCore : public MonoSingleton<UnityCore> {
 public:
  enum class UnlockThesholdsFeature {
    Leaderboards,
    Store,
    Events,
    Leagues,
    Friends,
    Achievements,
    Custom,
    DailyChallenges,
    DeckSlot,
    Divisions,
    TimedLogin,
  };
  using BanDetails = std::vector<std::pair<std::string, std::vector<std::string>>>;

  UnityCore();
  ~UnityCore() override;
  void Describe(engine::Fields& fields) override;

  // ---- Life (app_core.cpp)

  void InitUnityCore();       // begins the start-up road
  static Task<> ResetGame();  // nothing while one is running

  bool Initialized() const { return m_initOk; }  // the SDK is ticked
  bool AssetsLoaded() const { return m_assetsLoaded; }
  static std::int64_t TickCount();
  static services::Services& Services();         // also before there is a core
  static SDK::CoreConfig* SelectedCoreConfig();  // null until start-up has one
  static bool ShowDebugOptions();
  const std::string& RemoteConfigTag() const { return m_remoteConfigTag; }
  const std::string& DeviceId() const { return m_deviceIdOverride; }  // it signs in: show only ShortDeviceId
  SDK::AppLaunchSettings* LaunchSettings() const;

  bool TriggerInitFailure = false;
  bool UseDeltaTimeOnUpdate = false;

  Event<> OnUpdate;  // before each tick of the SDK
  Event<> BeforeResetGame;
  Event<const base::Value&> OnRemoteSettings;
  Event<SDK::GameStateBuilder&> SetupGameStateBuilder;
  Event<const SDK::CoreConfig&> OnCoreInitializationStarting;

  // ---- Scenes (scenes/menu_loading.cpp, scenes/match_scene_flow.cpp)

  Task<> LoadMainMenuScene(std::function<void()> onInitialized = {});
  void LoadSceneWithUnloadBridge(std::function<void()> onSceneInitialized);
  bool MainMenuLoadedOnce() const { return m_mainMenuLoadedOnce; }
  bool MainMenuBeingLoaded() const { return m_mainMenuBeingLoaded; }
  static bool IsLoadingScene();
  ZarnVorda::SceneLoader* SceneLoader() const { return m_sceneLoader.get(); }
  SceneAssetsLoader* MainMenuSceneAssetsLoader() const { return m_mainMenuSceneAssetsLoader.Get(); }
  SceneAssetsLoader* MatchSceneAssetsLoader() const { return m_matchSceneAssetsLoader.Get(); }
  const MatchScenesCollection& MatchScenes() const { return m_matchScenes; }

  std::string OverrideScene;  // for the next match only
  std::function<std::string(const std::string& matchTypeId, const std::string& stadiumId)> GetMatchScene;

  Event<bool> OnMainMenuLoaded;  // true the first time; these three come in this order
  Event<> OnFirstMainMenuInitialization;
  Event<bool> OnMainMenuInitialized;
  Event<> BeforeLoadingMatchScene;
  Event<> OnMatchSceneInitialized;

  // The SDK's match events, for screens that are older than the core. Nobody ends the subscriptions of others.
  Event<> PrepareRematch, MatchRequested, Matchmaking, MatchFound, MatchJoinedRoom, MatchTeamsReady,
      MatchPlayerCustomData, MatchWarmUp, MatchPlaying, MatchPlayersSynchronized, CancelMatchDuringWarmUp,
      MatchReconnect;
  Event<const base::Value&> MatchAttributes;

  // ---- Screens and services that come with the start; null until then

  ZarnVorda::LoadingUI* LoadingUI() const;
  MaintenanceBaseUI* MaintenanceUI() const;
  ZarnVorda::WaitingOpponentUI* WaitingOpponentUI() const;
  ZarnVorda::DeepLinkController* DeepLinkController() const { return m_deepLinkController.get(); }
  void PreRateApp(std::function<void()> onClosed = {});

  bool NotificationsAutoBadging() const { return m_autoBadging; }
  int NotificationsOperatingMode() const { return m_operatingMode; }

  // ---- Trouble (trouble_handlers.cpp)

  void OnCoreInitializationFailed();
  void OnCoreEndpointFailed(const std::string& service, const std::string& endpoint);
  void IgnoreCoreEndpointFailure();
  void AccountBanned(const BanDetails& details);
  void MaintenanceModeStartEvent(const SDK::MaintenanceConfig& maintenanceConfig);
  bool IsCloseToBeginMaintenanceMode(bool isGeneral) const;
  void MaintenanceModeShow();
  void ShowIsCloseToBeginMaintenanceMode();

  // ---- Collections (content/app_collections.cpp); null until they are loaded

  CardAssetsAddressableCollection* CardAssets() const { return m_cardAssets.get(); }
  SpriteAddressableCollection* SpriteCollection() const { return m_sprites.get(); }
  SpriteAddressableCollection* ProfileAvatarCollection() const { return m_profileAvatars.get(); }
  SpriteAddressableCollection* ClanAvatarCollection() const { return m_clanAvatars.get(); }
  UnitAssetsAddressableCollection* UnitAssetsCollection() const { return m_unitAssets.get(); }
  GameObjectAddressableCollection* EmotesCollection() const { return m_emotes.get(); }
  AssetBaseAddressableCollection* QuantumAssets() const { return m_quantumAssets.get(); }
  GameObjectAddressableCollection* QuantumNonCardsPrefabs() const { return m_quantumNonCardsPrefabs.get(); }
  GameObjectAddressableCollection* UICollection() const { return m_uiAssets.get(); }
  SpriteAddressableCollection* TagCollection() const { return m_tags.get(); }
  SpriteAddressableCollection* FavoriteTeamCollection() const { return m_favoriteTeams.get(); }

  // ---- Lookups (lookups.cpp)

  // The key itself when it has no translation; with a warning when it is a term ("Category/term") and no plain text.
  static std::string GetTranslationOrDefault(std::string_view key);
  static std::string GetTranslation(const SDK::CoreStoreItem& item, std::string_view keyAdditional = {});
  static std::string GetCardLabelLocalized(const SDK::CardTemplate& card);
  static std::string GetCardLabelLocalized(const SDK::CardGameData& card);
  static std::string GetCardLabelLocalized(std::string_view key);
  static std::string GetTrainingCampLabelLocalized(std::string_view key);
  static std::string GetCurrentLanguageCode();
  std::function<std::string(std::string_view)> GetCardLabelFunc;

  engine::Asset<ZarnVorda::CardAssets> GetCardAssets(const SDK::CardTemplate& card) const;
  engine::Asset<Sprite> GetClanIcon(const SDK::Clan* clan) const;
  engine::Asset<Sprite> GetProfileIcon(const SDK::BasicUserProfile* profile) const;
  engine::Asset<Sprite> GetProfileIcon(std::string_view avatarId) const;
  engine::Asset<Sprite> GetStatusOnlineIcon(const SDK::UserStatusOnline* status) const;
  engine::Asset<Sprite> GetStatusOnlineIcon(const SDK::BasicUserProfile* profile) const;
  const engine::Asset<Sprite>& DefaultClanAvatar() const { return m_defaultClanAvatar; }
  const engine::Asset<Sprite>& DefaultProfileAvatar() const { return m_defaultProfileAvatar; }

  // One call for each id, in their order, unless the owner has ended.
  static Task<> GetUserStatusOnlineAsync(const base::Lifetime& owner, std::vector<std::string> playerIds,
                                         std::function<void(const std::string&, const SDK::UserStatusOnline*)> action);

  // Whether the player has unlocked the feature. If not, the action runs.
  static bool UnlockThresholds(UnlockThesholdsFeature feature, std::string_view custom,
                               const std::function<void()>& action);
  static bool UnlockThresholds(UnlockThesholdsFeature feature, const std::function<void()>& action = {});
  static bool UnlockThresholds(std::string_view custom, const std::function<void()>& action = {});

  static bool HasProfanityWords(SDK::ResponseCode code);
  const std::string& ProfanityFilteringMessage() const { return m_profanityFilteringMessage; }  // a term
  static std::string GetConnectionType();

 private:
  friend class MatchSceneFlow;
  friend class StartUpRoad;
  using Screen = engine::ContentRef<engine::Template>;
  using Collection = engine::ContentRef<IdAddressableCollection>;

  void OnSingletonAwake() override;
  void OnStart() override;
  void OnFrame() override;
  void OnAppFocus(bool gained) override;
  void OnAppPause(bool paused) override;
  void OnSingletonDestroy() override;
  bool CheckRestartFromBackground(bool inBackground);

  Task<Ref<Object>> OpenScreen(Screen screen);  // absent when it cannot be loaded
  Task<> LoadAssets();
  void ReleaseAssets();
  void OnMainMenuSceneInitialized(bool firstTime);

  // Settings.
  std::string m_configTagOverride, m_deviceIdOverride;
  bool m_offlineMode = false, m_backendFileLog = false, m_skipTutorials = false;
  bool m_autoRegisterPushNotifications = true, m_autoBadging = true;
  int m_operatingMode = 1;
  int m_targetFrameRate = 30, m_targetMenuFrameRate = 30;
  std::int64_t m_isCloseToBeginMaintenanceMode = 0, m_isCloseToBeginMaintenanceModeGeneral = 0;  // milliseconds
  std::string m_profanityFilteringMessage;
  std::string m_resetGameSceneName;  // shown while a reset takes the game down; empty: the scene that was there
  SceneAddress m_mainMenuSceneAddress, m_unloadBridgeSceneAddress;
  MatchScenesCollection m_matchScenes;
  float m_matchSceneLoadDelay = 0;
  Ref<SceneAssetsLoader> m_mainMenuSceneAssetsLoader, m_matchSceneAssetsLoader;
  Screen m_matchIngameUIPrefab, m_matchReplayUIPrefab;
  Screen m_invalidConfigPrefab, m_coreInitFailedPrefab, m_backendEndpointIssueUI, m_bannedBaseUIAddress;
  Screen m_loadingUIAddress, m_maintenanceBaseUIAddress, m_waitingOpponentUIAddress, m_startingMatchUIAddress,
      m_connectionMonitorAddress, m_rateAppUIAddress;
  Collection m_cardAssetsCollectionRef, m_spritesCollectionRef, m_profileAvatarCollectionRef, m_clanAvatarCollectionRef,
      m_unitAssetsCollectionRef, m_emotesCollectionRef, m_quantumAssetsCollectionRef, m_quantumNonCardPrefabsRef,
      m_uiAssetsCollectionRef, m_tagCollectionRef, m_favoriteTeamAvatarCollectionRef;
  engine::Asset<Sprite> m_defaultClanAvatar, m_defaultProfileAvatar, m_defaultStatusOnlineSprite,
      m_defaultStatusOfflineSprite;

  // State.
  bool m_initOk = false, m_assetsLoaded = false, m_mainMenuLoadedOnce = false, m_mainMenuBeingLoaded = false;
  bool m_ignoreEndpointFailed = false;
  Ref<Object> m_backendEndpointIssueUIObject;
  double m_backgroundStartTime = 0;
  int m_sleepTimeout = 0;
  std::string m_remoteConfigTag;

  std::unique_ptr<UnityLoggerListener> m_logger;
  std::unique_ptr<InitAssetsLoader> m_initAssetLoader;
  std::unique_ptr<ZarnVorda::SceneLoader> m_sceneLoader;
  std::unique_ptr<StartUpRoad> m_road;
  std::unique_ptr<MatchSceneFlow> m_matchFlow;
  std::unique_ptr<AnalyticsSenders> m_analytics;
  std::shared_ptr<ZarnVorda::DeepLinkController> m_deepLinkController;
  std::shared_ptr<PushNotifications> m_pushNotifications;

  engine::Asset<CardAssetsAddressableCollection> m_cardAssets;
  engine::Asset<SpriteAddressableCollection> m_sprites, m_profileAvatars, m_clanAvatars, m_tags, m_favoriteTeams;
  engine::Asset<UnitAssetsAddressableCollection> m_unitAssets;
  engine::Asset<GameObjectAddressableCollection> m_emotes, m_quantumNonCardsPrefabs, m_uiAssets;
  engine::Asset<AssetBaseAddressableCollection> m_quantumAssets;
};

}  // namespace Kalvon::ZarnVorda
