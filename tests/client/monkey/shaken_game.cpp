/*
 * Runs the client and its server on a temporary folder, and can end them and start them again on
 * the same files. Start opens the backend behind an intercept that loses requests or answers while
 * the link is down. Pass moves the program and the opponent on frame by frame, and Restart carries
 * the time over. Exceptions from both logs go through NoteException, which drops those that a
 * missing link explains; the rest wait in m_exceptions until they are taken.
 */
#include "client/monkey/shaken_game.h"

#include "platform/base/clock.h"
#include "platform/base/main_queue.h"
#include "platform/engine/content/blank_pictures.h"
#include "platform/engine/core/forwarded_log.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"
#include "server/server.h"

namespace Kalvon::ZarnVorda {

ShakenGame::ShakenGame(MonkeysPlayer player, unsigned seed)
    : m_player(player),
      m_repeatable(seed),
      m_log([this, isShown = std::getenv("SHOW_LOG") != nullptr](const base::Logger::LogDescriptor& entry) {
        if (isShown) fmt::print("{}\n", entry.ToString());
        const bool isException = entry.exception || entry.level == base::Logger::LogLevel::Exception;
        // Forwarded entries are left to the engine listener below, or one exception would be noted
        // twice.
        if (isException && entry.context.name != engine::kForwardedLogContext) NoteException(entry.ToString());
      }),
      m_engineLog(engine::Logged().Add([this](const std::string& text, const std::string&, engine::LogKind kind) {
        if (kind == engine::LogKind::Exception || kind == engine::LogKind::Assert) NoteException(text);
      })) {
  const std::filesystem::path data = m_folder.Path() / "data";
  MirrorData(data);
  EditMirroredData(data / "gamedata/match_types.json", [](base::Value& types) {  // the last seconds of a match only
    for (base::Value row : types["matchTypes"]["rows"].Items()) row.Set("startTime", 15);
  });
  if (player == MonkeysPlayer::Rich) {
    EditMirroredData(data / "profiles/established_player.json", [](base::Value& profile) {
      profile.Set("currencies", base::Value::Map({{"CM", 500'000}, {"LG", 20'000}}));
    });
  }
  m_intercept = [this](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
    if (base::UtcNow() >= m_linkIsBackAt) return std::nullopt;
    // The server does the work and only the answer is lost, so the client must cope with a change
    // it was told had failed.
    if (m_link == Link::LosesAnswers) m_server->Serve(request);
    return services::MakeError(services::ErrorCode::ConnectionError, "no link");
  };
  engine::BlankPictures(true);
  Start();
}

ShakenGame::~ShakenGame() {
  Stop();
  engine::BlankPictures(false);
}

void ShakenGame::Start() {
  services::ServiceOptions services;
  services.stateFolder = m_folder.Path() / "zarnvorda/services";
  // The number decides who plays: the same folder resumes the player, a fresh one begins again.
  services.profileFolder = m_folder.Path() / fmt::format("profile{}", m_profile);
  services.dataFolder = m_folder.Path() / "data";
  if (m_player != MonkeysPlayer::Newcomer) {
    services.newPlayerFile = services.dataFolder / "profiles/established_player.json";
  }
  services.manual = true;
  services.openBackend = [this](const services::ServiceOptions& given, services::IHubLinks& links) {
    auto backend = std::make_unique<InterceptedBackend>(server::OpenBackend(given, links), m_intercept);
    // Borrowed from the backend just made and set anew at each start, because the intercept serves
    // requests through it.
    m_server = &backend->Server();
    return backend;
  };
  m_program.emplace(services, ProgramChoices{.offline = m_player == MonkeysPlayer::Offline});
  m_driver.emplace(
      engine::Options{
          .data = DATA_FOLDER, .profile = services.profileFolder, .drawing = engine::Drawing::None, .sound = false},
      m_utc);
  m_driver->Begin();
}

void ShakenGame::Stop() {
  m_opponent.reset();
  // Read while the driver is still there; the next driver starts from it, so the clock goes on
  // across a restart.
  m_utc = base::UtcNow();
  m_driver.reset();
  m_program.reset();
}

void ShakenGame::Restart(bool asNewPlayer) {
  Stop();
  m_profile += asNewPlayer;
  Start();
}

void ShakenGame::Pass(double seconds) {
  constexpr double kFrameSeconds = 0.1;
  // Half a frame as the limit rounds to whole frames despite floating-point remainders: 0.6 gives
  // six, 0.24 two and 0 none.
  for (; seconds > kFrameSeconds / 2 && !m_driver->HasQuit(); seconds -= kFrameSeconds) {
    m_driver->Step(kFrameSeconds);
    KeepOpponentInStep();
  }
  for (const auto& lines : {m_driver->TakeErrors(), m_driver->TakeWarnings()}) {
    for (const std::string& line : lines) ++complaints[line.substr(0, std::min<std::size_t>(line.find('\n'), 110))];
  }
  m_driver->TakeLinks();
  // Comes last, because a restart replaces the driver whose messages have just been collected.
  if (m_driver->HasQuit()) Restart();
}

// He comes when the player looks for him, plays no card, and goes when the player is back in the menu.
void ShakenGame::KeepOpponentInStep() {
  const SDK::MatchController* match = SDK::Core::Instance() ? SDK::Core::Instance()->MatchController() : nullptr;
  if (m_player != MonkeysPlayer::Rich || !match || match->Mode() != SDK::MatchMode::Online) return m_opponent.reset();
  if (m_opponent) {
    const std::int64_t behind = base::UtcNow() - std::exchange(m_opponentsTime, base::UtcNow());
    // A tenth of a second here sends "wait 0.1", but a sleep of 90 seconds only "wait 1".
    m_opponent->Send(fmt::format("wait {}", std::min<std::int64_t>(behind, 1000) / 1000.0));
  } else if (match->State() == SDK::MatchController::EState::Matchmaking && base::UtcNow() >= m_linkIsBackAt) {
    auto frameWithoutTime = [] { base::MainQueue::Run(0); };
    m_opponent.emplace(m_folder.Path(), std::vector<std::string>{"--profile", "rival", "--stepped"}, frameWithoutTime);
    m_opponent->Send("playmatch ladderOnline");
    m_opponentsTime = base::UtcNow();
  }
}

// The game handles these, and logs them with their cause. Without a link to the server they are no fault.
void ShakenGame::NoteException(std::string text) {
  constexpr std::string_view kHandled[] = {"Error code:ConnectionError", "Error while loading LegalFiles:"};
  constexpr std::int64_t kLastRetryMs = 30'000;
  // After a break that ends at 100 s, the handled errors are excused until 130 s.
  // m_linkFailedUntil is used because MendLink clears only m_linkIsBackAt. Both must hold, a
  // lacking link and a handled message; apart from the lost ticket, anything else is kept.
  const bool lacksLink = m_player == MonkeysPlayer::Offline || base::UtcNow() < m_linkFailedUntil + kLastRetryMs;
  if (text.find("There is no such ticket") != text.npos) return;  // after a long sleep; the search begins anew
  auto isIt = [&](std::string_view message) { return text.find(message) != text.npos; };
  if (!lacksLink || std::ranges::none_of(kHandled, isIt)) m_exceptions.push_back(std::move(text));
}

void ShakenGame::BreakLink(Link link, double seconds) {
  m_link = link;
  m_linkFailedUntil = m_linkIsBackAt = base::UtcNow() + static_cast<std::int64_t>(seconds * 1000);
}

void ShakenGame::CutSockets() {
  // Requests still get through after a cut, but the same 30 seconds of grace begin; max keeps a
  // longer break that is still running from being shortened.
  m_linkFailedUntil = std::max(m_linkFailedUntil, base::UtcNow());
  const SDK::User* user = SDK::User::GetInstance();
  if (user && m_player != MonkeysPlayer::Offline) m_program->Services().HostedHub()->CutLinks(user->PlayFabId());
}

}  // namespace Kalvon::ZarnVorda
