#pragma once
// What is seen of the user interface: the base of Image and Text, and Image itself.

#include <optional>

#include "platform/engine/core/fields.h"
#include "platform/engine/draw/assets.h"
#include "platform/engine/ui/rect.h"

namespace engine {

class Painter;

class Graphic : public Component {
  DECLARE_FIELDS();

 public:
  // Told nothing, an object catches touches when one of its components handles them.
  enum class Touches { ByComponents, yes, no };

  Colour colour;
  Asset<Material> material;  // none: the normal look
  Touches touches = Touches::ByComponents;

  bool CatchesTouches() const;
  void SetCatchesTouches(bool catches) { touches = catches ? Touches::yes : Touches::no; }

  // Draws itself into its rectangle, with this in place of its own colour.
  virtual void Paint(Painter& painter, Colour shown) const = 0;
};

class Image : public Graphic, public ILayoutSource {
  DECLARE_FIELDS();

 public:
  enum class Kind { Simple, Sliced, Filled };
  enum class Fill { Horizontal, Vertical, Radial360 };  // from the left, from below, from the top clockwise

  Asset<Sprite> sprite, overrideSprite;  // the second wins; without any nothing is drawn
  Kind kind = Kind::Sliced;
  Fill fill = Fill::Horizontal;
  float fillAmount = 1;  // drawn within 0 to 1
  bool keepProportions = false;

  const Sprite* Shown() const { return overrideSprite ? overrideSprite.get() : sprite.get(); }
  void UseNativeSize();
  LayoutSize SizeOn(int axis) const override;
  void Paint(Painter& painter, Colour shown) const override;
};

}  // namespace engine
