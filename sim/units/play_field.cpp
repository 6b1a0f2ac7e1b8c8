/*
 * Converts between cells and positions of the field and answers questions about its bounds.
 * Everything is derived from the two corners, which follow from the number of cells and their
 * size. Going from cell to position accepts indices outside the grid, while going back clamps to
 * the nearest cell. The methods that take a Frame mostly read the border and end zones from the
 * match data and shrink the grid by them.
 */
#include "sim/units/play_field.h"

#include <algorithm>

#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"
#include "sim/units/field_queries.h"

namespace Kalvon::ZarnVorda {
namespace {

FP BorderSize(Frame& f, const PlayField& field) {
  // The match data counts in cells, so a border of 2 cells of size 3 is 6 wide.
  return FP(f.GetGameData().matchData->fieldBorderCellSize * field.NodeSize);
}

FP BorderAndEndZoneSize(Frame& f, const PlayField& field) {
  const ZarnMatchData& data = *f.GetGameData().matchData.Get();
  // The end zone lies inside the border, so both are added: 1 and 4 cells of size 2 make 10.
  return FP((data.fieldBorderCellSize + data.endZoneRows) * field.NodeSize);
}

}  // namespace

PlayField::PlayField(int rows, int columns, int nodeSize) : NodeSize(nodeSize), Columns(columns), Rows(rows) {
  guid = "Playfield";
}

// With 10 columns of size 2 the grid begins at -10 and column 3 at -4. Column 10 gives 10, the far
// edge, which the range checks below rely on.
FP PlayField::GetXPosition(int column) const { return BottomLeftCorner().x + FP(column * NodeSize); }
FP PlayField::GetZPosition(int row) const { return BottomLeftCorner().y + FP(row * NodeSize); }
FPVector2 PlayField::GetCellPosition(int row, int column) const { return {GetXPosition(column), GetZPosition(row)}; }

FPVector2 PlayField::GetCellCenterPosition(int row, int column) const {
  return GetCellPosition(row, column) + FPVector2{HalfNodeSize(), HalfNodeSize()};
}

int PlayField::GetColumnByFieldPosition(FP x) const {
  // In that grid x = -3.5 gives 6.5 / 2 = 3.25 and so column 3. The far edge itself would be
  // column 10 and is clamped to 9.
  return ClampColumn(Floor((x - BottomLeftCorner().x) / FP(NodeSize)));
}
int PlayField::GetRowByFieldPosition(FP z) const { return ClampRow(Floor((z - BottomLeftCorner().y) / FP(NodeSize))); }

FPVector2 PlayField::FieldToCellCenterPosition(FPVector2 position) const {
  // A position outside the grid snaps to the centre of the nearest cell at the edge.
  return GetCellCenterPosition(GetRowByFieldPosition(position.y), GetColumnByFieldPosition(position.x));
}

int PlayField::ClampRow(int row) const { return std::max(0, std::min(row, Rows - 1)); }
int PlayField::ClampColumn(int column) const { return std::max(0, std::min(column, Columns - 1)); }
FP PlayField::ClampXPosition(FP x) const { return Clamp(x, BottomLeftCorner().x, TopRightCorner().x); }
FP PlayField::ClampZPosition(FP z) const { return Clamp(z, BottomLeftCorner().y, TopRightCorner().y); }

FPVector2 PlayField::ClampPosition(FPVector2 position) const {
  return {ClampXPosition(position.x), ClampZPosition(position.y)};
}

bool PlayField::IsOutOfBounds(FPVector2 position, FP borderSize) const {
  // The border is counted in cells here, not as a distance: 10 columns of size 2 with a border of
  // 1 give (5 - 1) * 2 = 8. A position exactly on that limit is still in.
  FP halfWidth = (FP(Columns / 2) - borderSize) * FP(NodeSize);
  FP halfLength = (FP(Rows / 2) - borderSize) * FP(NodeSize);
  return Abs(position.x) > halfWidth || Abs(position.y) > halfLength;
}

FPVector2 PlayField::GetMin(Frame& f) const {
  FP border = BorderSize(f, *this);
  return BottomLeftCorner() + FPVector2{border, border};
}

FPVector2 PlayField::GetMax(Frame& f) const {
  FP border = BorderSize(f, *this);
  return TopRightCorner() - FPVector2{border, border};
}

FPVector2 PlayField::GetMinWithoutEndZone(Frame& f) const {
  // End zones take up rows only, so x loses just the border.
  return BottomLeftCorner() + FPVector2{BorderSize(f, *this), BorderAndEndZoneSize(f, *this)};
}

FPVector2 PlayField::GetMaxWithoutEndZone(Frame& f) const {
  return TopRightCorner() - FPVector2{BorderSize(f, *this), BorderAndEndZoneSize(f, *this)};
}

FPVector2 PlayField::GetSizeWithoutBorders(Frame& f) const { return GetMax(f) - GetMin(f); }
FPVector2 PlayField::GetSizeWithoutBordersAndEndZones(Frame& f) const {
  return GetMaxWithoutEndZone(f) - GetMinWithoutEndZone(f);
}

bool PlayField::FieldWithoutBordersContainsPoint(Frame& f, FPVector2 point) const {
  // Half the size around the centre is enough, because the border is equally wide on all sides.
  FPVector2 half = GetSizeWithoutBorders(f) * FP_0_50;
  return Abs(point.x - Center.x) <= half.x && Abs(point.y - Center.y) <= half.y;
}

FPVector2 PlayField::GetClosestEdgeWithoutBorder(Frame& f, FPVector2 position) const {
  // Only x moves to the edge; y is returned as it came, even beyond the field. A position in the
  // middle goes to the right.
  return {position.x < Center.x ? GetMin(f).x : GetMax(f).x, position.y};
}

FPVector2 PlayField::ClampPosition(Frame& f, FPVector2 position, FP xOffset, FP yOffset) const {
  FPVector2 offset{xOffset, yOffset};
  // Limits of -8 and 8 with an offset of 1 become -9 and 9. A negative offset narrows them and
  // must not make them cross.
  FPVector2 min = GetMin(f) - offset;
  FPVector2 max = GetMax(f) + offset;
  return {Clamp(position.x, min.x, max.x), Clamp(position.y, min.y, max.y)};
}

bool PlayField::IsOutOfBounds(Frame& f, FPVector2 position) const {
  // Passed on in cells, as the other overload expects, and not turned into a distance by
  // BorderSize.
  return IsOutOfBounds(position, f.GetGameData().matchData->fieldBorderCellSize);
}

// These are the outer edges of the grid, with the border still inside them.
FPVector2 PlayField::GetSidelinesX(Frame&) const { return {BottomLeftCorner().x, TopRightCorner().x}; }

PlayerAIDistance PlayerAIDistance::Between(const ZarnUnit* unit, const ZarnUnit* target) {
  if (!unit || !target) return {};
  return {unit->Ref(), Distance(unit->GetXZPosition(), target->GetXZPosition())};
}

// With 10 rows this is row 5, which begins at the centre. With 11 rows of size 2 it is row 5 too,
// but begins at -1.
int MidRow(const PlayField& field) { return field.Rows / 2; }
FP MidRowZ(const PlayField& field) { return field.GetZPosition(MidRow(field)); }

int GetRowByRoundedFieldPosition(const PlayField& field, FP z) {
  // With 10 rows of size 2, z = -2.5 gives 3.75 and rounds to row 4, where GetRowByFieldPosition
  // would answer 3.
  return field.ClampRow(Round((z - field.BottomLeftCorner().y) / FP(field.NodeSize)));
}

bool IsZInRows(const PlayField& field, FP z, int startRowIdx, int endRowIdx) {
  // The start of the row after the last is the last one's far edge. Neighbouring ranges share that
  // edge, so a z on it is in both.
  return field.GetZPosition(startRowIdx) <= z && z <= field.GetZPosition(endRowIdx + 1);
}
bool IsXInColumns(const PlayField& field, FP x, int startColumnIdx, int endColumnIdx) {
  return field.GetXPosition(startColumnIdx) <= x && x <= field.GetXPosition(endColumnIdx + 1);
}
bool IsPositionInRows(const PlayField& field, FPVector2 position, int startRowIdx, int endRowIdx) {
  // The position must also lie within the width of the grid; the row alone is not enough.
  return IsZInRows(field, position.y, startRowIdx, endRowIdx) && IsXInColumns(field, position.x, 0, field.Columns - 1);
}
bool IsPositionInColumns(const PlayField& field, FPVector2 position, int startColumnIdx, int endColumnIdx) {
  return IsXInColumns(field, position.x, startColumnIdx, endColumnIdx) &&
         IsZInRows(field, position.y, 0, field.Rows - 1);
}

FPVector2 GetClosestSideEdgeToPosition(const PlayField& field, FPVector2 position) {
  // Uses the corners of the whole grid, unlike GetClosestEdgeWithoutBorder, which stops at the
  // inner side of the border.
  return {(position.x < field.Center.x ? field.BottomLeftCorner() : field.TopRightCorner()).x, position.y};
}

}  // namespace Kalvon::ZarnVorda
