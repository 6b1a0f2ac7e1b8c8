#pragma once
// The model of the signed-in player. It changes once a frame, in Update:
//
//   answers of the backend -> the newest snapshot waits -> Update: applied as a whole or not at all, listeners told
//   local edits            -> queue                     -> Update: all run in order, listeners told once

#include <deque>
#include <set>

#include "platform/services/backend.h"
#include "sdk/gamedata/dates.h"
#include "sdk/user/basic_user_profile.h"
#include "sdk/user/chest_collection.h"
#include "sdk/user/user_currency.h"
#include "sdk/user/user_profile_state.h"

namespace Kalvon::SDK {

class Division;
class Events;
class Inbox;
class Rewards;
class TimedLoginBonus;
class WatchToEarnProfileData;
struct MatchSetup;

class CurrentUserProfile : public BasicUserProfile {
 public:
  using SegmentNames = std::set<std::string, std::less<>>;

  // --- The account

  const std::string& DeviceID() const { return m_deviceId; }  // a secret: it alone signs in
  std::string DeviceIDForLog() const;
  const std::string& CurrentPlayFabUsername() const { return m_currentPlayFabUsername; }
  bool IsLoggedinUsingEmail() const;  // the account has a user name
  const std::optional<services::AccountInfo>& UserAccountInfo() const { return m_userAccountInfo; }
  const services::TreatmentAssignment& TreatmentAssignment() const { return m_treatmentAssignment; }
  std::string GetLoginType() const;  // "guest", or " google  kalvon-account " and the like

  // A blank text changes nothing. The backend hears of none of these.
  void ChangePlayFabId(std::string newPlayFabId);
  void ChangeDeviceID(std::string newDeviceId);
  void ChangeAlias(std::string newAlias);
  void ChangeAvatar(std::string newAvatar);
  void UpdateAccountAndDeviceInfo(std::string username, std::string playFabId);

  // --- What the player has

  PersistentData* CurrentPersistentData() const { return m_document.get(); }  // null before the first profile
  UserCurrency& Currency() { return m_resources; }
  const UserCurrency& Currency() const { return m_resources; }
  const SDK::ChestCollection& ChestCollection() const { return m_chestCollection; }
  Events& EventsState() const { return *m_events; }
  SDK::Division& Division() const { return *m_division; }
  SDK::Inbox& Inbox() const { return *m_inbox; }
  SDK::TimedLoginBonus& TimedLoginBonus() const { return *m_timedLoginBonus; }
  WatchToEarnProfileData& WatchToEarn() const { return *m_watchToEarn; }
  SDK::Rewards& Rewards() const { return *m_rewards; }
  SDK::TitleInfo TitleInfo() const;
  std::int32_t LoginCount() const;
  std::int32_t GetPurchasesLimit(std::string_view purchaseLimitId) const;  // purchases made under that limit

  const SDK::TimeWarp& TimeWarp() const { return m_values.timeWarp; }
  std::int64_t EventsTimewarp() const { return TimeWarp().milliseconds; }
  const SDK::PlayerClock& PlayerClock() const { return *m_playerClock; }  // the core's clock with this time warp

  const std::optional<SegmentNames>& Segments() const { return m_segments; }  // none until they have been fetched
  void UpdatedSegments(const std::vector<services::Segment>& playerSegments);

  Deck* SetCurrentDeckIndex(std::int32_t index);  // tells the backend
  void ChangeCurrentDeckIndex(std::int32_t index) { m_currentDeckIndex = index; }

  std::int32_t CalculateStreakSkillRating(const MatchSetup& matchSetup) const;  // the rating to be matched by

  // Whether the player owns a withdrawn card, which the backend has then been asked to replace.
  base::Task<bool> CheckForDeprecatedCards();

  // --- Snapshots

  // An offer ends when a later Update has dealt with it, or at once when a newer snapshot is waiting.
  base::Task<> SetNewUserDataReceived(Value document);
  base::Task<> SetNewUserDataReceivedFromBackend(UserProfileState newUserData);
  base::Task<> LoadDataOnNextUpdate(UserProfileState newUserData);
  bool CanUpdate() const { return m_pendingDataUpdate.has_value(); }
  base::Task<> UpdateTask();  // ends with the next notification

  // Applies a snapshot now, in place of one that waits, and tells the listeners. False, with the failure in the log and
  // nothing changed, when it cannot be read.
  bool UpdateData(UserProfileState data);

  // --- Local edits

  // Ends when the next Update has run the edit on the document, with the edit's failure if it had one. For an edit with
  // a result name its type: ExecuteUserAction<UpgradeCardResult>(...). The model's decks stay as they are.
  base::Task<> ExecuteUserAction(std::function<void(PersistentData&)> modification);
  template <class T>
  base::Task<T> ExecuteUserAction(std::function<T(PersistentData&)> modification);

  virtual void Update();

  // --- Listeners

  void NotifyUserUpdated();
  void NotifyUserItemsChanged() { UserItemsChangedEvent.Raise(); }
  void NotifyProfileStatisticsUpdatedEvent() { ProfileStatisticsUpdatedEvent.Raise(); }

  base::Event<> UserDataReceivedEvent;  // a snapshot or a frame's edits have been applied
  base::Event<> UserItemsChangedEvent;  // a claim or a chest has given something
  base::Event<const SegmentNames&> UserSegmentUpdateEvent;
  base::Event<> ProfileStatisticsUpdatedEvent;

 protected:
  explicit CurrentUserProfile(Core& core);
  virtual ~CurrentUserProfile();

  std::optional<services::AccountInfo> m_userAccountInfo;
  services::TreatmentAssignment m_treatmentAssignment;
  std::int32_t m_customDataWrites = 0, m_avatarWrites = 0;  // that have not been answered yet

 private:
  struct UserModification {
    std::function<void(PersistentData&)> edit;
    base::TaskSource<> done;
  };

  void Apply(std::shared_ptr<PersistentData> document, bool initializing);
  void Execute(UserModification modification);

  std::string m_deviceId;
  std::string m_currentPlayFabUsername;
  std::optional<SegmentNames> m_segments;

  std::unique_ptr<SDK::PlayerClock> m_playerClock;
  std::shared_ptr<PersistentData> m_document;
  std::optional<UserProfileState> m_pendingDataUpdate;
  std::deque<UserModification> m_pendingUserActions;
  base::TaskSource<> m_updateTaskSource;

  UserCurrency m_resources;
  SDK::ChestCollection m_chestCollection;
  std::unique_ptr<Events> m_events;
  std::unique_ptr<SDK::Division> m_division;
  std::unique_ptr<SDK::Inbox> m_inbox;
  std::unique_ptr<SDK::TimedLoginBonus> m_timedLoginBonus;
  std::unique_ptr<WatchToEarnProfileData> m_watchToEarn;
  std::unique_ptr<SDK::Rewards> m_rewards;
};

template <class T>
base::Task<T> CurrentUserProfile::ExecuteUserAction(std::function<T(PersistentData&)> modification) {
  auto result = std::make_shared<std::optional<T>>();
  base::Task<> edit = ExecuteUserAction([=](PersistentData& data) { result->emplace(modification(data)); });
  co_await edit;
  co_return std::move(**result);
}

}  // namespace Kalvon::SDK
