/*
 * Loads bots and their decks from the title data in two steps. The constructor reads both lists,
 * and InitializeReferences then links each bot to the deck it names; until that has run, botDeck
 * is null.
 */
#include "sdk/gamedata/bots.h"

namespace Kalvon::SDK {

BotDeckCardData::BotDeckCardData(const Value& row) {
  Read(row, "card", cardName);
  Read(row, "level", level);
}

BotDeckData::BotDeckData(const Value& row) {
  Read(row, "name", name);
  cards = ReadRows<BotDeckCardData>(ReadList(row, "cards"), "cards");
}

// No cards give 0, which also avoids a division by zero. Levels 3, 4 and 4 sum to 11 and give 3;
// the sum is 64 bits wide so that adding levels cannot overflow.
std::int32_t BotDeckData::GetAverageCardsLevel() const {
  if (cards.empty()) return 0;
  std::int64_t sum = 0;
  for (const BotDeckCardData& card : cards) sum += card.level;
  return static_cast<std::int32_t>(sum / std::ssize(cards));
}

CardTemplates BotDeckData::GetCardTemplates(const CardDefinitions& definitions) const {
  CardTemplates templates;
  for (const BotDeckCardData& card : cards) {
    templates.push_back(definitions.GetCardTemplate(card.cardName, card.level));
  }
  return templates;
}

BotData::BotData(const Value& row) : sourceData(row) {
  Read(row, "id", id);
  Read(row, "name", name);
  Read(row, "botClass", botClassName);
  Read(row, "skillRating", skillRating, EOnNotFound::LogError);
  Read(row, "experienceLevel", experienceLevel, EOnNotFound::LogError);
  Read(row, "botDeck", botDeckName);
}

BotsGameData::BotsGameData(const Value& titleData) {
  LogAndRethrow("Failed to load Cards data", [&] {
    data = ReadRowsByKey(ReadList(titleData, "bots"), "bots", &BotData::id);
    decks = ReadRowsByKey(ReadList(titleData, "botDecks"), "botDecks", &BotDeckData::name);
  });
}

void BotsGameData::InitializeReferences() {
  for (BotData& bot : data) {
    // Points into decks of this same object, so a copy's bots would still point at the original's
    // decks until this is run on the copy.
    bot.botDeck = decks.Find(bot.botDeckName);
    if (!bot.botDeck) {
      throw std::out_of_range(fmt::format("There is no deck [{}], which bot [{}] names", bot.botDeckName, bot.id));
    }
  }
}

}  // namespace Kalvon::SDK
