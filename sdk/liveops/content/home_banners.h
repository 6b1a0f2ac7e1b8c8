#pragma once
// Promotions that the home screen shows one at a time.
//
//   announced by a badge -> downloaded -> offered within its dates -> seen, or dismissed for a while, or expired
//
// The dates are on the device's clock, and the player's custom data keeps their starts over a restart.

#include <functional>
#include <optional>
#include <set>
#include <vector>

#include "sdk/liveops/content/news.h"
#include "sdk/liveops/notifications/typed_notifications.h"

namespace Kalvon::SDK {

class Core;

// The article is empty until it has been downloaded.
struct HomeBanner : News {
  std::shared_ptr<HomeBannerNotification> notification;
};
using HomeBannerPtr = std::shared_ptr<HomeBanner>;

struct HomeBannerDateRange {
  std::string homeBannerId;
  base::DateTime startDate;
  std::optional<base::DateTime> expirationDate = {};
  std::int64_t reloadTime = 0;  // milliseconds for which a dismissed banner stays away

  void ApplyMarkers(const News& banner);  // Start, Expiration and Reload in its body
  bool CanBeSeen(base::DateTime now) const;
  bool IsExpired(base::DateTime now) const;
};

class HomeBannerController : public base::Lifetime {
 public:
  using Predicate = std::function<base::Task<bool>(HomeBannerPtr)>;

  explicit HomeBannerController(Core& core) : m_core(core) {}
  ~HomeBannerController() { EndLifetime(); }

  void RegisterEvents();                                                   // once, when the player is there
  const std::string& LanguageCode() const { return m_languageCodeCache; }  // empty until somebody has named one
  void SetLanguageCode(std::string languageCode);                          // those that are there come again in it

  // Downloads the banners that are announced and not yet known; without a language, in the last one.
  base::Task<std::vector<HomeBannerPtr>> UpdateBannerNews();
  base::Task<std::vector<HomeBannerPtr>> UpdateBannerNews(std::string languageCode);
  const std::vector<HomeBannerPtr>& BannerNews() const { return m_bannerNews; }
  HomeBannerPtr GetBannerNews(std::string_view id) const;

  base::Task<HomeBannerPtr> GetNextVisibleHomeBanner(Predicate predicate = {});  // null when there is none now
  void BannerSeen(HomeBannerPtr banner);                                         // it never comes again
  void HideHomeBanner(HomeBannerPtr banner);  // one that expires comes again after its reload time

  // The version of a document for the player's side of its experiment; none when it is not meant for him.
  base::Value GetHomeBanner(const base::Value& document) const;

  bool LoadFromFile(const std::string& path);  // for trying a banner out; the backend knows nothing of it
  static std::shared_ptr<HomeBannerNotification> CreateHomeBannerNotification(const std::string& backendId);

 private:
  base::Task<> RenewBannerNews();
  base::Task<> RequestBannerNewsAsync(HomeBannerPtr banner, std::string languageCode);
  HomeBannerDateRange* FindRange(std::string_view id);
  void SetLifeSpan(const News& banner);
  void LoadFromBackend();
  void SaveToBackend();

  Core& m_core;
  std::vector<HomeBannerPtr> m_bannerNews;
  std::set<std::string> m_removedBanners;
  std::string m_languageCodeCache;
  std::optional<base::Task<>> m_renewal;
  std::vector<HomeBannerDateRange> m_homeBannerDateRanges;  // in the order in which banners are offered
};

}  // namespace Kalvon::SDK
