// A panel that slides in to show the card that the opponent has just played, one card after the other.

#include <deque>

#include "client/match/hud/unit_info_panel.h"
#include "client/match/stage/quantum_helper.h"
#include "sim/schema/events.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {

// Deployments fill m_unitQueue and a single routine empties it, so cards that come in quick
// succession wait their turn. With three steps of one second, a second card begins to slide in 3
// seconds after the first.
class ZarnInGamePlayedUnitNotifications : public Component {
  FIELDS(ZarnInGamePlayedUnitNotifications, Component, m_body, m_slide, m_showEase, m_hideEase);

  static constexpr float kStepSeconds = 1;  // in, stay, out

  void OnEnable() override {
    m_deployed =
        EventUnitDeployed::OnRaised.Add([this](const EventUnitDeployed& event) { OnUnitDeployed(event.unit); });
  }
  void OnDisable() override {
    m_deployed.End();
    m_unitQueue.clear();
  }

  void OnUnitDeployed(EntityRefOf<ZarnUnit> unitRef) {
    const ZarnCardTemplate* card = GameUnitInfoUI::CardOf(unitRef);
    const ZarnUnit* unit = QuantumHelper::FindUnit(unitRef);
    if (!card || !unit->HasATeam() || QuantumHelper::IsLocalTeam(unit->team)) return;
    // Keeps the card and not the unit, which may have left the field before its turn comes.
    m_unitQueue.push_back(card);
    // A routine already running finds the new card at its next loop test; a second one would move
    // the same panel.
    if (!m_announcing) m_announcing = Run(AnnounceAll());
  }

  Routine AnnounceAll() {
    for (; !m_unitQueue.empty(); m_unitQueue.pop_front()) {
      // The card changes while the panel is out of sight, and stays at the front of the queue
      // until the panel has slid out again.
      m_body->SetCard(m_unitQueue.front());
      co_await engine::AnchorTo(*m_body->GetRect(), m_slide, kStepSeconds).SetEase(m_showEase);
      co_await engine::Seconds{kStepSeconds};
      co_await engine::AnchorTo(*m_body->GetRect(), Vec2(0), kStepSeconds).SetEase(m_hideEase);
    }
    m_body->SetActive(false);
  }

  Ref<GameUnitInfoUI> m_body;  // out of sight at 0 0
  Vec2 m_slide{0};             // where it is shown
  engine::Ease m_showEase = engine::Ease::OutExpo, m_hideEase = engine::Ease::InExpo;

  std::deque<const ZarnCardTemplate*> m_unitQueue;
  engine::RoutineHandle m_announcing;
  base::Subscription m_deployed;
};

}  // namespace Kalvon::ZarnVorda
