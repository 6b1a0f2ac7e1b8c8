// Words on the field: a bubble where something has happened, and the number of the down beside the line of scrimmage.

#include "client/match/hud/field_labels.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/field_rotator.h"
#include "client/match/stage/quantum_helper.h"
#include "client/ui/text/zarn_loc.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// The term completes the translation key; an empty one, as for a type without a case, means that
// no bubble is shown.
struct NoticeKind {
  std::string_view term;
  float seconds;
  bool small = false;
};

// Draws the term of an incomplete pass at random, so two calls for one event may differ: call it
// once and keep the result.
NoticeKind NoticeKindOf(MatchNotificationType type) {
  static constexpr std::string_view kIncomplete[] = {"missedCatch", "droppedPass", "incompletePass"};
  switch (type) {
    using enum MatchNotificationType;
    case Interception:
      return {"interception", 3};
    case PassIncomplete:
      return {kIncomplete[engine::RandomInt(0, 3)], 2};
    case ThrownAway:
      return {"thrownAway", 2};
    case OutStrengthDefender:
      return {"pancake", 1, true};
    case OutStrengthOffender:
      return {"breakThrough", 1, true};
    case QBRollOut:
      return {"rollOut", 1};
    case QBTuckAndRun:
      return {"tuckAndRun", 1};
    case QBPressuredPass:
      return {"pressuredPass", 1};
    case Fumble:
      return {"fumble", 1};
    case TurnOver:
      return {"turnOver", 3};
    case KnockDown:
      return {"knockDown", 1};
  }
  return {"", 0};
}

}  // namespace

class MatchNotificationUI : public Component {
  FIELDS(MatchNotificationUI, Component, m_animator, m_text, m_rotationPivot, m_circleContainer);

 public:
  // The object must already stand at its place, since the pivot's position is worked out here,
  // once, from the object's own. Show therefore sets the position before it calls this.
  void ActivateMatchNotification(std::string text, float duration, bool showCircle) {
    m_text->text = std::move(text);
    m_duration = duration;
    m_circleContainer->SetActive(showCircle);
    m_rotationPivot->SetPosition(InFrontOfUnits(GetObject().Position()));
    FaceCamera(*m_rotationPivot);
  }

 private:
  // The next play ends it too.
  void OnLateFrame() override {
    const ZarnGameData* data = QuantumHelper::GameData();
    if (!data) return;
    m_duration -= engine::Time().step;
    // A bubble of 3 seconds goes earlier if the phase returns to Setup, and one raised during
    // Setup goes at its first late frame.
    if (m_duration > 0 && data->currentState.gamePhase != GamePhase::Setup) return;
    // Ends these calls, so the trigger and the destruction happen once; the object then has one
    // second left for its stop animation.
    SetEnabled(false);
    m_animator->SetTrigger("stop");
    engine::Destroy(GetObject(), 1);
  }

  Ref<engine::Animator> m_animator;
  Ref<Text> m_text;
  Ref<Object> m_rotationPivot, m_circleContainer;
  float m_duration = 0;
};

class MatchNotificationsUIManager : public Component {
  FIELDS(MatchNotificationsUIManager, Component, m_notificationPrefab, m_notificationLeftPrefab,
         m_notificationRightPrefab, m_smallNotificationPrefab);

  static constexpr float kNearSideLine = 5;

  void OnStart() override {
    EventMatchNotification::OnRaised.Add(*this, [this](const EventMatchNotification& event) { Show(event); });
  }

  void Show(const EventMatchNotification& event) {
    const NoticeKind kind = NoticeKindOf(event.matchNotificationType);
    if (kind.term.empty()) return;
    const Vec3 place = ToWorld(event.position);
    // The side is judged as the player sees it: a place at x = -8 counts as 8 for the second team
    // and gets the right-hand prefab. From -5 to 5, ends included, the middle one serves.
    const float x = OffsetAsSeen(place).x;
    const Ref<Object>& prefab = kind.small           ? m_smallNotificationPrefab
                                : x < -kNearSideLine ? m_notificationLeftPrefab
                                : x > kNearSideLine  ? m_notificationRightPrefab
                                                     : m_notificationPrefab;
    Object& bubble = CreateFieldLabel(*prefab);
    bubble.SetPosition(place);
    bubble.Get<MatchNotificationUI>()->ActivateMatchNotification(
        ZarnLoc::GetTranslationOrDefault(fmt::format("InGame/inGame_{}", kind.term)), kind.seconds, event.showCircle);
  }

