#pragma once
// Drives an engine in a test.
//
//   Harness game;
//   game.Open<ConfirmPopupUI>("popups/ConfirmPopup").Initialized(...);
//   game.Tap("m_okButton");
//   EXPECT_FALSE(game.Shows("Leave?"));
//
// An error in the log that the test does not take fails it.

#include <gtest/gtest.h>

#include "platform/engine/drive/driver.h"

namespace engine {

class Harness : public Driver {
 public:
  // Without display and sound unless asked.
  explicit Harness(Options options = {.drawing = Drawing::None, .sound = false}) : Driver(std::move(options)) {}
  ~Harness() {
    End();
    for (const std::string& error : TakeErrors()) ADD_FAILURE() << "In the log: " << error;
  }
};

}  // namespace engine
