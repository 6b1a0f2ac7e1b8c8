#pragma once
// All assets of one match.

#include <memory>
#include <vector>

#include "platform/simulation/assets.h"
#include "sim/schema/forward.h"

namespace base {
class Value;
}
namespace Kalvon::SDK {
class CardDefinitions;
struct MatchSetup;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

// Ready for the asset database: numbered from 1 on in the order of their guids. A frame names assets by number, so the
// list has to be the same on every device that plays the match. The cards are
// `ZarnCardTemplate`s and outlive the assets.
std::vector<std::shared_ptr<Asset>> CreateMatchAssets(const base::Value& titleData, const SDK::CardDefinitions& cards,
                                                      const SDK::MatchSetup& setup);

}  // namespace Kalvon::ZarnVorda
