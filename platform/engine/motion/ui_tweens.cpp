/*
 * Packs a widget's present value and its goal into four numbers and hands StartValue a place, a
 * reader and a writer for them. Tweens that name the same place compete for it; the parts mask
 * says which of the four numbers one moves, so two with separate bits run side by side. The
 * closures hold plain references, so the lifetime given first has to cover the target; for a
 * rectangle it is that of its object.
 */
#include "platform/engine/motion/tween_run.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Colour and alpha of a graphic are one place. A fade passes bit 8 and a colour change 15, so a
// ColourTo that begins during a FadeTo takes over the alpha too.
Tween Colours(Graphic& graphic, Colour to, float seconds, unsigned parts) {
  return StartValue(graphic, seconds,
                    {{&graphic, TweenedPlace::Colour},
                     {to.r, to.g, to.b, to.a},
                     [&graphic] {
                       const Colour& c = graphic.colour;
                       return Vec4(c.r, c.g, c.b, c.a);
                     },
                     [&graphic](Vec4 value) {
                       graphic.colour = {value.x, value.y, value.z, value.w};
                     },
                     parts});
}

// A rectangle's place is its object's: whoever moves either takes it over.
Tween Anchors(Rect& rect, Vec2 to, float seconds, unsigned parts) {
  return StartValue(rect.GetObject(), seconds,
                    {{&rect.GetObject(), TweenedPlace::Position},
                     Vec4(to, 0, 0),
                     [&rect] { return Vec4(rect.AnchoredPosition(), 0, 0); },
                     [&rect](Vec4 value) { rect.SetAnchoredPosition(Vec2(value)); },
                     parts});
}

}  // namespace

// The one number fills all four slots, which the default mask moves alike; the writer takes the
// first.
Tween FadeTo(CanvasGroup& group, float alpha, float seconds) {
  return StartValue(group, seconds,
                    {{&group, TweenedPlace::Alpha},
                     Vec4(alpha),
                     [&group] { return Vec4(group.alpha); },
                     [&group](Vec4 value) { group.alpha = value.x; }});
}
// The zeros are fillers, since the mask leaves red, green and blue out.
Tween FadeTo(Image& image, float alpha, float seconds) { return Colours(image, {0, 0, 0, alpha}, seconds, kAlpha); }
Tween FadeTo(Text& text, float alpha, float seconds) { return Colours(text, {0, 0, 0, alpha}, seconds, kAlpha); }
Tween ColourTo(Image& image, Colour colour, float seconds) { return Colours(image, colour, seconds, kAll); }
Tween ColourTo(Text& text, Colour colour, float seconds) { return Colours(text, colour, seconds, kAll); }

Tween AnchorTo(Rect& rect, Vec2 position, float seconds) { return Anchors(rect, position, seconds, kAll); }
// The bits for X and Y, 1 and 2, do not overlap, so both axes can move at once with their own
// times and easings.
Tween AnchorXTo(Rect& rect, float x, float seconds) { return Anchors(rect, {x, 0}, seconds, kX); }
Tween AnchorYTo(Rect& rect, float y, float seconds) { return Anchors(rect, {0, y}, seconds, kY); }
// Size is a separate property from Position, so a rectangle can grow while it moves.
Tween SizeTo(Rect& rect, Vec2 size, float seconds) {
  return StartValue(rect.GetObject(), seconds,
                    {{&rect.GetObject(), TweenedPlace::Size},
                     Vec4(size, 0, 0),
                     [&rect] { return Vec4(rect.SizeDelta(), 0, 0); },
                     [&rect](Vec4 value) { rect.SetSizeDelta(Vec2(value)); }});
}

Tween SlideTo(Slider& slider, float value, float seconds) {
  return StartValue(slider, seconds,
                    {{&slider, TweenedPlace::Value},
                     Vec4(value),
                     [&slider] { return Vec4(slider.Value()); },
                     [&slider](Vec4 now) { slider.SetValue(now.x); }});
}
Tween ScrollTo(ScrollView& view, Vec2 position, float seconds) {
  return StartValue(view, seconds,
                    {{&view, TweenedPlace::Value},
                     Vec4(position, 0, 0),
                     [&view] { return Vec4(view.Position(), 0, 0); },
                     [&view](Vec4 value) { view.SetPosition(Vec2(value)); }});
}

// Anchors and SizeTo start their tweens under the object, so that is where they are found.
void KillTweens(const Rect& target) { KillTweens(target.GetObject()); }
void FinishTweens(const Rect& target) { FinishTweens(target.GetObject()); }

}  // namespace engine
