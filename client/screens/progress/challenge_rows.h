#pragma once
// One achievement or daily challenge in its list: how far it is, what it gives, and the button that claims it.

#include "client/screens/progress/challenge_progress.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/effects/animation_utils.h"

namespace Kalvon::ZarnVorda {

class CurrencyText;
class ZarnDailyChallengesReward;
class ZarnDeepLinkButton;

class ChallengeUIElement : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Show(const ChallengeProgress& progress, std::function<void()> claimAction);

  std::function<bool()> CanClaimDailyChallenge;  // without it, always

 protected:
  void ShowProgress(const ChallengeProgress& progress, std::function<void()> claimAction);  // and the button

  Ref<Text> m_id;
  Ref<Button> m_claimRewardButton;

 private:
  Ref<Text> m_progress;
  Ref<Image> m_fillbar, m_reward;
};

// ---- The plain forms

class AchievementsUIElement : public ChallengeUIElement {
  DECLARE_FIELDS();
};

class DailyChallengesUIElement : public ChallengeUIElement {
  DECLARE_FIELDS();

 public:
  void Show(const ChallengeProgress& progress, std::function<void()> claimAction) override;
};

// With a line for each thing in the reward, or one picture for a cooler.
class ZarnAchievementsUIElement : public ChallengeUIElement {
  DECLARE_FIELDS();

 public:
  void Show(const ChallengeProgress& progress, std::function<void()> claimAction) override;
  void UpdateUIState(const ChallengeProgress& progress);
  static bool IsCooler(std::string_view bundleId);

 private:
  void ShowRewards(const ChallengeProgress& progress);

  Ref<Text> m_description, m_rewardsTitle;
  Ref<CurrencyText> m_currencyTextPrefab;
  Ref<Object> m_rewardsContainer;
  StateUIObjects m_onNormalState, m_onReadyToBeClaimedState;
};

// ---- The game's

class ZarnChallengeUIElement : public ChallengeUIElement {
  DECLARE_FIELDS();

 public:
  enum class RewardState { Claimed, Normal, ReadyToBeClaimed };

  void Show(const ChallengeProgress& progress, std::function<void()> claimAction) override;
  void EnableState(RewardState state);
  engine::Tween FadeOutAndDisable(const TweenSettings& tweenSettings);

  const ChallengeProgress& Progress() const { return m_shown.value(); }
  const Object& RewardTransform() const;  // from where the reward flies

 protected:
  virtual void ShowTexts(const std::string& id) = 0;

  Ref<Text> m_description;

 private:
  StateUIObjects m_onNormalState, m_onReadyToBeClaimedState, m_claimedState;
  Ref<CanvasGroup> m_canvasGroup;
  Ref<Image> m_rewardContainer;
  engine::Asset<Sprite> m_normalRewardContainer, m_readyRewardContainer;
  Ref<ZarnDailyChallengesReward> m_rewards;
  std::optional<ChallengeProgress> m_shown;
};

class ZarnAchievementUIElement : public ZarnChallengeUIElement {
  DECLARE_FIELDS();

  void ShowTexts(const std::string& id) override;
};

// With a way to where the challenge can be done, if the game data knows one.
class ZarnDailyChallengesUIElement : public ZarnChallengeUIElement {
  DECLARE_FIELDS();

  void ShowTexts(const std::string& id) override;

  Ref<ZarnDeepLinkButton> m_deepLinkButton;
};

}  // namespace Kalvon::ZarnVorda
