// What comes as files and not from named requests: news, banners, documents, recordings, and offline mode's answers.

#include "platform/base/text.h"
#include "platform/services/http.h"
#include "platform/services/services.h"
#include "sdk/backend/catalogue.h"
#include "sdk/backend/http_requests.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"

namespace Kalvon::SDK {
namespace {

// Used for recordings only; the other downloads go through HttpGetAsync, which is given no limit
// here.
constexpr std::int32_t ReplayTimeoutMs = 30'000;

// So that an id or a language cannot lead to another file. Encoding is not enough for slashes and "..", because the
// storage decodes a path before it follows it.
std::string PathSegment(std::string_view text) {
  std::string segment;
  // Slashes go first, then double dots: "a/../b" becomes "a_.._b" and then "a___b", which is a
  // single path segment.
  for (unsigned char c : base::Replace(base::Replace(text, "/", "_"), "..", "_")) {
    // Bytes from 128 up are encoded whatever the locale says of them, so "é" in UTF-8 becomes
    // "%C3%A9". A percent sign is encoded too: "%2F" turns into "%252F" and decodes to the text
    // "%2F", not to a slash. The unsigned type matters, as isalnum must not be given a negative
    // value.
    bool plain = (c < 128 && std::isalnum(c)) || c == '-' || c == '_' || c == '~' || c == '.';
    segment += plain ? std::string(1, static_cast<char>(c)) : fmt::format("%{:02X}", c);
  }
  return segment;
}

Task<RequestResult<>> SkipDownload(std::string_view what, Value empty) {
  base::Logger::Log("[OFFLINE MODE] Skipping {}", what);
  // Counts as a success and carries an empty value of the kind that the real download would parse
  // to, a list for news and a map for the rest, so callers need no offline case.
  return Ready<RequestResult<>>({.success = true, .data = empty});
}

Task<RequestResult<>> DownloadJson(HttpRequests& http, std::string url, Value (*parse)(std::string_view),
                                   std::string name, std::string failureText) {
  HttpResult file = co_await http.HttpGetAsync(url);
  RequestResult<> result{.success = file.success, .response = file.response};
  if (!file.success) {
    base::Logger::LogError("{} {} {}", failureText, file.statusCode, file.response);
    // A status is passed on as a response code only if that enum has a name for it; any other
    // becomes UNKNOWN, so callers never meet a nameless code.
    bool isNamed = !NameOf(ResponseCode{file.statusCode}).empty();
    result.responseCode = isNamed ? ResponseCode{file.statusCode} : ResponseCode::UNKNOWN;
    co_return result;
  }
  result.data = parse(file.response);
  base::Logger::Log("{} : Success ", name);
  co_return result;
}

}  // namespace

Task<RequestResult<>> BackendClient::GetNews(std::string languageCode) {
  if (OfflineMode()) return SkipDownload("GetNews", Value::List());
  std::string url =
      fmt::format("{}/news/{}/titlenews.json", m_core.Config().richTextStorage, PathSegment(languageCode));
  return DownloadJson(Http(), url, base::DeserializeList, "GetNews", "GetNews request Failed code:");
}

Task<RequestResult<>> BackendClient::GetHomeBanner(std::string id, std::string languageCode) {
  if (OfflineMode()) return SkipDownload("GetHomeBanner for id " + id, Value::Map());
  std::string url = fmt::format("{}/home-banners/{}/{}.json", m_core.Config().richTextStorage,
                                PathSegment(languageCode), PathSegment(id));
  return DownloadJson(Http(), url, base::DeserializeDictionary, "GetHomeBanner", "GetHomeBanner request Failed code:");
}

Task<RequestResult<>> BackendClient::GetTextContent(std::string url) {
  if (OfflineMode()) return SkipDownload("GetTextContent for url: " + url, Value::Map());
  return DownloadJson(Http(), url, base::DeserializeDictionary, "GetTextContent", "GetHGetTextContentomeBanner :");
}

Task<RequestResult<std::string>> BackendClient::DownloadMatchReplay(std::string matchId, std::string url) {
  using base::Logger;
  RequestResult<std::string> result;
  if (OfflineMode()) {
    Logger::Log("[OFFLINE MODE] Skipping DownloadMatchReplay for {} {}", matchId, url);
    // Success without data: a caller has to test data as well before it plays the recording.
    result.success = true;
    co_return result;
  }
  Logger::Log("Download matchId: {}", matchId);
  services::HttpRequest request{.address = url, .headers = {}, .body = {}, .timeoutMs = ReplayTimeoutMs};
  services::HttpAnswer answer = co_await m_core.Services().Http().Send(request);

  std::optional<Value> refusal;
  // Without an answer there is neither a status nor a body to read, so this part is skipped and
  // the general error line below is logged.
  if (answer.outcome == services::HttpOutcome::Answered) {
    result.success = answer.status >= 200 && answer.status <= 299;
    if (result.success) {
      Logger::Log("Replay download successfully: {}", matchId);
      result.data = answer.BodyText();
    } else {
      Logger::LogError("Failed to download replay: {} {}", matchId, answer.BodyText());
      refusal = base::ParseJson(answer.BodyText());
    }
    Logger::Log("DownloadMatchReplay + {} ", base::TextOf(result.success));
  }
  // Callers find the server's own message in both fields, not the raw JSON body.
  if (refusal) result.response = result.message = base::TextOf((*refusal)["message"]);
  if (!result.success && !refusal) Logger::Log("Error DownloadMatchReplay");
  co_return result;
}

Task<HttpResult> BackendClient::GetOfflineResponse(std::string responseFile) {
  try {
    std::string text = co_await m_core.LocalFileLoader("offlinemode/" + responseFile);
    // An empty file counts as a failure, although the status is 200 in either case.
    co_return HttpResult{!text.empty(), text, 200};
  } catch (const std::exception&) {
    base::Logger::LogException(std::current_exception(), "Failed to get response from file. File: {}", responseFile);
    // Thrown on after logging, so whoever awaits this task must be ready for an exception and not
    // only for a result without success.
    throw;
  }
}

}  // namespace Kalvon::SDK
