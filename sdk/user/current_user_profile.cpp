/*
 * Keeps the player's current document and hands its parts to the chests, division, rewards,
 * achievements and wallet. Snapshots and local edits both end in Apply, so the same order of steps
 * holds for the two. A snapshot has to pass the timestamp checks before it waits in
 * m_pendingDataUpdate; an edit waits in m_pendingUserActions with a task source of its own.
 * Whoever awaits either one depends on later calls of Update, which finish the work and release
 * the tasks.
 */
#include "sdk/user/current_user_profile.h"

#include "platform/base/clock.h"
#include "platform/base/text.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/match_types.h"
#include "sdk/liveops/events/events.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/liveops/progression/achievements.h"
#include "sdk/liveops/progression/daily_challenges.h"
#include "sdk/liveops/progression/timed_login_bonus.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/persistent_data.h"

namespace Kalvon::SDK {
namespace {

// Holds references, not copies: a changed time warp is seen at the next call without a new clock.
// The core and the profile that owns the warp must therefore outlive it.
class ProfileClock final : public PlayerClock {
 public:
  ProfileClock(const Core& core, const SDK::TimeWarp& warp) : m_core(core), m_warp(warp) {}

  // The core may have no clock yet; base::UtcNow() stands in until it has one, so callers get a
  // time in either case.
  UnixMs ServerTime() const override { return m_core.Clock() ? m_core.Clock()->Time().milliseconds : base::UtcNow(); }
  std::int64_t TimeWarp() const override { return m_warp.milliseconds; }

