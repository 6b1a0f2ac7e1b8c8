// The ways into a match and out of it, its teams and their custom data. Start and end are in match_start_finish.cpp,
// playing again and coming back in match_rematch_rejoin.cpp.

#include "sdk/match/match_controller.h"

#include <cmath>

#include "platform/base/random_id.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/splunk_client.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/bots_match_config.h"
#include "sdk/match/match_bot.h"
#include "sdk/match/online_session.h"
#include "sdk/match/recorded_match.h"
#include "sdk/recording/match_recording.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// Reaching this limit already fails CheckMatchHealth.
constexpr float MaxSimulationSeconds = 600;
// SetOpponentAttributes writes under this key and CleanUp empties it, so both must use the same
// one.
constexpr const char* OpponentIdSplunkEventKey = "OpponentId";

// Because it never returns, the hooks below that have a result need no return statement after
// calling it.
[[noreturn]] void MissingImplementation(std::string_view operation) {
  throw std::logic_error(fmt::format("Missing {} implementation", operation));
}

// The type_identity_t keeps the arguments out of type deduction, so A comes from the event alone
// and a plain Value can be passed for a const Value&. A standard exception from a listener ends in
// the log and does not reach the caller.
template <class... A>
void RaiseDeprecated(const base::Event<A...>& event, std::type_identity_t<A>... arguments) {
  try {
    event.Raise(arguments...);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Exception in deprecated callback!");
  }
}

}  // namespace

MatchController::MatchController(Core& core) : m_core(core) {}
// Covers a controller that is deleted without CleanUp. CleanUp itself is not called here, because
// it uses Core.
MatchController::~MatchController() { EndLifetime(); }

// Null until an event is set. Code that dereferences the result has to set m_event first.
const MatchSetup* MatchController::Setup() const { return m_event ? m_event->matchSetup : nullptr; }
// Rounding up delays overtime by a second: -0.5 becomes -0, which is not below 0, while -1 counts.
bool MatchController::HasOvertime() const { return std::ceil(m_timeLeft) < 0; }

// Accepts any step from one state to another. The callers check whether it is allowed.
void MatchController::SetState(EState state) {
  Logger::Log("MatchController state change: {} -> {}", base::NameOf(m_state), base::NameOf(state));
  m_state = state;
}

// ---- Ways in

void MatchController::RequestNewMatch(const EventDefinition& event) {
  // One that was agreed upon is no longer wanted. First, because the screens ask the session what they wait for.
  if (PhotonOnlineSession* session = m_core.OnlineMatchSession()) session->ResetRematchData();
  // Has to come before the checks, since Setup() and m_mode are filled by it.
  Request(event);
  if (Setup()->totalPlayers != 2) throw std::runtime_error("Unhandled matches with more than 2 players");
  if (m_mode == MatchMode::Online) {
    StartOnlineSession();
  } else if (m_mode == MatchMode::Offline) {
    StartLocalMatchVsBot();
  } else {
    throw std::runtime_error("A replay cannot be requested as a new match");
  }
}

void MatchController::Request(const EventDefinition& event) {
  SetState(EState::Setup);
  m_event = &event;
  m_mode = Setup()->mode;
  m_core.InvokeOnMatchRequested(*Setup());
}

void MatchController::StartOnlineSession() {
  m_matchmakingStartDate = base::DateTime::Now();
  // Set before the search begins, because CancelMatchRequest refuses in any other state.
  SetState(EState::Matchmaking);
  m_core.OnlineMatchSession()->FindMatch(*m_event, GetDisplayData());
}

void MatchController::StartLocalMatchVsBot() {
  // No server names a local match, so the id is made here. An online match gets its id through
  // StartOnlineMatch.
  m_matchId = base::NewRandomId();
  MatchTeams teams;
  teams.push_back(std::make_unique<MatchTeam>(0));
  teams.push_back(std::make_unique<MatchTeam>(1));
  // The local player is always team 0 and the bot team 1. Only the player brings a stadium.
  teams[0]->AddMember(std::make_unique<LocalUserController>(m_core), m_core.User()->CurrentStadium()->id);
  teams[1]->AddMember(m_core.Builders().CreateMatchBot(m_core, *Setup()));
  SetMatchTeams(std::move(teams));
  StartMatch();
}

