// Chests and purchases against a link that loses answers, and against a restart.

#include "client/app/core/app_core.h"
#include "client/started_client.h"
#include "platform/services/records.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Holds the ways to open a chest and the comparison with the server. Belongings sums up in one
// string what the player has, so two moments can be compared at once.
class ChestLoop : public testing::Test {
 protected:
  ChestLoop() {
    // Edited before Start, so that the client begins with a score chest at 3 points. The road over
    // ScoreChest/Ready needs it.
    game.EditData("profiles/established_player.json", [](base::Value& profile) {
      base::Value(profile["chestSlots"]["statChest"]["chests"]["1"]["CustomData"]).Set("points", 3);
    });
    game.Start();
  }

  void ComeHome() {
    game.Wait(1);
    game.TryTap("tab_button_main");
    game.Wait(3);
  }

  // A restart drops what the client had only in memory, so the result comes from what the server
  // has stored.
  std::string BelongingsAfterARestart() {
    game.Restart();
    game.Wait(1);
    return game.Belongings();
  }

  // Each ends with the tap that asks the server.
  static constexpr const char* kRoads[] = {
      "tap Slot1/Chest",
      "tap Slot0/Chest\n tap chest_open_button\n until Slot0/Timer\n wait 0.5\n tap Slot0/Chest\n tap m_speedUpBtn",
      "tap FreeChestButton",
      "tap ScoreChest/Ready",
      "tap tab_button_store\n wait 1\n tap ChestCell\n tap ChestBuy/m_buyButton",
  };
  StartedClient game{{.start = false}};
};

TEST_F(ChestLoop, AChestWhoseFirstAnswerIsLostIsPaidOnceAndShownAsTheServerHasIt) {
  // Kept outside the callback, because the interception needs the server later to carry out a
  // request whose answer it then withholds.
  services::IBackend* server = nullptr;
  game.WithServer([&](services::IBackend& backend) { server = &backend; });
  int untilLoss = 0;
  game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
    const std::string name = request.arguments["name"].As<std::string>().value_or("");
    // The counter falls only for requests that unlock or redeem, since || stops before it for
    // others. From 3 it goes to 2, 1 and 0, so the third is lost. Below zero everything passes,
    // and the repetition gets its answer.
    if ((!name.starts_with("Unlock") && name != "RedeemPurchase") || --untilLoss != 0) return std::nullopt;
    // Served before the error is returned: the server has opened and charged, but the client does
    // not know it. A repetition must then bring the same result without a second payment.
    server->Serve(request);
    return services::MakeError(services::ErrorCode::ConnectionError, "lost");
  };
  for (const char* road : kRoads) {
    const std::string before = game.Belongings();
    untilLoss = road == kRoads[1] ? 3 : 1;  // that one starts the chest and asks for its price first
    game.Play(road);
    game.Wait(4);
    // Proves that the loss really happened on this road. A counter still above zero would mean
    // that nothing was tested.
    EXPECT_LE(untilLoss, 0) << road;
    if (game.IsOpeningChest()) game.EmptyTheChest();
    if (game.Sees("m_closeResponsePopupButton")) game.Tap("m_closeResponsePopupButton");
    ComeHome();
    EXPECT_FALSE(game.IsOpeningChest() || game.IsWaiting()) << road;
    EXPECT_NE(game.Belongings(), before) << road;
  }
  game.TakeErrors();
  // 3 gems for hurrying the bronze chest and 15 for the one from the store leave at least 82.
  EXPECT_GE(game.Gems(), 100 - 3 - 15);  // chests hold some, too
  const std::string shown = game.Belongings();
  EXPECT_EQ(shown.find("Chest"), shown.npos) << shown;
  EXPECT_EQ(BelongingsAfterARestart(), shown);
}

TEST_F(ChestLoop, AfterEveryRepetitionWasLostANewStartShowsWhatTheServerHolds) {
  services::IBackend* server = nullptr;
  game.WithServer([&](services::IBackend& backend) { server = &backend; });
  // In the last case starting the chest and asking for its price are answered, and the opening is
  // then lost each time.
  const struct {
    const char* road;
    int answered;  // requests before the loss
    bool arrives;  // only the answers are lost
  } cases[] = {{kRoads[0], 0, false}, {kRoads[0], 0, true}, {kRoads[1], 2, true}};
  for (const auto& loss : cases) {
    SCOPED_TRACE(&loss - cases);
    int sent = 0;
    game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
      const std::string name = request.arguments["name"].As<std::string>().value_or("");
      // Unlike the test above, every request after the answered ones is lost, so repeating does
      // not help and the client has to give up.
      if (!name.starts_with("Unlock") || ++sent <= loss.answered) return std::nullopt;
      if (loss.arrives) server->Serve(request);
      return services::MakeError(services::ErrorCode::ConnectionError, "lost");
    };
    const std::string before = game.Belongings();
    game.Play(loss.road);
    game.Play("until \"Connection lost\" 60\n tap m_retryButton\n menu\n wait 1");
    // Lifted before the next round, whose state must come from a working connection.
    game.intercept = nullptr;
    game.TakeErrors();  // of the lost requests
    // At least one repetition was sent. With 2 answered requests that makes 4 or more: two
    // answered, one lost and one lost again.
    EXPECT_GT(sent, loss.answered + 1);
    EXPECT_FALSE(game.IsOpeningChest() || game.IsWaiting());
    // Belongings change exactly when the requests reached the server, even though the client never
    // got an answer to the opening.
    EXPECT_EQ(game.Belongings() != before, loss.arrives);
  }
  EXPECT_GE(game.User().Currency().GetCurrencyValue("LG"), 100 - 3);  // paid once
  const std::string shown = game.Belongings();
  EXPECT_EQ(shown.find("Slot"), shown.npos) << shown;
  EXPECT_EQ(BelongingsAfterARestart(), shown);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
