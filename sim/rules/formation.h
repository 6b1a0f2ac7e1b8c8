#pragma once
// Who stands where in a team's formation before the snap. A scratch copy of the team: players can join it to see what
// would happen, and whoever likes the result carries it out.

#include <optional>

#include "sim/rules/coach.h"

namespace Kalvon::ZarnVorda {

class Formation {
 public:
  struct Player {
    EntityRefOf<ZarnUnit> unit;  // none for one who is only being thought of
    ZarnPosition role;
    FP x;  // where he was dropped: he gets a place on that side
    bool isFreeUnit;
    int orderPlayed;
    FPVector2 place;
    bool isPlaced;
    bool leaves;  // a stand-in whose part a real player has taken
  };
  using Players = FixedList<Player, 32>;

  // The team as it stands, without units that are exhausted and without `except`.
  Formation(Frame& f, const Coach& coach, const ZarnUnit* except = nullptr);

  static Player PlayerFor(const ZarnUnit& unit);

  void ChooseBallCarrierAndSnapper();
  void PlaceEverybody();  // carrier and snapper first, then the others in the order in which they came

  // The newcomer takes the part of ball carrier or snapper when he may try and his role comes first; else a free place.
  int Join(Player newcomer, bool tryBallCarrier, bool tryBallSnapper);

  const Players& GetPlayers() const { return m_players; }
  const Player* BallCarrier() const { return m_carrier < 0 ? nullptr : &m_players[m_carrier]; }
  const Player* BallSnapper() const { return m_snapper < 0 ? nullptr : &m_players[m_snapper]; }

 private:
  FPVector2 TakePoint(ZarnPosition role, FP x) const;
  bool IsFree(FPVector2 point) const;
  int FirstBy(std::span<const ZarnPosition> priority, int except) const;
  void TakePart(int newcomer, int& part, FPVector2 place);
  void Place(int player, FPVector2 place);

  Frame& m_f;
  const Coach& m_coach;
  Players m_players;
  int m_carrier = -1, m_snapper = -1;
};

// Whether a role stands before the present one in a list of priorities; nobody counts as last.
bool ComesFirst(std::span<const ZarnPosition> priority, ZarnPosition role, std::optional<ZarnPosition> present);

}  // namespace Kalvon::ZarnVorda
