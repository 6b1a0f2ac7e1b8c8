#pragma once
// A bot's feelings: it answers scores, turnovers, failed passes and tackles with an emoji.

#include <random>

#include "sim/host/hosted_match.h"

namespace Kalvon::ZarnVorda {

struct ZarnBotEmojiData {
  // One emoji for a deed of the bot's team, and one for the same deed of the other. 0 is none.
  struct Reaction {
    std::int32_t self = 0, user = 0;
  };

  Reaction score, fumble, interception, passIncomplete, tackle, tackleLowYards;
  float tackleEmojiChance = 0;      // from 0 to 1
  std::int32_t lowYardsTackle = 0;  // the most yards that count as low

  explicit ZarnBotEmojiData(const base::Value& bot);  // a missing key is an error in the log
};

class BotEmojis : public base::Lifetime {
 public:
  BotEmojis(HostedMatch& match, std::int32_t player, const base::Value& bot, std::uint32_t seed);

 private:
  EntityRefOf<Team> OwnTeam() const;
  void React(ZarnBotEmojiData::Reaction reaction, EntityRefOf<Team> team);
  void React(ZarnBotEmojiData::Reaction reaction, EntityRefOf<ZarnUnit> unit);
  void OnTackle(const EventOnTackle& event);

  HostedMatch& m_match;
  std::int32_t m_player;
  ZarnBotEmojiData m_data;
  std::minstd_rand m_random;
};

}  // namespace Kalvon::ZarnVorda
