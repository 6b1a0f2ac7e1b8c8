#pragma once
// Slots that mirror a list of the player's chests, and turn a tap on one into a request. Whether that starts, speeds up
// or opens the chest is the backend's decision.

#include <set>

#include "client/screens/chests/chest_item.h"

namespace Kalvon::ZarnVorda {

class BaseChestUI : public Component {
  DECLARE_FIELDS();

 public:
  using ChestList = std::function<std::vector<UnlockablePtr>()>;
  using UnlockRequest = std::function<Task<>(Ref<ChestUIItem> item, base::Value payment)>;

  virtual void Initialize(ChestList getchests, UnlockRequest chestTapped);
  const std::vector<Ref<ChestUIItem>>& Items() const { return m_items; }  // by slot

  // One request at a time: meanwhile these do nothing, and the slots stay as they are.
  void UnlockChest(ChestUIItem& item, base::Value payment = {});
  void UnlockChestWithCurrencies(ChestUIItem& item);
  bool RequestInprogress() const { return m_requestInprogress; }

 protected:
  virtual void UpdateChests();
  virtual void AddChestToContainer(UnlockablePtr chest, int index);
  virtual void UnregisterChestItem(ChestUIItem& item);
  virtual Task<> OnChestTappedAsync(Ref<ChestUIItem> item, base::Value payment);
  virtual void OnChestOpened(ChestUIItem& item, const SDK::ItemCollection& rewards);

  static void LogAdding(const SDK::IUnlockable& chest, int index);
  void Adopt(ChestUIItem& item, UnlockablePtr chest, int index);  // a new copy of the template

  Ref<ChestUIItem> m_chestUIItem;
  std::vector<Ref<Object>> m_slots;
  std::vector<Ref<ChestUIItem>> m_items;
  ChestList m_getChests;
  UnlockRequest m_chestTapped;

 private:
  Routine FollowUser();
  void OnChestTapped(ChestUIItem& item);
  Task<> Request(Ref<ChestUIItem> item, base::Value payment);

  bool m_useCommonSpriteID = false, m_useCommonName = false;
  std::string m_commonSpriteID, m_commonName;
  std::set<std::string> m_completedChests;  // these never come back, whatever an older profile says
  bool m_requestInprogress = false;
};

// The game's: a chest that is about to open waits for its rewards on the opening screen.
class ZarnBaseChestUI : public BaseChestUI {
  DECLARE_FIELDS();

 public:
  void Initialize(ChestList getchests, UnlockRequest chestTapped) override;

 protected:
  Task<> OnChestTappedAsync(Ref<ChestUIItem> item, base::Value payment) override;
  void OnChestOpened(ChestUIItem& item, const SDK::ItemCollection& rewards) override;

  // For each slot of the bar, whether the player has seen its chest. It outlives the menu, but not a reset of the game.
  static inline std::vector<bool> m_slotStateArray;
};

}  // namespace Kalvon::ZarnVorda
