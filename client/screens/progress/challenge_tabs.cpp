/*
 * Adds to either plain list a lock, pooled rows, a loading picture and an animated claim. After a
 * tap two paths run: ClaimReward waits for the answer and then refreshes, while OnChallengeClaimed
 * hears of the reward through the SDK's event and plays it. They meet in m_avoidNextRefresh, with
 * which the event's path makes that refresh pass without a rebuild, so that the fading row is not
 * taken away. For this the event has to come before the refresh.
 */
#include "client/screens/progress/challenge_tabs.h"

#include "client/app/menu/resources_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/app/services/notification_handlers.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/progress/reward_strip.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/follow_player.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr int kDirectVfxDivider = 10, kminParticlesAmount = 10;

}  // namespace

template <class List>
void ZarnChallengesController<List>::Describe(engine::Fields& fields) {
  List::Describe(fields);
  // The names in the string stand in the same order as the members after it; keep the two in step.
  fields(
      "m_animateVerticalLayout, m_coinsDirectVfx, m_gemsDirectVfx, m_loadingAnimation, m_challengesContent, "
      "m_incompleteState, m_completeState, m_fadeOutTweenSettings, m_unlockThreshold",
      m_animateVerticalLayout, m_coinsDirectVfx, m_gemsDirectVfx, m_loadingAnimation, m_challengesContent,
      m_incompleteState, m_completeState, m_fadeOutTweenSettings, m_unlockThreshold);
}

template <class List>
void ZarnChallengesController<List>::OnSingletonAwake() {
  List::OnSingletonAwake();
  // The pool is made from the prefab and has to exist before ResetElements or NewElement runs, as
  // both use it unchecked.
  m_pool.emplace(this->m_elementPrefab->GetObject());
  // The end of the closing gap clears the flag that IsClaiming and the rows' buttons look at, so
  // claims are taken again from here.
  m_animateVerticalLayout->OnAnimationCompleteEvent.Add(*this,
                                                        [this] { m_animateVerticalLayout->SetUseAnimation(false); });
  // Nothing is rebuilt during a claim or a load, since that would pull the rows away under the
  // fade or fill the list twice over. OnLoadStart comes before Fill because it drops the old
  // entries of m_elements.
  FollowPlayer(*this, this->m_contentRoot, [this] {
    if (IsClaiming() || this->IsFetchingData()) return;
    OnLoadStart();
    this->Fill();
    OnShow.Raise();
  });
}

template <class List>
void ZarnChallengesController<List>::Show() {
  m_avoidNextRefresh = false;  // left by a claim that did not come from here
  m_unlockThreshold->Show(this->Feature());
  this->m_contentRoot->SetActive(IsFeatureUnlocked());
  // Behind the lock nothing is loaded, so the loading picture has to be put out here. OnShow is
  // raised in both cases and does not wait for a load to end.
  IsFeatureUnlocked() ? this->Initialize() : SetLoading(false);
  OnShow.Raise();
}

template <class List>
void ZarnChallengesController<List>::Hide() {
  List::Hide();
  m_avoidNextRefresh = false;
}

// ---- The list

template <class List>
Task<> ZarnChallengesController<List>::RefreshList() {
  // The flag is read and cleared in one step: one claim skips one refresh, and the next one loads
  // as usual.
  if (!std::exchange(m_avoidNextRefresh, false)) co_await List::RefreshList();
}

template <class List>
void ZarnChallengesController<List>::OnLoadStart() {
  // A rebuild may cut the closing of a gap short. Were the flag left on, the new rows would refuse
  // every tap.
  m_animateVerticalLayout->SetUseAnimation(false);
  m_elements.clear();
  SetLoading(true);
}

template <class List>
void ZarnChallengesController<List>::Sort(ChallengeList& challenges) const {
  // The furthest come first: 10 of 10 (1.0) stands before 3 of 4 (0.75), and that before 5 of 10
  // (0.5). Equal ratios keep the order in which they were listed.
  std::ranges::stable_sort(challenges, std::greater(), &ChallengeProgress::Ratio);
}

template <class List>
ChallengeUIElement& ZarnChallengesController<List>::NewElement() {
  auto& element = m_pool->Instantiate<ZarnChallengeUIElement>(this->m_contentRoot);
  // Asked at the tap, so a row is refused while the others are still closing a gap.
  element.CanClaimDailyChallenge = [this] { return !m_animateVerticalLayout->UseAnimation(); };
  m_animateVerticalLayout->AddElement(element.GetObject());
  m_elements.push_back(element);
  return element;
}

// A list that could not be built is not one in which everything is done.
template <class List>
void ZarnChallengesController<List>::OnLoadComplete(bool error) {
  SetLoading(false);
  m_animateVerticalLayout->CleanNewElements();
  if (error) return TellDefaultError();
  (m_elements.empty() ? m_completeState : m_incompleteState).ActivateState(false);
}

template <class List>
void ZarnChallengesController<List>::SetLoading(bool loading) {
  SetShown(m_challengesContent, !loading);
  SetShown(m_loadingAnimation, loading);
}

// ---- A claim

