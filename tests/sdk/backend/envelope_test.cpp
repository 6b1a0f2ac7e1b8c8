/*
 * Passes raw result texts to BuildCloudScriptFromPlayFabResult and checks the code, message and
 * profile that come out, and what reaches the log. One test runs a table of envelopes; the other
 * uses a profile reader that fails on its payload.
 */
#include "sdk/backend/envelope.h"

#include <gtest/gtest.h>

#include "platform/base/logger.h"
#include "support/json_text.h"

namespace Kalvon::SDK {
namespace {

TEST(Envelope, GivesCodeMessageAndTheProfileOfANamedSuccess) {
  using enum ResponseCode;
  struct Case {
    const char* text;
    ResponseCode code;
    const char* message;
    bool hasProfile;
    int errors;
  };
  // The code "201" is read although it is text, while the message 5 gives an empty one. A list as
  // the code quietly becomes SUCCESS, but 250 and 302 each log an error. The rows with 409 and 250
  // carry a profile and still yield none.
  const Case cases[] = {
      {R"({"payload": {}})", SUCCESS, "", false, 0},
      {R"({"code": 404, "message": "x"})", NOT_FOUND, "x", false, 0},
      {R"({"code": "201", "message": 5, "payload": {"profile": {}}})", READY, "", true, 0},
      {R"({"code": [], "payload": {"profile": "none"}})", SUCCESS, "", false, 0},
      {R"({"code": 409, "payload": {"profile": {}}})", CONFLICT, "", false, 0},
      {R"({"code": 250, "payload": {"profile": {}}})", SUCCESS, "", false, 1},
      {R"({"code": 302})", UNKNOWN, "", false, 1},
  };
  for (const Case& c : cases) {
    int errors = 0;
    // Made anew for each row, so the count starts from zero.
    base::LogListener log([&](auto&) { ++errors; });
    CloudScriptResult result = BuildCloudScriptFromPlayFabResult(c.text, {});
    EXPECT_EQ(result.code, c.code) << c.text;
    EXPECT_EQ(result.message, c.message) << c.text;
    EXPECT_EQ(result.userProfile.IsMap(), c.hasProfile) << c.text;
    EXPECT_EQ(errors, c.errors) << c.text;
  }
}

TEST(Envelope, AReaderThatFailsLeavesTheCodeAndLogsNoSecret) {
  std::string logged;
  base::LogListener log([&](auto& entry) { logged += entry.ToString(); });
  CloudScriptResult result =
      BuildCloudScriptFromPlayFabResult(R"({"code": 402, "payload": {"secret": "c0ffee"}})",
                                        {.functionName = "Verify",
                                         .functionparameter = Json(R"({"code": 987654, "accessToken": "local-robin"})"),
                                         .profileObtainer = GetProfileAlwaysFromResult});
  EXPECT_EQ(result.code, ResponseCode::INSUFFICIENT_FUNDS);
  EXPECT_TRUE(result.userProfile.IsNone());
  EXPECT_NE(logged.find("Exception getting profile\nfunctionName: Verify"), logged.npos);
  // The first comes from the answer's payload, the other two from the request's parameter.
  for (const char* secret : {"c0ffee", "987654", "local-robin"}) EXPECT_EQ(logged.find(secret), logged.npos) << secret;
}

}  // namespace
}  // namespace Kalvon::SDK
