/*
 * Dresses one model by writing textures, numbers and colours into its renderers' property blocks.
 * Initialize takes a card, its attributes and its side, fetches the finished uniform from
 * ZarnMatchAssetsLoader and the team's number style from MatchColours, and hands them to the
 * setters. Each setter changes only its own properties, and most leave the model as it is when
 * their data is missing.
 */
#include "client/match/looks/team_style.h"

#include "client/match/looks/match_assets_loader.h"
#include "client/match/looks/match_colours.h"
#include "client/match/looks/unit_styles.h"
#include "client/match/stage/quantum_helper.h"
#include "sim/units/card_asset.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {
namespace {

// Reads the block, edits it and writes it back. Starting from an empty block would wipe what other
// setters have put there: the body texture, number and skin colour all share the cloth's block.
template <class Edit>
void EditBlock(engine::Renderer& renderer, Edit edit) {
  engine::MaterialBlock block;
  renderer.GetBlock(block);
  edit(block);
  renderer.SetBlock(block);
}

void SetBlockColour(engine::Renderer& renderer, std::string_view property, Colour colour) {
  EditBlock(renderer, [&](engine::MaterialBlock& block) { block.SetColour(property, colour); });
}

// Asked for anew at each use, as the unit manager may not exist; callers then do without the
// number looks.
const UnitTexturesCollection* NumberLooks() {
  return ZarnUnitManager::Instance() ? ZarnUnitManager::Instance()->TexturesCollection() : nullptr;
}

const UnitStylesCollection* BodyLooks() {
  return ZarnUnitManager::Instance() ? ZarnUnitManager::Instance()->UnitStyleCollection() : nullptr;
}

}  // namespace

DEFINE_FIELDS(TeamStyleUpdater, Component, m_clothMesh, m_helmetMesh, m_sleeveMaterial, m_skinMaterial, m_hairBone,
              m_hairOffset, m_sideRing, m_ownColor, m_rivalColor);

void TeamStyleUpdater::Initialize(const ZarnUnit& unit) {
  // The local side can be told only with a current frame and a unit that has a team, so nothing is
  // changed before both are there.
  if (!QuantumHelper::CurrentFrame() || !unit.HasATeam()) return;
  Initialize(QuantumHelper::IsLocalTeam(unit.team), unit.GetCard()->name, *unit.GetAttributes(), unit.team.index);
}

void TeamStyleUpdater::Initialize(bool isUserTeam, const std::string& id, const UnitAttributes& unitAttributes,
                                  int teamIdx) {
  // Kept first, because Cover names the card when a texture is missing.
  m_cardName = id;
  m_sideRing->colour = isUserTeam ? m_ownColor : m_rivalColor;

  const ZarnMatchAssetsLoader* loader = ZarnMatchAssetsLoader::Current();
  const UniformTexturesSet* textures = loader ? loader->GetUnitTextures(id, teamIdx) : nullptr;
  // A null texture is passed on purpose: Cover logs it and leaves the material's own look.
  SetBodyTexture(textures ? textures->uniformTexture : nullptr);
  SetHelmetTexture(textures ? textures->helmetTexture : nullptr);

  const ZarnUnitManager* manager = ZarnUnitManager::Instance();
  if (const UnitUniformStyle* style = manager ? manager->GetUnitStyle(unitAttributes.Team()) : nullptr) {
    SetNumbersTexture((isUserTeam ? style->local : style->visitor).numbersTexture);
  }
  if (const FavoriteTeamData::Team* team = MatchColours::FavoriteTeamOf(teamIdx)) {
    SetJerseyNumber(unitAttributes.JerseyNumber(), isUserTeam ? team->numberPos : team->numberPosAway,
                    isUserTeam ? team->numberColor : team->numberColorAway);
  } else {
    // Without a known favourite team the digits are still written; only the team's layout and
    // colour are left out.
    SetJerseyNumber(unitAttributes.JerseyNumber(), {}, {});
  }
  SetHair(unitAttributes.HairStyle(), unitAttributes.HairColor(), unitAttributes.Role());
  SetSkinColor(unitAttributes.SkinColor());
}

// Searches the model at each call, so renderers added below it later, are included too.
std::vector<Ref<engine::Renderer>> TeamStyleUpdater::Renders() const {
  const std::vector<engine::Renderer*> all = GetObject().GetAllBelow<engine::Renderer>(true);
  return {all.begin(), all.end()};
}

// Compares the first material by identity. This works after dressing too, since the blocks leave
// materials untouched; a part given its own copy of the material would no longer be found.
std::vector<engine::MeshRenderer*> TeamStyleUpdater::PartsOf(const engine::Asset<engine::Material>& material) const {
  std::vector<engine::MeshRenderer*> parts = GetObject().GetAllBelow<engine::MeshRenderer>(true);
  std::erase_if(parts, [&](const engine::MeshRenderer* part) { return part->MaterialOf(0) != material.get(); });
  return parts;
}

