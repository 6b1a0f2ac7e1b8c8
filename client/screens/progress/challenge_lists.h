#pragma once
// The lists of achievements and of daily challenges in their plain forms: what is listed, in which order, and the
// claim. The game's two tabs are in challenge_tabs.h.

#include "client/app/core/singleton.h"
#include "client/screens/progress/challenge_rows.h"
#include "client/ui/common/object_pool.h"

namespace Kalvon::ZarnVorda {

class PopupUI;

using ClaimedItems = std::optional<SDK::ItemCollection>;  // none: not granted

template <class Self>
class ChallengeListOf : public MonoSingleton<Self> {
 public:
  void Describe(engine::Fields& fields) override;

  virtual void Show();  // and follows the player's statistics until it is hidden
  virtual void Hide();
  void Initialize();  // refreshes, unless that is under way
  void Refresh() { base::Detach(RefreshList()); }
  bool IsFetchingData() const { return m_isFetchingData; }

 protected:
  virtual std::string_view Feature() const = 0;
  virtual std::string_view LoadingError() const = 0;
  virtual ChallengeList Challenges() const = 0;
  virtual void AddElements(const ChallengeList& sorted) = 0;
  virtual Task<ClaimedItems> Claim(std::string id) = 0;

  void OnSingletonAwake() override;
  virtual Task<> RefreshList();
  void Fill();  // with what is known
  virtual void Sort(ChallengeList&) const {}
  virtual void ResetElements();
  virtual ChallengeUIElement& NewElement();
  void AddElement(const ChallengeProgress& progress);
  virtual Task<> ClaimReward(ChallengeProgress progress);

  virtual void OnLoadStart() { SetLoading(true); }
  virtual void OnLoadComplete(bool error);
  virtual void SetLoading(bool loading);

  Ref<ChallengeUIElement> m_elementPrefab;
  Ref<Object> m_root, m_contentRoot;

 private:
  Ref<Button> m_closeButton;
  base::Subscription m_statistics;
  bool m_isFetchingData = false;
};

class AchievementsController;
class DailyChallengesController;
extern template class ChallengeListOf<AchievementsController>;
extern template class ChallengeListOf<DailyChallengesController>;

// Those that can be claimed, then the unfinished ones.
class AchievementsController : public ChallengeListOf<AchievementsController> {
  DECLARE_FIELDS();

 protected:
  std::string_view Feature() const override { return "Achievements"; }
  std::string_view LoadingError() const override { return "Error while loading Achievements:"; }
  ChallengeList Challenges() const override;
  void AddElements(const ChallengeList& sorted) override;
  Task<ClaimedItems> Claim(std::string id) override;
};

// Today's that are not claimed; after the last of them, the extra ones.
class DailyChallengesController : public ChallengeListOf<DailyChallengesController> {
  DECLARE_FIELDS();

 protected:
  std::string_view Feature() const override { return "DailyChallenges"; }
  std::string_view LoadingError() const override { return "Error while loading Daily challenges:"; }
  ChallengeList Challenges() const override;
  void AddElements(const ChallengeList& sorted) override;
  Task<ClaimedItems> Claim(std::string id) override;

  void OnFrame() override;
  virtual void HandleNewDailyChallenges();

 private:
  Ref<Text> m_remainingTimeText;
};

// A simpler list of achievements, without a lock. A reward is shown by a popup; a cooler by the chest's screen.
class ZarnAchievementsUI : public AchievementsController {
  DECLARE_FIELDS();

 public:
  void Show() override;
  void PopupButtonAction();

  Event<> OnShow;

 private:
  void OnSingletonAwake() override;
  void ResetElements() override { m_achievementsPool->RecycleAll(); }
  ChallengeUIElement& NewElement() override;
  Task<> ClaimReward(ChallengeProgress progress) override;

  Ref<PopupUI> m_popup;
  std::optional<ZarnObjectPool> m_achievementsPool;
};

}  // namespace Kalvon::ZarnVorda
