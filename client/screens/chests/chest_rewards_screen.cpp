/*
 * Runs the opening of a chest as a sequence of routines, tweens and taps. Show sets the stage
 * going, its OnOpened starts the counter, and from there ShowNextReward picks each step: a reward,
 * the summary or the closing. m_canShowNextReward is the gate: a step uses it up and gives it back
 * when it is done, and a tap in between counts towards shortening the durations. EndSequence
 * resets this state both before a new stage and on closing.
 */
#include "client/screens/chests/chest_rewards_screen.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/deck_screen_base.h"
#include "client/screens/chests/chest_stage.h"
#include "client/screens/chests/reward_popups.h"
#include "client/screens/chests/reward_stage_pieces.h"
#include "client/screens/common/popup_queue.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

auto CardsOfThePlayer() {
  // Keyed by name, so two snapshots compare equal whatever order the collection comes in. A change
  // of level or of copies makes them differ.
  std::map<std::string, std::pair<int, int>> cards;
  for (const SDK::CardStatus& card : SDK::SignedInUser().CardCollection().CollectedCards()) {
    cards[card.name] = {card.level, card.repetitions};
  }
  return cards;
}

}  // namespace

void ChestPace::Describe(engine::Fields& fields) {
  // The string names the members in the order of the arguments after it, so a new member goes into
  // both at the same place.
  fields(
      "m_closeWindowDuration, m_chestPunchDuration, m_screenInfoFadeDuration, m_cardMovementDuration, "
      "m_rewardDetailsDuration, m_finalRewardItemFadeInTimeInterval, m_finalRewardItemFadeInDuration, "
      "m_rewardCounterPunchDuration, m_rewardCounterDuration, m_rewardCounterOverDisplayDuration, "
      "m_updateRewardCounterDelay, m_durationReductionMaxAttempts",
      m_closeWindowDuration, m_chestPunchDuration, m_screenInfoFadeDuration, m_cardMovementDuration,
      m_rewardDetailsDuration, m_finalRewardItemFadeInTimeInterval, m_finalRewardItemFadeInDuration,
      m_rewardCounterPunchDuration, m_rewardCounterDuration, m_rewardCounterOverDisplayDuration,
      m_updateRewardCounterDelay, m_durationReductionMaxAttempts);
}

DEFINE_FIELDS(ZarnChestRewardsUI, ChestRewardsUI, m_fade, m_visualRoot3D, m_cardHolder, m_details, m_finalRewardsArea,
              m_screenInfo, m_rewardCounterHolder, m_rewardCounterRiseToPosition, m_rewardCounterFinalPosition,
              m_rewardCounterInEase, m_rarityColours, m_usualPace, m_durationReductionSpeed, m_durationInFractions,
              m_screenInfoFadeDelayAfterEachStep, m_rewardCounterPunchStrength, m_hideOpeningRewardFadeOutTime,
              m_cardsCounterDelay);

void ZarnChestRewardsUI::OnSingletonAwake() {
  ChestRewardsUI::OnSingletonAwake();
  m_visualRoot3D->OnOpened.Add(*this, [this] { Run(ShowRewardsCounter()); });
  // Only the back key reaches the covered ground. It counts as a tap, and closes nothing.
  m_fade->OnPointerUpAction.Add(*this, [this] {
    FadeBackgroundUI::RefuseToClose(m_fade->GetObject());
    ShowNextReward();
  });
  // Taken this early, the currency snapshot is kept by TakeMissingSnapshots, so the first chest is
  // measured against the balances at this moment unless they are reset before.
  if (TutorialUtils::OnFtue()) SaveCurrencies();
  PopupQueue::HoldWhile(*this, [this] { return IsBeingShown(); });
}

// ---- What the player had before

void ZarnChestRewardsUI::SaveCurrenciesAndCardsBeforeShow() {
  // Without the reset, TakeMissingSnapshots would keep whatever older snapshot is still there.
  ResetSavedCurrenciesAndCards();
  TakeMissingSnapshots();
}

