/*
 * Runs an engine without drawing or sound around one canvas, in a space of 1000 by 1000. Touches
 * and keys go in as window events, and the helpers step the engine once after each event, so a
 * test sees the effect right after the call. Post alone only queues, which lets several events
 * fall into one step.
 */
#pragma once
// An engine with one canvas, for tests that build their few objects by hand.

#include <gtest/gtest.h>

#include <string>

#include "platform/engine/core/frame.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/input/input.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/widgets.h"

namespace engine {

class Stage : public testing::Test {
 protected:
  Stage() : m_engine({.data = DATA_FOLDER, .drawing = Drawing::None, .sound = false, .size = {1000, 1000}}) {
    m_canvas = CreateObject("Canvas").Add<Canvas>();
  }

  void Step(double seconds = 0.02) { m_engine.Step(seconds); }

  // An object with a rectangle whose lower left corner and size are given in the parent.
  Object& Add(std::string name, Area area, Ref<Object> parent = nullptr) {
    Object& object = CreateObject(std::move(name), parent ? parent : Ref<Object>(m_canvas->GetObject()));
    Rect& rect = object.Add<Rect>();
    // With both anchors and the pivot at 0, the anchored position is the lower left corner and the
    // size delta is the size itself.
    rect.SetAnchorMin({0, 0});
    rect.SetAnchorMax({0, 0});
    rect.SetPivot({0, 0});
    rect.SetAnchoredPosition({area.x, area.y});
    rect.SetSizeDelta({area.width, area.height});
    return object;
  }

  void Post(WindowEvent::Kind kind, Vec2 position = Vec2(0), int finger = 0) {
    Window::Post({.kind = kind, .finger = finger, .position = position});
  }
  void Press(Vec2 at) {
    Post(WindowEvent::Kind::Press, at);
    Step();
  }
  void Move(Vec2 to) {
    Post(WindowEvent::Kind::Move, to);
    Step();
  }
  void Release() {
    // Carries position 0, 0 and finger 0, wherever the press was.
    Post(WindowEvent::Kind::Release);
    Step();
  }
  void Tap(Vec2 at) {
    Press(at);
    Release();
  }
  void Type(std::string text) {
    Window::Post({.kind = WindowEvent::Kind::Text, .text = std::move(text)});
    Step();
  }
  void PressKey(Key key, bool control = false) {
    Window::Post({.kind = WindowEvent::Kind::KeyDown, .key = static_cast<int>(key), .control = control});
    Step();
  }

  // Declared before m_canvas, so the engine is built first and destroyed last.
  Engine m_engine;
  Ref<Canvas> m_canvas;
};

}  // namespace engine
