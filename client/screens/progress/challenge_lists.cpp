/*
 * Fills the lists of achievements and daily challenges and claims their rewards. The shared
 * template fetches the notifications, then clears, sorts and rebuilds the elements, while the
 * controllers supply the challenges, their order on screen and the claim itself. A flag marks a
 * fetch under way, so that reopening shows the wait popup instead of fetching twice. A successful
 * claim leads back to Refresh, which brings the list up to date.
 */
#include "client/screens/progress/challenge_lists.h"

#include "client/app/services/notification_handlers.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_rewards_base.h"
#include "client/screens/chests/reward_popups.h"
#include "client/screens/common/feature_lock.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/popup_ui.h"
#include "client/ui/text/loc_keys.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/tutorial/tutorial_handlers.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

std::string ClaimedItemsText(const SDK::ItemCollection& items) {
  std::string text;
  for (const SDK::Item& item : items.Items()) text += fmt::format("\n id: {} amount: {}", item.id, item.amount);
  return text;
}

}  // namespace

// ---- Either list

template <class Self>
void ChallengeListOf<Self>::Describe(engine::Fields& fields) {
  MonoSingleton<Self>::Describe(fields);
  // The names in the string and the members after it pair up by position, so both have to change
  // together.
  fields("m_elementPrefab, m_root, m_contentRoot, m_closeButton", m_elementPrefab, m_root, m_contentRoot,
         m_closeButton);
}

template <class Self>
void ChallengeListOf<Self>::OnSingletonAwake() {
  OnTap(m_closeButton, *this, [this] { Hide(); });
}

template <class Self>
void ChallengeListOf<Self>::Show() {
  // While the list is open, each update of the profile's statistics runs Initialize again; Hide
  // ends the subscription.
  m_statistics = SDK::SignedInUser().ProfileStatisticsUpdatedEvent.Add([this] { Initialize(); });
  const bool isUnlocked = CheckFeatureLock(Feature());
  if (isUnlocked) Initialize();
  m_root->SetActive(isUnlocked);
}

template <class Self>
void ChallengeListOf<Self>::Hide() {
  // The list can be closed in the middle of a fetch. The popup goes at once, but the fetch runs on
  // and m_isFetchingData stays set until it is done.
  SetLoading(false);
  m_statistics.End();
  m_root->SetActive(false);
}

template <class Self>
void ChallengeListOf<Self>::Initialize() {
  // During a fetch only the wait popup is shown; Fill takes it down at the end of that fetch.
  m_isFetchingData ? SetLoading(true) : Refresh();
}

template <class Self>
void ChallengeListOf<Self>::OnLoadComplete(bool error) {
  if (error) Logger::LogError("{}", LoadingError());
  SetLoading(false);
}

template <class Self>
void ChallengeListOf<Self>::SetLoading(bool loading) {
  PleaseWaitPopup::SetVisible(loading);
}

template <class Self>
Task<> ChallengeListOf<Self>::RefreshList() {
  // Set before the first wait, so that an Initialize in the meantime sees the fetch.
  m_isFetchingData = true;
  OnLoadStart();
  co_await SDK::RunningCore().NotificationTracker()->UpdateNotifications();
  // Cleared before Fill, so that an Initialize from then on can start a new refresh.
  m_isFetchingData = false;
  Fill();
}

template <class Self>
void ChallengeListOf<Self>::Fill() {
  bool failed = false;
  // Whatever step throws, OnLoadComplete still runs and takes the wait popup down. Elements that
  // were added before the exception stay.
  try {
    ResetElements();
    ChallengeList challenges = Challenges();
    Sort(challenges);
    AddElements(challenges);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "{}", LoadingError());
    failed = true;
  }
  OnLoadComplete(failed);
}

template <class Self>
void ChallengeListOf<Self>::ResetElements() {
  // The template is named as the exception, since it may lie under the same root and NewElement
  // still has to copy it.
  DestroyChildren(*m_contentRoot, &m_elementPrefab->GetObject());
}

