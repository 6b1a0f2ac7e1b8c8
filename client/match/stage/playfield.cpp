/*
 * Maps positions in the world's x and y to cells of a grid and back, and manages the deployment
 * areas laid over it. A position is divided into a row and a column, clamped to the grid, and
 * turned into a cell's corner or centre. The areas are gathered on waking, and their common parent
 * serves both to show or hide them and to recognise them under the pointer.
 */
#include "client/match/stage/playfield.h"

#include "client/ui/common/views.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(UnityDeploymentArea, Component, validColor, invalidColor);

// The z of both place and scale is kept, so an area stays at its depth.
void UnityDeploymentArea::Setup(Vec2 position, Vec2 scale, bool valid) {
  GetObject().SetPosition({position, GetObject().Position().z});
  GetObject().SetLocalScale({scale, GetObject().LocalScale().z});
  SetValid(valid);
}

void UnityDeploymentArea::SetValid(bool valid) {
  Ref(GetObject().Get<engine::SpriteRenderer>())->colour = valid ? validColor : invalidColor;
  // With its collider off, an invalid area is not hit by the ray in InputOverValidDeploymentArea.
  Ref(GetObject().Get<engine::AreaCollider>())->SetEnabled(valid);
}

DEFINE_FIELDS(UnityPlayfield, Component, rows, columns, bounds);

void UnityPlayfield::OnWake() {
  for (auto* area : GetObject().GetAllBelow<UnityDeploymentArea>(true)) m_deploymentAreas.push_back(area);
  // The first area's parent stands for all of them; without areas it stays null.
  if (!m_deploymentAreas.empty()) m_deploymentAreasParent = m_deploymentAreas.front()->GetObject().Parent();
}

void UnityPlayfield::SetGrid(int newRows, int newColumns) {
  rows = newRows;
  columns = newColumns;
}

engine::Plane UnityPlayfield::Plane() const {
  const Vec3 normal = -GetObject().Forward();
  // The plane is normal · p + d = 0. Facing (0, 0, 1) at z = 5, the normal is (0, 0, -1) and d is
  // 5.
  return {normal, -glm::dot(normal, GetObject().Position())};
}

Vec3 UnityPlayfield::GetCellPosition(int row, int column) const {
  // Columns run along x and rows along y, hence the swapped order. With origin (0, 0), size (8,
  // 4), 2 rows and 4 columns, a cell is (2, 2): row 1, column 3 starts at (6, 2) and has its
  // centre at (7, 3). Nothing is clamped here.
  return {Origin() + CellSize() * Vec2(column, row), GetObject().Position().z};
}

Vec3 UnityPlayfield::GetCellCenterPosition(int row, int column) const {
  return GetCellPosition(row, column) + Vec3(CellSize() / 2.0f, 0);
}

int UnityPlayfield::GetRowByFieldPosition(float y, bool calculateRounded) const {
  return GetSectionByFieldPosition(y, Origin().y, CellSize().y, calculateRounded);
}

int UnityPlayfield::GetColumnByFieldPosition(float x, bool calculateRounded) const {
  return GetSectionByFieldPosition(x, Origin().x, CellSize().x, calculateRounded);
}

// A place a hair below a border counts as beyond it.
int UnityPlayfield::GetSectionByFieldPosition(float position, float startPosition, float sectionSize,
                                              bool calculateRounded) {
  const float sections = (position - startPosition) / sectionSize;
  // Halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4.
  if (calculateRounded) return engine::RoundHalfToEven(sections);
  // The cast cuts towards zero, so -0.4 gives section 0, not -1. Float error can turn a border at
  // 3 into 2.9999999; the comparison below lifts that to 3.
  const int whole = static_cast<int>(sections);
  return engine::Approximately(sections, static_cast<float>(whole + 1)) ? whole + 1 : whole;
}

Vec3 UnityPlayfield::FieldToCellPosition(Vec2 position, bool calculateRounded, bool getCentered) const {
  // Clamped because a position outside, or one rounded up at the far edge, gives an index beyond
  // the grid: with 4 columns, 3.7 rounds to 4 and becomes 3.
  const int row = ClampRow(GetRowByFieldPosition(position.y, calculateRounded));
  const int column = ClampColumn(GetColumnByFieldPosition(position.x, calculateRounded));
  return getCentered ? GetCellCenterPosition(row, column) : GetCellPosition(row, column);
}

void UnityPlayfield::SetDeploymentAreasActive(bool active) { SetShown(m_deploymentAreasParent, active); }

void UnityPlayfield::SetupDeploymentArea(std::size_t index, Vec2 position, Vec2 scale, bool valid) {
  // An index beyond the gathered areas throws.
  UnityDeploymentArea& area = *m_deploymentAreas.at(index);
  // While the area has no parent its local scale is its world scale, so the numbers given to Setup
  // count in the world.
  area.GetObject().SetParent(nullptr);
  area.Setup(position, scale, valid);
  area.GetObject().SetParent(m_deploymentAreasParent);
}

bool UnityPlayfield::InputOverValidDeploymentArea(Vec2 inputPosition, Object*& hit) const {
  const engine::Camera* camera = engine::MainCamera();
  const engine::AreaCollider* collider = camera ? CastAgainstColliders(camera->ScreenRay(inputPosition)) : nullptr;
  // Filled with whatever was hit, even when the answer is false because the object is no
  // deployment area.
  hit = collider ? &collider->GetObject() : nullptr;
  return hit && m_deploymentAreasParent && hit->Parent() == m_deploymentAreasParent.Get();
}

}  // namespace Kalvon::ZarnVorda
