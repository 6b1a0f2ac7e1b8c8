/*
 * Types console commands as a tester would and checks the answers, the player's state and the
 * result events. Refused commands must leave both the server's document and the client's deck as
 * they were. The printing commands are compared with parts of their output, which rest on the
 * fixed contents of the established player. The alias test listens to the command definitions
 * instead, as their events carry the response codes.
 */
#include "player_tools.h"
#include "sdk/commands/profile_commands.h"

namespace {

TEST(PlayerCommands, RefuseBadArgumentsAndChangeNothing) {
  StartedGame game(Established);
  // Joins the server's document with the deck the client holds, so a change made on one side alone
  // is noticed too.
  auto stored = [&] {
    Value document = FetchDocument(game);
    return base::WriteJson(Value::List({document["decks"], document["currentDeck"], document["aliasInfo"],
                                        document["customData"], game.User().CurrentDeck().ToString()}));
  };
  std::string before = stored();
  // The first entry names std::pair because the type of the list is deduced from it; the braced
  // entries after it are converted to that type. Decks count from 0, so 3 is one past the last and
  // is refused just like -1.
  for (auto [instruction, answer] : {
           std::pair{"setdeck one", "one - invalid deck index"},
           {"setdeck 3", "3 - Deck is out of range"},
           {"setdeck -1", "-1 - Deck is out of range"},
           {"setdeckslot first c910002", ""},
           {"setdeckslot 16 c910002", "Trying to set an invalid card index: 16"},
           {"setdeckslot 8 c910040", "Can't set card c910040 card not found"},
           {"setdeckslot 8 c910005", "Card is already assigned to this deck"},
           {"setalias Robin \"\"", " - Language is required. "},
           {"paysetalias \" \" en", " - New alias is required. "},
           {"setcustomdata a:1,b", "a:1,b - Argument is not a valid  CustomData: 'key:value,key:value'"},
           {"setcustomdata a:1,a:2", "A key is given twice"},
           {"logindevice 1", "argument [1] is not a boolean"},
           {"show.card.tags twins yes", " - myCards field is required, bool true/false."},
           {"ccn c910001", "Couldn't find notification + ADD_CARDc910001"},
           {"resetUser", "Unknown command 'resetuser'"},
       }) {
    EXPECT_THAT(game.Do(instruction), HasSubstr(answer));
  }
  game.TakeErrors();
  // The document is fetched again here, so this compares what the server holds after all the
  // refused commands.
  EXPECT_EQ(stored(), before);
}

TEST(PlayerCommands, PrintWhatThePlayerHas) {
  StartedGame game(Established);
  // Stored first, because the row for profile below looks for these two pairs.
  game.Do("setcustomdata colour:red,size:9");
  // c910010 has 1 of the 4 copies needed for its next level. c910015 is at its highest level, so
  // the number after the slash stays blank: [0/].
  for (auto [instruction, answer] : {
           std::pair{"currencies", "CM;Coins;500"},
           {"sr", "Current skill rating: 130"},
           {"profile", R"("colour":"red","size":"9")"},
           {"cards", "c910010;level: [2] next level : [1/4]\nc910015;level: [10] next level : [0/]\n"},
           {"showchests", "TimedChest: Silver Chest Unlocking: True RemainingTime: 0\nStatChest: Score Chest"},
           {"s.tags", "ID: starter Description: Starter Visible: False"},
           {"s.card.tags speedster false", " ID: [c910014, 1]  CardName: c910014"},
           {"s.card.tags speedster True", " ID: [c910016, 2]  CardName: c910016"},
           {"s.card.tags nothing true", "tags list not available."},
           {"log.unlock.thresholds DeckSlot3", "level : 4 - DeckSlot3 level unlock 5 is unlock False"},
       }) {
    EXPECT_THAT(game.Do(instruction), HasSubstr(answer));
  }
}

// Seven tries give seven codes in order. The two refused names use up no free change, so Robin and
// Sam still succeed, and the third good name, Kim, is forbidden until it is paid for. That payment
// leaves no gems, so Alex fails for lack of funds and Kim stays.
TEST(PlayerCommands, AnAliasIsFreeUpToTheLimitAndThenPaidFor) {
  StartedGame game;
  std::vector<ResponseCode> codes;
  // Both commands report into one list, which keeps the order across free and paid tries.
  auto note = [&](ResponseCode code, const std::string&, bool, const std::string&) { codes.push_back(code); };
  auto gratis = game.Command<CommandSetAliasDef>().OnSetAliasResult.Add(note);
  auto paid = game.Command<CommandPaySetAliasDef>().OnPaySetAliasResult.Add(note);
  for (const char* instruction : {"setalias Æø en", "setalias jerk en", "setalias Robin en", "setalias Sam en",
                                  "setalias Kim en", "paysetalias Kim en", "paysetalias Alex en"}) {
    game.Do(instruction);
  }
  game.TakeErrors();
  using enum ResponseCode;
  EXPECT_THAT(codes, ElementsAre(INTERNAL_ERROR, UNPROCESSABLE_ENTITY, SUCCESS, SUCCESS, FORBIDDEN, SUCCESS,
                                 INSUFFICIENT_FUNDS));
  EXPECT_EQ(game.User().Alias(), "Kim");
  EXPECT_EQ(Gems(game), 0);
}

}  // namespace
