/*
 * Replaces the list of news with a fresh download and then raises the event; a failed download is
 * tried once more in the default language.
 */
#include "sdk/liveops/content/news_controller.h"

#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/content/download.h"

namespace Kalvon::SDK {

Task<std::vector<News>> NewsController::UpdateNewsFromBackend(std::string languageCode) {
  const RequestResult<> feed = co_await Download(m_core.BackendClient()->GetNews(languageCode));
  if (!feed.success) {
    const std::string& defaultCode = m_core.GameData()->general.defaultLanguageCode;
    // The inner call runs with the default code, so it cannot recurse again. What it loads is in
    // m_news, which is returned below.
    if (languageCode != defaultCode) co_await UpdateNewsFromBackend(defaultCode);
    co_return m_news;
  }

  m_news.clear();
  for (const Value& article : feed.data->Items()) {
    if (article.IsMap()) {
      m_news.emplace_back(article);
    } else {
      Logger::LogError("Skipping a news entry that is no article");
    }
  }
  UpdateNewsEvent.Raise();
  co_return m_news;
}

}  // namespace Kalvon::SDK
