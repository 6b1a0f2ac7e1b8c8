#pragma once
// The life of one match, from the request until the player leaves it. It knows nothing of the simulation: the game
// derives its host from this class and fills the hooks.
//
//   Setup --> Matchmaking (online) -----------+--> WarmUp --> Playing --> Finished --> Results --> RematchRequest
//     |            '--> MatchmakingCancelling |       |          |                        |             |
//     '--> ReJoinRequest --> ReJoining -------'       |          +--> AbortError          '--> Exited <-'
//                                                     |          '--> LeaveCurrentMatchOnError --.
//                  every start that fails ------------+--> CancelMatchDuringWarmUp --------------+--> Exited, CleanUp
//
// Core owns the one controller there is and calls its entry points. CleanUp ends its lifetime, and it is deleted a
// moment later, perhaps after Core: no destructor may use Core.

#include <functional>
#include <memory>
#include <optional>

#include "platform/base/date_time.h"
#include "platform/base/task.h"
#include "sdk/gamedata/match_types.h"
#include "sdk/match/match_stats.h"
#include "sdk/match/match_team.h"
#include "sdk/match/room_user_data.h"

namespace Kalvon::SDK {

struct BotsMatchConfig;
class Core;
struct EventDefinition;
class MatchRecording;
class MatchReplay;
class MatchSnapshot;
class OnlineSessionMatch;
class OnlineSessionState;
struct RecordData;

// A place on the field, from its centre.
struct WorldPosition {
  float x = 0, y = 0;

  bool operator==(const WorldPosition&) const = default;
};

class MatchController : public base::Lifetime {
 public:
  enum class EState {
    Setup,
    Matchmaking,
    ReJoining,
    ReJoinRequest,
    WarmUp,
    Playing,
    Finished,  // the result is being reported
    Results,
    MatchmakingCancelling,
    MatchmakingCancelled,
    Exited,
    AbortError,
    CancelMatchDuringWarmUp,
    LeaveCurrentMatchOnError,
    CleanUp,
    RematchRequest,
  };

  explicit MatchController(Core& core);
  MatchController(const MatchController&) = delete;
  virtual ~MatchController();

  // ---- What is played

  Core& GetCore() const { return m_core; }
  EState State() const { return m_state; }
  MatchMode Mode() const { return m_mode; }
  const EventDefinition* Event() const { return m_event; }  // both null until a rejoin has resumed
  const MatchSetup* Setup() const;
  const std::string& MatchID() const { return m_matchId; }
  bool IsRematch() const { return m_isRematch; }
  base::DateTime MatchmakingStartDate() const { return m_matchmakingStartDate; }
  base::DateTime WarmUpStartDate() const { return m_warmUpStartDate; }

  const MatchTeams& Teams() const { return m_teams; }  // empty until they are known
  MatchTeamMember* GetTeamMember(std::string_view userId) const;
  const base::Value& OpponentAttributes() const { return m_opponentAttributes; }  // of his matchmaking ticket
  bool OpponentIsAFriend() const { return m_opponentIsAFriend; }

  const std::shared_ptr<MatchReplay>& Replay() const { return m_replay; }        // being played, or made at the end
  const std::shared_ptr<MatchSnapshot>& Snapshot() const { return m_snapshot; }  // where it resumes
  const std::shared_ptr<MatchReplay>& RejoinReplay() const { return m_rejoinReplay; }  // what came before that

  float SimulationSpeed() const { return m_simulationSpeed; }
  void SetSimulationSpeed(float speed) { m_simulationSpeed = speed; }
  float TimeLeft() const { return m_timeLeft; }  // seconds; below 0 in overtime
  bool HasOvertime() const;

  // ---- Ways in, one for each controller

  void RequestNewMatch(const EventDefinition& event);
  bool StartBotVsBotMatch(const BotsMatchConfig& config);
  void ReplayMatch(std::shared_ptr<MatchReplay> replay);
  void LoadSnapshot(std::shared_ptr<MatchSnapshot> snapshot);
  void StartRematch(const EventDefinition& event);  // without an agreed rematch the controller is discarded
  bool ReJoinMatch(std::string matchId);
  virtual void FlagAsRematch();

  // ---- Every frame, and the ways out

  void UpdateMatch(float timeDelta);
  void SetState(EState state);
  bool CancelMatchRequest();
  bool CancelReJoinRequest();
  bool ExitMatch();
  virtual void CleanUp();

