/*
 * Runs the login bonus from the automatic popup to the last reward animation. FillCycle picks the
 * template for the prize day, then opens the info panel, refills the days or goes on to claim,
 * depending on what is ready. The received items come back through OnRewardsReceived into
 * PresentRewards, which plays them one after another from the views of the day. Until it is done,
 * OnClaimComplete holds back the rebuilding of those views. The entry button reads the same bonus
 * state and disappears once a prize has been claimed.
 */
#include "client/screens/progress/login_bonus_screen.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/progress/chase_prize.h"
#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/per_game_data.h"
#include "client/screens/store/store_items.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/spawn_and_direct_vfx.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/main_queue.h"
#include "platform/engine/services/device.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using LoginRewardType = SDK::TimedLoginData::RewardType;

constexpr char kCycleCompletedSetting[] = "TimedLoginCycleCompleted";
constexpr char kNoActiveLoginStep[] = "Failed to claim Timed Login Bonus rewards, no active step detected!";
// The interval at which OnClaimComplete looks again whether the rewards have been presented, so
// the days can be refilled up to one interval late.
constexpr std::int64_t kUpdateCycleDelayAfterRewardsAnimation = 1000;
// FlyCurrency waits this long whatever the effect does, so a longer effect would overlap the next
// reward.
constexpr float kLoginFlightSeconds = 1.5f;

// The user has to be tested first: PlayersLoginBonus goes through the signed-in user and throws
// when there is none.
bool IsLoginBonusOffered() {
  return SDK::User::GetInstance() && PlayersLoginBonus().IsUnlocked() && PlayersLoginBonus().IsActive();
}

// A day that still waits for its conditions comes by itself once, and not again after every match.
struct AnnouncedLoginDay {
  // Nothing is read from the game data. readySince begins as a default DateTime, so the first real
  // day differs from it and counts as new.
  explicit AnnouncedLoginDay(const SDK::GameData&) {}
  base::DateTime readySince;
};

base::DateTime ReadySince() { return PlayersLoginBonus().GetStepReadyTime(); }

// The tutorial's step begins to wait only after it has asked for the screen.
Routine ReportLoginBonusClosedSoon() {
  co_await engine::NextFrame{};
  co_await engine::NextFrame{};
  ReportTutorialEvent(ZarnTimedLoginUI::TutorialEvent);
}

}  // namespace

// A cycle without data leaves the defaults: indices of 0 and empty strings. A cycle with data must
// have at least one step, because back() needs one.
TimedLoginCycleInfo::TimedLoginCycleInfo(const SDK::TimedLoginCycle& cycle) {
  if (!cycle.data) return;
  lastStepIndex = cycle.steps.back().Index();
  currentStepIndex = cycle.currentStep;
  celebrationAsset = cycle.data->asset;
  currentActiveCycleID = cycle.data->id;
}

DEFINE_FIELDS(ZarnTimedLoginUI, TimedLoginUI, m_coinsDirectVfx, m_gemsDirectVfx, rewardPopup, m_infoOkButton,
              m_chaseChestStepPrefab, m_stepsScrollRect, m_activatScrollRectIfStepsAreGreaterThan, m_durationAnimation,
              &ZarnTimedLoginUI::Back, &ZarnTimedLoginUI::TutorialShow, &ZarnTimedLoginUI::ClaimImmediatelyIfHasNoInfo);

void ZarnTimedLoginUI::OnStart() {
  OnTap(m_infoCloseButton, *this, [this] { HideInfo(); });
  OnTap(m_infoOkButton, *this, [this] { HideInfo(); });
  OnTap(m_closeButton, *this, [this] { Hide(); });
  // Without a user the buttons still work, but there is no bonus to remember, to listen to or to
  // announce.
  if (!SDK::User::GetInstance()) return;
  SaveLasActiveCycleInfo();
  PlayersLoginBonus().OnRewardsReceived.Add(*this, [this](const auto& items) { Run(PresentRewards(items)); });
  if (!IsLoginBonusOffered() || !TutorialUtils::IsFtueComplete() || !PlayersLoginBonus().StepReady()) return;
  auto show = [this] {
    // The exchange stores the present ready time and returns the one stored before. If a day
    // became ready at 9:00, the first run finds another time and counts it as new, while later
    // runs find 9:00 and count it as known.
    const bool isKnown = std::exchange(PerGameData<AnnouncedLoginDay>().readySince, ReadySince()) == ReadySince();
    // A claimable day opens the screen each time this runs. One that is ready but not yet
    // claimable opens it just for a new ready time.
    if (IsStepClaimable() || !isKnown) ShowIfReady();
  };
  PopupQueue::Add(PopupQueue::Kind::LoginBonus, *this, show, [this] { return IsBeingShown(); });
}

