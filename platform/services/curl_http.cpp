/*
 * Carries out web requests with curl's multi interface. Send wraps each request in a Transfer,
 * queues it under the mutex and wakes the one worker thread, which hands the transfer to curl and
 * answers its task when curl reports the end. Once taken from the queue, a transfer belongs to the
 * worker alone, so the mutex guards nothing but m_new. Transfers still open at shutdown are
 * answered by their destructor.
 */
#include "platform/services/curl_http.h"

#include <curl/curl.h>

#include <algorithm>
#include <map>
#include <span>

#include "platform/base/enum_names.h"
#include "platform/base/text.h"

namespace services {

HttpAnswer AnsweredWith(int status, std::string_view body) {
  auto bytes = std::as_bytes(std::span(body));
  return {HttpOutcome::Answered,        status, HttpStatusName(status), HttpReasonPhrase(status),
          {bytes.begin(), bytes.end()}, ""};
}

HttpAnswer Unanswered(HttpOutcome outcome, std::string message) { return {outcome, 0, "", "", {}, std::move(message)}; }

// One request. It is answered at the latest when it goes.
class CurlHttp::Transfer {
 public:
  explicit Transfer(HttpRequest request) : m_request(std::move(request)) {
    Set(CURLOPT_URL, m_request.address.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_TIMEOUT_MS, std::max<long>(m_request.timeoutMs, 1));  // 0 would mean for ever
    Set(CURLOPT_WRITEFUNCTION, &OnBody);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_HEADERFUNCTION, &OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_CUSTOMREQUEST, base::ToUpper(base::NameOf(m_request.method)).c_str());
    if (m_request.body || m_request.method == HttpMethod::Post || m_request.method == HttpMethod::Put) {
      std::string_view body = m_request.body ? std::string_view(*m_request.body) : "";
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
      // curl does not copy the body but reads it from m_request during the transfer. The pointer
      // must not be null even for an empty body, or curl would ask a read callback for the data.
      Set(CURLOPT_POSTFIELDS, body.data());
    }
    SetHeaders();
  }

  ~Transfer() {
    source.Set(Unanswered(HttpOutcome::Failed, "The services are closed"));
    // The handle refers to the header list until it is cleaned up, so the list goes last.
    curl_easy_cleanup(handle);
    curl_slist_free_all(m_headers);
  }

  void Finish(CURLcode result) {
    if (result == CURLE_WRITE_ERROR) return source.Set(Unanswered(HttpOutcome::Failed, "The answer is too large"));
    if (result != CURLE_OK) {
      HttpOutcome outcome = result == CURLE_OPERATION_TIMEDOUT ? HttpOutcome::TimedOut : HttpOutcome::Failed;
      return source.Set(Unanswered(outcome, curl_easy_strerror(result)));
    }
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    HttpAnswer answer = AnsweredWith(static_cast<int>(status), m_body);
    // The server's own phrase wins over the table's. HTTP/2 sends none, and then the table's
    // stays.
    if (!m_reasonPhrase.empty()) answer.reasonPhrase = m_reasonPhrase;
    source.Set(std::move(answer));
  }

