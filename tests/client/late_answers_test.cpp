// The answer to what the player has done or opened first is late. What he has chosen meanwhile stays.

#include "client/screens/common/badges.h"
#include "client/screens/social/profile_base.h"
#include "client/screens/store/store_cell.h"
#include "client/screens/store/store_screen.h"
#include "client/social/social_scene.h"
#include "sdk/store/core_store.h"

namespace Kalvon::ZarnVorda {
namespace {

// Each row of the table becomes one test: the player does something, the answer to one request is
// withheld, and what he chooses meanwhile must stay. The row's before runs while the server
// answers as usual. Then an intercept is set that lets the server carry out the named request but
// tells the client of a connection error, and meanwhile runs under it. Once requests get through
// again, holds is checked over several seconds. All functions of a row act on the one scene that
// the fixture itself is.
struct LateAnswer {
  const char* name;
  const char* to;  // the server does what this request asks, but nobody hears of it yet
  std::function<void(SocialScene&)> before, meanwhile;
  // Asked first until it is true and then 24 times more, so it should only look at the scene and
  // change nothing in it.
  std::function<bool(SocialScene&)> holds;
};

// Presses the buy button of the cells whose item has this id. An id that no cell has presses
// nothing and is not reported here.
void OpenItem(SocialScene& scene, std::string_view id) {
  for (ZarnItemShopUI* cell : ZarnStoreUI::Instance()->GetObject().GetAllBelow<ZarnItemShopUI>()) {
    if (cell->CoreStoreItem()->ItemId() == id) cell->BuyButton().Press();
  }
  scene.game.Wait(0.5);
}
void OpenStore(SocialScene& scene) { scene.game.Play("tap tab_button_store\n wait 2"); }
bool ShowsItem(SocialScene& scene) { return scene.game.Sees("Buy/Panel"); }

void OpenSettings(SocialScene& scene) {
  scene.game.Play("tap MenuButton\n tap m_settingsButton\n until m_musicBtn\n wait 0.5");
}
void Connect(SocialScene& scene) {
  scene.game.Play("tap m_facebookToggle\n until ServiceDialog/m_input\n key Return\n wait 1");
}
bool ShowsConnected(SocialScene& scene) { return scene.game.Sees("m_facebookToggle/m_highlight"); }

// Takes the first member of the clan at this place among those found for "e", so 0 and 1 pick
// members of two different clans.
void Befriend(SocialScene& scene, std::size_t whom) {
  SDK::ClanList clans = *scene.game.Await(std::make_shared<SDK::Clan>()->GetClansByNameAsync("e"));
  scene.game.Await(scene.game.User().AddFriendByFriendPlayFabId(clans.at(whom)->ClanMembers().at(0).memberId));
}

const LateAnswer LateAnswersToAll[] = {
    {"SideOfADeck", "GetPlayer", [](auto& scene) { scene.Sam(); },
     [](auto& scene) {
       ProfileInspectBaseUI::Instance()->Show(scene.Sam().Id());
       scene.game.Play("wait 0.5\n tap m_defenseButton");
     },
     [](auto&) {
       const Object& profile = ProfileInspectBaseUI::Instance()->GetObject();
       return profile.FindBelow("m_categoryTitle")->Get<Text>()->text == "Defense";
     }},
    {"RemovedMember", "GetClan",
     [](auto& scene) {
       scene.FoundClanWithSam();
       const auto sam = scene.LoadedSam();
       // His clan is loaded while GetClan is still answered, so the kick can be offered although
       // that request fails later.
       scene.game.Await(sam->GetClanAsync());
       ProfileInspectBaseUI::Instance()->Show(*sam);  // as the friends' list does
     },
     [](auto& scene) {
       scene.game.Play("wait 0.3\n tap m_clanKickBtn\n tap m_okButton\n until \"was removed\"\n tap \"OK\"");
     },
     [](auto& scene) { return !scene.game.Sees("m_clanKickBtn"); }},
    {"FoundedClan", "CreateClan",
     [](auto& scene) {
       scene.OpenClanPage();
       scene.game.Play(R"(tap CreateTab
                          tap m_browseAvatarBtn
                          tap m_avatar#3
                          gone "Icons"
                          tap m_nameInputField
                          type Night Owls
                          key Tab
                          type Up late)");
     },
     [](auto& scene) { scene.game.Play("tap m_saveBtn\n until AdminTab 30"); },
     [](auto& scene) { return scene.game.Sees("AdminTab") && !scene.game.Shows("The clan was not created"); }},
    {"ClanThatHeIsInAgain", "GetBadges",
     [](auto& scene) {
       scene.JoinSamsClan();
       scene.game.Play("until ClanCard 20");
       scene.Sam().Request("KickOutMemberClan",
                           Value::Map({{"id", scene.ClanId()}, {"playerId", scene.game.User().PlayFabId()}}));
     },
     [](auto& scene) {
       // Read before he quits, so that he comes back to the very clan he has left.
       const std::string crew = scene.ClanId();
       scene.game.Play("tap ClanCard\n tap m_quitBtn\n tap m_okButton\n until FindTab");
       scene.game.Do("joinclan " + crew);
       scene.game.Play("until ClanCard 20");
       // Sent after he is back: seeing it proves that the chat runs for the new membership, which
       // HasClan alone would not.
       scene.SamSends("Simple", "Welcome back");
     },
     [](auto& scene) { return scene.game.User().HasClan() && scene.game.Shows("Welcome back"); }},
    {"NewFriend", "GetPlayer",
     [](auto& scene) {
       Befriend(scene, 0);
       scene.OpenClanPage();
     },
     [](auto& scene) {
       scene.game.Play("tap FriendsButton\n wait 0.5\n key Escape\n wait 0.5");
       // The panel has been opened with one friend by now. A list left over from that first look
       // would show one name instead of two.
       Befriend(scene, 1);
       scene.game.Play("tap FriendsButton");
     },
     [](auto& scene) { return Labels(scene.game.Find("FriendsPanel"), "Alias").size() == 2; }},
    {"OtherItem", "StartPurchase", OpenStore,
     [](auto& scene) {
       OpenItem(scene, "dailydeals_cFinch");
       scene.game.Play("tap m_buyButtonSingle\n key Escape\n wait 0.5");
       OpenItem(scene, "dailydeals_cVale");
       // This is the failure of the first purchase. Closing its message must leave the second
       // item's panel open.
       scene.game.Play("until \"The purchase failed\" 60\n tap \"OK\"");
     },
     ShowsItem},
    {"ItemOfAStoreThatIsFetchedAnew", "", OpenStore,
     [](auto& scene) {
       scene.game.Await(scene.game.User().CardCollection().UpgradeCardAsync("c910009"));  // to his next level
       OpenItem(scene, "dailydeals_cVale");
     },
     ShowsItem},
    {"WayBackFromAnEvent", "UnlockEvent", [](auto& scene) { scene.game.Play("tap tab_button_events\n wait 1"); },
     [](auto& scene) {
       // He leaves the event while its unlocking is unanswered, so no match may begin afterwards.
       scene.game.Play("tap \"Week Cup\"\n tap m_battleEventButton\n wait 0.5\n key Escape\n until \"Blitz Run\"");
     },
     [](auto& scene) { return !scene.game.GetCore().MatchController(); }},
    {"BadgeThatHeHasSeen", "SetPlayerCustomData", [](auto&) {},
     [](auto& scene) {
       // Detached and not awaited, so that the player can go on to the trophies.
       base::Detach(ZarnBadgeNewDivision::Instance()->SetDivisionBadge("1"));
       scene.game.Play("wait 2\n tap Trophies\n until Group/Name\n wait 2");
     },
     [](auto& scene) { return !scene.game.Find("Trophies").FindBelow("Badge")->ActiveSelf(); }},
    {"ConnectedAccount", "LinkIdentity", OpenSettings, Connect, ShowsConnected},
    {"ConnectedAccountLater", "GetAccountInfo",
     [](auto& scene) {
       OpenSettings(scene);
       Connect(scene);
       scene.game.Play("tap Settings/BackButton");
     },
     OpenSettings, ShowsConnected},
};

struct LateAnswers : SocialScene, testing::WithParamInterface<LateAnswer> {
  // Not started yet, because the test edits the profile before the client reads it.
  LateAnswers() : SocialScene({.start = false}) {}
};

TEST_P(LateAnswers, UndoNoLaterChoice) {
  game.EditData("profiles/established_player.json", [](Value& profile) {
    profile.Set("experience", 695);
    Value weekCup = profile["events"].Items().at(0);
    weekCup.Set("tries", 0);
    // The row WayBackFromAnEvent withholds UnlockEvent and therefore needs a locked event.
    weekCup.Set("locked", true);
  });
  game.Start();
  GetParam().before(*this);
  bool isLate = true;
  services::IBackend* server = nullptr;
  game.WithServer([&](services::IBackend& backend) { server = &backend; });
  game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<Value>> {
    // A request that carries a name among its arguments is known by that name, others by their
    // operation, so a row can hold back either kind.
    const std::string name = request.arguments["name"].As<std::string>().value_or(request.operation);
    if (!isLate || name != GetParam().to) return std::nullopt;
    // The outcome is dropped on purpose: the server's state changes, but the client learns only of
    // the error below.
    server->Serve(request);
    return services::MakeError(services::ErrorCode::ConnectionError, "late");
  };
  GetParam().meanwhile(*this);
  // From here on a repeat of the withheld request gets through as well.
  isLate = false;
  EXPECT_TRUE(game.WaitUntil([&] { return GetParam().holds(*this); }));
  // 24 looks a quarter of a second apart cover six seconds, so an answer that comes after the
  // first good look and undoes the choice is caught too.
  for (int i = 0; i < 24; ++i) {
    game.Wait(0.25);
    ASSERT_TRUE(GetParam().holds(*this)) << "after " << i;
  }
  // The intercept refers to locals of this function, which end before the fixture's game does.
  game.intercept = nullptr;
  game.TakeErrors();
}

// The row's name becomes part of the test's name, so it has to be unique and made of letters and
// digits.
INSTANTIATE_TEST_SUITE_P(Pages, LateAnswers, testing::ValuesIn(LateAnswersToAll),
                         [](const auto& late) { return std::string(late.param.name); });

}  // namespace
}  // namespace Kalvon::ZarnVorda