// ---- Opening and closing

void ZarnTimedLoginUI::Show() {
  auto* chest = ZarnChestRewardsUI::Instance();
  // This comes before the base opens the screen, because an opening can lead straight to a claim.
  // Hide resets what is saved here, so the two belong together.
  if (chest && IsLoginBonusOffered()) chest->SaveCurrenciesAndCardsBeforeShow();
  TimedLoginUI::Show();
}

void ZarnTimedLoginUI::TutorialShow() {
  if (TutorialUtils::OnFtue()) Show();
}

void ZarnTimedLoginUI::AddOpenEventToButton(Button& button) {
  button.clicked.Add(*this, [this] { Show(); });
}

// During the first run no message appears. The closing event is reported instead, or the tutorial
// would wait for a screen that does not open.
void ZarnTimedLoginUI::Refuse(std::string_view term) {
  if (!TutorialUtils::OnFtue()) return ShowMessage(ZarnLoc::GetTranslationOrDefault(term));
  Run(ReportLoginBonusClosedSoon());
}

void ZarnTimedLoginUI::Back() {
  // An open info panel takes the tap for itself, so it closes first and the screen needs a second
  // one. While days are being claimed or filled, the screen refuses to close.
  if (m_infoRoot->ActiveSelf()) return HideInfo();
  m_claiming || m_isFillingCycles ? FadeBackgroundUI::RefuseToClose(*m_root) : Hide();
}

void ZarnTimedLoginUI::Hide() {
  if (auto* chest = ZarnChestRewardsUI::Instance()) chest->ResetSavedCurrenciesAndCards();
  TimedLoginUI::Hide();
  // OnClaimComplete loops while this is set, so clearing it here lets that loop end even if the
  // rewards were not played to the end.
  m_isClaimingRewards = false;
  if (TutorialUtils::OnFtue()) ReportTutorialEvent(TutorialEvent);
}

// ---- The panel and the days

// A day that has become ready since the days were made is claimed as at the first opening.
Task<> ZarnTimedLoginUI::FillCycle(bool) {
  // The claim is tested first, so a call refused for it leaves the filling flag alone. A second
  // call during the awaits below finds the flag set and returns.
  if (m_claiming || std::exchange(m_isFillingCycles, true)) co_return;
  // Created only after the test above, so a refused call cannot clear the flag of the one still
  // running. It also clears the flag when an await throws.
  base::OnExit filled([this] { m_isFillingCycles = false; });
  m_waiting = !PlayersLoginBonus().StepReady();
  // The template must be chosen before any of the branches below, since they lead to FillSteps,
  // which copies it.
  co_await ChooseChaseStep();
  // m_firstTimeOpen is cleared at the end of FillSteps, so an opening that found no cycle still
  // counts as the first one next time.
  if (m_firstTimeOpen) {
    co_await LoadAndOpenInfoPopup();
  } else if (m_waiting) {
    FillSteps(false);  // the language may be another one by now
  } else if (IsBeingShown()) {
    ClaimImmediatelyIfHasNoInfo();
  }
}

// The prize day of a card has a template of its own. Any day can be shown by the usual one.
Task<> ZarnTimedLoginUI::ChooseChaseStep() {
  // The usual template is set first and stays if the card's own asset fails to load, so the prize
  // day is still shown.
  m_chaseStepPrefab = m_stepPrefab;
  const TimedLoginReward* prize = GetCycleChaseReward();
  if (!prize) co_return;
  if (prize->type != LoginRewardType::Card) {
    m_chaseStepPrefab = m_chaseChestStepPrefab;
    co_return;
  }
  co_await m_loadedChaseRewardAsset.LoadAsync(prize->asset);
  if (m_loadedChaseRewardAsset.IsValid()) {
    m_chaseStepPrefab = m_loadedChaseRewardAsset.GetResult()->root->Get<TimedLoginStepBaseUI>();
  }
}

