#pragma once
// The icons of those whom a special ability can affect.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class SpecialAbilityTargetIcons : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  engine::Asset<Sprite> GetTargetSprite(const std::string& assetName) const;  // null is a warning

 private:
  std::map<std::string, engine::Asset<Sprite>> m_assets;
};

}  // namespace Kalvon::ZarnVorda
