// The inbox, the badges, and what the content store has: news, home banners and documents.

#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/liveops/content/home_banners.h"
#include "sdk/liveops/content/news_controller.h"
#include "sdk/liveops/content/rich_text_provider.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/liveops/inbox/inbox_message.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

void LogInboxCount(Core& core) {
  const Inbox& inbox = core.User()->Inbox();
  Logger::Log("Inbox: unread: {} cached: {}", inbox.GetUnreadCount(), inbox.GetMessageCount());
}

// Prints the messages already cached and requests nothing. Running inboxupdate first is the way to
// fill the cache from here.
void LogInboxMessages(Core& core) {
  const Inbox& inbox = core.User()->Inbox();
  std::string text;
  for (int i = 0; i < inbox.GetMessageCount(); ++i) text += "- " + inbox.GetMessage(i)->ToHumanReadableString() + "\n";
  Logger::Log("Messages:\n\n{}", text.empty() ? "- User has no cached messages\n" : text);
}

base::Task<> LogNotifications(Core& core) {
  // The update has to finish before the list is read, or the log would show the notifications
  // known before it.
  co_await core.NotificationTracker()->UpdateNotifications();
  std::string text;
  // There is no wait inside this loop, so the task does not give up control while it walks the
  // tracker's list.
  for (const NotificationPtr& notification : core.NotificationTracker()->Notifications()) {
    text += notification->ToLoggableString() + "\n";
  }
  Logger::Log("Notifications: \n{}", text.empty() ? "The user no has notifications\n" : text);
}

base::Task<> ClearNotificationById(Core& core, Arguments args) {
  // An unknown id gives a null pointer and ends in the warning. The pointer is a named local so
  // that it is still held while ClearAsync runs.
  if (const NotificationPtr notification = core.NotificationTracker()->TryGetNotification(args.Text(1))) {
    co_await notification->ClearAsync();
  } else {
    // Only the failure is logged; a notification that was found is cleared without a message.
    Logger::LogWarning("Couldn't find notification + {}", args.Text(1));
  }
}

// Formats both news and home banners, so a change to the layout shows in both commands. It reads
// the title, timestamp and body, which a banner offers as a News too.
std::string ArticleLine(const News& article) {
  return fmt::format("{} - {} - {}  \n ", article.title, base::GeneralDateText(article.timestamp),
                     base::TextOf(article.body));
}

base::Task<> LogNews(Core& core, Arguments args) {
  // The typed language code goes to the backend with the request. The articles come back as a
  // vector owned by this task, so the loop doesn't depend on the controller's own list.
  const std::vector<News> news = co_await core.NewsController()->UpdateNewsFromBackend(args.Text(1));
  std::string text;
  for (const News& article : news) text += ArticleLine(article);
  Logger::Log("{}", text);
}

base::Task<> LogHomeBanners(Core& core, Arguments args) {
  const std::vector<HomeBannerPtr> banners = co_await core.HomeBannerController()->UpdateBannerNews(args.Text(1));
  std::string text;
  // Banners come as pointers and are dereferenced without a check, so the list must hold no null
  // entry.
  for (const HomeBannerPtr& banner : banners) text += ArticleLine(*banner);
  Logger::Log("{}", text);
}

void LoadHomeBanner(Core& core, Arguments args) {
  // Loads without waiting on a task and logs the returned flag as text; the Value wrapper is what
  // TextOf takes.
  Logger::Log("{}", base::TextOf(Value(core.HomeBannerController()->LoadFromFile(args.Text(1)))));
}

base::Task<> TakeNextHomeBanner(Core& core) {
  const base::Task<HomeBannerPtr> search = core.HomeBannerController()->GetNextVisibleHomeBanner();
  const HomeBannerPtr banner = co_await search;
  // No banner left to show is a normal outcome, and the task must end here because the id is read
  // next.
  if (!banner) {
    Logger::Log("No avalible home banner");
    co_return;
  }
  Logger::Log("Next avalible banner is id: {}", banner->newsId);
  // This command does more than print: the banner it names is hidden afterwards, so a second run
  // can come to a different one. The id is logged first, to show which banner was affected.
  core.HomeBannerController()->HideHomeBanner(banner);
  Logger::Log("banner is hiden");
}

base::Task<> LogTextContent(Core& core, Arguments args) {
  const std::optional<News> document = co_await core.WWWTextProvider()->GetText(args.Text(1));
  // The document is optional, and one that could not be had leaves no line in the log.
  if (document) Logger::Log("{}", document->ToHumanReadableString());
}

}  // namespace

CommandTable InboxCommands() {
  // Static, so the rows are built once. Two words in the first field name the same command, as
  // homebanner and homenews do. Handlers that are coroutines stand here directly, without Detach,
  // so their tasks go back to the command system.
  static const CommandInfo rows[] = {
      {"inboxcount", "log unread and cached inbox count", "", 0, 0, LogInboxCount},
      {"inboxread", "log cached inbox messages", "", 0, 0, LogInboxMessages},
      {"inboxupdate", "get full inbox messages", "", 0, 0,
       [](Core& core) { return core.User()->Inbox().UpdateMessages(); }},
      {"inboxclear", "clear unread inbox notifications", "", 0, 0,
       [](Core& core) { return core.User()->Inbox().ClearAllUnread(true); }},
      {"notifications", "Update and logs pending notifications", "", 0, 0, LogNotifications},
      {"cn", "Clears a notification", "", 1, 0, ClearNotificationById},
      {"news", "Logs current news", "news <langcode>", 1, 0, LogNews},
      {"homebanner homenews", "Logs current home banner news", "homebanner <langcode>", 1, 0, LogHomeBanners},
      {"load.from.file.homebanner load.from.file.homenews", "Load from file",
       "load.from.file.homebanner <path> or load.from.file.homenews <path>", 1, 0, LoadHomeBanner},
      {"test.homebanner.getnext", "DEBUG COMMAND: Force Get Next avalible home banner to shown", "", 0, 0,
       TakeNextHomeBanner},
      {"logtextcontent", "logs a text content", "logtextcontent [url].json", 1, 0, LogTextContent},
  };
  return rows;
}

}  // namespace Kalvon::SDK