Task<> ZarnTimedLoginUI::LoadAndOpenInfoPopup() {
  const InfoLoad info = co_await LoadInfo();
  if (info == InfoLoad::InvalidAddress) {
    Logger::LogError("Failed to load specified Timed login info asset! Invalid address!");
  }
  if (info == InfoLoad::Failed) Logger::LogError("Failed to load specified Timed login info asset!");
  // When the panel is shown, HideInfo carries on to the claim. Every other outcome has no panel to
  // close, so the claim has to start from here.
  if (info != InfoLoad::Shown) ClaimImmediatelyIfHasNoInfo();
}

void ZarnTimedLoginUI::ShowInfoPopup() {
  if (m_claiming) return;
  m_canClaim = false;
  base::Detach(LoadAndOpenInfoPopup());
}

void ZarnTimedLoginUI::HideInfo() {
  TimedLoginUI::HideInfo();
  // The days are filled before m_canClaim is read, because FillSteps works it out anew from the
  // present state. Without a cycle it returns early and the earlier value counts.
  FillSteps(false);
  if (m_canClaim) ClaimCurrent();
}

void ZarnTimedLoginUI::ClaimImmediatelyIfHasNoInfo() {
  // ClaimCurrentAsync looks for the ready day among the views, so they have to exist before the
  // claim begins.
  FillSteps(false);
  ClaimCurrent();
}

// Builds the views of all days anew and fades them in. Pointers to earlier views must not be used
// after this call.
void ZarnTimedLoginUI::FillSteps(bool forceWait) {
  CanvasGroup& area = *Ref(m_stepsArea->Get<CanvasGroup>());
  // A fade still running from an earlier fill would go on changing the alpha that is reset here.
  engine::KillTweens(area);
  area.alpha = 0;
  const SDK::TimedLoginCycle& cycle = PlayersLoginBonus().GetActiveCycle();
  // With no cycle the area stays transparent, and the old views, m_canClaim and m_firstTimeOpen
  // are left as they were.
  if (!cycle.data) return Logger::LogError("Cant fill Timed Login steps! No cycle available!");

  DestroyChildren(*m_stepsArea);
  for (const SDK::TimedLoginCycleStep& step : cycle.steps) {
    const Ref<TimedLoginStepBaseUI>& prefab = step.Data().IsChaseReward() ? m_chaseStepPrefab : m_stepPrefab;
    if (!prefab) continue;
    TimedLoginStepBaseUI& view = engine::Copy(*prefab, m_stepsArea);
    view.SetActive(true);
    view.Show(step, forceWait);
    const auto* day = dynamic_cast<ZarnTimedLoginStepUI*>(&view);
    // Only the last day offers the info button. Show has just disabled it on the copy, so it is
    // enabled here after the tap is attached.
    if (&step != &cycle.steps.back() || !day || !day->ShowInfoButton()) continue;
    OnTap(day->ShowInfoButton(), *this, [this] { ShowInfoPopup(); });
    day->ShowInfoButton()->interactable = true;
  }
  m_canClaim = !forceWait && !m_claiming && IsStepClaimable();
  // With the default limit of 7, a cycle of 7 days stays fixed and one of 8 can be scrolled.
  m_stepsScrollRect->vertical = std::ssize(cycle.steps) > m_activatScrollRectIfStepsAreGreaterThan;
  FadeTo(area, 1, m_durationAnimation);
  m_firstTimeOpen = false;
}

const TimedLoginReward* ZarnTimedLoginUI::GetCycleChaseReward() {
  for (const SDK::TimedLoginCycleStep& step : PlayersLoginBonus().GetActiveCycle().steps) {
    if (const TimedLoginReward* prize = step.Data().GetChaseReward()) return prize;
  }
  return nullptr;
}

