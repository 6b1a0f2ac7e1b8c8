#pragma once
// A choice of one among several texts.

#include <string>
#include <vector>

#include "platform/engine/ui/controls.h"

namespace engine {

// Shows one of its options. A tap opens the child "List" over everything else; the first child of the list's "Content"
// is the template of its rows.
class Dropdown : public Control, public IPointerClick {
 public:
  void Describe(Fields& fields) override;

  std::vector<std::string> options;
  int Index() const { return m_index; }
  void SetIndex(int index);  // beyond the options it is kept, and an empty text shown
  void SetWithoutNotify(int index);
  void Refresh();  // after a change of the options
  std::string Selected() const;

  LayoutEvent<int> changed;
  void OnPointerClick(const PointerEvent& event) override;
  void Close();

 private:
  void OnWake() override { Refresh(); }
  void OnDisable() override { Close(); }
  void Open();
  static const bool s_known;

  int m_index = 0;
  Ref<Object> m_shade;  // catches the tap that closes the open list
};

}  // namespace engine
