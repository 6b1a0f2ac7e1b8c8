#pragma once
// On the content of a horizontal scroll view: its children are pages,
// of which the nearest is large and snaps into place.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class SwipeManager : public Component {
  DECLARE_FIELDS();

 public:
  void Setup();  // lays the pages out; again after every enabling
  void SetActiveInput(bool enable);
  int CurrentView() const { return m_currentView; }
  bool Enable() const { return m_enable; }  // a note of its owner's
  void SetEnable(bool enable) { m_enable = enable; }

  engine::LayoutEvent<int> OnPageChanged;  // for the dots or tabs; also at Setup

 private:
  struct Page {
    Ref<Object> object;
    float contentX;  // at which it is in view
  };

  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  int NearestPage() const;
  void ChangePage(int index);

  int m_panOffset = 500;  // between pages
  float m_snapSpeed = 10, m_scaleSpeed = 0.2f, m_maxScrollVelocity = 400;
  Ref<ScrollView> m_scrollRect;
  Ref<Image> m_viewport;

  std::vector<Page> m_pages;
  int m_currentView = 0;
  bool m_enable = false;
};

}  // namespace Kalvon::ZarnVorda
