#pragma once
// What binds a chest container, on the same object, to one kind of the player's chests and to the request for it.

#include "client/app/core/singleton.h"
#include "client/engine.h"

namespace Kalvon::SDK {
class Chest;
}

namespace Kalvon::ZarnVorda {

class BaseChestUI;
class ChestUIItem;

// The timed chests.
class ChestUI : public MonoSingleton<ChestUI> {
  DECLARE_FIELDS();

 public:
  BaseChestUI& BaseUI() const;

  Event<SDK::Chest&> UnlockChestAsyncFinished;  // it has begun to unlock, or is open

 protected:
  void OnStart() override;
  virtual Task<> UnlockChestAsync(Ref<ChestUIItem> item, base::Value unlockPay);
};

// Asks by slot, and tells only of a chest that has begun to unlock.
class ZarnChestUI : public ChestUI {
  DECLARE_FIELDS();
  Task<> UnlockChestAsync(Ref<ChestUIItem> item, base::Value unlockPay) override;
};

class FreeChestUI : public MonoSingleton<FreeChestUI> {
  DECLARE_FIELDS();

 public:
  Event<SDK::Chest&> UnlockChestAsyncFinished;

 protected:
  void OnStart() override;
  virtual Task<> UnlockChestAsync(Ref<ChestUIItem> item);
};

// Tells nobody. Its animators run while a chest is ready.
class ZarnFreeChestUI : public FreeChestUI {
  DECLARE_FIELDS();
  void OnStart() override;
  Task<> UnlockChestAsync(Ref<ChestUIItem> item) override;
  void EnableAnimators(bool enabled);

  std::vector<Ref<engine::Animator>> m_animatorList;
  bool m_useAnimation = false;
};

}  // namespace Kalvon::ZarnVorda
