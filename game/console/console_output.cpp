/*
 * Filters the log for the terminal. The listener hands each entry to Take, which writes it to the
 * file and then decides whether to print it: diary entries are dropped, warnings and errors are
 * shown, and the rest only while answers are awaited. SetInstructionRunning and ExpectNoAnswers
 * move that window by a single deadline, m_answersUntil.
 */
#include "game/console/console_output.h"

#include "platform/base/clock.h"
#include "platform/base/failure.h"
#include "platform/base/utf8.h"

namespace Kalvon::ZarnVorda {
namespace {

using LogLevel = base::Logger::LogLevel;

constexpr std::int64_t kLateAnswerMs = 100;

// The services write their diary at the same level as commands answer, and go on with it while a command runs.
constexpr std::string_view kDiaryBeginnings[] = {
    // The core and its states.
    "[INPUT]", "[CORE STATUS]", "[Core]", "[CONNECTION MONITOR]", "[Match Event]", "CoreState", "Changing state ",
    "Initializing Kalvon::", "No viewer set",
    // The player's profile, with every answer that brings one.
    "CurrentUser: ", "Loading ", "{\"m_", "Profile SkillRating: ", "StartTime: ", "Creating chest: ", "Created chest ",
    "Discarding new profile", "Refreshing player profile",
    // A match.
    "MatchController state change", "[PhotonOnlineSession]", "PhotonOnlineSession ", "[Match] ", "SendPlayerData ",
    "Start Quantum Session!", "OnGameStart!", "Waiting for Quantum Simulation", "Hand: ", "SetActiveSubDeck ",
    "[F:", "OnCardPlayedEvent ", "Player 0 play card", "Player 1 play card", "Emoji raised ",
    "Replay ticks: ", "Start async matchmaking", "Start search opponent", "EnqueueOnNextTick", "Run on next tick!",
    "Create ticket playfab", "Create matchmaking ticket", "OnlineMatchSession OnChangeState", "OnLeftRoom",
    "OnConnectedToMaster",
    // What goes on by itself.
    "Switching session state", "Switched connection state", "Connecting to region", "GetPlayerSegmentsAsync",
    "Obtained text content", "Clan -->", "Divisions init ready!", "CanShowStore ", "LoadMembersAsync",
    "ListMembersAsync", "You have new challenges"};

bool IsDiary(const base::Logger::LogDescriptor& entry) {
  std::string_view text = entry.message;
  if (entry.level == LogLevel::Info && (!entry.requestId.empty() || text.ends_with(" : Success "))) return true;
  // A lower level is graver, so an error is shown whatever its text begins with.
  return entry.level > LogLevel::Error &&
         std::ranges::any_of(kDiaryBeginnings, [&](std::string_view beginning) { return text.starts_with(beginning); });
}

// Names and chat texts are written by other players, and a terminal would obey the control characters in them.
std::string Harmless(std::string_view text) {
  // Works on whole characters, since the bytes 0x80 to 0x9F also occur inside ordinary UTF-8 ones.
  // An escape, 0x1B, becomes U+FFFD; line breaks and tabs stay.
  std::string shown;
  while (!text.empty()) {
    std::uint32_t character = base::TakeUtf8(text);
    bool isControl =
        (character < 0x20 && character != '\n' && character != '\t') || (character >= 0x7F && character < 0xA0);
    base::AppendUtf8(shown, isControl ? 0xFFFD : character);
  }
  return shown;
}

}  // namespace

// The listener is the last member, so entries arrive only once the file and the deadline exist,
// and stop before those are gone.
ConsoleOutput::ConsoleOutput(const std::filesystem::path& logFile)
    : m_file(logFile), m_listener([this](const base::Logger::LogDescriptor& entry) { Take(entry); }) {}

void ConsoleOutput::SetInstructionRunning(bool running) {
  // This is called every frame, so an unchanged value must not push the deadline on. An
  // instruction that ends at 5000 leaves the window open until 5100.
  if (std::exchange(m_running, running) == running) return;
  m_answersUntil = running ? INT64_MAX : base::SteadyNow() + kLateAnswerMs;
}

void ConsoleOutput::ExpectNoAnswers() {
  // Cleared too, so that a later call with false does not open the window again.
  m_running = false;
  m_answersUntil = 0;
}

bool ConsoleOutput::AwaitsAnswers() const { return base::SteadyNow() < m_answersUntil; }

void ConsoleOutput::ShowState(const std::string& path) {
  // An empty path is remembered though not printed, so the same state is announced again after a
  // restart.
  if (std::exchange(m_state, path) != path && !path.empty()) Print("-- " + path);
}

void ConsoleOutput::Print(std::string_view line) {
  fmt::print("{}\n", Harmless(line));
  // Flushed line by line, since a program reading through a pipe would otherwise wait for it.
  std::fflush(stdout);
}

void ConsoleOutput::Take(const base::Logger::LogDescriptor& entry) {
  m_file << entry.ToString() << std::endl;
  if (IsDiary(entry)) return;
  if (entry.level < LogLevel::Info) {
    std::string cause = entry.exception ? " (" + base::TextOf(entry.exception) + ")" : "";
    Print(fmt::format("{}: {}{}", entry.level == LogLevel::Warning ? "warning" : "error", entry.message, cause));
  } else if (AwaitsAnswers()) {
    Print(entry.message);
  }
}

}  // namespace Kalvon::ZarnVorda
