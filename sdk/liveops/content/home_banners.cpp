/*
 * Keeps two lists that meet by banner id: the articles with their notifications, and the date
 * ranges that decide when a banner may be offered. A notification update or a change of language
 * requests articles, and a finished download fills its banner and then reads the dates from its
 * body. GetNextVisibleHomeBanner walks the ranges in order, retires expired banners and returns
 * the first one that fits. RegisterEvents has to run before banners are added, because loading the
 * saved ranges clears the list.
 */
#include "sdk/liveops/content/home_banners.h"

#include "platform/base/file.h"
#include "platform/base/random_id.h"
#include "platform/base/text.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/config/experiments.h"
#include "sdk/liveops/content/download.h"
#include "sdk/liveops/content/news_body.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr const char* SavedRangesKey = "homeBannerDatarangesId";

// Milliseconds for a whole number of seconds, kept within the calendar.
std::optional<std::int64_t> ReadSeconds(const Value& seconds) {
  constexpr std::int64_t Most = base::DateTime::Latest / 1000;
  const std::optional<std::int64_t> number = base::ToLong(seconds);
  // Clamping comes before the multiplication, so a huge number of seconds cannot overflow.
  // 1700000000 becomes 1700000000000.
  return number ? std::optional(std::clamp(*number, -Most, Most) * 1000) : std::nullopt;
}

}  // namespace

// The range may already hold a start that was saved or postponed, and the markers are applied on
// top of it. A body that cannot be parsed leaves the range as it is.
void HomeBannerDateRange::ApplyMarkers(const News& banner) {
  using enum TitleNewsBodyElementType;
  const auto elements = NewsBodyDeserializer::ParseBodyElements(banner.body, banner.bodyType);
  // Several Expiration elements add up: 1700000000 followed by 86400 expires one day after the
  // first. The sum is local and starts at zero, so applying the same body again after a renewal
  // gives the same date instead of a later one.
  std::int64_t expiration = 0;
  // Every second element only, as the screen that shows the banner reads them.
  for (std::size_t i = 0; elements && i < elements->size(); i += 2) {
    const ContentBodyElement& element = (*elements)[i];
    // Other types are sorted out before the content is read, or an ordinary text would be logged
    // as a bad number.
    if (element.type != Reload && element.type != Start && element.type != Expiration) continue;
    const std::optional<std::int64_t> time = ReadSeconds(element.rawContent);
    if (!time) {
      Logger::LogError("The {} of banner {} is no number", element.rawType, banner.newsId);
    } else if (element.type == Reload) {
      reloadTime = *time;
    } else if (element.type == Start) {
      // A start can only move later. This keeps the pause set by HideHomeBanner when the article
      // is downloaded again with its old Start.
      startDate = std::max(startDate, base::DateTime{*time});
      Logger::Log("StartTime: {}", base::GeneralDateText(startDate));
    } else {
      expirationDate = base::DateTime::Clamped(expiration + *time);
      expiration = expirationDate->milliseconds;
    }
  }
}

// Both bounds are exclusive. Once the start has passed, a banner whose expiration equals now is
// neither visible nor expired.
bool HomeBannerDateRange::CanBeSeen(base::DateTime now) const {
  return startDate < now && (!expirationDate || *expirationDate > now);
}

bool HomeBannerDateRange::IsExpired(base::DateTime now) const {
  // A start beyond the expiration counts as expired at once, since no visible moment is left: with
  // expiration 100, now 50 and start 120, 100 < 120 holds. Without an expiration the answer is
  // false.
  return expirationDate && *expirationDate < std::max(startDate, now);
}

void HomeBannerController::RegisterEvents() {
  m_core.NotificationTracker()->NotificationsUpdatedEvent.Add(*this, [this] { base::Detach(UpdateBannerNews()); });
  // Loading must come before saving, which sends the list in memory and would otherwise send it
  // without the stored starts. Saving right away drops stored entries that could not be read.
  LoadFromBackend();
  SaveToBackend();
}

void HomeBannerController::SetLanguageCode(std::string languageCode) {
  // The exchange stores the new code and compares the old one, so naming the same language twice
  // requests nothing.
  if (std::exchange(m_languageCodeCache, languageCode) == languageCode) return;
  // The task is kept as well as detached, so that GetNextVisibleHomeBanner can wait for this
  // renewal.
  m_renewal = RenewBannerNews();
  base::Detach(*m_renewal);
}

Task<> HomeBannerController::RenewBannerNews() {
  std::vector<Task<>> requests;
  for (const HomeBannerPtr& banner : m_bannerNews) {
    // A banner whose notification the tracker no longer lists is not requested again; it keeps the
    // article it has.
    const bool isAnnounced = m_core.NotificationTracker()->TryGetNotification(banner->notification->ID()) != nullptr;
    if (isAnnounced) requests.push_back(RequestBannerNewsAsync(banner, m_languageCodeCache));
  }
  // Waiting starts only after the loop over m_bannerNews, because the list may change during a
  // wait and would invalidate the iteration.
  for (const Task<>& request : requests) co_await request;
}

