#pragma once
// The two tabs of the challenges screen. A claim goes like this:
//
//   tap -> the SDK tells of the reward -> it flies, or its chest opens -> the row fades -> the others close the gap
//
// From the answer until the gap has closed no other claim is taken, and from the tap on the list is not built anew.

#include "client/screens/common/feature_lock.h"
#include "client/screens/progress/challenge_lists.h"
#include "client/ui/controls/layouts.h"
#include "client/ui/effects/top_bar_flights.h"

namespace Kalvon::ZarnVorda {

// What the game adds to either plain list.
template <class List>
class ZarnChallengesController : public List {
 public:
  void Describe(engine::Fields& fields) override;

  void Show() override;
  void Hide() override;
  bool IsFeatureUnlocked() const { return ZarnUnlockThresholds::IsUnlocked(this->Feature()); }

  Event<> OnShow;  // also behind its lock

 protected:
  void OnSingletonAwake() override;
  void OnChallengeClaimed(const ChallengeProgress& progress, const ClaimedItems& reward);

 private:
  Task<> RefreshList() override;
  void Sort(ChallengeList& challenges) const override;
  void ResetElements() override { m_pool->RecycleAll(); }
  ChallengeUIElement& NewElement() override;
  Task<> ClaimReward(ChallengeProgress progress) override;
  bool IsClaiming() const { return m_runningClaims > 0 || m_animateVerticalLayout->UseAnimation(); }
  void OnLoadStart() override;
  void OnLoadComplete(bool error) override;
  void SetLoading(bool loading) override;
  void FlyCurrencies(const SDK::ItemCollection& reward, const Object& from);

  Ref<ZarnAnimateVerticalLayout> m_animateVerticalLayout;
  Ref<SpawnAndDirectVFXCurrencyAfterPurchase> m_coinsDirectVfx, m_gemsDirectVfx;
  Ref<Object> m_loadingAnimation, m_challengesContent;
  StateUIObjects m_incompleteState, m_completeState;
  TweenSettings m_fadeOutTweenSettings;
  Ref<ZarnUnlockThresholds> m_unlockThreshold;

  std::optional<ZarnObjectPool> m_pool;
  std::vector<Ref<ZarnChallengeUIElement>> m_elements;
  int m_runningClaims = 0;
  bool m_avoidNextRefresh = false;
};

extern template class ZarnChallengesController<AchievementsController>;
extern template class ZarnChallengesController<DailyChallengesController>;

class ZarnAchievementsController : public ZarnChallengesController<AchievementsController> {
  DECLARE_FIELDS();

 public:
  static ZarnAchievementsController* Instance();

 private:
  void OnStart() override;
};

class ZarnDailyChallengesController : public ZarnChallengesController<DailyChallengesController> {
  DECLARE_FIELDS();

 public:
  static ZarnDailyChallengesController* Instance();

  Event<> OnNewDailyChallengesAvalible;  // whether or not the tab is shown

 private:
  void OnStart() override;
  void HandleNewDailyChallenges() override;
};

}  // namespace Kalvon::ZarnVorda
