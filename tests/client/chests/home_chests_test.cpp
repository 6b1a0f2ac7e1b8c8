// The established player has a locked bronze chest of three hours,
// a silver and a free one that are ready, and 100 gems.

#include "client/app/core/app_core.h"
#include "client/screens/chests/chest_buy_popup.h"
#include "client/screens/chests/chest_info_popup.h"
#include "client/screens/chests/chest_requests.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/chests/chest_slots.h"
#include "client/screens/store/store_updater.h"
#include "client/started_client.h"
#include "client/ui/popups/please_wait_popup.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/store/core_store.h"
#include "sdk/store/core_store_item.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/user.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Value;

// The client waits for Start, so each test can first change the profile. Afterwards the requests
// object counts what is sent and can refuse, fail or pass requests by name.
class HomeChests : public testing::Test {
 protected:
  void Start(const std::function<void(Value& profile)>& edit = {}) {
    if (edit) game.EditData("profiles/established_player.json", edit);
    game.Start();
  }
  static Value ChestData(const Value& profile, const char* kind, const char* slot) {
    return profile["chestSlots"][kind]["chests"][slot]["CustomData"];
  }
  // The silver chest is ready in the profile as it stands. Without its unlocking state it is
  // locked and has to be waited for or paid for.
  static void LockSilver(Value& profile) { ChestData(profile, "timedChest", "2").Set("unlocking", false); }

  // Leaves the bronze chest counting down and its popup out of the way, so the next tap on the
  // slot opens the popup anew.
  void StartBronze() { game.Play("tap Slot0/Chest\n tap chest_open_button\n until Slot0/Timer\n wait 0.5"); }

  StartedClient game{{.start = false}};
  // Declared after game because it is built from it. Members are created in this order and
  // destroyed in reverse, so it never outlives the client.
  ScriptedAnswers requests{game};
};

TEST_F(HomeChests, AChestIsStartedWaitedOutAndOpenedAndStaysSoAfterARestart) {
  Start();
  EXPECT_EQ(game.Words("Slot0/m_openingTime"), "3h");
  StartBronze();
  // Three hours cost 3 gems.
  EXPECT_EQ(game.Words("Slot0/m_currencyText"), "3");

  // The chest takes 10800 seconds. Skipping 10200 leaves 600, for which the price has fallen from
  // 3 to 1, and the next 600 use up the rest.
  game.Play("skip 10200\n tap Slot0/Chest\n until m_speedUpBtn");
  EXPECT_EQ(game.Words("m_speedUpBtn/Price"), "1");
  game.Play("skip 600\n gone m_speedUpBtn\n until Slot0/Ready");

  const int coins = game.Coins();
  game.Tap("Slot0/Chest");
  // A chest whose time is over opens at once, without the waiting popup.
  EXPECT_FALSE(game.IsWaiting());
  game.Wait(0.5);
  // An update in the middle of the opening must not put the chest back into its slot.
  game.User().NotifyUserUpdated();  // the profile still lists it
  game.EmptyTheChest();
  EXPECT_FALSE(game.Sees("Slot0/Chest"));
  EXPECT_GT(game.Coins(), coins);

  game.Restart();
  EXPECT_FALSE(game.Sees("Slot0/Chest"));
  EXPECT_TRUE(game.Sees("Slot1/Ready"));
}

TEST_F(HomeChests, WhileOneUnlocksAnotherOpensOnlyForItsFullPriceWhichIsPaidOnce) {
  Start(LockSilver);
  StartBronze();
  // Only one chest can count down at a time, so this popup offers no start, just the opening for
  // gems.
  game.Play("tap Slot1/Chest\n until \"Another chest is being unlocked\"\n gone chest_open_button");
  EXPECT_EQ(game.Words("m_speedUpBtn/Price"), "8");

  // Counted from here, because the steps above may already have sent requests of this name.
  const int before = requests.Count("UnlockChest");
  Button& speedUp = *game.Find("m_speedUpBtn").Get<Button>();
  // Pressed twice with no time in between, so the second press arrives before any answer. It must
  // not send another request.
  speedUp.Press();
  speedUp.Press();
  game.EmptyTheChest();
  EXPECT_EQ(requests.Count("UnlockChest"), before + 1);
  // At least 92 because the price of 8 is paid once, and below 100 because it is paid at all. The
  // chest can give some gems back, so the exact number is open.
  EXPECT_GE(game.Gems(), 100 - 8);
  EXPECT_LT(game.Gems(), 100);
  EXPECT_TRUE(game.Sees("Slot0/Timer"));
}

