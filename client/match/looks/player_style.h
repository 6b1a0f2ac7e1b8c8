#pragma once
// What a card's player wears: for each part of a uniform, pictures that are laid on top of each other.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

enum class TeamCategory { All, Local, Visitor };
enum class UnitUniformSlot { Body, Helmet };

struct TextureLayer {
  RECORD(assetId, mainColor, teamCategory);
  std::string assetId;           // in the TexturesCollection
  Colour mainColor{0, 0, 0, 0};  // all zero: no tint
  TeamCategory teamCategory{};   // the side that wears it
};

struct UniformSlot {
  RECORD(name, layers);
  std::string name;
  std::vector<TextureLayer> layers;  // the lowest first
};

struct Uniform {
  RECORD(name, slots);
  std::string name;
  std::vector<UniformSlot> slots;

  const UniformSlot* GetLayersBySlot(std::string_view slot) const;
};

// Every look-up of this file gives the first of that name, or null and an error in the log.
class PlayerStyle : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  void OnLoaded() override;
  const Uniform* GetUniform(std::string_view uniformName) const;
  const UniformSlot* GetUniformSlot(std::string_view uniformName, std::string_view uniformSlot) const;

 private:
  std::vector<Uniform> m_uniforms;
};

class PlayerStyleGlobalConfiguration : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  std::string GetStyleAddress(std::string_view id) const { return stylesAddress + "/" + std::string(id); }

  std::string stylesAddress;
  std::vector<std::string> tags;  // a tag's place is its bit
};

struct TextureAsset {
  RECORD(id, mainTexture, tags);
  std::string id;
  engine::ContentRef<Sprite> mainTexture;
  std::int32_t tags = 0;  // -1: all

  static std::int32_t GetTag(std::string_view tag, const PlayerStyleGlobalConfiguration& configuration);  // or 0
  bool HasTag(std::int32_t flag) const { return tags == -1 || (flag != 0 && (tags & flag) == flag); }
};

class TexturesCollection : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  void OnLoaded() override;
  const TextureAsset* GetTextureAsset(std::string_view id) const;

 private:
  std::vector<TextureAsset> m_collection;
};

}  // namespace Kalvon::ZarnVorda
