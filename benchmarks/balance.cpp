// Is it a good game? Plays pairings that answer it, for whoever changes the numbers of cards, odds or bots.
//
//   bench_balance [MATCHES [ONE OTHER]...]
//
// A side is WHO[:DECK][@LEVEL]. WHO is a bot of the game data, "sharp", "rush" or "blind"; DECK is a bot's deck, or the
// numbers of sixteen cards with commas between them. The two change ends with every match.

#include <fmt/format.h>

#include "platform/base/clock.h"
#include "platform/base/processes.h"
#include "platform/base/text.h"
#include "platform/services/title_data.h"
#include "sim/behaviours/behaviour_states.h"
#include "sim/host/bot_match.h"
#include "sim/host/card_template.h"
#include "sim/host/match_assets.h"
#include "sim/host/match_tally.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

using Pairing = std::pair<std::string, std::string>;

// Asked when the command line names no pairing. The first of each pair is the one whose wins,
// points and sacks are reported as its own.
const std::vector<Pairing> Questions = {
    // Does a trick beat better cards?
    {"sharp:31,32,33,34,35,36,37,38,05,06,15,16,17,18,19,20", "champion1"},
    {"sharp:31,32,33,34,35,36,37,38,01,05,15,16,17,18,19,20", "champion1"},
    {"sharp:rookie", "champion1"},
    // Do levels count, and does it matter what one drops where?
    {"tester1:rookie@8", "tester1:rookie@1"},
    {"blind:rookie", "rookie2"},
    {"blind:rookie", "regular1"},
    // Is a quarterback worth his place?
    {"sharp:21,22,25,26,31,32,36,37,01,06,10,11,15,16,17,18", "sharp:rookie"},
    // Do rushers get at the quarterback?
    {"rush:21,22,23,26,27,29,36,38,05,06,09,10,11,15,16,17@3", "regular1"},
    // Is it football, and the same from both ends?
    {"tester1", "tester1"},
    {"tester2", "tester2"},
    {"rookie1", "rookie1"},
    {"regular1", "regular1"},
    {"veteran1", "veteran1"},
    {"champion1", "champion1"},
};

// A person who has found out what pays: attackers only before the snap and right behind the line, his quarterback
// first; defenders only when the ball has a runner, and right in his way.
class SharpPlayer : public BasicBot {
 public:
  using BasicBot::BasicBot;

 protected:
  void OnUpdateOffense(Frame& f) override {
    const BotView view(f, GetUser(f).team);
    // Holds every card back once the ball has a runner or the snap is over.
    if (view.data.GetBallRunner(f) || view.data.currentState.gamePhase != GamePhase::PreSnap) return;
    const ZarnUnit* carrier = view.data.GetBallCarrier(f);
    const bool hasStandIn = view.data.OnSnap() && carrier && carrier->IsFreeUnit();
    // The quarterback is looked for only while a free unit carries the ball on a snap. If there is
    // none to be found, or no need of one, the search goes on among the other cards.
    std::optional<std::uint8_t> card = hasStandIn ? FindCard(view, IsQuarterback) : std::nullopt;
    if (!card) card = FindCard(view, std::not_fn(IsQuarterback));
    // Sign gives one step from the line towards the own goal: with the line at 10 and the own goal
    // at -50, the card lands at 9.
    PlayCard(f, card, {Random(view.xMin, view.xMax), view.line + Sign(view.ownGoal - view.line)});
  }

  void OnUpdateDefense(Frame& f) override {
    const BotView view(f, GetUser(f).team);
    // The candidate comes before the actual runner, so that the defender can be dropped as early
    // as possible.
    const ZarnUnit* runner = view.data.GetBallRunnerCandidate(f);
    if (!runner) runner = view.data.GetBallRunner(f);
    if (!runner) return;
    const FPVector2 at = runner->GetXZPosition();
    // Two steps from the runner towards the goal he is heading for: a runner at 5 with the own
    // goal at -50 meets the card at 3.
    PlayCard(f, FindCard(view, std::not_fn(IsQuarterback)), {at.x, at.y + Sign(view.ownGoal - at.y) * 2});
  }