TEST_F(HomeChests, TooFewGemsAreToldAndOpenNothing) {
  // 2 gems against the price of 3. The balance must still be 2 at the end.
  Start([](Value& profile) { Value(profile["currencies"]).Set("LG", 2); });
  StartBronze();
  game.Play("tap Slot0/Chest\n tap m_speedUpBtn\n until \"You cannot pay for this yet\"");
  game.TakeErrors();
  EXPECT_FALSE(game.IsOpeningChest() || game.IsWaiting());
  EXPECT_EQ(game.Gems(), 2);
}

TEST_F(HomeChests, GemsThatOnlyTheBackendMissesAreToldToo) {
  Start();
  StartBronze();
  game.Play("tap Slot0/Chest\n until m_speedUpBtn");
  // The client counts 100 gems and sends the request, so the refusal comes from the backend alone.
  // 402 is the HTTP status for a required payment and leads to the same words as the client's own
  // check.
  requests.Refuse("UnlockChest", 402);
  game.Play("tap m_speedUpBtn\n until \"You cannot pay for this yet\"");
  EXPECT_TRUE(game.WaitUntil([this] { return !game.IsOpeningChest() && !game.IsWaiting(); }));
  game.TakeErrors();
}

TEST_F(HomeChests, EveryAnswerWithoutRewardsTakesTheWaitingChestAway) {
  Start();
  // The second value says whether the player sees a message. A 403 closes the waiting chest
  // silently, and 0 stands for a failure that carries no status code.
  const std::pair<int, bool> kCodeAndWhetherItIsTold[] = {{400, true}, {403, false}, {500, true}, {0, true}};
  for (auto [chest, request] : {std::pair{"Slot1/Chest", "UnlockChest"}, {"FreeChestButton", "UnlockFreeChest"}}) {
    for (auto [code, isTold] : kCodeAndWhetherItIsTold) {
      SCOPED_TRACE(fmt::format("{} {}", request, code));
      // A code becomes a refusal with that status. For 0 the request fails with InternalError
      // instead.
      code ? requests.Refuse(request, code) : requests.Fail(request, services::ErrorCode::InternalError);
      game.Find(chest).Get<Button>()->Press();
      // The chest is on view from the press on, before any answer, so each failure has something
      // to take away.
      EXPECT_TRUE(game.IsOpeningChest());
      EXPECT_TRUE(game.WaitUntil([this] { return !game.IsOpeningChest() && !game.IsWaiting(); }, 60));
      game.Wait(0.5);
      EXPECT_EQ(game.Shows("The chest could not be opened."), isTold);
      if (isTold) game.Tap("m_closeResponsePopupButton");
      game.TakeErrors();
    }
    // After four failures the chest must still be there and open in the usual way, so none of them
    // has used it up on the screen.
    requests.Pass(request);
    game.Tap(chest);
    game.EmptyTheChest();
  }
}

TEST_F(HomeChests, AStartWhoseAnswerWasLostShowsAtTheNextTap) {
  Start();
  // Starts the chest past the home screen and drops the result. The server has it running while
  // the slot still shows it as locked, just as after a lost answer.
  base::Detach(game.User().UnlockTimedChestBySlot(0));
  game.Play("wait 1\n until Slot0/Locked\n tap Slot0/Chest\n tap chest_open_button\n until m_speedUpBtn");
  EXPECT_TRUE(game.Sees("Slot0/Timer"));
  EXPECT_FALSE(game.Sees("chest_open_button"));
}

