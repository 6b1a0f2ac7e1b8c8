/*
 * Runs the clock over a deploying unit and the labelled timer. DeployClock needs Init first: it
 * reads the total time once, then counts frame steps itself and asks the simulation only where the
 * unit is. HUDUITimer leaves its coming and going to an animator if it has one and animation is
 * asked for.
 */
#include "client/match/hud/countdowns.h"

#include "client/match/hud/field_labels.h"
#include "client/match/stage/game_object_manager.h"
#include "client/match/stage/quantum_helper.h"
#include "platform/simulation/float_conversion.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(DeployClock, Component, m_indicator);

void DeployClock::Init(EntityRefOf<ZarnDeployTimer> timerEntity, Vec3 offset) {
  m_entity = timerEntity;
  m_offset = OffsetAsSeen(offset);
  Frame* f = QuantumHelper::CurrentFrame();
  const ZarnDeployTimer* timer = f ? f->Get(m_entity) : nullptr;
  // m_totalTime stays 0 here, so the next OnLateFrame that has a frame destroys the clock.
  if (!timer) return;
  m_totalTime = ToFloat(timer->timer.time - f->Globals().deltaTime);
  FaceCamera(GetObject());
  UpdatePosition(*f);
}

void DeployClock::UpdatePosition(Frame& f) {
  const ZarnDeployTimer* timer = f.Get(m_entity);
  const Object* view = timer ? ZarnGameObjectManager::ViewOf(timer->timer.entity) : nullptr;
  if (view) GetObject().SetPosition(InFrontOfUnits(view->Position() + m_offset));
}

void DeployClock::OnLateFrame() {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f) return;
  if (m_time >= m_totalTime) return engine::Destroy(GetObject());
  UpdatePosition(*f);
  // After 0.5 of 2 seconds the hand stands at 270 degrees, at the end near 0.
  m_indicator->SetLocalEuler({0, 0, 360 * (1 - m_time / m_totalTime)});
  m_time += engine::Time().step;
}

DEFINE_FIELDS(HUDUITimer, Component, m_count, m_label, &HUDUITimer::Deactivate);

void HUDUITimer::SetTime(float seconds) { m_count->text = fmt::format("{:.1f}", std::max(0.0f, seconds)); }

void HUDUITimer::Show(std::string_view label, bool animated) {
  SetLabel(label);
  SetActive(m_active = true);
  if (animated) Play("SnapTimer_Show");
}

void HUDUITimer::Hide(bool animated) {
  m_active = false;
  // Without an animator no animation would end in Deactivate, so the object is switched off at
  // once.
  if (!animated || !Play("SnapTimer_Hide")) Deactivate();
}

bool HUDUITimer::Play(std::string_view state) {
  auto* animator = GetObject().Get<engine::Animator>();
  if (animator) animator->Play(state);
  return animator != nullptr;
}

}  // namespace Kalvon::ZarnVorda
