#pragma once
// One chest on the screen. It reads its state, countdown and price anew in every frame.

#include "client/engine.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {
class BaseUnLockProcess;
using IUnlockable = BaseUnLockProcess;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

using UnlockablePtr = std::shared_ptr<SDK::IUnlockable>;

class ChestUIController {
 public:
  enum class EState { Locked, Unlocking, Unlocked, Openning };

  explicit ChestUIController(UnlockablePtr unlockable) : m_unlockable(std::move(unlockable)) {}
  virtual ~ChestUIController() = default;

  const UnlockablePtr& Unlockable() const { return m_unlockable; }
  EState State() const { return m_state; }
  void SetState(EState state) { m_state = state; }
  void UpdateChest(UnlockablePtr unlockable);  // a chest that is being opened never goes back

  virtual engine::Asset<Sprite> GetSprite(const std::string& itemId) const;

 private:
  UnlockablePtr m_unlockable;
  EState m_state = EState::Locked;
};

// Has a second picture for a chest that is ready, and a default one for a chest that it does not know.
class ZarnChestUIController : public ChestUIController {
 public:
  using ChestUIController::ChestUIController;
  engine::Asset<Sprite> GetSprite(const std::string& itemId) const override;
};

// All its labels and pictures may be left out.
class ChestUIItem : public Component {
  DECLARE_FIELDS();

 public:
  using EState = ChestUIController::EState;
  static constexpr char kInsufficientFundsError[] = "Insufficient Funds";

  void Initialize(UnlockablePtr unlockable);
  void ForceName(std::string name) { m_receivedName = std::move(name); }
  void ForceSprite(std::string spriteId) { m_receivedSpriteId = std::move(spriteId); }
  virtual void UpdateExistingChest(UnlockablePtr unlockable);

  const UnlockablePtr& Unlockable() const { return m_controller->Unlockable(); }
  const ChestUIController& Controller() const { return *m_controller; }
  EState GetCurrentState() const { return m_controller->State(); }
  bool IsLock() const;
  bool IsUnLock() const;  // ready to open
  engine::Asset<Sprite> UnlockedChestIcon() const;
  void EnableStateElements(EState state, const std::vector<Ref<Object>>& objects) const;  // shown in that state only

  bool CanDisplayInfoPopUp() const;
  void ShowInfoPopup(bool anotherChestUnlockInProgress = false);
  bool AnotherChestUnlockInProgress() const { return m_anotherChestUnlockInProgress; }  // as that was last told
  virtual void ShowMessagePopup(std::string_view message);

  void OnChestTapped();
  void Open(SDK::ItemCollection rewards);  // once
  void FinishedOpening();
  const SDK::ItemCollection& Rewards() const { return m_rewards; }

  Event<ChestUIItem&> ChestTappedEvent;
  Event<ChestUIItem&, const SDK::ItemCollection&> OnOpenedEvent, OnFinishedOpeningEvent;

 protected:
  void OnFrame() override;
  virtual void BuildChestController(UnlockablePtr unlockable);
  virtual void UpdateRemainingTime();
  virtual void UpdateResult();
  virtual void UpdateSpeedUpCost();

  Ref<Button> m_button;
  Ref<Text> m_indexLabel, m_nameLabel, m_timeLabel, m_speedUpLabel, m_resultLabel;
  Ref<Image> m_mainImage, m_backgroundImage;

 private:
  void CleanTexts();
  void UpdateName();

  bool m_showInstanceId = false, m_showIndex = false, m_inmediateDestroyWhenOpened = true;
  std::string m_unlockInProgressText = "Unlocking", m_waitingToBeOpenedText = "Unlocked!!",
              m_timeOpenText = "TAP TO OPEN", m_timeLockText = "TAP TO START UNLOCKING", m_speedUpText = "Open now ";

  std::unique_ptr<ChestUIController> m_controller;
  std::optional<std::string> m_receivedSpriteId, m_receivedName;
  SDK::ItemCollection m_rewards;
  bool m_anotherChestUnlockInProgress = false;
};

// Two marks without behaviour.
class ChestEmptyUIItem : public Component {
  DECLARE_FIELDS();
  Ref<Image> m_mainImage;
  Ref<Text> m_nameLabel;
};

class ChestController : public Component {
  DECLARE_FIELDS();
};

}  // namespace Kalvon::ZarnVorda