TEST_F(HomeChests, TheFreeChestOpensAndThenCountsDownWithoutAsking) {
  Start();
  EXPECT_EQ(game.Words("FreeChest/m_badgeContainer"), "1");
  game.Tap("FreeChestButton");
  game.EmptyTheChest();
  EXPECT_FALSE(game.Sees("FreeChest/m_badgeContainer"));
  // The wait is 14400 seconds, four hours, so the timer is just below 04:00 by now.
  EXPECT_TRUE(game.Words("FreeChest/m_timer").starts_with("03:59"));
  // Pressed through the component while the chest counts down. The count of 1 shows that the
  // client turns this away without asking the server.
  game.Find("FreeChestButton").Get<Button>()->Press();
  game.Wait(1);
  EXPECT_EQ(requests.Count("UnlockFreeChest"), 1);
  game.Play("skip 14400\n until FreeChest/m_imageOn");
}

// Three points of three fill the chest. After the claim it waits 86400 seconds, one day, and then
// starts again from 0/3.
TEST_F(HomeChests, TheScoreChestIsClaimedWhenFullAndBeginsAnewAfterItsWait) {
  Start([](Value& profile) { ChestData(profile, "statChest", "1").Set("points", 3); });
  game.Tap("ScoreChest/Ready");
  game.EmptyTheChest();
  EXPECT_TRUE(game.Sees("ScoreChest/Countdown"));
  game.Find("ScoreChest").Get<Button>()->Press();
  game.Wait(1);
  EXPECT_EQ(requests.Count("UnlockStatChest"), 1);
  game.Play("skip 86400\n until ScoreChest/m_scoreText");
  EXPECT_EQ(game.Words("ScoreChest/m_scoreText"), "0/3");
}

TEST_F(HomeChests, OnlyAChestThatAMatchHasBroughtMakesAnEntrance) {
  Start();
  game.Play(R"(do playmatch localTraining
               until MatchMenuButton 30
               do forcewin
               until "Victory" 30
               tap "OK"
               menu)");
  // Slots 0 and 1 were taken at the start, so the chest for the win lies in slot 2. It begins
  // invisible and fades in, while slot 0 is fully visible all along.
  const auto& items = ChestUI::Instance()->BaseUI().Items();
  auto alpha = [&](int slot) { return items[slot]->GetObject().Get<CanvasGroup>()->alpha; };
  EXPECT_EQ(alpha(0), 1);
  EXPECT_EQ(alpha(2), 0);
  game.Wait(3);
  EXPECT_EQ(alpha(2), 1);
}

TEST_F(HomeChests, AnEventsChestThatWaitsIsClaimedByOkAndOpensOnlyThen) {
  // Marks each step of the first event as completed, so that its chest can be claimed without
  // playing for it.
  Start([](Value& profile) {
    for (Value step : profile["events"].Items().at(0)["steps"].Items()) step.Set("completed", true);
  });
  const std::string kClaim = "ClaimRewardByEventAndStepId";
  const std::string kPressOk = "tap Joined/m_claimStepButton\n tap m_buyButton\n";
  // The first claim is refused. No chest may open before the server has agreed, and the waiting
  // popup has to go as well.
  requests.Refuse(kClaim, 500);
  game.Play("tap tab_button_events\n tap \"Week Cup\"\n wait 1\n tap Joined/m_stepsContent/Step#4\n" + kPressOk +
            "tap m_closeResponsePopupButton\n wait 1");
  game.TakeErrors();
  EXPECT_FALSE(game.IsOpeningChest());
  EXPECT_FALSE(game.IsWaiting());

  requests.Pass(kClaim);
  // The claim button may have gone after the refusal. The step is then chosen again to bring it
  // back.
  if (!game.Sees("Joined/m_claimStepButton")) game.Tap("Joined/m_stepsContent/Step#4");
  game.Play(kPressOk);
  game.EmptyTheChest();
  // One refused claim and one that passed: pressing OK sends exactly one request each time.
  EXPECT_EQ(requests.Count(kClaim), 2);
}

