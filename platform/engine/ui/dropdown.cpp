/*
 * Opens the child List over the rest of the interface and turns a tap on a row into the chosen
 * index. Open lays a shade over the root canvas, fills the rows from the options and puts the list
 * one order above the shade. A tap on a row closes the list and sets the index; one on the shade
 * just closes it. Close undoes what Open did to the list's place, and m_shade doubles as the sign
 * that the list is open.
 */
#include "platform/engine/ui/dropdown.h"

#include "platform/engine/core/frame.h"
#include "platform/engine/ui/layout.h"

namespace engine {
namespace {

// Lies under an open list and over everything else.
class DropdownShade : public Component, public IPointerClick {
 public:
  void OnPointerClick(const PointerEvent&) override {
    if (dropdown) dropdown->Close();
  }
  Ref<Dropdown> dropdown;
  Vec2 listPlace{0};  // as its layout has it
};

constexpr int kListOrder = 1000;

void PutOnTop(Object& object, int order) {
  Canvas* canvas = object.Get<Canvas>();
  if (!canvas) canvas = &object.Add<Canvas>();
  // Without this the canvas would stay in the section of the one above it, and its layer and order
  // would not count.
  canvas->overrideSorting = true;
  canvas->sortingLayer = "System";
  canvas->sortingOrder = order;
}

}  // namespace

const bool Dropdown::s_known = AddType<Dropdown>("Dropdown");

void Dropdown::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("options, Index, changed, SetIndex, Refresh", options, m_index, changed, &Dropdown::SetIndex,
         &Dropdown::Refresh);
}

void Dropdown::SetIndex(int index) {
  if (index == m_index) return;
  SetWithoutNotify(index);
  changed.Raise(m_index);
}

void Dropdown::SetWithoutNotify(int index) {
  m_index = index;
  Refresh();
}

std::string Dropdown::Selected() const {
  // The index is stored unchecked, so the bounds are tested here; -1 serves as "nothing chosen".
  return m_index >= 0 && m_index < std::ssize(options) ? options[static_cast<std::size_t>(m_index)] : "";
}

void Dropdown::Refresh() {
  const Object* label = GetObject().Child("Label");
  if (Text* shown = label ? label->Get<Text>() : GetLabel()) shown->text = Selected();
}

void Dropdown::OnPointerClick(const PointerEvent&) {
  if (IsInteractable()) m_shade ? Close() : Open();
}

void Dropdown::Open() {
  Object* list = GetObject().Child("List");
  Object* content = list ? list->FindBelow("Content") : nullptr;
  Rect* row = content && content->ChildCount() > 0 ? content->Child(0)->GetRect() : nullptr;
  Canvas* canvas = GetObject().GetAbove<Canvas>();
  if (!row || !canvas) {
    Log(LogKind::Error, "A dropdown needs a List with a Content that holds a row, and a canvas above it", &GetObject());
    return;
  }
  // Hangs below the root canvas, not the dropdown, so that stretched anchors with no size of their
  // own cover that whole canvas.
  Object& shade = CreateObject("DropdownShade", canvas->Root().GetObject());
  Rect& whole = shade.Add<Rect>();
  whole.SetAnchorMin({0, 0});
  whole.SetAnchorMax({1, 1});
  whole.SetSizeDelta({0, 0});
  DropdownShade& catcher = shade.Add<DropdownShade>();
  catcher.dropdown = *this;
  // Remembered before the list may be lifted further down, so that Close can put it back and lifts
  // do not add up.
  catcher.listPlace = list->GetRect()->AnchoredPosition();
  PutOnTop(shade, kListOrder);
  m_shade = shade;

  row->SetActive(false);
  int index = 0;
  FillList(*content, *row, options, [&](Rect& copy, const std::string& option) {
    Object& object = copy.GetObject();
    if (Text* label = object.GetBelow<Text>(true)) label->text = option;
    Button* button = object.Get<Button>();
    if (!button) button = &object.Add<Button>();
    // The index is captured by value, so a row keeps its own number while the counter moves on.
    // The list is closed first, so listeners of changed find it shut.
    button->clicked.Add(*this, [this, index] {
      Close();
      SetIndex(index);
    });
    if (Object* mark = object.FindBelow("Mark")) mark->SetActive(index == m_index);
    ++index;
  });
  PutOnTop(*list, kListOrder + 1);
  list->SetActive(true);

  // A list that would reach below the screen is lifted.
  UpdateCanvases();
  const float overhang = whole.WorldCorners()[0].y - list->GetRect()->WorldCorners()[0].y;
  if (overhang > 0) list->SetPosition(list->Position() + Vec3(0, overhang, 0));
}

void Dropdown::Close() {
  // Makes a second call harmless, such as the one from OnDisable when no list is open.
  if (!m_shade) return;
  if (Object* list = GetObject().Child("List")) {
    list->SetActive(false);
    list->GetRect()->SetAnchoredPosition(m_shade->Get<DropdownShade>()->listPlace);
  }
  Destroy(*m_shade);
  m_shade = nullptr;
}

}  // namespace engine
