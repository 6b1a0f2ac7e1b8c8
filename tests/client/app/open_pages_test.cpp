/*
 * Changes the server's data behind the back of a running client and checks that an open page
 * catches up by itself. Each entry of the table leads to a page, alters rows in the database and
 * names the text that must then appear. The client gets no call or event from the test, so the new
 * text can only come from its own asking.
 */
#include "client/app/core/app_core.h"
#include "client/started_client.h"
#include "sdk/user/user.h"
#include "server/database.h"

namespace Kalvon::ZarnVorda {
namespace {

struct OpenPage {
  const char* name;
  const char* open;  // from Home
  // Run in order, each with the player's id as its only parameter.
  std::vector<server::Sql> changes;
  const char* seen;
};

// Nobody has told the program. ?1 is the player.
const OpenPage kPages[] = {
    {"Home", "", {"UPDATE players SET document = json_set(document, '$.skillRating', 277) WHERE id = ?1"}, "277"},
    {"Event",
     "tap tab_button_events\ntap \"Week Cup\"\nuntil m_battleEventButton",
     {"UPDATE players SET document = json_set(document, '$.events[0].locked', json('true'), '$.events[0].tries', 3) "
      "WHERE id = ?1"},
     "Continue 5"},
    {"Card",
     "tap tab_button_deck\ntap SelectableItem_c910009\ntap m_infoButton\nuntil \"Upgrade gives\"",
     {"UPDATE players SET document = json_set(document, '$.cards[11].level', 7) WHERE id = ?1"},
     "Level 7"},
    {"Division",
     "tap Trophies\nuntil Group/Name",
     {"UPDATE division_members SET points = 777 WHERE player = ?1"},
     "777"},
    {"Challenges",
     "tap MenuButton\ntap m_challengesButton\nuntil \"71/100\"",
     {"UPDATE players SET document = json_set(document, '$.statistics.tackle', 77) WHERE id = ?1"},
     "77/100"},
    {"Inbox",
     "until \"You have mail\"\ntap m_inboxButton\nuntil m_claimRewardButton",
     {R"(INSERT INTO inbox (id, player, type, payload, created)
         VALUES (99, ?1, 'KALVON_CS_MESSAGE', '{"title": "The stand is open", "message": "Come and see"}', 0))",
      R"(INSERT INTO badges (player, type, payload, created)
         VALUES (?1, 'INBOX_NEW_MESSAGE', '{"inboxId": "99", "type": "KALVON_CS_MESSAGE"}', 0))"},
     "The stand is open"}};

TEST(OpenPages, ShowWithinSixSecondsWhatHasChangedOnTheServer) {
  for (const OpenPage& page : kPages) {
    SCOPED_TRACE(page.name);
    // A new client for each page, so that one page's changes cannot show on the next.
    StartedClient game;
    game.Play(page.open);
    // The text must be absent beforehand, otherwise the wait below would succeed without any
    // update.
    ASSERT_FALSE(game.Shows(page.seen));
    // A second connection to the file that the client's own server works on.
    server::Database books(game.Folder() / "zarnvorda/services/state.sqlite");
    for (const server::Sql& change : page.changes) books.Run(change, {game.User().PlayFabId()});
    EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(page.seen); }, 6));
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