void ZarnChestRewardsUI::ResetSavedCurrenciesAndCards() {
  m_oldCurrencies.reset();
  m_oldCards.reset();
}

// ShowIdle calls this before the request and ShowReward again after the answer. The second call
// must not replace the first snapshot, or the rewards could no longer be told from what the player
// had.
void ZarnChestRewardsUI::TakeMissingSnapshots() {
  if (!m_oldCards) m_oldCards = CardsOfThePlayer();
  if (!m_oldCurrencies) SaveCurrencies();
}

void ZarnChestRewardsUI::SaveCurrencies() {
  const SDK::CurrencyData::Amounts amounts = SDK::SignedInUser().Currency().SortedResources();
  m_oldCurrencies.emplace(amounts.begin(), amounts.end());
}

// In the offline tutorial the answer is yes without a comparison. It is also yes when no snapshot
// exists, because an empty optional differs from any map.
bool ZarnChestRewardsUI::WereCardsUpdatedAfterShow() const {
  return (TutorialUtils::OnFtue() && CurrentTutorialManager()->OfflineFTUEMode()) || m_oldCards != CardsOfThePlayer();
}

// A currency that is missing from the snapshot does not count as updated.
bool ZarnChestRewardsUI::IsCurrencyUpdate(int currentValue, const std::string& id) const {
  return m_oldCurrencies && m_oldCurrencies->contains(id) && m_oldCurrencies->at(id) != currentValue;
}

// ---- Opening

void ZarnChestRewardsUI::ShowIdle(const std::string& chestID) {
  TakeMissingSnapshots();
  m_modelName = chestID;
  ShowStage();
  // Set after ShowStage, whose EndSequence clears the flag.
  m_boxInIdle = true;
}

void ZarnChestRewardsUI::ShowReward(const SDK::ItemCollection& rewards, const std::string& chestID) {
  TakeMissingSnapshots();
  m_modelName = chestID;
  Show(rewards, nullptr);
}

void ZarnChestRewardsUI::Show(const SDK::ItemCollection& rewards, engine::Asset<Sprite> chestIcon) {
  if (!HasRewards(rewards)) {
    Logger::LogError("Attempting to open a chest with 0 rewards");
    // An opening under way is not cut short by an empty set; a chest that merely stands idle is
    // taken away.
    if (!m_inSequence) Close();
    return;
  }
  m_subtractInitialRewardsCount = WereCardsUpdatedAfterShow();
  Logger::Log("[Chest Subtracting Initial Rewards]:{}", m_subtractInitialRewardsCount ? "True" : "False");
  // A chest left idle by ShowIdle is used as it stands. Otherwise the stage is set here, ahead of
  // Open and the flags below, since EndSequence would end the touch subscription and clear them.
  if (!std::exchange(m_boxInIdle, false)) ShowStage();
  Open(rewards, std::move(chestIcon));
  // The taps work through m_remainingItems, while m_rewards stays for the summary.
  m_remainingItems = m_rewards = CardsUtils::GetSortedRewards(m_rewards);
  // Written directly, because UpdateRemainingLabel would add its delay and punch.
  SetText(m_remainingLabel, std::to_string(m_remainingItems.size()));
  m_inSequence = m_canSkipChestSequence = true;
  if (auto* guide = FindTutorialHandler<IOpenChest>()) guide->SetCurrentState(ChestStates::Opening);
  if (auto* element = GetObject().Get<ZarnRewardsPopUp>()) element->Open();
  m_visualRoot3D->Open();
}

void ZarnChestRewardsUI::ShowStage() {
  EndSequence();
  m_visualRoot->SetActive(true);
  m_fade->Show();
  m_visualRoot3D->InstantiateChest(m_modelName);
}

