/*
 * Fills one view that serves as an article in the list or as a banner over Home. Setup sets the
 * header, builds the body and connects the buttons, whose presses go out as events that
 * TitleNewsController handles. ExpandedView and CompactView then switch between header and body.
 * The elements made for the body are kept in m_elementsInstances, so the same view can be emptied
 * and set up again.
 */
#include "client/screens/news/news_view.h"

#include "client/screens/news/news_controller.h"
#include "client/screens/store/store_cell_base.h"
#include "client/ui/common/views.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

const bool TitleNewsUIElement::s_known = engine::AddType<TitleNewsUIElement>("TitleNewsUIElement");

void TitleNewsUIElement::Describe(engine::Fields& fields) {
  fields(
      "m_imageHeader, m_newsIcon, m_titleHeader, m_dateHeader, m_headerRoot, m_bodyRoot, m_elementsRoot, m_closeButton",
      m_imageHeader, m_newsIcon, m_titleHeader, m_dateHeader, m_headerRoot, m_bodyRoot, m_elementsRoot, m_closeButton);
  fields("m_textElement, m_imageElement, m_buttonElement, m_horizontalLayoutGroup, m_storeItemUIPrefab", m_textElement,
         m_imageElement, m_buttonElement, m_horizontalLayoutGroup, m_storeItemUIPrefab);
}

void TitleNewsUIElement::Setup(const std::string& newsId, const Picture& imageHeader, const std::string& title,
                               base::DateTime date, const BodyElements& bodyElements, const Picture& newsIcon,
                               bool isBanner) {
  RemoveElements();  // of a banner that was hidden and not closed
  m_newsId = newsId;
  m_isBanner = isBanner;

  if (newsIcon && m_newsIcon) m_newsIcon->sprite = Sprite::Whole(newsIcon);
  // A view that is used again may still show the last banner's picture, so it is switched off when
  // there is no new one.
  m_imageHeader->SetActive(imageHeader != nullptr);
  if (imageHeader) {
    m_imageHeader->sprite = Sprite::Whole(imageHeader);
    m_imageHeader->UseNativeSize();
  }
  m_titleHeader->text = title;
  if (m_dateHeader) m_dateHeader->text = GetDateString(date);
  SetupElements(bodyElements);

  if (Button* main = MainButton()) {
    m_mainClick = main->clicked.Add([this, main] {
      EventMainButtonPressed.Raise(*this);
      main->interactable = false;
    });
  }
  if (m_closeButton) m_closeClick = m_closeButton->clicked.Add([this] { OnClose(); });
}

void TitleNewsUIElement::SetupElements(const BodyElements& bodyElements) {
  m_elementsInstances = LayOutElements(*m_elementsRoot, bodyElements);
}

void TitleNewsUIElement::OpenButtonUri(const std::string& uri) {
  uri.empty() ? OnClose() : RichBodyView::OpenButtonUri(uri);
}

void TitleNewsUIElement::OnLeaveForMenu() {
  // A banner has to raise its close event here, or it would not be reported as seen. An article
  // only hides the window and keeps its elements.
  if (m_isBanner) return OnClose();
  if (TitleNewsController* news = TitleNewsController::Instance()) news->Hide();
}

void TitleNewsUIElement::OnClose() {
  RemoveElements();  // first: a listener may put the next banner into this view at once
  EventCloseButtonPressed.Raise(*this);
}

void TitleNewsUIElement::RemoveElements() {
  // The member is emptied before anything is destroyed, so Setup after OnClose finds nothing left
  // to remove. An element may be gone already, hence the test of each Ref.
  for (const Ref<Object>& view : std::exchange(m_elementsInstances, {})) {
    if (view) engine::Destroy(*view);
  }
}

void TitleNewsUIElement::ExpandedView(bool showCloseButton) {
  SetExpanded(true);
  SetShown(m_closeButton, showCloseButton);
}

void TitleNewsUIElement::CompactView() {
  SetExpanded(false);
  SetShown(m_closeButton, false);
}

void TitleNewsUIElement::SetExpanded(bool expanded) {
  m_isExpanded = expanded;
  // Header and body are swapped only where the template has both; with just one of them, that one
  // stays as it is.
  if (m_headerRoot && m_bodyRoot) {
    m_headerRoot->SetActive(!expanded);
    m_bodyRoot->SetActive(expanded);
  }
  m_elementsRoot->SetActive(expanded);
}

std::string TitleNewsUIElement::GetDateString(base::DateTime date) const {
  constexpr std::pair<const char*, std::int64_t> kUnits[] = {
      {"day", base::DayMs}, {"hour", base::HourMs}, {"minute", base::MinuteMs}, {"second", base::SecondMs}};
  const std::int64_t span = SDK::RunningCore().Clock()->Time() - date;
  // The units run from the longest down and the first that fits is used, with the rest cut off: 49
  // hours give "2 days ago" and 90 minutes give "1 hour ago".
  for (const auto& [unit, length] : kUnits) {
    if (span >= length) return fmt::format("{} {}{} ago", span / length, unit, span / length > 1 ? "s" : "");
  }
  return " ago";
}

void TitleNewsUIElement::RebuildLayout() { engine::RebuildLayoutNow(*m_elementsRoot->GetRect()); }

}  // namespace Kalvon::ZarnVorda
