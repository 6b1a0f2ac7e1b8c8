#pragma once
// What is loaded once and shared: pictures, sprites, materials, templates and other authored records.

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/data_asset.h"
#include "platform/engine/core/fields.h"

namespace engine {

struct Template {
  Asset<Object> root;
};  // an object tree outside every scene; Copy(*root)
struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint8_t> rgba;
};  // lower left row first
enum class TextureFormat { Rgba32, Argb32, Rgb24 };
class Texture {
 public:
  std::string name;
  int Width() const, Height() const;
  const Picture& Pixels() const;
  static Asset<Texture> From(Picture, std::string name = {}, TextureFormat = TextureFormat::Rgba32);
  static Asset<Texture> Decode(std::span<const std::byte> file,
                               std::string name = {});  // PNG, JPG, BMP, SVG; null when unreadable
};
struct Sprite {
  std::string name;
  Asset<Texture> texture;
  Area part;
  Vec2 pivot{0.5f, 0.5f};
  Vec4 border{0};
  float pixelsPerUnit = 100;
  static Asset<Sprite> Whole(Asset<Texture>, Vec2 pivot = {0, 0});
};  // the whole texture
std::vector<std::byte> EncodePng(const Picture&), EncodeJpg(const Picture&), EncodeBmp(const Picture&);
class Material : public DataAsset {
 public:
  std::string shader = "unlit";
  Colour GetColour(std::string_view property) const;
  float GetFloat(std::string_view) const;
  Asset<Texture> GetTexture(std::string_view) const;
  void SetColour(std::string_view, Colour);
  void SetFloat(std::string_view, float);
  void SetVector(std::string_view, Vec4);
  void SetTexture(std::string_view, Asset<Texture>);
};
class MaterialBlock {
 public:  // overrides per renderer; an unset colour or vector reads 0, 0, 0, 0
  Colour GetColour(std::string_view) const;
  Vec4 GetVector(std::string_view) const;
  float GetFloat(std::string_view) const;
  void SetColour(std::string_view, Colour);
  void SetVector(std::string_view, Vec4);
  void SetFloat(std::string_view, float);
  void SetTexture(std::string_view, Asset<Texture>);
  void Clear();
};

}  // namespace engine