// Searches the views, not the cycle, so it answers with the status at the last fill. It is null
// before the first fill and when no day was ready or claimable then.
ZarnTimedLoginStepUI* ZarnTimedLoginUI::GetActiveLoginStep() const {
  for (ZarnTimedLoginStepUI* day : m_stepsArea->GetAllBelow<ZarnTimedLoginStepUI>(true)) {
    if (day->Status() == SDK::StepStatus::Ready || day->Status() == SDK::StepStatus::Claimable) return day;
  }
  return nullptr;
}

void ZarnTimedLoginUI::SaveLasActiveCycleInfo() {
  const SDK::TimedLoginCycle& cycle = PlayersLoginBonus().GetActiveCycle();
  // Without an active cycle the earlier snapshot is kept.
  if (cycle.data) m_lastStepInfo = TimedLoginCycleInfo(cycle);
}

void ZarnTimedLoginUI::SetCycleCompleted() { engine::Settings::SetInt(kCycleCompletedSetting, 1); }
bool ZarnTimedLoginUI::IsCycleCompleted() { return engine::Settings::GetInt(kCycleCompletedSetting, 0) == 1; }

// ---- The claim

Task<> ZarnTimedLoginUI::ClaimCurrentAsync() {
  if (!GetActiveLoginStep()) co_return Logger::Log(kNoActiveLoginStep);
  // Taken before the claim can move the player on to another cycle. CelebrateCard reads this
  // snapshot afterwards. During a running claim it is not overwritten.
  if (!m_claiming) SaveLasActiveCycleInfo();
  co_await TimedLoginUI::ClaimCurrentAsync();
}

// The rebuild has to wait, since PresentRewards works from the views that FillSteps destroys.
Task<> ZarnTimedLoginUI::OnClaimComplete(bool) {
  while (m_isClaimingRewards) co_await base::MainQueue::Delay(kUpdateCycleDelayAfterRewardsAnimation);
  FillSteps(false);
  m_waiting = IsBeingShown() && !PlayersLoginBonus().StepReady();
}

// The items are taken by value because the routine goes on over many frames, after the event's
// argument may be gone.
Routine ZarnTimedLoginUI::PresentRewards(SDK::ItemCollection items) {
  const ZarnTimedLoginStepUI* day = IsBeingShown() ? GetActiveLoginStep() : nullptr;
  if (!day) co_return Logger::Log(kNoActiveLoginStep);
  // Data pointers and positions are collected once, before the first wait, so the loop below no
  // longer needs the views.
  const std::vector<ZarnTimedLoginStepUI::Reward> rewards = day->Rewards();
  const bool isChase = std::ranges::any_of(rewards, [](const auto& reward) { return reward.data->isChaseReward; });
  // Once set it stays set, even if a later day without a prize is presented. ZarnTimedLoginButton
  // reads it to hide itself.
  m_chaseRewardClaimed |= isChase;
  m_isClaimingRewards = true;
  // Holds a Ref instead of a bare this, as the screen may be destroyed before the routine is.
  base::OnExit presented([self = Ref(this)] {
    if (self) self->m_isClaimingRewards = false;
  });
  // Each reward is awaited before the next begins, so flights, popups and chests do not overlap.
  for (const ZarnTimedLoginStepUI::Reward& reward : rewards) {
    if (reward.data->type == LoginRewardType::Currency) {
      co_await FlyCurrency(reward);
    } else if (reward.data->type == LoginRewardType::Card) {
      co_await CelebrateCard(*reward.data);
    } else if (!items.Empty()) {
      co_await OpenChest(reward.data, RemoveCurrencyFromItemCollection(items, rewards));
    }
  }
  if (isChase) Hide();
}

Routine ZarnTimedLoginUI::FlyCurrency(ZarnTimedLoginStepUI::Reward reward) {
  const StoreItemType type = StoreUtilities::TypeOfCurrency(reward.data->item);
  // An item that is neither coins nor gems is passed over without the wait.
  if (type == StoreItemType::None) co_return;
  SpawnAndDirectVFX& flight = type == StoreItemType::Coin ? *m_coinsDirectVfx : *m_gemsDirectVfx;
  flight.SetSpawnPosition(reward.position);
  flight.SetupAndRun(0);
  co_await engine::Seconds{kLoginFlightSeconds};
}

