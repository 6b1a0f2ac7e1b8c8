/*
 * Builds the tutorial's popups on one base that translates terms into labels, fades the button
 * text in, places the panel and closes with or without a fade. The variants differ in what closes
 * them: a button or a touch area, one of two buttons, or a timer. All of these end in the base
 * Close, which turns the root off before it calls that of UIElement. A separate component asks the
 * tutorial's handler for a popup when its button is tapped.
 */
#include "client/ui/popups/tutorial_popups.h"

#include "client/ui/common/screen_fit.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/input/input.h"
#include "sdk/core/core.h"
#include "sdk/tutorial/tutorial_handlers.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnUITouchInputArea, Component);

void ZarnUITouchInputArea::OnFrame() {
  // The flag is set only in a frame with a touch, since the exchange is not reached without one.
  // Nothing here resets it.
  if (engine::TouchCount() > 0 && !std::exchange(m_alreadyTriggeredOnUpdate, true)) OnPointerDown.Raise();
}

DEFINE_FIELDS(ZarnUIPopUpBase, UIElement, m_visualRoot, m_objectToMove, m_fadeUIElement, m_messageText, m_buttonText,
              m_tapToContinueDelayed, m_tapToContinueBlink, m_tapToContinueShowDelay);

void ZarnUIPopUpBase::Translate(const Ref<Text>& label, std::string_view translationID) {
  if (label) label->text = ZarnLoc::GetTranslationOrDefault(translationID);
}

void ZarnUIPopUpBase::ShowTitle(const Ref<Text>& label, std::string_view translationID) {
  Translate(label, translationID);
  SetShown(label, !translationID.empty());
}

void ZarnUIPopUpBase::SetMessage(std::string_view translationID) { Translate(m_messageText, translationID); }

void ZarnUIPopUpBase::SetButtonText(std::string_view translationID) {
  if (!m_buttonText) return;
  Translate(m_buttonText, translationID);
  Text& label = *m_buttonText;
  // Ends the reveal or blink of an earlier call, which would otherwise change the alpha along with
  // the new fade.
  engine::KillTweens(label);
  label.colour.a = 0;
  // With the delay flag set and a delay of 1 the fade runs from 1 to 1.4; without the flag it runs
  // from 0 to 0.4.
  engine::Tween reveal = engine::FadeTo(label, 1, 0.4f).Delay(m_tapToContinueDelayed ? m_tapToContinueShowDelay : 0);
  if (m_tapToContinueBlink) {
    // The blink waits for the reveal to end, so that the two do not drive the alpha at once. It
    // then swings between 1 and 0.2.
    reveal.OnEnd([&label] { engine::FadeTo(label, 0.2f, 1).Loops(-1, engine::Loop::PingPong); });
  }
}

void ZarnUIPopUpBase::Highlight() {
  if (m_messageText) m_messageText->colour = {1, 0, 0, 1};
}

// A second tap during the fade does not close it twice.
void ZarnUIPopUpBase::Close() {
  // The popup can be gone before the fade ends, so the callback holds a Ref and gives up when that
  // is null. Clearing the flag lets a popup that is shown again fade out again.
  auto finish = [self = Ref(this)] {
    if (!self) return;
    self->m_isFadingOut = false;
    self->m_visualRoot->SetActive(false);
    self->UIElement::Close();
  };
  // Without a fade element, or with one that is not set to fade out, the popup closes within this
  // call.
  if (!m_fadeUIElement || !m_fadeUIElement->FadeOutOnDisable()) return finish();
  if (!std::exchange(m_isFadingOut, true)) m_fadeUIElement->FadeOut(1, -1, finish);
}

void ZarnUIPopUpBase::SetPosition(Vec2 position) {
  if (m_objectToMove) m_objectToMove->SetAnchoredPosition(position);
}

void ZarnUIPopUpBase::SetAnchors(Vec2 anchorMin, Vec2 anchorMax) {
  if (!m_objectToMove) return;
  m_objectToMove->SetAnchorMin(anchorMin);
  m_objectToMove->SetAnchorMax(anchorMax);
}

void ZarnUIPopUpBase::SetPivot(Vec2 pivot) {
  if (m_objectToMove) m_objectToMove->SetPivot(pivot);
}

void ZarnUIPopUpBase::EnableNotchUIHelper() {
  // The helper is looked for on the moved object itself; without either, nothing happens.
  if (auto* helper = m_objectToMove ? m_objectToMove->GetObject().Get<NotchUIHelper>() : nullptr) {
    helper->SetEnabled(true);
  }
}

DEFINE_FIELDS(ZarnUIPopUp, ZarnUIPopUpBase, m_closeResponsePopupButton, m_touchInputArea, m_title, m_overrideSorting,
              m_sortingLayer, m_orderInLayer, m_backgroundArea);

void ZarnUIPopUp::OnStart() {
  OnTap(m_closeResponsePopupButton, *this, [this] { Close(); });
  if (m_touchInputArea) m_touchInputArea->OnClick.Add(*this, [this] { Close(); });
  m_visualRoot->SetFirst();
}

