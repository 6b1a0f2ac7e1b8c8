/*
 * Checks how the menu's pages and tabs move, by finger, tab, code and link, and who may hold them
 * still. Most tests act on the pages and then ask RestingPage, which waits for the movement to end
 * and compares page position and tabs with the index. Several holders can block navigation at the
 * same time, and it is free only when the last lets go. The menu starts on page 2 of 0 to 4.
 */
#include "client/app/menu/navigation.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/info_holder.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/app/menu/wait_popup.h"
#include "client/app/services/menu_links.h"
#include "client/started_client.h"
#include "client/ui/popups/navigation_lock.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {
namespace {

// Looked up on every call, because one test loads the menu scene again and a kept reference would
// belong to the old scene.
ZarnNavigationBar& Tabs() { return *UIManager::Instance()->NavigationBar(); }
Navigation& Pages() { return *Tabs().GetNavigation(); }

// The page at which the pages have come to rest, with its tab on.
int RestingPage(StartedClient& game) {
  game.Wait(0.6);
  const int page = Pages().Index();
  // The content lies one width to the left for each page, so page 2 rests at minus two widths.
  // Measured in widths, the check holds for any window size.
  EXPECT_NEAR(Pages().Content().LocalPosition().x, -Pages().Content().Width() * static_cast<float>(page), 0.01);
  for (int i = 0; i < 5; ++i) EXPECT_EQ(Tabs().OrderedTabs()[i]->IsOn(), i == page) << "tab " << i;
  return page;
}

TEST(Navigation, AFarDragOrAQuickSwipeTurnsOnePageAndNoneBeyondTheEnds) {
  struct Case {
    int from;
    float pixels;
    int frames, to;
  };
  StartedClient game;
  EXPECT_EQ(RestingPage(game), 2);
  // 220 pixels turn a page even slowly; 100 pixels over 40 frames fall back, but within 5 frames
  // they count as a swipe. On pages 4 and 0 a drag outwards changes nothing.
  for (Case c : {Case{2, -220, 40, 3},
                 {2, 220, 40, 1},
                 {2, -100, 40, 2},
                 {2, -100, 5, 3},
                 {3, -220, 5, 4},
                 {4, -220, 40, 4},
                 {0, 220, 5, 0}}) {
    Pages().SetIndex(c.from, false);
    game.Drag({270, 560}, {270 + c.pixels, 560}, c.frames);
    EXPECT_EQ(RestingPage(game), c.to) << c.pixels << " pixels in " << c.frames << " frames from " << c.from;
  }
}

TEST(Navigation, ThePageKeepsItsPlaceInAWindowOfAnotherShape) {
  StartedClient game;
  game.Resize({768, 1024});
  EXPECT_EQ(RestingPage(game), 2);
}

TEST(Navigation, ABlockerHoldsFingersButNotCode) {
  StartedClient game;
  UIManager::Instance()->EnableNavigation(false, "card");
  // 300 pixels, which would turn the page if nothing held it.
  game.Drag({400, 560}, {100, 560});
  game.TryTap("tab_button_events");
  EXPECT_EQ(RestingPage(game), 2);
  Pages().SetIndex(3, true);
  EXPECT_EQ(RestingPage(game), 3);

  GamePleaseWaitPopup::Instance()->Show(true, true);
  // The card lets go, but the popup still holds the pages. They move again only after it hides.
  UIManager::Instance()->EnableNavigation(true, "card");
  EXPECT_FALSE(Pages().IsEnabled());
  GamePleaseWaitPopup::Instance()->Hide();
  game.Tap("tab_button_events");
  EXPECT_EQ(RestingPage(game), 4);
}

TEST(Navigation, ThePagesAreFreeWhenNobodyHoldsThemAnyMore) {
  StartedClient game;
  NavigationLock first;
  {
    NavigationLock second;
    first.SetHeld(true);
    second.SetHeld(true);
    first.SetHeld(false);
    EXPECT_FALSE(Pages().IsEnabled());
    // While frozen, the release that comes when the second lock is destroyed at the end of the
    // block is not applied. It takes effect once toggling is allowed again.
    UIManager::Instance()->IsNavigationToggleable(false);
  }
  EXPECT_FALSE(Pages().IsEnabled()) << "nothing changes while they are frozen";
  UIManager::Instance()->IsNavigationToggleable(true);
  EXPECT_TRUE(Pages().IsEnabled());
}

TEST(Navigation, PagesThatAreBlockedUnderTheFingerGoBackAndStayBlocked) {
  StartedClient game;
  game.Press({450, 560});
  for (float x : {450, 350, 150}) {
    game.Move({x, 560});
    game.Wait(0.2);
  }
  // The finger has already gone 300 pixels, enough to turn the page, when the block falls. The
  // release must bring the page back, not finish the turn.
  UIManager::Instance()->EnableNavigation(false, "card");
  game.Release();
  EXPECT_EQ(RestingPage(game), 2);
  game.TryTap("tab_button_events");
  EXPECT_EQ(RestingPage(game), 2);
}

TEST(Navigation, ALinkOpensItsTab) {
  StartedClient game;
  ZarnDeepLink::Instance()->Open("social/more");
  EXPECT_EQ(RestingPage(game), 3);
  // An unknown target reports one error and leaves the open page alone.
  ZarnDeepLink::Instance()->Open("nowhere");
  EXPECT_EQ(game.TakeErrors().size(), 1u);
  EXPECT_EQ(RestingPage(game), 3);
}

TEST(Navigation, TheMenuOpensOnEventsOnceAfterAnEventMatch) {
  StartedClient game;
  ZarnInfoHolder::Instance()->SetLastEvent(*game.GetCore().GameData()->events.definitions.begin());
  // The first load opens events and the second the usual page, since the stored event serves for
  // one visit.
  for (int page : {4, 2}) {
    base::Detach(UnityCore::Instance()->LoadMainMenuScene());
    game.AwaitMenu();
    EXPECT_EQ(RestingPage(game), page);
    EXPECT_EQ(ZarnInfoHolder::Instance()->MainMenuEventInfo().Active(), page == 4);
  }
  game.Tap("Coins");  // the state is the old one, and its view has found the new scene
  EXPECT_EQ(RestingPage(game), 0);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
