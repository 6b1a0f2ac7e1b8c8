#pragma once
// Which build this is.

#include <cstdint>
#include <string>
#include <string_view>

namespace Kalvon::SDK {

struct RunningVersions;

class VersionHandler {
 public:
  static constexpr std::string_view SdkVersion = "0.28";
  static constexpr std::int32_t SdkBuildNumber = 2804;

  explicit VersionHandler(std::string_view versionJson);  // without a build number: logged and thrown

  std::string buildVersion;
  std::int32_t buildNumber = 0;
  std::string configTag;        // the build number when the file has none
  std::string gameCodeVersion;  // likewise

  // Of the running core; empty while it has no game data.
  std::string GameDataVersion() const;
  std::string GameDataDeployVersion() const;

  std::string MatchmakingVersion() const;  // only builds that agree on it may meet
  RunningVersions Running() const;         // what recordings are checked against
  std::string ToString() const;
};

}  // namespace Kalvon::SDK
