#pragma once
// The one place that decides colours and text sizes. Layouts name them and nothing else.

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "platform/engine/core/fields.h"

namespace engine {

struct TextStyle {
  float size = 40;
  bool bold = false;
  Colour colour;
  std::optional<Colour> outline, shadow;
  bool italic = false, capitals = false;  // how it is drawn; the text itself stays as it is
  RECORD(size, bold, colour, outline, shadow, italic, capitals)
};

class Theme : public DataAsset {
  DECLARE_FIELDS();

 public:
  std::map<std::string, Colour, std::less<>> colours;
  std::map<std::string, TextStyle, std::less<>> styles;

  static const Theme& Current();                        // read from ui/theme when first asked for
  const TextStyle& Style(std::string_view name) const;  // the style "body" when unknown
  std::optional<Colour> FindColour(std::string_view name) const;
};

Colour ThemeColour(std::string_view name);  // white when unknown

}  // namespace engine
