/*
 * Fills a database with house players and clans made up from the game's own tables. Populate has a
 * Generator store the players one by one, then creates the clans and moves fitting players from a
 * shrinking list into them. The numbers come from two engines with fixed seeds, and each draw
 * depends on those before it: adding, dropping or reordering one changes what later players get.
 */
#include "server/population.h"

#include "server/clans.h"

namespace server {
namespace {

constexpr std::int64_t BestHouseRating = 1100;
constexpr std::int64_t BestHouseExperience = 5200;
constexpr std::int64_t BestHouseCardLevel = 8;
constexpr int HouseAvatars = 8;

class Generator {
 public:
  // The tables must stay in place while the generator lives, because m_cards points into them.
  // Without a first starter deck, at(0) throws.
  explicit Generator(World& world) : m_world(world), m_tables(world.content.GetTables()) {
    m_starterDeck = world.content.NewPlayer()["decks"].Items().at(0)["cards"].Items();
    for (const SDK::CardGameData& card : m_tables.cardData.Data()) {
      // What cannot be upgraded belongs to the match or to tests, not into a collection.
      Value upgrades = FindBy(m_tables.sourceData["rarities"], "_id", card.rarityId)["upgrade"];
      if (!card.deprecated && !upgrades.Entries().empty()) m_cards.push_back(&card);
    }
  }

  std::string NewId() { return fmt::format("{:016X}", m_idDice()); }

  // Level, rating, cards and statistics all follow from how far he has come; most have not come far.
  std::string AddPlayer(const std::string& alias, bool alwaysConnected) {
    // The curve pulls the middle down and keeps both ends: 0 stays 0, 100 stays 100, and 50
    // becomes 50 * 100 / 150 = 33. That gives a rating from 363, an experience from 566 + 264 =
    // 830, and card level 1 + 7 * 33 / 100 = 3.
    std::int64_t percent = Below(101);
    percent = percent * (percent + 50) / 150;
    std::int64_t rating = BestHouseRating * percent / 100 + Below(25);
    std::int64_t experience = BestHouseExperience * percent * percent / 10'000 + 8 * percent + Below(40);
    const auto* level = m_tables.user.GetHighestLevel(static_cast<std::int32_t>(experience));
    const auto* stadium = m_tables.stadium.GetHighestStadium(static_cast<std::int32_t>(rating));

    Value document = Value::Map({{"aliasInfo", Value::Map({{"alias", alias}})},
                                 {"avatar", fmt::format("avatar{}", 1 + Below(HouseAvatars))},
                                 {"skillRating", rating},
                                 {"maxSkillRating", rating + Below(30)},
                                 {"experience", experience},
                                 {"experienceLevel", level ? level->level : 1},
                                 {"statistics", Statistics(3 + 3 * percent + Below(10))},
                                 {"customData", FavouriteTeam()}});
    AddCardsAndDeck(document, stadium ? stadium->index : 0, 1 + (BestHouseCardLevel - 1) * percent / 100);

    std::string id = NewId();
    // The row has to exist before last_seen can be moved. The offset of 60 to 3059 minutes is
    // drawn for connected players too, so the flag does not shift later draws.
    Player::Create(m_world, id, PlayerKind::House, document);
    // A last connection in the future reads as now.
    m_world.db.Run("UPDATE players SET last_seen = iif(?, ?, last_seen - ?) WHERE id = ?",
                   {alwaysConnected, std::int64_t{INT64_MAX}, (60 + Below(3000)) * base::MinuteMs, id});
    return id;
  }

 private:
  // The standard's distributions differ between libraries; the engine's own numbers do not.
  std::int64_t Below(std::size_t limit) { return static_cast<std::int64_t>(m_dice() % limit); }

  Value Statistics(std::int64_t played) {
    // Losses are what remains, and cannot go negative, as at most 64 percent are won and a twelfth
    // drawn. With 102 played and 55 percent won: 56 won, 8 drawn, 38 lost.
    std::int64_t won = played * (45 + Below(20)) / 100, drawn = played / 12;
    std::int64_t passYards = played * (60 + Below(40)), rushYards = played * (35 + Below(30));
    Value matches = Value::Map({{"played", played}, {"won", won}, {"lost", played - won - drawn}, {"drawn", drawn}});
    // The score agrees with the touchdowns and field goals, at 7 and 3 points: 102 played and 56
    // won make 158 and 51, so 1106 + 153 = 1259.
    return Value::Map({{"matches", matches},
                       {"score", 7 * (played + won) + 3 * (played / 2)},
                       {"touchdown", played + won},
                       {"fieldgoal", played / 2},
                       {"passYards", passYards},
                       {"rushYards", rushYards},
                       {"yards", passYards + rushYards},
                       {"sack", played * (5 + Below(5)) / 10},
                       {"interception", played * (2 + Below(3)) / 10},
                       {"fumblesRecovered", played / 6},
                       {"tackle", played * (5 + Below(3))}});
  }

