// What the measuring services get, read from the files that stand in for them.

#include <gmock/gmock.h>

#include "game/analytics/analytics_senders.h"
#include "game/analytics/card_analytics.h"
#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "sdk/analytics/analytics.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"
#include "support/started_game.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Value;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

class Measured : public testing::Test {
 protected:
  void Start(bool offline = false) {
    game.emplace(GameOptions{
        .offline = offline, .established = true, .prepare = [this](SDK::Core& core) { senders.emplace(core, "1.0"); }});
  }

  // The lines of a log file that name something.
  std::string Lines(std::string_view file, std::string_view word) {
    const std::string all = base::ReadFile(game->GetCore().ProfileFolder() / "logs" / file).value_or("");
    std::string lines;
    for (std::string_view line : base::Split(all, '\n')) {
      if (line.find(word) != line.npos) (lines += line) += '\n';
    }
    return lines;
  }
  std::string Event(std::string_view name) { return Lines("analytics.jsonl", fmt::format("\"{}\"", name)); }

  ZarnCardTemplate Card(std::string_view name, int level) {
    const SDK::GameData& data = *game->GetCore().GameData();
    return {data.cardData.Data().GetValue(name), level, data};
  }

  std::optional<StartedGame> game;
  std::optional<AnalyticsSenders> senders;
};

TEST_F(Measured, AStartAndAPurchaseArriveWithTheirValuesAndWithoutTheSession) {
  Start();
  EXPECT_THAT(Event("all_decks"),
              AllOf(HasSubstr("unassigned"), HasSubstr("origin_stadium_id"), HasSubstr("build_number")));

  game->Do("purchase.store.item chestStore silver");
  EXPECT_THAT(Event("itemPurchased"), AllOf(HasSubstr(R"("id":"silver")"), HasSubstr(R"("currency_spent":{"LG":)")));
  EXPECT_THAT(Event("kalvon_data"), Not(HasSubstr(game->User().SessionId())));
}

TEST_F(Measured, ARecordGivesItsTokenItsServiceEventAndItself) {
  Start();
  using enum SDK::Analytics::EventTag;
  EXPECT_TRUE(SDK::Analytics::SendTutorialEvent(Ftue_complete, "7", "first", "FTUE", 1));
  EXPECT_THAT(Event("tutorialCompleted"), HasSubstr(R"("step_id":7)"));
  EXPECT_THAT(Event("ftue_step_name"), HasSubstr("kalvon_header"));
  EXPECT_NE(Lines("attribution.jsonl", "local2"), "");

  EXPECT_TRUE(ZarnDiveAnalytics::RecordEventCardCompared(Card("c910021", 10), Card("c910030", 1)));
  EXPECT_THAT(Event("cardCompared"), HasSubstr(R"("canUpgrade":false)"));

  senders.reset();
  EXPECT_FALSE(ZarnDiveAnalytics::RecordEventCardCompared(Card("c910021", 1), Card("c910030", 1)));
}

TEST_F(Measured, NothingIsSentOffline) {
  Start(true);
  SDK::Analytics::SendStadiumUnlock(2);
  EXPECT_EQ(Event("stadium"), "");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
