#pragma once
// Two programs on one state folder, stepped in turn, each with a player who drops cards at random.
//
//   TwoConsoles table(20);
//   table.StartMatch();
//   table.PlayToTheEnd();
//   table.ExpectAgreement(table.reports.begin()->second);

#include <gmock/gmock.h>

#include <map>
#include <random>

#include "platform/base/encoding.h"
#include "platform/base/json_tools.h"
#include "platform/base/text.h"
#include "platform/services/hub.h"
#include "sim/host/recordings.h"
#include "support/console_process.h"
#include "support/started_game.h"

class ConsolePlayer {
 public:
  ConsolePlayer(std::filesystem::path folder, std::string profile)
      : m_folder(std::move(folder)), m_profile(std::move(profile)) {}

  void Start(std::vector<std::string> arguments = {}) {
    arguments.insert(arguments.end(), {"--profile", m_profile, "--stepped"});
    m_process.emplace(m_folder, std::move(arguments));
    m_state = "MenuState";
  }
  void Kill() {
    m_process.reset();
    m_state.clear();
  }
  void Quit() {
    m_process->Finish();
    Kill();
  }

  void Send(const std::string& line) {
    if (!m_process) return;
    std::string printed = m_process->Send(line);
    for (std::string_view text : base::Split(printed, '\n')) {
      if (text.starts_with("-- ")) m_state = text.substr(3);
    }
    output += printed;
  }

  bool IsAtTheMenu() const { return m_state.ends_with("MenuState"); }
  bool IsWaiting() const { return m_state.ends_with("WaitingOpponentState"); }
  bool IsPlaying() const { return m_state.ends_with("MatchGameState"); }
  bool HasFinished() const { return m_state.ends_with("MatchFinishedState"); }
  const std::string& Profile() const { return m_profile; }

  std::string output;
  std::int64_t awayMs = 0;  // for so long it gets no frames

 private:
  std::filesystem::path m_folder;
  std::string m_profile;
  std::optional<ConsoleProcess> m_process;
  std::string m_state;
};

// What one device has told the backend about a match.
struct MatchReport {
  base::Value stats;
  std::shared_ptr<Kalvon::ZarnVorda::QuantumMatchReplay> replay;
};
using MatchReports = std::map<std::string, MatchReport>;  // by user id

class TwoConsoles {
 public:
  static constexpr std::int64_t StepMs = 200;
  static constexpr std::int64_t Patience = 15 * 60'000;

  // The server runs in this process, where links can be cut and requests be read. Its matches last so many seconds.
  explicit TwoConsoles(std::int32_t duration) {
    game.EditData("gamedata/match_types.json", [&](base::Value& data) {
      for (base::Value row : data["matchTypes"]["rows"].Items()) row.Set("startTime", duration);
    });
    game.EditData("gamedata/constants.json",
                  [&](base::Value& data) { data.Find("constants")->Set("overtimeTime", duration * 100 / 2); });
    game.intercept = [this](const services::Request& request) { return Overhear(request), std::nullopt; };
    game.Hub();
    for (ConsolePlayer& player : players) player.Start();
  }

  // Without a server of this process: the first program runs it.
  TwoConsoles() {
    for (ConsolePlayer& player : players) player.Start();
  }

  const std::string& IdOf(const ConsolePlayer& player) { return game.Other(player.Profile()).Id(); }
  void CutLinks(ConsolePlayer& player, std::int64_t forMs) {
    game.Hub().CutLinks(IdOf(player));
    player.awayMs = forMs;
  }
  void Tell(const std::string& line) {
    for (ConsolePlayer& player : players) player.Send(line);
  }

  // ---- Time

