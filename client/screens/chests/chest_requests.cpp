/*
 * Sends the unlock requests for timed and free chests and turns the answers into what the player
 * sees. On start a component gives the container on its own object a source of chests and an
 * UnlockChestAsync to call. That awaits FollowRequest, which lets ActOnAnswer bring the item up to
 * date, and the answer then goes to Announce, which raises the event. ZarnFreeChestUI stops after
 * FollowRequest and raises nothing.
 */
#include "client/screens/chests/chest_requests.h"

#include "client/screens/chests/chest_answers.h"
#include "client/screens/chests/free_chest_badge.h"
#include "client/screens/chests/slot_chest.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

enum class ChestKind { Timed, Free };

BaseChestUI& ContainerBeside(const Component& entry) { return *Ref(entry.GetObject().Get<BaseChestUI>()); }

// The answer may be empty here, since FollowRequest calls this after a failure too. The branches
// that read through it count on OutcomeOf giving their outcomes only for an answer that is there.
void ActOnAnswer(ChestUIItem& item, const ChestAnswer& answer, ChestKind kind) {
  const bool isTimed = kind == ChestKind::Timed;
  if (isTimed && answer) Logger::Log("Chest returned code: {}", answer->resultCode);
  switch (OutcomeOf(answer)) {
    case ChestOutcome::UnlockProcessStarted:
      if (answer->chest) item.UpdateExistingChest({answer->chest, answer->chest->UnlockData()});
      return;
    case ChestOutcome::UnlockAlreadyInProgress:
      Logger::Log("ChestUnlockResult.EResultCode.UnlockAlreadyInProgress");
      if (isTimed) item.ShowInfoPopup();
      return;
    case ChestOutcome::AnotherChestUnlockInProgress: {
      constexpr char kLine[] = "... ChestUnlockResult.EResultCode.AnotherChestUnlockInProgress ...";
      isTimed ? Logger::Log("{}", kLine) : Logger::LogError("{}", kLine);
      return item.ShowInfoPopup(true);
    }
    case ChestOutcome::ChestOpened:
      item.Open(answer->rewards);
      return UpdateBadgesAfterOpening();
    case ChestOutcome::UnlockWithCurrenciesInsufficientFunds:
      if (isTimed) return item.ShowMessagePopup(ChestUIItem::kInsufficientFundsError);
      return Logger::LogError("Unhandled open chest request response");
    case ChestOutcome::Error:
    case ChestOutcome::ChestNotFound:
      return ReportChestError(item.Unlockable()->InstanceId(), answer);
  }
}

// None after a failure. The answers about timed chests leave the profile to us.
Task<ChestAnswer> FollowRequest(Ref<ChestUIItem> item, Task<ChestAnswer> request, ChestKind kind) {
  ChestAnswer answer;
  try {
    // An exception leaves the answer empty and goes no further, so the steps below run after
    // success and failure alike.
    answer = co_await request;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to open chest");
  }
  // The item can vanish while the request is under way, so it is tested after the wait.
  if (item) ActOnAnswer(*item, answer, kind);
  SDK::User* user = SDK::User::GetInstance();
  // Detached, so the answer goes back without waiting for the profile. A failed request leads here
  // as well.
  if (user && kind == ChestKind::Timed) base::Detach(user->RefreshProfileAsync());
  co_return answer;
}

// With alsoOpened false, ChestOpened raises nothing; UnlockProcessStarted does with either value,
// provided the answer carries a chest.
void Announce(const Event<SDK::Chest&>& finished, const ChestAnswer& answer, bool alsoOpened) {
  const ChestOutcome outcome = OutcomeOf(answer);
  const bool isDue =
      outcome == ChestOutcome::UnlockProcessStarted || (alsoOpened && outcome == ChestOutcome::ChestOpened);
  if (isDue && answer->chest) finished.Raise(*answer->chest);
}

// An unlocking chest with 0 left no longer counts, so a free chest whose time has run out goes on
// to the request.
bool IsCountingDown(const ChestUIItem& item) {
  return item.Unlockable()->Unlocking() && item.Unlockable()->RemainingTime() > 0;
}

}  // namespace

