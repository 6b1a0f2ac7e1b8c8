#pragma once
// Presents one reward of a step. It claims nothing: ZarnEventsUI does that.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
struct BundleDefinition;
struct EventDefinition;
struct EventStepDefinition;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class EventReward;
class ZarnEventsUI;
class ZarnEventsUIEventReward;

class ZarnEventsClaimReward : public MonoSingleton<ZarnEventsClaimReward> {
  DECLARE_FIELDS();

 public:
  // A chest with its bundle in the chests' own popup, where `onSuccess` follows its OK; anything else in this one.
  static void Present(const EventReward& reward, const SDK::BundleDefinition* bundle, const SDK::EventDefinition& event,
                      const SDK::EventStepDefinition& step, std::function<void()> onSuccess = {});

  void Setup(ZarnEventsUI& eventsUI);  // the next tap on its button leads on to the step's next reward
  void Show(const EventReward& reward, const SDK::EventDefinition& event,
            const SDK::EventStepDefinition& step);  // for a currency it stays hidden
  void Hide() { m_root->SetActive(false); }

 private:
  static constexpr char kAlreadyClaimedEventReward[] = "Events/alreadyClaimedEventRewards";

  void OnSingletonAwake() override;
  void OnClaimButton();

  Ref<ZarnEventsUIEventReward> m_rewardPrefab;
  Ref<Object> m_root, m_claimedMessageHolder;
  Ref<Button> m_close, m_claimButton;
  Ref<Text> m_claimedMessage, m_title;

  const SDK::EventDefinition* m_eventDefinition = nullptr;
  const SDK::EventStepDefinition* m_eventStepDefinition = nullptr;
  Ref<ZarnEventsUI> m_eventsUI;
};

}  // namespace Kalvon::ZarnVorda
