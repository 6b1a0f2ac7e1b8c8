// Measures of text, without a display.

#include "platform/engine/draw/font.h"

#include <gtest/gtest.h>

#include "platform/engine/core/frame.h"

namespace engine {
namespace {

TEST(Font, MeasuresWithoutADisplay) {
  Engine engine({.drawing = Drawing::None, .sound = false});
  const Font &regular = Font::Get(false), &bold = Font::Get(true);
  EXPECT_GT(bold.Measure("Touchdown"), regular.Measure("Touchdown"));
  EXPECT_GT(regular.Measure("Touchdown"), 3);
  EXPECT_LT(regular.Measure("iii"), regular.Measure("WWW") / 2);
  // Digits are of one width, so that clocks and scores do not tremble.
  for (char32_t digit = '0'; digit <= '9'; ++digit) EXPECT_EQ(bold.Find(digit).advance, bold.Find('0').advance);
  EXPECT_GT(regular.Ascent() + regular.Descent(), 1);
  // What the family lacks is measured as the sign that is drawn for it.
  EXPECT_EQ(regular.Find(U'\U0001F600').advance, regular.Find(0xFFFD).advance);
}

TEST(Font, DrawsShapesThatReachOverTheirOutline) {
  Engine engine({.drawing = Drawing::None, .sound = false});
  Font::Shape shape = Font::Get(true).Draw('H');
  const Glyph& glyph = Font::Get(true).Find('H');
  ASSERT_GT(shape.width, 20);
  EXPECT_NEAR(shape.low.x, glyph.low.x - Font::kReach, 0.03f);
  EXPECT_NEAR(shape.high.y, glyph.high.y + Font::kReach, 0.03f);
  EXPECT_EQ(shape.distances.front(), 0);
  EXPECT_GT(*std::ranges::max_element(shape.distances), 160);
}

}  // namespace
}  // namespace engine
