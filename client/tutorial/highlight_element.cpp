/*
 * Puts a tutorial target above the dark layer and back again. Highlight runs the sequence: lift
 * the element's canvas, bring up the TutorialFadeUI one order below it, raise the event, then show
 * the hand. Going back, the canvas is lowered only once the layer reports that it has faded, so
 * the element doesn't drop behind it halfway. The sorting saved by the lift is what the lowering
 * puts back, so the two must stay paired. Showing and hiding by Enable is separate from this and
 * doesn't touch the highlight.
 */
#include "client/tutorial/highlight_element.h"

#include "client/tutorial/fade_overlay.h"
#include "client/tutorial/tutorial_hand.h"
#include "client/tutorial/visuals_controller.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/animation_utils.h"
#include "client/ui/effects/fades.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/json_tools.h"
#include "platform/engine/draw/renderers.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

// A whole number counts the children from 0, so "2" gives the third child, and a number outside
// the range gives null. Other text is looked up as a name or path. A child whose name is itself a
// number can therefore not be found by that name.
Object* ChildByNumberOrPath(const Object& parent, const std::string& component) {
  const std::optional<std::int32_t> index = base::IntOf(component);
  if (!index) return parent.Child(component);
  return *index >= 0 && *index < parent.ChildCount() ? parent.Child(*index) : nullptr;
}

const bool TutorialMenuHighlightElement::s_known =
    engine::AddType<TutorialMenuHighlightElement>("TutorialMenuHighlightElement");

// Its three references may stay empty, so layouts name them without the prefix.
void TutorialMenuHighlightElement::Describe(engine::Fields& fields) {
  fields("handParent, helperCardUI, fadeUIElement", m_handParent, m_helperCardUI, m_fadeUIElement);
  UIElement::Describe(fields);
  fields("m_sortingOrder, m_sortingLayer, m_showTutorialHand, m_tutorialHandOffset, m_useFadeUIElement", m_sortingOrder,
         m_sortingLayer, m_showTutorialHand, m_tutorialHandOffset, m_useFadeUIElement);
  fields("m_updateTMPText, m_changeNavigationOnHighlight, HighlightOn, HighlightOff", m_updateTMPText,
         m_changeNavigationOnHighlight, HighlightOn, HighlightOff);
}

// The old entry is removed while the element still carries its old id, and the new one is made
// only after the new id is set. With no registry the id is changed all the same.
void TutorialMenuHighlightElement::RegisterAs(std::string identifier) {
  auto* registry = FindTutorialHandler<ITutorialUIManager>();
  if (registry) registry->UnRegisterUIElement(*this);
  m_elementIdentifier = std::move(identifier);
  m_dontRegister = true;
  SetEnabled(true);
  if (registry) registry->RegisterUIElement(*this);
}

// Nobody could take the dark layer away afterwards.
void TutorialMenuHighlightElement::OnDestroy() {
  // The layer is taken down only if this element was highlighted and no other source has claimed
  // it since. The callback is empty because the canvas goes away with the object.
  TutorialFadeUI* overlay = m_highlight ? TutorialFadeUI::Instance() : nullptr;
  if (overlay && !overlay->IsUpForOtherThan(GetObject())) overlay->Deactivate({}, m_changeNavigationOnHighlight);
  UIElement::OnDestroy();
}

void TutorialMenuHighlightElement::Highlight(bool highlighted) {
  // A repeated call with the same state ends here, so the events are raised once for each change
  // and the layer is not asked for twice.
  if (std::exchange(m_highlight, highlighted) == highlighted) return;
  TutorialFadeUI* overlay = TutorialFadeUI::Instance();
  if (highlighted) {
    Lift();
    // With the default order of 999 the layer lies at 998 in the same sorting layer, just under
    // the lifted canvas.
    if (overlay) overlay->Activate(GetObject(), m_sortingLayer, m_sortingOrder - 1, m_changeNavigationOnHighlight);
    if (m_updateTMPText) UpdateTMPText();
    HighlightOn.Raise();
  } else {
    // This may run after the fade, when the element may be gone or highlighted again. The first
    // check guards against the former; the second keeps a late callback from lowering an element
    // that has to stay lifted.
    auto lower = [self = Ref(this)] {
      if (self && !self->m_highlight) self->Lower();
    };
    // Without a layer there is no fade to wait for, so the canvas is lowered at once.
    overlay ? overlay->Deactivate(lower, m_changeNavigationOnHighlight) : lower();
    HighlightOff.Raise();
  }
  EnableTutorialHand(highlighted);
}

void TutorialMenuHighlightElement::Lift() {
  auto* own = GetObject().Get<engine::Canvas>();
  engine::Canvas& canvas = own ? *own : GetObject().Add<engine::Canvas>();
  // Saved only when nothing is held yet. If the element is highlighted again before the fade has
  // ended, the canvas still has its raised values. An element of order 5 would then keep 999 as
  // its normal order; this way it keeps 5.
  if (!m_sortingBefore) m_sortingBefore = {canvas.overrideSorting, canvas.sortingLayer, canvas.sortingOrder};
  canvas.overrideSorting = true;
  canvas.sortingLayer = m_sortingLayer;
  canvas.sortingOrder = m_sortingOrder;
}

