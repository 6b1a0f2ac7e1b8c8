/*
 * Fills the panels that advertise a login bonus cycle by its prize, and celebrates a card once it
 * has been given. Both kinds of panel ask AdvertisedPrize at their start and stay as they were
 * laid out if there is none. Chests, bundles and currencies are handled by
 * ZarnChasePrizeDynamicInitializer. For a card, the shared OnStart finds the template and calls
 * the virtual Initialize, which ZarnCyclePopup extends with a title, the ability and a fade.
 * ZarnChaseSingleCardReward stands apart: its user calls Show, and the continue button calls Hide.
 */
#include "client/screens/progress/chase_prize.h"

#include "client/match/looks/special_ability_targets.h"
#include "client/screens/cards/card_stat_rows.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/progress/login_bonus_screen.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/text.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/special_abilities.h"
#include "sdk/user/signed_in.h"
#include "sim/host/card_template.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

// Null while the login bonus screen does not exist, so callers must check the result before they
// read the prize.
const TimedLoginReward* AdvertisedPrize() {
  return ZarnTimedLoginUI::Instance() ? ZarnTimedLoginUI::GetCycleChaseReward() : nullptr;
}

}  // namespace

// "chest_gold" becomes "gold", the form that both the display name and the chest picture are
// looked up by.
std::string ChestIdOf(const TimedLoginReward& reward) { return base::Replace(reward.asset, "chest_", ""); }

DEFINE_FIELDS(ZarnChasePrizeDynamicInitializer, Component, m_prizeName, m_chestParent, m_ribbon, m_ribbonText, m_locKey,
              m_locKeySuffix);

void ZarnChasePrizeDynamicInitializer::OnStart() {
  using Type = SDK::TimedLoginData::RewardType;
  const TimedLoginReward* prize = AdvertisedPrize();
  if (!prize) return;
  // Hidden before the type is looked at, because InitializeChest alone may bring it back; a
  // currency never has a ribbon.
  SetShown(m_ribbon, false);
  if (prize->type == Type::Chest || prize->type == Type::Bundle) return InitializeChest(*prize);
  if (prize->type != Type::Currency) return;
  SetText(m_prizeName, ZarnLoc::GetTranslationOrDefault(prize->item));
  SetShown(m_chestParent, false);
}

void ZarnChasePrizeDynamicInitializer::InitializeChest(const TimedLoginReward& prize) {
  const std::string chestId = ChestIdOf(prize);
  SetText(m_prizeName, ZarnLoc::GetChestDisplayName(chestId));
  // With the default affixes an item "gems" is looked up as "TimedLogin/gemsRibbon". A missing
  // translation is no error here: it means that this prize has no ribbon, and the ribbon stays
  // hidden.
  const std::optional<std::string> ribbon = engine::Localization::Find(m_locKey + prize.item + m_locKeySuffix);
  SetText(m_ribbonText, ribbon.value_or(""));
  SetShown(m_ribbon, ribbon.has_value());
  if (m_chestParent) m_chest.Show(chestId, {m_chestParent});
}

DEFINE_FIELDS(ZarnChasePrizeInitializer, ZarnSimpleCardView);

void ZarnChasePrizeInitializer::OnStart() {
  // Initialize is virtual, so a ZarnCyclePopup builds its whole panel from this one call.
  if (const TimedLoginReward* prize = AdvertisedPrize()) Initialize(CardsUtils::GetOwnedOrLowest(prize->item));
}

DEFINE_FIELDS(ZarnCyclePopup, ZarnChasePrizeInitializer, m_zarnCardStatUIItem, m_zarnCardTargetUIItem,
              m_specialAbilityContent, m_targets, m_cardGroup, m_title, m_specialAbilityTargets, m_durationAnimation,
              m_cardNameLocSuffix);

void ZarnCyclePopup::Initialize(const SDK::CardTemplate* card) {
  ZarnChasePrizeInitializer::Initialize(card);
  if (!card) return;
  // Has to come after the base call, so that the full name is what remains in the label whatever
  // UpdateCardView put there.
  m_cardName->text = ZarnLoc::GetTranslationOrDefault("Cards/" + card->CardName() + m_cardNameLocSuffix);
  m_title->text = fmt::format("{} {} {}", ZarnLoc::GetTranslationOrDefault("TimedLogin/loginFor"),
                              PlayersLoginBonus().GetActiveCycle().steps.size(),
                              ZarnLoc::GetTranslationOrDefault("TimedLogin/daysToEarn"));
  ShowSpecialAbility(*card);
  // Both start invisible and fade in together. The ability's group is faded even if
  // ShowSpecialAbility has just switched it off, which does no more than leave its alpha at 1.
  for (const Ref<CanvasGroup>& group : {m_cardGroup, m_specialAbilityContent}) {
    group->alpha = 0;
    FadeTo(*group, 1, m_durationAnimation);
  }
}

void ZarnCyclePopup::ShowSpecialAbility(const SDK::CardTemplate& card) {
  const SpecialAbilitiesGameData abilities(SDK::LoadedGameData().sourceData);
  const UnitAttributes* unit = CardsUtils::GetAttributes(&card);
  // Either lookup may fail: the card may have no unit attributes, or its ability no definition.
  // Both cases end in a null ability, which hides the whole section.
  const SpecialAbilityDefinition* ability = unit ? abilities.definitions.Find(unit->SpecialAbility()) : nullptr;
  m_specialAbilityContent->SetActive(ability != nullptr);
  if (!ability) return;
  m_zarnCardStatUIItem->UpdateValue({"CardStats/" + ability->buffName, fmt::format("{}", ability->buffMagnitude)},
                                    false);
  FillList(*m_targets, *m_zarnCardTargetUIItem, ability->targets,
           [this](ZarnCardTargetUIItem& row, const std::string& target) {
             row.FillView(ZarnLoc::GetTranslationOrDefault("CardTargets/" + target),
                          m_specialAbilityTargets->GetTargetSprite(target));
           });
}

DEFINE_FIELDS(ZarnChaseSingleCardReward, ZarnSimpleCardView, m_root, m_fade, m_continueButton, m_dayLabel,
              m_celebrationPopupContainer, m_amount);

void ZarnChaseSingleCardReward::OnStart() {
  OnTap(m_continueButton, *this, [this] { Hide(); });
}

void ZarnChaseSingleCardReward::Show(const SDK::CardTemplate* cardTemplate, int amount) {
  m_root->SetActive(true);
  SetShown(m_fade, true);
  const ZarnTimedLoginUI* screen = ZarnTimedLoginUI::Instance();
  if (!screen) return;
  const TimedLoginCycleInfo& cycle = screen->GetLastStepCycleInfo();
  m_dayLabel->text = LoginDayText(cycle.currentStepIndex);  // other days than the last may give a card too
  // Removes the celebration of an earlier Show, which would otherwise stay beside the new copy.
  DestroyChildren(*m_celebrationPopupContainer);
  m_chaseSingleCardLoadHandler.Load(cycle.celebrationAsset + "Celebration", [this](auto celebration) {
    // Without its celebration the reward is not merely hidden: the whole object is destroyed.
    if (!celebration) return Dispose();
    Copy(*celebration->root, m_celebrationPopupContainer);
  });
  UpdateCardView(cardTemplate);
  m_amount->text = fmt::format("x{}", amount);
  // Three copies read "x3"; for a single one the label is hidden.
  m_amount->SetActive(amount > 1);
}

void ZarnChaseSingleCardReward::Hide() {
  m_root->SetActive(false);
  SetShown(m_fade, false);
}

}  // namespace Kalvon::ZarnVorda
