// Where the match controller meets the backend and the other player: the start and the end of a match.

#include <cmath>

#include "platform/base/main_queue.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/player_progression.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/match/room_protocol.h"
#include "sdk/recording/match_recording.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int64_t StartRetryMs = 500;
constexpr std::int64_t EndRetryMs = 1000;
constexpr std::int64_t SynchronizationPollMs = 50;
constexpr std::int32_t SynchronizationPolls = 600;  // for all three stages together

// What the players in a room wait for before the start, in this order.
enum class SyncStage { Players, RoomData, Keys, Done };

// Each player the room lists must have his property: for RoomData it is enough that it exists, for
// Keys it must hold true. The Players stage is not decided here but by counting heads in
// WaitSynchronizationAsync.
bool IsStageReached(SyncStage stage, const services::IRoom& room) {
  return std::ranges::all_of(room.Players(), [&](const services::RoomPlayer& player) {
    const Value& properties = room.Properties();
    if (stage == SyncStage::RoomData) return !!properties.Find(RoomUserData::GetSyncedDataKeyForUser(player.userId));
    return properties[RoomProtocol::SynchronizationKey(player.actor)].As<bool>() == true;
  });
}

// It belongs to Core and not to the match, so that the result arrives also when the player has left meanwhile.
Task<MatchEndStatResult> ReportMatchEnd(Core& core, MatchStats stats, Transaction transaction) {
  // Repeats without limit until the backend reports success; an exception leaves result.success
  // false and counts as one more failure. The stats and the transaction are taken by value, so
  // they live in the coroutine and not in the controller that started it.
  while (true) {
    MatchEndStatResult result;
    try {
      result = co_await core.Dispatcher()->MatchEnd(stats, transaction);
      if (!result.success) Logger::LogError("Couldn't get matchend from backend, waiting to retry...");
    } catch (const std::exception&) {
      Logger::LogException(std::current_exception(), "Error while executing matchend, retrying");
    }
    // A catch block cannot hold co_await, so the wait stands after it. It runs after a success
    // too, and the result is handed on a second later.
    co_await base::MainQueue::Delay(EndRetryMs);
    if (result.success) co_return result;
  }
}

}  // namespace

// ---- The players wait for each other

bool MatchController::PlayerSynchronizationKeyState() const {
  if (m_mode != MatchMode::Online) return true;
  const PhotonOnlineSession& session = *m_core.OnlineMatchSession();
  std::string key = RoomProtocol::SynchronizationKey(session.Client().LocalPlayer().actor);
  return session.Room() && session.Room()->Properties()[key].As<bool>() == true;
}

// Announces to the room whether this player is ready; the Keys stage of each waiting player looks
// for this value. Outside Online Mode or without a room the call has no effect.
void MatchController::UpdatePlayerSynchronizationKeyState(bool keyState) {
  if (m_mode != MatchMode::Online) return;
  const PhotonOnlineSession& session = *m_core.OnlineMatchSession();
  if (!session.Room()) return;
  std::string key = RoomProtocol::SynchronizationKey(session.Client().LocalPlayer().actor);
  session.Room()->SetProperties(Value::Map({{key, keyState}}));
  Logger::Log("Setting key {} to {}", key, base::TextOf(keyState));
}

