/*
 * Runs the training camp screen: a list of classes, a slide with the open class's lessons and a
 * panel for the pages of one lesson. A tap on a list button arrives in ToggleNavButton, which
 * opens or closes a class and then starts loading the lesson without waiting for it. Turning a
 * page fades the old one out in BeforePageChange, and FillLessonView fades the new one in once the
 * base class has filled it. Buttons and swipes share the same two page handlers, and the class
 * opened last is remembered for the next showing.
 */
#include "client/tutorial/training_camp_ui.h"

#include "client/app/core/app_core.h"
#include "client/screens/common/badges.h"
#include "client/tutorial/lesson_slide.h"
#include "client/tutorial/tutorial_ui_manager.h"
#include "client/ui/common/views.h"
#include "platform/base/main_queue.h"
#include "sdk/analytics/analytics.h"

namespace Kalvon::ZarnVorda {

// Used both for the fade and for the wait before a page is replaced; the two have to stay equal,
// or the old page would be swapped while still visible.
constexpr std::int32_t kLessonFadeMs = 150;

const bool ZarnTrainingCampUI::s_known = engine::AddType<ZarnTrainingCampUI>("ZarnTrainingCampUI");

void ZarnTrainingCampUI::Describe(engine::Fields& fields) {
  TrainingCampUI::Describe(fields);
  fields("m_lessonsSlide, m_lessonView, m_previewTitle, m_lessonTitle, m_classTitle, m_navigationManager",
         m_lessonsSlide, m_lessonView, m_previewTitle, m_lessonTitle, m_classTitle, m_navigationManager);
  fields("m_previousLessonBtn, m_nextLessonBtn, m_closeLessonBtn, m_closeTrainingCampBtn", m_previousLessonBtn,
         m_nextLessonBtn, m_closeLessonBtn, m_closeTrainingCampBtn);
  fields("m_lessonImageContainer, m_lessonScrollRect, m_lessonCanvasGroup, ActiveLessonView", m_lessonImageContainer,
         m_lessonScrollRect, m_lessonCanvasGroup, &ZarnTrainingCampUI::ActiveLessonView);
}

void ZarnTrainingCampUI::OnStart() {
  OnTap(m_previousLessonBtn, *this, [this] { OnFillLessonViewPreviousButtonClick(); });
  OnTap(m_nextLessonBtn, *this, [this] { OnFillLessonViewNextButtonClick(); });
  OnTap(m_closeLessonBtn, *this, [this] { ActiveLessonView(false); });
  OnTap(m_closeTrainingCampBtn, *this, [this] { Hide(); });
}

// ---- Classes and lessons

void ZarnTrainingCampUI::OnShow() {
  // The panel is closed and emptied before the base class shows the screen, so a lesson left open
  // last time does not reappear. The default class is pressed only afterwards, when the base class
  // has had its turn with the list.
  ActiveLessonView(false);
  CleanLessonView();
  TrainingCampUI::OnShow();
  SelectDefaultLesson();
  FTUEAppendixLogic();
  SDK::Analytics::SendMenuNavEvent("training_camp_button", "training_camp");
}

void ZarnTrainingCampUI::SelectDefaultLesson() {
  // The list may be shorter than when the index was stored, or empty; then no class is opened.
  if (m_lastSelectedLessonIndex >= mListRoot->ChildCount()) return;
  if (Button* button = mListRoot->Child(m_lastSelectedLessonIndex)->Get<Button>()) button->Press();
}

// The badges that led here have done their work.
void ZarnTrainingCampUI::FTUEAppendixLogic() {
  const ZarnTutorialUIManager* tutorial = ZarnTutorialUIManager::Instance();
  if (!tutorial) return;
  for (const char* id : {kFtueBadgeManagerElementKey, kFtueHamburgerBadgeManagerElementKey}) {
    // A badge that is not on the screen gives null, which the cast passes on, so either badge may
    // be missing.
    auto* badge = dynamic_cast<ZarnBadgeTrainingCampFromCustomDataPulse*>(tutorial->GetActiveUIElement(id));
    if (badge) badge->ClaimFirstBadge();
  }
}

void ZarnTrainingCampUI::ToggleNavButton(TrainingCampNavigationButton& navButton) {
  using Status = TrainingCampNavigationButton::Status;
  m_previewTitle->text = navButton.Title();
  // A button without a parent is a class; one with a parent is a lesson and goes straight to the
  // loading below.
  if (navButton.Parent().empty()) {
    m_lastSelectedLessonIndex = navButton.GetObject().SiblingIndex();
    // A tap on the open class only closes it: the title returns to the welcome text and no lesson
    // is loaded.
    if (navButton.ButtonStatus() == Status::Expanded) {
      m_previewTitle->text = UnityCore::GetTranslationOrDefault(kDefalutPreviewTitleKey);
      return CloseClass(navButton);
    }
    // The classes share one slide and one row of tabs, and closing a class empties both. It
    // therefore has to happen before the new class is toggled, or the new lessons would be cleared
    // along with the old.
    for (auto* other : mListRoot->GetAllBelow<TrainingCampNavigationButton>()) {
      if (other->ButtonStatus() == Status::Expanded) CloseClass(*other);
    }
    m_classTitle->text = navButton.Title();
    navButton.Toggle();
  }
  CleanLessonView();  // the panel may open before the page is there
  base::Detach(LoadLesson(navButton));
}

void ZarnTrainingCampUI::CloseClass(TrainingCampNavigationButton& navButton) {
  CleanLessonsSlide();
  m_navigationManager->ClearTabs();
  navButton.Toggle();
}

void ZarnTrainingCampUI::ListChildren(TrainingCampNavigationButton&) {
  for (const SDK::LessonSetEntry& set : m_lessonsSet) AddNavButton(*mChildLessonButton, *m_lessonsSlide, set);
  // One tab for each lesson of the set; an empty set leaves the tabs as CloseClass left them.
  if (!m_lessonsSet.empty()) m_navigationManager->Setup(static_cast<int>(m_lessonsSet.size()));  // of a class
}

void ZarnTrainingCampUI::DestroyAllChild() {
  TrainingCampUI::DestroyAllChild();
  CleanLessonsSlide();
}

// ---- The panel

void ZarnTrainingCampUI::ActiveLessonView(bool active) {
  m_closeLessonBtn->SetActive(active);
  m_closeTrainingCampBtn->SetActive(!active);
  m_lessonView->SetActive(active);
  if (Image* ground = m_closeLessonBtn->GetObject().Get<Image>(); ground && active) engine::FadeTo(*ground, 1, 0.8f);
  if (!active) m_previewTitle->text = m_classTitle->text;  // the slide may move on from the lesson that was read
  // The old subscription ends first whichever way the panel goes, so opening it twice does not
  // turn two pages with one swipe, and a closed panel does not listen.
  m_swipes.End();
  if (InputController* input = active ? InputController::Instance() : nullptr) {
    m_swipes = input->OnSwipeEvent.Add([this](ESwipeDirection direction, Vec2, Vec2) { OnSwipe(direction); });
  }
}

void ZarnTrainingCampUI::OnSwipe(ESwipeDirection direction) {
  // A swipe obeys the same limits as the buttons, since FillLessonView hides the one that has no
  // page to go to: on the first page a swipe to the right does nothing.
  if (direction == ESwipeDirection::Left && m_nextLessonBtn->GetObject().ActiveSelf()) {
    OnFillLessonViewNextButtonClick();
  } else if (direction == ESwipeDirection::Right && m_previousLessonBtn->GetObject().ActiveSelf()) {
    OnFillLessonViewPreviousButtonClick();
  }
}

Task<bool> ZarnTrainingCampUI::FillLessonView(int index) {
  m_lessonTitle->text = UnityCore::GetTrainingCampLabelLocalized(m_selectedLessonsSet.id);
  const bool isFilled = co_await TrainingCampUI::FillLessonView(index);
  if (!isFilled) co_return false;
  // With three pages, index 0 shows only the next button, index 1 shows both and index 2 only the
  // previous one, as 2 + 1 is not below 3.
  m_previousLessonBtn->SetActive(index > 0);
  m_nextLessonBtn->SetActive(index + 1 < std::ssize(m_selectedLessonsSet.entries));
  // The scroll view is kept from page to page, so the new page has to be put back to its top and
  // any leftover movement stopped.
  m_lessonScrollRect->SetVerticalPosition(1);
  m_lessonScrollRect->StopMovement();
  ToggleLesson(1);
  co_return true;
}

Task<> ZarnTrainingCampUI::BeforePageChange() {
  ToggleLesson(0);
  // Holds the page change back until the fade has run, so the content is replaced while it cannot
  // be seen.
  co_await base::MainQueue::Delay(kLessonFadeMs);
}

void ZarnTrainingCampUI::ToggleLesson(float alpha) {
  // A quick turn of pages may start a fade while another runs; two of them would pull the same
  // alpha in different directions.
  engine::KillTweens(*m_lessonCanvasGroup);
  engine::FadeTo(*m_lessonCanvasGroup, alpha, kLessonFadeMs / 1000.f).SetEase(engine::Ease::InOutSine);
}

Object* ZarnTrainingCampUI::SetupImageElement(const std::any& content, Object& parent) {
  Object* picture = TrainingCampUI::SetupImageElement(content, parent);
  if (picture) ResizeElement(*picture->Get<Image>());
  return picture;
}

// A picture that is narrower than its template asks grows by whole steps.
void ZarnTrainingCampUI::ResizeElement(Image& image) const {
  auto* layout = image.GetObject().Get<engine::LayoutElement>();
  const Vec2 size = image.GetRect()->Size();
  if (layout && size.x > 0 && size.x < layout->minWidth) {
    // A picture 300 wide and 200 high with a minimum width of 700 gives ceil(2.33) = 3, so its
    // minimum height becomes 600. The checks above keep a width of zero out of the division.
    layout->minHeight = size.y * std::ceil(*layout->minWidth / size.x);
  }
}

void ZarnTrainingCampUI::CleanLessonView() {
  // The titles lie under the same root as the page, but the code goes on writing to them, so they
  // are spared together with the picture container.
  DestroyActiveChildren(*mLessonRoot,
                        {m_lessonImageContainer.Get(), &m_lessonTitle->GetObject(), &m_classTitle->GetObject()});
}

}  // namespace Kalvon::ZarnVorda
