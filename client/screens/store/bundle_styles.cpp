/*
 * Turns the table "bundleStyles" into a lookup from an id and a context to three display flags.
 * The constructor parses the rows once, and later queries search the finished map. A pair without
 * a row gets the default style, which shows everything.
 */
#include "client/screens/store/bundle_styles.h"

#include "client/screens/store/per_game_data.h"
#include "client/screens/store/store_assets.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {
namespace {

ZarnBundleStyleInfo ReadBundleStyle(const std::string& key, const std::string& json) {
  const base::Value flags = AssetsUtils::ParseOrNone(json);
  if (!flags.IsMap()) {
    base::Logger::LogError("The bundle style {} cannot be read", key);
    // An unreadable style shows everything, since the struct's defaults are true, but a flag
    // absent from a readable one counts as false.
    return {};
  }
  auto isSet = [&](std::string_view flag) { return flags[flag].As<bool>().value_or(false); };
  return {isSet("showSecureCardDrops"), isSet("showCardRarityDrops"), isSet("showRarityCounter")};
}

}  // namespace

ZarnBundleStyleUtil& ZarnBundleStyleUtil::Instance() { return PerGameData<ZarnBundleStyleUtil>(); }

ZarnBundleStyleUtil::ZarnBundleStyleUtil(const SDK::GameData& data) {
  const base::Value sheet = SDK::ReadList(data.sourceData, "bundleStyles", base::EOnNotFound::LogError);
  for (const base::Value& row : sheet.Items()) {
    std::string key, json;
    for (const auto& [column, value] : row.Entries()) {
      // The id must be met before the context's column: "gold" and then "Shop" give the key
      // "goldShop".
      key = column == "Bundle" ? TextOf(value) : key + column;
      if (column != "Bundle") json = TextOf(value);
    }
    // The first row with a key wins.
    if (row.IsMap() && !m_bundleStyles.contains(key)) m_bundleStyles[key] = ReadBundleStyle(key, json);
  }
}

ZarnBundleStyleInfo ZarnBundleStyleUtil::GetBundleStyleInfo(const std::string& bundleId,
                                                            const std::string& context) const {
  auto found = m_bundleStyles.find(bundleId + context);
  // Without the test for an empty id, the context alone could match a row that has no id.
  return bundleId.empty() || found == m_bundleStyles.end() ? ZarnBundleStyleInfo() : found->second;
}

}  // namespace Kalvon::ZarnVorda
