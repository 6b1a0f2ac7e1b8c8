#pragma once
// The chest that fills with the points of matches: waiting for its start, collecting, or ready to be claimed.

#include "client/engine.h"
#include "client/ui/controls/timer.h"
#include "sdk/user/chest.h"

namespace Kalvon::SDK {
struct ChestUnlockResult;
}

namespace Kalvon::ZarnVorda {

class ScoreChestScoreIconController : public Component {
  DECLARE_FIELDS();

 public:
  void SetState(bool lit);

 private:
  std::vector<Ref<Object>> m_innactiveState, m_activeState;
};

class ScoreChestUIController : public Component {
  DECLARE_FIELDS();

 public:
  void HandleOnClick();

 protected:
  void OnStart() override;
  virtual void Initialize();  // from the chest that the player has now
  virtual void ShowInfoPopUp();

  std::shared_ptr<SDK::StatChest> m_statChest;

 private:
  using State = SDK::StatChest::State;

  void UpdateUI();
  Task<> UnlockChestAsync(std::shared_ptr<SDK::StatChest> chest);
  void HandleChestUnlockResult(const SDK::StatChest& chest, const std::optional<SDK::ChestUnlockResult>& answer);
  void ShowRewards(const std::string& chestId, const SDK::ItemCollection& rewards);

  Ref<UITimer> m_timer;
  Ref<Object> m_earnedScoreIconsContainer;
  Ref<ScoreChestScoreIconController> m_scoreIconPrefab;
  Ref<Image> m_chestIconNotReady, m_chestIconReady;
  std::vector<Ref<Object>> m_waitingState, m_activeState, m_readyState;
  engine::LayoutEvent<> m_onStateChanged;  // after a claim

  State m_currentState = State::None;
  bool m_claiming = false;
};

// Says "1/3" too, and opens no popup.
class ZarnScoreChestUIController : public ScoreChestUIController {
  DECLARE_FIELDS();
  void Initialize() override;
  void ShowInfoPopUp() override {}

  Ref<Text> m_scoreText;
};

}  // namespace Kalvon::ZarnVorda
