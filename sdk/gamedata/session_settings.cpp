/*
 * Fills the simulation's session settings from the title data. The defaults in the header hold
 * only as long as there is no settings object; once there is one, it is taken as complete and each
 * field is set anew from it.
 */
#include "sdk/gamedata/session_settings.h"

namespace Kalvon::SDK {

QuantumSessionSettingsGameData::QuantumSessionSettingsGameData(const Value& titleData) {
  Value settings = ReadMap(titleData, "quantumSessionSettings", EOnNotFound::Nothing);
  if (settings.IsNone()) return;
  auto read = [&](std::string_view key, auto& to) {
    // Read falls back on what the member already holds, so the default has to be cleared first.
    // Without this, an object lacking "RollbackWindow" would leave 60 there instead of 0.
    to = {};
    Read(settings, key, to, EOnNotFound::Nothing);
  };
  read("UpdateFPS", updateFps);
  read("LockstepSimulation", lockstepSimulation);
  read("RunInBackgroundThread", runInBackgroundThread);
  // Read without the helper, because clearing an enum would give its first value, Lowest, while
  // the fallback here is Normal. The policy is stricter as well: ThrowException instead of
  // Nothing.
  base::TryGetEnum(settings, "BackgroundThreadPriority", backgroundThreadPriority, EOnNotFound::ThrowException,
                   ThreadPriority::Normal, true);
  read("RollbackWindow", rollbackWindow);
  read("SkipRollbackWhenPossible", skipRollbackWhenPossible);
  read("ExposeVerifiedStatusInsideSimulation", exposeVerifiedStatusInsideSimulation);
  read("ChecksumInterval", checksumInterval);
  read("ChecksumCrossPlatformDeterminism", checksumCrossPlatformDeterminism);
  read("AggressiveSendMode", aggressiveSendMode);
  read("InputDelayMin", inputDelayMin);
  read("InputDelayMax", inputDelayMax);
  read("InputDelayPingStart", inputDelayPingStart);
  read("InputPacking", inputPacking);
  read("InputRedundancyStagger", inputRedundancyStagger);
  read("InputRepeatMaxDistance", inputRepeatMaxDistance);
  read("InputHardTolerance", inputHardTolerance);
  read("MinOffsetCorrectionDiff", minOffsetCorrectionDiff);
  read("InputFixedSizeEnabled", inputFixedSizeEnabled);
  read("TimeCorrectionRate", timeCorrectionRate);
  read("MinTimeCorrectionFrames", minTimeCorrectionFrames);
  read("SessionStartTimeout", sessionStartTimeout);
  read("TimeScaleMin", timeScaleMin);
  read("TimeScalePingMin", timeScalePingMin);
  read("TimeScalePingMax", timeScalePingMax);
  read("RecordingFlags", recordingFlags);
}

}  // namespace Kalvon::SDK
