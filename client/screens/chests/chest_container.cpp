/*
 * Keeps one item per chest slot in step with the user's profile and sends taps to the request
 * given in Initialize. Once a user exists, each profile update compares chests with slots by index
 * and id, and removes, updates or adds items. A tap on a chest that is not locked starts a
 * request; one runs at a time, and profile updates during it are put off until it ends. An item's
 * opened event leads to the rewards screen. The derived container covers the request with an idle
 * chest or a waiting popup, and informs a running tutorial.
 */
#include "client/screens/chests/chest_container.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_answers.h"
#include "client/screens/chests/chest_info_popup.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/news/device_notices.h"
#include "client/ui/popups/please_wait_popup.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/json_tools.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

bool CanPayForChest(const ChestUIItem& item, const base::Value& payment) {
  const std::string currency = payment["currency"].As<std::string>().value_or("");
  // Without a currency there is nothing to check, so the chest counts as payable.
  if (currency.empty()) return true;
  const SDK::IUnlockable& chest = *item.Unlockable();
  // While another chest is unlocking, the instant cost counts, not the remaining one: with 30 in
  // hand, instant 50 and remaining 20, the answer is no.
  const std::int64_t cost =
      item.AnotherChestUnlockInProgress() ? chest.InstantUnlockCost()->amount : chest.RemainingUnlockCost();
  return SDK::SignedInUser().Currency().GetCurrencyValue(currency) >= cost;
}

void TellRunningTutorial(ChestStates state) {
  auto* handler = IsTutorialRunning() ? FindTutorialHandler<IOpenChest>() : nullptr;
  if (handler) handler->SetCurrentState(state);
}

void CloseChestInfo() {
  if (ChestInfoPopup* popup = ChestInfoPopup::Instance()) popup->Close();
}

}  // namespace

DEFINE_FIELDS(BaseChestUI, Component, m_chestUIItem, m_slots, m_useCommonSpriteID, m_commonSpriteID, m_useCommonName,
              m_commonName);

void BaseChestUI::Initialize(ChestList getchests, UnlockRequest chestTapped) {
  m_getChests = std::move(getchests);
  m_chestTapped = std::move(chestTapped);
  m_items.assign(m_slots.size(), nullptr);
  Run(FollowUser());
}

Routine BaseChestUI::FollowUser() {
  while (!SDK::User::GetInstance()) {
    Logger::Log("Waiting to initialize chests UI");
    co_await engine::NextFrame{};
  }
  UpdateChests();
  SDK::SignedInUser().UserDataReceivedEvent.Add(*this, [this] { UpdateChests(); });
}

// ---- Slots

// A request may bring the profile before its own answer, and still needs its item then.
void BaseChestUI::UpdateChests() {
  if (!m_getChests || m_requestInprogress) return;
  const std::vector<UnlockablePtr> chests = m_getChests();
  for (int slot = 0; slot < std::ssize(m_items); ++slot) {
    // A slot takes the chest whose ProcessIndex equals its number; a chest with an index beyond
    // the slots is not shown.
    const auto found = std::ranges::find(chests, slot, &SDK::IUnlockable::ProcessIndex);
    const UnlockablePtr chest = found == chests.end() ? nullptr : *found;
    ChestUIItem* item = m_items[slot].Get();
    if (item && chest && item->Unlockable()->InstanceId() == chest->InstanceId()) {
      if (chest->Unlocking()) item->UpdateExistingChest(chest);  // a locked one is older than what the item knows
      continue;
    }
    if (item) UnregisterChestItem(*item);
    // An id that was opened or has left its slot is not added again, even if a profile still lists
    // it.
    if (chest && !m_completedChests.contains(chest->InstanceId())) AddChestToContainer(chest, slot);
  }
}

void BaseChestUI::LogAdding(const SDK::IUnlockable& chest, int index) {
  Logger::Log("Adding chest {}at slot {} unlocking: {}", chest.InstanceId(), index, base::TextOf(chest.Unlocking()));
}

void BaseChestUI::AddChestToContainer(UnlockablePtr chest, int index) {
  LogAdding(*chest, index);
  if (!m_items[index]) Adopt(Copy(*m_chestUIItem, m_slots[index]), std::move(chest), index);
}

void BaseChestUI::Adopt(ChestUIItem& item, UnlockablePtr chest, int index) {
  m_items[index] = item;
  if (m_useCommonSpriteID) item.ForceSprite(m_commonSpriteID);
  if (m_useCommonName) item.ForceName(m_commonName);
  item.Initialize(std::move(chest));
  item.ChestTappedEvent.Add(*this, [this](ChestUIItem& tapped) { OnChestTapped(tapped); });
  item.OnOpenedEvent.Add(*this, [this](ChestUIItem& opened, const SDK::ItemCollection& rewards) {
    m_completedChests.insert(opened.Unlockable()->InstanceId());
    OnChestOpened(opened, rewards);
  });
}

void BaseChestUI::UnregisterChestItem(ChestUIItem& item) {
  const auto place = std::ranges::find(m_items, Ref(item));
  Logger::Log("Removing chest {}from slot {}", item.Unlockable()->InstanceId(), place - m_items.begin());
  *place = nullptr;
  m_completedChests.insert(item.Unlockable()->InstanceId());
}

