/*
 * Turns HTTP status codes into words from one fixed table: the phrase as it stands, or a name made
 * from it by dropping spaces and hyphens. Both functions accept whatever number comes, and a
 * status without a row is no error.
 */
#include "platform/services/http.h"

#include "platform/base/text.h"

namespace services {
namespace {

constexpr std::pair<int, const char*> kReasonPhrases[] = {
    {100, "Continue"},
    {101, "Switching Protocols"},
    {200, "OK"},
    {201, "Created"},
    {202, "Accepted"},
    {203, "Non-Authoritative Information"},
    {204, "No Content"},
    {205, "Reset Content"},
    {206, "Partial Content"},
    {300, "Multiple Choices"},
    {301, "Moved Permanently"},
    {302, "Found"},
    {303, "See Other"},
    {304, "Not Modified"},
    {307, "Temporary Redirect"},
    {308, "Permanent Redirect"},
    {400, "Bad Request"},
    {401, "Unauthorized"},
    {402, "Payment Required"},
    {403, "Forbidden"},
    {404, "Not Found"},
    {405, "Method Not Allowed"},
    {406, "Not Acceptable"},
    {407, "Proxy Authentication Required"},
    {408, "Request Timeout"},
    {409, "Conflict"},
    {410, "Gone"},
    {411, "Length Required"},
    {412, "Precondition Failed"},
    {413, "Request Entity Too Large"},
    {414, "Request-Uri Too Long"},
    {415, "Unsupported Media Type"},
    {422, "Unprocessable Entity"},
    {429, "Too Many Requests"},
    {500, "Internal Server Error"},
    {501, "Not Implemented"},
    {502, "Bad Gateway"},
    {503, "Service Unavailable"},
    {504, "Gateway Timeout"},
};

}  // namespace

std::string HttpReasonPhrase(int status) {
  for (auto [known, phrase] : kReasonPhrases) {
    if (known == status) return phrase;
  }
  // HttpStatusName takes the empty text as the sign to fall back to the number. Status 0, which a
  // connection error carries, ends here too.
  return {};
}

std::string HttpStatusName(int status) {
  std::string phrase = HttpReasonPhrase(status);
  // 203 gives "NonAuthoritativeInformation", and 418, which has no row, gives "418".
  return phrase.empty() ? std::to_string(status) : base::Replace(base::Replace(phrase, " ", ""), "-", "");
}

}  // namespace services
