#pragma once
// A mark under every finger, dots behind a fast one, and a burst when it lifts. For recordings of the screen.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class InputController;

class TouchFeedback : public Component {
  DECLARE_FIELDS();

 public:
  void Activate(int fingerId, engine::Canvas& canvas, Rect& parent);
  void Deactivate();  // it bursts, and ends

 private:
  void OnFrame() override;
  std::optional<Vec3> FingerPosition() const;
  Routine Burst(Ref<Image> image, bool endsTheMark);

  engine::Asset<engine::Template> m_trail;
  std::vector<Ref<Image>> m_images;  // the first is seen while the finger is down
  int m_fingerId = 0;
  Ref<engine::Canvas> m_canvas;
  Ref<Rect> m_parent;
  Vec3 m_lastPosition{0};
  bool m_released = false;
};

class TouchTrail : public Component {
  DECLARE_FIELDS();

  void OnWake() override;

  Ref<Image> m_image;
};

class TouchFeedbackManager : public MonoSingleton<TouchFeedbackManager> {
  DECLARE_FIELDS();

 public:
  bool Active() const { return m_active; }
  void SetMarksActive(bool active);
  void ClearFingers();

 private:
  void OnSingletonAwake() override;
  void InputControllerCreated(InputController& controller);
  void OnInputDown(int fingerId);
  void OnInputUp(int fingerId);

  engine::Asset<engine::Template> m_markPrefab;
  Ref<engine::Canvas> m_canvas;
  Ref<Rect> m_container;
  bool m_active = false;
  std::map<int, Ref<TouchFeedback>> m_fingers;
};

}  // namespace Kalvon::ZarnVorda
