/*
 * Shows the player where to drop a card. The zone is laid on the field by Activate and then fades
 * in, fades out or leaves as the visuals controller broadcasts; two flags keep repeated or late
 * broadcasts from disturbing a fade. The running back's marker instead turns a point of the field
 * into a height on the screen.
 */
#include "client/tutorial/play_card_zone.h"

#include "client/match/stage/quantum_helper.h"
#include "client/tutorial/visuals_controller.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(TutorialPlayCardZoneArea, Component, m_root, m_outerGroup, m_innerGroup, m_helperText, m_height);

void TutorialPlayCardZoneArea::OnWake() {
  TutorialVisualsController* visuals = TutorialVisualsController::Instance();
  if (!visuals) return;
  visuals->ShowPlayZone.Add(*this, [this] { Show(); });
  visuals->HidePlayZone.Add(*this, [this] { Hide(); });
  visuals->DestroyPlayZone.Add(*this, [this] { Deactivate(); });
}

void TutorialPlayCardZoneArea::Activate(float x, float y, float width, float height, bool showAnimation,
                                        bool showHelperText, std::string_view messageHelper) {
  Object& root = m_root->GetObject();
  GetObject().SetPosition({x, m_height, y});
  // The size comes in field units, so the root's scale is divided out: a width of 10 at a scale of
  // 0.5 needs a delta of 20.
  m_root->SetSizeDelta(Vec2(width, height) / root.WorldScale().x);
  // Half turns about x and y add up to one about z, so the rectangle is turned upside down in its
  // own plane and still faces the same way.
  if (QuantumHelper::GetLocalPlayerIndex() == 1) root.SetLocalEuler({180, 180, 0});

  // A pulsing zone is visible but marked as not shown, so Hide finds nothing to do until a Show
  // has set the flag.
  m_onShow = !showAnimation;
  m_outerGroup->alpha = 1;
  if (showAnimation) {
    m_innerGroup->alpha = 0;
    engine::FadeTo(*m_innerGroup, 1, 1).SetEase(engine::Ease::OutExpo).Loops(-1, engine::Loop::PingPong);
  }
  m_helperText->SetActive(showHelperText);
  if (showHelperText) m_helperText->text = ZarnLoc::GetTranslationOrDefault(messageHelper);
}

void TutorialPlayCardZoneArea::Show() {
  if (!m_leaving && !std::exchange(m_onShow, true)) Fade(1);
}

void TutorialPlayCardZoneArea::Hide() {
  if (!m_leaving && std::exchange(m_onShow, false)) Fade(0);
}

void TutorialPlayCardZoneArea::Deactivate() {
  // The flag is not reset, so a later Show or Hide cannot kill the fade whose end destroys the
  // object.
  if (!std::exchange(m_leaving, true)) Fade(0).OnEnd([this] { engine::Destroy(GetObject()); });
}

engine::Tween TutorialPlayCardZoneArea::Fade(float alpha) {
  engine::KillTweens(*m_outerGroup);
  return engine::FadeTo(*m_outerGroup, alpha, 0.25f);
}

DEFINE_FIELDS(TutorialShowZoneAreaRB, UIElement, m_passText, m_container, m_passKey, m_clampMinValue, m_clampMaxValue,
              m_offsetY);

void TutorialShowZoneAreaRB::OnWake() {
  for (const Ref<Text>& label : m_passText) label->text = ZarnLoc::GetTranslationOrDefault(m_passKey);
}

void TutorialShowZoneAreaRB::SetPosition(Vec2 onField) {
  const engine::Camera* camera = engine::MainCamera();
  if (!camera) return;
  const Vec2 onScreen = camera->WorldToScreen({onField.x, 0, onField.y});
  // Back to the origin first, since the height is measured in the container's own space and would
  // otherwise include its last offset. With the defaults, a height of 100 gives -130, and 900
  // gives 670, which is cut to 575.
  m_container->SetAnchoredPosition({0, 0});
  const float height = m_container->ScreenToLocal(onScreen, nullptr).y;
  m_container->SetAnchoredPosition({0, std::clamp(height - m_offsetY, m_clampMinValue, m_clampMaxValue)});
}

}  // namespace Kalvon::ZarnVorda
