#pragma once
// Pictures, texts and everything that a finger works.

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/engine/core/fields.h"
#include "platform/engine/draw/assets.h"
#include "platform/engine/ui/pointer.h"
#include "platform/engine/ui/rect.h"

namespace engine {

Colour ThemeColour(std::string_view name);  // of the theme; white when unknown
class Graphic : public Component {
 public:  // base of Image and Text
  Colour colour;
  Asset<Material> material;  // none: the normal look
  bool CatchesTouches() const;
  void SetCatchesTouches(bool);
};
class Image : public Graphic, public ILayoutSource {
 public:
  enum class Kind { Simple, Sliced, Filled };
  enum class Fill { Horizontal, Vertical, Radial360 };
  Asset<Sprite> sprite, overrideSprite;
  Kind kind = Kind::Sliced;
  Fill fill = Fill::Horizontal;
  float fillAmount = 1;
  bool keepProportions = false;
  void UseNativeSize();
  LayoutSize SizeOn(int axis) const override;
};
class Text : public Graphic, public ILayoutSource {
 public:
  enum class Align { Left, Centre, Right };
  enum class Vertical { Top, Middle, Bottom };
  std::string text;
  std::string Term() const;
  void SetTerm(std::string);  // a term's translation, also after a change of language
  std::string style = "body";
  float size = 0, minSize = 0;
  bool bold = false, wrap = true, markup = true;  // 0: the style's
  Align align = Align::Centre;
  Vertical vertical = Vertical::Middle;
  std::optional<Colour> outline;
  std::optional<std::array<Colour, 4>> gradient;          // corners as in WorldCorners
  float PreferredWidth() const, PreferredHeight() const;  // unwrapped; at the present width
  std::optional<std::string> LinkAt(Vec2 pixels, const Camera*) const;
  LayoutSize SizeOn(int axis) const override;
};
class Control : public Component {
 public:  // base of the widgets that a finger works
  bool interactable = true;
  Text* GetLabel() const;
  bool IsInteractable() const;
};  // false also below a group that is not
class Button : public Control, public IPointerClick {
 public:
  LayoutEvent<> clicked;
  void Press();  // raises clicked whatever interactable says
  void Runs(const Lifetime& owner,
            std::function<Task<>()> task);  // on a click, one at a time; a further call replaces it
  Image* GetImage() const;
  void OnPointerClick(const PointerEvent&) override;
};
class ToggleGroup : public Component {
 public:
  bool allowNone = false;
};
class Toggle : public Control, public IPointerClick {
 public:
  bool On() const;
  void SetOn(bool);
  void SetWithoutNotify(bool);
  Ref<ToggleGroup> group;
  Ref<Object> mark;
  LayoutEvent<bool> changed;
  void OnPointerClick(const PointerEvent&) override;
};
class Slider : public Control, public IPointerDown, public IDrag {
 public:
  float minimum = 0, maximum = 1;
  bool wholeNumbers = false;
  float Value() const;
  void SetValue(float);
  void SetWithoutNotify(float);
  float Normalised() const;
  void SetNormalised(float);
  Ref<Image> fill;
  Ref<Rect> handle;
  LayoutEvent<float> changed;
  void OnPointerDown(const PointerEvent&) override;
  void OnDrag(const PointerEvent&) override;
};
class Dropdown : public Control, public IPointerClick {
 public:
  std::vector<std::string> options;
  int Index() const;
  void SetIndex(int);
  void SetWithoutNotify(int);
  void Refresh();
  std::string Selected() const;
  LayoutEvent<int> changed;
  void OnPointerClick(const PointerEvent&) override;
};
class TextInput : public Control, public IPointerClick {
 public:
  std::string GetText() const;
  void SetText(std::string);
  void SetWithoutNotify(std::string);
  std::string placeholder;
  bool digits = false, manyLines = false;
  int limit = 0;  // limit in UTF-16 units; 0: none
  void Focus();
  void Unfocus();
  bool Focused() const;
  LayoutEvent<const std::string&> changed, ended;
  void OnPointerClick(const PointerEvent&) override;
};
class ScrollView : public Component, public IPotentialDrag, public IBeginDrag, public IDrag, public IEndDrag {
 public:
  Ref<Rect> content, viewport;
  bool horizontal = false, vertical = true, inertia = true, elastic = true;
  Vec2 Position() const;
  void SetPosition(Vec2);
  float HorizontalPosition() const, VerticalPosition() const;  // 0..1; vertical 1 is the top
  void SetHorizontalPosition(float);
  void SetVerticalPosition(float);
  Vec2 velocity{0};
  void StopMovement();
  LayoutEvent<Vec2> moved;
  void OnPotentialDrag(const PointerEvent&) override;
  void OnBeginDrag(const PointerEvent&) override;
  void OnDrag(const PointerEvent&) override;
  void OnEndDrag(const PointerEvent&) override;
};
class LogView : public Component {
 public:
  int lines = 200;
};  // the engine log over everything

}  // namespace engine
