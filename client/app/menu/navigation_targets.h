#pragma once
// What a navigation moves to show a page: the rectangle that holds the pages, or a camera in front of them.

#include "client/engine.h"

namespace engine {
class Camera;
}

namespace Kalvon::ZarnVorda {

// On the object of its navigation.
class NavigationTarget : public Component {
  DECLARE_FIELDS();

 public:
  virtual float GetWidth() const = 0;  // of one page
  virtual float GetPositionForIndex(int index) const = 0;
  virtual void SetPosition(float x) = 0;
  virtual float GetPosition() = 0;

 protected:
  static void SetLocalX(Object& object, float x);
};

class RectNavigationTarget : public NavigationTarget {
  DECLARE_FIELDS();

 public:
  float GetWidth() const override { return m_content->Width(); }
  float GetPositionForIndex(int index) const override { return -GetWidth() * static_cast<float>(index); }
  void SetPosition(float x) override { SetLocalX(m_content->GetObject(), x); }
  float GetPosition() override { return m_content->LocalPosition().x; }

 protected:
  void OnWake() override;

  Ref<Rect> m_content;  // left empty: the navigation's
};

// For two pages or more, on a canvas that it puts into the world.
class CameraNavigationTarget : public RectNavigationTarget {
 public:
  void Describe(engine::Fields& fields) override;
  void SetPosition(float x) override;
  float GetPosition() override;

 private:
  void OnWake() override;
  float CameraUnitsPerPosition();

  Ref<engine::Canvas> m_canvas;
  Ref<engine::Camera> m_camera;  // left empty: the main camera
  static const bool s_known;
};

}  // namespace Kalvon::ZarnVorda
