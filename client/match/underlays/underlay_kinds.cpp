// What each kind of underlay draws. Which archetype gets which is game data. A part pops up when it is switched on.

#include "client/match/stage/conversions.h"
#include "client/match/underlays/underlay.h"
#include "client/match/underlays/underlay_controller.h"
#include "client/match/underlays/unit_ghost.h"
#include "sim/behaviours/blocking_behaviours.h"
#include "sim/host/card_template.h"
#include "sim/positions/route.h"
#include "sim/rules/field_areas.h"
#include "sim/rules/receivers.h"
#include "sim/units/unit_search.h"
#include "sim/units/unit_view.h"

namespace Kalvon::ZarnVorda {
namespace {

// Null while no card is dragged. The signs ask for it in each Step, so they react to a card on the
// move.
const UnitGhost* DraggedGhost() { return ArchetypeUnderlaysController::Instance()->CurrentGhost(); }

bool RunsRoutes(ZarnPosition role) { return role == ZarnPosition::OWideReceiver || role == ZarnPosition::ORunningBack; }

}  // namespace

// Shows its elements while the play is meant for its unit; without m_checkSelf, while it is meant for nobody.
class UnderlayPlayTarget : public UnderlayBase {
  FIELDS(UnderlayPlayTarget, UnderlayBase, m_elementsRoot, m_checkSelf);

  void Step(Frame& f) override {
    UnderlayBase::Step(f);
    const ZarnUnit* target = f.Get(f.GetGameData().GetCoach(f, m_team)->playTargetUnit);
    // A ghost has no unit that the coach could have chosen, so the controller's flag answers for
    // it.
    const bool isTarget = IsGhost() ? ArchetypeUnderlaysController::Instance()->IsGhostPlayTarget()
                                    : target && target->Ref() == m_unitRef;
    // Without m_checkSelf the elements also show when the chosen unit no longer exists, because
    // the lookup then gives null.
    m_elementsRoot->SetActive(m_checkSelf ? isTarget : !target);
  }

  Ref<Object> m_elementsRoot;
  bool m_checkSelf = true;
};

// The pocket, and an arrow to each side on which he has somebody to throw to. The dragged card counts.
class UnderlayQB : public UnderlayBase {
  FIELDS(UnderlayQB, UnderlayBase, m_olLayer, m_receiverLLayer, m_receiverRLayer, m_enableReceiverArrows,
         m_ignoreOLCount);

  void Step(Frame& f) override {
    UnderlayBase::Step(f);
    bool line = m_ignoreOLCount, left = false, right = false;
    // Only linemen and those who run routes matter. A receiver at x = -5 counts for the left, and
    // one at exactly 0 for the right.
    const auto count = [&](ZarnPosition role, FP x) {
      if (role == ZarnPosition::OLine) line = true;
      if (RunsRoutes(role)) (x < 0 ? left : right) = true;
    };
    for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
      const ZarnPosition role = unit.GetAttributes()->Role();
      // Linemen are left out when they are free units, all others while they block, since a
      // blocking back is nobody to throw to.
      const bool leftOut = role == ZarnPosition::OLine ? unit.IsFreeUnit()
                                                       : unit.GetCurrentBehaviourType() == &BlockUnitBehaviour::Class;
      if (unit.team == m_team && !leftOut) count(role, unit.GetXZPosition().x);
    }
    if (const UnitGhost* ghost = DraggedGhost()) {
      count(ghost->Attributes().Role(), ToField(ghost->GetObject().Position()).x);
    }
    // The sign of the team with index 1 is turned half round, so its arrows change sides: a
    // receiver at x = -5 lights that team's right arrow.
    if (m_team.index != 0) std::swap(left, right);
    m_olLayer->SetActive(line);
    m_receiverLLayer->SetActive(m_enableReceiverArrows && left);
    m_receiverRLayer->SetActive(m_enableReceiverArrows && right);
  }

  Ref<Object> m_olLayer, m_receiverLLayer, m_receiverRLayer;
  bool m_enableReceiverArrows = false, m_ignoreOLCount = true;
};

// Tells which arrows belong to one field state. A state without a record shows none.
struct ReceiverAFUAnimationData {
  RECORD(fieldState, directions);
  WRFieldState fieldState = WRFieldState::Lone;
  std::vector<FieldDirection> directions;
};

// The routes that are open from where he stands among the other receivers. Each arrow is named after its direction.
class UnderlayReceiver : public UnderlayBase {
  FIELDS(UnderlayReceiver, UnderlayBase, m_animationStates, m_arrowsRoot);

  void Step(Frame& f) override {
    UnderlayBase::Step(f);
    const UnitGhost* ghost = DraggedGhost();
    ZarnTempUnit dragged(ghost ? ghost->Template().Asset() : nullptr);
    dragged.teamIdx = m_team.index;
    // The ghost's own sign already lies at the right place. The sign of a unit has to ask the
    // ghost, so that the dragged receiver counts among the others.
    if (ghost) dragged.position = IsGhost() ? Place() : ToField(ghost->GetObject().Position());
    const ZarnUnit* unit = f.Get(m_unitRef);
    const WRFieldState state =
        GetReceiverFieldState(f, unit ? unit->GetXZPosition() : Place(), m_team, ghost ? &dragged : nullptr);
    // The arrows are touched only when the state changes. Switching them off and on in each frame
    // would start their pop-up over and over.
    if (std::exchange(m_currentState, state) == state) return;

    for (int arrow = 0; arrow < m_arrowsRoot->ChildCount(); ++arrow) m_arrowsRoot->Child(arrow)->SetActive(false);
    const auto record = std::ranges::find(m_animationStates, state, &ReceiverAFUAnimationData::fieldState);
    if (record == m_animationStates.end()) return;
    for (const FieldDirection direction : record->directions) {
      // The names of the children must match those of the directions; a direction without an arrow
      // is passed over.
      if (Object* arrow = m_arrowsRoot->Child(base::NameOf(direction))) arrow->SetActive(true);
    }
  }

