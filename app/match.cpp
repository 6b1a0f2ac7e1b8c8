// Plays matches of two bots without a screen, and tells what happened.

#include <fmt/core.h>

#include <charconv>
#include <ctime>
#include <optional>
#include <span>

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/json_tools.h"
#include "platform/base/processes.h"
#include "platform/services/title_data.h"
#include "platform/simulation/log.h"
#include "sdk/recording/rules_version.h"
#include "sim/host/bot_match.h"
#include "sim/host/card_template.h"
#include "sim/host/commentary.h"
#include "sim/host/match_assets.h"
#include "sim/host/match_tally.h"
#include "sim/host/recordings.h"

namespace Kalvon::ZarnVorda {
namespace {

// Simulates matches between bots, or plays a recording, and reports the outcome. Program loads the
// game data and the match assets once, and main then calls one of PlayOne, PlayRecording and
// PlayMany. All three go through Play, which ticks a match to its end and shows each new frame to
// a PlayRecorder, whose events feed either the Commentary of a single match or the MatchTally of
// many. The results of the shares in PlayMany come back as text and are added up.
constexpr std::string_view kUsage = R"(usage: match [options]
  --seed N        the match's seed, 1 without it
  --home BOT      ids of bots of the game data
  --away BOT
  --count N       plays N matches on all cores, with seeds from --seed on, and prints their figures
  --record FILE   writes a recording of the match
  --replay FILE   plays a recording
  --quiet         prints the last line only
Of --count, --record and --replay only one can be given.
)";

struct Options {
  std::int32_t seed = 1;
  std::string home = "tester1", away = "tester2";
  // 0 stands for not given, which is why Parse refuses a --count below 1.
  std::int32_t count = 0;
  std::string record, replay;
  bool quiet = false;
};

// The whole text must be a number: "12x" stops at the x and fails, as do an empty text, a leading
// plus and a number beyond 32 bits.
bool ReadNumber(std::string_view text, std::int32_t& number) {
  const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
  return error == std::errc() && end == text.end();
}

std::optional<Options> Parse(std::span<char*> arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string_view name = arguments[i];
    if (name == "--quiet") {
      options.quiet = true;
      continue;
    }
    // From here on each option needs a value, so the index moves to it before the name is looked
    // at.
    if (++i == arguments.size()) return std::nullopt;
    if (name == "--seed") {
      if (!ReadNumber(arguments[i], options.seed)) return std::nullopt;
    } else if (name == "--count") {
      if (!ReadNumber(arguments[i], options.count) || options.count < 1) return std::nullopt;
    } else if (name == "--home") {
      options.home = arguments[i];
    } else if (name == "--away") {
      options.away = arguments[i];
    } else if (name == "--record") {
      options.record = arguments[i];
    } else if (name == "--replay") {
      options.replay = arguments[i];
    } else {
      return std::nullopt;
    }
  }
  // Each comparison counts as 0 or 1. With --count 5 and --replay the sum is 2, and the options
  // are refused.
  if ((options.count > 0) + !options.record.empty() + !options.replay.empty() > 1) return std::nullopt;
  return options;
}

class Program {
 public:
  // The order of the fields matters here: the cards, the setup and the bots are all read from
  // m_gameData, which must therefore be declared before them. An unknown bot throws before any
  // match starts.
  explicit Program(const Options& options)
      : m_options(options),
        m_gameData(services::ReadTitleData(DATA_FOLDER "/gamedata", base::UtcNow())),
        m_cards(CreateCardDefinitions(m_gameData)),
        m_setup(m_gameData.matches.GetMatchSetup("localTraining")),
        m_home(FindBot(options.home)),
        m_away(FindBot(options.away)) {
    AssetDatabase::Init(CreateMatchAssets(m_gameData.sourceData, m_cards, *m_setup));
    // The handler holds this object's address, so the Program must outlive the matches that may
    // report errors.
    auto countAndPrint = [this](std::string_view text) {
      ++m_errors;
      fmt::print(stderr, "{}\n", text);
    };
    SimulationLog().error = SimulationLog().exception = countAndPrint;
  }

