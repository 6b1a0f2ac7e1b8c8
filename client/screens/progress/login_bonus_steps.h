#pragma once
// One day of the login bonus, and one reward of a day.

#include "client/app/content/addressable_asset.h"
#include "sdk/liveops/progression/timed_login_bonus.h"

namespace Kalvon::ZarnVorda {

using TimedLoginReward = SDK::TimedLoginData::TimedLoginReward;

SDK::TimedLoginBonus& PlayersLoginBonus();  // having no player is an exception
std::string TimeUntilLoginStep();           // "27h 5m"
std::string LoginDayText(int stepIndex);    // "Day 7"

class TimedLoginRewardUI : public Component {
  DECLARE_FIELDS();

 public:
  virtual void SetReward(const TimedLoginReward& reward);

 protected:
  Ref<Image> m_image;
  Ref<Text> m_text;

 private:
  void LoadImage(const std::string& address);

  AddressableAsset<Sprite> m_loadImageHandle;
  std::string m_requestedImageAddress;
};

class ZarnTimedLoginRewardUI : public TimedLoginRewardUI {
  DECLARE_FIELDS();

 public:
  void SetReward(const TimedLoginReward& reward) override;
  void SetStatus(SDK::StepStatus status);
  const TimedLoginReward& Reward() const { return *m_reward; }

 private:
  Ref<Image> m_backgroundImage;
  engine::Asset<Sprite> m_claimedSprite, m_notClaimedSprite;
  const TimedLoginReward* m_reward = nullptr;
};

class TimedLoginStepBaseUI : public Component {
  DECLARE_FIELDS();

 public:
  // With forceWait a day that could be claimed is called waiting.
  virtual void Show(const SDK::TimedLoginCycleStep& step, bool forceWait) = 0;
};

class TimedLoginStepUI : public TimedLoginStepBaseUI {
  DECLARE_FIELDS();

 public:
  void Show(const SDK::TimedLoginCycleStep& step, bool forceWait) override;

 protected:
  Ref<Object> m_rewardArea;
  std::vector<Ref<TimedLoginRewardUI>> m_rewards;

 private:
  void OnFrame() override;

  Ref<TimedLoginRewardUI> m_rewardPrefab;
  Ref<Text> m_statusText, m_conditionText, m_timerText;
  bool m_timerActive = false;
};

class ZarnTimedLoginStepUI : public TimedLoginStepUI {
  DECLARE_FIELDS();

 public:
  struct Reward {
    const TimedLoginReward* data;
    Vec3 position;  // of its view
  };

  void Show(const SDK::TimedLoginCycleStep& step, bool forceWait) override;
  SDK::StepStatus Status() const { return m_status; }  // as it was shown
  std::vector<Reward> Rewards() const;
  const Ref<Button>& ShowInfoButton() const { return m_showInfoButton; }  // may be absent

 private:
  engine::Asset<Sprite> backgroundClaimed, backgroundActive, backgroundUpcoming;
  Ref<Text> m_dayText;
  Ref<Object> m_arrowRectTransform, m_timerRectTransform, m_checkRectTransform;
  Ref<Image> m_backgroundImage;
  Ref<Button> m_showInfoButton;
  SDK::StepStatus m_status = SDK::StepStatus::Upcoming;
};

// So many copies of the template in the area: those that are there stay, and the surplus goes.
template <class View>
void KeepViews(std::vector<Ref<View>>& views, std::size_t count, const View& prefab, Object& area) {
  for (; views.size() > count; views.pop_back()) Destroy(views.back()->GetObject());
  while (views.size() < count) views.emplace_back(engine::Copy(prefab, area))->SetActive(true);
}

}  // namespace Kalvon::ZarnVorda
