/*
 * Fills one row from a ChallengeProgress: texts, bar, reward and claim button. The forms differ in
 * their Show, but each comes through ShowProgress, which sets the bar and arms the button afresh,
 * so a row can serve one challenge after another. A tap runs the claimAction given by the list;
 * the row does not claim by itself. The game's rows also keep a copy of what they show, by which
 * their list finds them again after a claim.
 */
#include "client/screens/progress/challenge_rows.h"

#include "client/app/services/menu_links.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/progress/reward_strip.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

void ShowAchievementTexts(const std::string& id, Text& title, Text& description) {
  title.text = ZarnLoc::GetTranslationOrDefault("Achievements/" + id + "_id");
  description.text = ZarnLoc::GetTranslationOrDefault("Achievements/" + id + "_description");
}

}  // namespace

DEFINE_FIELDS(ChallengeUIElement, Component, m_id, m_progress, m_fillbar, m_reward, m_claimRewardButton);

void ChallengeUIElement::Show(const ChallengeProgress& progress, std::function<void()> claimAction) {
  m_id->text = ZarnLoc::GetTranslationOrDefault(progress.GetID());
  m_reward->sprite = CardsUtils::GetChestSprite(progress.GetAsset());
  ShowProgress(progress, std::move(claimAction));
}

// The text is held between 0 and the target, while the bar gets the plain ratio: 12 of 10 reads as
// 10 of 10, with a fillAmount of 1.2. A target of 0 gives a full bar.
void ChallengeUIElement::ShowProgress(const ChallengeProgress& progress, std::function<void()> claimAction) {
  const float target = progress.Target();
  m_progress->text = fmt::format("{}/{}", std::min(std::max(progress.Current(), 0.0f), target), target);
  m_fillbar->fillAmount = progress.Ratio();
  m_claimRewardButton->interactable = progress.IsReadyToBeClaimed();
  // Cleared before the early return, so that a row used again for an unfinished challenge does not
  // keep the claim of the one before.
  m_claimRewardButton->clicked.Clear();
  if (!progress.IsReadyToBeClaimed()) return;
  // The permission is asked at the tap and not at Show, since it changes while the row is on
  // screen; a refusal leaves the button usable for another try. Once accepted, the button is
  // switched off before claimAction runs, so a second tap cannot claim twice. The next
  // ShowProgress decides about it again.
  m_claimRewardButton->clicked.Add(*this, [this, claimAction] {
    if (CanClaimDailyChallenge && !CanClaimDailyChallenge()) return;
    m_claimRewardButton->interactable = false;
    claimAction();
  });
}

// ---- The plain forms

DEFINE_FIELDS(DailyChallengesUIElement, ChallengeUIElement);

// Showing a finished, unclaimed challenge is what reports it as completed. The call is not waited
// for, and it is made again at each Show until the reward is claimed.
void DailyChallengesUIElement::Show(const ChallengeProgress& progress, std::function<void()> claimAction) {
  ChallengeUIElement::Show(progress, std::move(claimAction));
  if (progress.IsReadyToBeClaimed()) {
    base::Detach(SDK::RunningCore().DailyChallenges()->MarkCompleted(progress.GetID()));
  }
}

DEFINE_FIELDS(ZarnAchievementsUIElement, ChallengeUIElement, m_description, m_currencyTextPrefab, m_rewardsContainer,
              m_rewardsTitle, m_onNormalState, m_onReadyToBeClaimedState);

// The word may stand anywhere and in any case: "Big_Cooler_2" counts as one.
bool ZarnAchievementsUIElement::IsCooler(std::string_view bundleId) {
  return base::ToLower(bundleId).find("cooler") != std::string::npos;
}

// The base Show is left out, since it would translate the bare id as the title and put a chest in
// m_reward. Here the button is hidden, not just disabled, while there is nothing to claim.
void ZarnAchievementsUIElement::Show(const ChallengeProgress& progress, std::function<void()> claimAction) {
  m_rewardsTitle->SetTerm("Achievements/RewardsTitle");
  ShowAchievementTexts(progress.GetID(), *m_id, *m_description);
  ShowProgress(progress, std::move(claimAction));
  ShowRewards(progress);
  m_claimRewardButton->SetActive(progress.IsReadyToBeClaimed());
  UpdateUIState(progress);
}

