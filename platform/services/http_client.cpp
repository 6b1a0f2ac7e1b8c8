/*
 * Decides how a web request is answered. Send parses the address, refuses bad addresses and broken
 * headers, answers hosts ending in ".invalid" from local folders and passes the rest to a CurlHttp
 * made on first need. Refusals and local answers are worked out at once inside Send, yet delivered
 * a frame later through InNextFrame. After Close, new requests are refused.
 */
#include "platform/services/http_client.h"

#include <algorithm>

#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "platform/services/curl_http.h"
#include "platform/services/web_address.h"

namespace services {
namespace {

using std::filesystem::path;

HttpAnswer RefusedWith(int status, const char* message) {
  return AnsweredWith(status, base::WriteJson(Value::Map({{"message", message}})));
}

HttpAnswer NotFoundHere() { return RefusedWith(404, "Not found"); }

// Below its folder. None for what would leave the folder or is hidden: both begin with a dot.
std::optional<path> FileOf(const WebAddress& address) {
  // relative_path drops the leading slash and normalising resolves inner dots: "/a/../b" becomes
  // "b", while "/../b" becomes "../b" and is refused. A bare "/" leaves an empty path, which is
  // refused too.
  path file = path(address.path.value_or("")).relative_path().lexically_normal();
  bool refused =
      file.empty() || std::ranges::any_of(file, [](const path& name) { return name.native().starts_with('.'); });
  return refused ? std::nullopt : std::optional(file);
}

// Translated files lie in KIND/LANGUAGE/.
path InEnglish(const path& file) {
  path english;
  int place = 0;
  // "texts/de/menu.json" becomes "texts/en/menu.json". A path of fewer than three parts has no
  // language folder and comes back unchanged.
  for (const path& name : file) english /= place++ == 1 ? "en" : name;
  return place > 2 ? english : file;
}

HttpAnswer ServeFile(const path& folder, const WebAddress& address) {
  std::optional<path> file = FileOf(address);
  if (!file) return NotFoundHere();
  std::optional<std::string> content = base::ReadFile(folder / *file);
  if (!content) content = base::ReadFile(folder / InEnglish(*file));
  return content ? AnsweredWith(200, *content) : NotFoundHere();
}

// A request for settings is one JSON object a line, of which one names the tag.
std::string ConfigTagOf(std::string_view body) {
  for (std::string_view line : base::Split(body, '\n')) {
    // A line that is no JSON counts as an empty value, so the search goes on to the next; the
    // first tag that is a text wins.
    if (auto tag = base::ParseJson(line).value_or(Value())["msg"]["tag"].As<std::string>()) return *tag;
  }
  return {};
}

HttpAnswer ServeSettings(const path& folder, const std::string& tag) {
  auto read = [&](const char* name) {
    return base::ParseJson(base::ReadFile(folder / name).value_or("")).value_or(Value());
  };
  Value settings = read("settings.json");
  const Value byTag = read("settings_by_tag.json");
  if (!settings.IsMap()) return RefusedWith(500, "backend/settings.json is missing or no JSON object");
  // Entries for the tag replace whole top-level values: {"a":1,"b":2} with {"b":3} gives
  // {"a":1,"b":3}.
  for (const auto& [key, value] : byTag[tag].Entries()) settings.Set(key, value);
  return AnsweredWith(200, base::WriteJson(Value::Map({{"settings", settings}})));
}

HttpAnswer ServeInternal(const HttpRequest& request, const WebAddress& address, const path& dataFolder,
                         const path& stateFolder) {
  bool get = request.method == HttpMethod::Get, post = request.method == HttpMethod::Post;
  if (get && address.host == "content.invalid") return ServeFile(dataFolder / "content", address);
  if (get && address.host == "replays.invalid") return ServeFile(stateFolder / "replays", address);
  if (post && address.host == "settings.invalid") {
    return ServeSettings(dataFolder / "backend", ConfigTagOf(request.body.value_or("")));
  }
  if (post && address.host == "monitor.invalid") return AnsweredWith(200, "{}");
  // A known host asked with another method ends here, as does an unknown ".invalid" host, so
  // neither reaches the network.
  return NotFoundHere();
}

// A line break would let a header's text add headers, or a whole request.
bool HasBrokenHeader(const HttpRequest& request) {
  return std::ranges::any_of(request.headers, [](const auto& header) {
    // The length 3 is needed because the set holds a zero character, at which a plain literal
    // would end.
    return (header.first + header.second).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos;
  });
}

Task<HttpAnswer> InNextFrame(HttpAnswer answer) {
  co_await base::MainQueue::NextFrame();
  co_return std::move(answer);
}

}  // namespace

HttpClient::HttpClient(const ServiceOptions& options)
    : m_dataFolder(options.dataFolder), m_stateFolder(options.stateFolder) {}

HttpClient::~HttpClient() = default;

Task<HttpAnswer> HttpClient::Send(HttpRequest request) {
  std::optional<WebAddress> address = ParseWebAddress(request.address);
  if (m_closed) return InNextFrame(Unanswered(HttpOutcome::Failed, "The services are closed"));
  if (!address) return InNextFrame(Unanswered(HttpOutcome::Failed, "Not an http or https address"));
  if (HasBrokenHeader(request)) return InNextFrame(Unanswered(HttpOutcome::Failed, "A header holds a line break"));
  if (address->host.ends_with(".invalid")) {
    return InNextFrame(ServeInternal(request, *address, m_dataFolder, m_stateFolder));
  }

  if (!m_web) m_web = std::make_unique<CurlHttp>();
  return m_web->Send(std::move(request));
}

void HttpClient::Close() {
  // The flag is set first, so that a Send made while the open requests fail cannot start a new
  // CurlHttp. The reset waits for the worker thread to end.
  m_closed = true;
  m_web.reset();
}

}  // namespace services
