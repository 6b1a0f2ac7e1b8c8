/*
 * Finds uniforms, slots and texture assets by name in hand-written lists, and turns tag names into
 * bits. The OnLoaded methods use the same look-ups to detect entries that share a name.
 */
#include "client/match/looks/player_style.h"

#include "client/match/looks/find_named.h"

namespace Kalvon::ZarnVorda {

// The pointer leads into this uniform's own list, so it lasts only as long as that list is
// unchanged.
const UniformSlot* Uniform::GetLayersBySlot(std::string_view slot) const {
  const UniformSlot* found = FindNamed(slots, slot, &UniformSlot::name);
  if (!found) Logger::LogError("can't find the layers for slot: {}", slot);
  return found;
}

DEFINE_FIELDS(PlayerStyle, DataAsset, m_uniforms);

void PlayerStyle::OnLoaded() {
  for (const Uniform& uniform : m_uniforms) {
    // A look-up yields the first of a name, so a second entry of that name gets back another
    // address than its own.
    if (GetUniform(uniform.name) != &uniform) Fault("Duplicated uniform in style " + name);
  }
}

const Uniform* PlayerStyle::GetUniform(std::string_view uniformName) const {
  const Uniform* found = FindNamed(m_uniforms, uniformName, &Uniform::name);
  if (!found) Logger::LogError("Uniform {} in style {} not found", uniformName, name);
  return found;
}

const UniformSlot* PlayerStyle::GetUniformSlot(std::string_view uniformName, std::string_view uniformSlot) const {
  const Uniform* uniform = GetUniform(uniformName);
  return uniform ? uniform->GetLayersBySlot(uniformSlot) : nullptr;
}

// The tag at place 3 gives 1 << 3, which is 8. Places repeat after 32, so 33 gives the same bit as
// 1. An unknown tag gives 0, which HasTag accepts only for an asset whose tags are -1.
std::int32_t TextureAsset::GetTag(std::string_view tag, const PlayerStyleGlobalConfiguration& configuration) {
  auto found = std::ranges::find(configuration.tags, tag);
  return found == configuration.tags.end() ? 0 : 1 << ((found - configuration.tags.begin()) % 32);
}

DEFINE_FIELDS(TexturesCollection, DataAsset, m_collection);

void TexturesCollection::OnLoaded() {
  for (const TextureAsset& asset : m_collection) {
    if (GetTextureAsset(asset.id) != &asset) Fault("The " + name + " collection has duplicated keys/ids");
  }
}

const TextureAsset* TexturesCollection::GetTextureAsset(std::string_view id) const {
  const TextureAsset* found = FindNamed(m_collection, id, &TextureAsset::id);
  if (!found) Logger::LogError("The asset with {} in {} collection doesn't exists", id, name);
  return found;
}

DEFINE_FIELDS(PlayerStyleGlobalConfiguration, DataAsset, stylesAddress, tags);

}  // namespace Kalvon::ZarnVorda
