#pragma once
// The settings of a session. Replays carry all of them; the session itself reads only the player count, the update
// rate and the checksum interval.

#include <cstdint>

namespace simulation {

struct SessionConfig {
  std::int32_t playerCount = 0;
  bool skipRollbackWhenPossible = false;
  bool runInBackgroundThread = false;
  std::int32_t backgroundThreadPriority = 2;
  bool exposeVerifiedStatusInsideSimulation = false;
  bool checksumCrossPlatformDeterminism = false;
  bool lockstepSimulation = false;
  bool aggressiveSendMode = false;
  std::int32_t updateFPS = 16;        // ticks per second
  std::int32_t checksumInterval = 0;  // ticks between two checksums, 0 for none
  std::int32_t rollbackWindow = 60;
  std::int32_t inputPacking = 1;
  std::int32_t inputHardTolerance = 8;
  std::int32_t inputRedundancyStagger = 3;
  std::int32_t inputRepeatMaxDistance = 10;
  std::int32_t sessionStartTimeout = 0;
  std::int32_t timeCorrectionRate = 4;
  std::int32_t minTimeCorrectionFrames = 1;
  std::int32_t minOffsetCorrectionDiff = 1;
  std::int32_t timeScaleMin = 100;
  std::int32_t timeScalePingMin = 100;
  std::int32_t timeScalePingMax = 300;
  std::int32_t inputDelayMin = 1;
  std::int32_t inputDelayMax = 60;
  std::int32_t inputDelayPingStart = 100;
  bool inputFixedSizeEnabled = false;
  std::int32_t inputFixedSize = 0;
  bool operator==(const SessionConfig&) const = default;
};

// What the game keeps of a running match.
enum RecordingFlags : std::int32_t {
  RecordNone = 0,
  RecordInput = 1,
  RecordChecksums = 2,
  RecordDefault = 3,
  RecordAll = 255
};

}  // namespace simulation
