/*
 * Turns a player's profile into a keyed value and back, and fills it from the current user or from
 * the bot that plays for him. Serialize and Deserialize must agree on the key names, so a key
 * changed in one has to change in the other.
 */
#include "game/match/zarn_room_user_data.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/bots.h"
#include "sdk/gamedata/favorite_teams.h"
#include "sdk/match/online_bot.h"
#include "sdk/social/clan.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

base::Value ZarnRoomUserData::Serialize() const {
  using base::Value;
  return Value::Map({{"alias", alias},
                     {"skillrating", skillRating},
                     {"experienceLevel", experienceLevel},
                     {"deck", Value::List({deckCards.begin(), deckCards.end()})},
                     {"league", leagueName ? Value(*leagueName) : Value()},
                     {"avatar", avatarSpriteName},
                     {"favTeam", favoriteTeamId}});
}

void ZarnRoomUserData::Deserialize(const base::Value& data) {
  constexpr auto kWarning = base::EOnNotFound::Warning;
  SDK::Read(data, "alias", alias, kWarning);
  SDK::Read(data, "skillrating", skillRating, kWarning);
  SDK::Read(data, "experienceLevel", experienceLevel, kWarning);
  SDK::Read(data, "avatar", avatarSpriteName, kWarning);
  SDK::Read(data, "favTeam", favoriteTeamId, kWarning);
  // Read into a local first, so that a failed read clears an earlier league name instead of
  // leaving it.
  std::string league;
  leagueName = SDK::Read(data, "league", league, kWarning) ? std::optional(league) : std::nullopt;
  // Emptied first, so that a second call replaces the deck and does not add to it.
  deckCards.clear();
  const base::Value deck = SDK::ReadList(data, "deck", kWarning);
  for (const base::Value& card : deck.Items()) deckCards.push_back(base::TextOf(card));
}

void ZarnRoomUserData::FillWithCurrentUserData(SDK::Core& core) {
  // The core must already have a user.
  const SDK::User& user = *core.User();
  const SDK::BotData* bot = core.OnlineBotController().GetBotData();
  alias = user.Alias();
  // The bot lends its rating and level, while alias and avatar stay the user's own.
  skillRating = bot ? bot->skillRating : user.SkillRating();
  experienceLevel = bot ? bot->experienceLevel : user.ExperienceLevel();
  deckCards = user.CurrentDeck().CardNames();
  // A bot without a deck of its own plays the user's, which is already in place.
  if (bot && bot->botDeck) {
    deckCards.clear();
    for (const SDK::BotDeckCardData& card : bot->botDeck->cards) deckCards.push_back(card.cardName);
  }
  if (user.HasClan()) leagueName = user.Clan()->Name();
  avatarSpriteName = user.Avatar();
  favoriteTeamId = m_teams.GetFavoriteTeamId(user.CustomData());
}

}  // namespace Kalvon::ZarnVorda
