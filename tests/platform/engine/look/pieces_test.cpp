// How the shared pieces meet screens of every shape, and a finger.

#include <gmock/gmock.h>

#include "platform/engine/draw/window.h"
#include "platform/engine/test/harness.h"
#include "platform/engine/ui/text_layout.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Checks where the picture lies in windows of odd shape, and how pieces opened from the shared UI
// files are laid out, answer a finger and show their text. The first test only calculates. The
// others each start a Harness, open one piece and compare pixels, positions or letters.
TEST(Pieces, ThePictureStaysUprightInAWindowOfAnyShape) {
  // A wide window keeps its height and leaves bars at the sides: 1080 high gives 810 wide, and
  // (1920 - 810) / 2 = 555. A tall one gets them above and below: (900 - 666) / 2 = 117.
  const std::pair<IVec2, Area> cases[] = {
      {{540, 960}, {0, 0, 540, 960}}, {{1920, 1080}, {555, 0, 810, 1080}}, {{300, 900}, {0, 117, 300, 666}}};
  for (const auto& [window, picture] : cases) EXPECT_EQ(Window::PictureIn(window), picture) << window.x;
}

TEST(Pieces, AWindowGivesWayToTheNotchAndStaysNarrowOnATablet) {
  Harness game;
  Object& window = game.OpenObject("ui/Window");
  auto pixels = [&](std::string_view name) {
    const auto corners = window.Child(name)->GetRect()->WorldCorners();
    return glm::ivec4(glm::round(Vec4(Vec2(corners[0]), Vec2(corners[2]))));
  };
  auto resize = [&](IVec2 size, std::optional<Area> safeArea) {
    game.Resize(size, safeArea);
    game.Wait(0.1);
  };
  resize({1080, 2340}, Area{0, 0, 1080, 2250});
  EXPECT_EQ(pixels("Header"), glm::ivec4(0, 2090, 1080, 2250));
  EXPECT_EQ(pixels("Content"), glm::ivec4(40, 40, 1040, 2050));
  // The content stays 1000 wide, so its margin grows to (1440 - 1000) / 2 = 220, while the header
  // still spans the screen.
  resize({1440, 1920}, {});
  EXPECT_EQ(pixels("Header"), glm::ivec4(0, 1760, 1440, 1920));
  EXPECT_EQ(pixels("Content"), glm::ivec4(220, 40, 1220, 1720));
}

TEST(Pieces, AButtonSinksInUnderTheFingerAndComesBack) {
  Harness game({.drawing = Drawing::Offscreen, .sound = false});
  Object& button = game.OpenObject("ui/Button");
  const Vec2 middle = game.PixelsOf(button);
  auto drawnWidth = [&] {
    game.Screenshot();
    game.Wait(0.3);
    const Picture picture = game.Screenshot();
    int width = 0;
    for (int x = 0; x < picture.width; ++x) width += picture.At(x, static_cast<int>(middle.y))[0] > 128;
    return width;
  };
  const int atRest = drawnWidth();
  game.Press(middle);
  game.Step();
  EXPECT_NEAR(drawnWidth(), atRest - 12, 2);
  // Only the drawn pixels shrink; the object's own scale is left alone.
  EXPECT_EQ(button.LocalScale(), Vec3(1));
  game.Release();
  EXPECT_EQ(drawnWidth(), atRest);
}

TEST(Pieces, ASwitchThatIsTappedWhileItSlidesComesToRestAtItsEnd) {
  Harness game;
  Object& toggle = game.OpenObject("ui/Toggle");
  const Rect& knob = *toggle.FindBelow("Knob")->GetRect();
  const float off = knob.LocalPosition().x;
  game.Tap(toggle);
  EXPECT_NE(knob.AnchoredPosition().x, -8);
  // Follows the first tap without a wait, so the knob has to turn back in mid-slide.
  game.Tap(toggle);
  game.Wait(0.3);
  EXPECT_FLOAT_EQ(knob.LocalPosition().x, off);
}

TEST(Pieces, CapitalsAreDrawnButTheWordsStayAsWritten) {
  Harness game;
  Text& label = *game.Open<Button>("ui/Button").GetLabel();
  label.text = "Zurück";
  std::u32string drawn;
  // The dots of a cut text have no sign, so this loop needs the word to fit.
  for (const auto& placed : label.Layout().signs) drawn += placed.sign->glyph->character;
  EXPECT_EQ(drawn, U"ZURÜCK");
  EXPECT_EQ(label.Plain(), "Zurück");
}

}  // namespace
}  // namespace engine
