#pragma once
// Lessons as any game may show them: a tree of buttons, and beside it the pages of the one that is chosen.

#include "client/screens/news/rich_body_view.h"
#include "sdk/tutorial/training_camp.h"

namespace Kalvon::ZarnVorda {

class TrainingCampUI;

class TrainingCampNavigationButtonBase : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(SDK::LessonSetEntry lessonSetEntry, TrainingCampUI& trainingCampUi);
  const std::string& Id() const { return m_lessonSetEntry.id; }
  const std::string& Parent() const { return m_parent; }  // empty for a root set

 protected:
  virtual void OnSetup() = 0;

  SDK::LessonSetEntry m_lessonSetEntry;
  Ref<TrainingCampUI> m_trainingCampUi;

 private:
  std::string m_parent;
};

// Beside a button.
class TrainingCampNavigationButton : public TrainingCampNavigationButtonBase {
  DECLARE_FIELDS();

 public:
  enum class Status { Closed, Expanded };

  Status ButtonStatus() const { return m_status; }
  virtual void Toggle() { m_status = m_status == Status::Closed ? Status::Expanded : Status::Closed; }
  const std::string& Title() const { return mLabel->text; }
  Event<TrainingCampNavigationButton&> onToggle;  // after each tap

 protected:
  void OnSetup() override;

  Ref<Text> mLabel;

 private:
  Status m_status = Status::Closed;
};

// Loads the lessons each time it is shown.
class TrainingCampUIBase : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Show() { base::Detach(LoadTrainingModeData()); }
  virtual void Hide();
  static Task<base::Value> GetTrainingModeData();  // an empty list when there is no such content

 protected:
  virtual void OnShow() = 0;
  virtual void OnHide() = 0;

  Ref<Object> mRoot;

 private:
  Task<> LoadTrainingModeData();

  bool m_isFetchingData = false;
};

class TrainingCampUI : public TrainingCampUIBase, protected RichBodyView {
 public:
  void Describe(engine::Fields& fields) override;

  virtual void ToggleNavButton(TrainingCampNavigationButton& navButton);
  void OnFillLessonViewNextButtonClick() { base::Detach(FillLessonViewNext()); }
  void OnFillLessonViewPreviousButtonClick() { base::Detach(FillLessonViewPrevious()); }

 protected:
  void OnShow() override;
  void OnHide() override {}

  // Lists the root sets, or the children of that button's, before it first waits; then shows the first page.
  virtual Task<> LoadLesson(Ref<TrainingCampNavigationButton> navButton);
  virtual void FillMinMaxLabel();
  // False beyond the pages, for a body that cannot be read, and when a later fill has overtaken it.
  virtual Task<bool> FillLessonView(int index);
  virtual Task<> FillLessonViewNext() { co_await FillLessonView(m_lessonIndex + 1); }
  virtual Task<> FillLessonViewPrevious() { co_await FillLessonView(m_lessonIndex - 1); }
  virtual void DestroyNavButtonChild(const TrainingCampNavigationButton& navButton);
  virtual void CleanLessonView() { DestroyActiveChildren(*mLessonRoot); }
  virtual void CleanListView() { DestroyActiveChildren(*mListRoot); }
  virtual void DestroyAllChild();
  virtual void HideTemplates();

  virtual void ListChildren(TrainingCampNavigationButton& navButton);  // those of m_lessonsSet
  virtual Task<> BeforePageChange() { co_return; }
  TrainingCampNavigationButton& AddNavButton(const TrainingCampNavigationButton& source, Object& parent,
                                             const SDK::LessonSetEntry& set);
  static void DestroyActiveChildren(Object& parent, std::initializer_list<const Object*> spared = {});

  Ref<Object> mLessonRoot, mListRoot;
  Ref<TrainingCampNavigationButton> mLessonButton, mChildLessonButton;
  Ref<Text> mMinMaxCount;

  std::vector<SDK::LessonSetEntry> m_lessonsSet;  // listed last, in the order of the data
  SDK::LessonSetEntry m_selectedLessonsSet;
  int m_lessonIndex = 0;

 private:
  Object* SetupElement(const SDK::ContentBodyElement& element, Object& parent) override;

  int m_lastFill = 0;
  static const bool s_known;
};

}  // namespace Kalvon::ZarnVorda
