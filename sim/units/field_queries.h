#pragma once
// Further questions about the field and its units, for whoever writes a new behaviour. Those that today's rules ask are
// members of PlayField and ZarnUnit.

#include "platform/simulation/vectors.h"
#include "sim/rules/list_of_units.h"

namespace Kalvon::ZarnVorda {

class PlayField;

// ---- The grid. A range of cells holds its last one whole, and both its edges.

int MidRow(const PlayField& field);
FP MidRowZ(const PlayField& field);
int GetRowByRoundedFieldPosition(const PlayField& field, FP z);  // the one that begins nearest
bool IsZInRows(const PlayField& field, FP z, int startRowIdx, int endRowIdx);
bool IsXInColumns(const PlayField& field, FP x, int startColumnIdx, int endColumnIdx);
bool IsPositionInRows(const PlayField& field, FPVector2 position, int startRowIdx, int endRowIdx);
bool IsPositionInColumns(const PlayField& field, FPVector2 position, int startColumnIdx, int endColumnIdx);
FPVector2 GetClosestSideEdgeToPosition(const PlayField& field, FPVector2 position);  // outside the border

// ---- A unit

FP YardsFromLoS(Frame& f, const ZarnUnit& unit);
FP DistanceFromBall(Frame& f, const ZarnUnit& unit);
FPVector2 GetDirectionToBall(Frame& f, const ZarnUnit& unit);
bool IsLookingBall(Frame& f, const ZarnUnit& unit);  // he does not run the way that it flies
bool WasPlayedAfterSnap(Frame& f, const ZarnUnit& unit);
bool WasPlayedAfterDown(Frame& f, const ZarnUnit& unit);
// That contact would cost him more stamina than he has.
bool IsGoingToDie(const ZarnUnit& unit, const ZarnUnit& fromUnit, FP factor);

// Where he would cover the target: in the way of a pass, close to him as his marker, or else level with him sideways.
FPVector2 GetCoverPoint(Frame& f, const ZarnUnit& unit, const ZarnUnit& target, FP markPositionOffset, bool isMarking,
                        bool forceQBMidPoint);

// The others around him who block or are blocked.
ListOfUnits CloseUnitsOnBlockInteraction(Frame& f, const ZarnUnit& unit, FP distance);
// Whether pos1 lies left of pos2. Level with it, the two teams get opposite answers.
bool GetAnimationDirectionBlockInteraction(FPVector2 pos1, const ZarnUnit& unit, FPVector2 pos2);

}  // namespace Kalvon::ZarnVorda
