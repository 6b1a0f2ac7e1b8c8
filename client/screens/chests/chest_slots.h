#pragma once
// The row of timed chests on Home. A chest that a match has brought makes an entrance, and the tutorial follows one
// from locked to opened.

#include "client/screens/chests/chest_container.h"
#include "game/tutorial/handlers.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

class ZarnChestUIItem;

// Shows its empty look while it holds no chest.
class ZarnChestSlotUI : public Component {
  DECLARE_FIELDS();

 public:
  Object& ChestContent() const { return *m_chestContent; }
  void SetChestContent(ChestUIItem* item);

 private:
  Ref<Object> m_chestContent;
  Ref<CanvasGroup> m_defaultContent;
  float m_defaultContentFadeDuration = 0.3f;
  base::Subscription m_opened;
};

class ZarnChestSlotsUI : public ZarnBaseChestUI, public IOpenChest {
  DECLARE_FIELDS();

 public:
  void Initialize(ChestList getchests, UnlockRequest chestTapped) override;

  bool HasChest(std::int32_t id) override;  // or has had one; that is the one followed from now on
  ChestStates CurrentState() const override { return m_currentState; }
  void SetCurrentState(ChestStates state) override { m_currentState = state; }
  void GetChestState() override;
  bool Completed() const override { return m_completed; }
  void SetCompleted(bool completed) override { m_completed = completed; }

 private:
  void OnStart() override;
  void AddChestToContainer(UnlockablePtr chest, int index) override;
  void UnregisterChestItem(ChestUIItem& item) override;
  ZarnChestSlotUI& SlotView(int index) const;
  void PlayEntrance(ZarnChestUIItem& item);

  float m_fadeTime = 2, m_arrowEnterTime = 1, m_chestSlotMovementTime = 0.2f, m_chestMovementTime = 0.5f;
  float m_delay = 1, m_stingerDelay = 0.5f, m_chestEnterTimeFraction = 6;
  engine::Ease m_ease = engine::Ease::OutExpo;
  Stingers m_chestAppearStinger = Stingers::ChestAppear;

  ChestStates m_currentState = ChestStates::WaitingChangeState;
  bool m_completed = false;
  Ref<ChestUIItem> m_selectedChest;
  std::map<int, Ref<ChestUIItem>> m_availableChests;  // the last one of each slot
};

}  // namespace Kalvon::ZarnVorda
