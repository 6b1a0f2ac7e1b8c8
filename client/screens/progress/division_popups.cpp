/*
 * Shows the popups of a season's beginning and end. BaseDivisionsPopup handles opening, closing
 * and the shared DivisionPopupIsActive flag, and its subclasses differ in their texts.
 * ZarnDivisionUpdateNotificationWindow turns two division ids into a result, fades it in and runs
 * the caller's action when the player continues. ZarnDivisionRewardsPopup presents the chest that
 * belongs to a rank and division.
 */
#include "client/screens/progress/division_popups.h"

#include "client/screens/progress/division_rows.h"
#include "client/ui/common/views.h"
#include "client/ui/text/ordinals.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/divisions.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kSeasonResultDelay = 0.5f, kSeasonResultFade = 0.25f;

// The translation keys for one kind of result, and whether the glow is lit for it.
struct SeasonOutcome {
  const char *indicator, *rankInfo;
  bool glows;
};
constexpr SeasonOutcome kRemain{"Divisions/sameDivisionKey", "Divisions/divisionRemainKey", true},
    kPromotion{"Divisions/promotionKey", "Divisions/divisionPromotionKey", true},
    kDemotion{"Divisions/demotionKey", "Divisions/divisionDemotionKey", false};

}  // namespace

// ---- A season begins

DEFINE_FIELDS(BaseDivisionsPopup, Component, m_root, m_closeButton, m_popupAnim);

// The division's name is ignored here; DivisionsStartedPopup is the one that displays it.
void BaseDivisionsPopup::Setup(const std::string&, std::function<void()> onClose) {
  m_root->SetActive(true);
  DivisionPopupIsActive = true;
  m_closing = m_closeButton->clicked.Add([this] { Close(); });
  m_onClose = std::move(onClose);
}

void BaseDivisionsPopup::Close() {
  // The popup counts as active until the animation has ended. The flag is cleared before the
  // callback, which may destroy this object.
  m_popupAnim->PlayDisableAnimation([this] {
    m_root->SetActive(false);
    DivisionPopupIsActive = false;
    RunIfSet(m_onClose);
  });
}

void BaseDivisionsPopup::OnDestroy() {
  // Covers a popup destroyed while open, which would leave the shared flag set for good. After an
  // ordinary close the root is already off, and the flag is left alone because another popup may
  // have set it by then.
  if (m_root && m_root->ActiveSelf()) DivisionPopupIsActive = false;
}

DEFINE_FIELDS(DivisionsStartedPopup, BaseDivisionsPopup, m_title, m_description, m_currentUserDivisionName, m_footer);

void DivisionsStartedPopup::Setup(const std::string& currentUserDivisionName, std::function<void()> onClose) {
  BaseDivisionsPopup::Setup(currentUserDivisionName, std::move(onClose));
  m_title->SetTerm("Divisions/started_tile");
  m_description->SetTerm("Divisions/started_description");
  m_footer->SetTerm("Divisions/started_footer");
  m_currentUserDivisionName->text = currentUserDivisionName;
}

// ---- A season has ended

DEFINE_FIELDS(ZarnDivisionUpdateNotificationWindow, Component, m_root, m_divisionIndicator, m_rankInDivision,
              m_rankInfo, m_userDivision, m_continueBtn, m_glowEffects, m_showFadeInScaleFrom, m_showFadeInDuration,
              m_showFadeInEase, m_closeFadeOutDuration, m_closeFadeOutEase);

void ZarnDivisionUpdateNotificationWindow::OnDivisionChanges(int currentDivision, int nextDivision, int place,
                                                             std::function<void()> action) {
  const std::string& currentName = ZarnDivisionUtils::Definition(currentDivision).name;
  const std::string& nextName = ZarnDivisionUtils::Definition(nextDivision).name;
  // Names are compared before ids, so moving between two ids with the same name counts as staying.
  // With different names, 3 to 4 is a promotion and 4 to 3 a demotion.
  const SeasonOutcome& outcome = currentName == nextName          ? kRemain
                                 : currentDivision < nextDivision ? kPromotion
                                                                  : kDemotion;
  m_glowEffects->SetActive(outcome.glows);
  m_divisionIndicator->SetTerm(outcome.indicator);
  m_rankInfo->SetTerm(outcome.rankInfo);
  // If the next division has no name, the current one is displayed instead.
  m_userDivision->text = ZarnLoc::GetDivisionName(nextName.empty() ? currentDivision : nextDivision);
  m_rankInDivision->text =
      ZarnLoc::Format("Divisions/divisionTooltipRanking", {NumberUtils::NumberToOrdinalPosition(place)});
  m_continuing = m_continueBtn->clicked.Add([this, action] {
    Close();
    RunIfSet(action);
  });
  Show();
}

