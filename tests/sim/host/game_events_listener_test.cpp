/*
 * Plays two whole bot matches and compares the totals that GameEventsListener reports with those
 * that a PlayRecorder draws from the same frames. Sums adds up the listener's figures by name,
 * while callbacks add up the recorder's plays by kind of moment. Both run on over the two matches
 * and are compared only at the end.
 */
#include "sim/host/game_events_listener.h"

#include <gtest/gtest.h>

#include <map>

#include "bot_game.h"
#include "sim/host/play_recorder.h"

namespace Kalvon::ZarnVorda {
namespace {

class Sums : public MatchStatistics {
 public:
  // Drops whom a figure belongs to, so both teams flow into one total for each name.
  void CollectUnitStat(MemberPlace, std::string_view, std::string_view stat, std::int32_t value) override {
    m_sums[std::string(stat)] += value;
  }
  void CollectCardStat(MemberPlace, std::string_view, std::string_view, std::int32_t value) override { cards += value; }

  // Looks up without inserting, so a statistic that was never reported reads as 0.
  int operator[](const std::string& stat) const {
    auto sum = m_sums.find(stat);
    return sum == m_sums.end() ? 0 : sum->second;
  }
  int cards = 0;

 private:
  std::map<std::string, int> m_sums;
};

// The cards' figures have to agree with what an independent observer of the same match has noted.
TEST(GameEventsListener, CountsWhatHappensOnce) {
  using Kind = PlayMoment::Kind;
  const BotGame game;
  Sums sums;
  std::map<Kind, int> noted;
  int cards = 0, points = 0, passYards = 0, stoppedDrives = 0;
  for (int seed : {1, 2}) {
    BotMatch match = BotGame::Match(seed);
    GameEventsListener listener(match.Match().Game(), sums);
    auto scores = listener.OnUnitStatUpdate.Add([&](MemberPlace, std::string_view, std::string_view stat, int value) {
      if (stat == "score") points += value;
    });
    PlayRecorder recorder;
    auto notes = recorder.OnPlayEnded.Add([&](const PlayRecord& play) {
      for (const PlayMoment& moment : play.moments) ++noted[moment.kind];
      // A loss of ground counts as nothing: a catch for -3 yards adds 0, and one that ends with
      // the ball changing hands is left out.
      if (play.Find(Kind::Catch) && !play.changedHands) passYards += std::max(play.yards, 0);
      stoppedDrives += play.changedHands + play.Count(Kind::Punt);
      cards += static_cast<int>(play.cards.size());
    });
    auto downs = recorder.OnTurnoverOnDowns.Add([&] { ++stoppedDrives; });
    while (!match.Match().IsOver()) {
      match.Tick();
      recorder.Observe(*match.Match().CurrentFrame());
      if (match.Match().GetSession().FrameNumber() == 2000) {
        // A second Init on the same game must not make later events count twice.
        listener.Init(match.Match().Game());  // after a reconnection
      }
    }
    Frame& f = *match.Match().CurrentFrame();
    // Takes the final scores off again, so points ends at 0 only if the score statistics add up to
    // what the scoreboards show.
    points -= f.GetTeam(0).score + f.GetTeam(1).score;
  }

  EXPECT_EQ(points, 0);
  EXPECT_GE(sums.cards, cards);  // the last ones came after the last whistle
  EXPECT_GT(cards, 0);
  const std::pair<const char*, Kind> pairs[] = {
      {"touchdown", Kind::Touchdown},       {"passes", Kind::Pass},
      {"receptions", Kind::Catch},          {"tackle", Kind::Tackle},
      {"brokenTackle", Kind::TackleBroken}, {"interception", Kind::Interception},
      {"carries", Kind::Handoff},           {"fieldgoal", Kind::FieldGoalGood},
  };
  for (auto [stat, kind] : pairs) EXPECT_EQ(sums[stat], noted[kind]) << stat;
  EXPECT_GT(passYards, 0);
  EXPECT_EQ(sums["passYards"], passYards);
  EXPECT_EQ(sums["passYards"], sums["receivingYards"]);
  EXPECT_EQ(sums["yards"], sums["passYards"] + sums["rushYards"]);
  EXPECT_EQ(sums["driveStop"], stoppedDrives);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