  static bool IsMatchCancelled(bool checkExited);  // of the current match; true when there is none
  virtual bool CheckMatchHealth(std::string& error) const;

  // ---- What a player does. Without a host these throw.

  virtual void SelectCard(const std::string& userId, std::int32_t handIndex);
  virtual bool PlaySelectedCard(const std::string& userId, WorldPosition position, std::int32_t handIdx);
  virtual bool PlaySelectedCardConfirmed(const std::string& userId, WorldPosition position, std::int32_t handIdx);
  virtual void SendEmoji(const std::string& userId, std::int32_t emojiIndex);
  virtual std::optional<WorldPosition> GetValidDropPosition(const std::string& userId, WorldPosition desired);

  base::Event<MatchTeamMember&, std::int32_t> OnEmojiTriggered;
  base::Event<MatchTeamMember&, const CardTemplate&> OnCardPlayedEvent;

  // ---- The result

  const std::optional<ItemCollection>& Rewards() const { return m_rewards; }  // none when no backend was asked
  std::int32_t SkillRatingAtMatchEnd() const { return m_skillRatingAtMatchEnd; }
  bool MatchEndProcessed() const { return m_matchEndProcessed; }
  std::int32_t GetWinningTeamIndex() const;  // of equal scores the first; -1 without two teams
  const base::Value& Stats() const { return m_stats; }
  const MatchStats* LastMatchStats() const { return m_lastMatchStats ? &*m_lastMatchStats : nullptr; }

  // By how much a win or a loss would change this player's rating.
  virtual std::int32_t RequestExpectedSkillRating(bool expectedResult, std::string_view consultingPlayer) const;
  std::string GetHeaderFeedback() const;

  // ---- Playing again

  bool CanRematch() const;  // logs why not
  bool RematchRequest();
  virtual std::int32_t GetLastPlayerRematchAmount() const;

  // ---- What the game attaches to the match, a team or a member.
  // A key that is asked for in vain is an error in the log.

  const base::Value& CustomData() const { return m_customData; }
  base::Value GetCustomData(std::string_view key) const;
  base::Value GetTeamCustomData(std::int32_t teamIdx, std::string_view key) const;
  base::Value GetTeamMemberCustomData(std::int32_t teamIdx, std::int32_t memberIdx, std::string_view key) const;
  base::Value GetTeamMemberCustomData(std::string_view userId, std::string_view key) const;
  void SetCustomData(std::string key, base::Value value);
  void SetTeamCustomData(std::int32_t teamIdx, std::string key, base::Value value);
  void SetTeamMemberCustomData(std::int32_t teamIdx, std::int32_t memberIdx, std::string key, base::Value value);
  void SetTeamMemberCustomData(std::string_view userId, std::string key, base::Value value);

  // ---- The room of an online match

  // The start waits until every player's key is true. A client that has to load first sets its own to false meanwhile.
  bool PlayerSynchronizationKeyState() const;
  void UpdatePlayerSynchronizationKeyState(bool keyState);

  virtual base::Value MatchmakingSyncedData() const;              // what this player says about himself
  virtual RoomPlayerGroupData GetMatchPlayersSyncedData() const;  // what all have said; throws when it is damaged
  base::Event<const RoomPlayerGroupData&> PlayerDataUpdated;

  // ---- For the online session

  void SetOpponentAttributes(base::Value data);
  void MatchRequestCancelled();
  void OnSessionIdle();  // a session that falls back to idle has lost its match
  base::Task<> WaitSynchronizationAsync(std::function<void()> onComplete, std::function<void()> onCancel,
                                        std::function<void()> onRoomReady);
  void SetMatchTeams(MatchTeams teams);
  void StartOnlineMatch(std::string matchId);
  void InvokePlayerMatchPropertiesUpdated();
  MatchStats RunningMatchStats() const;  // with the counts so far, for a player who re-enters

  // Deprecated: Core has the same two.
  base::Event<> OnMatchFound;
  base::Event<const base::Value&> OnMatchAttributes;
  void InvokeOnMatchFound();
  void InvokeOnMatchAttributes(const base::Value& data);

  // ---- What the host answers

