// The shipped tables: every name in them points at something, and no number would break a match or a price.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <map>
#include <numeric>
#include <set>

#include "platform/base/clock.h"
#include "platform/base/text.h"
#include "platform/services/title_data.h"
#include "sdk/gamedata/custom_game_data.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/special_abilities.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {
namespace {

using testing::Contains;
using testing::IsEmpty;
using testing::Not;
using Names = std::set<std::string>;

// The tables are read once, on the first call, and stay alive until the program ends. That is why
// Rows can hand out references into them. DATA_FOLDER has to be a string literal, since it is
// joined to the text after it.
const Value& Data() {
  static const Value data = services::ReadTitleData(DATA_FOLDER "/gamedata", base::UtcNow());
  return data;
}

// Built from Data on first use and shared by the tests. If the constructor throws, the static
// stays unset and the next test that calls this tries again, so one broken table can fail many
// tests.
const GameData& Loaded() {
  static const GameData gameData(Data());
  return gameData;
}

// Does not report errors itself: a file that cannot be opened reads as empty text, and text that
// does not parse becomes a default Value. The caller's own expectations have to notice that.
Value ReadFile(const std::string& name) {
  std::ifstream stream(DATA_FOLDER "/" + name);
  std::string text{std::istreambuf_iterator<char>(stream), {}};
  return base::ParseJson(text).value_or(Value());
}

const std::vector<Value>& Rows(std::string_view table) { return Data()[table].Items(); }
std::string Text(const Value& value) { return base::TextOf(value); }
// A value that does not read as a number becomes NAN. Ordered comparisons with NAN are false, so a
// missing number fails the range checks below instead of passing as 0.
double Number(const Value& value) { return value.As<double>().value_or(NAN); }

// Repeated names collapse into one. Tests that want unique names therefore compare the size of
// this set with the number of rows.
Names Column(const std::vector<Value>& rows, std::string_view key) {
  Names names;
  for (const Value& row : rows) names.insert(Text(row[key]));
  return names;
}
Names Column(std::string_view table, std::string_view key) { return Column(Rows(table), key); }

// The names under the key that nobody knows. A row may do without the key.
Names Unknown(const std::vector<Value>& rows, std::string_view key, const Names& known) {
  Names unknown;
  for (const std::string& name : Column(rows, key)) {
    // A row without the key shows up as an empty name and is passed over. A column checked only
    // through this function may thus be blank, but not wrong.
    if (!name.empty() && !known.contains(name)) unknown.insert(name);
  }
  return unknown;
}
Names Unknown(std::string_view table, std::string_view key, const Names& known) {
  return Unknown(Rows(table), key, known);
}

// What bundles, stores, chests and login steps can give, by its kind.
bool Exists(const std::string& type, const std::string& id) {
  // Collected from the tables on the first call. The type is compared in lower case, so "Chest"
  // and "chest" are the same kind, but the id has to match exactly. A type outside this map counts
  // as not existing.
  static const std::map<std::string, Names> kinds = {{"currency", Column("VirtualCurrencies", "CurrencyCode")},
                                                     {"rarity", Column("rarities", "_id")},
                                                     {"card", Column("cards", "name")},
                                                     {"table", Column("DropTables", "id")},
                                                     {"bundle", Column("bundleContents", "id")},
                                                     {"chest", Column("chests", "id")}};
  auto kind = kinds.find(base::ToLower(type));
  return kind != kinds.end() && kind->second.contains(id);
}

void ExpectItemsExist(const std::vector<Value>& rows, std::string_view type, std::string_view id) {
  // Uses EXPECT so that one run lists all the bad rows, each printed as JSON. A list without rows
  // passes, so callers that need content must check for it themselves.
  for (const Value& row : rows) EXPECT_TRUE(Exists(Text(row[type]), Text(row[id]))) << base::WriteJson(row);
}

Names Archetypes() { return Column("archetypesCommonData", "archetype"); }

TEST(ShippedData, LoadsWithoutAWordOfComplaint) {
  // Has to come before the loading below. The shared Loaded() will not do here, because it may
  // have been built by an earlier test, with its messages long gone.
  LogLines log;
  GameData gameData(Data());
  ZarnVorda::ZarnCustomGameData customData(Data());
  ZarnVorda::SpecialAbilitiesGameData abilities(Data());
  CardDefinitions cards(gameData.cardData);
  // Read from the inside out: no line may start with anything but "Info". An empty log passes too.
  EXPECT_THAT(log.Take(), Not(Contains(Not(testing::StartsWith("Info")))));
  // CardDefinitions holds one entry for each card and level, so a card with fewer than ten levels
  // makes the total fall short.
  EXPECT_EQ(cards.All().size(), Rows("cards").size() * 10) << "each in ten levels";
}

TEST(ShippedData, MatchTypesHaveAllThatAMatchNeeds) {
  // The id of a match type is the key into several other tables, so a new match type needs a row
  // in each of them as well as chests and rules.
  for (const MatchSetup& setup : Loaded().matches.GetAllTypes()) {
    SCOPED_TRACE(setup.id);
    EXPECT_THAT(Column("events", "id"), Contains(setup.id));
    EXPECT_THAT(Column("matchTypesBaseOdds", "id"), Contains(setup.id));
    EXPECT_THAT(Column("matchTypesSetup", "id"), Contains(setup.id));
    for (const StadiumDataObject& stadium : Loaded().stadium.Stadiums()) {
      // There must be exactly one chest for each pair of match type and stadium. The ASSERT
      // protects chests[0] below, and it ends the whole test, not just this round of the loop.
      std::vector<std::string> chests = Loaded().chestRewards.GetRewards(setup.id, stadium.id);
      ASSERT_EQ(chests.size(), 1u) << stadium.id;
      EXPECT_TRUE(Exists("chest", chests[0]));
    }
    Names rules;
    for (const Value& rule : Rows("matchTypesRules")) {
      if (Text(rule["matchType"]) == setup.id) rules.insert(Text(rule["type"]));
    }
    EXPECT_THAT(rules, testing::IsSupersetOf({"DownsToChangePossessionRule", "ExhaustedMagnitudeRule"}));
    // Compares two yes-or-no answers, so it works both ways: online types must have matchmaking
    // parameters, and the others must not.
    EXPECT_EQ(setup.mode == MatchMode::Online, setup.matchmakingParameters != nullptr);
    EXPECT_LE(setup.handLength, 4);
  }
  // A match type may leave out the bot, but a bot that is named has to exist.
  EXPECT_THAT(Unknown("matchTypes", "botOverride", Column("bots", "id")), IsEmpty());
  EXPECT_THAT(Unknown("events", "matchType", Column("matchTypes", "id")), IsEmpty());
}

TEST(ShippedData, CardsUnitsAndAbilitiesKnowEachOther) {
  Names buffs = Column("buffs", "id");
  Names ends = {"BuffNoneCondition",          "BuffEndOfPlayCondition", "BuffDurationCondition",
                "BuffNumberOfDownsCondition", "BuffReachLoSCondition",  "BuffStaminaCondition"};
  Names conditions = {"None",
                      "CloseToLoS",
                      "CloseToOpponentGoal",
                      "CloseToOwnGoal",
                      "TimeRemaining",
                      "HalfTimeRemaining",
                      "LosingBy",
                      "WinningBy",
                      "OnDownAfterPlay",
                      "NumberOfActivations",
                      "NumberOfUnits",
                      "UnitProximity",
                      "LeaveThePocket",
                      "OnExhaust",
                      "OnBallRunner",
                      "OnSnap",
                      "OnPassThrown",
                      "OnCatch",
                      "OnHandoff",
                      "OnBreakTackle",
                      "OnPlayCard"};
  Names targets = {"Defense",
                   "Offense",
                   "WRs",
                   "QBs",
                   "RBs",
                   "OLs",
                   "CBs",
                   "LBs",
                   "DLs",
                   "Ss",
                   "NonDefaultTeam",
                   "NonDefaultOpponentTeam",
                   "Self",
                   "All",
                   "Team",
                   "OpponentTeam",
                   "Coverage",
                   "BallCarrier"};
  // A target is either one of the groups above or a single archetype, so the archetypes are added
  // to the allowed names.
  targets.merge(Archetypes());

  for (const Value& ability : Rows("specialAbilities")) {
    SCOPED_TRACE(Text(ability["id"]));
    EXPECT_THAT(buffs, Contains(Text(ability["buff"]["name"])));
    EXPECT_THAT(ends, Contains(Text(ability["buff"]["buffEndCondition"]["type"])));
    for (const auto& [key, condition] : ability["activateConditions"].Entries()) {
      EXPECT_THAT(conditions, Contains(Text(condition["type"])));
    }
    for (const auto& [key, target] : ability["targets"].Entries()) EXPECT_THAT(targets, Contains(Text(target)));
  }
  Names carried = Column("units", "specialAbility");
  carried.erase("");
  // Equality checks both directions: a unit cannot carry an undefined ability, and a defined
  // ability must be carried by some unit. Units without an ability gave the empty name that was
  // erased just before.
  EXPECT_EQ(carried, Column("specialAbilities", "id"));
  EXPECT_THAT(Unknown("units", "archetype", Archetypes()), IsEmpty());

  for (const Value& unit : Rows("units")) {
    SCOPED_TRACE(Text(unit["name"]));
    // Both ends are allowed, so 16 and 20 pass.
    EXPECT_THAT(Number(unit["speed"]), testing::AllOf(testing::Ge(16), testing::Le(20)));
    for (const char* key : {"ballSpeedBullet", "ballSpeedLob", "stamina", "power"}) {
      EXPECT_GT(Number(unit[key]), 0) << key;
    }
  }
  // Identifiers of cards and bots are cut at the first "_".
  for (const auto& [table, key] : {std::pair("cards", "name"), std::pair("bots", "id")}) {
    EXPECT_THAT(Column(table, key), Not(Contains(testing::HasSubstr("_"))));
  }
}

TEST(ShippedData, FormationsHaveAPlaceForEveryRole) {
  EXPECT_THAT(Unknown("areaGroups", "areaId", Column("fieldAreas", "id")), IsEmpty());
  std::map<std::string, std::set<int>> roles;
  // Gathers the positions of each group. A row whose position is not a whole number makes value()
  // throw and fails the test, rather than being counted as position 0.
  for (const Value& row : Rows("areaGroups")) roles[Text(row["groupId"])].insert(row["position"].As<int>().value());
  const Value& constants = Data()["constants"];
  // The sets must match exactly, with nothing missing and nothing extra: 5 to 9 for the offense
  // and 0 to 4 for the defense. The coverage zones leave out 1. A constant naming an unknown group
  // yields an empty set and fails as well.
  EXPECT_EQ(roles[Text(constants["preSnapOffenseId"])], std::set({5, 6, 7, 8, 9}));
  EXPECT_EQ(roles[Text(constants["preSnapDefenseId"])], std::set({0, 1, 2, 3, 4}));
  EXPECT_EQ(roles[Text(constants["coverageZonesId"])], std::set({0, 2, 3, 4}));

  // Free units go through the same card data as other cards, so each needs an entry there with its
  // own rarity and all ten levels.
  for (const std::string& name : Column("freeUnits", "unit")) {
    const CardGameData& card = Loaded().cardData.Data().GetValue(name);
    EXPECT_EQ(card.rarity->name, "OnlyGame") << name;
    EXPECT_EQ(card.MaxDefinedLevel(), 10) << name;
  }
}

TEST(ShippedData, EveryArchetypeIsThereOnce) {
  Names archetypes = Archetypes();
  EXPECT_EQ(archetypes.size(), 27u);
  for (const char* table : {"interactionsOdds", "archetypesCommonData", "archetypesCAFUData"}) {
    // The names must agree with the common table, and the row count on the next line rules out
    // duplicates that the set would hide.
    EXPECT_EQ(Column(table, "archetype"), archetypes) << table;
    EXPECT_EQ(Rows(table).size(), 27u) << table;
  }
  EXPECT_EQ(Column("receiverRoutes", "archetype").size(), 6u);
  EXPECT_EQ(Column("quarterbackData", "archetype").size(), 4u);
  EXPECT_EQ(Rows("struggleTypes").size(), 4u);
  EXPECT_EQ(Rows("animationData").size(), 21u);
  EXPECT_THAT(Column("runnerData", "archetype"), Contains(Text(Data()["constants"]["defaultRunnerArchetype"])));

  // Collects the archetype behind each card in the bot decks, going from the card name to the unit
  // and its source row.
  Names played;
  for (const BotDeckData& deck : Loaded().bots.decks) {
    for (const BotDeckCardData& card : deck.cards) {
      played.insert(Text(Loaded().cardData.UnitsData().GetValue(card.cardName).sourceData["archetype"]));
    }
  }
  // Must stay after the table checks above, which need the full set. What remains has to equal the
  // played archetypes, so each of them appears in some bot deck and no deck holds a "FreeUnit"
  // one.
  std::erase_if(archetypes, [](const std::string& name) { return name.ends_with("FreeUnit"); });
  EXPECT_EQ(played, archetypes);
}

TEST(ShippedData, OddsRoutesAndConstantsAreInRange) {
  // Each inner list holds the outcomes of one contest, which share a range of 100. Odds of 60 and
  // 30 fit and leave 10 over, while 70 and 40 would make 110 and fail.
  const std::vector<std::vector<std::string>> contests = {
      {"block_blockerOverpower", "block_blockerReengage", "block_targetDisengage", "block_targetOverpowers"},
      {"sack_QBGrounded", "sack_Fumble"},
      {"tackle_agility_dodge", "tackle_agility_fumble"},
      {"tackle_strength_dodge", "tackle_strength_fumble"},
      {"tackle_agility_dodge_kickoff", "tackle_agility_fumble_kickoff"},
      {"tackle_strength_dodge_kickoff", "tackle_strength_fumble_kickoff"},
      {"pass_Incomplete", "pass_Interception"},
      {"pass_Incomplete_Lob", "pass_Interception_Lob"},
      {"pass_Incomplete_HailMary", "pass_Interception_HailMary"}};
  auto sum = [](const Value& row, const std::vector<std::string>& keys) {
    // The start value is 0.0 because std::accumulate keeps its total in the type of that value; a
    // plain 0 would cut off fractions at each step. A missing key adds NAN, which spoils the total
    // and fails the check.
    return std::accumulate(keys.begin(), keys.end(), 0.0,
                           [&](double total, const std::string& key) { return total + Number(row[key]); });
  };
  for (const Value& row : Rows("matchTypesBaseOdds")) {
    for (const auto& keys : contests) EXPECT_LE(sum(row, keys), 100) << Text(row["id"]) << " " << keys[0];
  }
  for (const Value& row : Rows("receiverRoutes")) {
    // The eight directions must add up to exactly 100. This compares doubles without tolerance, so
    // values such as 12.5 are fine, but fractions with no exact binary form can miss by a rounding
    // error.
    EXPECT_EQ(sum(row, {"straightAhead", "aheadCenter", "center", "backCenter", "back", "backOutside", "outside",
                        "aheadOutside"}),
              100)
        << Text(row["archetype"]);
    EXPECT_GT(Number(row["waypointYards"]), 0);
    EXPECT_GT(Number(row["firstWaypointYards"]), 0);
  }
  for (const Value& row : Rows("archetypesCommonData")) EXPECT_GE(Number(row["maxNumberBrokenTacklesPerPlay"]), 1);
  for (const Value& row : Rows("animationData")) {
    EXPECT_GT(Number(row["ActionTime"]), 0);
    // The action has to fall strictly inside the animation, after its start and before its end.
    EXPECT_LT(Number(row["ActionTime"]), Number(row["Duration"])) << base::WriteJson(row);
  }

  const Value& constants = Data()["constants"];
  // The radii must be nested: struggle inside tackle, and tackle inside deception. Changing one of
  // them means looking at its neighbours.
  EXPECT_LT(Number(constants["struggleRadius"]), Number(constants["tackleRadius"]));
  EXPECT_LT(Number(constants["tackleRadius"]), Number(constants["deceptionRadius"]));
  for (const auto& [key, value] : constants.Entries()) {
    // Goes by the ending of the key, so a new constant called something with "Duration" is checked
    // without touching this test.
    if (key.ends_with("Duration") || key == "stunAngleForMaxPush" || key == "skillContestMaster") {
      EXPECT_GT(Number(value), 0) << key;
    }
  }
  // A quarterback who decides later than this runs along the border until he is sacked.
  for (const Value& row : Rows("quarterbackData")) EXPECT_GT(Number(row["sidelineDecisionDistance"]), 10);
}

TEST(ShippedData, DecksHoldEightDefendersThenEightAttackers) {
  // An ASSERT in here leaves only the lambda, so the caller goes on to its next deck. With
  // testCards, a card of the rarity "DevCard" may stand in either half.
  auto expectDeck = [](const std::vector<std::string>& deck, bool testCards) {
    ASSERT_EQ(deck.size(), 16u);
    // A smaller set means that the deck holds some card twice.
    EXPECT_EQ(std::set(deck.begin(), deck.end()).size(), 16u);
    for (std::size_t place = 0; place < deck.size(); ++place) {
      const CardGameData* card = Loaded().cardData.Data().Find(deck[place]);
      ASSERT_TRUE(card) << deck[place];
      int category = card->sourceData["category"].As<int>().value();
      // Places 0 to 7 need category 0 and places 8 to 15 need category 1, so place 7 is the last
      // defender and place 8 the first attacker.
      EXPECT_TRUE(category == (place < 8 ? 0 : 1) || (testCards && card->rarity->id == "DevCard")) << deck[place];
    }
  };
  for (const BotDeckData& deck : Loaded().bots.decks) {
    SCOPED_TRACE(deck.name);
    std::vector<std::string> names;
    for (const BotDeckCardData& card : deck.cards) {
      names.push_back(card.cardName);
      EXPECT_THAT(card.level, testing::AllOf(testing::Ge(1), testing::Le(10)));
    }
    expectDeck(names, true);
  }
  for (const char* file : {"profiles/new_player.json", "profiles/established_player.json"}) {
    SCOPED_TRACE(file);
    Value profile = ReadFile(file);
    Names owned = Column(profile["cards"].Items(), "card");
    // Both profiles need three full decks. The check of owned cards below keeps a deck from using
    // a card that the profile does not list.
    ASSERT_EQ(profile["decks"].Items().size(), 3u);
    for (const Value& deck : profile["decks"].Items()) {
      std::vector<std::string> names;
      for (const Value& card : deck["cards"].Items()) names.push_back(Text(card));
      expectDeck(names, false);
      EXPECT_THAT(names, testing::Each(testing::Truly([&](const std::string& name) { return owned.contains(name); })));
    }
    for (const auto& [group, slots] : profile["chestSlots"].Entries()) {
      for (const auto& [slot, chest] : slots["chests"].Entries()) {
        // An empty slot is an object without entries and is fine. A filled one has to name a chest
        // that exists.
        EXPECT_TRUE(chest.Entries().empty() || Exists("chest", Text(chest["ItemId"])));
      }
    }
  }
}

TEST(ShippedData, RewardsExistAndNoBundleHoldsItself) {
  ExpectItemsExist(Rows("bundleContents"), "itemType", "itemId");
  ExpectItemsExist(Rows("DropTables"), "itemType", "itemId");
  ExpectItemsExist(Rows("timedLoginSteps"), "type", "item");
  Names bundles = Column("bundleContents", "id");
  for (const char* table : {"chests", "achievements", "challengesTemplates"}) {
    EXPECT_THAT(Unknown(table, "bundle", bundles), IsEmpty()) << table;
  }
  // Here the bundle stands under "reward", not "bundle", so this table cannot join the loop above.
  EXPECT_THAT(Unknown("divisionsRewards", "reward", bundles), IsEmpty());

  // Every chest gives money and a card in every stadium.
  for (const ChestDefinition& chest : Loaded().chestGameData.Chests()) {
    // Asks for the contents in stadiums 0 to 4. If a chest has none for one of them, value()
    // throws and the test fails.
    for (int stadium = 0; stadium < 5; ++stadium) {
      Names types;
      BundleContents contents = Loaded().chestGameData.GetBundleContentDefinition(chest.id, stadium).value();
      for (const BundleContentDefinition& entry : contents) {
        types.insert(entry.itemType);
        EXPECT_GT(entry.quantity, 0) << chest.id;
      }
      EXPECT_THAT(types, testing::IsSupersetOf({"card", "currency"})) << chest.id << " in stadium " << stadium;
    }
  }

  std::map<std::string, Names> inside;  // bundles and tables by bundle or table
  for (const char* table : {"bundleContents", "DropTables"}) {
    for (const Value& row : Rows(table)) {
      // Only bundles and tables can hold further items, so other kinds are left out and end the
      // search.
      if (Names{"bundle", "table"}.contains(Text(row["itemType"]))) inside[Text(row["id"])].insert(Text(row["itemId"]));
    }
  }
  // Follows the contents downwards with a limited number of steps. An id that holds nothing
  // further ends well, and a depth of 0 means failure. It is a std::function because the lambda
  // calls itself. Looking up inside[id] may add an empty entry, but std::map keeps references to
  // other entries valid, so the ranges still being walked survive.
  std::function<bool(const std::string&, int)> ends = [&](const std::string& id, int depth) {
    return depth > 0 && std::ranges::all_of(inside[id], [&](const std::string& next) { return ends(next, depth - 1); });
  };
  for (const std::string& id : bundles) {
    // A chain of up to eight ids passes and the ninth fails. A bundle that holds itself uses up
    // all eight steps and is caught without endless recursion.
    EXPECT_TRUE(ends(id, 8)) << id;
    // Screens find a bundle by a part of its id, and read a number at its end as a stadium.
    EXPECT_FALSE(std::isdigit(static_cast<unsigned char>(id.back()))) << id;
    EXPECT_THAT(id, Not(testing::ContainsRegex("CM|LG")));
    // No id may be contained in another: "gold" beside "goldBig" would fail, since a search for
    // the first also finds the second.
    for (const std::string& other : bundles) EXPECT_TRUE(id == other || other.find(id) == other.npos) << id << other;
  }
}

TEST(ShippedData, StoresSellWhatExistsAtThePriceOfTheCatalogue) {
  Value catalogue = ReadFile("backend/catalog.json");
  std::map<std::string, Value> prices;
  for (const Value& item : catalogue["items"].Items()) {
    // Remembers the price of each catalogue item by its id, for comparison with the stores below.
    prices[Text(item["id"])] = item["prices"];
    ExpectItemsExist(item["customData"]["Content"].Items(), "itemType", "itemId");
  }
  for (const StoreDefinition& store : Loaded().storeData) {
    // A store missing from the catalogue, or one without items, would give the loop below nothing
    // to check, so it is reported here.
    EXPECT_FALSE(catalogue["stores"][store.storeId].Items().empty()) << store.storeId;
    for (const Value& item : catalogue["stores"][store.storeId].Items()) {
      // Stops the test before prices[...] is used, because that lookup would quietly create an
      // entry for an unknown item.
      ASSERT_TRUE(prices.contains(Text(item["id"]))) << Text(item["id"]);
      EXPECT_EQ(base::WriteJson(item["prices"]), base::WriteJson(prices[Text(item["id"])]));
    }
  }
}

TEST(ShippedData, PlayersClimbStepByStep) {
  const auto& stadiums = Loaded().stadium.Stadiums();
  // The first stadium asks for nothing, so a player with a rating of 0 has a place to play.
  EXPECT_EQ(stadiums.front().requiredSkillRating, 0);
  for (std::size_t i = 1; i < stadiums.size(); ++i) {
    // Strictly rising: two stadiums with the same required rating would fail.
    EXPECT_GT(stadiums[i].requiredSkillRating, stadiums[i - 1].requiredSkillRating);
  }
  // Level 1 has no level before it, so the comparison starts at 2. std::ssize gives a signed count
  // that compares cleanly with the int.
  for (int level = 2; level <= std::ssize(Rows("userLevels")); ++level) {
    EXPECT_GT(Loaded().user.GetExperienceForLevel(level), Loaded().user.GetExperienceForLevel(level - 1));
  }
  for (const Value& rarity : Rows("rarities")) {
    int level = 2;
    // The keys have to read "2", "3" and so on in the order that Entries gives them. Sorted as
    // text, "10" would come before "2" and fail.
    for (const auto& [key, cost] : rarity["upgrade"].Entries()) EXPECT_EQ(key, std::to_string(level++));
    // The counter ends one past the last key. It stays at 2 for a rarity without upgrades and
    // reaches 11 after the nine keys "2" to "10", so a list that stops halfway is refused.
    EXPECT_THAT(level, testing::AnyOf(2, 11)) << Text(rarity["name"]);
  }
  for (const char* feature : {"Leaderboards", "Store", "Events", "Leagues", "Friends", "Achievements",
                              "DailyChallenges", "DeckSlot1", "DeckSlot2", "DeckSlot3", "Divisions", "TimedLogin"}) {
    EXPECT_TRUE(Loaded().unlockThresholds.IsUnlock(feature, 5)) << feature;
  }
}

TEST(ShippedData, EventsChallengesAndLessonsAreComplete) {
  const Value& steps = Data()["eventSteps"];
  for (const Value& event : Rows("events")) {
    // As gives an optional, and an empty one is not equal to false. Only an event that states
    // HasSteps as false may go without steps. They are looked up by the "event" field, not by the
    // id.
    EXPECT_TRUE(event["HasSteps"].As<bool>() == false || steps.Find(Text(event["event"]))) << Text(event["id"]);
  }
  for (const auto& [type, list] : steps.Entries()) {
    int expected = 1;
    for (const Value& step : list.Items()) {
      // Steps must be listed as 1, 2, 3 without gaps, so that the number of a step is also its
      // place in the list.
      EXPECT_EQ(step["step"].As<int>(), expected++) << type;
      EXPECT_TRUE(Data()["eventStepConditions"].Find(Text(step["condition"]))) << Text(step["condition"]);
      EXPECT_TRUE(Exists("bundle", Text(step["reward"])));
    }
  }
  std::map<std::string, std::pair<int, int>> days;  // regular and extra challenges
  for (const Value& row : Rows("dailyChallenges")) {
    // The names refer to the pair inside the map, so the increment below changes the stored
    // counts. A row without the extraChallenge flag throws there.
    auto& [regular, extra] = days[Text(row["weekday"])];
    ++(row["extraChallenge"].As<bool>().value() ? extra : regular);
  }
  // Weekdays are compared as written, so a day spelled in two ways would count twice and break the
  // total of seven.
  EXPECT_EQ(days.size(), 7u);
  for (const auto& [day, counts] : days) EXPECT_EQ(counts, std::pair(3, 1)) << day;
  EXPECT_THAT(Unknown("dailyChallenges", "id", Column("challengesTemplates", "id")), IsEmpty());
  EXPECT_THAT(Unknown("timedLoginSteps", "timedLoginConditionId", Column("timedLoginConditions", "id")), IsEmpty());

  EXPECT_THAT(Unknown("tutorialSteps", "tutorialId", Column("tutorials", "id")), IsEmpty());
  Names hints = Column("jitStates", "id");
  for (const Value& row : Rows("jits")) {
    // The states are one text separated by commas. It stays in a variable of its own while its
    // pieces are read as string views.
    std::string states = Text(row["states"]);
    for (std::string_view state : base::Split(states, ',')) EXPECT_THAT(hints, Contains(std::string(state)));
  }
}

TEST(ShippedData, ScreensFindTeamsRolesAndVersions) {
  Names teams = Column("favoriteTeams", "id_team");
  EXPECT_THAT(Unknown("bots", "favoriteTeamId", teams), IsEmpty());
  // The default team and the one in the sample profile are used without a row of "bots", so they
  // need checks of their own.
  EXPECT_THAT(teams, Contains(Text(Data()["generalParameters"]["defaultFavouriteTeam"])));
  EXPECT_THAT(teams, Contains(Text(ReadFile("profiles/established_player.json")["customData"]["favTeam"])));
  for (const char* key : {"number_color", "number_color_away"}) {
    // The pattern must match the whole text and takes only capital letters: "#FFFFFF" passes,
    // "#ffffff" does not. A team without the colour fails too.
    EXPECT_THAT(Column("favoriteTeams", key), testing::Each(testing::MatchesRegex("#[0-9A-F]{6}")));
  }
  // The version stands in two files, so whoever raises it in one has to raise it in the other.
  EXPECT_EQ(Text(ReadFile("backend/settings.json")["gamedataversion"]), Text(Data()["version"]));
  EXPECT_EQ(ReadFile("StreamingAssets/version.json")["buildNumber"].As<int>(), 1);

  std::map<std::string, int> statistics;
  for (const Value& row : Rows("cardStatsInfo")) ++statistics[Text(row["role_id"])];
  for (const Value& unit : Rows("units")) {
    // Applies only to units whose name starts with "c91": their role needs at least two rows of
    // statistics. A role without rows counts as 0.
    EXPECT_TRUE(!Text(unit["name"]).starts_with("c91") || statistics[Text(unit["role"])] >= 2) << Text(unit["role"]);
  }
}

// Walks down through objects and lists. The path grows by keys only, so a null in any row of
// "events" is reported as something like "/events/name", without saying which row.
void ExpectNoNull(const Value& value, const std::string& path) {
  EXPECT_FALSE(value.IsNone()) << path;
  for (const auto& [key, inner] : value.Entries()) ExpectNoNull(inner, path + "/" + key);
  for (const Value& inner : value.Items()) ExpectNoNull(inner, path);
}

TEST(ShippedData, HasNothingThatWouldSurpriseAReader) {
  ExpectNoNull(Data(), "");
  const std::vector<std::pair<const char*, const char*>> identified = {
      {"events", "id"}, {"achievements", "id"}, {"challengesTemplates", "id"}, {"specialAbilities", "id"},
      {"buffs", "id"},  {"chests", "id"},       {"fieldAreas", "id"},          {"notifications", "id"},
      {"jits", "id"},   {"jitStates", "id"},    {"shops", "storeId"},          {"inboxMessageTypes", "type"}};
  // Fewer distinct names than rows means that a key is used twice.
  for (const auto& [table, key] : identified) EXPECT_EQ(Column(table, key).size(), Rows(table).size()) << table;

  // The spelling has to match exactly, in lower case, even where a reader would accept "Less
  // than".
  Names operators = {"greater than or equal", "greater than", "less than", "less than or equal", "equals"};
  for (const auto& [id, conditions] : Data()["eventStepConditions"].Entries()) {
    EXPECT_THAT(Unknown(conditions.Items(), "operator", operators), IsEmpty()) << id;
  }
  EXPECT_THAT(Unknown("timedLoginConditions", "operator", operators), IsEmpty());
  // Present session settings reset every key that they leave out, a time zone would move the days.
  EXPECT_FALSE(Data().Find("quantumSessionSettings"));
  EXPECT_FALSE(Data()["generalParameters"].Find("defaultTimeZone"));
}

}  // namespace
}  // namespace Kalvon::SDK
