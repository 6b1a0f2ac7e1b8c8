/*
 * Moves a content's rectangle from its own parent into the container and back, and keeps the
 * contents it covers on a stack. Show and Back both go through ChangeContent, which hides the
 * former content, tells the derived frame about the new one and then shows it. Hiding empties the
 * stack and ends in OnHide, where the derived frames reset their own state. Initialize must come
 * before the first use, so Show calls it as well as OnStart.
 */
#include "client/ui/popups/popup_container.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

void PopupContainerBaseUI::PopupContent::Show(Object& parent) const {
  if (!content) return;
  content->GetRectTransform()->GetObject().SetParent(parent, engine::Keep::Local);
  content->OnShowContent();
}

void PopupContainerBaseUI::PopupContent::Hide() const {
  if (!content) return;
  // The content hears of it while it still hangs in the container.
  content->OnHideContent();
  content->GetRectTransform()->GetObject().SetParent(originalParent, engine::Keep::Local);
}

DEFINE_FIELDS(PopupContainerBaseUI, MonoSingleton, m_contentContainer, m_visualsContainer);

void PopupContainerBaseUI::Initialize() {
  if (std::exchange(m_init, true)) return;
  // Taken before OnInitialize and before a caller can set another height, since Show goes back to
  // it.
  m_initialHeight = m_visualsContainer->Height();
  OnInitialize();
  m_visualsContainer->SetActive(false);
}

void PopupContainerBaseUI::Show(IPopupContent& content) {
  if (!content.IsPopupContent()) return;
  Initialize();
  const Vec2 topLeft(0, 1);
  // With both anchors at one point the frame doesn't stretch, so its size delta is its real height
  // and can be set back.
  if (m_visualsContainer->AnchorMin() == topLeft && m_visualsContainer->AnchorMax() == topLeft) {
    SetContentHeight(m_initialHeight);
  }
  m_visualsContainer->SetActive(true);
  // What is shown again hangs in the container now, which is not where it has to return to.
  const bool isShown = m_currentContent && m_currentContent->content.Get() == &content;
  // If X came from parent P and is shown twice in a row, P is carried over from the current entry.
  ChangeContent(isShown ? *m_currentContent : PopupContent{content, content.GetRectTransform()->GetObject().Parent()},
                true);
}

void PopupContainerBaseUI::ChangeContent(PopupContent content, bool pushCurrentContent) {
  if (const std::optional<PopupContent> former = m_currentContent) {
    // Pushed before OnChangeContent is called, so that its second argument counts the content just
    // covered. Showing A and then B leaves A on the stack and gives true.
    if (pushCurrentContent) m_contents.push_back(*former);
    former->Hide();
  }
  m_currentContent = content;
  OnChangeContent(content.content ? content.content->GetTitle() : "", !m_contents.empty());
  content.Show(*m_contentContainer);
}

void PopupContainerBaseUI::Back() {
  if (m_contents.empty()) return;
  PopupContent below = m_contents.back();
  // Popped before the change: going back from B to A leaves the stack empty, and the frame hears
  // that it can't go back further.
  m_contents.pop_back();
  ChangeContent(below, false);
}

void PopupContainerBaseUI::InternalHide() {
  // The current content is cleared before it is told to hide, so a call into the container from
  // OnHideContent no longer finds it there.
  if (const std::optional<PopupContent> current = std::exchange(m_currentContent, std::nullopt)) current->Hide();
  Hide();
}

void PopupContainerBaseUI::Hide() {
  const std::vector<PopupContent> covered = std::exchange(m_contents, {});
  // The most recently covered goes first. These were already hidden when they were covered, so
  // their OnHideContent runs once more here.
  for (auto content = covered.rbegin(); content != covered.rend(); ++content) content->Hide();
  m_visualsContainer->SetActive(false);
  m_currentContent.reset();
  OnHide();
}

bool PopupContainerBaseUI::Holds(const IPopupContent& content) const {
  const auto isIt = [&](const PopupContent& each) { return each.content.Get() == &content; };
  return (m_currentContent && isIt(*m_currentContent)) || std::ranges::any_of(m_contents, isIt);
}

void PopupContainerBaseUI::SetContentHeight(float height) {
  m_visualsContainer->SetSizeDelta({m_visualsContainer->SizeDelta().x, height});
}

DEFINE_FIELDS(PopupContainerUI, PopupContainerBaseUI, m_title, m_closeButton, m_backButton, m_fadeBackground);

void PopupContainerUI::OnInitialize() {
  OnTap(m_closeButton, *this, [this] { InternalHide(); });
  OnTap(m_backButton, *this, [this] { Back(); });
  m_fadeBackground->SetActive(false);
}

void PopupContainerUI::OnChangeContent(const std::string& title, bool canGoBack) {
  m_title->text = title;
  m_backButton->SetActive(canGoBack);
  m_fadeBackground->SetActive(true);
}

DEFINE_FIELDS(ZarnPopupContainerUI, PopupContainerUI, m_popupAnimation, m_canvas);

ZarnPopupContainerUI* ZarnPopupContainerUI::Instance() {
  // Null when there is no container or when it is a frame of another kind.
  return dynamic_cast<ZarnPopupContainerUI*>(PopupContainerBaseUI::Instance());
}

FadeBackgroundUI& ZarnPopupContainerUI::FadeBackground() const {
  return *Ref(m_fadeBackground->Get<FadeBackgroundUI>());
}

void ZarnPopupContainerUI::Show(IPopupContent& content, std::optional<bool> forceHideOnly) {
  PopupContainerBaseUI::Show(content);
  if (forceHideOnly) m_forceHideOnly = *forceHideOnly;
}

void ZarnPopupContainerUI::OnInitialize() {
  PopupContainerUI::OnInitialize();
  FadeBackground().OnPointerUpAction.Add(*this, [this] { InternalHide(); });
}

void ZarnPopupContainerUI::OnChangeContent(const std::string& title, bool canGoBack) {
  PopupContainerUI::OnChangeContent(title, canGoBack);
  // ChangeContent has set m_currentContent by now. A content that doesn't implement
  // IZarnPopupContent gives null and opens without the animation.
  auto* content = dynamic_cast<IZarnPopupContent*>(m_currentContent->content.Get());
  if (!canGoBack && !m_cantPlayAnimation && content && content->AnimateOnEnable()) {
    m_popupAnimation->PlayEnableAnimation();
  }
  m_canGoBack = canGoBack;
  FadeBackground().SetBackButton(canGoBack ? m_backButton : nullptr);
  // Stays set until OnHide, so returning to the first content doesn't make the frame pop up again,
  // although canGoBack is false then too.
  m_cantPlayAnimation = true;
  m_canvas->alpha = 0;
  engine::FadeTo(*m_canvas, 1, 0.33f);
}

void ZarnPopupContainerUI::OnHide() {
  PopupContainerUI::OnHide();
  m_cantPlayAnimation = false;
  // The exchange clears the flag as it is used: after forceHideOnly the first hide passes true and
  // the next one false.
  m_lock.SetHeld(std::exchange(m_forceHideOnly, false));
}

}  // namespace Kalvon::ZarnVorda