  virtual std::shared_ptr<MatchReplay> GenerateMatchReplay();  // these two must be answered; they come encoded
  virtual std::shared_ptr<MatchSnapshot> TakeSnapshot();
  virtual void InternalReconnect() {}  // the connection is back, and so is the room
  virtual std::int32_t GetSimulationLastFrame() const { return 0; }
  virtual float GetSimulationTime() const { return 0; }
  virtual std::vector<std::int32_t> GetTeamsStatChestPoints() const;
  virtual void UpdateTeamsStatMatchEnd() {}
  virtual base::Value GetDisplayData() const;  // travels on the matchmaking ticket

  virtual base::Value AddAdditionalHeaderAnatyticsGameplayMatch() const { return {}; }
  virtual base::Value AddAdditionalBodyToSendCardDropped(const MatchTeamMember&, const CardTemplate&) const {
    return {};
  }
  virtual void SendMatchCardInfo(const MatchTeamMember&) {}
  virtual void SendEnergyEvent(std::int32_t /*mana*/) {}

 protected:
  // ---- What the host does

  // Starts the simulation for the teams, from Snapshot() when there is one. An exception cancels the match.
  virtual void InternalStartMatch();
  virtual void InternalSetCustomData(const RoomPlayerGroupData&) {}
  virtual void InternalUpdateSimulation(float timeDelta);  // in WarmUp and Playing; here: ticks the members
  virtual void OnStartPlaying() {}
  // Once after every InternalStartMatch, also a failed one, at the latest in CleanUp. It must not leave the room: the
  // session does that when the player exits, and a game that is shut down keeps its place so that it can rejoin.
  virtual void InternalExitMatch() {}

  // ---- What the host tells

  void StartPlaying();
  void SetTimeLeft(float seconds) { m_timeLeft = seconds; }
  void SetRejoinReplay(std::shared_ptr<MatchReplay> replay) { m_rejoinReplay = std::move(replay); }
  base::Task<> FinishMatchAsync();  // Finished at once
  void AbortMatchChecksumError(std::int32_t tickIdx);
  void SendEmojiToRoom(const std::string& userId, std::int32_t emojiIndex);  // once the simulation has ended
  void SendCardDropped(const MatchTeamMember& member, WorldPosition position);

  Core& m_core;

 private:
  void Request(const EventDefinition& event);
  void StartOnlineSession();
  void StartLocalMatchVsBot();
  void StartRecording(const MatchRecording& recording);
  void Adopt(const RecordData& record, const MatchStats* rejoinStats);
  MatchTeam* FindTeam(std::int32_t teamIdx) const;
  MatchTeamMember* FindMember(std::int32_t teamIdx, std::int32_t memberIdx) const;

  void StartMatch();
  void BeginRecords();
  base::Task<bool> MatchStartAsync();
  base::Task<> CompleteMatchStartup();
  bool IsStartWanted() const;
  void StartSimulation();
  void StopSimulation();
  void UpdatedFriendInfoEvent();
  base::Task<> ReportResult();

  bool BroadCastRematchRequest();
  void StartReJoinMatch();
  void OnSessionStateWhileRejoined(OnlineSessionState& state);
  void ResumeMatch(const OnlineSessionMatch& state);

  EState m_state = EState::Setup;
  MatchMode m_mode = MatchMode::Offline;
  const EventDefinition* m_event = nullptr;
  std::string m_matchId;
  bool m_isRematch = false;
  base::DateTime m_matchmakingStartDate;
  base::DateTime m_warmUpStartDate;

  MatchTeams m_teams;
  std::vector<base::Subscription> m_memberSubscriptions;
  base::Value m_opponentAttributes;
  bool m_opponentIsAFriend = false;
  base::Subscription m_friendsSubscription;
  base::Value m_stats = base::Value::Map();
  base::Value m_customData = base::Value::Map();

  std::shared_ptr<MatchReplay> m_replay;
  std::shared_ptr<MatchSnapshot> m_snapshot;
  std::shared_ptr<MatchReplay> m_rejoinReplay;
  std::string m_rejoinMatchId;
  float m_rejoinTimeOut = 0;  // seconds until a rejoin is tried without a connection

  std::int32_t m_synchronizationWaits = 0;  // the latest replaces those before it
  bool m_simulationStarted = false;
  float m_simulationSpeed = 1;
  float m_timeLeft = 0;

  std::optional<MatchStats> m_lastMatchStats;
  std::optional<ItemCollection> m_rewards;
  std::int32_t m_skillRatingAtMatchEnd = 0;
  bool m_matchEndProcessed = false;
};

}  // namespace Kalvon::SDK