// Polls the room through the stages Players, RoomData and Keys, then calls onComplete when they
// are passed, onCancel on failure, or neither when a newer wait has taken over. In between,
// onRoomReady runs as soon as the room data of all players is there. Other modes go to onComplete
// without polling.
Task<> MatchController::WaitSynchronizationAsync(std::function<void()> onComplete, std::function<void()> onCancel,
                                                 std::function<void()> onRoomReady) {
  const std::int32_t wait = ++m_synchronizationWaits;
  const std::int32_t totalPlayers = Setup()->totalPlayers;
  auto abort = [&](std::string_view reason) {
    Logger::Log("Aborting Player Synchronization of Match start {}", reason);
    onCancel();
  };

  SyncStage stage = m_mode == MatchMode::Online ? SyncStage::Players : SyncStage::Done;
  if (stage != SyncStage::Done) Logger::Log("Checking if all players are in the room");
  // Moves along as long as nobody is away, so its age is the length of the current absence. A
  // player who comes back in time sets it anew.
  std::int64_t nobodyAwayAtMs = base::Profiler::TimeMs();
  for (std::int32_t polls = 1; stage != SyncStage::Done; ++polls) {
    const services::IRoom* room = m_core.OnlineMatchSession()->Room();
    std::int32_t players = room ? room->PlayerCount() : 0;
    const bool isSomebodyAway = room && players < std::ssize(room->Players());  // he was here before
    if (!isSomebodyAway) nobodyAwayAtMs = base::Profiler::TimeMs();
    const bool isSomebodyGone = base::Profiler::TimeMs() - nobodyAwayAtMs > RoomProtocol::LongestAbsenceMs;
    // While players are still gathering, an absence is tolerated up to the limit. In the later
    // stages a count below totalPlayers ends the wait at once; a lost room counts as 0 players,
    // which also keeps the dereferences of room further down from meeting null.
    if (isSomebodyGone || (stage != SyncStage::Players && players < totalPlayers)) {
      co_return abort("because some players have left the room.");
    }
    if (stage == SyncStage::Players && players >= totalPlayers) {
      stage = SyncStage::RoomData;
      Logger::Log("Checking if all players room data are synced");
    }
    if (stage == SyncStage::RoomData && IsStageReached(stage, *room)) {
      try {
        // Runs once per wait, since the stage moves on right after it. Unusable data cancels the
        // start before anybody's key is looked at.
        onRoomReady();
      } catch (const std::exception&) {
        Logger::LogException(std::current_exception(), "The players' room data cannot be used");
        co_return onCancel();
      }
      stage = SyncStage::Keys;
      Logger::Log("Checking if all players in the room are synchronized to start match");
    }
    if (stage == SyncStage::Keys && IsStageReached(stage, *room)) break;

    if (IsMatchCancelled(false)) co_return abort("because match has been cancelled.");
    if (stage == SyncStage::Players) Logger::Log("Waiting for players in room [{}]/[{}]", players, totalPlayers);
    if (stage == SyncStage::RoomData) Logger::Log("Waiting for players room data to be in sync");
    if (stage == SyncStage::Keys) Logger::Log("Waiting for players to be ready to start match.");
    // The 600th poll gives up before a further delay, after 599 delays of 50 ms, or 29.95 seconds
    // at least. The count is not reset between stages.
    if (polls == SynchronizationPolls) co_return abort("due to TIME OUT.");
    co_await base::MainQueue::Delay(SynchronizationPollMs);
    // A newer call has raised the counter during the delay. This one ends silently, or both would
    // call back for the same start.
    if (wait != m_synchronizationWaits) co_return;
  }
  Logger::Log("Players are synced.");
  onComplete();
  m_core.InvokeOnMatchPlayersSynchronized();
}

// ---- The start

void MatchController::StartMatch() {
  m_timeLeft = static_cast<float>(Setup()->duration);
  // Detached, so the caller does not wait for the backend; the outcome shows in the state, WarmUp
  // or CancelMatchDuringWarmUp.
  base::Detach(CompleteMatchStartup());
}

// Whatever fails here ends in a state from which the next update exits.
Task<> MatchController::CompleteMatchStartup() {
  try {
    if (m_mode != MatchMode::Replay) {
      BeginRecords();
      bool isAccepted = co_await MatchStartAsync();
      if (!isAccepted) {
        Logger::LogError("Which state should be set or triggered here");
        co_return SetState(EState::CancelMatchDuringWarmUp);
      }
    }
    // Comes after the backend's consent and inside the try, so a simulation that cannot start
    // cancels the match as a refusal does.
    StartSimulation();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Match [{}] could not be started", m_matchId);
    co_return SetState(EState::CancelMatchDuringWarmUp);
  }
  SetState(EState::WarmUp);
  m_core.InvokeOnMatchWarmUp();
}

void MatchController::BeginRecords() {
  m_warmUpStartDate = base::DateTime::Now();
  Analytics::SendMatchStart(*this);
  // Subscribed before LoadFriends, so that no update set off by it is missed.
  m_friendsSubscription = m_core.User()->UpdatedFriendInfoEvent.Add([this] { UpdatedFriendInfoEvent(); });
  if (m_core.Config().offlineMode) {
    Logger::Log("[OFFLINE MODE] Skip LoadFriends");
  } else {
    m_core.User()->LoadFriends();
  }
  m_lastMatchStats.emplace(*this);
}

// Only an online match waits for the backend's answer. False: nobody wants the match any more.
Task<bool> MatchController::MatchStartAsync() {
  while (IsStartWanted()) {
    bool success = false;
    try {
      Task<MatchStartStatResult> report =
          m_core.Dispatcher()->MatchStart(*m_lastMatchStats, Transaction("MatchController.MatchStartAsync"));
      success = true;
      // Other modes count as started once the call has returned without an exception; its answer
      // is not looked at.
      if (m_mode == MatchMode::Online) success = (co_await report).success;
    } catch (const std::exception& failure) {
      success = false;
      Logger::LogWarning({.context = "Handled exception during match start"}, "{}", failure.what());
    }
    if (success) {
      Logger::Log("Match [{}] start finished succesfully", m_matchId);
      // Asked again, because the player may have cancelled or the opponent left while the answer
      // was on its way.
      co_return IsStartWanted();
    }
    Logger::Log("Match [{}] start failed.... retrying in {}", m_matchId, StartRetryMs);
    co_await base::MainQueue::Delay(StartRetryMs);
  }
  co_return false;
}

