#pragma once
// The dimmed ground behind a popup. A tap on it closes the popup, and so does the back key, for the topmost one.

#include "client/engine.h"
#include "client/ui/popups/navigation_lock.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {

class FadeBackgroundUI : public Component, public engine::IPointerDown, public engine::IPointerUp {
  DECLARE_FIELDS();

 public:
  void Show() { SetActive(true); }
  void Hide() { SetActive(false); }
  void PlayEnableAnimation(float duration);
  void PlayDisableAnimation(float duration);

  bool DisableNavigation() const { return m_disableNavigation; }
  void SetDisableNavigation(bool disable) { m_disableNavigation = disable; }  // from the next enabling on

  void SetBackButton(Ref<Button> button) { m_backButton = std::move(button); }  // the back key only goes a step back

  engine::LayoutEvent<> OnPointerUpAction;  // presses the close button too, when there is one

  // The close stack: the enabled backgrounds, in the order of their enabling.
  static bool CloseStackIsEmpty();
  static bool CanClosePopup();  // not while the player is asked to wait, unless the topmost popup lies over that
  static void CloseLastPopupInStack();
  static void RefuseToClose(const Object& popup);  // its background takes the next back key too
  bool IsPriorityPopupInStack() const;

  void OnPointerDown(const engine::PointerEvent&) override {}
  void OnPointerUp(const engine::PointerEvent&) override { OnPointerUpAction.Raise(); }

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnLateFrame() override;
  void OnDisable() override;
  void AddToCloseStack();

  bool m_disableNavigation = true;
  bool m_disableNavigationToggle = false;  // nobody else can lift the block either
  Ref<Button> m_closeButton;
  engine::Key m_closeKey = engine::Key::Escape;

  Ref<Button> m_backButton;
  Ref<Image> m_image;
  float m_initialAlpha = 1;
  std::uint64_t m_deafFrame = 0;  // the key press of this frame was meant for somebody else
  NavigationLock m_lock;
};

}  // namespace Kalvon::ZarnVorda