Routine ZarnChestRewardsUI::ShowRewardsCounter() {
  // Read once, so a shortening during the rise leaves these moves alone, but the pause after them
  // reads m_pace anew. With the default pace the first reward comes after 0.4 + 0.4 = 0.8 seconds.
  const float seconds = m_pace.m_rewardCounterDuration;
  Object& counter = m_rewardCounterHolder->GetObject();
  m_visualRoot3D->FadeLight(1, seconds / 2);
  UpdateRemainingLabel();
  counter.SetPosition(m_visualRoot3D->ChestCenter());
  counter.SetLocalScale(Vec3(0));
  engine::FadeTo(*m_rewardCounterHolder, 1, seconds / 2);
  engine::ScaleTo(counter, Vec3(1), seconds).SetEase(m_rewardCounterInEase);
  co_await engine::MoveTo(counter, m_rewardCounterRiseToPosition->Position(), seconds).SetEase(m_rewardCounterInEase);
  co_await engine::RealSeconds{m_pace.m_rewardCounterOverDisplayDuration};
  engine::MoveTo(counter, m_rewardCounterFinalPosition->Position(), seconds / 2);
  // Opens the gate for the call below, which brings the first reward without a tap. With the gate
  // shut, that call would count as an early tap.
  m_canShowNextReward = true;
  ShowNextReward();
}

// The punch is its first child's, which nothing else scales.
void ZarnChestRewardsUI::UpdateRemainingLabel() {
  engine::After(*this, m_pace.m_updateRewardCounterDelay, [this] {
    SetText(m_remainingLabel, std::to_string(m_remainingItems.size()));
    Object& badge = *m_rewardCounterHolder->GetObject().Child(0);
    // Finishes a punch still running, so that the next one starts from the badge's resting scale.
    engine::FinishTweens(badge);
    engine::PunchScale(badge, Vec3(m_rewardCounterPunchStrength), m_pace.m_rewardCounterPunchDuration);
  }).RealTime();
}

// ---- Taps

void ZarnChestRewardsUI::ShowNextReward() {
  // Takes the permission and clears it in one step, so a second tap during the same step ends up
  // in SkipChestSequence.
  if (!std::exchange(m_canShowNextReward, false)) return SkipChestSequence();
  engine::KillTweens(*m_screenInfo);
  engine::FadeTo(*m_screenInfo, 0, m_pace.m_screenInfoFadeDuration / 2);
  // Tested before the empty list, which is still empty at this point: the other order would run
  // the summary again instead of closing.
  if (m_readyToCloseWindow) {
    FadeOutAndClose();
  } else if (m_remainingItems.empty()) {
    Run(ShowSummary());
  } else {
    UpdateReward();
    UpdateRemainingLabel();
  }
}

void ZarnChestRewardsUI::AllowNextStep(float hintDelay) {
  // The gate opens at once and only the hint waits, so a quick player can tap before it appears.
  m_canShowNextReward = true;
  engine::FadeTo(*m_screenInfo, 1, m_pace.m_screenInfoFadeDuration).Delay(hintDelay);
}

void ZarnChestRewardsUI::SkipChestSequence() {
  // Counts down in the working copy of the pace. From 3, the third early tap reaches 0 and
  // shortens the rest; EndSequence restores the count.
  if (m_canSkipChestSequence && --m_pace.m_durationReductionMaxAttempts <= 0) ReduceDurations();
}

void ZarnChestRewardsUI::ReduceDurations() {
  const float s = m_durationReductionSpeed;
  // Eleven values for the eleven durations. The attempts are left out and fall back to their
  // default, so a further duration needs a further value here.
  m_pace = {s, s, s, s, s, s, s, s, s, s, s};
  m_canSkipChestSequence = false;
}

// ---- The end

