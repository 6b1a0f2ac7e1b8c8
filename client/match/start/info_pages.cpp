/*
 * Fills the information pages with texts, cards and ability data. The base Setup resolves the
 * configured card ids into m_cards and translates the title and body, so the derived pages call it
 * before they use the cards. Combos spreads the cards over several detail panels, Tips replaces
 * the way the title is translated, and Spotlight adds stadium, team logo, player name and special
 * ability. The detail panel itself accepts a card that is null or no unit, and so the pages can
 * pass on what they have.
 */
#include "client/match/start/info_pages.h"

#include "client/app/core/app_core.h"
#include "client/match/looks/special_ability_targets.h"
#include "client/match/start/player_looks.h"
#include "client/screens/cards/card_stat_rows.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/special_abilities.h"
#include "sdk/user/signed_in.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

// Terms are given without their category: "title_specialAbilities" is looked up as
// "Matchmaking/title_specialAbilities". A page may leave a label unset, and Tips relies on that to
// keep the base from writing its title.
void ShowPageTerm(const Ref<Text>& label, const std::string& term) {
  if (label) label->text = ZarnLoc::GetTranslationOrDefault("Matchmaking/" + term);
}

}  // namespace

DEFINE_FIELDS(MatchmakingInfoPlayerDetails, Component, m_positionText, m_imagePositionBackground,
              m_positionTypeFullText, m_imageArchetypeIcon, m_imageArchetypeBackground, m_archetypeFullText, m_color);
DEFINE_FIELDS(MatchmakingInfoWindowPlayerSpotlight, MatchmakingInfoWindowUIBase, m_stadiumAvailable, m_indexStadium,
              m_stadiumAvailableCopy, m_zarnCardStatUIItem, m_zarnCardTargetUIItem, m_specialAbilityTargets,
              m_specialAbilityContent, m_specialAbilitieTitle, m_specialAbilitieContent, m_contentSpecialAbilitiesLoc,
              m_imageTeamLogo, m_teamLogoId, m_matchmakingInfoPlayerDetails, m_playerName);

// A card that is null or has no unit attributes is logged, and the panel keeps what it showed
// before.
void MatchmakingInfoPlayerDetails::Setup(const ZarnCardTemplate* card) {
  const UnitAttributes* unit = card ? card->GetUnitAttributes() : nullptr;
  if (!unit) return Logger::LogError("[MatchmakingInfoPlayerDetails.Setup] ZarnCardTemplate is null...");
  const std::string& rarity = card->Data().rarityId;
  const std::string role = ZarnLoc::GetRole(unit->Role());

  // Sprite names are put together from the card's values, and the order of the parts differs: for
  // the rarity "rare" the position background is "rare_position_bg", while the archetype
  // background starts with the role and ends in "_archetype_bg_rare".
  ShowSpriteIfKnown(m_imagePositionBackground->sprite, rarity + "_position_bg");
  m_positionText->text = role;
  m_positionTypeFullText->text = ZarnLoc::GetRoleDescription(unit->Role());
  ShowSpriteIfKnown(m_imageArchetypeBackground->sprite, role + "_archetype_bg_" + rarity);
  ShowSpriteIfKnown(m_imageArchetypeIcon->sprite, unit->Archetype() + "_archetype_icon");
  m_archetypeFullText->text = ZarnLoc::GetArchetype(unit->Archetype());
  m_archetypeFullText->colour = m_color->GetColorById(rarity + "_card_archetype_text");
}

DEFINE_FIELDS(MatchmakingInfoWindowUIBase, Component, m_listcardId, m_title, m_description, m_titleLoc, m_infoBodyLoc,
              m_type);

void MatchmakingInfoWindowUIBase::Setup() {
  // Setup may run again on the same page, and the cards of the last run must not pile up. The
  // entries keep the order of m_listcardId.
  m_cards.clear();
  for (const std::string& id : m_listcardId) {
    m_cards.push_back(ZarnCardTemplate::Of(SDK::Core::Instance()->CardDef()->GetCardTemplate(id)));
  }
  ShowPageTerm(m_title, m_titleLoc);
  ShowPageTerm(m_description, m_infoBodyLoc);
}

DEFINE_FIELDS(MatchmakingInfoWindowPlayerCombos, MatchmakingInfoWindowUIBase, m_matchmakingInfoPlayerDetails);

