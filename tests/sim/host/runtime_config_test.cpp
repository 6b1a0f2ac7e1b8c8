/*
 * Checks how a RuntimeConfig is made from a match id and session settings and how it passes
 * through bytes and JSON, and that only online sessions get checksums.
 */
#include "sim/host/runtime_config.h"

#include <gtest/gtest.h>

#include "sdk/gamedata/session_settings.h"

namespace Kalvon::ZarnVorda {
namespace {

using SDK::QuantumSessionSettingsGameData;

TEST(RuntimeConfig, TravelsAsBytesAndAsJson) {
  const RuntimeConfig config = RuntimeConfig::Create("abc", {});
  // The seed doubles with each character and adds its code: 97, then 97 * 2 + 98 = 292, then 292 *
  // 2 + 99 = 683.
  EXPECT_EQ(config.seed, 683);
  const simulation::Bytes bytes = config.ToByteArray();
  EXPECT_EQ(bytes.size(), 32u);
  EXPECT_EQ(RuntimeConfig::FromByteArray(bytes), config);
  EXPECT_EQ(RuntimeConfig::FromJson(config.ToJson()), config);
  // The inner object is accepted as well as the one that wraps it.
  EXPECT_EQ(RuntimeConfig::FromJson(config.ToJson()["SDKRuntimeConfig"]), config);
  EXPECT_THROW(RuntimeConfig::FromJson(base::Value::Map({{"Seed", 1}})), std::exception);
}

TEST(RuntimeConfig, TakesItsSeedFromTheLastCharactersOfTheMatchId) {
  const std::string end(32, 'x');
  EXPECT_EQ(RuntimeConfig::GetSeedFromMatchId(""), 0);
  // After 32 further doublings the first character has been shifted out of the 32-bit seed, so it
  // no longer matters.
  EXPECT_EQ(RuntimeConfig::GetSeedFromMatchId("a" + end), RuntimeConfig::GetSeedFromMatchId("b" + end));
  EXPECT_EQ(RuntimeConfig::GetSeedFromMatchId("\U0001F3C8"), 0xD83C * 2 + 0xDFC8);  // two UTF-16 units
}

TEST(RuntimeConfig, ReadsRecordingFlagsByNameAndNumber) {
  auto flags = [](std::string text) {
    QuantumSessionSettingsGameData settings;
    settings.recordingFlags = std::move(text);
    return static_cast<int>(RuntimeConfig::Create("", settings).recordingFlags);
  };
  // Names may be combined with commas and in either case, and a number is taken as it is. An empty
  // text is an error and not the default.
  EXPECT_EQ(flags("default"), 3);
  EXPECT_EQ(flags("Input, checksums"), 3);
  EXPECT_EQ(flags("2"), 2);
  EXPECT_THROW(flags("sometimes"), std::invalid_argument);
  EXPECT_THROW(flags(""), std::invalid_argument);
}

TEST(SessionConfig, HasChecksumsOnlyOnline) {
  const QuantumSessionSettingsGameData settings;
  EXPECT_EQ(CreateSessionConfig(2, true, settings).checksumInterval, 200);
  EXPECT_TRUE(CreateSessionConfig(2, true, settings).checksumCrossPlatformDeterminism);
  EXPECT_EQ(CreateSessionConfig(2, false, settings).checksumInterval, 0);
  EXPECT_FALSE(CreateSessionConfig(2, false, settings).checksumCrossPlatformDeterminism);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