void ZarnUIPopUp::Show() {
  m_visualRoot->SetActive(true);
  // The sorting changes only when the flag is set and the moved object itself carries a canvas.
  auto* canvas = m_overrideSorting && m_objectToMove ? m_objectToMove->GetObject().Get<engine::Canvas>() : nullptr;
  if (!canvas) return;
  canvas->sortingLayer = m_sortingLayer;
  canvas->sortingOrder = m_orderInLayer;
}

void ZarnUIPopUp::Show(std::string_view message) {
  SetMessage(message);
  Show();
}

void ZarnUIPopUp::Show(std::string_view message, std::string_view title) {
  SetMessage(message);
  SetTitle(title);
  Show();
}

void ZarnUIPopUp::Show(std::string_view message, std::string_view title, std::string_view buttonText,
                       bool hideBackground) {
  SetMessage(message);
  SetTitle(title);
  SetButtonText(buttonText);
  Show();
  // False leaves the background as it is; it does not bring back one that an earlier call has
  // hidden.
  if (hideBackground) SetShown(m_backgroundArea, false);
}

void ZarnUIPopUp::SetButtonText(std::string_view translationID) {
  // A popup without a label keeps its close button as it is, even for an empty term.
  if (!m_buttonText) return;
  ZarnUIPopUpBase::SetButtonText(translationID);
  SetShown(m_closeResponsePopupButton, !translationID.empty());
}

// Replaces closing by click with closing by touch. Call it after OnStart, which would otherwise
// add the click listeners again.
void ZarnUIPopUp::SetSensitive() {
  if (m_closeResponsePopupButton) m_closeResponsePopupButton->clicked.Clear();
  SetShown(m_closeResponsePopupButton, false);
  if (!m_touchInputArea) return;
  // The area raises OnPointerDown from its OnFrame, so it has to be active.
  m_touchInputArea->SetActive(true);
  m_touchInputArea->OnClick.Clear();
  // OnPointerDown depends on the touch count and not on the picture, so it still comes when the
  // picture catches nothing.
  if (Image* area = m_touchInputArea->GetObject().Get<Image>()) area->SetCatchesTouches(false);
  m_touchInputArea->OnPointerDown.Add(*this, [this] { Close(); });
}

DEFINE_FIELDS(ZarnUISimplePopUp, ZarnUIPopUpBase, m_closeResponsePopupButton, m_closeResponsePopupButtonWithText);

void ZarnUISimplePopUp::OnStart() {
  OnTap(m_closeResponsePopupButton, *this, [this] { Close(); });
  OnTap(m_closeResponsePopupButtonWithText, *this, [this] { Close(); });
  m_visualRoot->SetFirst();
}

void ZarnUISimplePopUp::Show(std::string_view message) { ShowWithButton(message, false); }

void ZarnUISimplePopUp::Show(std::string_view message, std::string_view buttonText) {
  ShowWithButton(message, true);
  SetButtonText(buttonText);
}

void ZarnUISimplePopUp::ShowWithButton(std::string_view message, bool labelled) {
  // Both buttons are set each time, so a popup shown again in the other form does not keep the
  // wrong one.
  SetShown(m_closeResponsePopupButton, !labelled);
  SetShown(m_closeResponsePopupButtonWithText, labelled);
  SetMessage(message);
  m_visualRoot->SetActive(true);
}

DEFINE_FIELDS(ZarnUITimedPopUp, ZarnUIPopUpBase, m_title, m_hideButtonOnEnable, m_OverrideCanvasLayer, m_sortingLayer);

void ZarnUITimedPopUp::OnEnable() {
  // The label stays transparent until SetButtonText fades it in.
  if (m_hideButtonOnEnable && m_buttonText) m_buttonText->colour.a = 0;
}

void ZarnUITimedPopUp::Show(std::string_view message, std::string_view title, float closeTime) {
  SetMessage(message);
  SetTitle(title);
  m_visualRoot->SetActive(true);
  // Zero or less starts no timer. With 5, Close is called after 5 seconds, and a fade comes on top
  // of that.
  if (closeTime > 0) Run(CloseAfter(closeTime));
  if (auto* canvas = m_OverrideCanvasLayer ? GetObject().GetBelow<engine::Canvas>() : nullptr) {
    canvas->sortingLayer = m_sortingLayer;
  }
}

Routine ZarnUITimedPopUp::CloseAfter(float seconds) {
  co_await engine::Seconds{seconds};
  Close();
}

DEFINE_FIELDS(OpenPopUp, Component, popupID, popupTitle, popupMessage);

void OpenPopUp::OnWake() {
  OnTap(GetObject().Get<Button>(), *this, [this] {
    // The three fields are read at the tap, so changes made after waking count. Without a handler
    // the tap does nothing.
    if (auto* handler = SDK::RunningCore().TutorialManager()->GetHandler<SDK::IShowPopUp>()) {
      handler->ShowPopUp(popupID, popupTitle, popupMessage);
    }
  });
}

}  // namespace Kalvon::ZarnVorda
