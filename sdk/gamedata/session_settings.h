#pragma once
// Settings of the simulation's session, so that the live game can be tuned without a new program.

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct QuantumSessionSettingsGameData {
  enum class ThreadPriority { Lowest, BelowNormal, Normal, AboveNormal, Highest };

  std::int32_t updateFps = 16;
  bool lockstepSimulation = false;
  bool runInBackgroundThread = false;
  ThreadPriority backgroundThreadPriority = ThreadPriority::Normal;
  std::int32_t rollbackWindow = 60;
  bool skipRollbackWhenPossible = false;
  bool exposeVerifiedStatusInsideSimulation = false;
  std::int32_t checksumInterval = 200;
  bool checksumCrossPlatformDeterminism = true;
  bool aggressiveSendMode = false;
  std::int32_t inputDelayMin = 1;
  std::int32_t inputDelayMax = 60;
  std::int32_t inputDelayPingStart = 100;
  std::int32_t inputPacking = 1;
  std::int32_t inputRedundancyStagger = 3;
  std::int32_t inputRepeatMaxDistance = 10;
  std::int32_t inputHardTolerance = 8;
  std::int32_t minOffsetCorrectionDiff = 1;
  bool inputFixedSizeEnabled = false;
  std::int32_t timeCorrectionRate = 4;
  std::int32_t minTimeCorrectionFrames = 1;
  std::int32_t sessionStartTimeout = 0;
  std::int32_t timeScaleMin = 100;
  std::int32_t timeScalePingMin = 100;
  std::int32_t timeScalePingMax = 300;
  std::string recordingFlags = "Default";

  QuantumSessionSettingsGameData() = default;
  // Without an object "quantumSessionSettings" all values above hold; with one, a key that it lacks is 0 or false.
  explicit QuantumSessionSettingsGameData(const Value& titleData);
};

}  // namespace Kalvon::SDK
