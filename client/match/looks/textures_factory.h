#pragma once
// Makes the body and helmet textures of a match from the cards' styles. Cards that wear the same share one texture,
// which also lets a team be drawn in few calls. It stands beside the app core, since it begins before the scene.

#include "client/app/core/singleton.h"
#include "client/match/looks/player_style.h"

namespace Kalvon::ZarnVorda {

struct TeamCardsSet {
  TeamCategory category = TeamCategory::All;
  std::vector<std::string> cards;
  std::string favoriteTeam;

  void AddCards(const std::vector<std::string>& newCards);  // those that it lacks
};

struct UniformTexturesSet {
  engine::Asset<engine::Texture> uniformTexture, helmetTexture;  // either may be missing
};

using TeamTexturesList = std::vector<std::map<std::string, UniformTexturesSet, std::less<>>>;  // by set and card

class TexturesFactory : public MonoSingleton<TexturesFactory> {
  DECLARE_FIELDS();

 public:
  // The first loads the styles and starts loading their pictures; the second waits for those and uses all of it up.
  Task<> LoadUniformResources(std::vector<TeamCardsSet> sets, std::string uniform);
  Task<TeamTexturesList> CreateTexturesFromUniformResources();

  // A single one, of a style's id or of one that is loaded; null when the style lacks the slot.
  Task<engine::Asset<engine::Texture>> CreateTexture(std::string style, std::string uniform, std::string slot,
                                                     TeamCategory teamCategory, std::string favTeam);
  Task<engine::Asset<engine::Texture>> CreateTexture(std::string uniform, std::string slot, TeamCategory teamCategory,
                                                     engine::Asset<PlayerStyle> playerStyle, std::string favTeam);

  static std::string GetFavoriteTeamTextureAddress(std::string_view favTeam, std::string_view slot,
                                                   TeamCategory category);

 private:
  struct TextureConfig {
    RECORD(slot, outputTextureSize, textureFormat);
    std::string slot;
    int outputTextureSize = 256;
    engine::TextureFormat textureFormat{};
  };
  struct Layer {
    std::string address;
    Colour tint;
    std::size_t index;
    bool operator==(const Layer&) const = default;
  };
  struct Recipe {
    std::string slot;
    std::vector<Layer> layers;
    bool operator==(const Recipe&) const = default;
  };
  struct Order {
    std::size_t set;
    std::string card;
    UnitUniformSlot slot;
    std::size_t recipe;
  };
  struct Resources {
    TeamTexturesList textures;  // an empty entry for each card
    std::vector<Order> orders;
    std::vector<Recipe> recipes;
    std::map<std::string, engine::Load<Sprite>> sprites;
  };

  engine::Load<PlayerStyle> LoadStyle(const std::string& id) const;
  Recipe RecipeOf(std::string_view card, const UniformSlot& slot, TeamCategory category,
                  std::string_view favTeam) const;
  static std::size_t Prepare(Resources& resources, Recipe recipe);
  Task<engine::Asset<engine::Texture>> Compose(std::shared_ptr<Resources> resources, std::size_t recipe);

  std::vector<TextureConfig> m_texturesConfiguration;
  engine::Asset<TexturesCollection> m_texturesCollection;
  engine::Asset<PlayerStyleGlobalConfiguration> m_styleConfig;
  std::shared_ptr<Resources> m_resources;
};

}  // namespace Kalvon::ZarnVorda
