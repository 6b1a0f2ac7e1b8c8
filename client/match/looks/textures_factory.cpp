/*
 * Builds uniform textures by painting a style's layers over each other. LoadUniformResources loads
 * the styles, turns each card's slot into a recipe, requests the sprites and notes in an order
 * which card wears which recipe. CreateTexturesFromUniformResources then composes each recipe once
 * and hands the results out by those orders. The two must run in that sequence, as they share
 * m_resources. The CreateTexture overloads do the same for a single slot with resources of their
 * own.
 */
#include "client/match/looks/textures_factory.h"

#include "client/match/looks/find_named.h"

namespace Kalvon::ZarnVorda {
namespace {

// Worn by cards whose own style can't be loaded.
constexpr char kDefaultStyle[] = "default";

// Stretches the sprite over the whole picture.
void PaintOver(engine::Picture& picture, const Sprite& sprite, Colour tint) {
  const engine::Picture& source = sprite.texture->Pixels();
  const float tints[] = {tint.r, tint.g, tint.b};
  // Samples at pixel centres. For 4 pixels over a part that begins at 10 and is 8 long, pixel 0
  // reads 10 + 0.5 / 4 * 8 = 11 and pixel 3 reads 17, so the result stays inside the part.
  const auto sample = [](int at, int size, float begin, float length) {
    return static_cast<int>(begin + (static_cast<float>(at) + 0.5f) / static_cast<float>(size) * length);
  };
  std::uint8_t* below = picture.rgba.data();
  for (int y = 0; y < picture.height; ++y) {
    const std::uint8_t* row = source.At(0, sample(y, picture.height, sprite.part.y, sprite.part.height));
    for (int x = 0; x < picture.width; ++x, below += 4) {
      const std::uint8_t* above = row + 4 * sample(x, picture.width, sprite.part.x, sprite.part.width);
      // The upper layer's share of the pixel, then what remains visible of the lower one. An
      // opaque sprite with a tint alpha of 0.5 over an opaque pixel gives 0.5 and 0.5.
      const float covers = above[3] / 255.0f * tint.a, shines = below[3] / 255.0f * (1 - covers);
      // Leaves the pixel as it was, and keeps the division below from being 0 / 0 where both
      // layers are transparent.
      if (covers == 0) continue;
      // Colours are stored without their alpha multiplied in, hence the division by the total
      // share. With shares of 0.5 each, 200 over 100 gives 150; over a transparent pixel the upper
      // colour comes out unmixed. Adding 0.5 rounds to the nearest value.
      for (int i = 0; i < 3; ++i) {
        below[i] =
            static_cast<std::uint8_t>((above[i] * tints[i] * covers + below[i] * shines) / (covers + shines) + 0.5f);
      }
      below[3] = static_cast<std::uint8_t>((covers + shines) * 255 + 0.5f);
    }
  }
}

}  // namespace

// Checks against the growing list, so duplicates within newCards are dropped too. The order of
// first appearance is kept.
void TeamCardsSet::AddCards(const std::vector<std::string>& newCards) {
  for (const std::string& card : newCards) {
    if (std::ranges::count(cards, card) == 0) cards.push_back(card);
  }
}

DEFINE_FIELDS(TexturesFactory, MonoSingleton, m_texturesConfiguration, m_texturesCollection, m_styleConfig);

// Any category but Visitor counts as home. Slot Body, team "t1" and Visitor end in
// "Body/t1_Away.png".
std::string TexturesFactory::GetFavoriteTeamTextureAddress(std::string_view favTeam, std::string_view slot,
                                                           TeamCategory category) {
  return fmt::format("PlayerTextures/Assets/FavoriteTeam/{}/{}_{}.png", slot, favTeam,
                     category == TeamCategory::Visitor ? "Away" : "Home");
}

engine::Load<PlayerStyle> TexturesFactory::LoadStyle(const std::string& id) const {
  return engine::Content::Get<PlayerStyle>(m_styleConfig->GetStyleAddress(id + ".asset"));
}

Task<> TexturesFactory::LoadUniformResources(std::vector<TeamCardsSet> sets, std::string uniform) {
  // The local pointer keeps this call's resources alive and separate if a later call replaces
  // m_resources during a wait.
  const auto resources = m_resources = std::make_shared<Resources>();
  std::map<std::string, engine::Load<PlayerStyle>> styles;
  styles.emplace(kDefaultStyle, LoadStyle(kDefaultStyle));
  for (const TeamCardsSet& set : sets) {
    for (const std::string& card : set.cards) {
      // All styles are requested before the first is awaited, and a card that is in several sets
      // is requested once.
      if (!styles.contains(card)) styles.emplace(card, LoadStyle(card));
    }
  }
  for (auto& entry : styles) {
    co_await entry.second.Wait();
    if (!entry.second.Result()) Logger::LogError("Style not found for {}", entry.first);
  }

  for (const TeamCardsSet& set : sets) {
    // One entry per set, in the same order, even for a set without cards; callers rely on the
    // position.
    const std::size_t setIndex = resources->textures.size();
    resources->textures.emplace_back();
    for (const std::string& card : set.cards) {
      // The card gets its entry before anything can fail, so a later look-up finds an empty set
      // instead of no card.
      resources->textures.back().try_emplace(card);
      const auto style = styles[styles[card].Result() ? card : kDefaultStyle].Result();
      if (!style) {
        Logger::LogError("Style not found during loading textures for card {}", card);
        continue;
      }
      for (const UnitUniformSlot slot : {UnitUniformSlot::Body, UnitUniformSlot::Helmet}) {
        if (const UniformSlot* layers = style->GetUniformSlot(uniform, base::NameOf(slot))) {
          // Cards with equal recipes get the same index here, and so will share one texture.
          const std::size_t recipe = Prepare(*resources, RecipeOf(card, *layers, set.category, set.favoriteTeam));
          resources->orders.push_back({setIndex, card, slot, recipe});
        } else {
          Logger::LogError("Slot {} not found during loading textures for card {}", base::NameOf(slot), card);
        }
      }
    }
  }
}

Task<TeamTexturesList> TexturesFactory::CreateTexturesFromUniformResources() {
  // Moving empties m_resources, so a second call without a new load returns an empty list.
  const std::shared_ptr<Resources> resources = std::move(m_resources);
  if (!resources) co_return TeamTexturesList();
  std::vector<engine::Asset<engine::Texture>> made;
  // Recipes are composed one at a time and in order, so a texture's place in this list equals its
  // recipe's index.
  while (made.size() < resources->recipes.size()) {
    engine::Asset<engine::Texture> texture = co_await Compose(resources, made.size());
    made.push_back(std::move(texture));
  }
  for (const Order& order : resources->orders) {
    UniformTexturesSet& worn = resources->textures[order.set][order.card];
    (order.slot == UnitUniformSlot::Body ? worn.uniformTexture : worn.helmetTexture) = made.at(order.recipe);
  }
  co_return std::move(resources->textures);
}

// The arguments are taken by value because the coroutine still needs them after it has been
// suspended.
Task<engine::Asset<engine::Texture>> TexturesFactory::CreateTexture(std::string style, std::string uniform,
                                                                    std::string slot, TeamCategory teamCategory,
                                                                    std::string favTeam) {
  engine::Load<PlayerStyle> load = LoadStyle(style);
  co_await load.Wait();
  if (!load.Result()) {
    load = LoadStyle(kDefaultStyle);
    co_await load.Wait();
  }
  if (!load.Result()) co_return nullptr;
  co_return co_await CreateTexture(uniform, slot, teamCategory, load.Result(), favTeam);
}

Task<engine::Asset<engine::Texture>> TexturesFactory::CreateTexture(std::string uniform, std::string slot,
                                                                    TeamCategory teamCategory,
                                                                    engine::Asset<PlayerStyle> playerStyle,
                                                                    std::string favTeam) {
  const UniformSlot* layers = playerStyle->GetUniformSlot(uniform, slot);
  if (!layers) co_return nullptr;
  // Resources of its own leave those of a match load in m_resources untouched.
  const auto resources = std::make_shared<Resources>();
  const std::size_t recipe = Prepare(*resources, RecipeOf(playerStyle->name, *layers, teamCategory, favTeam));
  co_return co_await Compose(resources, recipe);
}

TexturesFactory::Recipe TexturesFactory::RecipeOf(std::string_view card, const UniformSlot& slot, TeamCategory category,
                                                  std::string_view favTeam) const {
  // If the configuration lacks this tag the bit is 0, and then only assets with all tags count as
  // team art.
  const std::int32_t teamTag = TextureAsset::GetTag("FavoriteTeam", *m_styleConfig);
  Recipe recipe{slot.name, {}};
  for (std::size_t index = 0; index < slot.layers.size(); ++index) {
    const TextureLayer& layer = slot.layers[index];
    // Keeps the layers for both sides and those of the wanted side. Skipping keeps the rest in
    // order, lowest first.
    if (layer.teamCategory != TeamCategory::All && layer.teamCategory != category) continue;
    if (layer.assetId.empty()) {
      Logger::LogError("AssetId in layer {} not found for card {}", index, card);
      continue;
    }
    const TextureAsset* asset = m_texturesCollection->GetTextureAsset(layer.assetId);
    if (!asset) continue;
    // Team art is addressed by team, slot and side instead of by the asset's own picture. An
    // all-zero colour means no tint and becomes the default colour, since its alpha of 0 would
    // make PaintOver skip the whole layer. The index is the place in the style, not among the kept
    // layers, so that the log points to the right entry.
    recipe.layers.push_back({asset->HasTag(teamTag) ? GetFavoriteTeamTextureAddress(favTeam, slot.name, category)
                                                    : asset->mainTexture.address,
                             layer.mainColor == Colour{0, 0, 0, 0} ? Colour{} : layer.mainColor, index});
  }
  return recipe;
}

// Returns the index of an equal recipe if there is one. Recipes are only ever appended, so indices
// given out earlier stay valid.
std::size_t TexturesFactory::Prepare(Resources& resources, Recipe recipe) {
  const auto known = std::ranges::find(resources.recipes, recipe);
  if (known != resources.recipes.end()) return static_cast<std::size_t>(known - resources.recipes.begin());
  for (const Layer& layer : recipe.layers) {
    // Sprites are kept by address, so one that several recipes use is requested once.
    engine::Load<Sprite>& load = resources.sprites[layer.address];
    if (!load.Valid()) load = engine::Content::Get<Sprite>(layer.address);
  }
  resources.recipes.push_back(std::move(recipe));
  return resources.recipes.size() - 1;
}

Task<engine::Asset<engine::Texture>> TexturesFactory::Compose(std::shared_ptr<Resources> resources, std::size_t index) {
  // A copy, so that the loop over its layers survives the waits even if the list of recipes were
  // to grow and move.
  const Recipe recipe = resources->recipes[index];
  const TextureConfig* config = FindNamed(m_texturesConfiguration, recipe.slot, &TextureConfig::slot);
  if (!config) {
    Logger::LogError("Style Category {} not found", recipe.slot);
    co_return nullptr;
  }
  engine::Picture picture;
  picture.width = picture.height = config->outputTextureSize;
  // The new bytes are zero, so the picture starts fully transparent. A size of 256 takes 4 * 256 *
  // 256 = 262144 bytes.
  picture.rgba.resize(static_cast<std::size_t>(4 * picture.width * picture.height));
  for (const Layer& layer : recipe.layers) {
    const engine::Load<Sprite>& load = resources->sprites[layer.address];
    // Waits in layer order, whichever sprite arrives first, because each layer must lie over the
    // ones before it. A failed sprite costs only its own layer.
    co_await load.Wait();
    if (load.Result()) {
      PaintOver(picture, *load.Result(), layer.tint);
    } else {
      Logger::LogError("Addressable failed in operation idx {}", layer.index);
    }
  }
  co_return engine::Texture::From(std::move(picture), recipe.slot, config->textureFormat);
}

}  // namespace Kalvon::ZarnVorda
