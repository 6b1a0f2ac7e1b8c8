/*
 * Takes an address apart with curl's own parser and gives none for a text that curl refuses or a
 * scheme other than http and https.
 */
#include "platform/services/web_address.h"

#include <curl/curl.h>

#include <memory>

#include "platform/base/text.h"

namespace services {

std::optional<WebAddress> ParseWebAddress(const std::string& text) {
  std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
  // c_str() would end at the first null character, and the rest would be dropped unnoticed.
  if (text.find('\0') != std::string::npos) return std::nullopt;
  if (curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_PATH_AS_IS) != CURLUE_OK) return std::nullopt;

  auto part = [&](CURLUPart which, unsigned flags = 0) -> std::optional<std::string> {
    char* found = nullptr;
    if (curl_url_get(url.get(), which, &found, flags) != CURLUE_OK) return std::nullopt;
    // curl allocates the text, so it is copied into the result and then freed.
    return std::unique_ptr<char, decltype(&curl_free)>(found, curl_free).get();
  };
  std::optional<std::string> scheme = part(CURLUPART_SCHEME);
  if (scheme != "http" && scheme != "https") return std::nullopt;
  std::string host = base::ToLower(part(CURLUPART_HOST).value_or(""));
  // "Example.com." and "example.com" thus give the same host.
  if (host.ends_with('.')) host.pop_back();
  return WebAddress{scheme == "https", host, part(CURLUPART_PATH, CURLU_URLDECODE)};
}

}  // namespace services
