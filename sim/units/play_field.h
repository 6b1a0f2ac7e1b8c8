#pragma once
// The field: a grid of square cells around the origin. Columns run along x from side line to side line, rows along y
// from end zone to end zone (the z of a 3D position).

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class PlayField : public AssetOf<PlayField> {
 public:
  PlayField(int rows, int columns, int nodeSize);

  const FPVector2 Center{};
  const int NodeSize;
  const int Columns;
  const int Rows;

  // ---- The whole grid

  FPVector2 Size() const { return {FP(Columns * NodeSize), FP(Rows * NodeSize)}; }
  FPVector2 HalfSize() const { return Size() * FP_0_50; }
  FPVector2 BottomLeftCorner() const { return Center - HalfSize(); }
  FPVector2 TopRightCorner() const { return Center + HalfSize(); }
  FP HalfNodeSize() const { return FP(NodeSize) * FP_0_50; }
  int MidColumn() const { return Columns / 2; }
  FP MidColumnX() const { return GetXPosition(MidColumn()); }

  FP GetXPosition(int column) const;  // of the cell's edge, also for a column outside
  FP GetZPosition(int row) const;
  FPVector2 GetCellPosition(int row, int column) const;
  FPVector2 GetCellCenterPosition(int row, int column) const;

  int GetColumnByFieldPosition(FP x) const;
  int GetRowByFieldPosition(FP z) const;
  FPVector2 FieldToCellCenterPosition(FPVector2 position) const;

  int ClampRow(int row) const;
  int ClampColumn(int column) const;
  FP ClampXPosition(FP x) const;
  FP ClampZPosition(FP z) const;
  FPVector2 ClampPosition(FPVector2 position) const;

  // Measured from the origin in whole cells: with an odd number of them the outer half of the last one is out.
  bool IsOutOfBounds(FPVector2 position, FP borderSize = 0) const;
  bool IsOutOfBounds(FPVector3 position, FP borderSize = 0) const {
    return IsOutOfBounds(Ground(position), borderSize);
  }

  // ---- Without the border around the field, and without the end zones

  FPVector2 GetSizeWithoutBorders(Frame& f) const;
  FPVector2 GetSizeWithoutBordersAndEndZones(Frame& f) const;
  FPVector2 GetMin(Frame& f) const;
  FPVector2 GetMax(Frame& f) const;
  FPVector2 GetMinWithoutEndZone(Frame& f) const;
  FPVector2 GetMaxWithoutEndZone(Frame& f) const;
  bool FieldWithoutBordersContainsPoint(Frame& f, FPVector2 point) const;
  FPVector2 GetClosestEdgeWithoutBorder(Frame& f, FPVector2 position) const;
  FPVector2 ClampPosition(Frame& f, FPVector2 position, FP xOffset = 0, FP yOffset = 0) const;  // offsets widen it
  bool IsOutOfBounds(Frame& f, FPVector2 position) const;
  FPVector2 GetSidelinesX(Frame& f) const;  // x of the left and of the right side line
};

// A unit and how far it is from something: what candidates are sorted by.
struct PlayerAIDistance {
  EntityRefOf<ZarnUnit> unitRef{};
  FP distance;

  static PlayerAIDistance Between(const ZarnUnit* unit,
                                  const ZarnUnit* target);  // the empty one when either is missing

  // For SortStable, so that of two units at the same distance the first stays first.
  friend bool operator<(const PlayerAIDistance& a, const PlayerAIDistance& b) { return a.distance < b.distance; }
};

}  // namespace Kalvon::ZarnVorda
