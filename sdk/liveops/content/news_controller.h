#pragma once
// The game's news in the player's language, or else in the default one.

#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "sdk/liveops/content/news.h"

namespace Kalvon::SDK {

class Core;

class NewsController : public base::Lifetime {
 public:
  explicit NewsController(Core& core) : m_core(core) {}
  ~NewsController() { EndLifetime(); }

  base::Task<std::vector<SDK::News>> UpdateNewsFromBackend(std::string languageCode);  // a failure keeps the old ones
  const std::vector<SDK::News>& News() const { return m_news; }
  base::Event<> UpdateNewsEvent;

 private:
  Core& m_core;
  std::vector<SDK::News> m_news;
};

}  // namespace Kalvon::SDK
