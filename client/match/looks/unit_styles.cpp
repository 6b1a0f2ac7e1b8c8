/*
 * Finds the pieces of a unit's look by name and gives null or an empty optional when the name is
 * not there. The collections and the set list are data assets searched in place, while
 * ZarnUnitManager builds its own map from the game data once, on waking, so GetUnitStyle finds
 * nothing before that. Hair, skin and digit lookups log a missing name; GetUnitStyle and
 * FindUniformSet leave the reaction to the caller.
 */
#include "client/match/looks/unit_styles.h"

#include "client/match/looks/find_named.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {
namespace {

std::optional<Colour> NamedColour(const std::map<std::string, Colour>& colours, std::string_view kind,
                                  const std::string& name) {
  if (auto found = colours.find(name); found != colours.end()) return found->second;
  Logger::LogError("can't find {} color {}", kind, name);
  return std::nullopt;
}

}  // namespace

DEFINE_FIELDS(UnitStylesCollection, DataAsset, m_hairStyles, m_hairColors, m_skincolors);

const UnitStylesCollection::HairStyle* UnitStylesCollection::GetHairStyle(std::string_view position,
                                                                          std::string_view style) const {
  // Position "QB" with style "default" looks for "QB_hair_default", so both parts must match the
  // asset's spelling exactly.
  const std::string key = fmt::format("{}_hair_{}", position, style);
  const HairStyle* found = FindNamed(m_hairStyles, key, &HairStyle::name);
  if (!found) Logger::LogError("can't find hair style {}", key);
  return found;
}

std::optional<Colour> UnitStylesCollection::GetHairColor(const std::string& color) const {
  return NamedColour(m_hairColors, "hair", color);
}

std::optional<Colour> UnitStylesCollection::GetSkinColor(const std::string& color) const {
  return NamedColour(m_skincolors, "skin", color);
}

DEFINE_FIELDS(UnitTexturesCollection, DataAsset, m_numTextures, m_numberConfigs);

engine::Asset<engine::Texture> UnitTexturesCollection::FindNumTexture(const std::string& id) const {
  if (auto found = m_numTextures.find(id); found != m_numTextures.end()) return found->second;
  if (!id.empty()) Logger::LogError("Num Texture not found {}", id);
  return nullptr;
}

const UnitTexturesCollection::NumberConfig* UnitTexturesCollection::GetNumberConfig(std::string_view id) const {
  const NumberConfig* found = FindNamed(m_numberConfigs, id, &NumberConfig::id);
  // The search has already run for an empty id too; emptiness just keeps the miss out of the log.
  if (!found && !id.empty()) Logger::LogError("Num config not found {}", id);
  return found;
}

DEFINE_FIELDS(ZarnUnitManager, MonoSingleton, m_texturesCollection, m_unitStyleCollection);

void ZarnUnitManager::OnSingletonAwake() {
  const SDK::Core* core = SDK::Core::Instance();
  // Without the core or its game data the map stays empty, and GetUnitStyle then gives null for
  // whatever id it gets.
  if (!core || !core->GameData()) return;
  const base::Value rows = SDK::ReadList(core->GameData()->sourceData, "unitStyles", base::EOnNotFound::LogError);
  for (const base::Value& row : rows.Items()) {
    // A column that yields no text becomes an empty string, so the row is still kept.
    const auto text = [&](const std::string& key) { return row[key].As<std::string>().value_or(""); };
    const auto side = [&](const std::string& name) {
      // Uniform and helmet have a column per side, such as "LocalUniformTexture" and
      // "VisitorUniformTexture", but both sides share the one "NumbersTexture".
      return UnitUniformStyle::Style{text(name + "UniformTexture"), text(name + "HelmetTexture"),
                                     text("NumbersTexture")};
    };
    // try_emplace leaves an existing entry alone, so the first row of a name wins and a later one
    // is logged and dropped.
    if (!m_unitStyles.try_emplace(text("Style"), UnitUniformStyle{side("Local"), side("Visitor")}).second) {
      Logger::LogError("There are two unit styles named {}", text("Style"));
    }
  }
}

const UnitUniformStyle* ZarnUnitManager::GetUnitStyle(const std::string& id) const {
  auto found = m_unitStyles.find(id);
  return found == m_unitStyles.end() ? nullptr : &found->second;
}

DEFINE_FIELDS(ZarnUniformSetList, DataAsset, m_uniformSets);

const ZarnUniformSetList::ZarnUniformSet* ZarnUniformSetList::FindUniformSet(std::string_view id) const {
  return FindNamed(m_uniformSets, id, &ZarnUniformSet::id);
}

DEFINE_FIELDS(ZarnTeamStyle, DataAsset, clothMaterial, helmetMaterial);

}  // namespace Kalvon::ZarnVorda