Task<std::vector<HomeBannerPtr>> HomeBannerController::UpdateBannerNews() {
  if (!m_languageCodeCache.empty()) co_return co_await UpdateBannerNews(m_languageCodeCache);
  Logger::LogWarning("Can't update home banner, it has not been initialized!");
  co_return std::vector<HomeBannerPtr>();
}

Task<std::vector<HomeBannerPtr>> HomeBannerController::UpdateBannerNews(std::string languageCode) {
  // The language must be set before the requests are made: RequestBannerNewsAsync drops an answer
  // whose language differs from the cached one.
  SetLanguageCode(languageCode);
  std::vector<Task<>> requests;
  for (const auto& notification : m_core.NotificationTracker()->GetNotifications<HomeBannerNotification>()) {
    // BannerSeen clears a notification without waiting for it, so the tracker may still list a
    // banner that has been removed here.
    if (GetBannerNews(notification->ID()) || m_removedBanners.contains(notification->ID())) continue;
    // The banner joins the list before its download. An overlapping update then finds it and
    // doesn't request it twice, and RequestBannerNewsAsync accepts an answer only for a banner in
    // the list.
    m_bannerNews.push_back(std::make_shared<HomeBanner>(HomeBanner{News(), notification}));
    requests.push_back(RequestBannerNewsAsync(m_bannerNews.back(), languageCode));
  }
  for (const Task<>& request : requests) co_await request;
  co_return m_bannerNews;
}

Task<> HomeBannerController::RequestBannerNewsAsync(HomeBannerPtr banner, std::string languageCode) {
  const std::string id = banner->notification->ID();
  RequestResult<> file = co_await Download(m_core.BackendClient()->GetHomeBanner(id, languageCode));
  // Only a missing document leads to the default language; other failures go straight to the error
  // below.
  if (file.responseCode == ResponseCode::NOT_FOUND) {
    const std::string& defaultCode = m_core.GameData()->general.defaultLanguageCode;
    file = co_await Download(m_core.BackendClient()->GetHomeBanner(id, defaultCode));
  }
  if (!file.success) {
    Logger::LogError("Couldn't get banner for notification: {}", id);
    // The notification is cleared only if the default language has no document either. Another
    // failure, such as a lost connection, says nothing about the document, so the notification
    // stays.
    if (file.responseCode != ResponseCode::NOT_FOUND) co_return;
    base::Detach(banner->notification->ClearAsync());
    Logger::LogError("Removed orphan banner: {}", id);
    co_return;
  }
  // During the download the banner may have been seen or the language changed. A late answer is
  // dropped, so it cannot overwrite an article in the newer language.
  if (GetBannerNews(id) != banner || languageCode != m_languageCodeCache) co_return;

  if (const Value article = GetHomeBanner(*file.data); article.IsNone()) {
    co_await banner->notification->ClearAsync();
  } else {
    // The article must be loaded first, because SetLifeSpan takes the id, the timestamp and the
    // body from it.
    banner->LoadFromDeserializedObject(article);
    SetLifeSpan(*banner);
  }
}

HomeBannerPtr HomeBannerController::GetBannerNews(std::string_view id) const {
  // Compares the notification's id, since newsId is empty until the download is done. Callers that
  // pass an article's id rely on the two being equal.
  auto found = std::ranges::find_if(m_bannerNews, [&](const auto& banner) { return banner->notification->ID() == id; });
  return found == m_bannerNews.end() ? nullptr : *found;
}

Value HomeBannerController::GetHomeBanner(const Value& document) const {
  const auto name = document["ExperimentName"].As<std::string>();
  // A document that names no experiment is meant for everybody and is returned unchanged.
  if (!name) return document;
  const ExperimentData* experiments = m_core.Experiments()->ExperimentVariants();
  if (!experiments) return {};
  auto own = std::ranges::find(experiments->experimentInfo, *name, &ExperimentData::Experiment::experimentName);
  if (own == experiments->experimentInfo.end()) return {};

  for (const Value& variant : document["Variants"].Items()) {
    if (variant["VariantId"].As<std::string>() != own->variantId) continue;
    // The id and the date stand on the document, not on its variants. With id 7 and variants A and
    // B, a player in B gets a copy of B with id 7, and the document stays as it was.
    Value article = variant.Clone();
    article.Set("id", document["id"]);
    article.Set("Date", document["Date"]);
    return article;
  }
  return {};
}

// The pointer goes into the vector, so adding or erasing a range makes it invalid. Don't hold it
// across a wait.
HomeBannerDateRange* HomeBannerController::FindRange(std::string_view id) {
  auto found = std::ranges::find(m_homeBannerDateRanges, id, &HomeBannerDateRange::homeBannerId);
  return found == m_homeBannerDateRanges.end() ? nullptr : &*found;
}

void HomeBannerController::SetLifeSpan(const News& banner) {
  // A range that exists keeps its start and its place in the order; only a new one starts at the
  // article's timestamp, at the end of the list.
  if (!FindRange(banner.newsId)) m_homeBannerDateRanges.push_back({banner.newsId, banner.timestamp});
  FindRange(banner.newsId)->ApplyMarkers(banner);
}

