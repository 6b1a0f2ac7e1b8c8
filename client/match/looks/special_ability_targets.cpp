/*
 * Looks up a target's icon by exact name; an unknown name logs a warning and gives null, so
 * callers must expect an empty asset.
 */
#include "client/match/looks/special_ability_targets.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(SpecialAbilityTargetIcons, DataAsset, m_assets);

engine::Asset<Sprite> SpecialAbilityTargetIcons::GetTargetSprite(const std::string& assetName) const {
  if (auto found = m_assets.find(assetName); found != m_assets.end()) return found->second;
  Logger::LogWarning("Sprite asset {} not found", assetName);
  return nullptr;
}

}  // namespace Kalvon::ZarnVorda