template <class Self>
ChallengeUIElement& ChallengeListOf<Self>::NewElement() {
  return engine::Copy(*m_elementPrefab, m_contentRoot);
}

template <class Self>
void ChallengeListOf<Self>::AddElement(const ChallengeProgress& progress) {
  ChallengeUIElement& element = NewElement();
  element.SetActive(true);
  // The progress is captured by value: the tap comes long after the list in Fill is gone.
  // ClaimReward takes it by value for the same reason, as it goes on after the tap's handler has
  // returned.
  element.Show(progress, [this, progress] { base::Detach(ClaimReward(progress)); });
}

template <class Self>
Task<> ChallengeListOf<Self>::ClaimReward(ChallengeProgress progress) {
  const ClaimedItems items = co_await Claim(progress.GetID());
  // Without items the claim has failed, and the element stays for another try.
  if (items) Refresh();
}

// The template's methods are defined in this .cpp, so the other sources can link only the types
// instantiated here. A third kind of list needs its own line.
template class ChallengeListOf<AchievementsController>;
template class ChallengeListOf<DailyChallengesController>;

// ---- Achievements

DEFINE_FIELDS(AchievementsController, ChallengeListOf<AchievementsController>);

ChallengeList AchievementsController::Challenges() const {
  const auto all = SDK::RunningCore().Achievements()->GetAchievementsProgress();
  // A copy, so that Sort does not reorder the SDK's own progress.
  return {all.begin(), all.end()};
}

void AchievementsController::AddElements(const ChallengeList& sorted) {
  // Two passes put what can be claimed on top and keep the sorted order within each group: a (not
  // ready), b (ready), c (claimed), d (ready) becomes b, d, a.
  for (const bool ready : {true, false}) {
    for (const ChallengeProgress& progress : sorted) {
      Logger::Log("{}", progress.ToString());
      if (!progress.IsClaimed() && progress.IsReadyToBeClaimed() == ready) AddElement(progress);
    }
  }
}

Task<ClaimedItems> AchievementsController::Claim(std::string id) {
  ClaimedItems items = co_await SDK::RunningCore().Achievements()->Claim(id);
  if (items) {
    Logger::Log("Achievement claimed!");
    Logger::Log("By claiming achievement {} received reward: {}", id, ClaimedItemsText(*items));
  }
  co_return items;
}

DEFINE_FIELDS(ZarnAchievementsUI, AchievementsController, m_popup, &ZarnAchievementsUI::PopupButtonAction);

// The pool must exist before the first NewElement. The inherited version, which connects
// m_closeButton, is not called from here.
void ZarnAchievementsUI::OnSingletonAwake() { m_achievementsPool.emplace(m_elementPrefab->GetObject()); }

ChallengeUIElement& ZarnAchievementsUI::NewElement() {
  return m_achievementsPool->Instantiate<ChallengeUIElement>(m_contentRoot);
}

// Replaces the inherited Show entirely: no feature lock, no subscription to the statistics, and
// m_root is left as it is.
void ZarnAchievementsUI::Show() {
  Initialize();
  OnShow.Raise();
}

Task<> ZarnAchievementsUI::ClaimReward(ChallengeProgress progress) {
  const ClaimedItems items = co_await Claim(progress.GetID());
  if (!items) co_return;
  // A cooler opens the chest screen with the achievement's own sprite; other rewards are told as
  // text in a popup. Both ways refresh the list, the second through PopupButtonAction.
  if (ZarnAchievementsUIElement::IsCooler(progress.GetBundle())) {
    Ref(ChestRewardsUI::Instance())->Show(*items, CardsUtils::GetSprite(progress.GetAsset()));
    co_return Refresh();
  }
  Ref(RewardPopupUI::Instance())
      ->Show(ZarnLoc::GetRewardTitle(), items->ToHumanReadableString(), ZarnLoc::GetTranslationOrDefault(ZarnLoc::kOk),
             {});
  // Runs right after the reward popup is opened and does not wait for the player to close it.
  PopupButtonAction();
}

