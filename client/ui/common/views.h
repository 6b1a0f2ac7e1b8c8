#pragma once
// Small steps on views that a layout may have left out: each does nothing without its view.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

template <class T>
void SetShown(const Ref<T>& view, bool shown) {
  if (view) view->SetActive(shown);
}

template <class T>
void SetShown(const std::vector<Ref<T>>& views, bool shown) {
  for (const Ref<T>& view : views) SetShown(view, shown);
}

inline void SetText(const Ref<Text>& label, std::string_view text) {
  if (label) label->text = text;
}

inline void OnTap(const Ref<Button>& button, const base::Lifetime& owner, std::function<void()> action) {
  if (button) button->clicked.Add(owner, std::move(action));
}

// A reference that was left empty means the component on the owner's own object.
template <class T>
void DefaultToOwn(Ref<T>& reference, const Component& owner) {
  if (!reference) reference = owner.GetObject().Get<T>();
}

// By value: the action may replace the member that holds it.
inline void RunIfSet(std::function<void()> action) {
  if (action) action();
}

}  // namespace Kalvon::ZarnVorda