 private:
  static bool IsQuarterback(const UnitAttributes& unit) { return unit.Role() == ZarnPosition::OQuarterback; }
};

// Sends everybody who is made for it after the quarterback, from right behind the line.
class RushingPlayer : public BasicBot {
 public:
  using BasicBot::BasicBot;

 protected:
  void OnUpdateDefense(Frame& f) override {
    const BotView view(f, GetUser(f).team);
    // On kicks, and as soon as somebody runs with the ball, there is no quarterback to chase, so
    // the ordinary bot decides.
    if (view.IsKickLike() || view.data.GetBallRunner(f)) return BasicBot::OnUpdateDefense(f);
    const auto isRusher = [](const UnitAttributes& unit) { return unit.Archetype().ends_with("PassRusher"); };
    PlayCard(f, FindCard(view, isRusher), {view.centerX + Random(-2, 2), view.line + Sign(view.ownGoal - view.line)});
  }
};

// Any card at any place.
class BlindPlayer : public ZarnBot {
 public:
  // Keeps the match and the player's index itself, because it plays cards straight through the
  // host. The match is held by reference and must outlive the bot.
  BlindPlayer(HostedMatch& match, std::int32_t player, const SDK::BotData& bot, std::uint32_t seed)
      : ZarnBot(match, player, bot, seed), m_hosted(match), m_index(player) {}

 protected:
  void OnUpdateOffense(Frame& f) override {
    const BotView view(f, GetUser(f).team);
    const auto card = static_cast<std::uint8_t>(Whole(Random(0, 4)));
    // Abs makes the range cover both halves, whichever end is the own one: an own goal at -50 or
    // at 50 gives -50 to 50.
    m_hosted.PlayCard(m_index, card, {Random(view.xMin, view.xMax), Random(-Abs(view.ownGoal), Abs(view.ownGoal))});
    // The wait before the next card is set by hand here, from the dropInterval that Side has put
    // into the bot's data.
    m_currentDelay = Settings().dropInterval;
  }
  void OnUpdateDefense(Frame& f) override { OnUpdateOffense(f); }

 private:
  HostedMatch& m_hosted;
  std::int32_t m_index;
};

// One side of a pairing, read from its text once and then used for many matches: player goes into
// the match arguments, and Join makes a fresh bot for each match.
class Side {
 public:
  // The name ends at the first colon or at sign, or with the text if it has neither. m_who must
  // stay declared before m_bot, whose initializer reads it.
  Side(const SDK::GameData& data, const SDK::MatchSetup& setup, std::string_view text)
      : m_who(text.substr(0, text.find_first_of(":@"))),
        m_bot(data.bots.data.GetValue(m_who == "sharp" || m_who == "rush" || m_who == "blind" ? "tester1" : m_who)) {
    // True for the three players written here, which borrow the data of tester1. The data is
    // cloned before it is changed, so that the new interval stays with this bot.
    if (m_who != m_bot.id) {
      m_bot.sourceData = m_bot.sourceData.Clone();
      m_bot.sourceData.Set("dropInterval", m_who == "blind" ? 500 : 700);
    }
    // "tester1:rookie@8" leaves ":rookie@8", which splits into ":rookie" and "8"; substr(1) then
    // drops the colon. "sharp@3" leaves an empty first piece, which means the bot's own deck.
    const std::vector deckAndLevel = base::Split(text.substr(m_who.size()), '@');
    const std::string deck(deckAndLevel[0].empty() ? m_bot.botDeckName : deckAndLevel[0].substr(1));
    const std::string_view level = deckAndLevel.size() > 1 ? deckAndLevel[1] : "";

    const SDK::BotDeckData* named = data.bots.decks.Find(deck);
    if (named) m_bot.botDeck = named;
    player = PlayerOf(m_bot, setup);
    // What is not the name of a deck is read as card numbers, so "31,05" becomes c910031_1 and
    // c910005_1. PlayerOf has run by then, and its deck is replaced.
    if (!named) {
      player.deck.clear();
      for (std::string_view number : base::Split(deck, ',')) player.deck.push_back(fmt::format("c9100{}_1", number));
    }
    if (level.empty()) return;
    // Swaps what follows the underscore: with level 8, c910031_1 turns into c910031_8. Without a
    // level the cards keep the ones they have.
    for (auto& card : player.deck) card->replace(card->find('_') + 1, std::string::npos, level);
  }