// ---- Timed chests

DEFINE_FIELDS(ChestUI, MonoSingleton);

BaseChestUI& ChestUI::BaseUI() const { return ContainerBeside(*this); }

void ChestUI::OnStart() {
  // The pointer names a virtual method, so the call still lands in an override: ZarnChestUI needs
  // no OnStart of its own.
  BaseUI().Initialize([] { return SDK::SignedInUser().ChestCollection().GetTimedChests(); },
                      std::bind_front(&ChestUI::UnlockChestAsync, this));
}

Task<> ChestUI::UnlockChestAsync(Ref<ChestUIItem> item, base::Value unlockPay) {
  const Task<ChestAnswer> request = SDK::SignedInUser().UnlockTimedChest(item->Unlockable()->InstanceId(), unlockPay);
  const ChestAnswer answer = co_await FollowRequest(item, request, ChestKind::Timed);
  Announce(UnlockChestAsyncFinished, answer, true);
}

DEFINE_FIELDS(ZarnChestUI, ChestUI);

Task<> ZarnChestUI::UnlockChestAsync(Ref<ChestUIItem> item, base::Value unlockPay) {
  // The cast to a reference throws std::bad_cast for an item of another class, before a request
  // goes out.
  const int slot = dynamic_cast<ZarnChestUIItem&>(*item).SlotIndex();
  const Task<ChestAnswer> request = SDK::SignedInUser().UnlockTimedChestBySlot(slot, unlockPay);
  const ChestAnswer answer = co_await FollowRequest(item, request, ChestKind::Timed);
  Announce(UnlockChestAsyncFinished, answer, false);
}

// ---- Free chests

DEFINE_FIELDS(FreeChestUI, MonoSingleton);

void FreeChestUI::OnStart() {
  auto freeChests = [] {  // asking for none is an error in the log, and the badge asks in every frame
    const SDK::User* user = SDK::User::GetInstance();
    const bool hasAny = user && user->ChestCollection().FreeChests().Count() > 0;
    return hasAny ? user->ChestCollection().GetFreeChests() : std::vector<UnlockablePtr>();
  };
  ContainerBeside(*this).Initialize(freeChests,
                                    [this](Ref<ChestUIItem> item, base::Value) { return UnlockChestAsync(item); });
}

Task<> FreeChestUI::UnlockChestAsync(Ref<ChestUIItem> item) {
  if (IsCountingDown(*item)) co_return item->ShowInfoPopup();
  const ChestAnswer answer = co_await FollowRequest(item, SDK::SignedInUser().UnlockFreeChest(), ChestKind::Free);
  Announce(UnlockChestAsyncFinished, answer, true);
}

DEFINE_FIELDS(ZarnFreeChestUI, FreeChestUI, m_animatorList, m_useAnimation);

void ZarnFreeChestUI::OnStart() {
  FreeChestUI::OnStart();
  // Without m_useAnimation the badge is not looked up, and the null switches the animators off
  // just as a missing badge does.
  auto* badge = m_useAnimation ? GetObject().Get<ZarnBadgeChestUI>() : nullptr;
  EnableAnimators(badge && badge->NumberOfUnlockedChest() > 0);
  if (badge) badge->OnUpdateNumberOfUnlockedChest.Add(*this, [this](int count) { EnableAnimators(count > 0); });
}

void ZarnFreeChestUI::EnableAnimators(bool enabled) {
  for (const Ref<engine::Animator>& animator : m_animatorList) animator->SetEnabled(enabled);
}

Task<> ZarnFreeChestUI::UnlockChestAsync(Ref<ChestUIItem> item) {
  // Unlike in the base class, a tap during the countdown brings no popup.
  if (IsCountingDown(*item)) co_return;
  co_await FollowRequest(item, SDK::SignedInUser().UnlockFreeChest(), ChestKind::Free);
}

}  // namespace Kalvon::ZarnVorda
