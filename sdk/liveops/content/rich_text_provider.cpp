/*
 * Keeps downloaded documents in a map by address, so that GetText can answer from memory.
 * LoadSupportLinks fills the map ahead of time, and both go through AddTextContentURL, which
 * stores the outcome of a download.
 */
#include "sdk/liveops/content/rich_text_provider.h"

#include "platform/base/text.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/content/download.h"

namespace Kalvon::SDK {

Task<> WWWRichTextProvider::LoadSupportLinks() {
  Logger::Log("Loading support links");
  std::vector<Task<std::optional<News>>> downloads;
  for (const auto& [id, link] : m_core.GameData()->supportLinks.links) {
    // The trimmed address becomes the key, so GetText must be asked for it without surrounding
    // spaces.
    const std::string url(base::Trim(link));
    const auto known = m_textContent.find(url);
    // An entry without a document marks a failed download and is requested again.
    const bool isLoaded = known != m_textContent.end() && known->second;
    if (url.ends_with(".json") && !isLoaded) downloads.push_back(AddTextContentURL(url));
  }
  for (const auto& download : downloads) co_await download;
}

Task<std::optional<News>> WWWRichTextProvider::GetText(std::string url) {
  if (auto known = m_textContent.find(url); known == m_textContent.end()) {
    Logger::LogWarning("No content was predefined for url, trying to load it anyway: {}", url);
  } else if (known->second) {
    co_return known->second;
  }
  const std::optional<News> document = co_await AddTextContentURL(url);
  if (!document) Logger::LogError("Couldn't get content from url: {}", url);
  co_return document;
}

Task<std::optional<News>> WWWRichTextProvider::AddTextContentURL(std::string url) {
  Logger::Log("Loading text content: {}", url);
  const RequestResult<> file = co_await Download(m_core.BackendClient()->GetTextContent(url));
  Logger::Log("{} text content from: {}", file.success ? "Obtained" : "Failed to obtain", url);
  // A failure is stored as an empty entry. GetText then tries the download again, but without the
  // warning for an address it has not met.
  m_textContent[url] = file.success ? std::optional(News(*file.data)) : std::nullopt;
  co_return m_textContent[url];
}

}  // namespace Kalvon::SDK
