#pragma once
// Of the player's free chests it shows the one that is ready first, and counts those that are.

#include "client/screens/chests/chest_container.h"

namespace Kalvon::ZarnVorda {

// A small chest that is lit from a number of ready chests on.
class GameChestState : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(Event<int>& readyCount, int index);

 private:
  Ref<Object> m_enabled, m_disabled;
};

class ZarnBadgeChestUI : public ZarnBaseChestUI {
  DECLARE_FIELDS();

 public:
  int NumberOfUnlockedChest() const { return m_numberOfUnlockedChest; }
  engine::LayoutEvent<int> OnUpdateNumberOfUnlockedChest;  // at its start, and at each change
  void UpdateBadgeNumber();

 private:
  void OnStart() override;
  void OnFrame() override;
  void UpdateChests() override {}  // it looks in every frame
  void UpdateNumberOfUnlockedChest();
  int CountReady() const;
  Task<> RequestRealChest();

  Ref<Object> m_imageOn, m_imageOff, m_badgeContainer;
  Ref<Text> m_timer, m_badgeNumber;
  std::vector<Ref<GameChestState>> m_chestImageStateArray;
  int m_numberOfUnlockedChest = 0;
  bool m_realChestsRequested = false;
};

}  // namespace Kalvon::ZarnVorda
