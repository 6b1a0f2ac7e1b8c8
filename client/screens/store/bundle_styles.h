#pragma once
// Which parts of a content a panel shows. The table "bundleStyles" says so for a bundle or chest in a named context.

#include <map>
#include <string>

namespace Kalvon::SDK {
struct GameData;
}

namespace Kalvon::ZarnVorda {

struct ZarnBundleStyleInfo {
  bool showSecureCardDrops = true, showCardRarityDrops = true, showRarityCounter = true;
};

class ZarnBundleStyleUtil {
 public:
  static ZarnBundleStyleUtil& Instance();  // an exception without game data
  explicit ZarnBundleStyleUtil(const SDK::GameData& data);

  ZarnBundleStyleInfo GetBundleStyleInfo(const std::string& bundleId, const std::string& context) const;  // else all

 private:
  std::map<std::string, ZarnBundleStyleInfo> m_bundleStyles;  // by id and context, written as one word
};

}  // namespace Kalvon::ZarnVorda