// Returns false, with an error in the log, for a missing event, a wrong number of teams, a team
// without exactly one bot, or an unknown bot. Nothing is started then.
bool MatchController::StartBotVsBotMatch(const BotsMatchConfig& config) {
  if (!config.event) {
    Logger::LogError("Bots match {} has no event", config.name);
    return false;
  }
  // Set before the teams are checked, because Setup() reads the number of players from the event.
  m_event = config.event;
  m_mode = MatchMode::Offline;
  m_matchId = base::NewRandomId();

  auto hasOneMember = [](const BotsMatchConfig::Team& team) { return team.members.size() == 1; };
  if (std::ssize(config.teams) != Setup()->totalPlayers || !std::ranges::all_of(config.teams, hasOneMember)) {
    Logger::LogError("Bots match {} must have {} teams of one bot", config.name, Setup()->totalPlayers);
    return false;
  }
  // Built aside and handed over only when every bot was found, so an unknown bot in the second
  // team leaves m_teams as it was.
  MatchTeams teams;
  for (const BotsMatchConfig::Team& team : config.teams) {
    const BotData* bot = m_core.GameData()->bots.data.Find(team.members[0]);
    if (!bot) {
      Logger::LogError("Unknown bot data name: {}", team.members[0]);
      return false;
    }
    // The size before the insertion is the index of the new team: 0 for the first, 1 for the
    // second.
    teams.push_back(std::make_unique<MatchTeam>(static_cast<std::int32_t>(teams.size())));
    teams.back()->AddMember(m_core.Builders().CreateMatchBot(m_core, *bot));
  }
  SetMatchTeams(std::move(teams));
  StartMatch();
  return true;
}

// The id is read before the pointer is moved away. The controller then shares ownership of the
// replay, so it stays alive while the match refers to it.
void MatchController::ReplayMatch(std::shared_ptr<MatchReplay> replay) {
  m_matchId = "Replay_" + replay->GetRecordData().id;
  m_mode = MatchMode::Replay;
  m_replay = std::move(replay);
  StartRecording(*m_replay);
}

void MatchController::LoadSnapshot(std::shared_ptr<MatchSnapshot> snapshot) {
  m_matchId = "Snapshot_" + snapshot->GetRecordData().id;
  // A snapshot is played on as a local match: no room data is read for it, and it runs without a
  // connection.
  m_mode = MatchMode::Offline;
  m_snapshot = std::move(snapshot);
  StartRecording(*m_snapshot);
}

void MatchController::StartRecording(const MatchRecording& recording) {
  // Null, because no player re-enters here and there are no running stats to take over.
  Adopt(recording.GetRecordData(), nullptr);
  StartMatch();
}

// Event, custom data and teams become those of the record.
void MatchController::Adopt(const RecordData& record, const MatchStats* rejoinStats) {
  m_event = m_core.GameData()->events.definitions.Find(record.eventId);
  // Also catches an event that has no match setup. Throwing here leaves custom data and teams
  // untouched.
  if (!Setup()) throw std::runtime_error(fmt::format("Unknown event of the recording: {}", record.eventId));
  // Anything but a map is skipped, and the present map stays, so that SetCustomData still has one
  // to write into.
  if (record.customData.IsMap()) m_customData = record.customData;
  SetMatchTeams(GetMatchTeams(m_core, record, rejoinStats));
}

void MatchController::StartOnlineMatch(std::string matchId) {
  Logger::Log("MatchController. Starting Online Match matchId: {}", matchId);
  m_matchId = std::move(matchId);
  StartMatch();
}

void MatchController::FlagAsRematch() {
  Logger::Log("MatchController has been flagged as a rematch");
  m_isRematch = true;
}

// ---- Every frame

void MatchController::UpdateMatch(float timeDelta) {
  PhotonOnlineSession* session = m_core.OnlineMatchSession();
  bool isConnected = session && session->IsConnectionReady();
  switch (m_state) {
    case EState::ReJoinRequest:
      // While the game says no, the countdown stands still as well.
      if (m_core.CanRejoinMatch && !m_core.CanRejoinMatch()) break;
      m_rejoinTimeOut -= timeDelta;
      if (isConnected || m_rejoinTimeOut <= 0) StartReJoinMatch();
      break;
    case EState::WarmUp:
    case EState::Playing:
      // An online match stands still while the connection is not ready. Local matches and replays
      // go on.
      if (m_mode != MatchMode::Online || isConnected) InternalUpdateSimulation(m_simulationSpeed * timeDelta);
      break;
    case EState::CancelMatchDuringWarmUp:
    case EState::LeaveCurrentMatchOnError:
      // Runs before the state changes to CleanUp, because ExitMatch refuses that state and picks
      // its events by the one it finds. The clean-up itself follows in the next update.
      ExitMatch();
      if (m_mode == MatchMode::Online) session->ExitCurrentMatch();  // or the player would stay in the dead room
      SetState(EState::CleanUp);
      break;
    case EState::CleanUp:
      m_core.CleanupMatch();
      break;
    default:
      break;
  }
}

