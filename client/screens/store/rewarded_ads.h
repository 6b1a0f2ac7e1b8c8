#pragma once
// Clips that earn a reward:
//
//   ShowAd -> started -> watched -> the server's claim -> the reward is shown
//                     '-> skipped, failed or an error -> a message

#include "client/engine.h"
#include "platform/services/device.h"

namespace Kalvon::SDK {
class ItemCollection;
class WatchToEarnCoreController;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

// The ad service, for one who shows ads. It hears only of the ad that it has asked for, and logs what it hears.
class Ads : private services::IRewardedAdsListener {
 public:
  Ads(std::string gameId, bool testMode);
  Ads(const Ads&) = delete;
  ~Ads() override { m_service.RemoveListener(this); }

  virtual bool IsAdReady(const std::string& placementId) const { return m_service.IsReady(placementId); }
  void ShowAd(const std::string& placementId);

  Event<const std::string& /*placement*/> Started, Finished, Skipped, Failed;
  Event<const std::string& /*message*/> Errored;

 protected:
  std::string_view m_failureText = "The ad did not finish due to an error";

 private:
  void OnAdReady(const std::string& placement) override;
  void OnAdStarted(const std::string& placement) override;
  void OnAdFinished(const std::string& placement, std::int32_t result) override;
  void OnAdError(const std::string& text) override;

  services::IRewardedAds& m_service;
  std::optional<std::string> m_showing;
};

// Ready only while there is a reward for this player, and he has clips left.
class WatchToEarnAds : public Ads {
 public:
  WatchToEarnAds(std::string gameId, bool testMode) : Ads(std::move(gameId), testMode) { m_failureText = "Ad failed"; }
  bool IsAdReady(const std::string& placementId) const override;
};

class WatchToEarnAdsController : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(std::unique_ptr<WatchToEarnAds> ads);
  bool IsAdReady(const std::string& placementId) const { return m_ads && m_ads->IsAdReady(placementId); }
  void ShowAd(const std::string& placementId) { m_ads->ShowAd(placementId); }
  void Prompt(const std::string& placementId);  // asks first

  Event<> OnClaimBegins;
  Event<const SDK::ItemCollection&> OnClaimEnds;  // with nothing when it has failed

 private:
  Task<> Claim(std::string placementId);

  std::string m_errorClaimFailedLocalizationKey = "WatchToEarn/claimFailed",
              m_errorAdFailedLocalizationKey = "WatchToEarn/adFailed",
              m_errorAdErroredLocalizationKey = "WatchToEarn/adError",
              m_infoAdSkippedLocalizationKey = "WatchToEarn/adSkipped";
  std::string m_titleWatchToEarnLocalizationKey = "WatchToEarn/promptTitle",
              m_contentPromptLocalizationKey = "WatchToEarn/prompt",
              m_contentNotReadyLocalizationKey = "WatchToEarn/adFailed";
  std::unique_ptr<WatchToEarnAds> m_ads;
  std::shared_ptr<SDK::WatchToEarnCoreController> m_coreController;
};

}  // namespace Kalvon::ZarnVorda
