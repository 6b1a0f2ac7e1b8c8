#pragma once
// The game's part of what a player says about himself to his opponent, in the room and on his matchmaking ticket.

#include <vector>

#include "sdk/match/room_user_data.h"

namespace Kalvon::ZarnVorda {

class FavoriteTeamData;

class ZarnRoomUserData : public SDK::IRoomUserData {
 public:
  explicit ZarnRoomUserData(FavoriteTeamData& teams) : m_teams(teams) {}

  std::string alias;
  std::int32_t skillRating = 0;  // this and the next two are the online bot's while it plays
  std::int32_t experienceLevel = 0;
  std::vector<std::string> deckCards;
  std::optional<std::string> leagueName;
  std::string avatarSpriteName;
  std::string favoriteTeamId;

  base::Value Serialize() const override;
  void Deserialize(const base::Value& data) override;  // a missing key is a warning
  void FillWithCurrentUserData(SDK::Core& core) override;

 private:
  FavoriteTeamData& m_teams;
};

}  // namespace Kalvon::ZarnVorda
