/*
 * Draws a day of the login bonus and the rewards in it. Showing a day matches the number of reward
 * views to its data, fills them and writes the texts, and the game's own day then adds backgrounds
 * and marks by status. That look is fixed at the time of Show, and afterwards only the countdown
 * is refreshed each frame. The day also hands its rewards, with their places on screen, to whoever
 * animates them.
 */
#include "client/screens/progress/login_bonus_steps.h"

#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

using SDK::StepStatus;

SDK::TimedLoginBonus& PlayersLoginBonus() { return SDK::SignedInUser().TimedLoginBonus(); }

std::string TimeUntilLoginStep() {
  // Rounded down to whole minutes, and the hours do not turn into days: 27 hours, 5 minutes and 59
  // seconds give 1625 minutes, thus "27h 5m". The last minute reads "0h 0m".
  const std::int64_t minutes = PlayersLoginBonus().GetStepTimeRemaining() / base::MinuteMs;
  return fmt::format("{}h {}m", minutes / 60, minutes % 60);
}

std::string LoginDayText(int stepIndex) {
  return fmt::format("{} {}", ZarnLoc::GetTranslationOrDefault("TimedLogin/day"), stepIndex + 1);
}

// ---- A reward

DEFINE_FIELDS(TimedLoginRewardUI, Component, m_image, m_text);

void TimedLoginRewardUI::SetReward(const TimedLoginReward& reward) {
  m_text->text = std::to_string(reward.quantity);
  if (!reward.asset.empty()) LoadImage(reward.asset);
}

void TimedLoginRewardUI::LoadImage(const std::string& address) {
  // The address is stored before the load begins, so asking for the same one again is skipped even
  // while it is still loading.
  if (std::exchange(m_requestedImageAddress, address) == address) {
    return Logger::Log("Skipped loading image. address already loaded");
  }
  m_loadImageHandle.Load(address, [this](engine::Asset<Sprite> sprite) {
    if (sprite) return CardsUtils::ShowSprite(m_image, sprite);
    // Forgetting the address lets the next SetReward try the same image again instead of skipping
    // it.
    m_requestedImageAddress.clear();
    Logger::LogWarning("Failed to load reward asset");
  });
}

DEFINE_FIELDS(ZarnTimedLoginRewardUI, TimedLoginRewardUI, m_backgroundImage, m_claimedSprite, m_notClaimedSprite);

void ZarnTimedLoginRewardUI::SetReward(const TimedLoginReward& reward) {
  // Kept as a pointer, not a copy, so the step's data must outlive its use here and in the list
  // that Rewards returns.
  m_reward = &reward;
  m_text->text = std::to_string(reward.quantity);
  // A single item shows no number, so the text appears from 2 upwards.
  m_text->SetActive(reward.quantity > 1);
  if (reward.asset.empty()) return;
  m_image->sprite = CardsUtils::GetSprite(reward.asset);
  if (!m_image->sprite) Logger::LogWarning("Failed to load reward asset {}.", reward.asset);
}

void ZarnTimedLoginRewardUI::SetStatus(StepStatus status) {
  CardsUtils::ShowSprite(m_backgroundImage, status == StepStatus::Claimed ? m_claimedSprite : m_notClaimedSprite);
}

// ---- A day

DEFINE_FIELDS(TimedLoginStepUI, TimedLoginStepBaseUI, m_rewardPrefab, m_statusText, m_conditionText, m_timerText,
              m_rewardArea);

