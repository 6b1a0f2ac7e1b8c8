#pragma once
// The training camp's buttons, and the slide on which the lessons of a class stand side by side.

#include "client/tutorial/lessons_ui.h"

namespace Kalvon::ZarnVorda {

class TabButton;

// A class or a lesson.
class ZarnTrainingCampNavigationButton : public TrainingCampNavigationButton {
  DECLARE_FIELDS();

 public:
  void Toggle() override;
  void SetAlpha(float amount);  // below 1 it takes no touch
  void SetupImage(engine::Asset<Sprite> picture);

 private:
  void OnSetup() override;

  Ref<Text> m_disabled;  // the label of the closed look
  Ref<Image> m_image;
  std::map<std::string, engine::Asset<Sprite>> m_pictures;  // by lesson
  Ref<CanvasGroup> m_canvas;
  Ref<Object> m_activeButton, m_disabledButton;
};

// One dot for each lesson.
class ZarnTrainingCampNavigationManager : public Component {
 public:
  void Describe(engine::Fields& fields) override;

  void Setup(int length);
  void ClearTabs();
  void SelectTab(int index);

 private:
  Ref<TabButton> m_tabTemplate;
  Ref<Object> m_container;
  std::vector<Ref<TabButton>> m_tabs;
  static const bool s_known;
};

// On the slide: brings the lesson to the middle that was nearest to it when the finger left.
class ZarnTrainingCampSwipe : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  void OnChildrenChanged() override;
  void OnFrame() override;
  void ShowCurrent(int index);

  Ref<ScrollView> m_scrollRect;
  Ref<ZarnTrainingCampNavigationManager> m_navigationManager;
  int m_currentView = -1;
  float m_scrollPos = 0;
  bool m_input = false;  // a finger is down
};

}  // namespace Kalvon::ZarnVorda
