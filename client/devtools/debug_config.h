#pragma once
// The switches of test builds and test accounts. They come with the remote settings, as the text "debugOptions".

#include <map>
#include <optional>
#include <string>

#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

// Levels that replace those of the game data.
class UnlockThresholds {
 public:
  explicit UnlockThresholds(const base::Value& data = {});  // of two entries for one feature the first holds
  std::optional<int> GetUnlockLevel(std::string_view feature) const;

 private:
  std::map<std::string, int, std::less<>> m_unlockThresholds;
};

// Without a document that can be read, everything is off and every text is empty.
struct ZarnDebugConfig {
  static constexpr std::string_view kDefaultAwayTeamOption = "default";  // the opponent's own team

  explicit ZarnDebugConfig(const base::Value& data);  // all remote settings

  bool showDebugMenu = false;
  bool showMatchmakingStats = false;
  bool canSkipTutorial = false;
  bool canForceWinMatch = false;
  bool canRemoveLockFromTutorial = false;
  bool showGameIDButtonOnLogs = false;
  bool showProfileWatermark = false;
  bool enableLogsReporter = false;
  bool enableDebugProfileInfo = false;
  bool showFTUEWatermark = false;
  base::Value sourceData;

  // The debug menu may change these.
  std::string localTrainingMatchTypeId;
  UnlockThresholds unlockThresholds;
  bool allowBackfieldUnderlays = false;
  bool showUnderlaysAllPresnap = false;
  bool showRunUnderlays = false;
  bool updateAFUWithGhostPlayType = false;
  bool updateAFUOnPlayTypeChange = false;
  bool showQBGhostUnderlay = false;
  std::string afuDataSheet;
  bool showPlayTypeText = false;
  std::string opponentFavoriteTeam;
};

struct ZarnConfig {
  static ZarnDebugConfig* Config();  // null until the first remote settings have come
  static void Init(const base::Value& data);
  static void Clear();
};

}  // namespace Kalvon::ZarnVorda