  Ref<Object> m_notificationPrefab, m_notificationLeftPrefab, m_notificationRightPrefab, m_smallNotificationPrefab;
};

// It takes the place of one of the line's two end markers, and grows with every down.
class LineOfScrimmageNotifications : public Component {
  FIELDS(LineOfScrimmageNotifications, Component, m_localTeamPosition, m_remoteTeamPosition, m_pivot, m_counter,
         m_animator, m_animatorGlowBoolKey);

  static constexpr float kHiddenScale = 0.03f, kGrowthPerDown = 0.05f;

  // Subscribes anew each time, and OnDisable ends it, so a disabled component hears no phase. The
  // pivot goes back to the hidden scale without a tween, ready to pop up at the next down.
  void OnEnable() override {
    m_onPhase = EventShowPlayPhaseUI::OnRaised.Add([this](const EventShowPlayPhaseUI& event) { Show(event.message); });
    m_pivot->SetLocalScale(Vec3(kHiddenScale));
    m_pivotIsVisible = false;
  }
  void OnDisable() override { m_onPhase.End(); }

  Object& Marker() const {
    return *(FieldOpponentRotator::IsFieldRotated() ? m_remoteTeamPosition : m_localTeamPosition);
  }

  void Show(PlayPhaseMessage message) {
    // Set before the return below, so that a message other than Down4 also takes the glow away.
    m_animator->SetBool(m_animatorGlowBoolKey, message == PlayPhaseMessage::Down4);
    if (message < PlayPhaseMessage::Down1 || message > PlayPhaseMessage::Down4) return SetPivotVisibility(false);
    // Needs Down1 to Down4 to be consecutive. Down3 gives 2 earlier downs, the text 3 and a scale
    // of 1 + 2 * 0.05 = 1.1; a counter that was hidden pops up at scale 1 instead.
    const int earlierDowns = static_cast<int>(message) - static_cast<int>(PlayPhaseMessage::Down1);
    m_counter->text = std::to_string(earlierDowns + 1);
    if (!m_pivotIsVisible) return SetPivotVisibility(true);
    engine::KillTweens(*m_pivot);
    engine::ScaleTo(*m_pivot, Vec3(1 + static_cast<float>(earlierDowns) * kGrowthPerDown), 0.3f)
        .SetEase(engine::Ease::InOutElastic);
  }

  // Counter and marker take turns: as one pops up, the other shrinks to 0.03, and neither is
  // switched off. The marker is read at this moment, so the counter takes its current place and
  // turn.
  void SetPivotVisibility(bool visible) {
    m_pivotIsVisible = visible;
    m_pivot->SetPosition(Marker().Position());
    m_pivot->SetRotation(Marker().Rotation());
    Pop(*m_pivot, visible);
    Pop(Marker(), !visible);
  }

  static void Pop(Object& object, bool shown) {
    // An earlier pop, or the growth from Show, would otherwise go on pulling the same scale to
    // another size.
    engine::KillTweens(object);
    engine::ScaleTo(object, Vec3(shown ? 1 : kHiddenScale), 0.2f)
        .SetEase(shown ? engine::Ease::InElastic : engine::Ease::OutElastic);
  }

  Ref<Object> m_localTeamPosition, m_remoteTeamPosition, m_pivot;
  Ref<Text> m_counter;
  Ref<engine::Animator> m_animator;
  std::string m_animatorGlowBoolKey = "Glow";
  bool m_pivotIsVisible = false;
  base::Subscription m_onPhase;
};

}  // namespace Kalvon::ZarnVorda