TEST_F(HomeChests, TheTutorialFollowsAChestFromLockedToOpened) {
  Start();
  IOpenChest& guide = *engine::FindFirst<ZarnChestSlotsUI>();
  // The guide is asked to look at the chest again before its state is read, since time and taps
  // have passed since the last look.
  auto state = [&] {
    guide.GetChestState();
    return guide.CurrentState();
  };
  EXPECT_FALSE(guide.HasChest(3));
  ASSERT_TRUE(guide.HasChest(0));
  EXPECT_EQ(state(), ChestStates::Locked);
  game.Play("tap Slot0/Chest\n until chest_open_button");
  EXPECT_EQ(state(), ChestStates::ChestPopUpOpen);
  // Pressed directly, without a wait after it. The state in between exists only until the server
  // answers, and a second later the chest is already unlocking.
  game.Find("chest_open_button").Get<Button>()->Press();
  EXPECT_EQ(state(), ChestStates::WaitingChangeState);
  game.Wait(1);
  EXPECT_EQ(state(), ChestStates::Unlocking);
  game.Play("skip 10800\n wait 0.2");
  EXPECT_EQ(state(), ChestStates::Unlocked);
  game.Tap("Slot0/Chest");
  game.EmptyTheChest();
  EXPECT_TRUE(guide.Completed());
}

TEST_F(HomeChests, ThePlainFormsLeadAChestThroughTheSameSteps) {
  Start();
  // Taken before the game's own slots are destroyed, because the way to the parent leads through
  // them.
  Object& bar = *game.Find("ChestSlots").Parent();
  engine::DestroyNow(game.Find("ChestSlots"));
  // Writes a component's field by its name. The cast is unchecked, so T has to be exactly the type
  // of the field, which is why references are wrapped in Ref and the slots come as a vector.
  auto set = []<class T>(Component& component, std::string_view field, T value) {
    *static_cast<T*>(engine::Fields::Of(component).Find(field)->In(&component)) = std::move(value);
  };
  ChestUIItem& model = engine::CreateObject("Plain", bar).Add<ChestUIItem>();
  for (const char* label : {"m_timeLabel", "m_speedUpLabel"}) {
    set(model, label, Ref(engine::CreateObject(label, model.GetObject()).Add<Text>()));
  }
  // One object plays both parts: it holds the container and is also its single slot.
  Object& slot = engine::CreateObject("PlainSlot", bar);
  BaseChestUI& container = slot.Add<BaseChestUI>();
  set(container, "m_chestUIItem", Ref(model));
  set(container, "m_slots", std::vector{Ref(slot)});
  int finished = 0;
  slot.Add<ChestUI>().UnlockChestAsyncFinished.Add(container, [&](auto&) { ++finished; });

  game.Wait(0.1);
  EXPECT_TRUE(game.Shows("TAP TO START UNLOCKING"));
  // Starts the chest, which is the first of the two finished calls counted below. Opening it after
  // three hours is the second.
  container.UnlockChest(*container.Items()[0]);
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows("Open now 3 LG"); }));
  game.Play("skip 10800\n until \"TAP TO OPEN\"");
  container.Items()[0]->OnChestTapped();
  game.EmptyTheChest();
  EXPECT_EQ(finished, 2);
  // The opened chest must leave its place in the container empty.
  EXPECT_FALSE(container.Items()[0]);
}

TEST_F(HomeChests, AStoreChestCanBeBoughtOnlyWithEnoughGems) {
  // 20 gems lie between the two prices, so one chest can be bought and the other cannot.
  Start([](Value& profile) { Value(profile["currencies"]).Set("LG", 20); });
  ASSERT_TRUE(game.WaitUntil([] { return StoreUpdater::Instance()->HasData(); }));
  const StoreList stores = StoreUpdater::Instance()->Stores();
  const auto shelf = std::ranges::find(stores, "chestStore", &SDK::CoreStore::StoreId);
  int bought = 0;
  for (const auto& item : (*shelf)->CoreStoreItems()) {
    // The callback runs only for a purchase that went through, so the popup and the count have to
    // tell the same story.
    ZarnChestBuyPopup::Instance()->Show(item, [&] { ++bought; });
    game.Play("until ChestBuy/m_chestIcon\n wait 0.5");
    game.TryTap("ChestBuy/m_buyButton");
    // A purchase closes the popup. If the button is still there, the gems did not suffice, which
    // may happen for the gold chest alone.
    EXPECT_EQ(game.Sees("ChestBuy/m_buyButton"), item.ItemId() == "gold") << "30 gems are too many, 15 are not";
  }
  EXPECT_EQ(bought, 1);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
