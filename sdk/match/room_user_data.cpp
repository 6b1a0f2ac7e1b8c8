/*
 * Turns what a player shows of himself into a room property and back. OfCurrentUser fills the
 * SDK's part and the game's optional one, and Serialize stores them under "base" and "custom". On
 * the receiving side RoomPlayerGroupData picks the properties whose key has the player prefix and
 * deserializes each of them.
 */
#include "sdk/match/room_user_data.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/bots.h"
#include "sdk/match/online_bot.h"
#include "sdk/social/clan.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

// ---- The SDK's part

Value RoomUserBaseData::Serialize() const {
  Value levels = Value::Map();
  for (const auto& [name, level] : deck) levels.Set(name, level);
  // Without a clan "clanName" is still written, with an empty value, so the key is there for the
  // reader.
  return Value::Map({{"stadium", stadium},
                     {"maxskillrating", maxSkillRating},
                     {"skillrating", skillRating},
                     {"isbot", isBot},
                     {"alias", alias},
                     {"avatar", avatar},
                     {"experienceLevel", experienceLevel},
                     {"experience", experience},
                     {"clanName", clanName ? Value(*clanName) : Value()},
                     {"deck", levels}});
}

// Whoever refuses the record logs the failure, so nothing that throws is logged here.
void RoomUserBaseData::Deserialize(const Value& data) {
  // Stops at the first key that cannot be read. Fields read before it keep their new values, so an
  // object whose Deserialize has thrown is only partly filled.
  auto require = [&](std::string_view key, auto& to) {
    if (Read(data, key, to, EOnNotFound::Nothing)) return;
    throw std::runtime_error(fmt::format("Failed to get value missing object key: [{}]", key));
  };
  require("stadium", stadium);
  require("maxskillrating", maxSkillRating);
  require("skillrating", skillRating);
  require("experienceLevel", experienceLevel);
  require("experience", experience);
  require("isbot", isBot);

  // A record without these is still accepted; the gap is only logged.
  Read(data, "alias", alias, EOnNotFound::LogError);
  Read(data, "avatar", avatar, EOnNotFound::LogError);
  std::string clan;
  clanName = Read(data, "clanName", clan, EOnNotFound::LogError) ? std::optional(clan) : std::nullopt;

  deck.clear();
  Value levels = ReadMap(data, "deck", EOnNotFound::LogError);
  for (const auto& [name, level] : levels.Entries()) {
    std::optional<std::int32_t> number = level.As<std::int32_t>();
    // Stricter than for the deck as a whole: one level that is no integer refuses the entire
    // record.
    if (!number) throw std::runtime_error("A card of the deck has no level");
    deck.emplace_back(name, *number);
  }
}

// Needs a signed-in user. With bot data the skill rating, and the deck if the bot has one, come
// from the bot, while alias, avatar, stadium and experience remain the user's. isBot follows the
// controller's setting and not the presence of bot data.
void RoomUserBaseData::FillWithCurrentUserData(Core& core) {
  const User& user = *core.User();
  const BotData* bot = core.OnlineBotController().GetBotData();
  stadium = user.CurrentStadiumIndex();
  maxSkillRating = user.MaxSkillRatingReached();
  skillRating = bot ? bot->skillRating : user.SkillRating();
  isBot = core.OnlineBotController().IsBotToOnlyMatchHumans();
  alias = user.Alias();
  avatar = user.Avatar();
  experienceLevel = user.ExperienceLevel();
  experience = user.Experience();
  clanName = user.HasClan() ? std::optional(user.Clan()->Name()) : std::nullopt;
  deck.clear();
  if (bot && bot->botDeck) {  // the opponent's history shows the cards that were played
    for (const BotDeckCardData& card : bot->botDeck->cards) deck.emplace_back(card.cardName, card.level);
    return;
  }
  for (const CardTemplate* card : user.CurrentDeck().GetCardTemplates()) {
    // Empty slots are left out, so the list may be shorter than the deck has slots.
    if (card) deck.emplace_back(card->CardName(), card->Level());
  }
}

// ---- One player

RoomUserData RoomUserData::OfCurrentUser(Core& core) {
  RoomUserData data;
  data.baseData.FillWithCurrentUserData(core);
  // The builder makes a new object for each record, which then owns it. Null means that the game
  // adds nothing.
  data.customData = core.RoomUserCustomDataBuilder();
  if (data.customData) data.customData->FillWithCurrentUserData(core);
  return data;
}

RoomUserData RoomUserData::Deserialize(Core& core, const Value& serialized) {
  if (!serialized["base"].IsMap()) throw std::runtime_error("A player's record has no \"base\"");
  RoomUserData data;
  data.baseData.Deserialize(serialized["base"]);
  data.customData = core.RoomUserCustomDataBuilder();
  // When the game expects a part of its own but the record has none, the object stays as the
  // builder made it.
  if (data.customData && serialized["custom"].IsMap()) data.customData->Deserialize(serialized["custom"]);
  return data;
}

Value RoomUserData::Serialize() const {
  Value serialized = Value::Map({{"base", baseData.Serialize()}});
  if (customData) serialized.Set("custom", customData->Serialize());
  return serialized;
}

std::string RoomUserData::GetSyncedDataKeyForUser(std::string_view userId) {
  return std::string(PlayerCustomDataPrefix).append(userId);
}

std::optional<std::string_view> RoomUserData::UserIdOfKey(std::string_view key) {
  // The prefix alone names nobody: "pcd_" gives nothing, "pcd_42" gives "42". The result is a view
  // into the key and lives no longer than it.
  if (key.size() <= PlayerCustomDataPrefix.size() || !key.starts_with(PlayerCustomDataPrefix)) return std::nullopt;
  return key.substr(PlayerCustomDataPrefix.size());
}

// ---- All players

RoomPlayerGroupData::RoomPlayerGroupData(Core& core, const Value& roomProperties) {
  for (const auto& [key, value] : roomProperties.Entries()) {
    std::optional<std::string_view> userId = RoomUserData::UserIdOfKey(key);
    if (!userId) continue;
    // Logged before it is read, so that a record that throws can be found in the log. The text is
    // cut after 2000 characters.
    Logger::Log("Deserializing player data: {:.2000}", base::WriteJson(value));
    m_players.emplace(*userId, RoomUserData::Deserialize(core, value));
  }
}

// The pointer belongs to this group and ends with it. Null stands for a user without a record.
const RoomUserData* RoomPlayerGroupData::GetUserData(std::string_view userId) const {
  auto player = m_players.find(userId);
  return player == m_players.end() ? nullptr : &player->second;
}

}  // namespace Kalvon::SDK