// The old content goes first, because a cooler's picture is a newly created object and would pile
// up when the row is shown again. A bundle the game data does not know leaves the container empty.
void ZarnAchievementsUIElement::ShowRewards(const ChallengeProgress& progress) {
  DestroyChildren(*m_rewardsContainer, &m_currencyTextPrefab->GetObject());
  const SDK::BundleDefinition* bundle = SDK::LoadedGameData().bundleContentData.GetById(progress.GetBundle());
  if (!bundle) return;
  if (IsCooler(bundle->id)) {
    CreateObject("Cooler", m_rewardsContainer).Add<Image>().sprite = CardsUtils::GetSprite(progress.GetAsset());
    return;
  }
  FillList(*m_rewardsContainer, *m_currencyTextPrefab, bundle->bundleContent,
           [](CurrencyText& line, const auto& item) { line.SetValue(item.itemId, static_cast<int>(item.quantity)); });
}

// A claimed challenge changes neither look: the row keeps the one it had.
void ZarnAchievementsUIElement::UpdateUIState(const ChallengeProgress& progress) {
  if (progress.IsClaimed()) return;
  (progress.IsReadyToBeClaimed() ? m_onReadyToBeClaimedState : m_onNormalState).ActivateState(false);
}

// ---- The game's

DEFINE_FIELDS(ZarnChallengeUIElement, ChallengeUIElement, m_onNormalState, m_onReadyToBeClaimedState, m_claimedState,
              m_description, m_canvasGroup, m_rewardContainer, m_normalRewardContainer, m_readyRewardContainer,
              m_rewards);

void ZarnChallengeUIElement::Show(const ChallengeProgress& progress, std::function<void()> claimAction) {
  m_shown = progress;
  engine::KillTweens(*m_canvasGroup);  // it may come from the pool in the middle of its fade
  m_canvasGroup->alpha = 1;
  ShowTexts(progress.GetID());
  ShowProgress(progress, std::move(claimAction));
  m_rewards->Show(progress.GetBundle());
  // This has to follow ShowProgress, which clears the button's handlers.
  m_claimRewardButton->clicked.Add(*this, [this] { EnableState(RewardState::Claimed); });

  const bool isReady = progress.IsReadyToBeClaimed();
  m_rewardContainer->sprite = isReady ? m_readyRewardContainer : m_normalRewardContainer;
  // Finished and unclaimed is ready, finished and claimed is claimed, and 4 of 10 is normal.
  EnableState(isReady                ? RewardState::ReadyToBeClaimed
              : progress.IsClaimed() ? RewardState::Claimed
                                     : RewardState::Normal);
}

// The array follows the order of RewardState, whose value is the index: Claimed is 0, Normal 1,
// ReadyToBeClaimed 2. A new state needs its look at the same place.
void ZarnChallengeUIElement::EnableState(RewardState state) {
  const std::array looks{&m_claimedState, &m_onNormalState, &m_onReadyToBeClaimedState};
  looks.at(static_cast<std::size_t>(state))->ActivateState(false);
}

// The row stays active until the fade has ended, so the list still counts it as shown up to then.
engine::Tween ZarnChallengeUIElement::FadeOutAndDisable(const TweenSettings& tweenSettings) {
  return ZarnAnimationUtils::FadeOut(*m_canvasGroup, tweenSettings).OnEnd([this] { SetActive(false); });
}

const Object& ZarnChallengeUIElement::RewardTransform() const { return m_rewards->GetObject(); }

DEFINE_FIELDS(ZarnAchievementUIElement, ZarnChallengeUIElement);

void ZarnAchievementUIElement::ShowTexts(const std::string& id) { ShowAchievementTexts(id, *m_id, *m_description); }

DEFINE_FIELDS(ZarnDailyChallengesUIElement, ZarnChallengeUIElement, m_deepLinkButton);

// An unknown id and an empty link both hide the button. It is set either way, as a reused row may
// still show the one of its last challenge.
void ZarnDailyChallengesUIElement::ShowTexts(const std::string& id) {
  m_id->text = ZarnLoc::GetDailyChallengeTitle(id);
  m_description->text = ZarnLoc::GetDailyChallengeDescription(id);
  const ZarnDailyChallengesInfo* info = DailyChallengesInfoUtil::TryGetInfoData(id);
  const bool hasLink = info && !info->deepLink.empty();
  m_deepLinkButton->SetActive(hasLink);
  if (hasLink) m_deepLinkButton->SetupLink(info->deepLink);
}

DEFINE_FIELDS(AchievementsUIElement, ChallengeUIElement);

}  // namespace Kalvon::ZarnVorda
