// What the user tells the backend of himself: name, avatar, device and custom data.

#include "platform/base/dictionary_tools.h"
#include "platform/base/main_queue.h"
#include "platform/base/random_id.h"
#include "platform/services/services.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/core/core.h"
#include "sdk/user/other_account.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr std::string_view RateNowHistoryKey = "RateNowHistory";

Task<> WatchDeviceProfileInfo(Task<CloudScriptResult> request) {
  CloudScriptResult result = co_await request;
  if (!result.Succeeded()) Logger::Log("Error saving device profile info.");
}

// The player sees his choice made, so it waits for the link, however long that takes. Each try sends what he has chosen
// by then, or the repetition of an older choice would undo a newer one.
Task<CloudScriptResult> UntilAnswered(User& owner, std::int32_t& unanswered, std::string name,
                                      std::function<Task<CloudScriptResult>(Transaction)> send) {
  ++unanswered;
  base::OnExit answered([&] { --unanswered; });
  Transaction transaction(std::move(name));
  transaction.triesOnce = true;
  for (std::int32_t tries = 1;; ++tries) {
    CloudScriptResult answer = co_await send(transaction);
    if (answer.code != ResponseCode::REQUEST_TIMEOUT) {
      if (!answer.Succeeded()) base::Detach(owner.RefreshProfileAsync());  // he sees what is kept instead
      co_return answer;
    }
    co_await base::MainQueue::Delay(BackendClient::CalculateRetryDelayMs(tries));
    transaction.id = base::NewRandomId();  // it may send something newer now
  }
}

Task<CloudScriptResult> RefuseCustomData() {
  Logger::LogWarning("Custom data cannot be changed before the account's profile has come");
  co_return CloudScriptResult{.code = ResponseCode::NOT_ALLOWED, .message = "The profile has not come yet"};
}

}  // namespace

bool LooksIntoOtherAccount(const User& player) { return !player.ActsFor(player.TitleInfo().titlePlayerAccount); }

// The whole map is sent, so it must be that of the account that is signed in.
bool User::HasOwnProfile() const { return CurrentPersistentData() && !LooksIntoOtherAccount(*this); }

Task<CloudScriptResult> User::SetCustomData(Value customData) {
  if (!HasOwnProfile()) return RefuseCustomData();
  m_values.customData = base::MergeDictionary(m_values.customData, customData);
  return CustomDataUpdateBackend();
}

Task<CloudScriptResult> User::SetCustomDataByKey(std::string key, Value value) {
  if (!HasOwnProfile()) return RefuseCustomData();
  m_values.customData.Set(std::move(key), std::move(value));
  return CustomDataUpdateBackend();
}

Task<CloudScriptResult> User::CustomDataUpdateBackend() {
  if (PersistentData* document = CurrentPersistentData()) document->userProfile.customData = CustomData();
  return UntilAnswered(*this, m_customDataWrites, "User.SetCustomData", [this](Transaction transaction) {
    return HasOwnProfile() ? Backend().SetCustomData(CustomData(), transaction) : RefuseCustomData();
  });
}

std::vector<UnixMs> User::CustomDataGetRateNowHistory() const {
  const Value& stored = CustomData()[RateNowHistoryKey];
  if (!stored.IsNone() && !stored.IsList()) Logger::LogError("RateNowHistory: unknown object, may be cleared");
  std::vector<UnixMs> history;
  for (const Value& entry : stored.Items()) {
    std::optional<double> number = entry.As<double>();
    if (auto time = number ? Value(std::nearbyint(*number)).As<UnixMs>() : std::nullopt) {
      history.push_back(*time);
    } else {
      Logger::LogError("CustomDataGetRateNowHistory: RateNowHistory list contains unknown entry type");
    }
  }
  Logger::Log("GetRateNowHistory: found {} entries", history.size());
  return history;
}

Task<CloudScriptResult> User::CustomDataAddRateNowTimestamp() {
  std::vector<UnixMs> history = CustomDataGetRateNowHistory();
  history.push_back(PlayerClock().ServerTime());
  Logger::Log("New RateNowHistory: {} entries", history.size());
  return SetCustomDataByKey(std::string(RateNowHistoryKey), Value::List({history.begin(), history.end()}));
}

Task<CloudScriptResult> User::SetAlias(std::string newAlias, std::string language) {
  return m_core.Dispatcher()->SetAlias(std::move(newAlias), std::move(language), Transaction("User.SetAlias"));
}

Task<CloudScriptResult> User::PaySetAlias(std::string newAlias, std::string language) {
  return Backend().PaySetAlias(std::move(newAlias), std::move(language), Transaction("User.PaySetAlias"));
}

Task<CloudScriptResult> User::SetAvatar(std::string newAvatar) {
  m_values.userAvatar = std::move(newAvatar);  // he sees it before it is answered
  return UntilAnswered(*this, m_avatarWrites, "User.SetAvatar", [this](Transaction transaction) {
    return m_core.Dispatcher()->SetAvatar(Avatar(), transaction);
  });
}

void User::SendDeviceProfileInfo(std::string language, std::string offsetTime) {
  Logger::Log("Languaje: <{}> Offset Time: <{}>", language, offsetTime);
  base::Detach(WatchDeviceProfileInfo(Backend().SendDeviceProfileInfo(std::move(language), std::move(offsetTime),
                                                                      Transaction("SendDeviceProfileInfo"))));
}

Task<> User::GetTotalValueToDateInUSD() {
  CloudScriptResult result = co_await Backend().GetTotalValueToDateInUSD(Transaction("User.GetTotalValueToDateInUSD"));
  if (!result.Succeeded()) co_return;
  std::int32_t cents = 0;
  Read(result.payload, "TotalValueToDateInUSD", cents, EOnNotFound::Warning);
  m_currentTotalValueToDateInUSD = static_cast<float>(cents) / 100;
}

Task<> User::AnalyzeProfileStatistics() {
  RequestResult<bool> result =
      co_await Backend().AnalyzeProfileStatistics(Transaction("User.AnalyzeProfileStatistics"));
  if (result.data.value_or(false)) NotifyProfileStatisticsUpdatedEvent();
}

Task<std::optional<std::vector<Value>>> User::GetPlayFabTitleNews(std::int32_t count) {
  auto news = co_await m_core.Services().Players().GetTitleNews(count);
  if (news.Ok()) co_return news.Result();
  Logger::LogError("Error trying to get TitleNews from PlayFab: {}", news.Error().Report());
  co_return std::nullopt;
}

}  // namespace Kalvon::SDK
