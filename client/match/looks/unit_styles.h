#pragma once
// What a unit's look takes by name besides his uniform: hair, skin and the digits of his number. A name that is not
// there is an error in the log.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class UnitStylesCollection : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  struct HairStyle {
    RECORD(name, hair, offset);
    std::string name;  // "QB_hair_default"
    engine::Asset<engine::Template> hair;
    Vec3 offset{0};
  };

  const HairStyle* GetHairStyle(std::string_view position, std::string_view style) const;
  std::optional<Colour> GetHairColor(const std::string& color) const;
  std::optional<Colour> GetSkinColor(const std::string& color) const;

 private:
  std::vector<HairStyle> m_hairStyles;
  std::map<std::string, Colour> m_hairColors, m_skincolors;
};

class UnitTexturesCollection : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  struct NumberConfig {
    RECORD(id, offset, showNumber);
    std::string id;
    Vec2 offset{0};
    bool showNumber = true;
  };

  // An empty id gives null without an error.
  engine::Asset<engine::Texture> FindNumTexture(const std::string& id) const;
  const NumberConfig* GetNumberConfig(std::string_view id) const;

 private:
  std::map<std::string, engine::Asset<engine::Texture>> m_numTextures;
  std::vector<NumberConfig> m_numberConfigs;
};

// A row of the game data's "unitStyles".
struct UnitUniformStyle {
  struct Style {
    std::string uniformTexture, helmetTexture, numbersTexture;
  };
  Style local, visitor;
};

class ZarnUnitManager : public MonoSingleton<ZarnUnitManager> {
  DECLARE_FIELDS();

 public:
  const UnitTexturesCollection* TexturesCollection() const { return m_texturesCollection.get(); }
  const UnitStylesCollection* UnitStyleCollection() const { return m_unitStyleCollection.get(); }
  const UnitUniformStyle* GetUnitStyle(const std::string& id) const;  // null for an unknown one

 private:
  void OnSingletonAwake() override;

  engine::Asset<UnitTexturesCollection> m_texturesCollection;
  engine::Asset<UnitStylesCollection> m_unitStyleCollection;
  std::map<std::string, UnitUniformStyle> m_unitStyles;
};

// Whole materials for a side, for models that are not dressed piece by piece.
class ZarnTeamStyle : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  engine::Asset<engine::Material> clothMaterial, helmetMaterial;
};

class ZarnUniformSetList : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  struct ZarnUniformSet {
    RECORD(id, localStyle, visitorStyle);
    std::string id;
    engine::Asset<ZarnTeamStyle> localStyle, visitorStyle;
  };

  const ZarnUniformSet* FindUniformSet(std::string_view id) const;  // null for an unknown one

 private:
  std::vector<ZarnUniformSet> m_uniformSets;
};

}  // namespace Kalvon::ZarnVorda
