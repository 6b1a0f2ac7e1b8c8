#pragma once
// One frame with a title, a close and a back button that shows one content at a time; those beneath wait on a stack.

#include "client/app/core/singleton.h"
#include "client/engine.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/popups/popup_animation.h"

namespace Kalvon::ZarnVorda {

// Of a component. While it is shown its rectangle hangs in the container.
class IPopupContent {
 public:
  virtual ~IPopupContent() = default;
  virtual Rect* GetRectTransform() = 0;
  virtual void OnShowContent() = 0;
  virtual void OnHideContent() = 0;
  virtual std::string GetTitle() = 0;
  virtual bool IsPopupContent() = 0;
};

class IZarnPopupContent {
 public:
  virtual ~IZarnPopupContent() = default;
  virtual bool AnimateOnEnable() = 0;
};

class PopupContainerBaseUI : public MonoSingleton<PopupContainerBaseUI> {
  DECLARE_FIELDS();

 public:
  void Show(IPopupContent& content);
  void Back();
  void InternalHide();                             // the current content and the container, as the close button does
  void Hide();                                     // all but the current content, which its owner hides
  bool Holds(const IPopupContent& content) const;  // shown or covered
  void SetContentHeight(float height);             // of a frame that hangs at the top left only until the next Show

 protected:
  struct PopupContent {
    Ref<IPopupContent> content;
    Ref<Object> originalParent;
    void Show(Object& parent) const;
    void Hide() const;
  };

  void OnStart() override { Initialize(); }
  virtual void OnChangeContent(const std::string& title, bool canGoBack) = 0;
  virtual void OnInitialize() = 0;
  virtual void OnHide() = 0;

  Ref<Object> m_contentContainer;
  Ref<Rect> m_visualsContainer;
  std::vector<PopupContent> m_contents;  // covered ones, the most recent last
  std::optional<PopupContent> m_currentContent;

 private:
  void Initialize();
  void ChangeContent(PopupContent content, bool pushCurrentContent);

  bool m_init = false;
  float m_initialHeight = 0;
};

// The plain frame.
class PopupContainerUI : public PopupContainerBaseUI {
  DECLARE_FIELDS();

 protected:
  void OnChangeContent(const std::string& title, bool canGoBack) override;
  void OnInitialize() override;
  void OnHide() override { m_fadeBackground->SetActive(false); }

  Ref<Text> m_title;
  Ref<Button> m_closeButton, m_backButton;
  Ref<Object> m_fadeBackground;
};

// The game's frame: its ground closes it, the first content pops up and every content fades in.
class ZarnPopupContainerUI : public PopupContainerUI {
  DECLARE_FIELDS();

 public:
  static ZarnPopupContainerUI* Instance();

  // With forceHideOnly the pages stay held after the next hide, for what comes next, until the one after that.
  void Show(IPopupContent& content, std::optional<bool> forceHideOnly = {});
  bool GetCanGoBack() const { return m_canGoBack; }
  FadeBackgroundUI& FadeBackground() const;

 private:
  void OnChangeContent(const std::string& title, bool canGoBack) override;
  void OnInitialize() override;
  void OnHide() override;

  Ref<ZarnPopupAnimation> m_popupAnimation;
  Ref<CanvasGroup> m_canvas;
  bool m_canGoBack = false, m_forceHideOnly = false, m_cantPlayAnimation = false;
  NavigationLock m_lock;
};

}  // namespace Kalvon::ZarnVorda
