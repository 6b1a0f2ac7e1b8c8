#pragma once
// A grid of rows and columns over the rectangle that an object spans in the world's x and y: its place is the lower
// corner and its scale the size.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// A sprite with a collider, which can be hit only while it is valid.
class UnityDeploymentArea : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(Vec2 position, Vec2 scale, bool valid);
  void SetValid(bool valid);

  Colour validColor{0, 1, 0, 1}, invalidColor{1, 0, 0, 1};
};

class UnityPlayfield : public Component {
  DECLARE_FIELDS();

 public:
  void SetGrid(int newRows, int newColumns);
  Vec2 Origin() const { return GetObject().Position(); }
  Vec2 Size() const { return GetObject().WorldScale(); }
  Vec2 TopRightCorner() const { return Origin() + Size(); }
  Vec2 Center() const { return Origin() + Size() / 2.0f; }
  Vec2 CellSize() const { return Size() / Vec2(columns, rows); }
  Vec2 BoundsMin() const { return bounds->Position(); }
  Vec2 BoundsMax() const { return BoundsMin() + Vec2(bounds->WorldScale()); }
  engine::Plane Plane() const;

  Vec3 GetCellPosition(int row, int column) const;  // its lower corner
  Vec3 GetCellCenterPosition(int row, int column) const;
  int ClampRow(int row) const { return std::clamp(row, 0, rows - 1); }
  int ClampColumn(int column) const { return std::clamp(column, 0, columns - 1); }
  int GetRowByFieldPosition(float y, bool calculateRounded) const;
  int GetColumnByFieldPosition(float x, bool calculateRounded) const;
  static int GetSectionByFieldPosition(float position, float startPosition, float sectionSize, bool calculateRounded);
  Vec3 FieldToCellPosition(Vec2 position, bool calculateRounded, bool getCentered) const;
  Vec2 ClampPosition(Vec2 position) const { return glm::clamp(position, Origin(), TopRightCorner()); }
  Vec2 ClampPositionToBounds(Vec2 position) const { return glm::clamp(position, BoundsMin(), BoundsMax()); }

  const std::vector<Ref<UnityDeploymentArea>>& DeploymentAreas() const { return m_deploymentAreas; }
  Object* DeploymentAreasParent() const { return m_deploymentAreasParent.Get(); }
  void SetDeploymentAreasActive(bool active);
  void SetupDeploymentArea(std::size_t index, Vec2 position, Vec2 scale, bool valid);  // in the world
  bool InputOverValidDeploymentArea(Vec2 inputPosition, Object*& hit) const;

  int rows = 1, columns = 1;
  Ref<Object> bounds;  // another rectangle, given the same way

 private:
  void OnWake() override;

  std::vector<Ref<UnityDeploymentArea>> m_deploymentAreas;
  Ref<Object> m_deploymentAreasParent;
};

}  // namespace Kalvon::ZarnVorda