// The session is idle when the other player has left meanwhile.
bool MatchController::IsStartWanted() const {
  if (m_mode == MatchMode::Online && m_core.OnlineMatchSession()->SessionState().IsIdle()) return false;
  return !IsMatchCancelled(true);
}

void MatchController::StartSimulation() {
  // Set before the call, so that StopSimulation still runs InternalExitMatch if InternalStartMatch
  // throws halfway.
  m_simulationStarted = true;
  InternalStartMatch();
}

void MatchController::StopSimulation() {
  // The exchange clears the flag first, so a second stop, or one without a start, does nothing.
  if (std::exchange(m_simulationStarted, false)) InternalExitMatch();
}

void MatchController::StartPlaying() {
  SetState(EState::Playing);
  OnStartPlaying();
  if (PhotonOnlineSession* session = m_core.OnlineMatchSession()) session->MatchStarted();
  m_core.InvokeOnMatchPlaying();
}

// ---- During play

void MatchController::UpdatedFriendInfoEvent() {
  const User& user = *m_core.User();
  // A friend counts as opponent if he is in this match and his team lacks the local player; a
  // friend on the own team does not count.
  m_opponentIsAFriend = std::ranges::any_of(user.ListFriendInfos(), [&](const services::Friend& info) {
    const MatchTeamMember* member = GetTeamMember(info.accountId);
    return member && !member->Team().HasMember(user.UserID());
  });
}

void MatchController::SendEmojiToRoom(const std::string& userId, std::int32_t emojiIndex) {
  const PhotonOnlineSession* session = m_core.OnlineMatchSession();
  if (!session || !session->Room()) return;
  std::vector<std::int32_t> actors = RoomProtocol::AllActors(*session->Room());
  for (std::int32_t actor : actors) Logger::Log("Sending emoji event to ActorNr: {}", actor);
  Value emote = Value::Map({{"CasterUserID", userId}, {"EmojiIndex", emojiIndex}});
  RoomProtocol::Send(session->Client(), RoomProtocol::EventCode::SendEmote, base::WriteJson(emote), actors);
}

void MatchController::SendCardDropped(const MatchTeamMember& member, WorldPosition) {
  if (member.SelectedCardIdx() == -1) Logger::LogWarning("Invalid card index received");
}

// Puts the present statistics into a copy of the start record; the stored record is not touched.
// Throws when no record has been begun.
MatchStats MatchController::RunningMatchStats() const {
  MatchStats stats = m_lastMatchStats.value();
  stats.statistics = m_stats;
  return stats;
}

// ---- The end

// When the player exits before the backend has answered, this ends with the controller; the report goes on.
Task<> MatchController::FinishMatchAsync() {
  Logger::Log("Finishing match");
  SetState(EState::Finished);
  m_core.InvokeOnMatchFinished();
  // A listener may have left the match during the event. The state is then no longer Finished, and
  // nothing is reported.
  if (m_state != EState::Finished) co_return;
  if (PhotonOnlineSession* session = m_core.OnlineMatchSession()) session->MatchFinish();

  try {
    if (m_mode == MatchMode::Replay) {
      m_rewards.emplace();
    } else {
      co_await ReportResult();
    }
  } catch (const std::exception&) {
    Logger::LogError({.exception = std::current_exception()}, "[HANDLED] Error during match end routine");
    // Empty rewards stand in after a failure, so the match still goes on to Results and the
    // listeners still get an object.
    m_rewards.emplace();
  }

  SetState(EState::Results);
  if (PhotonOnlineSession* session = m_core.OnlineMatchSession()) session->MatchResult();
  // Null when no rewards were set, as in offline mode, where ReportResult skips the backend.
  m_core.InvokeOnMatchRewards(m_rewards ? &*m_rewards : nullptr);
  m_matchEndProcessed = true;
  if (m_mode != MatchMode::Replay) co_await m_core.NotificationTracker()->UpdateNotifications();
}