  std::unique_ptr<ZarnBot> Join(HostedMatch& match, std::int32_t index, std::uint32_t seed) const {
    if (m_who == "sharp") return std::make_unique<SharpPlayer>(match, index, m_bot, seed);
    if (m_who == "rush") return std::make_unique<RushingPlayer>(match, index, m_bot, seed);
    if (m_who == "blind") return std::make_unique<BlindPlayer>(match, index, m_bot, seed);
    return std::make_unique<BasicBot>(match, index, m_bot, seed);
  }

  RuntimePlayer player;

 private:
  std::string m_who;
  SDK::BotData m_bot;
};

class Balance {
 public:
  // The members are built in the order of their declaration, and m_cards and m_setup both need
  // m_data, so it has to stay first. The assets follow before a match can be made.
  Balance()
      : m_data(services::ReadTitleData(DATA_FOLDER "/gamedata", base::UtcNow())),
        m_cards(CreateCardDefinitions(m_data)),
        m_setup(*m_data.matches.GetMatchSetup("localTraining")) {
    AssetDatabase::Init(CreateMatchAssets(m_data.sourceData, m_cards, m_setup));
  }

  void Ask(const Pairing& pairing, int matches) {
    const Side one(m_data, m_setup, pairing.first), other(m_data, m_setup, pairing.second);
    auto playShare = [&](int number, int of) {
      MatchTally share;
      // Each share takes every of-th seed. With 400 matches in 8 shares, share 0 plays 1, 9, 17
      // and so on to 393, and share 7 plays 8 to 400, so each seed is played once and the sums
      // don't depend on the number of cores.
      for (int seed = number + 1; seed <= matches; seed += of) Play(one, other, seed, share);
      return share.ToText();
    };
    MatchTally tally;
    // The shares come back as text, and their sums are added up here.
    for (const std::string& share : base::RunOnAllCores(playShare)) tally.AddText(share);

    auto per = [&](std::string_view part, std::string_view whole, double times = 1) {
      // A whole of zero counts as 1, so a pairing without a single catch or sack prints 0 instead
      // of dividing by zero.
      return times * static_cast<double>(tally[part]) / static_cast<double>(std::max<std::int64_t>(tally[whole], 1));
    };
    auto percent = [&](std::string_view part, std::string_view whole) { return per(part, whole, 100); };
    fmt::print("{} against {}\n", pairing.first, pairing.second);
    fmt::print(
        "  won {:.0f} %, lost {:.0f} %, {:.1f} : {:.1f} points in {:.1f} plays; home won {:.0f} %, away {:.0f} %\n",
        percent("won", "matches"), percent("lost", "matches"), per("scored", "matches"), per("conceded", "matches"),
        per("plays", "matches"), percent("home wins", "matches"), percent("away wins", "matches"));
    // The kinds of pass are shares of "throws", which CountThrow counts from the frames, while
    // catches and interceptions are shares of "passes" from the play records.
    fmt::print(
        "  {:.1f} passes ({:.0f} % bullets, {:.0f} % lobs, {:.0f} % Hail Marys), {:.0f} % caught for {:.0f} yards, ",
        per("passes", "matches"), percent("PassBullet", "throws"), percent("PassLob", "throws"),
        percent("PassHailMary", "throws"), percent("catches", "passes"), per("pass yards", "catches"));
    fmt::print(
        "{:.1f} % intercepted\n  {:.1f} runs for {:.1f} yards; {:.2f} : {:.2f} sacks for {:.1f}; {} plays stuck\n",
        percent("interceptions", "passes"), per("runs", "matches"), per("run yards", "runs"),
        per("own sacks", "matches"), per("other's sacks", "matches"), per("sack yards", "sacks"), tally["stuck plays"]);
  }