// The material's own tint is for a part that wears nothing.
bool TeamStyleUpdater::Cover(engine::Renderer& part, const engine::Asset<engine::Texture>& texture) const {
  if (!texture) {
    Logger::LogError("Texture for {} {}", m_cardName, part.GetObject().name);
    return false;
  }
  EditBlock(part, [&](engine::MaterialBlock& block) {
    block.SetTexture("_MainTex", texture);
    block.SetColour("_Color", {});
  });
  return true;
}

void TeamStyleUpdater::SetBodyTexture(const engine::Asset<engine::Texture>& texture) {
  // If the cloth can't be covered, the sleeves are left alone as well, so body and sleeves stay
  // alike and the error is logged once.
  if (!Cover(*m_clothMesh, texture)) return;
  for (engine::MeshRenderer* part : PartsOf(m_sleeveMaterial)) {
    // The helmet may share the sleeves' material but has its own texture, which SetHelmetTexture
    // puts on.
    if (part != m_helmetMesh.Get()) Cover(*part, texture);
  }
}

void TeamStyleUpdater::SetHelmetTexture(const engine::Asset<engine::Texture>& texture) {
  Cover(*m_helmetMesh, texture);
}

void TeamStyleUpdater::SetNumbersTexture(const std::string& name) {
  const engine::Asset<engine::Texture> digits = NumberLooks() ? NumberLooks()->FindNumTexture(name) : nullptr;
  if (digits) EditBlock(*m_clothMesh, [&](engine::MaterialBlock& block) { block.SetTexture("_NumTex", digits); });
}

void TeamStyleUpdater::SetJerseyNumber(int number, std::string_view numberConfigId, std::string_view numbersColor) {
  // Units come first, then tens, each as a tenth of the digit strip: 27 gives 0.7 and 0.2, and 7
  // gives 0.7 and 0. Hundreds are dropped, so 127 shows as 27.
  const engine::Vec4 digits = engine::Vec4(number % 10, number / 10 % 10, 0, 0) / 10.0f;
  const auto* config = NumberLooks() ? NumberLooks()->GetNumberConfig(numberConfigId) : nullptr;
  EditBlock(*m_clothMesh, [&](engine::MaterialBlock& block) {
    block.SetVector("_NumTexOffset", digits);
    if (config) {
      // The side number is the same pair of digits moved by the configured offset; a hidden one
      // gets a zero vector.
      block.SetVector("_NumTexSideOffset",
                      config->showNumber ? digits + engine::Vec4(config->offset, 0, 0) : engine::Vec4(0));
    }
    // A text that is no colour leaves the number's present colour.
    if (auto colour = engine::ParseColour(numbersColor)) block.SetColour("_NumberColor", *colour);
  });
}

// Adds a fresh copy of the hair model at each call and removes none, so it is meant to run once
// per model.
void TeamStyleUpdater::SetHair(const std::string& hairStyleName, const std::string& hairColorName,
                               ZarnPosition position) {
  if (hairStyleName.empty() || !BodyLooks()) return;
  const auto* style = BodyLooks()->GetHairStyle(GetUnitPosition(position), hairStyleName);
  if (!style) return;
  Object& hair = Copy(*style->hair->root, m_hairBone);
  hair.SetLocalPosition(m_hairOffset + style->offset);

  std::optional<Colour> colour = hairColorName.empty() ? std::nullopt : BodyLooks()->GetHairColor(hairColorName);
  // An unnamed or unknown colour falls back to the "default" entry. If that is missing too, the
  // hair keeps its material's colour.
  if (!colour) colour = BodyLooks()->GetHairColor("default");
  if (!colour) return;
  for (engine::Renderer* part : hair.GetAllBelow<engine::Renderer>()) SetBlockColour(*part, "_Color", *colour);
}

void TeamStyleUpdater::SetSkinColor(const std::string& skinColor) {
  const std::optional<Colour> colour =
      BodyLooks() && !skinColor.empty() ? BodyLooks()->GetSkinColor(skinColor) : std::nullopt;
  if (!colour) return;
  // The cloth mesh also shows skin, so it takes the colour in a property of its own; its "_Color"
  // belongs to Cover. Pure skin parts are tinted whole.
  SetBlockColour(*m_clothMesh, "_SkinColor", *colour);
  for (engine::MeshRenderer* part : PartsOf(m_skinMaterial)) SetBlockColour(*part, "_Color", *colour);
}

// Several positions share one family: DLine and OLine both give "DL". Positions not named here use
// "QB", so a new one needs a case only if its hair differs.
std::string_view TeamStyleUpdater::GetUnitPosition(ZarnPosition position) {
  switch (position) {
    case ZarnPosition::DLine:
    case ZarnPosition::OLine:
      return "DL";
    case ZarnPosition::DSafety:
    case ZarnPosition::OWideReceiver:
      return "WR";
    default:
      return "QB";
  }
}

}  // namespace Kalvon::ZarnVorda