Task<> MatchController::ReportResult() {
  const Transaction transaction("MatchController.FinishMatchAsync");
  const bool isOffline = m_core.Config().offlineMode;
  const std::int32_t ratingBefore = m_core.User()->SkillRating();
  m_replay = GenerateMatchReplay();
  // Completes the record with scores and statistics; it must precede ReportMatchEnd, which takes a
  // copy of the record.
  m_lastMatchStats->MatchEnd(*this);

  if (isOffline) {
    Logger::Log("[OFFLINE MODE] Skip UploadMatchReplay");
  } else {
    m_core.Dispatcher()->UploadMatchReplay(m_replay->GetEncodedData(), m_matchId, transaction);
  }

  m_skillRatingAtMatchEnd = ratingBefore;
  if (isOffline) {
    Logger::Log("[OFFLINE MODE] Skip Dispatcher.MatchEnd");
  } else {
    MatchEndStatResult result = co_await ReportMatchEnd(m_core, *m_lastMatchStats, transaction);
    m_rewards = std::move(result.rewards);
    m_skillRatingAtMatchEnd = result.skillRating;
  }
  Logger::Log("User skill {} -> {}", ratingBefore, m_skillRatingAtMatchEnd);

  if (m_mode != MatchMode::Online) {
    Logger::Log("[OFFLINE MODE] Skip Analytics.SendMatchFinish");
    co_return;
  }
  const MatchTeam& own = GetTeamMember(m_core.User()->UserID())->Team();
  // With two teams, 1 minus the own index is the other one: 0 gives 1 and 1 gives 0.
  Analytics::SendMatchFinish(*this, ratingBefore, m_skillRatingAtMatchEnd, own.Score(),
                             FindTeam(1 - own.TeamIdx())->Score());
  m_friendsSubscription.End();
}

// Ends the match without a MatchEnd report. Outside replays the tick and the recording are still
// sent off; the listeners then get empty rewards, not null.
void MatchController::AbortMatchChecksumError(std::int32_t tickIdx) {
  Logger::Log("Abort match, there was a checksum error!");
  SetState(EState::AbortError);
  m_core.InvokeOnMatchAbortError();
  if (m_state != EState::AbortError) return;
  if (m_mode != MatchMode::Replay) {
    Analytics::SendMatchAbortError(*this, tickIdx);
    m_replay = GenerateMatchReplay();
    m_core.Dispatcher()->UploadMatchReplay(m_replay->GetEncodedData(), m_matchId,
                                           Transaction("MatchController.AbortMatchChecksumError"));
  }
  m_core.InvokeOnMatchRewards(&m_rewards.emplace());
}

// Negative scores count as 0, and max_element keeps the first of equals, so both 2:2 and -1:0 give
// team 0. Fewer than two teams give -1.
std::int32_t MatchController::GetWinningTeamIndex() const {
  if (m_teams.size() < 2) return -1;
  auto points = [](const std::unique_ptr<MatchTeam>& team) { return std::max(team->Score(), 0); };
  return static_cast<std::int32_t>(std::ranges::max_element(m_teams, {}, points) - m_teams.begin());
}

// Works out the change in rating, not the new rating, by the Elo formula. With 1200 against 1600
// the expected score is 1 / 11, about 0.09; at an eloRatingK of 32 a win gives 29 and a defeat -3.
// Missing data gives 0.
std::int32_t MatchController::RequestExpectedSkillRating(bool expectedResult, std::string_view consultingPlayer) const {
  if (!m_core.OnlineMatchSession()) {
    Logger::LogError("Can't request expected skill rating: PhotonOnlineSession is not ready!");
    return 0;
  }
  RoomPlayerGroupData players;
  try {
    players = GetMatchPlayersSyncedData();
  } catch (const std::exception&) {
    // As good as none. It was logged when it arrived.
  }
  const RoomUserData* player = players.GetUserData(consultingPlayer);
  if (!player) {
    Logger::LogError("No player data yet");
    return 0;
  }

  // The sum starts at minus own because the loop adds the player himself too: for 1000 and 1200
  // seen from the first, -1000 + 1000 + 1200 leaves 1200.
  std::int64_t own = player->baseData.skillRating, sum = -own;
  for (const auto& [id, data] : players.GetAllPlayersData()) sum += data.baseData.skillRating;
  std::int64_t others = std::ssize(players.GetAllPlayersData()) - 1;
  // The others' average in whole numbers. With no others, or an average of 0, the own rating takes
  // its place and the expected score becomes one half.
  std::int64_t opponent = others > 0 && sum / others != 0 ? sum / others : own;

  double expected = 1 / (1 + std::pow(10.0, static_cast<double>(opponent - own) / 400));
  double change = ((expectedResult ? 1 : 0) - expected) * m_core.User()->CurrentStadium()->eloRatingK;
  return static_cast<std::int32_t>(std::nearbyint(change));  // halves go to the even number
}

std::string MatchController::GetHeaderFeedback() const {
  const User& user = *m_core.User();
  return fmt::format(
      "MatchID: {}<br />App: {}<br />User: {} ({})<br />Version: {} {}<br />"
      "Device Name: {}<br />Device Model: {}<br />Device ID: {}<br />",
      m_matchId, m_core.GameProductName(), user.Alias(), user.PlayFabId(), m_core.Version()->buildVersion,
      m_core.Version()->buildNumber, m_core.Device().name, m_core.Device().model, ShortDeviceId(m_core.Device().id));
}

}  // namespace Kalvon::SDK