  void PlayOne() {
    BotMatch match(m_gameData, *m_setup, *m_home, *m_away, m_options.seed);
    Tell(match.Match(), [&] { match.Tick(); }, {m_home->name, m_away->name});
    // Comes after Tell, when the match has been played to its end.
    if (!m_options.record.empty()) Record(match.Match());
  }

  void PlayRecording() {
    QuantumMatchReplay replay;
    if (!replay.LoadFromFile(m_options.replay) || !replay.data.CheckValidVersion(Versions())) {
      throw std::runtime_error("This recording cannot be played");
    }
    // A recording may come from another event than the local training. If its event is known, that
    // event's assets replace those of the constructor, and this has to happen before the match is
    // created; otherwise the first ones stay.
    if (const SDK::EventDefinition* event = m_gameData.events.definitions.Find(replay.data.eventId)) {
      AssetDatabase::Init(CreateMatchAssets(m_gameData.sourceData, m_cards, *event->matchSetup));
    }
    HostedMatch match(ReplayArguments(*replay.data.packedReplay));
    std::array<std::string, 2> names;
    // A team that is missing or has no members keeps an empty name.
    for (std::size_t team = 0; team < std::min(names.size(), replay.data.teams.size()); ++team) {
      const auto& played = replay.data.teams[team];
      if (played && !played->members.empty()) names[team] = played->members.front().alias;
    }
    Tell(
        match, [&] { match.Tick(); }, names);
  }

  void PlayMany() {
    MatchTally tally;
    for (const std::string& part : base::RunOnAllCores([this](int number, int of) { return PlayShare(number, of); })) {
      tally.AddText(part);
    }
    fmt::print("{}", tally.Table());
    for (const SDK::BotData* bot : {m_home, m_away}) {
      for (const SDK::BotDeckCardData& card : bot->botDeck->cards) {
        // Asked after all shares have been added, since a card may turn up in one of them alone.
        if (tally["card " + card.cardName] > 0) continue;
        fmt::print("{} never played {}\n", bot->name, m_gameData.cardData.Data().GetValue(card.cardName).displayName);
      }
    }
  }

 private:
  const SDK::BotData* FindBot(const std::string& id) {
    const SDK::BotData* bot = m_gameData.bots.data.Find(id);
    if (!bot) throw std::invalid_argument("There is no bot " + id);
    return bot;
  }

  // Joins the program's version and that of the rules with a dot, and adds the version of the
  // data. Record stores this pair and PlayRecording checks against it, so both must get it from
  // here.
  SDK::RunningVersions Versions() const {
    const base::Value program =
        base::DeserializeDictionary(base::ReadFile(DATA_FOLDER "/StreamingAssets/version.json").value());
    return {program["gameCodeVersion"].As<std::string>().value() + "." + SDK::RulesVersion, m_gameData.dataVersion};
  }

  void Record(HostedMatch& match) {
    QuantumMatchReplay replay;
    const SDK::RunningVersions versions = Versions();
    replay.data.gameDataVersion = versions.gameData;
    replay.data.gameCodeVersion = versions.gameCode;
    replay.data.id = fmt::format("bots{}", m_options.seed);
    replay.data.eventId = m_setup->id;
    // Home comes first, in the same order as the names in PlayOne, because PlayRecording takes the
    // names by position.
    for (const SDK::BotData* bot : {m_home, m_away}) {
      base::Value deck = base::Value::List();
      for (const SDK::BotDeckCardData& card : bot->botDeck->cards) deck.Add(card.cardName);
      // The game dresses all players before it shows the match.
      base::Value dress = base::Value::Map({{"deck", deck}, {"favTeam", bot->sourceData["favoriteTeamId"]}});
      replay.data.teams.emplace_back(std::in_place)
          ->members.push_back({.userId = bot->id, .alias = bot->name, .customData = dress});
    }
    replay.CreateFromMatch(match.Game());
    if (!replay.SaveToFile(m_options.record)) throw std::runtime_error("The recording could not be written");
  }

