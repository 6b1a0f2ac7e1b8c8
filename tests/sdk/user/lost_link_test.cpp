// Whatever the player does while the link fails: two seconds after it is back he sees what the server holds.

#include "platform/base/clock.h"
#include "platform/base/text.h"
#include "player_tools.h"
#include "sdk/liveops/events/events.h"
#include "sdk/liveops/progression/achievements.h"
#include "sdk/liveops/progression/timed_login_bonus.h"
#include "sdk/social/clan.h"
#include "sdk/store/watch_to_earn_core_controller.h"
#include "sdk/user/persistent_data.h"

namespace {

using services::Outcome;

// Opening the chest and reading the profile again form one deed here, so the loss can also hit the
// refresh that follows the unlock.
Task<> OpenTimedChest(Core& core) {
  co_await core.User()->UnlockTimedChestBySlot(1);
  co_await core.User()->RefreshProfileAsync();  // as the screen does
}

// A deed of the player with the name its test gets. begin hands back no result, so a deed is
// judged by the state it leaves behind once the game has run on for a while.
struct Operation {
  const char* name;
  std::function<void(Core&)> begin;
};

const Operation Operations[] = {
    {"purchase", [](Core& core) { base::Detach(BuyCoins(core)); }},
    {"upgrade", [](Core& core) { base::Detach(core.User()->CardCollection().UpgradeCardAsync("c910009")); }},
    {"card", [](Core& core) { core.User()->CurrentDeck().PlayerSetCard(0, "c910023"); }},
    {"deck", [](Core& core) { core.User()->SetCurrentDeckIndex(1); }},
    {"timed chest", [](Core& core) { base::Detach(OpenTimedChest(core)); }},
    {"free chest", [](Core& core) { base::Detach(core.User()->UnlockFreeChest()); }},
    {"achievement", [](Core& core) { base::Detach(core.Achievements()->Claim("scoreTen")); }},
    {"login bonus", [](Core& core) { base::Detach(core.User()->TimedLoginBonus().TryClaimCurrent()); }},
    {"event", [](Core& core) { base::Detach(core.Events()->StartEvent("blitzRun")); }},
    {"clan",
     [](Core&) { base::Detach(std::make_shared<Clan>("Night Owls", "Up", Value(), true, 0)->CreateAsync("en")); }},
};

// Writes what the client holds about the things the operations change into one text, so that two
// moments can be compared as strings and a mismatch prints both sides. An operation that changes
// something else needs its state added here, or the test can't notice a disagreement about it.
std::string Seen(User& user) {
  const PersistentData& document = *user.CurrentPersistentData();
  const Value records = document.ToDictionary();
  std::string text = base::WriteJson(Value::List({records["CurrencyData"], records["CardCollection"]})) +
                     base::WriteJson(document.achievements);
  for (const auto& chests : {user.ChestCollection().GetTimedChests(), user.ChestCollection().GetFreeChests()}) {
    for (const auto& chest : chests) {
      // Game time passes between the two texts, so the remaining time is cut to whole hours: 7 h
      // 59 min and 7 h 58 min both give 7. A chest that is not unlocking gets 0.
      text += fmt::format("\n{} {} {}", chest->Name(), chest->Unlocking(),
                          chest->Unlocking() ? chest->RemainingTime() / base::HourMs : 0);
    }
  }
  for (int i = 0; i < 3; ++i) text += fmt::format("\n{}", fmt::join(user.GetDeck(i)->CardNames(), " "));
  for (const auto& [id, count] : document.purchasesLimit) text += fmt::format("\n{} {}", id, count);
  for (const EventProgress& event : document.events.progressList) text += "\n" + event.id;
  return text + fmt::format("\ndeck {} step {} clan {}", user.CurrentDeckIndex(), document.timedLoginBonusUserData.step,
                            user.Clan()->Name());
}

class LostLink : public testing::TestWithParam<Operation> {
 protected:
  // The server does what the first of the lost requests asks, as only its answer is lost. False: there were fewer.
  bool DoWithLossAt(int number, std::int64_t span) {
    // A new game for each run, so that the requests are counted from the same starting state and
    // an earlier loss leaves no trace.
    StartedGame game(Established);
    services::IBackend* server = nullptr;
    game.WithServer([&](services::IBackend& backend) { server = &backend; });
    std::optional<std::int64_t> lostAt;
    // Returning nullopt lets the request go its normal way; returning an outcome gives the client
    // that answer instead.
    game.intercept = [&](const services::Request& request) -> std::optional<Outcome<Value>> {
      const std::string name = request.arguments["name"].As<std::string>().value_or("");
      // Polls are not counted, as they would shift the number of the request to lose. Once the
      // loss has begun they are lost like the others.
      const bool isPoll = name == "GetBadges" || name == "GetClanDonationRequests";
      // Before the loss the count decides, after it the clock. With number 2 the first two
      // requests pass (2 > 0, 1 > 0) and the third is lost (0 > 0 fails). A poll passes before
      // number is lowered, because || stops at isPoll.
      if (lostAt ? base::SteadyNow() >= *lostAt + span : isPoll || number-- > 0) return std::nullopt;
      // This must come before lostAt is set: the request that begins the loss is carried out,
      // while later ones within the span fail without reaching the server.
      if (!lostAt) server->Serve(request);
      lostAt = lostAt.value_or(base::SteadyNow());
      return services::MakeError(services::ErrorCode::ConnectionError, "lost");
    };
    GetParam().begin(game.GetCore());
    game.Run(span + 2'000);
    // Taken before the refreshes below, so it shows what the client has worked out by itself. The
    // interceptor is then removed, so that the refreshes bring the server's state for the
    // comparison.
    const std::string seen = Seen(game.User());
    game.intercept = nullptr;
    game.Await(game.User().RefreshProfileAsync());
    game.Await(game.User().RefreshClanAsync());
    EXPECT_EQ(seen, Seen(game.User()));
    game.TakeErrors();
    return lostAt.has_value();
  }
};

// Loses request 0, then 1, then 2 and so on, until a run ends without a loss because the operation
// made fewer requests. The span of 1 ms takes little more than one answer; that of 15 seconds also
// fails the repeats that fall within it.
TEST_P(LostLink, LeavesPlayerAndServerAgreed) {
  for (const std::int64_t span : {1, 15'000}) {
    int number = 0;
    for (bool wasLost = true; wasLost; ++number) {
      SCOPED_TRACE(fmt::format("request {} for {} ms", number, span));
      wasLost = DoWithLossAt(number, span);
    }
    // The last run, without a loss, is counted too. An operation that sends nothing ends with
    // number 1, one with a single request ends with 2, so more than 1 proves that something was
    // lost.
    EXPECT_GT(number, 1);
  }
}

// One evening in which every answer is lost so many times, though the server has done what it was asked. Gives what the
// player was told, and what he then has.
std::vector<std::string> EveningWithLosses(int losses) {
  StartedGame game(Established);
  User& user = game.User();
  // Sam founds his clan and asks for cards before the interceptor is set, so the losses begin with
  // the player's own evening.
  OtherPlayer& sam = game.Other("sam");
  const Value terms =
      Json(R"({"name": "Sam's Crew", "description": "Ours", "public": true, "trophyJoinRequirement": 0})");
  const Value crew = sam.Request("CreateClan", terms)["payload"]["clan"]["_id"];
  const Value wish = sam.Request("RequestClanDonation", Value::Map({{"ClanId", crew}, {"Card", "c910009"}}));

  services::IBackend* server = nullptr;
  game.WithServer([&](services::IBackend& backend) { server = &backend; });
  std::map<std::string, int> tries;
  game.intercept = [&](const services::Request& request) -> std::optional<Outcome<Value>> {
    const std::string name = request.arguments["name"].As<std::string>().value_or(request.operation);
    // Tries are counted by name, and one in losses + 1 gets its answer. With losses 2, tries 0 and
    // 1 are lost, 2 is answered, 3 and 4 are lost again. With losses 0 the remainder is always 0
    // and everything passes. Names that begin with Get are never lost.
    if (name.starts_with("Get") || tries[name]++ % (losses + 1) == losses) return std::nullopt;
    // The server gets the lost tries as well, so with losses 5 it is asked six times for one deed.
    // Coins, gems and copies in the told lines would give away a deed done twice.
    server->Serve(request);
    return services::MakeError(services::ErrorCode::ConnectionError, "lost");
  };
  std::vector<std::string> told;
  auto tell = [&](std::string_view what, auto outcome) {
    const CardStatus& card = *user.CardCollection().GetCardStatus("c910009");
    told.push_back(fmt::format("{}: {}. {} coins, {} gems, level {} and {} copies", what, outcome, Coins(game),
                               Gems(game), card.level, card.repetitions));
  };

  tell("upgrade", game.Await(user.CardCollection().UpgradeCardAsync("c910009")).toLevel);
  WatchToEarnCoreController clips(game.GetCore());
  tell("clip", game.Await(clips.HandleAdFinished("rewardedVideo")).has_value());
  game.Await(BuyCoins(game.GetCore()));
  tell("purchase", "");
  game.Do("createclan \"Night Owls\" \"Up late\" true 0 country:NZ");
  tell("founded", user.Clan()->Name());
  game.Await(user.LeaveClan());
  game.Do("joinclan " + base::TextOf(crew));
  tell("joined", user.Clan()->Name());
  const std::string id = base::TextOf(wish["payload"]["_id"]);
  tell("donation", game.Await(user.Clan()->DonateCard(id, 1)).donationRequest->donatedAmount);

  // What a chest holds is drawn, so only its price is compared.
  auto open = [&](int slot, Value payment) {
    const int before = Gems(game);
    const std::optional<ChestUnlockResult> opened = game.Await(user.UnlockTimedChestBySlot(slot, payment));
    game.Await(user.RefreshProfileAsync());
    int found = 0;
    for (const Item& item : opened->rewards.Items()) found += item.id == "LG" ? item.amount : 0;
    // Gems found in the chest are added back, so that the price alone remains: 100 before, 5 found
    // and 85 after give 100 + 5 - 85 = 20.
    told.push_back(fmt::format("chest: {}, price {}, {} left", base::NameOf(opened->Result()),
                               before + found - Gems(game), user.ChestCollection().GetTimedChests().size()));
  };
  // Slot 1 holds the ready chest and slot 0 the locked one. The first call on slot 0 brings no
  // payment; the second pays with what the chest itself says is still due, so it has to read that
  // after the first.
  open(1, {});
  open(0, {});
  open(0, user.ChestCollection().GetTimedChests().at(0)->RemainingUnlockDataToDictionary());
  game.intercept = nullptr;
  game.TakeErrors();
  return told;
}

// The evening without losses is the measure: the same lines must come out in the same order when
// an answer arrives only at the second, third or sixth try.
TEST(LostAnswers, LeaveOneDeedAndItsOutcome) {
  const std::vector<std::string> undisturbed = EveningWithLosses(0);
  for (const int losses : {1, 2, 5}) EXPECT_EQ(EveningWithLosses(losses), undisturbed) << losses;
}

// The suffix of a GoogleTest name may not hold spaces, so "timed chest" becomes timedchest. Names
// must still differ once their spaces are gone.
INSTANTIATE_TEST_SUITE_P(AtEveryRequest, LostLink, testing::ValuesIn(Operations),
                         [](const auto& operation) { return base::Replace(operation.param.name, " ", ""); });

}  // namespace