void ZarnDivisionUpdateNotificationWindow::Show() {
  Object& root = m_root->GetObject();
  // A closing that is still running would switch the root off at its end, and with it the new
  // result.
  m_motion.Kill();
  m_root->alpha = 0;
  m_continueBtn->interactable = false;  // while it cannot be seen
  root.SetActive(true);
  root.SetLocalScale(m_showFadeInScaleFrom);
  // With the defaults nothing is seen for 0.5. Then the button starts to work, and the fade of
  // 0.25 runs together with the growth from 0.8 to full size, which takes 0.2; the whole lasts
  // 0.75.
  engine::Sequence opening(*this);
  opening.AppendInterval(kSeasonResultDelay);
  opening.AppendCall([this] { m_continueBtn->interactable = true; });
  opening.Append(FadeTo(*m_root, 1, kSeasonResultFade));
  opening.Join(ScaleTo(root, Vec3(1), m_showFadeInDuration).SetEase(m_showFadeInEase));
  m_motion = opening;
}

void ZarnDivisionUpdateNotificationWindow::Close() {
  // Further presses during the fade must not run the action again.
  m_continuing.End();
  m_motion.Kill();
  engine::Sequence closing(*this);
  closing.Append(FadeTo(*m_root, 0, m_closeFadeOutDuration));
  closing.Join(ScaleTo(m_root->GetObject(), m_showFadeInScaleFrom, m_closeFadeOutDuration));
  // The root stays active until the fade is over, so IsBeingShown remains true for that time.
  m_motion = closing.SetEase(m_closeFadeOutEase).OnEnd([this] { m_root->SetActive(false); });
}

DEFINE_FIELDS(ZarnDivisionRewardsPopup, MonoSingleton, m_fade, m_title, m_rewardIconRoot, m_root, m_closeButton,
              m_congratulationsText, m_claimButton);

void ZarnDivisionRewardsPopup::OnSingletonAwake() {
  // This button closes without running the action given to Show; the claim button runs it, after
  // closing.
  OnTap(m_closeButton, *this, [this] { Close(); });
  OnTap(m_claimButton, *this, [this] { OnClaimReward(); });
}

void ZarnDivisionRewardsPopup::Show(int playerRank, int divisionID, std::function<void()> onClose) {
  m_fade->Show();
  m_root->SetActive(true);
  m_congratulationsText->text =
      ZarnLoc::Format("Leaderboards/congratulationsText", {NumberUtils::NumberToOrdinalPosition(playerRank)});
  // The reward depends on both the division and the rank, and its asset names the chest to be
  // drawn.
  const std::string chestID = ZarnDivisionUtils::GetDivisionReward(divisionID, playerRank).asset;
  m_chest.Show(chestID, {m_rewardIconRoot});
  m_title->SetTerm("Inbox/InboxDivisionRewardTitle");  // the chest looks like the store's, and holds other things
  m_onCloseAction = std::move(onClose);
}

void ZarnDivisionRewardsPopup::OnClaimReward() {
  Close();
  RunIfSet(m_onCloseAction);
}

void ZarnDivisionRewardsPopup::Close() {
  m_root->SetActive(false);
  m_fade->Hide();
  // Removes the picture, so that the next Show starts with an empty place for its chest.
  m_chest.Clear();
}

// Uses the base Setup as it is, so a division name passed to it is never displayed.
DEFINE_FIELDS(DivisionsIntroductionPopup, BaseDivisionsPopup);

}  // namespace Kalvon::ZarnVorda
