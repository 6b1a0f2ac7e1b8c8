#pragma once
// Documents that the app shows in its own screens, such as the terms of use, by their web address.

#include <map>
#include <optional>

#include "platform/base/task.h"
#include "sdk/liveops/content/news.h"

namespace Kalvon::SDK {

class Core;

class WWWRichTextProvider : public base::Lifetime {
 public:
  using Documents = std::map<std::string, std::optional<News>, std::less<>>;  // none: the download has failed

  explicit WWWRichTextProvider(Core& core) : m_core(core) {}
  ~WWWRichTextProvider() { EndLifetime(); }

  base::Task<> LoadSupportLinks();                           // those that name a JSON document
  base::Task<std::optional<News>> GetText(std::string url);  // downloads what it does not have
  base::Task<std::optional<News>> AddTextContentURL(std::string url);
  const Documents& TextContent() const { return m_textContent; }

 private:
  Core& m_core;
  Documents m_textContent;
};

}  // namespace Kalvon::SDK