void MatchController::InternalUpdateSimulation(float timeDelta) {
  // UpdateMatch calls this during WarmUp too, so this check keeps bots from moving before the
  // match is played.
  if (m_state != EState::Playing) return;
  for (const auto& team : m_teams) {
    for (const auto& member : team->Members()) member->Controller().Tick(timeDelta);
  }
}

// The error is written in either case and is empty when all is well. Without a host that reports
// its time, the time is 0 and the check passes.
bool MatchController::CheckMatchHealth(std::string& error) const {
  float time = GetSimulationTime();
  error = time < MaxSimulationSeconds ? "" : fmt::format("Health check FAILED! Max simulation time exceeded: {}", time);
  return error.empty();
}

// ---- Ways out

bool MatchController::ExitMatch() {
  // Kept because SetState overwrites it, and the events at the end depend on it.
  EState before = m_state;
  switch (before) {
    case EState::WarmUp:
    case EState::Playing:
    case EState::Finished:
    case EState::Results:
    case EState::AbortError:
    case EState::RematchRequest:
    case EState::CancelMatchDuringWarmUp:
    case EState::LeaveCurrentMatchOnError:
      break;
    case EState::Exited:
      Logger::LogError("Match already exited!");
      return false;
    // Matchmaking ends here too: it is left through CancelMatchRequest.
    default:
      Logger::LogError("Can't exit match if not started! Current state: {}", base::NameOf(before));
      return false;
  }
  // The simulation ends before any listener hears of the exit.
  StopSimulation();
  SetState(EState::Exited);
  m_core.InvokeOnMatchExited();
  // The general exit event comes first, then the one that tells the reason, if there is one.
  if (before == EState::CancelMatchDuringWarmUp) m_core.InvokeOnCancelMatchDuringWarmUp();
  if (before == EState::LeaveCurrentMatchOnError) m_core.InvokeOnLeaveMatchOnError();
  return true;
}

bool MatchController::CancelMatchRequest() {
  if (m_state != EState::Matchmaking) {
    Logger::LogError("Cannot attempt to cancel match request if not in matchmaking state!");
    return false;
  }
  // From here on Rewards() holds an empty collection instead of none.
  m_rewards.emplace();
  // Set before the session is asked, so that an answer that comes at once finds the state
  // MatchRequestCancelled expects.
  SetState(EState::MatchmakingCancelling);
  m_core.OnlineMatchSession()->CancelMatchRequest();
  return true;
}

void MatchController::MatchRequestCancelled() {
  // A cancellation in another state is only logged. The match is given up all the same.
  if (m_state != EState::MatchmakingCancelling) {
    Logger::LogWarning("Match cancelled when not in cancelling state! {}", base::NameOf(m_state));
  }
  SetState(EState::MatchmakingCancelled);
  m_core.InvokeOnMatchRequestCancelled();
  // Last, so that the listeners are told while the match is still there.
  m_core.CleanupMatch();
}

// Only marks the match, and UpdateMatch leaves it in the next frame. At most one line applies,
// since the state set by the first is not WarmUp. In other states, such as Finished, an idle
// session changes nothing.
void MatchController::OnSessionIdle() {
  if (m_state == EState::Playing) SetState(EState::LeaveCurrentMatchOnError);
  if (m_state == EState::WarmUp) SetState(EState::CancelMatchDuringWarmUp);
}

// Static, so that code which may outlive its controller can ask without holding a pointer to it.
// The caller decides with checkExited whether a match that was left counts as cancelled.
bool MatchController::IsMatchCancelled(bool checkExited) {
  const MatchController* match = Core::Instance() ? Core::Instance()->MatchController() : nullptr;
  if (!match) return true;
  switch (match->m_state) {
    case EState::MatchmakingCancelling:
    case EState::MatchmakingCancelled:
    case EState::CancelMatchDuringWarmUp:
    case EState::LeaveCurrentMatchOnError:
      return true;
    case EState::Exited:
      return checkExited;
    default:
      return false;
  }
}

