#pragma once
// Fills the parts of one card face from a card. It is a record inside the component that shows the face, and every part
// but the palette may be left out. screens/match/HandCard lists them for ui/Card.

#include "client/ui/controls/small_pieces.h"
#include "client/ui/controls/tooltip.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class UnitAttributes;
class ZarnCardTemplate;

class ZarnCardContent {
 public:
  RECORD(m_cardImage, m_cardBackground, m_cardFrame, m_cardGradient, m_frame, m_positionBg, m_archetypeBg,
         m_archetypeIcon, m_energyIcon, m_labelBackground, m_elixirCost, m_displayedName, m_level, m_archetypes,
         m_positions, m_stadium, m_color, m_positionTooltip, m_highlightBackgroundGlow, m_highlightSideReflection,
         m_glowUpgrade, m_cardBgSuffix, m_cardFrameSuffix, m_positionBgSuffix, m_archetypeBgSuffix,
         m_archetypeIconSuffix, m_cardArchetypeTextSuffix, m_cardRarityFontMaterialSuffix)

  void SetContent(const SDK::CardTemplate* card, bool onMatch);  // in a match with the short name; nothing for null
  void OnLocalizationChange();

  const ZarnCardTemplate* CardTemplate() const { return m_cardTemplate; }  // the last one shown
  const UnitAttributes* GetCardAttributes() const;
  std::string GetCardPosition() const;  // both empty without a card
  std::string GetCardArchetype() const;
  engine::Asset<engine::Material> GetCardArchetypeColor(const SDK::CardTemplate* card) const;

  Ref<Image> m_cardImage, m_cardBackground, m_cardFrame;
  Ref<Image> m_cardGradient, m_frame;  // these take the rarity's colour
  Ref<Image> m_positionBg, m_archetypeBg, m_archetypeIcon, m_energyIcon, m_labelBackground;
  Ref<Text> m_elixirCost, m_displayedName, m_level;
  std::vector<Ref<Text>> m_archetypes, m_positions;
  Ref<Text> m_stadium;
  engine::Asset<ZarnUIColor> m_color;
  Ref<ZarnTooltip> m_positionTooltip;
  Ref<Image> m_highlightBackgroundGlow, m_highlightSideReflection, m_glowUpgrade;

 private:
  void SetSprites(const std::string& rarity);
  void SetColours(const std::string& rarity);

  std::string m_cardBgSuffix = "_card_bg", m_cardFrameSuffix = "_card_frame", m_positionBgSuffix = "_position_bg",
              m_archetypeBgSuffix = "_archetype_bg", m_archetypeIconSuffix = "_archetype_icon",
              m_cardRarityFontMaterialSuffix = "_rarity_font_material";
  std::string m_cardArchetypeTextSuffix = "_card_archetype_text";  // empty: those labels keep their colour

  const ZarnCardTemplate* m_cardTemplate = nullptr;
  struct Request : base::Lifetime {};
  std::shared_ptr<Request> m_portraitRequest;  // ends with the next card, so that a late picture is dropped
};

}  // namespace Kalvon::ZarnVorda