  void TurnOff() override {
    // With no state remembered, the first Step of the next use sets the arrows even if the state
    // is the same as before.
    m_currentState.reset();
    UnderlayBase::TurnOff();
  }

  std::vector<ReceiverAFUAnimationData> m_animationStates;
  Ref<Object> m_arrowsRoot;
  std::optional<WRFieldState> m_currentState;
};

// An arrow to each side, but none over the side line.
class UnderlayWideReceiverPossessionReceiver : public UnderlayBase {
  FIELDS(UnderlayWideReceiverPossessionReceiver, UnderlayBase, rightArrow, leftArrow, margin);

  void Step(Frame& f) override {
    UnderlayBase::Step(f);
    // With a margin of 4.5 and index 0, x = 5 leaves only the left arrow, x = -5 only the right
    // one, and x = 0 both. For the other team the arrows trade places, because its sign is turned
    // half round.
    const float x = unitTex->Position().x;
    (m_team.index == 0 ? rightArrow : leftArrow)->SetActive(x <= margin);
    (m_team.index == 0 ? leftArrow : rightArrow)->SetActive(x > -margin);
  }

  Ref<Object> rightArrow, leftArrow;
  float margin = 4.5f;
};

// An arrow that points at the ball carrier.
class UnderlayPassRusher : public UnderlayBase {
  FIELDS(UnderlayPassRusher, UnderlayBase, m_pivot, m_angleOffset);

  void Step(Frame& f) override {
    UnderlayBase::Step(f);
    const ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f);
    // Without a carrier the arrow keeps its last direction.
    if (!carrier) return;
    const Vec3 way = ToWorld(carrier->GetXZPosition()) - m_pivot->Position();
    // The angle is measured from the z axis towards x: a carrier straight along z gives 0, one
    // along x gives 90, and equal parts of both give 45, before the offset is added.
    m_pivot->SetEuler({90, glm::degrees(std::atan2(way.x, way.z)) + m_angleOffset, 0});
  }

  Ref<Object> m_pivot;
  float m_angleOffset = 0;
};

// The zone that he covers.
class UnderlayZoneDefender : public UnderlayLineRendererBase {
  FIELDS(UnderlayZoneDefender, UnderlayLineRendererBase);

  // Besides giving the centre, this sizes the second mark to the zone. Without a zone the empty
  // result makes the base class hide both mark and line.
  std::optional<FPVector2> Aim(Frame& f, ZarnPosition role) override {
    const FieldArea* area = GetClosestCoverageArea(f, role);
    if (!area) return {};
    const FieldArea::Placed zone = area->GetFieldCenterAndSize(f, m_team, true);
    targetTex->SetLocalScale(Vec3(AsVector2(zone.size), 1));
    return zone.center;
  }
};

// The man whom he covers.
class UnderlayWithTarget : public UnderlayLineRendererBase {
  FIELDS(UnderlayWithTarget, UnderlayLineRendererBase, targetBallCarrierWhenNull);

  // Tries the man found by FindMan first. With targetBallCarrierWhenNull the ball carrier stands
  // in for him; without it only a cornerback has a substitute, the centre of the closest coverage
  // area. An empty result hides the line.
  std::optional<FPVector2> Aim(Frame& f, ZarnPosition role) override {
    const ZarnUnit* man = FindMan(f, role);
    if (!man && targetBallCarrierWhenNull) man = f.GetGameData().GetBallCarrier(f);
    if (man) return man->GetXZPosition();
    if (targetBallCarrierWhenNull || role != ZarnPosition::DCornerback) return {};
    const FieldArea* area = GetClosestCoverageArea(f, role);
    return area ? std::optional(area->GetFieldCenterAndSize(f, m_team).center) : std::nullopt;
  }

  // On the field, a cornerback has his own target, a safety takes the closest opposing running
  // back, and other roles get nobody. A ghost has no unit to ask, so whatever its role it takes
  // the closest opponent who runs routes.
  const ZarnUnit* FindMan(Frame& f, ZarnPosition role) const {
    // The unit can be used without a test, because OnFrame turns the sign off before Step when the
    // unit is gone.
    if (!IsGhost() && role == ZarnPosition::DCornerback) return f.Get(f.Get(m_unitRef)->GetCBTarget(f));
    if (!IsGhost() && role != ZarnPosition::DSafety) return nullptr;
    return FindClosestUnit(f, Place(), [this](const ZarnUnit& other) {
      const ZarnPosition his = other.GetAttributes()->Role();
      return other.team != m_team && (IsGhost() ? RunsRoutes(his) : his == ZarnPosition::ORunningBack);
    });
  }

  bool targetBallCarrierWhenNull = false;
};

}  // namespace Kalvon::ZarnVorda
