/*
 * Turns the text under "debugOptions" into debug switches and unlock levels, and keeps one such
 * set for the whole program. ZarnConfig::Init builds the set and Clear drops it; in between Config
 * gives a pointer to it, and otherwise null. Without a usable document the constructor returns
 * early, and of the switches it has touched showFTUEWatermark alone.
 */
#include "client/devtools/debug_config.h"

#include "platform/base/json_tools.h"
#include "platform/base/logger.h"

namespace Kalvon::ZarnVorda {

static std::optional<ZarnDebugConfig> g_debugConfig;

// Entries that are no map or name no feature are skipped. Without a level the feature gets 0, and
// when a feature comes twice the first entry counts.
UnlockThresholds::UnlockThresholds(const base::Value& data) {
  for (const base::Value& entry : data.Items()) {
    if (!entry.IsMap()) continue;
    std::string feature;
    int level = 0;
    base::TryGetString(entry, "feature", feature, base::EOnNotFound::Nothing);
    base::TryGetInt(entry, "levelUnlock", level, base::EOnNotFound::Nothing);
    if (!feature.empty()) m_unlockThresholds.try_emplace(feature, level);
  }
}

// The empty optional tells a feature without an entry from one at level 0.
std::optional<int> UnlockThresholds::GetUnlockLevel(std::string_view feature) const {
  auto found = m_unlockThresholds.find(feature);
  return found == m_unlockThresholds.end() ? std::nullopt : std::optional(found->second);
}

ZarnDebugConfig::ZarnDebugConfig(const base::Value& data) {
  using base::EOnNotFound;
  if (!data.IsMap()) return;
  std::string document;
  // On when the data has no debug options; the document may still change it below.
  showFTUEWatermark = !base::TryGetValueFromDic(data, "debugOptions", document, EOnNotFound::Warning);
  if (document.empty()) return;
  try {
    sourceData = base::DeserializeDictionary(document);
  } catch (const std::exception&) {
    base::Logger::LogException(std::current_exception(), "Failed to deserialize debug config info");
  }
  if (!sourceData.IsMap()) return;

  // The pairs hold references, so the loop writes straight into the members, and a missing key
  // leaves its switch as it was.
  const std::pair<std::string_view, bool&> flags[] = {{"showDebugMenu", showDebugMenu},
                                                      {"showMatchmakingStats", showMatchmakingStats},
                                                      {"canSkipTutorial", canSkipTutorial},
                                                      {"canForceWinMatch", canForceWinMatch},
                                                      {"canRemoveLockFromTutorial", canRemoveLockFromTutorial},
                                                      {"showGameIDButtonOnLogs", showGameIDButtonOnLogs},
                                                      {"showProfileWatermark", showProfileWatermark},
                                                      {"enableLogsReporter", enableLogsReporter},
                                                      {"enableDebugProfileInfo", enableDebugProfileInfo},
                                                      {"showFTUEWatermark", showFTUEWatermark}};
  for (const auto& [key, flag] : flags) base::TryGetBool(sourceData, key, flag, EOnNotFound::Nothing);
  base::TryGetBool(sourceData, "ShowUnderlaysAllPresnap", showUnderlaysAllPresnap, EOnNotFound::Warning, true);
  unlockThresholds = UnlockThresholds(sourceData["unlockThresholds"]);

  // Fixed values, not read from the document, yet set just when it gave a map.
  localTrainingMatchTypeId = "localTraining";
  allowBackfieldUnderlays = showRunUnderlays = updateAFUWithGhostPlayType = updateAFUOnPlayTypeChange = true;
  showPlayTypeText = true;
  afuDataSheet = "archetypesCAFUData";
  opponentFavoriteTeam = kDefaultAwayTeamOption;
}

ZarnDebugConfig* ZarnConfig::Config() { return g_debugConfig ? &*g_debugConfig : nullptr; }
// Replaces an earlier set, so a pointer from Config must not be kept across Init or Clear.
void ZarnConfig::Init(const base::Value& data) { g_debugConfig.emplace(data); }
void ZarnConfig::Clear() { g_debugConfig.reset(); }

}  // namespace Kalvon::ZarnVorda
