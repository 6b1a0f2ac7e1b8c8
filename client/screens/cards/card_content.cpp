/*
 * Fills a card face from a template. SetContent writes the plain texts, has the translated labels,
 * the sprites and the colours set, and last asks for the portrait, which is put in by a callback.
 * The card is kept, so that OnLocalizationChange can write the translated labels again without
 * being given it. Sprite and colour ids are joined from the card's rarity, role or archetype and
 * the suffix fields.
 */
#include "client/screens/cards/card_content.h"

#include "client/app/content/addressable_loader.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

void ZarnCardContent::SetContent(const SDK::CardTemplate* shown, bool onMatch) {
  const ZarnCardTemplate* card = ZarnCardTemplate::Of(shown);
  // Cards without unit attributes are turned away before m_cardTemplate is set. The position and
  // archetype getters rely on this: they test only the template and then use its attributes.
  if (!card || !card->GetUnitAttributes()) return;
  // Set before the calls below, which take the card from this field and not as an argument.
  m_cardTemplate = card;
  SetText(m_displayedName, onMatch ? card->Data().displayName : card->FullName());
  SetText(m_elixirCost, std::to_string(card->ManaCost()));
  for (const Ref<Text>& label : m_positions) SetText(label, GetCardPosition());
  if (m_positionTooltip) m_positionTooltip->SetLocKey(GetCardPosition());
  OnLocalizationChange();
  SetSprites(card->Data().rarity->name);
  SetColours(card->Data().rarity->name);

  m_portraitRequest = std::make_shared<Request>();
  if (ZarnAddressableLoader* loader = ZarnAddressableLoader::Instance()) {
    // The callback holds the image and not this record, so it touches nothing else of the face.
    loader->GetCardSprite(*m_portraitRequest, card->CardName(), [image = m_cardImage](engine::Asset<Sprite> portrait) {
      CardsUtils::ShowSprite(image, std::move(portrait));
    });
  }
}

void ZarnCardContent::OnLocalizationChange() {
  // The language can change before a first card has been shown.
  if (!m_cardTemplate) return;
  for (const Ref<Text>& label : m_archetypes) SetText(label, GetCardArchetype());
  if (m_level) m_level->text = CardsUtils::GetLevelText(*m_cardTemplate);
  if (m_stadium) {
    // Stadiums count from 0 in the data and from 1 for the player: stadium 2 is shown as 3.
    m_stadium->text =
        ZarnLoc::Format("Deck/title_available_on_stadium", {std::to_string(m_cardTemplate->Data().stadium + 1)});
  }
}

void ZarnCardContent::SetSprites(const std::string& rarity) {
  const auto show = [](const Ref<Image>& image, const std::string& id) {
    if (image) CardsUtils::ShowSprite(image, CardsUtils::GetSprite(id));
  };
  // With the default suffix, a rarity named "rare" asks for the sprite "rare_card_bg".
  show(m_cardBackground, rarity + m_cardBgSuffix);
  show(m_cardFrame, rarity + m_cardFrameSuffix);
  show(m_positionBg, rarity + m_positionBgSuffix);
  show(m_archetypeBg, GetCardPosition() + m_archetypeBgSuffix + "_" + rarity);
  show(m_archetypeIcon, GetCardAttributes()->Archetype() + m_archetypeIconSuffix);
}

void ZarnCardContent::SetColours(const std::string& rarity) {
  const auto paint = [this](const auto& view, const std::string& id) {
    if (view) view->colour = m_color->GetColorById(id);
  };
  for (const Ref<Image>& image : {m_cardGradient, m_frame, m_glowUpgrade}) paint(image, rarity);
  paint(m_level, rarity);
  paint(m_highlightBackgroundGlow, "HighlightBGGlow_" + rarity);
  paint(m_highlightSideReflection, "HighlightReflection_" + rarity);
  // Only the archetype labels depend on this suffix. Anything that must be painted in each case
  // has to stand above this return.
  if (m_cardArchetypeTextSuffix.empty()) return;
  for (const Ref<Text>& label : m_archetypes) paint(label, rarity + m_cardArchetypeTextSuffix);
}

const UnitAttributes* ZarnCardContent::GetCardAttributes() const {
  return m_cardTemplate ? m_cardTemplate->GetUnitAttributes() : nullptr;
}

std::string ZarnCardContent::GetCardPosition() const {
  return m_cardTemplate ? ZarnLoc::GetRole(GetCardAttributes()->Role()) : "";
}

std::string ZarnCardContent::GetCardArchetype() const {
  return m_cardTemplate ? ZarnLoc::GetArchetype(GetCardAttributes()->Archetype()) : "";
}

// Works from the card passed in, which need not be the one shown; null gives no material.
engine::Asset<engine::Material> ZarnCardContent::GetCardArchetypeColor(const SDK::CardTemplate* card) const {
  return card ? m_color->GetMaterialById(card->Data().rarity->name + m_cardRarityFontMaterialSuffix) : nullptr;
}

}  // namespace Kalvon::ZarnVorda
