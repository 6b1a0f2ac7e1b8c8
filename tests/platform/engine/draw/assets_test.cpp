// Pictures, materials and the values that a renderer puts before them.

#include "platform/engine/draw/assets.h"

#include <gtest/gtest.h>

#include <string_view>

#include "platform/engine/core/frame.h"

namespace engine {
namespace {

// Checks that pictures survive encoding and decoding, that vector drawings with shapes and texts
// become pixels, and that a copied material is independent of its source. Small inputs are built
// in memory or written inline as SVG, turned into bytes and passed to Texture::Decode, whose empty
// result stands for an unreadable file. Pixel rows count from the bottom.
std::span<const std::byte> BytesOf(std::string_view text) { return std::as_bytes(std::span(text)); }

// The last pixel is white with alpha 0, so a round trip holds only if colour is kept under full
// transparency.
Picture TwoByTwo() { return {2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 0}}; }

TEST(Pictures, ComeBackFromTheirFiles) {
  Picture picture = TwoByTwo();
  EXPECT_EQ(Texture::Decode(EncodePng(picture))->Pixels().rgba, picture.rgba);
  EXPECT_EQ(Texture::Decode(EncodeBmp(picture))->Pixels().rgba, picture.rgba);
  auto jpg = Texture::Decode(EncodeJpg(picture));
  ASSERT_TRUE(jpg);
  // JPEG is lossy and has no alpha, so the size is compared and not the pixels.
  EXPECT_EQ(jpg->Width(), 2);
}

TEST(Pictures, AreDrawnFromVectors) {
  auto texture = Texture::Decode(BytesOf(R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="4">
      <rect width="8" height="2" fill="#ff0000"/></svg>)"),
                                 "icon");
  ASSERT_TRUE(texture);
  EXPECT_EQ(texture->name, "icon");
  EXPECT_EQ(texture->Width(), 8);
  EXPECT_EQ(texture->Pixels().At(0, 3)[0], 255);  // the upper half
  EXPECT_EQ(texture->Pixels().At(0, 0)[3], 0);
}

TEST(Pictures, VectorsMayHoldTexts) {
  Engine engine({.drawing = Drawing::None, .sound = false});
  auto texture = Texture::Decode(BytesOf(R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20">
      <text x="20" y="18" font-size="20" font-weight="bold" text-anchor="middle" fill="#ffffff">II</text></svg>)"));
  ASSERT_TRUE(texture);
  auto inColumn = [&](int x) { return texture->Pixels().At(x, 10)[3] > 100; };
  EXPECT_FALSE(inColumn(20));  // between the letters
  int left = 0, right = 0;
  for (int x = 0; x < 20; ++x) {
    left += inColumn(x);
    // Column 39 - x mirrors x, so 0 pairs with 39 and equal counts mean centred text.
    right += inColumn(39 - x);
  }
  EXPECT_GT(left, 1);
  EXPECT_NEAR(left, right, 1);
}

TEST(Pictures, UnreadableFilesGiveNone) {
  EXPECT_FALSE(Texture::Decode({}));
  EXPECT_FALSE(Texture::Decode(BytesOf("not a picture")));
  std::vector<std::byte> cut = EncodePng(TwoByTwo());
  // Half the file still begins with a valid PNG signature, so the decoder must notice the early
  // end.
  cut.resize(cut.size() / 2);
  EXPECT_FALSE(Texture::Decode(cut));
}

TEST(Materials, CopiesCarryTheirValues) {
  Material material;
  EXPECT_EQ(material.GetColour("_Color"), Colour{});
  material.SetColour("_Color", {1, 0, 0, 1});
  material.shader = "lit";
  auto copy = CopyAsset(material);
  copy->SetColour("_Color", {0, 1, 0, 1});
  EXPECT_EQ(copy->shader, "lit");
  EXPECT_EQ(material.GetColour("_Color"), (Colour{1, 0, 0, 1}));
}

}  // namespace
}  // namespace engine