 private:
  const Core& m_core;
  const SDK::TimeWarp& m_warp;
};

// Since a blank text is ignored, a field changed through this can be replaced but not cleared.
void ChangeUnlessBlank(std::string& text, std::string newText) {
  if (!base::IsBlank(newText)) text = std::move(newText);
}

}  // namespace

// The base class is built before the members, so m_values already exists when the clock takes its
// reference to the time warp. No document is made here, and the getters that read one answer with
// defaults until the first snapshot is applied.
CurrentUserProfile::CurrentUserProfile(Core& core)
    : BasicUserProfile(core),
      m_playerClock(std::make_unique<ProfileClock>(core, m_values.timeWarp)),
      m_resources(core),
      m_events(std::make_unique<Events>(core)),
      m_division(std::make_unique<SDK::Division>()),
      m_inbox(std::make_unique<SDK::Inbox>(core)),
      m_timedLoginBonus(std::make_unique<SDK::TimedLoginBonus>(core)),
      m_watchToEarn(std::make_unique<WatchToEarnProfileData>()),
      m_rewards(std::make_unique<SDK::Rewards>()) {}

// Defined here because the header only declares Division, Inbox, Rewards and others, and a
// unique_ptr needs the complete type to delete its object.
CurrentUserProfile::~CurrentUserProfile() = default;

std::string CurrentUserProfile::DeviceIDForLog() const { return ShortDeviceId(m_deviceId); }

bool CurrentUserProfile::IsLoggedinUsingEmail() const { return !base::IsBlank(m_currentPlayFabUsername); }

// The account info is tested first, so a user name alone still gives "guest" while that info is
// absent. Each part brings its own spaces on both sides, hence the double space between two of
// them.
std::string CurrentUserProfile::GetLoginType() const {
  if (!m_userAccountInfo) return "guest";
  std::string type;
  if (m_userAccountInfo->facebook) type += " facebook ";
  if (m_userAccountInfo->google) type += " google ";
  if (m_userAccountInfo->apple) type += " apple ";
  if (IsLoggedinUsingEmail()) type += " kalvon-account ";
  return type.empty() ? "guest" : type;
}

void CurrentUserProfile::ChangePlayFabId(std::string newPlayFabId) {
  ChangeUnlessBlank(m_playFabId, std::move(newPlayFabId));
}

void CurrentUserProfile::ChangeDeviceID(std::string newDeviceId) {
  ChangeUnlessBlank(m_deviceId, std::move(newDeviceId));
}

void CurrentUserProfile::ChangeAlias(std::string newAlias) {
  ChangeUnlessBlank(m_values.infoAliasData.alias, std::move(newAlias));
}

void CurrentUserProfile::ChangeAvatar(std::string newAvatar) {
  ChangeUnlessBlank(m_values.userAvatar, std::move(newAvatar));
}

// The two texts are treated differently: a blank id keeps the old one, while a blank user name is
// stored, which makes IsLoggedinUsingEmail false for an account without a name.
void CurrentUserProfile::UpdateAccountAndDeviceInfo(std::string username, std::string playFabId) {
  ChangePlayFabId(std::move(playFabId));
  m_currentPlayFabUsername = std::move(username);
}

TitleInfo CurrentUserProfile::TitleInfo() const { return m_document ? m_document->titleInfo : SDK::TitleInfo(); }

std::int32_t CurrentUserProfile::LoginCount() const { return m_document ? m_document->loginCount : 0; }

// 0 stands for no document and for an unknown id as well as for a stored 0; callers can't tell
// these apart.
std::int32_t CurrentUserProfile::GetPurchasesLimit(std::string_view purchaseLimitId) const {
  if (!m_document) return 0;
  auto found = m_document->purchasesLimit.find(purchaseLimitId);
  return found == m_document->purchasesLimit.end() ? 0 : found->second;
}

// The set drops duplicates and order, so [A, B] followed by [B, A, A] raises no event. A first
// answer without segments raises none either, but it still fills m_segments, which then says that
// they have been fetched. The new names are stored before listeners are told.
void CurrentUserProfile::UpdatedSegments(const std::vector<services::Segment>& playerSegments) {
  SegmentNames names;
  for (const services::Segment& segment : playerSegments) names.insert(segment.name);
  bool changed = names != m_segments.value_or(SegmentNames());
  m_segments = std::move(names);
  if (changed) UserSegmentUpdateEvent.Raise(*m_segments);
}

Deck* CurrentUserProfile::SetCurrentDeckIndex(std::int32_t index) {
  Logger::Log("Setting deck index [{}]", index);
  ChangeCurrentDeckIndex(index);
  m_core.Dispatcher()->SetCurrentDeck(index);
  return GetDeck(index);
}

// Gives a rating for matching only and leaves the stored one alone. Wins are looked at first: with
// win 3 the result is winStreakBreaker.Calculate(rating, 3), with win 0 and lose 2 it is
// loseStreakBreaker.Calculate(rating, 2), and with both at 0 it is the plain rating.
std::int32_t CurrentUserProfile::CalculateStreakSkillRating(const MatchSetup& matchSetup) const {
  const MatchmakingParameters* parameters = matchSetup.matchmakingParameters;
  if (!matchSetup.enableSkillRating || !parameters) return SkillRating();
  if (Streak().win > 0) return parameters->winStreakBreaker.Calculate(SkillRating(), Streak().win);
  if (Streak().lose > 0) return parameters->loseStreakBreaker.Calculate(SkillRating(), Streak().lose);
  return SkillRating();
}

// One owned card is enough to stop the search, because the request names no card. The task waits
// for the backend's answer before it ends with true; when nothing is found no request is sent.
Task<bool> CurrentUserProfile::CheckForDeprecatedCards() {
  const CardTemplates& cards = m_core.CardDef()->All();
  auto withdrawn = std::ranges::find_if(cards, [&](const CardTemplate* card) {
    return card->Data().deprecated && CardCollection().HasCard(card->CardName());
  });
  if (withdrawn == cards.end()) co_return false;
  Logger::Log("Card found that needs to be deprecated: {}", (*withdrawn)->CardName());
  co_await m_core.BackendClient()->ProcessDeprecatedCardsAsync(Transaction("CheckForDeprecatedCards"));
  co_return true;
}

Task<> CurrentUserProfile::SetNewUserDataReceived(Value document) {
  return SetNewUserDataReceivedFromBackend(UserProfileState(std::move(document)));
}

Task<> CurrentUserProfile::SetNewUserDataReceivedFromBackend(UserProfileState newUserData) {
  // Ends at once instead of waiting for a notification that this offer will not cause.
  if (m_core.TutorialManager() && m_core.TutorialManager()->OfflineFTUEMode()) {
    Logger::Log("Offline FTUE mode enabled, discarding user update request");
    co_return;
  }
  base::DateTime stamp = newUserData.GetTimeStamp();
  // With a document of time 10 and a snapshot of 12 waiting, an offer of 9 stops here, 11 and 12
  // stop at the next test, and 13 replaces the one that waits. With nothing waiting even 9 goes
  // through, and Apply then protects the newer choices.
  if (m_pendingDataUpdate && m_document && m_document->timeStamp > stamp) {
    Logger::Log("Discarding new profile with previous timestamp");
  } else if (m_pendingDataUpdate && m_pendingDataUpdate->GetTimeStamp() >= stamp) {
    Logger::Log("Not processing user data");
  } else {
    co_await LoadDataOnNextUpdate(newUserData);
  }
}

Task<> CurrentUserProfile::LoadDataOnNextUpdate(UserProfileState newUserData) {
  Logger::Log("CurrentUser: Set user profile state to be set on next update");
  // May overwrite a snapshot that waits. Those who offered it are still released, because everyone
  // waits on the same m_updateTaskSource until the next notification.
  m_pendingDataUpdate = std::move(newUserData);
  return UpdateTask();
}

Task<> CurrentUserProfile::UpdateTask() { return base::Bound(*this, m_updateTaskSource.GetTask()); }

bool CurrentUserProfile::UpdateData(UserProfileState data) {
  // Emptied before the work starts, so a snapshot that can't be read is not tried again every
  // frame. Update passes the waiting one itself, which is why the parameter is a copy.
  m_pendingDataUpdate.reset();
  try {
    // Unless the state has been processed already, the document is read here, before Apply has
    // touched the model.
    Apply(data.persistentData ? data.persistentData : std::make_shared<PersistentData>(data.dictionary), true);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to update profile data!");
    std::exchange(m_updateTaskSource, {}).Set();  // the request that has brought it must end
    return false;
  }
  NotifyUserUpdated();
  return true;
}

// Whatever can be wrong with a document has come out while it was read. The wallet is last, because it tells its
// listeners, who must find everything else in place.
void CurrentUserProfile::Apply(std::shared_ptr<PersistentData> document, bool initializing) {
  // A snapshot may be older than the one before, or than a choice that is under way. What the player chooses himself is
  // not taken from it: he would see it undone, and the next write of custom data would send the older ones.
  const bool isOwn = m_document && document->titleInfo.titlePlayerAccount == TitleInfo().titlePlayerAccount;
  // Only snapshots of the same account are compared: if the model is at 100, one of 90 is older,
  // but one of 90 for another account is taken in full. A local edit passes m_document itself,
  // which can't be older than itself.
  const bool isOlder = isOwn && document->timeStamp < m_document->timeStamp;
  UserProfileData& values = document->userProfile;
  if (isOlder) {
    // Example: after 100 comes 90, then 95. Had the stamp dropped to 90, the 95 would count as
    // newer and overwrite choices made at 100.
    document->timeStamp = m_document->timeStamp;  // the next one may be older still
    values.infoAliasData = InfoAlias();
  }
  // A write still unanswered may be missing even from a newer snapshot, so the local value wins
  // until the count is back at 0.
  if (isOlder || (isOwn && m_avatarWrites > 0)) values.userAvatar = Avatar();
  if (isOlder || (isOwn && m_customDataWrites > 0)) values.customData = CustomData();
  const bool hasNewerDecks = isOlder || (isOwn && m_core.BackendClient()->IsReportingDecks());
  // The tests above compare with the old document, so it must not be replaced before them.
  m_document = document;
  Take(document, initializing && !hasNewerDecks);
  m_chestCollection.UpdateUserData({document, &document->chestCollectionUserData});
  // Division, watch-to-earn data and rewards are filled in place, so references given out by the
  // getters stay valid.
  m_division->CopyFrom(document->divisionUserData);
  *m_watchToEarn = document->watchToEarnData;
  m_rewards->CopyFrom(document->rewards);
  m_timedLoginBonus->SetUserData(document->timedLoginBonusUserData);
  m_core.Achievements()->Load(document->achievements);
  // Passes a bare pointer into the document, which m_document keeps alive; each new document
  // therefore has to be loaded here again.
  m_core.DailyChallenges()->Load(&document->completedDailyChallenges);
  m_resources.ProcessBackendData_Resources({document, &document->currency});
}

Task<> CurrentUserProfile::ExecuteUserAction(std::function<void(PersistentData&)> modification) {
  m_pendingUserActions.push_back({std::move(modification), {}});
  return base::Bound(*this, m_pendingUserActions.back().done.GetTask());
}

void CurrentUserProfile::Execute(UserModification modification) {
  try {
    if (!m_document) throw std::runtime_error("There is no profile to edit yet");
    modification.edit(*m_document);
    // Spreads the edited document through the model again; false keeps the decks out of it.
    Apply(m_document, false);
    // Set after Apply, so whoever awaited the edit finds the whole model up to date. Any exception
    // before this goes to that caller and doesn't stop the edits behind it.
    modification.done.Set();
  } catch (const std::exception&) {
    modification.done.Fail(std::current_exception());
  }
}

void CurrentUserProfile::Update() {
  // The snapshot goes first, so that the edits are made on the document it brings and not lost
  // with the one it replaces.
  if (m_pendingDataUpdate) UpdateData(*m_pendingDataUpdate);
  if (m_pendingUserActions.empty()) return;
  while (!m_pendingUserActions.empty()) {
    // Taken out of the queue before it runs, because an edit may queue another. The loop then runs
    // that one in this same Update.
    UserModification oldest = std::move(m_pendingUserActions.front());
    m_pendingUserActions.pop_front();
    Execute(std::move(oldest));
  }
  // Without a document every edit has failed and there is nothing to tell. A frame with both a
  // snapshot and edits notifies twice.
  if (m_document) NotifyUserUpdated();
}

void CurrentUserProfile::NotifyUserUpdated() {
  // Renewed first: a listener that offers a snapshot waits for that one's notification.
  std::exchange(m_updateTaskSource, {}).Set();
  // A listener's exception ends here, so Update still goes on to the edits after a snapshot.
  try {
    Logger::Log("CurrentUser: User update notification: {}", m_document ? m_document->GenerateProfileString() : "");
    UserDataReceivedEvent.Raise();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while notifying user update");
  }
}

}  // namespace Kalvon::SDK