  CURL* const handle = curl_easy_init();
  base::TaskSource<HttpAnswer> source;

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(handle, option, value);
  }

  // To curl "Name:" means no such header, and "Name;" an empty one.
  void SetHeaders() {
    auto add = [&](const std::string& line) { m_headers = curl_slist_append(m_headers, line.c_str()); };
    bool typeNamed = false;
    for (const auto& [name, value] : m_request.headers) {
      add(value.empty() ? name + ";" : name + ": " + value);
      typeNamed = typeNamed || base::EqualsIgnoringCase(name, "Content-Type");
    }
    // Without a body, the bare name keeps curl from adding its form type to a POST.
    if (!typeNamed) add(m_request.body ? "Content-Type: application/json; charset=utf-8" : "Content-Type:");
    // curl could otherwise announce a large body with "Expect: 100-continue" and wait for the
    // server before sending it.
    add("Expect:");
    Set(CURLOPT_HTTPHEADER, m_headers);
  }

  static std::size_t OnBody(char* bytes, std::size_t, std::size_t count, void* transfer) {
    constexpr std::size_t kMostBytes = 32 << 20;
    std::string& body = static_cast<Transfer*>(transfer)->m_body;
    // The limit is 33,554,432 bytes, and a body of just that size still passes. Returning less
    // than count makes curl stop with CURLE_WRITE_ERROR, which Finish reports as too large.
    if (body.size() + count > kMostBytes) return 0;
    body.append(bytes, count);
    return count;
  }

  // The phrase is the rest of "HTTP/1.1 404 Not Found".
  static std::size_t OnHeader(char* bytes, std::size_t, std::size_t count, void* transfer) {
    std::string_view line(bytes, count);
    if (line.starts_with("HTTP/")) {
      // In "HTTP/1.1 404 Not Found" the spaces are at 8 and 12, and the trimmed rest is the
      // phrase. Without a second space, min turns npos into the line's length and the phrase is
      // empty.
      std::size_t phrase = std::min(line.find(' ', line.find(' ') + 1), line.size());
      static_cast<Transfer*>(transfer)->m_reasonPhrase = base::Trim(line.substr(phrase));
    }
    return count;
  }

  HttpRequest m_request;
  curl_slist* m_headers = nullptr;
  std::string m_body;
  std::string m_reasonPhrase;
};

CurlHttp::CurlHttp() {
  curl_global_init(CURL_GLOBAL_DEFAULT);
  m_multi = curl_multi_init();
  m_thread = std::jthread([this](std::stop_token stop) { Work(stop); });
}

CurlHttp::~CurlHttp() {
  m_thread.request_stop();
  // The worker may be asleep in curl_multi_poll for up to a minute. Once joined, it has dropped
  // its own transfers; those left in m_new must go before curl's global cleanup.
  curl_multi_wakeup(m_multi);
  m_thread.join();
  m_new.clear();
  curl_multi_cleanup(m_multi);
  curl_global_cleanup();
}

Task<HttpAnswer> CurlHttp::Send(HttpRequest request) {
  std::lock_guard lock(m_mutex);
  m_new.push_back(std::make_unique<Transfer>(std::move(request)));
  curl_multi_wakeup(m_multi);
  // The task is taken under the lock: after that the worker may move the transfer out of m_new and
  // finish it.
  return m_new.back()->source.GetTask();
}

void CurlHttp::Work(std::stop_token stop) {
  constexpr int kMostSleepMs = 60'000;
  std::map<CURL*, std::unique_ptr<Transfer>> running;
  while (!stop.stop_requested()) {
    {
      std::lock_guard lock(m_mutex);
      for (std::unique_ptr<Transfer>& transfer : std::exchange(m_new, {})) {
        CURL* handle = transfer->handle;
        // A transfer that curl refuses stays in the exchanged list and is answered by its
        // destructor when that list goes.
        if (curl_multi_add_handle(m_multi, handle) == CURLM_OK) running.emplace(handle, std::move(transfer));
      }
    }
    int count = 0;
    curl_multi_perform(m_multi, &count);
    while (CURLMsg* finished = curl_multi_info_read(m_multi, &count)) {
      auto transfer = running.extract(finished->easy_handle);
      // The result is read first, since removing the handle invalidates the message. The transfer
      // is destroyed at the end of this pass, after its handle has left m_multi.
      transfer.mapped()->Finish(finished->data.result);
      curl_multi_remove_handle(m_multi, transfer.key());
    }
    curl_multi_poll(m_multi, nullptr, 0, kMostSleepMs, nullptr);
  }
  for (const auto& [handle, transfer] : running) curl_multi_remove_handle(m_multi, handle);
}

}  // namespace services
