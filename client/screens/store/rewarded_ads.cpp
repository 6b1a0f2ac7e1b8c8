/*
 * Takes a rewarded clip from the request to the granted reward. Ads listens to the ad service,
 * remembers the one placement it is showing and turns the callbacks for it into events.
 * WatchToEarnAds narrows what counts as ready, and the controller subscribes to the events: a
 * finished clip is claimed from the server, the other endings become a message. Initialize must
 * come before ShowAd on the controller, which uses m_ads unchecked.
 */
#include "client/screens/store/rewarded_ads.h"

#include "client/app/core/app_core.h"
#include "client/screens/chests/reward_popups.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/services/services.h"
#include "sdk/store/watch_to_earn_core_controller.h"
#include "sdk/store/watch_to_earn_profile_data.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::int32_t kAdFailed = 0;

void TellAboutClip(const std::string& term) { TellPlayer(ZarnLoc::GetTranslationOrDefault(term)); }

}  // namespace

Ads::Ads(std::string gameId, bool testMode) : m_service(UnityCore::Services().RewardedAds()) {
  // The listener is added before Initialize, so that nothing reported during the start is missed.
  m_service.AddListener(this);
  m_service.Initialize(std::move(gameId), testMode);
}

void Ads::ShowAd(const std::string& placementId) {
  // IsAdReady is virtual, so for WatchToEarnAds this also asks for a reward segment and remaining
  // clips.
  if (!IsAdReady(placementId)) return Logger::Log("Rewarded ad is not ready at the moment! Please try again later!");
  // Set before Show, because OnAdStarted and OnAdFinished drop any placement that is not the one
  // noted here.
  m_showing = placementId;
  m_service.Show(placementId);
}

void Ads::OnAdReady(const std::string& placement) { Logger::Log("Ad is ready: {}", placement); }

void Ads::OnAdStarted(const std::string& placement) {
  if (m_showing != placement) return;
  Logger::Log("Ad started: {}", placement);
  Started.Raise(placement);
}

void Ads::OnAdFinished(const std::string& placement, std::int32_t result) {
  if (m_showing != placement) return;
  // Cleared before the events are raised, so a handler can call ShowAd at once without its new
  // placement being wiped afterwards.
  m_showing.reset();
  switch (result) {
    case services::AdResult::Watched:
      Logger::Log("Ad completed");
      return Finished.Raise(placement);
    case services::AdResult::Skipped:
      Logger::LogWarning("Ad was skipped");
      return Skipped.Raise(placement);
    case kAdFailed:
      Logger::LogError("{}", m_failureText);
      return Failed.Raise(placement);
    default:
      Logger::LogError("Unknown ShowResult value! value={}", result);
  }
}

void Ads::OnAdError(const std::string& text) {
  // The error names no placement, so it counts for whatever is being shown. The exchange tests and
  // clears in one step: an error with no ad under way, or a second one for the same ad, raises
  // nothing.
  if (!std::exchange(m_showing, std::nullopt)) return;
  Logger::LogError("{}", text);
  Errored.Raise(text);
}

bool WatchToEarnAds::IsAdReady(const std::string& placementId) const {
  const SDK::User* user = SDK::User::GetInstance();
  return user && Ads::IsAdReady(placementId) && user->WatchToEarn().HasRewardedSegment(placementId) &&
         user->WatchToEarn().HasRemainingAds(placementId);
}

DEFINE_FIELDS(WatchToEarnAdsController, Component, m_errorClaimFailedLocalizationKey, m_errorAdFailedLocalizationKey,
              m_errorAdErroredLocalizationKey, m_infoAdSkippedLocalizationKey, m_titleWatchToEarnLocalizationKey,
              m_contentPromptLocalizationKey, m_contentNotReadyLocalizationKey);

void WatchToEarnAdsController::Initialize(std::unique_ptr<WatchToEarnAds> ads) {
  // The core controller is made once and kept when Initialize is called again with other ads.
  if (!m_coreController) m_coreController = std::make_shared<SDK::WatchToEarnCoreController>(SDK::RunningCore());
  m_ads = std::move(ads);
  m_ads->Started.Add(*this, [this](const std::string& placement) {
    Logger::Log("WatchToEarnAdsController: Ad started: {}", placement);
    m_coreController->HandleAdStarted(placement);
  });
  m_ads->Finished.Add(*this, [this](const std::string& placement) { base::Detach(Claim(placement)); });
  m_ads->Skipped.Add(*this, [this](const std::string&) {
    Logger::LogWarning("WatchToEarnAdsController: Ad was skipped");
    TellAboutClip(m_infoAdSkippedLocalizationKey);
  });
  m_ads->Failed.Add(*this, [this](const std::string&) {
    Logger::LogError("WatchToEarnAdsController: Ad failed");
    TellAboutClip(m_errorAdFailedLocalizationKey);
  });
  m_ads->Errored.Add(*this, [this](const std::string& message) {
    Logger::LogError("WatchToEarnAdsController: Error showing ad: {}", message);
    TellAboutClip(m_errorAdErroredLocalizationKey);
  });
}

// The placement is taken by value, since this coroutine runs detached and outlives the reference
// that the event handed over.
Task<> WatchToEarnAdsController::Claim(std::string placementId) {
  Logger::Log("WatchToEarnAdsController: Ad completed");
  OnClaimBegins.Raise();
  std::optional<SDK::ItemCollection> reward;
  try {
    // The scope ends with the try block, so the waiting popup is released before a message or the
    // result is shown.
    PleaseWaitPopup::Scope waiting;
    reward = co_await m_coreController->HandleAdFinished(placementId);
    reward ? Logger::Log("WatchToEarnAdsController: backend claim successful")
           : Logger::LogError("WatchToEarnAdsController: Error accessing backend");
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "WatchToEarnAdsController: Error accessing backend");
  }
  // An empty answer and an exception both leave the reward unset and so end in the same message.
  if (!reward) TellAboutClip(m_errorClaimFailedLocalizationKey);
  // Raised after a failure too, so that whoever reacted to OnClaimBegins can finish.
  OnClaimEnds.Raise(reward.value_or(SDK::ItemCollection()));
}

void WatchToEarnAdsController::Prompt(const std::string& placementId) {
  const bool isReady = IsAdReady(placementId);
  // The tap may come long after the prompt opened, so the Ref is checked first, and ShowAd tests
  // again whether the ad is ready.
  auto watch = [self = Ref(this), placementId] {
    Ref(RewardPopupUI::Instance())->Hide();
    if (self) self->ShowAd(placementId);
  };
  Ref(RewardPopupUI::Instance())
      ->Show(
          ZarnLoc::GetTranslationOrDefault(m_titleWatchToEarnLocalizationKey),
          ZarnLoc::GetTranslationOrDefault(isReady ? m_contentPromptLocalizationKey : m_contentNotReadyLocalizationKey),
          ZarnLoc::GetTranslationOrDefault(ZarnLoc::kOk), isReady ? std::function<void()>(watch) : nullptr);
}

}  // namespace Kalvon::ZarnVorda
