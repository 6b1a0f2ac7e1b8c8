/*
 * Keeps one stack of backgrounds for the whole program, so that a press of the close key reaches
 * just the topmost popup. Enabling a background puts it on the stack and sets its navigation lock;
 * disabling it, or starting its closing animation, takes it off. The key is read late in the frame
 * and leads to CloseLastPopupInStack, which presses a button or raises the pointer event.
 */
#include "client/ui/popups/fade_background.h"

#include "client/ui/popups/back_key.h"
#include "client/ui/popups/please_wait_popup.h"

namespace Kalvon::ZarnVorda {
namespace {

std::vector<Ref<FadeBackgroundUI>>& CloseStack() {
  static std::vector<Ref<FadeBackgroundUI>> stack;
  // Empty references go first, on every access, so that callers may dereference what is left.
  std::erase(stack, Ref<FadeBackgroundUI>());
  return stack;
}

}  // namespace

DEFINE_FIELDS(FadeBackgroundUI, Component, m_disableNavigation, m_disableNavigationToggle, m_closeButton, m_closeKey,
              OnPointerUpAction);

void FadeBackgroundUI::OnWake() {
  m_image = GetObject().Get<Image>();
  if (m_image) m_initialAlpha = m_image->colour.a;
  if (m_closeButton) OnPointerUpAction.Add(*m_closeButton, [this] { m_closeButton->Press(); });
}

// Block, then freeze; unfreeze, then unblock: a frozen navigation ignores its blockers.
void FadeBackgroundUI::OnEnable() {
  AddToCloseStack();
  m_deafFrame = engine::Time().frame;
  m_lock.SetHeld(m_disableNavigation);
  if (m_disableNavigationToggle) NavigationLock::SetToggleable().Raise(false);
}

void FadeBackgroundUI::OnDisable() {
  std::erase(CloseStack(), Ref(this));
  if (m_disableNavigationToggle) NavigationLock::SetToggleable().Raise(true);
  m_lock.SetHeld(false);
}

// Late in the frame, so that whoever else reads the key still sees that a popup is open.
void FadeBackgroundUI::OnLateFrame() {
  if (!WasStruck(m_closeKey) || m_deafFrame == engine::Time().frame) return;
  if (IsPriorityPopupInStack() && CanClosePopup()) CloseLastPopupInStack();
}

void FadeBackgroundUI::CloseLastPopupInStack() {
  if (CloseStackIsEmpty()) return;
  // The whole stack goes deaf for this frame. With A below B, closing B makes A the top, and A's
  // own OnLateFrame may still see the same key press.
  for (const auto& background : CloseStack()) background->m_deafFrame = engine::Time().frame;
  const Ref<FadeBackgroundUI> top = CloseStack().back();
  if (top->m_backButton) return top->m_backButton->Press();
  CloseStack().pop_back();  // its popup may take some time to close
  // A close button is pressed directly, which passes over the other listeners of
  // OnPointerUpAction.
  top->m_closeButton ? top->m_closeButton->Press() : top->OnPointerUpAction.Raise();
}

void FadeBackgroundUI::RefuseToClose(const Object& popup) {
  if (auto* background = popup.GetBelow<FadeBackgroundUI>()) background->AddToCloseStack();
}

void FadeBackgroundUI::AddToCloseStack() {
  // A background already on the stack keeps its place; it is neither doubled nor moved to the top.
  if (std::ranges::count(CloseStack(), Ref(this)) == 0) CloseStack().push_back(this);
}

bool FadeBackgroundUI::CloseStackIsEmpty() { return CloseStack().empty(); }

bool FadeBackgroundUI::CanClosePopup() {
  const PleaseWaitPopup* wait = PleaseWaitPopup::Instance();
  if (!wait || !wait->IsVisible()) return true;
  if (CloseStackIsEmpty()) return false;
  // On a screen of 1920 by 1080 this asks at (960, 540). The first object found there must lie
  // within the parent of the topmost background.
  const std::vector<Object*> touched = engine::UiUnder(Vec2(engine::Screen::Width(), engine::Screen::Height()) / 2.0f);
  return !touched.empty() && touched.front()->IsWithin(*CloseStack().back()->GetObject().Parent());
}

bool FadeBackgroundUI::IsPriorityPopupInStack() const {
  return !CloseStackIsEmpty() && CloseStack().back().Get() == this;
}

void FadeBackgroundUI::PlayEnableAnimation(float duration) {
  if (ActiveAndEnabled()) AddToCloseStack();  // it may have been closing
  if (!m_image) return;
  engine::KillTweens(*m_image);
  m_image->colour.a = 0;
  engine::FadeTo(*m_image, m_initialAlpha, duration);
}

void FadeBackgroundUI::PlayDisableAnimation(float duration) {
  // It leaves the stack as the fade begins, so the next key press goes to the popup below while
  // this one is still fading.
  std::erase(CloseStack(), Ref(this));
  if (m_image) engine::FadeTo(*m_image, 0, duration);
}

}  // namespace Kalvon::ZarnVorda
