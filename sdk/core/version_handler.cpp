/*
 * Reads the identity of the build from a JSON text once, in the constructor, and answers questions
 * about versions from it. Whatever concerns game data or the product name is asked of the running
 * core at each call, so those answers can change while the build's own fields stay as read.
 */
#include "sdk/core/version_handler.h"

#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/recording/match_recording.h"

namespace Kalvon::SDK {
namespace {

// Null both without a core and with a core that has no game data yet; the callers turn either into
// an empty text.
const GameData* RunningGameData() { return Core::Instance() ? Core::Instance()->GameData() : nullptr; }

}  // namespace

VersionHandler::VersionHandler(std::string_view versionJson) {
  try {
    Value file = base::DeserializeDictionary(versionJson);
    Read(file, "buildVersion", buildVersion, EOnNotFound::LogError);
    Read(file, "buildNumber", buildNumber);
    Read(file, "configTag", configTag, EOnNotFound::Warning);
    Read(file, "gameCodeVersion", gameCodeVersion, EOnNotFound::Warning);
  } catch (const std::exception&) {
    Logger::LogException(ErrorCodesCore::BootFailedToParseVersionFile, std::current_exception(),
                         "Failed to parse version file. Check if file encoding is not ASCII as this can break parsing "
                         "in some platforms.");
    throw;
  }
  // Comes after the reading because it needs the build number: build 512 without a tag gets the
  // configTag "512".
  if (configTag.empty()) configTag = std::to_string(buildNumber);
  if (gameCodeVersion.empty()) gameCodeVersion = std::to_string(buildNumber);
}

std::string VersionHandler::GameDataVersion() const { return RunningGameData() ? RunningGameData()->dataVersion : ""; }

std::string VersionHandler::GameDataDeployVersion() const {
  return RunningGameData() ? RunningGameData()->versionDeployNumber : "";
}

std::string VersionHandler::MatchmakingVersion() const {
  std::string product = Core::Instance() ? Core::Instance()->GameProductName() : "";
  // For the product "My Game" and the code version "12" this gives "My_Game_12"; without a core
  // the product is empty and the result is "_12".
  return base::Replace(product + "_" + gameCodeVersion, " ", "_");
}

RunningVersions VersionHandler::Running() const { return {gameCodeVersion, GameDataVersion()}; }

std::string VersionHandler::ToString() const {
  return fmt::format(
      "Kalvon SDK Version: {}\nKalvon SDK Build Number: {}\nBuild Version: {}\nBuild Number: {}\nConfig Tag: {}\n"
      "Game Code Version: {}\nGame Data Version: {}\nGame Data Deploy Version: {}",
      SdkVersion, SdkBuildNumber, buildVersion, buildNumber, configTag, gameCodeVersion, GameDataVersion(),
      GameDataDeployVersion());
}

}  // namespace Kalvon::SDK