 private:
  void Play(const Side& one, const Side& other, int seed, MatchTally& tally) {
    // The index of the first side: 0 for even seeds and 1 for odd ones. Seed 1 makes it the away
    // team, seed 2 the home team.
    const std::int32_t own = seed % 2;
    const std::array sides = own == 0 ? std::array{&one, &other} : std::array{&other, &one};
    MatchArguments arguments;
    arguments.runtimeConfig.seed = seed;
    arguments.sessionConfig = CreateSessionConfig(m_setup.totalPlayers, false, m_data.quantumSessionSettings);
    arguments.players = {sides[0]->player, sides[1]->player};
    HostedMatch match(std::move(arguments));
    // No two bots get the same seed: match 3 hands out 7 and 8, match 4 hands out 9 and 10.
    const auto home = sides[0]->Join(match, 0, static_cast<std::uint32_t>(seed) * 2 + 1);
    const auto away = sides[1]->Join(match, 1, static_cast<std::uint32_t>(seed) * 2 + 2);

    PlayRecorder recorder;
    auto counting = recorder.OnPlayEnded.Add([&](const PlayRecord& play) {
      tally.Add(play);
      if (!play.Find(PlayMoment::Kind::Sack)) return;
      tally.Add("sack yards", play.yards);
      // A sack in a play where the first side had the ball belongs to the other one.
      tally.Add(play.offense == own ? "other's sacks" : "own sacks");
    });
    while (!match.IsOver()) {
      // Checked before each tick, so that a match that cannot go on ends with an error and not in
      // an endless loop.
      if (match.IsBroken()) throw std::invalid_argument("The match refuses these decks");
      // Both bots act on the same frame before the match moves on. The recorder and CountThrow
      // then look at the new frame, once per tick, or plays and throws would be counted wrongly.
      home->Tick(match.TickLength());
      away->Tick(match.TickLength());
      match.Tick();
      recorder.Observe(*match.CurrentFrame());
      CountThrow(*match.CurrentFrame(), tally);
    }

    Frame& f = *match.CurrentFrame();
    const std::int32_t scored = f.GetTeam(own).score, conceded = f.GetTeam(1 - own).score;
    tally.AddResult(f.GetTeam(0).score, f.GetTeam(1).score);
    tally.Add("scored", scored);
    tally.Add("conceded", conceded);
    // A draw is neither won nor lost, so the two percentages can add up to less than 100.
    if (scored != conceded) tally.Add(scored > conceded ? "won" : "lost");
  }

  static void CountThrow(Frame& f, MatchTally& tally) {
    // Events hang together from the newest backwards through tail. A pass event only says that
    // there was a throw; its kind is read from the transfer state in the same frame.
    for (const EventBase* event = f.NewestEvent(); event; event = event->tail) {
      if (event->Id() != EventOnPassThrown::TypeId) continue;
      for (const QuarterbackTransferBallState& transfer : f.All<QuarterbackTransferBallState>()) {
        tally.Add("throws");
        tally.Add(base::NameOf(transfer.transferType));
      }
    }
  }

  SDK::GameData m_data;
  SDK::CardDefinitions m_cards;
  const SDK::MatchSetup& m_setup;
};

}  // namespace
}  // namespace Kalvon::ZarnVorda

int main(int count, char** words) {
  using namespace Kalvon::ZarnVorda;
  std::vector<Pairing> pairings;
  // Pairings start at the third word, after the program and the number of matches. A last word
  // without a partner is left out.
  for (int i = 2; i + 1 < count; i += 2) pairings.emplace_back(words[i], words[i + 1]);
  Balance balance;
  for (const Pairing& pairing : pairings.empty() ? Questions : pairings) {
    balance.Ask(pairing, count > 1 ? std::stoi(words[1]) : 400);
  }
}
