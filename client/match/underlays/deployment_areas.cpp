/*
 * Gives each deployment area of the local user a strip that is shown while the hand has a card
 * previewed or selected. The visualizer looks for new areas every frame and copies its template
 * for them, and the hand's events switch the copies on and off. Each copy then lays itself out
 * from the simulation in its late frame.
 */
#include "client/match/underlays/deployment_areas.h"

#include "client/match/effects/effect_manager.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/underlays/with_hand.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(DeploymentAreaVisual, Component, m_visualRoot, m_sprite, m_sizeOffset);

void DeploymentAreaVisual::SetImageSize(float width, float height) {
  m_sprite->GetObject().SetLocalScale(Vec3(Vec2(width, height) + m_sizeOffset, 1));
}

// The strip runs inward from the end of the field that lies away from the area.
void DeploymentAreaVisual::OnLateFrame() {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f || m_type != DeploymentVisual::Rect) return;
  for (const RectDeploymentData& area : f->All<RectDeploymentData>()) {
    // The area is looked up anew each frame; if none has this index, the strip keeps its last
    // place and size.
    if (area.Ref().index != m_entityRef.index) continue;
    const PlayField& field = *f->Globals().playField;
    const FP length = field.GetSizeWithoutBorders(*f).y - area.size.y;
    const FP half = length * FP_0_50;
    // With a field from -10 to 10 and an area 8 deep on the lower side, length is 12 and half is
    // 6. The centre is then 10 - 6 = 4, and the strip covers -2 to 10.
    const FP centre = area.origin.y < field.Center.y ? field.GetMax(*f).y - half : field.GetMin(*f).y + half;
    // SetImageSize lengthens the strip by m_sizeOffset.y, so moving it by half of that keeps its
    // lower end in place and puts the whole addition at the upper end.
    GetObject().SetLocalPosition({ToFloat(area.origin.x), ToFloat(centre) + m_sizeOffset.y / 2, 0});
    SetImageSize(ToFloat(area.size.x), ToFloat(length));
  }
}

DEFINE_FIELDS(DeploymentAreaVisualizer, MonoSingleton, m_visualizerTemplate, m_childRoot);

void DeploymentAreaVisualizer::OnSingletonAwake() {
  WithHand(*this, [this](CardSelectorUI& hand) {
    hand.EventShowPreview.Add(*this, [this](const SDK::CardTemplate*, Vec3) { ShowDeploymentAreas(true); });
    hand.EventCardSelected.Add(*this, [this](int) { ShowDeploymentAreas(true); });
    hand.EventHidePreview.Add(*this, [this, &hand] {
      // The preview can end while the card stays selected, and then the strips must remain.
      if (!hand.SelectedCard()) ShowDeploymentAreas(false);
    });
  });
}

void DeploymentAreaVisualizer::ShowDeploymentAreas(bool show) {
  for (const auto& [index, visual] : m_visuals) {
    if (visual) visual->SetVisible(show);
  }
}

void DeploymentAreaVisualizer::OnFrame() {
  Frame* f = QuantumHelper::CurrentFrame();
  const User* me = f ? QuantumHelper::GetLocalQuantumUser() : nullptr;
  if (!me) return;
  for (const RectDeploymentData& area : f->All<RectDeploymentData>()) {
    const auto [entry, isNew] = m_visuals.try_emplace(area.Ref().index);
    // The entry is made before the owner is checked, so another player's area is passed over once
    // and not considered again.
    if (!isNew || area.owner != me->Ref()) continue;
    DeploymentAreaVisual& visual = engine::Copy(*m_visualizerTemplate, m_childRoot);
    // Hidden before it is activated, so that the new strip does not appear until the hand asks for
    // it.
    visual.SetVisible(false);
    visual.SetActive(true);
    visual.InitRectDeploymentArea(area.Ref());
    entry->second = visual;
  }
}

// Takes the preview arrow off the field when a drag ends.
class DeploymentArrowUI : public Component {
  FIELDS(DeploymentArrowUI, Component);

  void OnWake() override {
    WithHand(*this, [this](CardSelectorUI& hand) {
      hand.EventOnDrop.Add(*this, [](Vec2) { HideArrow(); });
      hand.EventOnCancelDrag.Add(*this, [] { HideArrow(); });
    });
  }

  static void HideArrow() {
    if (EffectManager* effects = EffectManager::Instance()) effects->HidePreviewArrow();
  }
};

}  // namespace Kalvon::ZarnVorda
