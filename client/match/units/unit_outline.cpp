/*
 * Blends the outline of a model from one look to another. SetVisuals starts a timed blend from
 * m_currentConfig, and Apply updates that field at each step, so a blend that is interrupted goes
 * on from what is on screen.
 */
#include "client/match/units/unit_outline.h"

#include "client/ui/common/timed_routines.h"

namespace Kalvon::ZarnVorda {
namespace {

// Closing shares of the rest never arrives, and every step rewrites the whole model.
bool LookAlike(const UnitOutline::VisualConfig& a, const UnitOutline::VisualConfig& b) {
  const engine::Vec4 apart(a.color.r - b.color.r, a.color.g - b.color.g, a.color.b - b.color.b, a.color.a - b.color.a);
  // Green apart by 0.008 with equal sizes counts as alike; apart by 0.02 it does not.
  return glm::length(apart) < 0.01f && std::abs(a.size - b.size) < 0.001f;
}

}  // namespace

UnitOutline::VisualConfig UnitOutline::VisualConfig::Lerp(const VisualConfig& initial, const VisualConfig& final,
                                                          float t) {
  return {engine::Lerp(initial.color, final.color, t), engine::Lerp(initial.size, final.size, t)};
}

DEFINE_FIELDS(UnitOutline, Component);

void UnitOutline::OnWake() {
  // Gathered once, so a renderer added later gets no outline.
  for (engine::MeshRenderer* part : GetObject().GetAllBelow<engine::MeshRenderer>(true)) m_meshRenders.push_back(part);
}

void UnitOutline::SetVisuals(const VisualConfig& config, float time) {
  if (config == m_currentConfig) return;
  StopAll();
  if (time <= 0 || LookAlike(config, m_currentConfig)) return Apply(config);
  Run(CoroutinesUtils::Lerp(time, 0, 1, [this, start = m_currentConfig, config](float share) {
    Apply(VisualConfig::Lerp(start, config, share));
  }));
}

void UnitOutline::Apply(const VisualConfig& config) {
  m_currentConfig = config;
  engine::MaterialBlock block;
  for (const Ref<engine::MeshRenderer>& part : m_meshRenders) {
    // The part's block is read first, so that other values in it survive when it is written back.
    part->GetBlock(block);
    block.SetFloat("_Outline", config.size);
    block.SetColour("_OutlineColor", config.color);
    part->SetBlock(block);
  }
}

}  // namespace Kalvon::ZarnVorda