void TutorialMenuHighlightElement::Lower() {
  auto* canvas = GetObject().Get<engine::Canvas>();
  // Nothing saved means nothing was lifted, or that it was lowered already. A canvas that Lift
  // added stays on the object.
  if (!canvas || !m_sortingBefore) return;
  canvas->overrideSorting = m_sortingBefore->overrides;
  canvas->sortingLayer = m_sortingBefore->layer;
  canvas->sortingOrder = m_sortingBefore->order;
  // Emptied so that the next Lift saves the values of that moment.
  m_sortingBefore.reset();
}

// Switching each text off and on again also switches on texts that were off before.
void TutorialMenuHighlightElement::UpdateTMPText() {
  for (Text* text : GetObject().GetAllBelow<Text>()) {
    text->SetActive(false);
    text->SetActive(true);
  }
}

void TutorialMenuHighlightElement::ZarnHighlight(bool highlighted, int x, int y) {
  // Stored first, because Highlight places the hand with this offset.
  m_tutorialHandOffset = Vec2(x, y);
  Highlight(highlighted);
}

void TutorialMenuHighlightElement::SetHandPosition(int posX, int posY) {
  m_tutorialHandOffset = Vec2(posX, posY);
  EnableTutorialHand(true);
}

// Showing needs both the layout's consent and a visuals controller. Putting away depends only on
// m_hand, so a hand that was shown can still be removed if the controller is gone by then.
void TutorialMenuHighlightElement::EnableTutorialHand(bool enable) {
  TutorialVisualsController* visuals = TutorialVisualsController::Instance();
  if (enable && m_showTutorialHand && visuals) {
    m_hand = visuals->ActivateTutorialHand(m_handParent ? *m_handParent : *GetRect(), m_tutorialHandOffset);
  } else if (!enable && m_hand) {
    std::exchange(m_hand, nullptr)->Deactivate();
  }
}

void TutorialMenuHighlightElement::ShowHelperCardUI(bool enable, std::string_view message) {
  if (!m_helperCardUI) return;
  m_helperCardUI->SetActive(enable);
  SetText(m_helperCardUI->GetBelow<Text>(true), ZarnLoc::GetTranslationOrDefault(message));
}

// False while there is no core, match controller or setup, so outside a match Enable works as
// usual.
bool TutorialMenuHighlightElement::IsTrainingMatch() {
  const SDK::MatchController* match = SDK::Core::Instance() ? SDK::Core::Instance()->MatchController() : nullptr;
  return match && match->Setup() && match->Setup()->id == "localTraining";
}

void TutorialMenuHighlightElement::Enable(bool enable) {
  if (IsTrainingMatch()) return;
  // With a fade element the object must be on before the fade in can be seen, and must stay on
  // during the fade out. Only the callback below switches it off.
  if (enable || !m_useFadeUIElement) SetActive(enable);
  if (!m_useFadeUIElement) return;
  enable ? m_fadeUIElement->FadeIn() : m_fadeUIElement->FadeOut(1, -1, [self = Ref(this)] { SetShown(self, false); });
}

void TutorialMenuHighlightElement::Enable(const std::string& component, bool enable) {
  if (!IsTrainingMatch()) SetShown(Ref(ChildByNumberOrPath(GetObject(), component)), enable);
}

// ---- Plainer elements, which only layouts name

// Fades where another would be switched; its object stays on.
class TutorialFadeElementUI : public UIElement {
  FIELDS(TutorialFadeElementUI, UIElement, m_canvasGroup, m_appearDelay, m_appearDuration, m_disappearDuration,
         m_vfxDuration, m_appearVFX);

 public:
  using UIElement::Enable;
  void Enable(bool enable) override {
    // The running fade is stopped first; otherwise two fades would pull the same alpha towards
    // different values.
    m_fade.Kill();
    // The delay applies to appearing only; disappearing starts at once.
    m_fade = enable ? engine::FadeTo(*m_canvasGroup, 1, m_appearDuration).Delay(m_appearDelay)
                    : engine::FadeTo(*m_canvasGroup, 0, m_disappearDuration);
    // The effect is started right away and doesn't wait for m_appearDelay.
    if (enable && m_appearVFX) AppearVFX();
  }

 private:
  void AppearVFX() { ZarnAnimationUtils::ShowBriefly(*this, m_appearVFX, m_vfxDuration); }

  Ref<CanvasGroup> m_canvasGroup;
  float m_appearDelay = 0, m_appearDuration = 0, m_disappearDuration = 0, m_vfxDuration = 0;
  Ref<Object> m_appearVFX;
  engine::Tween m_fade;
};

// Switches its object directly, in a training match too, unlike TutorialMenuHighlightElement.
class TutorialEnable : public UIElement {
  FIELDS(TutorialEnable, UIElement);

 public:
  using UIElement::Enable;
  void Enable(bool enable) override { SetActive(enable); }
};

// Holds a line that is drawn as its layout says: no step shows or hides one.
class TutorialLine : public Component {
  FIELDS(TutorialLine, Component, m_lineRenderer, &TutorialLine::Appear, &TutorialLine::Hide);

 public:
  void Appear() {}
  void Hide() {}

 private:
  Ref<engine::LineRenderer> m_lineRenderer;
};

}  // namespace Kalvon::ZarnVorda
