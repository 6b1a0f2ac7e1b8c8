// How the match controller starts its simulation.

#include "game/match/quantum_match_controller.h"
#include "game/match/quantum_network_communicator.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/online_session.h"
#include "sdk/user/user.h"
#include "sim/host/match_assets.h"
#include "sim/host/recordings.h"

namespace Kalvon::ZarnVorda {
namespace {

// The text is passed as an argument and not as the format, so braces in a message of the
// simulation do no harm.
void RouteToLogger(simulation::LogChannel& channel) {
  channel.info = [](std::string_view text) { base::Logger::Log("{}", text); };
  channel.warning = [](std::string_view text) { base::Logger::LogWarning("{}", text); };
  channel.error = [](std::string_view text) { base::Logger::LogError("{}", text); };
  channel.exception = [](std::string_view text) {
    // The channel delivers only text, while the logger wants an exception, so the text is wrapped
    // in a SimulationError.
    base::Logger::LogException(std::make_exception_ptr(simulation::SimulationError(std::string(text))), "{}", text);
  };
}

// The result points into the replay, which has to outlive it. A replay of another kind fails with
// std::bad_cast, one without inputs with a runtime_error.
const PackedReplay& PackedReplayOf(const SDK::MatchReplay& replay) {
  const std::optional<PackedReplay>& packed = dynamic_cast<const QuantumMatchReplay&>(replay).data.packedReplay;
  if (!packed) throw std::runtime_error("The replay has no inputs");
  return *packed;
}

}  // namespace

// The order matters. Logging is routed first, so that the later steps can report. The teams are
// checked before anything relies on their numbers, and the assets are in the database before the
// match is made. If a step up to the making of the match throws, m_running is not set.
void QuantumMatchController::InternalStartMatch() {
  m_hostState = EQuantumMatchState::WaitingSessionStart;
  RouteToLogger(simulation::SimulationLog());
  RouteToLogger(simulation::SessionLog());
  CheckTeams();
  CreateAssetsList();

  MatchArguments arguments =
      Mode() == SDK::MatchMode::Replay ? SetupQuantumSessionForReplay() : SetupQuantumSessionForMatch();
  arguments.clientId = m_core.User()->UserID();
  const bool online = Mode() == SDK::MatchMode::Online;
  // Has to stand before the arguments are moved into the match, since it reads them.
  base::Logger::Log("Start Quantum Session! localplayers:{} initialframe:{} clientID:{} mode:{}",
                    online ? 1 : arguments.sessionConfig.playerCount, arguments.snapshot.tick, arguments.clientId,
                    base::NameOf(arguments.mode));
  m_match = std::make_unique<HostedMatch>(std::move(arguments));
  m_running = true;
  // Can only be checked now, because online LocalPlayerIndex asks the session inside m_match. If
  // the session says 1 while this device's member sits in team 0, commands and scores would be
  // credited to the wrong side, so the start fails.
  if (online && !MemberOf(static_cast<std::size_t>(LocalPlayerIndex())).Controller().IsLocal()) {
    throw std::runtime_error("The teams are not in the order of the room");
  }
  Subscribe();
}

// The teams of a recording may be anything, and the simulation addresses them by number.
void QuantumMatchController::CheckTeams() const {
  std::int32_t number = 0;
  // Teams numbered 0 and 1 pass; 1 and 0 fail at the first one. The counter moves on with each
  // team that is looked at, so the position in the list must equal the number.
  auto isNext = [&](const auto& team) { return team->TeamIdx() == number++ && team->Members().size() == 1; };
  if (std::ssize(Teams()) != Frame::MaxPlayers || !std::ranges::all_of(Teams(), isNext)) {
    throw std::runtime_error("A match needs two teams of one player");
  }
}

void QuantumMatchController::CreateAssetsList() {
  std::vector<std::shared_ptr<Asset>> assets =
      CreateMatchAssets(m_core.GameData()->sourceData, *m_core.CardDef(), *Setup());
  // The listeners get the list itself and may change it. This is the last chance, as the next line
  // moves it into the database.
  OnSyncQuantumDB.Raise(assets);
  AssetDatabase::Init(std::move(assets));
  // Read after Init, so that it names this filling. The destructor compares it to decide whether
  // the assets are still this match's own.
  m_assetsGeneration = AssetDatabase::Generation();
}

MatchArguments QuantumMatchController::SetupQuantumSessionForMatch() {
  const SDK::QuantumSessionSettingsGameData& settings = m_core.GameData()->quantumSessionSettings;
  const bool online = Mode() == SDK::MatchMode::Online;
  MatchArguments arguments;
  arguments.runtimeConfig = RuntimeConfig::Create(MatchID(), settings);
  arguments.sessionConfig = CreateSessionConfig(Setup()->totalPlayers, online, settings);
  if (online) {
    arguments.mode = SessionMode::Multiplayer;
    arguments.communicator = std::make_shared<QuantumNetworkCommunicator>(*m_core.OnlineMatchSession());
  }
  // Without a snapshot the arguments keep their default one. A snapshot of another kind throws
  // std::bad_cast.
  if (Snapshot()) arguments.snapshot = dynamic_cast<const QuantumMatchSnapshot&>(*Snapshot()).data.snapshot;
  // Now, so that a damaged one is refused here and not when the result is to be reported.
  if (RejoinReplay()) m_inputsBeforeRejoin = PackedReplayOf(*RejoinReplay()).InputHistory();

  for (const auto& team : Teams()) {
    for (const auto& member : team->Members()) {
      // Only members controlled on this device get their player data from here.
      if (member->Controller().IsLocal()) arguments.players.push_back(RuntimePlayerOf(*member));
    }
  }
  // Comes after the loop, so with this debug switch the session starts without a single player.
  if (m_core.Config().debugFailSetupQuantumSession) arguments.players.clear();
  return arguments;
}

MatchArguments QuantumMatchController::SetupQuantumSessionForReplay() const {
  return ReplayArguments(PackedReplayOf(*Replay()));
}

// A member of a snapshot has no deck, and needs none.
RuntimePlayer QuantumMatchController::RuntimePlayerOf(const SDK::MatchTeamMember& member) {
  using Cards = SDK::MatchTeamMember::Cards;
  base::Logger::Log("SendPlayerData playerIdx: {} alias:{}", member.Team().TeamIdx(), member.UserName());
  const SDK::BaseMatchUserController& controller = member.Controller();
  std::optional<Cards> deck = controller.DeckCards();
  // The fallback is for bots only. Any other member without a deck goes on with an empty one.
  if (!deck && controller.IsBot()) {
    base::Logger::LogError(
        "Bot without a deck! Please define bots and bot decks in the data sheet. Using player deck in the meantime!");
    deck = SDK::LocalUserController(m_core).DeckCards();
  }

  RuntimePlayer player;
  for (const SDK::CardTemplate* card : deck.value_or(Cards{})) {
    // The card is rebuilt with the level that the setup makes of its own level, so rules of the
    // match about levels are applied before the deck is written out as text.
    player.deck.push_back(SDK::CardTemplate(card->Data(), Setup()->GetCardLevel(card->Level())).ToString());
  }
  player.experienceLevel = static_cast<std::uint8_t>(controller.ExperienceLevel());
  // The debug attributes and the hook are for the signed-in player alone. The hook comes last, so
  // it sees the finished deck and level and may change them.
  if (member.UserId() == m_core.User()->UserID()) {
    player.debug = GlobalDebugSettings::attributes;
    OnSettingRuntimePlayer(player);
  }
  return player;
}

void QuantumMatchController::Subscribe() {
  using simulation::Game;
  GameCallbacks& callbacks = m_match->Callbacks();
  // The list owns the subscriptions, and clearing it in InternalExitMatch ends them all. The last
  // two need that most: they hang on the event types and not on m_match, so they are not tied to
  // the callbacks of this match.
  m_subscriptions = {
      callbacks.OnUpdateView.Add([this](Game&) { OnUpdateView(); }),
      callbacks.OnGameStart.Add([this](Game&) { OnGameStart(); }),
      callbacks.OnChecksumError.Add([this](Game&, simulation::ChecksumError error, auto frames) {
        base::Logger::LogError("CHECKSUM ERROR! tick:{} frame count: {}", error.tick, frames.size());
        // Differing checksums mean that the devices no longer compute the same match, so it is
        // aborted and not played on.
        AbortMatchChecksumError(error.tick);
      }),
      EventEmojiTriggered::OnRaised.Add([this](const EventEmojiTriggered& event) { OnEmojiRaised(event); }),
      EventPlayCard::OnRaised.Add([this](const EventPlayCard& event) { OnCardPlayed(event); }),
  };
}

// Also for the new game after a reconnection.
void QuantumMatchController::OnGameStart() {
  base::Logger::Log("OnGameStart!");
  // After a reconnection the match is usually past the warm-up, and then m_hostState must not fall
  // back from Playing. The signal below is sent for each new game all the same.
  if (State() == EState::WarmUp) m_hostState = EQuantumMatchState::WaitingPlayersData;
  if (Mode() == SDK::MatchMode::Online) m_core.OnlineMatchSession()->SignalSimulationStarted();
}

}  // namespace Kalvon::ZarnVorda