void MatchController::CleanUp() {
  EndLifetime();
  // ExitMatch does this too, but a match can be cleaned up without having been exited.
  StopSimulation();
  m_rejoinReplay.reset();
  m_isRematch = false;
  m_friendsSubscription.End();
  // Empties the opponent's id, so that events sent after this match do not carry it.
  if (SplunkClient* shipper = m_core.SplunkClient()) shipper->SetTempEventData(OpponentIdSplunkEventKey, {});
}

// ---- Teams

// A player whose connection drops before the start enters the room again, and gets the teams a second time.
void MatchController::SetMatchTeams(MatchTeams teams) {
  // The subscriptions go first, while the members they listen to still exist. The next line
  // replaces those members.
  m_memberSubscriptions.clear();
  m_teams = std::move(teams);
  Value teamStats = Value::Map();
  for (const auto& team : m_teams) {
    for (const auto& member : team->Members()) {
      // The lookup returns the first member with an id. If two share the id "A", the second finds
      // the first one's address instead of its own, and the match is refused. This needs m_teams
      // to be assigned already.
      if (GetTeamMember(member->UserId()) != member.get()) {
        throw std::runtime_error(fmt::format("The match has {} twice", member->UserId()));
      }
      m_memberSubscriptions.push_back(
          member->OnManaUpdated.Add([this](MatchTeamMember&, std::int32_t mana) { SendEnergyEvent(mana); }));
    }
    // Keyed by the team index as text, such as "0" and "1".
    teamStats.Set(std::to_string(team->TeamIdx()), team->Stats());
  }
  m_stats.Set("teams", teamStats);
  m_core.InvokeOnMatchTeamsReady();
  // A local match has no room whose data could be read. Everything else goes on, after the teams
  // have been announced.
  if (m_mode == MatchMode::Offline) return;
  InternalSetCustomData(GetMatchPlayersSyncedData());
  m_core.InvokeOnMatchPlayerCustomData();
}

// Null when nobody has this id. With SetMatchTeams refusing duplicates, there is at most one
// match.
MatchTeamMember* MatchController::GetTeamMember(std::string_view userId) const {
  for (const auto& team : m_teams) {
    for (const auto& member : team->Members()) {
      if (member->UserId() == userId) return member.get();
    }
  }
  return nullptr;
}

// Searches by the team's own index, not by its place in the list.
MatchTeam* MatchController::FindTeam(std::int32_t teamIdx) const {
  auto team = std::ranges::find(m_teams, teamIdx, &MatchTeam::TeamIdx);
  return team == m_teams.end() ? nullptr : team->get();
}

MatchTeamMember* MatchController::FindMember(std::int32_t teamIdx, std::int32_t memberIdx) const {
  const MatchTeam* team = FindTeam(teamIdx);
  // An unknown team and an index outside 0 to size - 1 both give null, so the cast below never
  // sees a negative number.
  if (!team || memberIdx < 0 || memberIdx >= std::ssize(team->Members())) return nullptr;
  return team->Members()[static_cast<std::size_t>(memberIdx)].get();
}

// ---- Custom data

Value MatchController::GetCustomData(std::string_view key) const {
  if (!m_customData.Find(key)) Logger::LogError("Custom Match Data {} not found", key);
  return m_customData[key];
}

Value MatchController::GetTeamCustomData(std::int32_t teamIdx, std::string_view key) const {
  if (const MatchTeam* team = FindTeam(teamIdx)) return team->GetCustomData(key);
  Logger::LogError("Custom Team Data {} for Team {} not found", key, teamIdx);
  return {};
}

Value MatchController::GetTeamMemberCustomData(std::int32_t teamIdx, std::int32_t memberIdx,
                                               std::string_view key) const {
  if (const MatchTeamMember* member = FindMember(teamIdx, memberIdx)) return member->GetCustomData(key);
  Logger::LogError("Custom Member Data {} for Member Idx {} not found", key, memberIdx);
  return {};
}

// An unknown user gives an empty value without a log entry, unlike an unknown team or member index
// above.
Value MatchController::GetTeamMemberCustomData(std::string_view userId, std::string_view key) const {
  const MatchTeamMember* member = GetTeamMember(userId);
  return member ? member->GetCustomData(key) : Value();
}