void ZarnAchievementsUI::PopupButtonAction() {
  if (m_popup) m_popup->Hide();
  Refresh();
}

// ---- Daily challenges

DEFINE_FIELDS(DailyChallengesController, ChallengeListOf<DailyChallengesController>, m_remainingTimeText);

ChallengeList DailyChallengesController::Challenges() const {
  const SDK::DailyChallenges& daily = *SDK::RunningCore().DailyChallenges();
  // The extra challenges take the place of the regular ones; the two are never shown together.
  const auto today = daily.CanGetExtraChallenges() ? daily.GetExtraProgress() : daily.GetProgress();
  return {today.begin(), today.end()};
}

void DailyChallengesController::AddElements(const ChallengeList& sorted) {
  for (const ChallengeProgress& progress : sorted) {
    Logger::Log("{}", progress.ToString());
    if (progress.IsClaimed()) continue;
    // Begun but not finished: 2 of 5 sends the event, 0 of 5 does not. It goes out with each
    // filling of the list, not once per challenge.
    if (progress.Current() > 0 && progress.IsNotFinished()) {
      SDK::Analytics::SendDiveEvent(SDK::Analytics::EventTag::Challenge_started,
                                    base::Value::Map({{"achievement_name", progress.GetID()},
                                                      {"progress_required", static_cast<int>(progress.Target())},
                                                      {"progress_type", progress.GetField()}}));
    }
    AddElement(progress);
  }
}

// The backend pays only for a challenge that is marked as completed, and the SDK marks none of the extra ones.
Task<ClaimedItems> DailyChallengesController::Claim(std::string id) {
  SDK::DailyChallenges& daily = *SDK::RunningCore().DailyChallenges();
  const SDK::DailyChallengesProgress* progress = daily.GetDailyChallengesProgress(id);
  // An id without progress, or one that may not be marked now, skips the marking; the claim below
  // is sent in either case.
  if (progress && daily.CanMarkCompleted(SDK::RunningCore().Clock()->Time(), *progress)) {
    // Awaited, so that the mark is in place before the claim goes out.
    co_await daily.MarkCompleted(id);
  }
  // Fetched anew instead of using `daily`, a reference taken before the wait.
  ClaimedItems items = co_await SDK::RunningCore().DailyChallenges()->Claim(id);
  if (items) {
    Logger::Log("Daily challenges {} claimed!", id);
    Logger::Log("By claiming Daily challenges  {} received reward: {}", id, ClaimedItemsText(*items));
  }
  co_return items;
}

void DailyChallengesController::OnFrame() {
  const SDK::Core* core = SDK::Core::Instance();
  // Frames may come before the SDK runs or after it has stopped, so a missing core is expected
  // here and not an error.
  if (!core || !core->DailyChallenges()) return;
  if (m_remainingTimeText && m_remainingTimeText->ActiveAndEnabled()) {
    m_remainingTimeText->text = ZarnLoc::GetTranslationOrDefault("remainingTimeDailyChallengesText") + ": " +
                                core->DailyChallenges()->RemainingTimeToString();
  }
  HandleNewDailyChallenges();
}

void DailyChallengesController::HandleNewDailyChallenges() {
  // OnFrame calls this every frame, but a closed list asks for no notification.
  if (!m_root->ActiveSelf()) return;
  HandlerNotificationNewDailyChallenges(*this, [] {
    // Without a handler for popups the notification passes without a message.
    if (auto* popups = FindTutorialHandler<SDK::IShowPopUp>()) {
      popups->ShowSimplePopUp("SimplePopUp", ZarnLoc::GetTranslationOrDefault("haveNewDailyChallengesText"), "");
    }
  });
}

}  // namespace Kalvon::ZarnVorda
