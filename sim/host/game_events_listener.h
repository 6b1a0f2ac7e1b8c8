#pragma once
// Counts what each card does in a match: tackles, yards, touchdowns and so on.

#include <string>
#include <string_view>
#include <vector>

#include "sim/host/hosted_match.h"

namespace Kalvon::ZarnVorda {

// A member of a team, as the simulation numbers them: by the place of the team, and by his place in it.
struct MemberPlace {
  std::uint8_t team, member;
};

// Where the counts are kept and added up.
class MatchStatistics {
 public:
  virtual ~MatchStatistics() = default;
  virtual void CollectUnitStat(MemberPlace member, std::string_view card, std::string_view stat,
                               std::int32_t value) = 0;
  virtual void CollectCardStat(MemberPlace member, std::string_view card, std::string_view stat,
                               std::int32_t value) = 0;
};

// A unit's deeds go to the card that brought it, and to the player who played that card.
class GameEventsListener {
 public:
  GameEventsListener(MatchGame& game, MatchStatistics& statistics);

  // After a connection loss the match goes on in another game.
  void Init(MatchGame& game);
  void Destroy();

  Event<MemberPlace, std::string_view, std::string_view, std::int32_t> OnUnitStatUpdate;  // card, stat, value
  Event<MemberPlace, std::string_view, std::int32_t> OnCardStatUpdate;                    // stat, value

 private:
  using Unit = EntityRefOf<ZarnUnit>;

  template <class E, class Handle>
  void On(Handle handle);

  void Collect(Frame& f, Unit unit, std::string_view stat, std::int32_t value = 1);
  void Collect(Frame& f, const EntityAssetRef& unit, std::string_view stat, std::int32_t value = 1);
  void CollectTouchdown(Frame& f, Unit scorer, GamePhase mainPhase);
  void CollectYards(Frame& f, GamePhase mainPhase);
  void CollectRunYards(Frame& f, const ZarnUnit& runner, GamePhase mainPhase, FP end);
  void CollectPassYards(Frame& f, const ZarnUnit& runner, FP end);
  void CollectCard(Frame& f, const EventPlayCard& event);
  void AnnounceScore(Frame& f, const EventOnScore& event);

  MatchGame* m_game = nullptr;
  MatchStatistics& m_statistics;
  std::vector<base::Subscription> m_subscriptions;
};

}  // namespace Kalvon::ZarnVorda