Routine ZarnChestRewardsUI::ShowSummary() {
  const float seconds = m_hideOpeningRewardFadeOutTime;
  m_cardHolder->FadeOut(seconds);
  m_details->FadeOut(seconds);
  m_visualRoot3D->FadeLight(0, seconds);
  m_finalRewardsArea->FadeIn(seconds);
  co_await engine::FadeTo(*m_rewardCounterHolder, 0, seconds);
  // Does not let a tap close yet: the gate stays shut until AllowNextStep, when the list has been
  // built.
  m_readyToCloseWindow = true;
  // Compares with the cards from before the request, so m_oldCards has to last until the summary
  // is built.
  const std::function<bool(const SDK::Item&)> isNew = [this](const SDK::Item& reward) {
    return IsNewCardReward(reward, m_oldCards);
  };
  co_await m_finalRewardsArea->BuildAndShowRewardList(m_rewards, isNew, m_pace.m_finalRewardItemFadeInTimeInterval,
                                                      m_pace.m_finalRewardItemFadeInDuration);
  AllowNextStep(0);
}

// Never hurried: who taps through the rewards in rhythm would tap once more on what lies below.
void ZarnChestRewardsUI::FadeOutAndClose() {
  if (ManageDeckUI* deck = ManageDeckUI::Instance()) deck->UpdateContent();
  const float seconds = m_usualPace.m_closeWindowDuration;
  m_visualRoot3D->ShrinkChest(seconds);
  engine::FadeTo(*m_visualRoot->Get<CanvasGroup>(), 0, seconds);
  // The gate was used up on the way here, so taps during the fade cannot start a second closing.
  engine::After(*this, seconds, [this] { Close(); });
}

void ZarnChestRewardsUI::Close() {
  // Has to come before EndSequence, which clears m_inSequence. Closing an idle chest does not
  // complete the tutorial step.
  if (auto* guide = FindTutorialHandler<IOpenChest>(); guide && m_inSequence) guide->SetCompleted(true);
  if (auto* element = GetObject().Get<ZarnRewardsPopUp>()) element->Close();
  ResetSavedCurrenciesAndCards();
  EndSequence();
  m_visualRoot3D->RemoveChest();
  m_fade->Hide();
  ChestRewardsUI::Close();
  RunIfSet(std::exchange(OnClose, nullptr));  // it may show the next reward, with an action of its own
}

// Leaves everything as a sequence finds it, from whatever state.
void ZarnChestRewardsUI::EndSequence() {
  // Routines stop before the flags are reset; one still running could open the gate again.
  StopAll();
  engine::KillTweens(*this);
  engine::KillTweens(m_rewardCounterHolder->GetObject());
  m_touches.End();
  m_pace = m_usualPace;
  m_boxInIdle = m_inSequence = m_canShowNextReward = m_canSkipChestSequence = m_readyToCloseWindow = false;
  m_soundCounter = 0;
  m_cardHolder->FadeOut(0);
  m_details->FadeOut(0);
  m_finalRewardsArea->Clear();
  CanvasGroup* root = m_visualRoot->Get<CanvasGroup>();
  for (CanvasGroup* group : {root, m_screenInfo.Get(), m_rewardCounterHolder.Get()}) {
    engine::KillTweens(*group);
    // The root is hidden by SetActive and has to be opaque when it returns, after FadeOutAndClose
    // has taken it to 0. The hint and the counter start invisible and are faded in later.
    group->alpha = group == root ? 1 : 0;
  }
}

void ZarnChestRewardsUI::OnShowReward(UIBaseRewardItem& item) {
  auto* view = dynamic_cast<ZarnRewardItem*>(&item);
  if (!view) return;
  if (auto* guide = FindTutorialHandler<IOpenChest>()) guide->SetCurrentState(ChestStates::WaitingChangeState);
  view->HideName();
}

std::string ZarnChestRewardsUI::GetLevelText(int level, bool nextLevel) const {
  return ZarnLoc::GetLevel(level, nextLevel);
}

}  // namespace Kalvon::ZarnVorda
