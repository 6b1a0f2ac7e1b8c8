/*
 * Makes textures and sprites out of pixels, and stores the values that shaders read by name. IdOf
 * turns a property's name into a number; the setters go through Make, which adds an entry when
 * there is none, and the getters through Find, which does not. A material fills this store from
 * its file's settings once it is loaded.
 */
#include "platform/engine/draw/assets.h"

#include <algorithm>
#include <map>

namespace engine {

Asset<Texture> Texture::From(Picture picture, std::string name, TextureFormat format) {
  auto texture = std::make_shared<Texture>();
  picture.width = std::max(picture.width, 0);
  picture.height = std::max(picture.height, 0);
  // Cuts off surplus bytes as well as filling up: a 2 x 3 picture ends with 24 bytes. The factors
  // are widened first, so that the product is not formed in int.
  picture.rgba.resize(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height) * 4);
  // Runs after the filling, so pixels added above become opaque black.
  if (format == TextureFormat::Rgb24) {
    for (std::size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
  }
  texture->m_picture = std::move(picture);
  texture->name = std::move(name);
  return texture;
}

Asset<Sprite> Sprite::Whole(Asset<Texture> texture, Vec2 pivot) {
  auto sprite = std::make_shared<Sprite>();
  if (texture) {
    sprite->name = texture->name;
    sprite->part = {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
  }
  sprite->texture = std::move(texture);
  sprite->pivot = pivot;
  return sprite;
}

// --- values

int ShaderValues::IdOf(std::string_view property) {
  static std::map<std::string, int, std::less<>> ids;
  auto found = ids.find(property);
  // The size is read before the entry goes in: the first name gets 0, the next 1. Numbers hold for
  // the life of the process.
  if (found == ids.end()) found = ids.emplace(property, static_cast<int>(ids.size())).first;
  return found->second;
}

const ShaderValues::Value* ShaderValues::Find(int id) const {
  auto found = std::ranges::find(m_values, id, &Value::id);
  return found == m_values.end() ? nullptr : &*found;
}

// The reference, like Find's pointer, lasts only until another entry is added, as the vector may
// then move.
ShaderValues::Value& ShaderValues::Make(int id) {
  if (const Value* found = Find(id)) return const_cast<Value&>(*found);
  return m_values.emplace_back(Value{id, {}, {}});
}

const Vec4* ShaderValues::FindVector(int id) const {
  const Value* value = Find(id);
  return value && value->vector ? &*value->vector : nullptr;
}

const Texture* ShaderValues::FindTexture(int id) const {
  const Value* value = Find(id);
  return value ? value->texture.get() : nullptr;
}

Vec4 ShaderValues::GetVector(std::string_view property) const {
  const Vec4* value = FindVector(IdOf(property));
  return value ? *value : Vec4(0);
}

Colour ShaderValues::GetColour(std::string_view property) const {
  Vec4 value = GetVector(property);
  return {value.x, value.y, value.z, value.w};
}

Asset<Texture> ShaderValues::GetTexture(std::string_view property) const {
  const Value* value = Find(IdOf(property));
  return value ? value->texture : nullptr;
}

void ShaderValues::SetVector(std::string_view property, Vec4 value) { Make(IdOf(property)).vector = value; }

void ShaderValues::SetTexture(std::string_view property, Asset<Texture> texture) {
  Make(IdOf(property)).texture = std::move(texture);
}

// --- materials

Colour Material::GetColour(std::string_view property) const {
  // Asks first whether a vector is set, since the base returns the same zeros for unset as for
  // transparent black.
  return FindVector(IdOf(property)) ? ShaderValues::GetColour(property) : Colour{};
}

// The values themselves have no form in a file; they are listed so that copies carry them.
void Material::Describe(Fields& fields) {
  DataAsset::Describe(fields);
  fields("shader, set, values", shader, m_settings, static_cast<ShaderValues&>(*this));
}

// Later settings win over earlier ones of the same name. Within one setting, colour, number and
// vector share a slot, so a vector replaces a number; the texture has its own.
void Material::OnLoaded() {
  for (const Setting& setting : m_settings) {
    if (setting.colour) SetColour(setting.name, *setting.colour);
    if (setting.number) SetFloat(setting.name, *setting.number);
    if (setting.vector) SetVector(setting.name, *setting.vector);
    if (setting.texture) SetTexture(setting.name, *setting.texture);
  }
}

// Known to files by its name. FIELDS would list each value by itself.
static const bool s_materialKnown = AddType<Material>("Material");

}  // namespace engine
