#pragma once
// Who can be thrown to or take a hand-off: what the quarterback and the play calling ask about the offence's targets.

#include <optional>
#include <span>

#include "sim/rules/list_of_units.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"
#include "sim/units/unit_view.h"

namespace Kalvon::ZarnVorda {

struct OpenReceiverResult {
  EntityRefOf<ZarnUnit> receiver;
  TransferType passType;
  std::int32_t score;  // the lower, the more open
};
using OpenReceivers = FixedList<OpenReceiverResult, 20>;

// Running backs and wide receivers of a team.
ListOfUnits GetCurrentReceivers(Frame& f, EntityRefOf<Team> team, bool unblocked, bool blockersExcluded);
int GetReceiversCountInCurrentSide(Frame& f, FPVector2 position, EntityRefOf<Team> team);
WRFieldState GetReceiverFieldState(Frame& f, FPVector2 position, EntityRefOf<Team> team, const IUnit* card = nullptr);

OpenReceivers GetReceiversCoverageScore(Frame& f, ZarnUnit& quarterback);
OpenReceivers GetLowestScoreReceivers(const OpenReceivers& results);
OpenReceiverResult GetDeepestReceiver(Frame& f, const OpenReceivers& results);  // the first of equally deep ones

// All units of both teams, and cards as if they stood on the field.
class UnitViews {
 public:
  explicit UnitViews(Frame& f, std::span<const IUnit* const> cards = {});
  UnitViews(const UnitViews&) = delete;
  std::span<const IUnit* const> Items() const { return m_all.Items(); }

 private:
  FixedList<UnitView, 40> m_units;
  FixedList<const IUnit*, 48> m_all;
};

enum class FieldSide { Left, Right };

bool IsInHandoffArea(Frame& f, const Coach& coach, FPVector2 position);

bool IsHandoffValidTarget(Frame& f, const IUnit& unit, const ZarnUnit* ballCarrier = nullptr);  // none: the game's
const IUnit* GetAValidHandoffTarget(Frame& f, std::span<const IUnit* const> units, const IUnit& quarterback,
                                    std::optional<FieldSide> side = {});
ZarnUnit* GetAValidHandoffTarget(Frame& f, const ZarnUnit& quarterback, std::optional<FieldSide> side = {});

struct TacklerScores {
  FP left, right;
  const IUnit* validRunningBack;  // one of the given units, or none
};
TacklerScores GetTacklerScoreForFieldSides(Frame& f, std::span<const IUnit* const> units, const IUnit& quarterback);

bool IsAtLineOfScrimmage(Frame& f, const IUnit& unit);  // within one field unit

}  // namespace Kalvon::ZarnVorda
