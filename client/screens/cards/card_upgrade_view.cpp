/*
 * Runs the upgrade show as a coroutine for the entry and a set of timed steps after it. Play
 * resets what an earlier show left behind, MoveIn waits for both moves, and SetStatsUpgrade then
 * starts the clock for the rest. The handles of the timed steps are kept in m_initialDelays so
 * that a tap can finish them early. The card from before the upgrade is passed on by address and
 * not copied, so it must stay valid until the gains are shown.
 */
#include "client/screens/cards/card_upgrade_view.h"

#include "client/screens/cards/card_cell.h"
#include "client/screens/cards/card_stat_list.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/copies_bar.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/sound/sound_manager.h"
#include "game/tutorial/handler_lookup.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardUpgradeView, Component, m_cardPopup, m_upgradeRole, m_cardNameUpgrade, m_cardbarUpgrade,
              m_cardcontentUpgrade, m_upgradeCardBarUI, m_upgradeStatsContainer, m_chargeAnimations, m_endAnimations,
              m_upgradeAnimationSkipButton, m_closeUpgradeButton, m_moveEnterTime, m_moveAnimEase,
              m_animTimeProgressBar, m_timeToShowVFXCardUpgrade, m_timeToUpdateCardContent, m_timeToShowStats,
              m_statHiglightDelay);

void CardUpgradeView::OnWake() {
  // Remembered here because MoveIn changes both positions and each new show has to start from the
  // layout's.
  m_cardStart = m_cardcontentUpgrade->GetObject().LocalPosition();
  m_barStart = m_cardbarUpgrade->GetObject().LocalPosition();
  OnTap(m_upgradeAnimationSkipButton, *this, [this] { SkipUpgradeAnimation(); });
}

void CardUpgradeView::OnDisable() {
  // Ends the drain and the timed steps, which are all tied to this component, so none of them runs
  // on a closed view.
  engine::KillTweens(*this);
  if (m_upgradeStatsContainer) m_upgradeStatsContainer->Clear();
}

void CardUpgradeView::Play(const SDK::CardTemplate& before) {
  constexpr float kNameFadeSeconds = 2;
  m_skipUpgradeAnimation = false;
  m_initialDelays.clear();
  AllowClosing(false);
  SetShown(m_chargeAnimations, false);
  SetShown(m_endAnimations, false);

  m_cardPopup->UpdateContent(&before, false);
  const UnitAttributes* unit = CardsUtils::GetAttributes(&before);
  SetText(m_upgradeRole, unit ? ZarnLoc::GetRoleDescription(unit->Role()) : "");
  // The fades belong to the canvas groups and not to this component, so a leftover one must be
  // ended here before alpha is set.
  engine::KillTweens(*m_cardNameUpgrade);
  m_cardNameUpgrade->alpha = 0;
  engine::FadeTo(*m_cardNameUpgrade, 1, kNameFadeSeconds);

  engine::KillTweens(*m_cardbarUpgrade);
  m_cardbarUpgrade->alpha = 1;
  m_upgradeCardBarUI->SetAsMaxLevelUpgrade();
  m_upgradeCardBarUI->ResetLocalPosition();
  Run(MoveIn(&before));
}

Routine CardUpgradeView::MoveIn(const SDK::CardTemplate* before) {
  Object &card = m_cardcontentUpgrade->GetObject(), &bar = m_cardbarUpgrade->GetObject();
  card.SetLocalPosition(m_cardStart);
  bar.SetLocalPosition(m_barStart);
  for (Object* piece : {&card, &bar}) {
    // Keeps x and brings y and z to 0: a card at (-300, -800, 0) goes to (-300, 0, 0). The bar
    // sets off only when the card has arrived, so at 0.25 s each the entry takes half a second.
    const Vec3 place(piece->LocalPosition().x, 0, 0);
    co_await engine::MoveLocalTo(*piece, place, m_moveEnterTime).SetEase(m_moveAnimEase);
  }
  SetStatsUpgrade(*before);
}

void CardUpgradeView::SetStatsUpgrade(const SDK::CardTemplate& before) {
  constexpr float kBarFadeSeconds = 1.3f, kPunch = 0.18f, kPunchSeconds = 0.5f;
  WWiseManager::Play(WWiseManager::SoundsPlayerLevelUp::PlayPlayerLevelUpMainSting);
  SetShown(m_chargeAnimations, true);
  const auto drain = [this](float left) { m_upgradeCardBarUI->SetValue(left); };
  const auto light = [=, this] {
    WWiseManager::Play(Stingers::CardLevelUp);
    engine::FadeTo(*m_cardbarUpgrade, 0, kBarFadeSeconds);
    SetShown(m_chargeAnimations, false);
    SetShown(m_endAnimations, true);
  };
  const auto rise = [=, this, &before] {
    m_cardPopup->UpdateContent(&CardsUtils::GetNextLevel(before), false);
    engine::PunchScale(m_cardcontentUpgrade->GetObject(), Vec3(kPunch), kPunchSeconds, 3);
  };
  const auto tellTutorial = [] {
    if (auto* guide = FindTutorialHandler<IUpgradeCard>(); guide && TutorialUtils::OnFtue()) {
      guide->InvokeOnUpgradeCompleted();
    }
  };
  // With the default times the bar drains for 2.5 s and already fades from 2 s on. The drain is
  // not among the steps below, so a skip does not cut it short.
  engine::NumberTo(*this, m_upgradeCardBarUI->Value(), 0, m_animTimeProgressBar, drain);
  // A skip finishes the steps in the order of this list, not of their times: the light and the new
  // card come before the gains, and the tutorial is told last, though by default its turn comes
  // first, after 1 s.
  m_initialDelays = {engine::After(*this, m_timeToShowVFXCardUpgrade, light),
                     engine::After(*this, m_timeToUpdateCardContent, rise),
                     engine::After(*this, m_timeToShowStats, [this, &before] { ShowGains(before); }),
                     engine::After(*this, m_statHiglightDelay, tellTutorial)};
}

void CardUpgradeView::ShowGains(const SDK::CardTemplate& before) {
  m_upgradeStatsContainer->Build(before);
  m_upgradeStatsContainer->SetStats(before, true);
  // Closing is allowed after the time FadeIn answers with, which is 0 after a skip because the
  // rows then appear at once.
  engine::After(*this, m_upgradeStatsContainer->FadeIn(m_skipUpgradeAnimation), [this] { AllowClosing(true); });
}

void CardUpgradeView::SkipUpgradeAnimation() {
  // ShowGains reads this later. A tap during the entry finds no steps to finish yet, so the moves
  // and the waits run on and only the rows come at once.
  m_skipUpgradeAnimation = true;
  // The list is emptied before the steps run, so a second tap finds nothing to finish again.
  for (engine::Tween& step : std::exchange(m_initialDelays, {})) step.Finish();
}

// Shows exactly one of the two buttons, so a tap either skips or closes.
void CardUpgradeView::AllowClosing(bool allow) {
  SetShown(m_closeUpgradeButton, allow);
  SetShown(m_upgradeAnimationSkipButton, !allow);
}

}  // namespace Kalvon::ZarnVorda
