#pragma once
// What a tutorial step can point at. Beside the button, or on whatever holds all that should stay lit:
//
//   <TutorialMenuHighlightElement m_elementIdentifier="chest_open_button" m_showTutorialHand="true"/>

#include "client/engine.h"
#include "client/ui/common/ui_element.h"

namespace Kalvon::ZarnVorda {

class FadeUIElement;
class TutorialHand;

// While it is highlighted it lies above the dark layer, and is all that can be touched.
class TutorialMenuHighlightElement : public UIElement {
 public:
  void Describe(engine::Fields& fields) override;

  // For a copy that gets its id from code, in place of the one that it had.
  void RegisterAs(std::string identifier);

  using UIElement::Highlight;
  void Highlight(bool highlighted) override;
  void ZarnHighlight(bool highlighted, int x, int y);  // x and y displace the hand
  bool IsHighlightOn() const { return m_highlight; }
  engine::LayoutEvent<> HighlightOn, HighlightOff;

  // These show and hide, but not in a training match. A component is a child's number, name or path.
  void Enable(bool enable) override;
  void Enable(const std::string& component, bool enable) override;
  static bool IsTrainingMatch();

  void SetHandPosition(int posX, int posY);
  void EnableTutorialHand(bool enable);
  void UpdateTMPText();  // the texts below it are switched off and on, and so drawn anew
  void ShowHelperCardUI(bool enable, std::string_view message);

  const std::string& SortingLayer() const { return m_sortingLayer; }
  void SetSortingLayer(std::string layer) { m_sortingLayer = std::move(layer); }
  int SortingOrder() const { return m_sortingOrder; }
  void SetSortingOrder(int order) { m_sortingOrder = order; }

 private:
  struct Sorting {
    bool overrides;
    std::string layer;
    int order;
  };

  void OnDestroy() override;
  void Lift();
  void Lower();

  int m_sortingOrder = 999;
  std::string m_sortingLayer = "Default";
  bool m_showTutorialHand = false;
  Vec2 m_tutorialHandOffset{0};
  Ref<Rect> m_handParent;  // left empty: its own
  Ref<Object> m_helperCardUI;
  bool m_useFadeUIElement = false;
  Ref<FadeUIElement> m_fadeUIElement;
  bool m_updateTMPText = true, m_changeNavigationOnHighlight = true;

  bool m_highlight = false;
  std::optional<Sorting> m_sortingBefore;  // while it is lifted
  Ref<TutorialHand> m_hand;
  static const bool s_known;
};

Object* ChildByNumberOrPath(const Object& parent, const std::string& component);  // null when there is none

}  // namespace Kalvon::ZarnVorda