  void Step() {
    for (ConsolePlayer& player : players) {
      if (std::exchange(player.awayMs, std::max<std::int64_t>(player.awayMs - StepMs, 0)) > 0) continue;
      if (player.IsPlaying() && m_random() % 5 == 0) DropACard(player);
      player.Send(fmt::format("wait {}", StepMs / 1000.0));
    }
    game.Run(StepMs);
    if (afterStep) afterStep();
  }
  void Run(std::int64_t span) {
    for (; span > 0; span -= StepMs) Step();
  }
  // Until it holds for both. What does not come is an exception.
  void RunUntil(const std::function<bool(const ConsolePlayer&)>& condition, std::int64_t patience = Patience) {
    for (; !std::ranges::all_of(players, condition); patience -= StepMs) {
      if (patience <= 0) throw std::runtime_error("Waited in vain.\n" + Output());
      Step();
    }
  }
  std::function<void()> afterStep;

  void StartMatch() {
    Tell("playmatch ladderOnline");
    RunUntil(&ConsolePlayer::IsPlaying, 30'000);
  }
  void PlayToTheEnd() {
    RunUntil(&ConsolePlayer::HasFinished);
    Run(3000);  // for the results
  }

  // ---- What has come of it

  std::map<std::string, MatchReports> reports;  // by match id

  std::string Output() const {
    auto end = [](const std::string& text) {
      return text.substr(text.size() - std::min<std::size_t>(text.size(), 2000));
    };
    return "---- ann\n" + end(players[0].output) + "---- bob\n" + end(players[1].output);
  }

  // Both devices have computed the same match. Gives the number of checksums that they could compare.
  static int ExpectAgreement(const MatchReports& both) {
    if (both.size() != 2) return ADD_FAILURE() << both.size() << " reports", 0;
    const MatchReport &one = both.begin()->second, &other = both.rbegin()->second;
    for (const char* key : {"teamResults", "teamStatChestPoints", "hasOvertime", "statistics"}) {
      EXPECT_EQ(base::WriteJson(one.stats[key]), base::WriteJson(other.stats[key])) << key;
    }
    if (!one.replay || !other.replay) return 0;  // a cut may swallow an upload
    std::map<std::int32_t, std::int64_t> checksums;
    int compared = 0;
    for (const MatchReport* report : {&one, &other}) {
      for (const auto& entry : report->replay->data.checksums.value().checksums) {
        if (!entry) continue;
        auto [known, isNew] = checksums.emplace(entry->frame, entry->checksumAsLong);
        EXPECT_EQ(known->second, entry->checksumAsLong) << "at tick " << entry->frame;
        compared += !isNew;
      }
    }
    return compared;
  }

  StartedGame game{{.start = false}};
  ConsolePlayer players[2] = {{game.Folder(), "ann"}, {game.Folder(), "bob"}};
  ConsolePlayer &ann = players[0], &bob = players[1];

 private:
  void DropACard(ConsolePlayer& player) {
    int slot = static_cast<int>(m_random() % 4), x = static_cast<int>(m_random() % 11) - 5;
    player.Send(fmt::format("select {}", slot));
    player.Send(fmt::format("drop {} {} {}", x, static_cast<int>(m_random() % 21) - 10, slot));
  }

  // A program's requests come over one link, and its report of the result follows its replay.
  void Overhear(const services::Request& request) {
    const std::string name = base::TextOf(request.arguments["name"]);
    const base::Value& argument = request.arguments["argument"];
    if (name == "SaveReplay") {
      auto replay = std::make_shared<Kalvon::ZarnVorda::QuantumMatchReplay>();
      EXPECT_TRUE(replay->LoadFromEncodedData(base::FromBase64(base::TextOf(argument["file"])).value()));
      m_lastReplays[request.link] = replay;
    } else if (name == "MatchEnd") {
      MatchReport& report = reports[base::TextOf(argument["matchId"])][base::TextOf(argument["playerId"])];
      report.stats = argument.Clone();
      if (auto replay = std::exchange(m_lastReplays[request.link], nullptr)) report.replay = replay;
    }
  }

  std::mt19937 m_random{7};
  std::map<services::LinkId, std::shared_ptr<Kalvon::ZarnVorda::QuantumMatchReplay>> m_lastReplays;
};
