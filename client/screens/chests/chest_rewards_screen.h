#pragma once
// The opening of a chest, which shows every reward of the game.
//
//   ShowIdle: it drops and rattles --> ShowReward: it opens --> a reward for each tap --> all together --> closed
//
// Whether the profile holds the rewards already is told by comparing it with a snapshot, so a caller takes one before
// his request: by ShowIdle, or by SaveCurrenciesAndCardsBeforeShow. When the request brings nothing he undoes that: by
// Close, or by ResetSavedCurrenciesAndCards.

#include "client/screens/chests/chest_rewards_base.h"

namespace Kalvon::ZarnVorda {

class ChestRewardDetails;
class ChestRewardHolder;
class ChestRewardSummary;
class ChestStage;
class FadeBackgroundUI;
class ZarnCardTemplate;
class ZarnUIColor;

// The seconds that an impatient player can shorten.
struct ChestPace {
  float m_closeWindowDuration = 0.2f, m_chestPunchDuration = 0.2f, m_screenInfoFadeDuration = 0.2f;
  float m_cardMovementDuration = 0.6f, m_rewardDetailsDuration = 0.5f;
  float m_finalRewardItemFadeInTimeInterval = 0.2f, m_finalRewardItemFadeInDuration = 0.2f;
  float m_rewardCounterPunchDuration = 0.2f, m_rewardCounterDuration = 0.4f, m_rewardCounterOverDisplayDuration = 0.4f;
  float m_updateRewardCounterDelay = 0.4f;
  int m_durationReductionMaxAttempts = 3;  // the early taps that it takes
  void Describe(engine::Fields& fields);
};

class ZarnChestRewardsUI : public ChestRewardsUI {
  DECLARE_FIELDS();

 public:
  static ZarnChestRewardsUI* Instance() { return dynamic_cast<ZarnChestRewardsUI*>(ChestRewardsUI::Instance()); }

  // An empty or unknown id means the free chest.
  void ShowIdle(const std::string& chestID);
  void ShowReward(const SDK::ItemCollection& rewards, const std::string& chestID);  // none: an error, and it closes
  void Show(const SDK::ItemCollection& rewards, engine::Asset<Sprite> chestIcon) override;  // from the last chest
  void Close() override;
  static bool HasRewards(const SDK::ItemCollection& rewards) { return !rewards.Empty(); }

  void SaveCurrenciesAndCardsBeforeShow();
  void ResetSavedCurrenciesAndCards();
  void ResetCurrentCardTemplate() { m_oldCards.reset(); }

  void SetOnCloseAction(std::function<void()> action) { OnClose = std::move(action); }
  std::function<void()> OnClose;  // runs once

  void ShowNextReward();  // what a tap does
  void ReduceDurations();

 private:
  using CardsSnapshot = std::map<std::string, std::pair<int /*level*/, int /*copies*/>>;

  // ---- The sequence (chest_rewards_screen.cpp)
  void OnSingletonAwake() override;
  void OnInputDown() override { ShowNextReward(); }
  void UpdateRemainingLabel() override;
  std::string GetLevelText(int level, bool nextLevel) const override;
  void OnShowReward(UIBaseRewardItem& item) override;
  void TakeMissingSnapshots();
  void SaveCurrencies();
  bool WereCardsUpdatedAfterShow() const;
  bool IsCurrencyUpdate(int currentValue, const std::string& id) const;
  void ShowStage();
  Routine ShowRewardsCounter();
  void SkipChestSequence();
  void AllowNextStep(float hintDelay);
  Routine ShowSummary();
  void FadeOutAndClose();
  void EndSequence();

  // ---- One reward (reward_reveal.cpp)
  void UpdateReward() override;
  Routine RevealInHolder(SDK::Item reward, int number);
  Routine RevealDetails(SDK::Item reward);
  void OnHalfRevealed();
  void FillCardDetails(const ZarnCardTemplate& card, const SDK::Item& reward);
  void FillCurrencyDetails(const SDK::Item& reward);
  void SetBar(const SDK::CardTemplate& card, const SDK::Item& reward) override;
  void AnimateCardBar(const SDK::CardTemplate& card, const SDK::Item& reward);
  int GetCardsInitialValue(int repetitions, int rewardAmount) const;
  void DisplayCardValue(int initial, int target) override;
  void DisplayCurrencyValue(int initial, int target) override;

  Ref<FadeBackgroundUI> m_fade;
  Ref<ChestStage> m_visualRoot3D;
  Ref<ChestRewardHolder> m_cardHolder;
  Ref<ChestRewardDetails> m_details;
  Ref<ChestRewardSummary> m_finalRewardsArea;
  Ref<CanvasGroup> m_screenInfo, m_rewardCounterHolder;
  Ref<Object> m_rewardCounterRiseToPosition, m_rewardCounterFinalPosition;
  engine::Ease m_rewardCounterInEase = engine::Ease::OutBack;
  engine::Asset<ZarnUIColor> m_rarityColours;
  ChestPace m_usualPace;
  float m_durationInFractions = 6;  // what leaves takes one of so many parts of the time of what comes
  float m_durationReductionSpeed = 0.05f, m_screenInfoFadeDelayAfterEachStep = 0.2f;
  float m_rewardCounterPunchStrength = 1.1f, m_hideOpeningRewardFadeOutTime = 0.3f, m_cardsCounterDelay = 0.2f;

  ChestPace m_pace;
  std::string m_modelName;
  std::vector<SDK::Item> m_remainingItems;  // the next one first
  std::optional<std::map<std::string, int>> m_oldCurrencies;
  std::optional<CardsSnapshot> m_oldCards;
  bool m_subtractInitialRewardsCount = true;  // the profile holds the cards already
  bool m_boxInIdle = false, m_inSequence = false;
  bool m_canShowNextReward = false, m_canSkipChestSequence = false, m_readyToCloseWindow = false;
  int m_halvesRevealing = 0;  // holder and details move side by side
  int m_soundCounter = 0;
  engine::Tween m_counter;  // of the copies or the balance
};

}  // namespace Kalvon::ZarnVorda
