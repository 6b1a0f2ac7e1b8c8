/*
 * Polls in every frame until the match has a simulation frame, then switches itself off and
 * applies its look once if the type of the match is the one set in the layout. The derived classes
 * supply only the look.
 */
#include "client/ui/effects/match_type_looks.h"

#include "client/ui/common/views.h"
#include "game/match/quantum_match_controller.h"
#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(MatchTypeLook, Component, m_matchTypeId);

void MatchTypeLook::OnFrame() {
  SDK::Core* core = SDK::Core::Instance();
  auto* match = core ? dynamic_cast<QuantumMatchController*>(core->MatchController()) : nullptr;
  Frame* frame = match ? match->CurrentFrame() : nullptr;
  if (!frame) return;
  // Ends the polling for a match of another type too, not just after a look was applied.
  SetEnabled(false);
  OnMatchStart();
  if (match->Setup() && match->Setup()->id == m_matchTypeId) Apply(*frame);
}

DEFINE_FIELDS(ActivateOnEvent, MatchTypeLook, m_objects);

void ActivateOnEvent::Apply(Frame& frame) {
  if (CanActivate(frame)) SetShown(m_objects, true);
}

DEFINE_FIELDS(ChangeMaterialOnEvent, MatchTypeLook, m_meshRenderer, m_material);

void ChangeMaterialOnEvent::Apply(Frame&) {
  // An empty list gets its first entry; otherwise only the first material is replaced and the rest
  // stay.
  auto& materials = m_meshRenderer->materials;
  (materials.empty() ? materials.emplace_back() : materials.front()) = m_material;
}

}  // namespace Kalvon::ZarnVorda
