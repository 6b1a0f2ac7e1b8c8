/*
 * Keeps the badge on the free chest that is ready soonest and tells its listeners how many are
 * ready. Each frame picks that chest, replaces or refreshes its view, recounts and then sets
 * pictures and timer from the new count. The count goes out through OnUpdateNumberOfUnlockedChest,
 * which lights the row of small chests.
 */
#include "client/screens/chests/free_chest_badge.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(GameChestState, Component, m_enabled, m_disabled);

void GameChestState::Initialize(Event<int>& readyCount, int index) {
  readyCount.Add(*this, [this, index](int count) {
    // With a count of 2, the chests of index 1 and 2 are lit and that of index 3 is not.
    SetShown(m_enabled, count >= index);
    SetShown(m_disabled, count < index);
  });
}

DEFINE_FIELDS(ZarnBadgeChestUI, ZarnBaseChestUI, m_imageOn, m_imageOff, m_timer, m_chestImageStateArray,
              m_badgeContainer, m_badgeNumber, OnUpdateNumberOfUnlockedChest, &ZarnBadgeChestUI::UpdateBadgeNumber);

void ZarnBadgeChestUI::OnStart() {
  int index = 0;
  // The pictures subscribe before the first Raise below, so they receive the starting count too.
  // Their indices begin at 1.
  for (const auto& picture : m_chestImageStateArray) picture->Initialize(OnUpdateNumberOfUnlockedChest, ++index);
  m_numberOfUnlockedChest = CountReady();
  OnUpdateNumberOfUnlockedChest.Raise(m_numberOfUnlockedChest);
}

// A chest without a type does not count even when its time is up, and without a source of chests
// the answer is 0.
int ZarnBadgeChestUI::CountReady() const {
  auto isReady = [](const UnlockablePtr& chest) {
    return chest->Unlocking() && chest->RemainingTime() <= 0 && !chest->Type().empty();
  };
  return m_getChests ? static_cast<int>(std::ranges::count_if(m_getChests(), isReady)) : 0;
}

void ZarnBadgeChestUI::UpdateNumberOfUnlockedChest() {
  const int count = CountReady();
  // The new count is stored before the event, so a listener that asks NumberOfUnlockedChest gets
  // the same number.
  if (std::exchange(m_numberOfUnlockedChest, count) != count) OnUpdateNumberOfUnlockedChest.Raise(count);
}

void ZarnBadgeChestUI::UpdateBadgeNumber() {
  const int count = CountReady();
  SetText(m_badgeNumber, std::to_string(count));
  SetShown(m_badgeContainer, count > 0);
}

void ZarnBadgeChestUI::OnFrame() {
  if (!m_getChests || RequestInprogress()) return;
  const std::vector<UnlockablePtr> chests = m_getChests();
  if (chests.empty()) return;
  // Of chests with equal times the first in the list wins.
  const UnlockablePtr soonest = *std::ranges::min_element(chests, {}, &SDK::IUnlockable::RemainingTime);

  const Ref<ChestUIItem> item = m_items.at(0);
  // Another id means another chest, so the view is built anew. The same id in a new object just
  // refreshes the view that is there.
  if (!item || item->Unlockable()->InstanceId() != soonest->InstanceId()) {
    if (item) Destroy(item->GetObject());
    m_items[0] = nullptr;
    AddChestToContainer(soonest, 0);
  } else if (item->Unlockable() != soonest) {
    item->UpdateExistingChest(soonest);
  }

  UpdateNumberOfUnlockedChest();
  // The flag is touched only once a chest without a type turns up, and then allows a single
  // request for the life of this badge.
  if (soonest->Type().empty() && !std::exchange(m_realChestsRequested, true)) base::Detach(RequestRealChest());
  SetShown(m_imageOn, m_numberOfUnlockedChest > 0);
  SetShown(m_imageOff, m_numberOfUnlockedChest == 0);
  const bool isOffline = SDK::RunningCore().Config().offlineMode;  // there the chest is none that could be opened
  SetText(m_timer, isOffline ? UnityCore::GetTranslationOrDefault("Start/offline") : soonest->RemainingTimeAsString());
}

// Choosing the same deck again brings a profile.
Task<> ZarnBadgeChestUI::RequestRealChest() {
  co_await SDK::SignedInUser().UnlockFreeChest();
  if (SDK::User* user = SDK::User::GetInstance()) user->SetCurrentDeckIndex(user->CurrentDeckIndex());
}

}  // namespace Kalvon::ZarnVorda
