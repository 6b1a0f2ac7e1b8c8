#pragma once
// A football card at one level, as the whole app knows it: every template of the app's card definitions is one. It
// needs no match; a match makes its card assets from these.

#include "sdk/gamedata/card_definitions.h"
#include "sim/units/card_asset.h"

namespace Kalvon::SDK {
struct GameData;
}

namespace Kalvon::ZarnVorda {

class ZarnCardTemplate : public SDK::CardTemplate {
 public:
  // A missing key is an error in the log and takes its default: the card stays usable.
  ZarnCardTemplate(const SDK::CardGameData& data, std::int32_t level, const SDK::GameData& gameData);

  ZarnCardCategory Category() const { return m_category; }
  const std::string& FullName() const { return m_fullName; }
  const std::string& OnFieldName() const { return m_onFieldName; }

  std::span<const ZarnEntity> Entities() const { return m_entities; }
  const ZarnEntity* GetEntity(int index) const;     // none beyond them
  const UnitAttributes* GetUnitAttributes() const;  // of the first entity; none when that is no unit

  // The way to the running match and back; none while no match's assets are in the database.
  const ZarnCardAsset* Asset() const;
  static const ZarnCardTemplate* Of(const CardData* asset);

  static const ZarnCardTemplate* Of(const SDK::CardTemplate* card) {
    return dynamic_cast<const ZarnCardTemplate*>(card);
  }

 private:
  ZarnCardCategory m_category = ZarnCardCategory::Defense;
  std::string m_fullName;
  std::string m_onFieldName;
  std::vector<ZarnEntity> m_entities;
};

// Every card of the game data at every level. They point into the game data.
SDK::CardDefinitions CreateCardDefinitions(const SDK::GameData& gameData);

// The asset points back to its template, which has to outlive the match.
std::shared_ptr<ZarnCardAsset> CreateCardAsset(const ZarnCardTemplate& card);

}  // namespace Kalvon::ZarnVorda
