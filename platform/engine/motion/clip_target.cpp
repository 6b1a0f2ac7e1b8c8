/*
 * Finds the object and component that one channel of an animator graph works on, and carries
 * values between them and a Vec4. Find stores raw pointers into the component, next to a Ref that
 * tells whether the component still exists. Read and Write then choose the accessor or pointer by
 * property. Both use object without testing it, so a caller has to check it first, as
 * GraphPlayer::Write does.
 */
#include "platform/engine/core/frame.h"
#include "platform/engine/draw/renderers.h"
#include "platform/engine/motion/graph_player.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

using Property = ClipTrack::Property;

// "." the animator's own object, else a path whose first part is looked for at any depth.
Object* FindObject(Object& root, std::string_view path) {
  if (path == ".") return &root;
  if (Object* child = root.Child(path)) return child;
  // If "Arm/Hand" is not found from root, "Arm" is looked for at any depth and "Hand" is then
  // followed from there. Without a slash, substr yields the whole path and the object found is the
  // answer.
  std::size_t slash = path.find('/');
  Object* first = root.FindBelow(path.substr(0, slash));
  return !first || slash == path.npos ? first : first->Child(path.substr(slash + 1));
}

}  // namespace

ClipTarget ClipTarget::Find(Object& root, const AnimatorGraph::Channel& channel) {
  ClipTarget target;
  Object* object = FindObject(root, channel.object);
  if (!object) {
    Log(LogKind::Error, "A clip moves " + channel.object + ", which is not there", &root);
    return target;
  }
  target.object = *object;
  target.wasFound = true;
  auto take = [&](Component* component, float* number, Colour* colour, Asset<Sprite>* sprite) {
    target.component = component;
    target.number = number;
    target.colour = colour;
    target.sprite = sprite;
  };
  // These properties belong to the object itself, so no component is looked up and the pointers
  // stay null. The comparison relies on the order of the Property enumerators.
  bool isPlain = channel.property <= Property::scale || channel.property == Property::active;
  // The order of the branches decides who wins: for alpha a CanvasGroup comes before an Image on
  // the same object, while colour still goes to the Image.
  if (auto* group = object->Get<CanvasGroup>(); group && channel.property == Property::alpha) {
    take(group, &group->alpha, nullptr, nullptr);
  } else if (auto* image = isPlain ? nullptr : object->Get<Image>()) {
    take(image, channel.property == Property::fill ? &image->fillAmount : &image->colour.a, &image->colour,
         &image->sprite);
  } else if (auto* graphic = isPlain ? nullptr : object->Get<Graphic>()) {
    take(graphic, &graphic->colour.a, &graphic->colour, nullptr);
  } else if (auto* renderer = isPlain ? nullptr : object->Get<SpriteRenderer>()) {
    take(renderer, &renderer->colour.a, &renderer->colour, &renderer->sprite);
  } else if (!isPlain) {
    Log(LogKind::Error, "A clip changes how " + channel.object + " looks, but nothing is drawn there", &root);
  }
  return target;
}

Vec4 ClipTarget::Read(Property property) const {
  switch (property) {
    case Property::place:
      return object->GetRect() ? Vec4(object->GetRect()->AnchoredPosition(), 0, 0) : Vec4(object->LocalPosition(), 0);
    case Property::across:
      return Vec4(object->GetRect() ? object->GetRect()->AnchorMin().x : 0);
    case Property::turn:
      return Vec4(object->LocalEuler(), 0);
    case Property::scale:
      return Vec4(object->LocalScale(), 0);
    case Property::colour:
      return component && colour ? Vec4(colour->r, colour->g, colour->b, colour->a) : Vec4(0);
    default:
      return Vec4(component && number ? *number : 0);
  }
}

void ClipTarget::Write(Property property, Vec4 value) const {
  switch (property) {
    case Property::place:
      return object->GetRect() ? object->GetRect()->SetAnchoredPosition(Vec2(value))
                               : object->SetLocalPosition(Vec3(value));
    case Property::across:
      if (Rect* rect = object->GetRect()) {
        // Both anchors get the same x, which is why Read can take it from AnchorMin alone; each
        // keeps its own y.
        rect->SetAnchorMin({value.x, rect->AnchorMin().y});
        rect->SetAnchorMax({value.x, rect->AnchorMax().y});
      }
      return;
    case Property::turn:
      return object->SetLocalEuler(Vec3(value));
    case Property::scale:
      return object->SetLocalScale(Vec3(value));
    case Property::active:
      return object->SetActive(value.x != 0);
    case Property::colour:
      // The component is tested as well, because the pointer leads into it and dangles once it is
      // destroyed.
      if (component && colour) *colour = {value.x, value.y, value.z, value.w};
      return;
    default:
      if (component && number) *number = value.x;
  }
}

}  // namespace engine
