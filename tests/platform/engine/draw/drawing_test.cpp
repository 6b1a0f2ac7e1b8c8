// What cameras show, drawn without a display.

#include <gtest/gtest.h>

#include <glm/gtc/matrix_transform.hpp>

#include "platform/engine/core/frame.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/graphics.h"
#include "platform/engine/draw/painter.h"
#include "platform/engine/draw/renderers.h"

namespace engine {
namespace {

// Renders small scenes and painted canvases offscreen and compares single pixels, counts of pixels
// or numbers of drawing calls with worked values. A test first makes an Engine, since the helpers
// create objects in it, then builds a scene or sets a canvas source, steps a frame and reads the
// target back. Tests of coordinates and ray hits run with Drawing::None, as they need no pixels.
// The canvas source is set through a free function and is reset before the locals that it refers
// to end.
constexpr Colour kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

Asset<Texture> Plain(int width, int height, std::array<std::uint8_t, 4> colour) {
  Picture picture{width, height, {}};
  for (int i = 0; i < width * height; ++i) picture.rgba.insert(picture.rgba.end(), colour.begin(), colour.end());
  return Texture::From(std::move(picture));
}

using Rgba = std::array<int, 4>;
// Widens the bytes to int, so that expected values such as 10 * i fit in braces without narrowing.
Rgba At(const Picture& picture, int x, int y) {
  const std::uint8_t* pixel = picture.At(x, y);
  return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

Engine Offscreen(IVec2 size = {64, 64}) {
  return Engine({.drawing = Drawing::Offscreen, .sound = false, .size = size});
}

// A camera that looks down from above: x to the right, z up.
Camera& FromAbove() {
  Camera& camera = CreateObject("camera").Add<Camera>();
  camera.orthographic = true;
  // Half the height of the view: 4 units fill 64 pixels, so one unit is 16 pixels in the tests
  // below.
  camera.orthographicSize = 2;
  camera.GetObject().SetPosition({0, 10, 0});
  camera.GetObject().SetEuler({90, 0, 0});
  return camera;
}

MeshRenderer& Body(std::string shape, Colour colour, std::string shader = "unlit") {
  auto& body = CreateObject(shape).Add<MeshRenderer>();
  body.shape = shape;
  body.OwnMaterial().shader = std::move(shader);
  body.OwnMaterial().SetColour("_Color", colour);
  return body;
}

Picture ComposeRedSprite() {
  Camera& camera = CreateObject("camera").Add<Camera>();
  camera.SetEnabled(false);
  camera.orthographic = true;
  // Twice 2.56 is 5.12 units, the size of a 512 pixel sprite at 100 pixels to the unit, so its
  // edges meet those of the view exactly.
  camera.orthographicSize = 2.56f;
  camera.background = Colour{0, 0, 0, 0};
  camera.GetObject().SetPosition({0, 0, -5});
  CreateObject("sprite").Add<SpriteRenderer>().sprite = Sprite::Whole(Plain(512, 512, {255, 0, 0, 255}), {0.5f, 0.5f});
  camera.target = TemporaryTarget(256, 256);
  camera.Render();
  return camera.target->Read();
}

TEST(Drawing, ASpriteFillsACameraOfItsSize) {
  Engine engine = Offscreen();
  Picture picture = ComposeRedSprite();
  ASSERT_EQ(picture.width, 256);
  for (int y = 0; y < 256; ++y) {
    for (int x = 0; x < 256; ++x) ASSERT_EQ(At(picture, x, y), (Rgba{255, 0, 0, 255})) << x << " " << y;
  }
}

TEST(Drawing, WithoutGraphicsPicturesAreTransparent) {
  Engine engine({.drawing = Drawing::None, .sound = false});
  Picture picture = ComposeRedSprite();
  ASSERT_EQ(picture.width, 256);
  ASSERT_EQ(picture.rgba.size(), 256u * 256 * 4);
  EXPECT_EQ(std::ranges::count(picture.rgba, 0), 256 * 256 * 4);
  engine.Step(0.1);
  EXPECT_EQ(ReadTarget({0, 0, 8, 8}).rgba.size(), 8u * 8 * 4);
}

TEST(Drawing, MarksOnTheFieldLieBelowWhatStandsThere) {
  Engine engine = Offscreen();
  FromAbove();
  Body("plane", kGreen, "ground").GetObject().SetLocalScale({10, 1, 10});
  Body("cube", kBlue).GetObject().SetPosition({0, 0.2f, 0});
  auto& mark = CreateObject("mark").Add<SpriteRenderer>();
  mark.sprite = Sprite::Whole(Plain(300, 50, {255, 0, 0, 255}), {0.5f, 0.5f});
  // Height 5 is well above the cube, whose top is at 0.7, so by distance alone the mark would
  // cover it.
  mark.GetObject().SetPosition({0, 5, 0});
  mark.GetObject().SetEuler({90, 0, 0});
  auto colours = [&] {
    engine.Step(0.1);
    Picture picture = ReadTarget({0, 0, 64, 64});
    // Pixel 14 is 18 pixels left of the middle, about 1.1 units: past the cube's edge at 0.5 but
    // within the mark, which reaches 1.5.
    return std::array{At(picture, 32, 32), At(picture, 14, 32)};
  };
  mark.sortingLayer = "Field";
  EXPECT_EQ(colours(), (std::array{Rgba{0, 0, 255, 255}, Rgba{255, 0, 0, 255}}));
  mark.sortingLayer = "Default";
  EXPECT_EQ(colours(), (std::array{Rgba{255, 0, 0, 255}, Rgba{255, 0, 0, 255}}));
}

TEST(Drawing, ABlockGoesBeforeItsMaterialUntilItIsEmptied) {
  Engine engine = Offscreen();
  FromAbove();
  auto& renderer = Body("cube", {1, 1, 1, 1});
  auto middle = [&] {
    engine.Step(0.1);
    return At(ReadTarget({32, 32, 1, 1}), 0, 0);
  };
  MaterialBlock block;
  block.SetTexture("_MainTex", Plain(4, 4, {0, 0, 255, 255}));
  renderer.SetBlock(block);
  MaterialBlock other;
  renderer.GetBlock(other);
  // A colour that the block does not hold reads as zeros and not as the material's white.
  EXPECT_EQ(other.GetColour("_Color"), (Colour{0, 0, 0, 0}));
  other.SetColour("_Color", {1, 1, 0.4f, 1});
  renderer.SetBlock(other);
  // The blue texture survived the round trip through GetBlock, and 255 * 0.4 gives 102.
  EXPECT_EQ(middle(), (Rgba{0, 0, 102, 255}));
  // One material's block takes the place of the common one for that material.
  renderer.GetBlock(other, 0);
  other.SetColour("_Color", kBlue);
  renderer.SetBlock(other, 0);
  EXPECT_EQ(middle(), (Rgba{0, 0, 255, 255}));
  // An empty common block also ends the one set for material 0; otherwise the cube would stay
  // blue.
  renderer.SetBlock({});
  EXPECT_EQ(middle(), (Rgba{255, 255, 255, 255}));
}

TEST(Drawing, CamerasSeeTheirLayersInTheOrderOfTheirDepth) {
  Engine engine = Offscreen();
  Camera &far = FromAbove(), &near = FromAbove();
  far.layers = LayerMask("Default");
  near.layers = LayerMask("Composition");
  // Without a background the second camera keeps the picture of the first, which the check at
  // pixel 38 needs.
  near.background.reset();
  near.depth = 1;
  Body("cube", kRed);
  auto& small = Body("cube", kBlue);
  small.GetObject().layer = LayerByName("Composition");
  small.GetObject().SetPosition({0, -5, 0});
  small.GetObject().SetLocalScale({0.5f, 0.5f, 0.5f});
  engine.Step(0.1);
  EXPECT_EQ(At(ReadTarget({32, 32, 1, 1}), 0, 0), (Rgba{0, 0, 255, 255}));  // the later picture covers, though below
  // 6 pixels are 0.375 units from the middle: outside the small cube's 0.25 and inside the large
  // one's 0.5.
  EXPECT_EQ(At(ReadTarget({38, 32, 1, 1}), 0, 0), (Rgba{255, 0, 0, 255}));
  EXPECT_EQ(LayerByName("Nowhere"), -1);
}

TEST(Drawing, PointsFindTheirWayBetweenScreenAndWorld) {
  Engine engine({.drawing = Drawing::None, .sound = false, .size = {540, 960}});
  Camera& camera = CreateObject("camera").Add<Camera>();
  camera.GetObject().SetPosition({0, 37, -23});
  camera.GetObject().SetEuler({62, 0, 0});
  for (bool orthographic : {false, true}) {
    camera.orthographic = orthographic;
    // seen.z carries the depth, without which a screen point could not be led back to one world
    // point.
    Vec3 point(2, 0, 5), seen = camera.WorldToScreen(point);
    EXPECT_GT(seen.x, 270);
    EXPECT_NEAR(glm::distance(camera.ScreenToWorld({seen.x, seen.y}, seen.z), point), 0, 0.001f);
    Ray ray = camera.ScreenRay({seen.x, seen.y});
    // The default plane is the ground at height 0, where the point lies, so the ray must pass
    // through the point itself.
    auto hit = Plane{}.Meet(ray);
    ASSERT_TRUE(hit);
    EXPECT_NEAR(glm::distance(ray.origin + ray.direction * *hit, point), 0, 0.001f);
  }
}

TEST(Drawing, RaysHitTheNearestEnabledArea) {
  Engine engine({.drawing = Drawing::None, .sound = false});
  auto &far = CreateObject("far").Add<AreaCollider>(), &near = CreateObject("near").Add<AreaCollider>();
  far.GetObject().SetPosition({0, 0, 5});
  near.GetObject().SetPosition({0, 0, 2});
  far.size = {4, 4};
  Ray ray{{0, 0, 0}, {0, 0, 1}};
  EXPECT_EQ(CastAgainstColliders(ray), &near);
  // Shifted by 1, the ray passes beside the near area and still meets the far one, which reaches 2
  // to each side.
  EXPECT_EQ(CastAgainstColliders({{1, 0, 0}, {0, 0, 1}}), &far);
  near.SetEnabled(false);
  EXPECT_EQ(CastAgainstColliders(ray), &far);
  EXPECT_EQ(CastAgainstColliders({{0, 0, 0}, {0, 0, -1}}), nullptr);
}

// --- flat things

TEST(Painting, ClipsCutWhatLiesOutside) {
  Engine engine = Offscreen();
  SetCanvasSource([](std::vector<PaintedCanvas>& canvases) {
    canvases.push_back({.paint = [](Painter& painter) {
      painter.PushClip({0, 0, 32, 64});
      // Clips intersect: x from 16 to 32 and y from 16 to 32 remain, which is the 16 by 16 counted
      // below.
      painter.PushClip({16, 16, 100, 16});
      painter.Picture(nullptr, {}, {0, 0, 64, 64}, {kRed, kRed, kRed, kRed});
      painter.PopClip();
      painter.PopClip();
      painter.Picture(nullptr, {}, {40, 0, 8, 8}, {kBlue, kBlue, kBlue, kBlue});
    }});
  });
  engine.Step(0.1);
  SetCanvasSource(nullptr);
  Picture picture = ReadTarget({0, 0, 64, 64});
  int red = 0;
  for (int i = 0; i < 64 * 64; ++i) red += picture.At(i % 64, i / 64)[0] == 255;
  EXPECT_EQ(red, 16 * 16);
  EXPECT_EQ(At(picture, 16, 16), (Rgba{255, 0, 0, 255}));
  EXPECT_EQ(At(picture, 44, 4), (Rgba{0, 0, 255, 255}));
}

// A menu: many pictures and texts over one another, parts of them in a list that is cut off.
TEST(Painting, AScreenOfManyPicturesTakesFewCalls) {
  Engine engine = Offscreen({540, 960});
  std::vector<Asset<Sprite>> icons;
  for (int i = 0; i < 80; ++i) {
    // Each icon has a width and a texture of its own, so few calls are possible only when textures
    // share a page.
    icons.push_back(Sprite::Whole(Plain(64 + i, 64, {static_cast<std::uint8_t>(i), 0, 0, 255})));
  }
  SetCanvasSource([&](std::vector<PaintedCanvas>& canvases) {
    canvases.push_back({.paint = [&](Painter& painter) {
      for (std::size_t i = 0; i < icons.size(); ++i) {
        float x = static_cast<float>(i % 8) * 64, y = static_cast<float>(i / 8) * 90;
        // A clip opens at the first and closes at the eighth icon of a row; 80 icons make ten full
        // rows, so pushes and pops balance. The last column ends at 508 and is cut at 500.
        if (i % 8 == 0) painter.PushClip({0, y, 500, 80});
        painter.Picture(*icons[i], {x, y + 20, 60, 60});
        painter.Line("Level " + std::to_string(i), {x, y}, 16);
        if (i % 8 == 7) painter.PopClip();
      }
    }});
  });
  engine.Step(0.1);
  // The source refers to icons, so it is taken away before they end.
  SetCanvasSource(nullptr);
  EXPECT_GE(Graphics::Get()->calls, 1);
  // 80 pictures and 80 lines under ten clips: neither a new clip nor a change between picture and
  // text may begin a call each time.
  EXPECT_LE(Graphics::Get()->calls, 3);
}

TEST(Painting, OnlyWhatHidesTheWholeScreenSparesWhatLiesBelow) {
  Engine engine = Offscreen();
  const Asset<Sprite> below = Sprite::Whole(Plain(600, 600, {0, 0, 255, 255}));  // on a page of its own
  Picture holed = Plain(8, 8, {255, 0, 0, 255})->Pixels();
  holed.rgba[3] = 0;
  const auto plain = Sprite::Whole(Plain(8, 8, {255, 0, 0, 255})), withHole = Sprite::Whole(Texture::From(holed));
  constexpr Area kWhole{0, 0, 64, 64};
  Material light;
  light.shader = "additive";

  struct Case {
    std::string_view name;
    std::function<void(Painter&)> cover;
    bool hides = false;
  };
  const Case cases[] = {
      {"opaque", [&](Painter& painter) { painter.Picture(*plain, kWhole); }, true},
      {"half transparent",
       [&](Painter& painter) {
         painter.Picture(*plain, kWhole, {1, 1, 1, 0.5f});
       }},
      {"with a hole", [&](Painter& painter) { painter.Picture(*withHole, kWhole); }},
      {"still sliding in",
       [&](Painter& painter) {
         painter.Picture(*plain, {1, 0, 64, 64});
       }},
      {"turned",
       [&](Painter& painter) {
         // Turned by 0.8 radians about the middle, the square leaves the corners of the screen
         // open.
         painter.SetPlane(glm::rotate(glm::translate(Mat4(1), Vec3(32, 32, 0)), 0.8f, Vec3(0, 0, 1)));
         painter.Picture(*plain, {-32, -32, 64, 64});
       }},
      {"cut off",
       [&](Painter& painter) {
         painter.PushClip({0, 0, 64, 32});
         painter.Picture(*plain, kWhole);
         painter.PopClip();
       }},
      {"made of light",
       [&](Painter& painter) {
         painter.SetLook(Look::Of(&light));
         painter.Picture(*plain, kWhole);
       }},
  };
  for (const Case& each : cases) {
    SetCanvasSource([&](std::vector<PaintedCanvas>& canvases) {
      canvases.push_back({.paint = [&](Painter& painter) { painter.Picture(*below, kWhole); }});
      canvases.push_back({.paint = each.cover});
    });
    engine.Step(0.1);
    SetCanvasSource(nullptr);
    const Picture picture = ReadTarget({0, 0, 64, 64});
    bool isBelowSeen = false;
    // The covers have no blue, so any blue comes from the lower picture.
    for (int i = 0; i < 64 * 64; ++i) isBelowSeen |= picture.At(i % 64, i / 64)[2] > 0;
    EXPECT_EQ(isBelowSeen, !each.hides) << each.name;
    // The lower picture is on another page and costs a call of its own, which is saved when it is
    // hidden.
    EXPECT_EQ(Graphics::Get()->calls, each.hides ? 1 : 2) << each.name;
  }
}

TEST(Painting, MorePicturesThanFitInMemoryAreAllShown) {
  Engine engine = Offscreen();
  std::vector<Asset<Sprite>> large;
  for (int i = 0; i < 24; ++i) {
    // Red is 10 * i, at most 230, and tells which picture is seen. Together they hold 24 million
    // pixels, 96 MB at four bytes each.
    large.push_back(Sprite::Whole(Plain(1000, 1000, {static_cast<std::uint8_t>(10 * i), 99, 0, 255})));
  }
  SetCanvasSource([&](std::vector<PaintedCanvas>& canvases) {
    canvases.push_back({.paint = [&](Painter& painter) {
      for (std::size_t i = 0; i < large.size(); ++i) {
        painter.Picture(*large[i], {static_cast<float>(i % 8) * 8, static_cast<float>(i / 8) * 8, 8, 8});
      }
    }});
  });
  // The second frame is the one read, so the pictures must hold when drawn again and not just
  // after a first load.
  for (int frame = 0; frame < 2; ++frame) engine.Step(0.1);
  SetCanvasSource(nullptr);
  Picture picture = ReadTarget({0, 0, 64, 64});
  for (int i = 0; i < 24; ++i) {
    EXPECT_EQ(At(picture, i % 8 * 8 + 4, i / 8 * 8 + 4), (Rgba{10 * i, 99, 0, 255})) << i;
  }
}

}  // namespace
}  // namespace engine
