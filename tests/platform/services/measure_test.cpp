/*
 * Checks what analytics, telemetry and crash reports leave in a profile's files, and when the
 * attribution is known. The tests call the services, then read the files back through the fixture
 * or move its clock by hand.
 */
#include "platform/services/measure.h"

#include "machine.h"
#include "platform/services/device.h"
#include "support/json_text.h"

namespace services {
namespace {

using Measuring = Machine;

TEST_F(Measuring, AnalyticsWritesFromItsStartOnWithTheHeadersAsTheyStand) {
  auto program = Open();
  IAnalyticsClient& analytics = program->Analytics();
  analytics.SetPlayerId("early");
  analytics.RecordEvent("early", {});
  analytics.Start({});
  analytics.SetPlayerLevel(3);
  analytics.StartCheckpoint("loading", false);
  Pass(250);
  analytics.EndCheckpoint("loading");
  // The first call closes the checkpoint, so this one writes nothing; the single line expected
  // below also shows that the event before Start was dropped.
  analytics.EndCheckpoint("loading");
  EXPECT_EQ(FileText("a/logs/analytics.jsonl"),
            R"({"time":1773230400250,"name":"checkpoint","headers":{"player_level":3},)"
            R"("parameters":{"checkpoint":"loading","duration":250}})"
            "\n");

  program->CrashReports().Log("last words");
  program.reset();
  program = Open();
  // An unreadable file would read as "missing", so the empty text proves that both files are there
  // and were emptied on opening.
  EXPECT_EQ(FileText("a/logs/analytics.jsonl") + FileText("a/crash.log"), "");
  EXPECT_THAT(FileText("a/crash.old.log"), HasSubstr("last words"));
}

TEST_F(Measuring, NoFileHoldsATicketOrTheDeviceId) {
  auto program = Open();
  program->Accounts().SetContext({"SECRET-ticket", "SECRET-token"});
  // Of a device id the first eight characters may be written, so the digits stay and the rest has
  // to go, here and within logged text.
  program->CrashReports().SetKey("deviceId", "12345678SECRET");
  program->CrashReports().Log("signed in as 12345678SECRET with SECRET-token");
  program->Analytics().Start({});
  program->Analytics().SetServerSessionId("SECRET-session");
  Value payload = Json(R"({"rows": [{"session_id": "SECRET", "kept": 1}], "note": "SECRET-session SECRET-ticket"})");
  program->Analytics().RecordEvent("event", payload);
  EXPECT_EQ(CodeOf(program->Players().WriteTelemetry({{"custom", "event", payload}})), 0);

  EXPECT_THAT(FileText("a/crash.log"), AllOf(HasSubstr("deviceId = 12345678\n"), Not(HasSubstr("SECRET"))));
  for (auto file : {"a/logs/analytics.jsonl", "a/logs/telemetry.jsonl"}) {
    EXPECT_THAT(FileText(file), AllOf(HasSubstr(R"([{"kept":1}])"), Not(HasSubstr("SECRET"))));
  }
}

TEST_F(Measuring, TheAttributionIsKnownASecondAfterTheStart) {
  auto program = Open();
  program->Attribution().Start({});
  Pass(999);
  EXPECT_FALSE(program->Attribution().Current());
  Pass(1);
  EXPECT_EQ(program->Attribution().Current().value().deviceId, "local");
}

}  // namespace
}  // namespace services