// ---- Taps

void BaseChestUI::OnChestTapped(ChestUIItem& item) {
  // A locked chest only opens its information, which is told whether any slot is busy unlocking.
  if (!item.IsLock()) return UnlockChest(item);
  item.ShowInfoPopup(std::ranges::any_of(m_items, [](const Ref<ChestUIItem>& each) {
    return each && each->GetCurrentState() == ChestUIItem::EState::Unlocking;
  }));
}

void BaseChestUI::UnlockChest(ChestUIItem& item, base::Value payment) {
  // A tap during a running request is dropped, not queued.
  if (!m_requestInprogress) base::Detach(Request(item, std::move(payment)));
}

void BaseChestUI::UnlockChestWithCurrencies(ChestUIItem& item) {
  UnlockChest(item, item.Unlockable()->RemainingUnlockDataToDictionary());
}

Task<> BaseChestUI::Request(Ref<ChestUIItem> item, base::Value payment) {
  {
    // The inner block lowers the flag before UpdateChests, which would otherwise return at once.
    // The guard lowers it on an exception too, or no chest could be requested again.
    m_requestInprogress = true;
    base::OnExit done([this] { m_requestInprogress = false; });
    co_await OnChestTappedAsync(item, payment);
  }
  UpdateChests();
}

Task<> BaseChestUI::OnChestTappedAsync(Ref<ChestUIItem> item, base::Value payment) {
  PleaseWaitPopup::Scope waiting;
  co_await m_chestTapped(item, payment);
}

void BaseChestUI::OnChestOpened(ChestUIItem& item, const SDK::ItemCollection& rewards) {
  CloseChestInfo();
  engine::Asset<Sprite> icon = item.UnlockedChestIcon();
  if (!icon) icon = CardsUtils::GetChestSprite(item.Unlockable()->Type());
  if (ChestRewardsUI* screen = ChestRewardsUI::Instance()) screen->Show(rewards, icon);
}

// ---- The game's

DEFINE_FIELDS(ZarnBaseChestUI, BaseChestUI);

void ZarnBaseChestUI::Initialize(ChestList getchests, UnlockRequest chestTapped) {
  BaseChestUI::Initialize(std::move(getchests), std::move(chestTapped));
  // Not this container's: the game may be reset in a match, when there is none.
  static base::Subscription forgetting;
  if (UnityCore* app = UnityCore::Instance()) forgetting = app->BeforeResetGame.Add([] { m_slotStateArray.clear(); });
}

Task<> ZarnBaseChestUI::OnChestTappedAsync(Ref<ChestUIItem> item, base::Value payment) {
  using EState = ChestUIItem::EState;
  // An opening is expected when the chest is unlocked already, or when a payment is given and the
  // wallet covers it. With a wallet of 20 and a cost of 30 the waiting popup is shown instead, but
  // the request is still sent.
  const bool willOpen =
      item->GetCurrentState() == EState::Unlocked || (!payment.IsNone() && CanPayForChest(*item, payment));
  const Ref<ZarnChestRewardsUI> screen = ZarnChestRewardsUI::Instance();
  std::optional<PleaseWaitPopup::Scope> waiting;
  if (willOpen && screen) {
    TellRunningTutorial(ChestStates::Opening);
    // The idle chest is shown before the answer, so it covers the wait; without it the popup does.
    screen->ShowIdle(item->Unlockable()->Type());
  } else {
    waiting.emplace();
  }

  try {
    co_await m_chestTapped(item, payment);
  } catch (const std::exception&) {
    // An exception stops here, so the clean-up below still runs.
    Logger::LogException(std::current_exception(), "Failed to open chest");
    TellChestNotOpened();
  }

  // The waiting chest takes no touch, so every road without rewards must take it away.
  if (!item || item->GetCurrentState() == EState::Openning) co_return;
  if (willOpen && screen && screen->IsActive()) screen->Close();
  // The tutorial hears how it ended: a chest still unlocked can be tapped again, while after a
  // payment that opened nothing it is told to wait for a change of state.
  if (item->GetCurrentState() == EState::Unlocked) {
    TellRunningTutorial(ChestStates::Unlocked);
  } else if (willOpen) {
    TellRunningTutorial(ChestStates::WaitingChangeState);
  }
}

void ZarnBaseChestUI::OnChestOpened(ChestUIItem& item, const SDK::ItemCollection& rewards) {
  CloseChestInfo();
  ZarnChestRewardsUI* screen = ZarnChestRewardsUI::Instance();
  if (!screen) return;
  // An answer without rewards counts as a failure: the idle chest goes and the player is told.
  if (!ZarnChestRewardsUI::HasRewards(rewards)) {
    screen->Close();
    return TellChestNotOpened();
  }
  screen->ShowReward(rewards, item.Unlockable()->Type());
  ZarnNotificationsHandler::RemoveChestNotification(*item.Unlockable());
}

}  // namespace Kalvon::ZarnVorda
