#pragma once
// What is loaded once and shared: pictures, sprites, materials and templates.

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/data_asset.h"
#include "platform/engine/core/fields.h"

namespace engine {

// An object tree outside every scene; Copy(*root) brings one to life.
struct Template {
  Asset<Object> root;
};

struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint8_t> rgba;  // lower left row first
  const std::uint8_t* At(int x, int y) const { return &rgba[static_cast<std::size_t>((y * width + x) * 4)]; }
};
std::vector<std::byte> EncodePng(const Picture& picture);
std::vector<std::byte> EncodeJpg(const Picture& picture);
std::vector<std::byte> EncodeBmp(const Picture& picture);

enum class TextureFormat { Rgba32, Argb32, Rgb24 };

class Texture {
 public:
  std::string name;

  int Width() const { return m_picture.width; }
  int Height() const { return m_picture.height; }
  const Picture& Pixels() const { return m_picture; }

  // A picture whose pixels are fewer than its size asks for is filled up with transparent ones. Rgb24 drops the alpha.
  static Asset<Texture> From(Picture picture, std::string name = {}, TextureFormat format = TextureFormat::Rgba32);
  // PNG, JPG, BMP, SVG; null when unreadable. Any thread. Of SVG: shapes, paths, groups, gradients and one-line texts
  // in the game's font, but no masks, filters, clipping or <use>. It is drawn in the size that it names.
  static Asset<Texture> Decode(std::span<const std::byte> file, std::string name = {});

 private:
  friend class Graphics;
  Picture m_picture;
  mutable std::shared_ptr<struct TextureOnCard> m_onCard;  // where it lies in the graphics card's memory, once drawn
};

struct Sprite {
  std::string name;
  Asset<Texture> texture;
  Area part;  // of the texture, in pixels
  Vec2 pivot{0.5f, 0.5f};
  Vec4 border{0};  // left, bottom, right, top: what stays unstretched
  float pixelsPerUnit = 100;
  static Asset<Sprite> Whole(Asset<Texture> texture, Vec2 pivot = {0, 0});
};

// Values that a shader reads by name: "_Color", "_MainTex" and so on.
class ShaderValues {
 public:
  Vec4 GetVector(std::string_view property) const;  // 0, 0, 0, 0 when unset
  Colour GetColour(std::string_view property) const;
  float GetFloat(std::string_view property) const { return GetVector(property).x; }
  Asset<Texture> GetTexture(std::string_view property) const;
  void SetVector(std::string_view property, Vec4 value);
  void SetColour(std::string_view property, Colour value) { SetVector(property, {value.r, value.g, value.b, value.a}); }
  void SetFloat(std::string_view property, float value) { SetVector(property, {value, 0, 0, 0}); }
  void SetTexture(std::string_view property, Asset<Texture> texture);

  // The same by number, for drawing; null when unset.
  static int IdOf(std::string_view property);
  const Vec4* FindVector(int id) const;
  const Texture* FindTexture(int id) const;

 private:
  struct Value {
    int id;
    std::optional<Vec4> vector;
    Asset<Texture> texture;
  };
  const Value* Find(int id) const;
  Value& Make(int id);

  std::vector<Value> m_values;
};

// How a surface looks. Shaders: ground, unlit, lit, unit for shapes; sprite, additive for flat things in the world;
// grey, text for the user interface.
class Material : public DataAsset, public ShaderValues {
 public:
  static constexpr std::string_view kShaders[] = {"unlit",    "lit",    "ground", "unit",
                                                  "additive", "sprite", "text",   "grey"};
  static constexpr std::string_view kProperties[] = {"_Color",       "_FaceColor", "_GlowColor",    "_MainTex",
                                                     "_MaskTex",     "_NumTex",    "_NumTexOffset", "_NumTexSideOffset",
                                                     "_NumberColor", "_Outline",   "_OutlineColor", "_OutlineWidth",
                                                     "_SkinColor",   "_TintColor"};

  std::string shader = "unlit";

  Colour GetColour(std::string_view property) const;  // white when unset
  void Describe(Fields& fields) override;
  void OnLoaded() override;

 private:
  struct Setting {
    std::string name;
    std::optional<Colour> colour;
    std::optional<float> number;
    std::optional<Vec4> vector;
    std::optional<Asset<Texture>> texture;
    RECORD(name, colour, number, vector, texture)
  };
  std::vector<Setting> m_settings;  // as the file gives them
};

// Values of one renderer that go before those of its material.
class MaterialBlock : public ShaderValues {
 public:
  void Clear() { *this = {}; }
};

}  // namespace engine