  Value FavouriteTeam() {
    const std::vector<Value>& teams = m_tables.sourceData["favoriteTeams"].Items();
    if (teams.empty()) return Value::Map();
    const Value& team = teams[static_cast<std::size_t>(Below(teams.size()))];
    return Value::Map({{"favTeam", team["id_team"]}, {"favteamNum", 1 + Below(99)}});
  }

  // The starter cards and some of those that his stadium offers, a few of which have found their way into the deck.
  void AddCardsAndDeck(Value& document, std::int32_t stadium, std::int64_t cardLevel) {
    std::vector<Value> deck = m_starterDeck;
    Value cards = Value::List();
    for (const SDK::CardGameData* card : m_cards) {
      bool isStarter = std::ranges::count(m_starterDeck, card->name, NameOfCard) > 0;
      // Cards above his stadium are passed over without a draw; of the others about a third is
      // left out at random. Starter cards skip both tests.
      if (!isStarter && (card->stadium > stadium || Below(3) == 0)) continue;
      auto level = std::clamp<std::int64_t>(cardLevel - Below(2), card->MinDefinedLevel(), card->MaxDefinedLevel());
      cards.Add(Value::Map({{"card", card->name}, {"level", level}, {"amount", Below(4)}}));
      if (isStarter || deck.empty()) continue;
      // One random place is tried per card, and it changes only if the card there has the same
      // category. So the deck keeps its size and the category of each place, and a later card may
      // push out an earlier one.
      Value& place = deck[static_cast<std::size_t>(Below(deck.size()))];
      if (PlaysAlike(*card, m_tables.cardData.Data().GetValue(NameOfCard(place)))) place = card->name;
    }
    document.Set("cards", cards);
    document.Set("decks", Value::List({Value::Map({{"id", 1}, {"cards", Value::List(std::move(deck))}})}));
  }

  static std::string_view NameOfCard(const Value& name) { return name.As<std::string_view>().value_or(""); }

  static bool PlaysAlike(const SDK::CardGameData& a, const SDK::CardGameData& b) {
    return Number(a.sourceData["category"]) == Number(b.sourceData["category"]);
  }

  World& m_world;
  const Tables& m_tables;
  std::mt19937_64 m_dice{2024};
  std::mt19937_64 m_idDice{2025};  // apart from the others: changed game data change nobody's id
  std::vector<Value> m_starterDeck;
  std::vector<const SDK::CardGameData*> m_cards;
};

}  // namespace

void Populate(World& world) {
  Value population = world.content.Population();
  const std::vector<Value>& aliases = population["aliases"].Items();
  // Without aliases there would be a remainder by 0 below, so neither players nor clans are made.
  if (aliases.empty()) return;
  Generator generator(world);
  std::vector<std::string> players;
  for (std::size_t i = 0; static_cast<std::int64_t>(i) < Number(population["players"]); ++i) {
    players.push_back(generator.AddPlayer(Text(aliases[i % aliases.size()]), i % 2 == 0));
  }

  // The clans that ask for most choose first.
  auto rating = [&](const std::string& id) {
    return Number(world.db.Cell("SELECT skill_rating FROM players WHERE id = ?", {id}));
  };
  std::vector<Value> clans = population["clans"].Items();
  // If an undemanding clan chose first, it could use up the high-rated players that a stricter one
  // needs. Equal requirements keep the order of the content.
  std::ranges::stable_sort(clans, std::greater(),
                           [](const Value& clan) { return Number(clan["trophyJoinRequirement"]); });
  for (const Value& clan : clans) {
    std::string id = generator.NewId();
    std::int64_t requirement = Number(clan["trophyJoinRequirement"]);
    SaveClan(world, id,
             {.name = Text(clan["name"]),
              .description = Text(clan["description"]),
              .isPublic = IsTrue(clan["public"]),
              .requirement = requirement,
              .metadata = Value::Map({{"avatar", clan["avatar"]}, {"country", clan["country"]}}),
              .language = Text(clan["language"])});
    for (std::int64_t member = 0; member < Number(clan["members"]); ++member) {
      auto fitting =
          std::ranges::find_if(players, [&](const std::string& player) { return rating(player) >= requirement; });
      // Nobody left is rated high enough, so further turns would find nobody either, and the clan
      // stays smaller than asked for.
      if (fitting == players.end()) break;
      AddMember(world, id, *fitting);
      // A player joins at most one clan. Erasing invalidates the iterator, so AddMember has to
      // come first.
      players.erase(fitting);
    }
  }
}

}  // namespace server