  // Plays to the end, and gives the seconds that the simulation alone took.
  double Play(HostedMatch& match, const std::function<void()>& tick, PlayRecorder& recorder) {
    std::clock_t time = 0;  // of this process: other programs don't count
    while (!match.IsOver()) {
      const std::clock_t start = std::clock();
      // A tick that leaves the frame number as it was has no more input to go on. Without this
      // check a recording that stops early would keep the loop running for ever.
      const std::int32_t before = match.GetSession().FrameNumber();
      tick();
      // Stops before the recorder looks at the frame, so that its work isn't counted.
      time += std::clock() - start;
      if (match.GetSession().FrameNumber() == before) throw std::runtime_error("The recording ends before the match");
      recorder.Observe(*match.CurrentFrame());
    }
    return static_cast<double>(time) / CLOCKS_PER_SEC;
  }

  void Tell(HostedMatch& match, const std::function<void()>& tick, const std::array<std::string, 2>& names) {
    PlayRecorder recorder;
    Commentary commentary(names);
    // The commentary passes through here and falls silent with --quiet; the result line below is
    // printed directly and appears in both cases.
    auto print = [&](const std::string& text) {
      if (!m_options.quiet) fmt::print("{}", text);
    };
    auto plays = recorder.OnPlayEnded.Add([&](const PlayRecord& play) { print(commentary.Tell(play)); });
    auto halftime = recorder.OnHalftime.Add([&] { print(commentary.Tell("half time")); });
    auto overtime = recorder.OnOvertime.Add([&] { print(commentary.Tell("overtime, the next score wins")); });
    auto turnover = recorder.OnTurnoverOnDowns.Add([&] { print(commentary.Tell("turnover on downs")); });
    print(commentary.Title());
    const double seconds = Play(match, tick, recorder);
    print(commentary.Verdict());
    Frame& f = *match.CurrentFrame();
    // The checksum has 16 hexadecimal digits, filled up with zeros, so that the lines of two runs
    // can be compared as text.
    fmt::print("result {}:{} ticks {} checksum {:016x} seconds {:.3f}\n", f.GetTeam(0).score, f.GetTeam(1).score,
               f.Number(), f.Checksum(), seconds);
  }

  std::string PlayShare(int number, int of) {
    MatchTally tally;
    // The shares interleave: with 10 matches and 4 shares, share 1 plays 1, 5 and 9. A share whose
    // number is not below the count plays nothing and returns a tally without matches.
    for (std::int32_t i = number; i < m_options.count; i += of) {
      // Added in 64 bits, where the sum cannot overflow, and then wrapped to 32: after 2147483647
      // comes -2147483648.
      const auto seed = static_cast<std::int32_t>(std::int64_t{m_options.seed} + i);  // goes on below 0 after the last
      BotMatch match(m_gameData, *m_setup, *m_home, *m_away, seed);
      PlayRecorder recorder;
      auto counting = recorder.OnPlayEnded.Add([&](const PlayRecord& play) { tally.Add(play); });
      auto downs = recorder.OnTurnoverOnDowns.Add([&] { tally.Add("turnovers on downs"); });
      const double seconds = Play(
          match.Match(), [&] { match.Tick(); }, recorder);
      Frame& f = *match.Match().CurrentFrame();
      tally.AddResult(f.GetTeam(0).score, f.GetTeam(1).score);
      tally.Add("ticks", f.Number());
      // Whole microseconds keep the fraction that a cast of the seconds would drop: 0.25 becomes
      // 250000.
      tally.Add("microseconds", static_cast<std::int64_t>(seconds * 1e6));
    }
    tally.Add("errors", m_errors);
    return tally.ToText();
  }

  Options m_options;
  SDK::GameData m_gameData;
  SDK::CardDefinitions m_cards;
  const SDK::MatchSetup* m_setup;
  const SDK::BotData *m_home, *m_away;
  int m_errors = 0;
};

}  // namespace
}  // namespace Kalvon::ZarnVorda

int main(int count, char** arguments) {
  using namespace Kalvon::ZarnVorda;
  if (count == 2 && arguments[1] == std::string_view("--help")) {
    fmt::print("{}", kUsage);
    return 0;
  }
  const std::optional<Options> options = Parse({arguments + 1, static_cast<std::size_t>(count - 1)});
  if (!options) {
    fmt::print(stderr, "{}", kUsage);
    return 2;
  }
  try {
    Program program(*options);
    if (options->count > 0) {
      program.PlayMany();
    } else if (!options->replay.empty()) {
      program.PlayRecording();
    } else {
      program.PlayOne();
    }
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 1;
  }
}
