#pragma once
// Computer opponents and their decks.

#include "sdk/gamedata/card_definitions.h"

namespace Kalvon::SDK {

struct BotDeckCardData {
  std::string cardName;
  std::int32_t level = 0;

  explicit BotDeckCardData(const Value& row);
};

struct BotDeckData {
  std::string name;
  std::vector<BotDeckCardData> cards;

  explicit BotDeckData(const Value& row);
  std::int32_t GetAverageCardsLevel() const;  // without the fraction
  CardTemplates GetCardTemplates(const CardDefinitions& definitions) const;
};

struct BotData {
  std::string id;
  std::string name;
  std::string botClassName;  // "BasicBot" or "FTUEBot"
  std::int32_t skillRating = 0;
  std::int32_t experienceLevel = 0;
  std::string botDeckName;
  const BotDeckData* botDeck = nullptr;
  Value sourceData;  // with what the match reads: when and how fast the bot plays

  explicit BotData(const Value& row);
};

struct BotsGameData {
  ListedValuesDictionary<std::string, BotData> data;
  ListedValuesDictionary<std::string, BotDeckData> decks;

  BotsGameData() = default;
  explicit BotsGameData(const Value& titleData);
  void InitializeReferences();
};

}  // namespace Kalvon::SDK
