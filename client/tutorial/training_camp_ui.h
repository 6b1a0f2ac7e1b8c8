#pragma once
// The game's lessons: classes in a list, the lessons of the open class on a slide,
// and a panel over both that shows one page at a time.

#include "client/tutorial/lessons_ui.h"
#include "client/ui/common/input_controller.h"

namespace Kalvon::ZarnVorda {

class ZarnTrainingCampNavigationManager;

class ZarnTrainingCampUI : public TrainingCampUI {
 public:
  static constexpr char kDefalutPreviewTitleKey[] = "ftue/welcome_msg";
  static constexpr char kFtueBadgeManagerElementKey[] = "OptionsMenuTrainingCampBadgeManager";
  static constexpr char kFtueHamburgerBadgeManagerElementKey[] = "HamburgerButtonTrainingCampBadgeManager";

  void Describe(engine::Fields& fields) override;
  void ActiveLessonView(bool active);
  void ToggleNavButton(TrainingCampNavigationButton& navButton) override;

 private:
  void OnStart() override;
  void OnShow() override;
  void SelectDefaultLesson();
  void FTUEAppendixLogic();
  void CloseClass(TrainingCampNavigationButton& navButton);
  void ListChildren(TrainingCampNavigationButton& navButton) override;

  Task<bool> FillLessonView(int index) override;
  Task<> BeforePageChange() override;
  Object* SetupImageElement(const std::any& content, Object& parent) override;
  void ResizeElement(Image& image) const;
  void ToggleLesson(float alpha);
  void OnSwipe(ESwipeDirection direction);

  void CleanLessonView() override;
  void DestroyAllChild() override;
  void CleanLessonsSlide() { DestroyActiveChildren(*m_lessonsSlide); }

  Ref<Object> m_lessonsSlide, m_lessonView;
  Ref<Object> m_lessonImageContainer;  // a picture that stays while the pages turn; may be absent
  Ref<Text> m_previewTitle, m_lessonTitle, m_classTitle;
  Ref<Button> m_previousLessonBtn, m_nextLessonBtn, m_closeLessonBtn, m_closeTrainingCampBtn;
  Ref<ZarnTrainingCampNavigationManager> m_navigationManager;
  Ref<ScrollView> m_lessonScrollRect;
  Ref<CanvasGroup> m_lessonCanvasGroup;

  int m_lastSelectedLessonIndex = 0;  // of the class that was opened last
  base::Subscription m_swipes;
  static const bool s_known;
};

}  // namespace Kalvon::ZarnVorda