void MatchmakingInfoWindowPlayerCombos::Setup() {
  MatchmakingInfoWindowUIBase::Setup();
  // The shorter list sets the limit: with 3 cards and 2 panels the third card is not shown, and
  // with 2 cards and 3 panels the third panel is left untouched.
  for (std::size_t i = 0; i < std::min(m_cards.size(), m_matchmakingInfoPlayerDetails.size()); ++i) {
    m_matchmakingInfoPlayerDetails[i]->Setup(m_cards[i]);
  }
}

DEFINE_FIELDS(MatchmakingInfoWindowPlayerTips, MatchmakingInfoWindowUIBase, m_infoBodyText);

void MatchmakingInfoWindowPlayerTips::Setup() {
  const Ref<Text> title = std::exchange(m_title, nullptr);  // with the category in front its key would be unknown
  MatchmakingInfoWindowUIBase::Setup();
  // The label has to be back before SetText, which now looks the title up by its full key.
  m_title = title;
  SetText(m_title, ZarnLoc::GetTranslationOrDefault(m_titleLoc));
  ShowPageTerm(m_infoBodyText, m_infoBodyLoc);
}

void MatchmakingInfoWindowPlayerSpotlight::Setup() {
  MatchmakingInfoWindowUIBase::Setup();
  // The title and body are already set at this point; the remaining parts of the page stay as they
  // were.
  if (m_cards.empty()) {
    return Logger::LogError("[MatchmakingInfoWindowPlayerSpotlight.Setup] the list ZarnCardTemplate is empty... ");
  }
  const std::string stadium =
      ZarnLoc::GetTranslationOrDefault("Matchmaking/title_stadiumAvailable") + " " + m_indexStadium;
  SetText(m_stadiumAvailable, stadium);
  SetText(m_stadiumAvailableCopy, stadium);
  ShowPageTerm(m_specialAbilitieTitle, "title_specialAbilities");
  ShowPageTerm(m_specialAbilitieContent, m_contentSpecialAbilitiesLoc);
  m_imageTeamLogo->sprite = UnityCore::Instance()->FavoriteTeamCollection()->GetAsset(m_teamLogoId);

  // One panel serves the whole list, so of several unit cards the last one's details and name stay
  // visible.
  for (const ZarnCardTemplate* card : m_cards) {
    m_matchmakingInfoPlayerDetails->Setup(card);
    // The panel has already logged such a card, and ShowSpecialAbility dereferences the unit
    // attributes without a check.
    if (!card || !card->GetUnitAttributes()) continue;
    m_playerName->text = card->FullName();
    // A failure in the ability data costs the page just that section; details and name are already
    // in place.
    try {
      ShowSpecialAbility(*card);
    } catch (const std::exception&) {
      Logger::LogException(
          std::current_exception(),
          "[MatchmakingInfoWindowPlayerSpotlight.Setup] Failed to get card special ability description!");
    }
  }
}

// The caller must have made sure that the card has unit attributes. An ability without a
// definition leaves the stat and the target rows unchanged.
void MatchmakingInfoWindowPlayerSpotlight::ShowSpecialAbility(const ZarnCardTemplate& card) {
  const SpecialAbilitiesGameData abilities(SDK::LoadedGameData().sourceData);
  const SpecialAbilityDefinition* ability = abilities.definitions.Find(card.GetUnitAttributes()->SpecialAbility());
  if (!ability) return;
  // The buff name serves as the translation key, so "speed" would be shown through
  // "CardStats/speed".
  m_zarnCardStatUIItem->UpdateValue(
      {"CardStats/" + ability->buffName, engine::FormatNumber(ability->buffMagnitude, "")});
  // Makes a row for each target of the ability. Without m_specialAbilityTargets the rows still get
  // their text, but a null sprite.
  engine::FillList(*m_specialAbilityContent, *m_zarnCardTargetUIItem, ability->targets,
                   [this](ZarnCardTargetUIItem& row, const std::string& target) {
                     row.FillView(UnityCore::GetTranslationOrDefault("CardTargets/" + target),
                                  m_specialAbilityTargets ? m_specialAbilityTargets->GetTargetSprite(target) : nullptr);
                   });
}

}  // namespace Kalvon::ZarnVorda
