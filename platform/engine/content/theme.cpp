/*
 * Looks up colours and text styles by name in the theme held by the content system's store. With
 * no content system an empty theme stands in, so lookups still give defaults.
 */
#include "platform/engine/content/theme.h"

#include "platform/engine/content/content_system.h"

namespace engine {

DEFINE_FIELDS(Theme, DataAsset, colours, styles);

const Theme& Theme::Current() {
  static const Theme none;
  ContentSystem* content = ContentSystem::Find();
  return content ? content->Store().GetTheme() : none;
}

const TextStyle& Theme::Style(std::string_view name) const {
  static const TextStyle plain;
  auto found = styles.find(name);
  // An unknown name falls back to "body", and a theme without that gives the plain style.
  if (found == styles.end()) found = styles.find("body");
  return found == styles.end() ? plain : found->second;
}

std::optional<Colour> Theme::FindColour(std::string_view name) const {
  auto found = colours.find(name);
  return found == colours.end() ? std::nullopt : std::optional(found->second);
}

Colour ThemeColour(std::string_view name) { return Theme::Current().FindColour(name).value_or(Colour{}); }

}  // namespace engine