template <class List>
Task<> ZarnChallengesController<List>::ClaimReward(ChallengeProgress progress) {
  // A count and not a flag, as a second row can be tapped while the first still waits for its
  // answer. OnExit takes it back on every way out, also when the claim throws. The progress is
  // taken by value because it is used after the wait, when the caller's may be gone.
  ++m_runningClaims;
  base::OnExit ended([this] { --m_runningClaims; });
  const ClaimedItems items = co_await this->Claim(progress.GetID());
  if (!items && !progress.IsClaimed()) TellDefaultError();  // claimed on another device
  this->Refresh();                                          // after a failure that brings the button back
}

template <class List>
void ZarnChallengesController<List>::OnChallengeClaimed(const ChallengeProgress& progress, const ClaimedItems& reward) {
  // Without a reward there is nothing to play; ClaimReward deals with the failure.
  if (!reward) return;
  const auto row =
      std::ranges::find(m_elements, progress.GetID(), [](const auto& each) { return each->Progress().GetID(); });
  // The event also tells of claims made elsewhere, so there may be no row. The reward is then
  // still shown or the currencies updated, but nothing flies or fades.
  const Ref<ZarnChallengeUIElement> element = row == m_elements.end() ? nullptr : *row;
  const std::optional<std::string> chest = ZarnDailyChallengesReward::ChestOf(progress.GetBundle());
  const bool hasCard = std::ranges::count(reward->Items(), "card", &SDK::Item::type) > 0;
  // A chest or a card needs the chest's screen. If that screen does not exist, the reward is
  // treated like plain currency.
  if ((chest || hasCard) && ZarnChestRewardsUI::Instance()) {
    ZarnChestRewardsUI::Instance()->ShowReward(*reward, chest.value_or(""));
  } else {
    if (element) FlyCurrencies(*reward, element->RewardTransform());
    base::Detach(SDK::SignedInUser().RefreshProfileAsync());
    if (UIManager* menu = UIManager::Instance()) menu->ResourcesUI()->UpdateCurrencyValues();
  }
  if (!element) return;
  const auto isShown = [](const auto& each) { return each->GetObject().ActiveSelf(); };
  // Active rows are counted, not the vector's size, because faded ones stay in m_elements until
  // the next load. With three rows of which two have faded the count is 1, and the flag stays off
  // so that the refresh after the claim rebuilds the list.
  if (std::ranges::count_if(m_elements, isShown) == 1) return;  // the list is built anew: something may follow the last
  m_animateVerticalLayout->SetUseAnimation(true);
  m_avoidNextRefresh = true;
  element->FadeOutAndDisable(m_fadeOutTweenSettings);
}

template <class List>
void ZarnChallengesController<List>::FlyCurrencies(const SDK::ItemCollection& reward, const Object& from) {
  for (const SDK::Item& item : reward.Items()) {
    const StoreItemType type = StoreUtilities::TypeOfCurrency(item.id);
    if (type == StoreItemType::None) continue;
    SpawnAndDirectVFX& flight = type == StoreItemType::Coin ? *m_coinsDirectVfx : *m_gemsDirectVfx;
    flight.SetSpawnPosition(from);
    // Whole-number division with a floor: 250 gives 25 particles, while 30 would give 3 and is
    // raised to 10.
    flight.SetupAndRun(std::max(item.amount / kDirectVfxDivider, kminParticlesAmount), {}, false);
  }
}

// The header declares these two as extern, so their code is made here. Another kind of list needs
// a line in both places.
template class ZarnChallengesController<AchievementsController>;
template class ZarnChallengesController<DailyChallengesController>;

// ---- The two tabs

DEFINE_FIELDS(ZarnAchievementsController, ZarnChallengesController<AchievementsController>);

// The singleton is registered under the plain list's type, so the cast gives null when there is
// none or when another form of the list, such as ZarnAchievementsUI, is the one in use.
ZarnAchievementsController* ZarnAchievementsController::Instance() {
  return dynamic_cast<ZarnAchievementsController*>(AchievementsController::Instance());
}

void ZarnAchievementsController::OnStart() {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core) return;
  core->Achievements()->AchievementClaimedEvent.Add(
      *this, [this](const auto& progress, const auto& reward) { OnChallengeClaimed(progress, reward); });
}

DEFINE_FIELDS(ZarnDailyChallengesController, ZarnChallengesController<DailyChallengesController>);

ZarnDailyChallengesController* ZarnDailyChallengesController::Instance() {
  return dynamic_cast<ZarnDailyChallengesController*>(DailyChallengesController::Instance());
}

void ZarnDailyChallengesController::OnStart() {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core) return;
  core->DailyChallenges()->DailyChallengesClaimedEvent.Add(
      *this, [this](const auto& progress, const auto& reward) { OnChallengeClaimed(progress, reward); });
}

void ZarnDailyChallengesController::HandleNewDailyChallenges() {
  if (!IsFeatureUnlocked()) return;
  HandlerNotificationNewDailyChallenges(*this, [this] {
    // Raised before the reload and whether or not the tab is open, so a badge elsewhere hears of
    // it. A closed tab needs no reload now, as Show loads it.
    OnNewDailyChallengesAvalible.Raise();
    if (m_contentRoot->ActiveInScene()) Initialize();  // the list is yesterday's
  });
}

}  // namespace Kalvon::ZarnVorda
