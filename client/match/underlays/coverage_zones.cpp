// The zones that the player's defence can cover, while he holds a card over the field before the snap.

#include "client/match/hud/match_helpers.h"
#include "client/match/stage/conversions.h"
#include "client/match/underlays/with_hand.h"
#include "client/ui/common/views.h"
#include "sim/schema/match_flow_events.h"

namespace Kalvon::ZarnVorda {

// Shows the local team's zones while two things hold at once: the hand previews a card, and the
// phase is not past PreSnap. Each event stores its own half of that condition and then calls
// UpdateVisibility, so their order does not matter.
class UICoverageZone : public Component {
  FIELDS(UICoverageZone, Component, m_areaPrefab);

  void OnStart() override {
    EventSetupCoverageZone::OnRaised.Add(*this, [this](const auto& event) { SetupCoverageZone(event); });
    EventPhaseChange::OnRaised.Add(*this, [this](const EventPhaseChange& event) {
      // Relies on the order of the enum: a phase after PreSnap hides the zones even if the preview
      // is still on.
      m_verifiedPhase = event.phase <= GamePhase::PreSnap;
      UpdateVisibility();
    });
    WithHand(*this, [this](CardSelectorUI& hand) {
      hand.EventShowPreview.Add(*this, [this](const SDK::CardTemplate*, Vec3) { SetPreview(true); });
      hand.EventHidePreview.Add(*this, [this] { SetPreview(false); });
    });
  }

  void SetupCoverageZone(const EventSetupCoverageZone& event) {
    if (!MatchHelpers::IsLocalTeam(event.teamIdx)) return;
    if (event.areaCount != m_areas.size()) {
      // The exchange empties the list before the copying starts. Going from two zones to three
      // therefore destroys both old ones and makes three new, while an equal count reuses the
      // objects.
      for (const Ref<Object>& area : std::exchange(m_areas, {})) engine::Destroy(*area);
      while (m_areas.size() < event.areaCount) {
        m_areas.emplace_back(engine::Copy(*m_areaPrefab, m_areaPrefab->Parent()));
      }
    }
    // The event has three fixed slots; TrySetupArea ignores those at or beyond areaCount.
    TrySetupArea(0, event.areaCenter1, event.areaSize1);
    TrySetupArea(1, event.areaCenter2, event.areaSize2);
    TrySetupArea(2, event.areaCenter3, event.areaSize3);
  }

  void TrySetupArea(std::size_t index, FPVector2 centre, FPVector2 size) {
    if (index >= m_areas.size()) return;
    m_areas[index]->SetLocalPosition(Vec3(AsVector2(centre), 0));
    m_areas[index]->SetLocalScale(Vec3(AsVector2(size), 1));
  }

  void SetPreview(bool shown) {
    m_showPreview = shown;
    UpdateVisibility();
  }

  void UpdateVisibility() { SetShown(m_areas, m_showPreview && m_verifiedPhase); }

  Ref<Object> m_areaPrefab;  // inactive, below something whose x and y are the field's
  std::vector<Ref<Object>> m_areas;
  bool m_showPreview = false, m_verifiedPhase = false;
};

}  // namespace Kalvon::ZarnVorda