Task<HomeBannerPtr> HomeBannerController::GetNextVisibleHomeBanner(Predicate predicate) {
  // Waits on a copy, because SetLanguageCode may replace m_renewal in the meantime.
  if (const auto renewal = m_renewal) co_await *renewal;
  const std::vector<HomeBannerDateRange> listed = m_homeBannerDateRanges;  // it may change while the predicate waits
  for (const HomeBannerDateRange& candidate : listed) {
    // The copied list supplies only ids and their order. Range and banner are looked up anew, as
    // an earlier predicate may have waited while they changed or went away.
    const HomeBannerDateRange* range = FindRange(candidate.homeBannerId);
    const HomeBannerPtr banner = GetBannerNews(candidate.homeBannerId);
    // A range that was saved in an earlier run is there before its article.
    if (!range || !banner || banner->newsId.empty()) continue;

    const base::DateTime now = base::DateTime::Now();
    if (range->IsExpired(now)) {
      BannerSeen(banner);
    } else if (range->CanBeSeen(now)) {
      bool isWanted = true;
      // The range is not used after this wait, since its pointer may be invalid by then.
      if (predicate) isWanted = co_await predicate(banner);
      if (isWanted) co_return banner;
    }
  }
  co_return nullptr;
}

// The banner is taken by value, which keeps the article alive after the list has let go of it; its
// id is still needed below. A second call for the same banner finds nothing to erase and does
// nothing.
void HomeBannerController::BannerSeen(HomeBannerPtr banner) {
  if (std::erase(m_bannerNews, banner) == 0) return;
  m_removedBanners.insert(banner->newsId);
  base::Detach(banner->notification->ClearAsync());
}

void HomeBannerController::HideHomeBanner(HomeBannerPtr banner) {
  const base::DateTime now = base::DateTime::Now();
  if (HomeBannerDateRange* range = FindRange(banner->newsId); range && range->expirationDate) {
    // With a reload time of 3600000, a banner dismissed at 10:00 starts again at 11:00. If it
    // expires at 10:30, IsExpired is true from now on, so it is retired instead of returning.
    if (!range->IsExpired(now)) range->startDate = now + range->reloadTime;
  } else if (range) {
    std::erase_if(m_homeBannerDateRanges, [&](const auto& other) { return other.homeBannerId == banner->newsId; });
    BannerSeen(banner);
  }
  SaveToBackend();
}

// Restores only id and start. The expiration and the reload time are missing until the article has
// been downloaded and SetLifeSpan has applied its markers.
void HomeBannerController::LoadFromBackend() {
  m_homeBannerDateRanges.clear();
  const Value saved = m_core.User()->GetCustomData(SavedRangesKey);
  for (const Value& range : saved.Items()) {
    const std::optional<std::int64_t> start = ReadSeconds(range["StartDate"]);
    if (!start || range["HomeBannerId"].IsNone()) continue;
    m_homeBannerDateRanges.push_back({base::TextOf(range["HomeBannerId"]), base::DateTime{*start}});
  }
}

void HomeBannerController::SaveToBackend() {
  Value saved = Value::List();
  for (const HomeBannerDateRange& range : m_homeBannerDateRanges) {
    if (range.IsExpired(base::DateTime::Now())) continue;
    saved.Add(Value::Map(
        {{"HomeBannerId", range.homeBannerId}, {"StartDate", base::ToUnixTimestampSeconds(range.startDate)}}));
  }
  base::Detach(m_core.User()->SetCustomDataByKey(SavedRangesKey, saved));
}

bool HomeBannerController::LoadFromFile(const std::string& path) {
  try {
    const std::optional<std::string> text = base::ReadFile(m_core.DataFolder() / path);
    if (!text) throw std::runtime_error("The file cannot be read");
    const Value document = base::DeserializeDictionary(*text);
    if (document.Entries().empty()) return false;

    auto banner = std::make_shared<HomeBanner>(HomeBanner{News(document), nullptr});
    if (base::IsBlank(banner->newsId)) banner->newsId = base::NewRandomId();
    // The id may have been generated just above, so the notification is made after it. It must be
    // there before the banner joins the list, because GetBannerNews dereferences the notification
    // of the entries it passes.
    banner->notification = CreateHomeBannerNotification(banner->newsId);
    SetLifeSpan(*banner);
    m_bannerNews.push_back(std::move(banner));
    Logger::Log("Loaded HomeBannerController data from {}", path);
    return true;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to load HomeBannerController file {}", path);
    return false;
  }
}

std::shared_ptr<HomeBannerNotification> HomeBannerController::CreateHomeBannerNotification(
    const std::string& backendId) {
  return std::make_shared<HomeBannerNotification>(Value::Map({{"_id", backendId},
                                                              {"id", backendId},
                                                              {"type", HomeBannerNotification::TypeName},
                                                              {"payload", Value::Map({{"id", backendId}})}}));
}

}  // namespace Kalvon::SDK