void MatchController::SetCustomData(std::string key, Value value) {
  m_customData.Set(std::move(key), std::move(value));
}

// Data for an unknown team is dropped silently. The two setters for members do the same.
void MatchController::SetTeamCustomData(std::int32_t teamIdx, std::string key, Value value) {
  if (MatchTeam* team = FindTeam(teamIdx)) team->SetCustomData(std::move(key), std::move(value));
}

void MatchController::SetTeamMemberCustomData(std::int32_t teamIdx, std::int32_t memberIdx, std::string key,
                                              Value value) {
  if (MatchTeamMember* member = FindMember(teamIdx, memberIdx)) member->SetCustomData(std::move(key), std::move(value));
}

void MatchController::SetTeamMemberCustomData(std::string_view userId, std::string key, Value value) {
  if (MatchTeamMember* member = GetTeamMember(userId)) member->SetCustomData(std::move(key), std::move(value));
}

// ---- What the players know of each other

Value MatchController::GetDisplayData() const {
  return Value::Map({{"Alias", m_core.User()->Alias()}, {"Avatar", m_core.User()->Avatar()}});
}

void MatchController::SetOpponentAttributes(Value data) {
  SplunkClient* shipper = m_core.SplunkClient();
  // Only an id that is text is passed on. It has to be read before the next line moves the data
  // away.
  if (shipper && data["Id"].As<std::string_view>()) shipper->SetTempEventData(OpponentIdSplunkEventKey, data["Id"]);
  m_opponentAttributes = std::move(data);
  m_core.InvokeOnMatchAttributes(m_opponentAttributes);
}

void MatchController::InvokeOnMatchFound() {
  Logger::LogWarning("InvokeOnMatchFound invoke event is deprecated");
  RaiseDeprecated(OnMatchFound);
}

void MatchController::InvokeOnMatchAttributes(const Value& data) {
  Logger::LogWarning("OnMatchAttributes invoke event is deprecated");
  RaiseDeprecated(OnMatchAttributes, data);
}

Value MatchController::MatchmakingSyncedData() const { return RoomUserData::OfCurrentUser(m_core).Serialize(); }

// Empty without a session or a room, so callers need not check for either.
RoomPlayerGroupData MatchController::GetMatchPlayersSyncedData() const {
  const PhotonOnlineSession* session = m_core.OnlineMatchSession();
  if (!session || !session->Room()) return {};
  return {m_core, session->Room()->Properties()};
}

void MatchController::InvokePlayerMatchPropertiesUpdated() {
  // The data is put together only when somebody listens, which spares the work and the exception
  // that damaged data would raise.
  if (!PlayerDataUpdated.Empty()) PlayerDataUpdated.Raise(GetMatchPlayersSyncedData());
}

// ---- Without a host

void MatchController::SelectCard(const std::string&, std::int32_t) { MissingImplementation("SelectCard"); }
void MatchController::SendEmoji(const std::string&, std::int32_t) { MissingImplementation("SendEmoji"); }
void MatchController::InternalStartMatch() { MissingImplementation("InternalStartMatch"); }
std::shared_ptr<MatchReplay> MatchController::GenerateMatchReplay() { MissingImplementation("GenerateMatchReplay"); }
std::shared_ptr<MatchSnapshot> MatchController::TakeSnapshot() { MissingImplementation("TakeSnapshot"); }

// The name in this message differs from the method: "TryPlaySelectedCard" in a log stands for
// PlaySelectedCard, and "PlaySelectedCard" for PlaySelectedCardConfirmed.
bool MatchController::PlaySelectedCard(const std::string&, WorldPosition, std::int32_t) {
  MissingImplementation("TryPlaySelectedCard");
}

bool MatchController::PlaySelectedCardConfirmed(const std::string&, WorldPosition, std::int32_t) {
  MissingImplementation("PlaySelectedCard");
}

std::optional<WorldPosition> MatchController::GetValidDropPosition(const std::string&, WorldPosition) {
  MissingImplementation("GetValidDropPosition");
}

std::vector<std::int32_t> MatchController::GetTeamsStatChestPoints() const {
  // Size first, then value: two teams give 1 and 1, and no teams give an empty list.
  return std::vector<std::int32_t>(m_teams.size(), 1);
}

}  // namespace Kalvon::SDK