void TimedLoginStepUI::Show(const SDK::TimedLoginCycleStep& step, bool forceWait) {
  const std::vector<TimedLoginReward>& rewards = step.Data().rewards;
  // Views are reused from one Show to the next. Afterwards there are exactly as many as rewards,
  // which the indexing below relies on.
  KeepViews(m_rewards, rewards.size(), *m_rewardPrefab, *m_rewardArea);
  for (std::size_t i = 0; i < rewards.size(); ++i) m_rewards[i]->SetReward(rewards[i]);

  StepStatus status = step.GetStatus();
  // Decided from the real status, before forceWait can change it, so a day merely called waiting
  // gets no countdown.
  m_timerActive = status == StepStatus::Waiting;
  SetShown(m_timerText, m_timerActive);
  // Called at once so that the timer does not show its old text until the next frame.
  OnFrame();

  std::vector<std::string> conditions;
  for (const SDK::TimedLoginCondition& condition : step.Conditions()) {
    const std::string field = condition.Data() ? ZarnLoc::GetTranslationOrDefault(condition.Data()->field) : "";
    const float target = condition.Target();
    // Progress is capped at its target, so 7 out of 5 is shown as 5 out of 5.
    conditions.push_back(fmt::format("{} {}/{}", field, std::min(condition.Current(), target), target));
  }
  SetText(m_conditionText, fmt::format("{}", fmt::join(conditions, "\n")));
  SetShown(m_conditionText, !conditions.empty());

  if (forceWait && (status == StepStatus::Ready || status == StepStatus::Claimable)) status = StepStatus::Waiting;
  SetText(m_statusText, ZarnLoc::GetTranslationOrDefault(fmt::format("TimedLogin/{}", base::NameOf(status))));
}

void TimedLoginStepUI::OnFrame() {
  // Without a user TimeUntilLoginStep would throw, so the last text is left standing.
  if (m_timerActive && SDK::User::GetInstance()) SetText(m_timerText, TimeUntilLoginStep());
}

DEFINE_FIELDS(ZarnTimedLoginStepUI, TimedLoginStepUI, backgroundClaimed, backgroundActive, backgroundUpcoming,
              m_dayText, m_arrowRectTransform, m_backgroundImage, m_showInfoButton, m_timerRectTransform,
              m_checkRectTransform);

void ZarnTimedLoginStepUI::Show(const SDK::TimedLoginCycleStep& step, bool forceWait) {
  // The base goes first, because it creates the reward views that get their status below.
  TimedLoginStepUI::Show(step, forceWait);
  // Disabled on each day. The screen enables it again on the last one after attaching its tap.
  if (m_showInfoButton) m_showInfoButton->interactable = false;
  m_dayText->text = LoginDayText(step.Index());
  // This is the real status, untouched by forceWait, so a day can be called waiting and still be
  // found as the active one.
  m_status = step.GetStatus();
  for (auto* reward : m_rewardArea->GetAllBelow<ZarnTimedLoginRewardUI>(true)) reward->SetStatus(m_status);

  // Current means neither claimed nor upcoming, so a waiting, ready or claimable day gets the
  // active background and the arrow.
  const bool isClaimed = m_status == StepStatus::Claimed, isCurrent = !isClaimed && m_status != StepStatus::Upcoming;
  const bool isChase = step.Data().IsChaseReward();  // its template shows the prize
  CardsUtils::ShowSprite(m_backgroundImage, isCurrent   ? backgroundActive
                                            : isClaimed ? backgroundClaimed
                                                        : backgroundUpcoming);
  SetShown(m_arrowRectTransform, isCurrent);
  SetShown(m_timerRectTransform, m_status == StepStatus::Waiting);
  SetShown(m_checkRectTransform, isClaimed && !isChase);
  // The reward views of a prize day are hidden but still filled, so Rewards can report them all
  // the same.
  m_rewardArea->SetActive(!isChase);
}

// Keeps the order of the day's data. Positions are those at the time of the call and do not follow
// a view that moves later.
std::vector<ZarnTimedLoginStepUI::Reward> ZarnTimedLoginStepUI::Rewards() const {
  std::vector<Reward> rewards;
  for (const Ref<TimedLoginRewardUI>& view : m_rewards) {
    if (const auto* shown = dynamic_cast<const ZarnTimedLoginRewardUI*>(view.Get())) {
      rewards.push_back({&shown->Reward(), shown->GetObject().Position()});
    }
  }
  return rewards;
}

DEFINE_FIELDS(TimedLoginStepBaseUI, Component);

}  // namespace Kalvon::ZarnVorda
