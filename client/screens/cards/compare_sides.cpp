/*
 * Fills the parts of the card comparison. The header, the status and the special ability each take
 * one card through SetSelectedCard and are used again for the next one, so each call has to set or
 * clear whatever the former card left behind. The stat row differs: it takes the values of both
 * cards at once and marks which is greater. Ownership, titles and sprites come from CardsUtils.
 */
#include "client/screens/cards/compare_sides.h"

#include "client/match/looks/special_ability_targets.h"
#include "client/screens/cards/card_cell.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"
#include "sdk/gamedata/special_abilities.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnCardCompareCardHeader, Component, m_card, m_cardName, m_level, m_portrait, m_raritySeparator,
              m_grayscaleOnLockedCard, m_grayScaleMaterial);

void ZarnCardCompareCardHeader::SetSelectedCard(const ZarnCardTemplate& card) {
  const bool owned = CardsUtils::IsOwned(card);
  m_card->UpdateContent(&card, false);
  if (!owned) m_card->HideCardBar();
  CardsUtils::ShowPortrait(m_portrait, m_bigCardImage, card);
  // Null takes the grey material off again when an owned card follows a locked one.
  if (m_grayscaleOnLockedCard) m_portrait->material = owned ? nullptr : m_grayScaleMaterial;
  m_cardName->text = CardsUtils::GetTitle(card);
  m_level->text = CardsUtils::GetLevelText(card);
  CardsUtils::ShowSprite(m_raritySeparator,
                         CardsUtils::GetSprite(card.Data().rarity->id + "_card_popup_rarity_separator"));
}

DEFINE_FIELDS(ZarnCardCompareCardStatus, Component, m_textHolder, m_statusText, m_trophyPrefab, m_cardPrefab,
              m_unlocksInStadium, m_useButton);

void ZarnCardCompareCardStatus::OnWake() {
  // The card is read at the tap, so one binding serves every card shown later. SetSelectedCard
  // must have run before the first tap, and the template has to live as long as it is on show,
  // since only its address is kept.
  OnTap(m_useButton, *this, [this] { ClickedUseButton.Raise(*m_currentCard); });
}

void ZarnCardCompareCardStatus::SetSelectedCard(const ZarnCardTemplate& card) {
  m_currentCard = &card;
  const bool owned = CardsUtils::IsOwned(card);
  // A negative slot means that the card is not in the current deck; one that sits only in another
  // deck can still be used.
  const bool usable = owned && SDK::SignedInUser().CurrentDeck().GetCardSlot(card.CardName()) < 0;
  m_useButton->SetActive(usable);
  m_textHolder->SetActive(!usable);
  m_cardPrefab->SetActive(owned);
  m_trophyPrefab->SetActive(!owned);
  // An owned card outside the deck gets this text too, but its holder is hidden then and the
  // button stands in its place. Stadiums count from 0 in the data and from 1 on screen, so 2 is
  // shown as 3.
  m_statusText->text = owned ? ZarnLoc::GetTranslationOrDefault("CardCompare/cardInDeck")
                             : ZarnLoc::Format(m_unlocksInStadium, {std::to_string(card.Data().stadium + 1)});
}

DEFINE_FIELDS(ZarnCardCompareSpecialAbility, Component, m_zarnCardStatUIItem, m_zarnCardTargetUIItem,
              m_specialAbilityTargets, m_specialAbilityContainer, m_specialAbilityTextContainer, m_infoButton,
              m_tootlip, m_shortDesc, m_useShortDescription);

void ZarnCardCompareSpecialAbility::SetSelectedCard(const ZarnCardTemplate& card) {
  // The rows are copies made for the former card; left alone, they would pile up with each
  // selection.
  for (const auto& row : std::exchange(m_targetRows, {})) engine::Destroy(row->GetObject());
  m_tootlip->Hide();
  const SpecialAbilityDefinition* ability = CardsUtils::GetSpecialAbility(card);
  // Three cases: the effect with its targets, a short text for the ability, or the text for none.
  // The last also hides the info button, which would have nothing to explain.
  const bool inDetail = ability && !m_useShortDescription;
  SetShown(m_specialAbilityContainer, inDetail);
  SetShown(m_specialAbilityTextContainer, !inDetail);
  SetShown(m_infoButton, ability != nullptr);
  if (!inDetail) {
    SetText(m_shortDesc, ZarnLoc::GetSpecialAbilityDescription(ability ? ability->id + "_shortDesc" : "sp_none"));
  }
  if (!ability) return;
  m_tootlip->SetTitle(ZarnLoc::GetTranslationOrDefault("Deck/title_special_ability"));
  m_tootlip->SetDescription(ZarnLoc::GetSpecialAbilityDescription(ability->id));
  if (inDetail) ShowEffect(*ability);
}

// Expects the rows of the former card to be gone. Each copy is kept in m_targetRows, from where
// the next SetSelectedCard destroys it.
void ZarnCardCompareSpecialAbility::ShowEffect(const SpecialAbilityDefinition& ability) {
  m_zarnCardStatUIItem->UpdateValue({"CardStats/" + ability.buffName, fmt::format("{}", ability.buffMagnitude)});
  for (const std::string& target : ability.targets) {
    m_targetRows.push_back(engine::Copy(*m_zarnCardTargetUIItem, m_specialAbilityContainer));
    m_targetRows.back()->FillView(ZarnLoc::GetTranslationOrDefault("CardTargets/" + target),
                                  m_specialAbilityTargets->GetTargetSprite(target));
  }
}

DEFINE_FIELDS(ZarnCardCompareCardStatUIItem, ZarnCardStatUIItem, m_secondStatValue, m_firstStatStatus,
              m_secondStatStatus);

void ZarnCardCompareCardStatUIItem::UpdateValue(const Data& data, const Data& secondData) {
  // The base fills the row first; the value it wrote is then replaced by the standardized text, so
  // that both sides read alike.
  UpdateValue(data);
  const StandardizedAttribute first = GetStandardizedAttribute(data.statValue);
  const StandardizedAttribute second = GetStandardizedAttribute(secondData.statValue);
  m_statValue->text = first.text;
  m_secondStatValue->text = second.text;
  // Numbers are compared, not texts, which would put "9" above "10". With 120 against 100 the
  // first side gets the up arrow and the second the down arrow; equal values show neither.
  ShowArrow(*m_firstStatStatus, first.number, second.number);
  ShowArrow(*m_secondStatStatus, second.number, first.number);
}

void ZarnCardCompareCardStatUIItem::ShowArrow(Text& label, double own, double other) {
  label.SetActive(own != other);
  label.text = own > other ? "<sprite name=up-arrow>" : "<sprite name=down-arrow>";
}

}  // namespace Kalvon::ZarnVorda