Routine ZarnTimedLoginUI::CelebrateCard(TimedLoginReward reward) {
  // Asks the snapshot, not the active cycle, which may already be the next one. A cycle without
  // this asset gets no popup.
  if (m_lastStepInfo.celebrationAsset.empty()) co_return;
  // The Ref is tested again after each frame, because the popup can be destroyed while it is on
  // view.
  const Ref<ZarnChaseSingleCardReward> popup = engine::Copy(*rewardPopup, GetObject());
  popup->Show(CardsUtils::GetOwnedOrLowest(reward.item), reward.quantity);
  while (popup && popup->IsBeingShown()) co_await engine::NextFrame{};
  if (popup) popup->Dispose();
}

Routine ZarnTimedLoginUI::OpenChest(const TimedLoginReward* reward, SDK::ItemCollection items) {
  const Ref<ZarnChestRewardsUI> screen = ZarnChestRewardsUI::Instance();
  if (!screen) co_return;
  // The reward may name a bundle, which is converted to a chest. If there is no such conversion,
  // ChestIdOf supplies the id.
  screen->ShowReward(items,
                     BundleUtils::Instance().TryConvertBundleIdToChestId(reward->item).value_or(ChestIdOf(*reward)));
  while (screen && screen->IsBeingShown()) co_await engine::NextFrame{};
}

// If the day gives 100 coins and 130 were received, the chest shows 30. If exactly 100 were
// received, it shows no coins.
SDK::ItemCollection ZarnTimedLoginUI::RemoveCurrencyFromItemCollection(
    const SDK::ItemCollection& received, const std::vector<ZarnTimedLoginStepUI::Reward>& ofStep) {
  std::map<std::string, int> flying;
  // Summed by id, so two rewards of 50 coins count as 100 flying ones.
  for (const auto& reward : ofStep) {
    const std::string& id = reward.data->item;
    if (StoreUtilities::TypeOfCurrency(id) != StoreItemType::None) flying[id] += reward.data->quantity;
  }
  SDK::ItemCollection shown;
  for (const SDK::Item& item : received.Items()) {
    if (item.type != "currency") shown.AddItem(item);
  }
  for (const SDK::Item& total : received.ItemsWithoutDuplicates()) {
    // The lookup gives 0 for a currency that does not fly, so its whole amount is shown.
    if (total.type == "currency" && total.amount > flying[total.id]) {
      shown.AddItem({total.type, total.id, total.amount - flying[total.id]});
    }
  }
  return shown;
}

// ---- Its button

DEFINE_FIELDS(ZarnTimedLoginButton, Component, m_timedLoginOpenButton, m_timerText, m_timerRectTransform,
              m_entryPointRectTransform);

void ZarnTimedLoginButton::OnStart() {
  if (!IsLoginBonusOffered()) return HideEntryPoint();
  // Without the screen a tap could open nothing, so the entry point is hidden as well.
  if (ZarnTimedLoginUI* screen = ZarnTimedLoginUI::Instance()) {
    return screen->AddOpenEventToButton(*m_timedLoginOpenButton);
  }
  Logger::LogError("Failed to add Login Bonus button to daily challenges screen!");
  HideEntryPoint();
}

void ZarnTimedLoginButton::OnFrame() {
  const ZarnTimedLoginUI* screen = ZarnTimedLoginUI::Instance();
  if (!screen || !IsLoginBonusOffered()) return;
  if (screen->ChaseRewardClaimed()) return HideEntryPoint();
  // The countdown is shown only while the next day is still to come, and a ready day hides it.
  m_timerRectTransform->SetActive(!PlayersLoginBonus().StepReady());
  m_timerText->text = TimeUntilLoginStep();
}

void ZarnTimedLoginButton::HideEntryPoint() {
  m_timedLoginOpenButton->SetActive(false);
  m_entryPointRectTransform->SetActive(false);
}

}  // namespace Kalvon::ZarnVorda
