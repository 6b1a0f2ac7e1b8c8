// What widgets do when they are touched and set.

#include "platform/engine/ui/widgets.h"

#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/engine/ui/stage.h"
#include "platform/engine/ui/text_layout.h"

namespace engine {
namespace {

class Widgets : public Stage {
 protected:
  // Empties m_told as it hands it over, so each check sees only what was told since the one
  // before.
  std::string TakeTold() { return std::exchange(m_told, {}); }

  Text& AddText(std::string name, Area area, Object& parent, std::string text = {}) {
    Text& label = Add(std::move(name), area, parent).Add<Text>();
    label.text = std::move(text);
    return label;
  }

  std::string m_told;
};

TEST_F(Widgets, OfAGroupExactlyOneToggleIsOn) {
  auto& group = m_canvas->GetObject().Add<ToggleGroup>();
  auto add = [&](std::string name, float x) -> Toggle& {
    auto& toggle = Add(name, {x, 0, 100, 100}).Add<Toggle>();
    toggle.group = group;
    toggle.changed.Add(toggle, [this, name](bool on) { m_told += name + (on ? " on " : " off "); });
    return toggle;
  };
  Toggle &a = add("A", 0), &b = add("B", 100);
  // Told to nobody, so the text starts with what the tap on B causes: A goes off first, then B
  // goes on.
  a.SetWithoutNotify(true);
  Tap({150, 50});
  EXPECT_EQ(TakeTold(), "A off B on ");
  // A second tap would turn B off, but the group keeps one on, and setting what is already set
  // tells nothing.
  Tap({150, 50});
  b.SetOn(true);
  EXPECT_EQ(TakeTold(), "");
  EXPECT_TRUE(b.On());
  group.allowNone = true;
  Tap({150, 50});
  EXPECT_EQ(TakeTold(), "B off ");
  EXPECT_FALSE(a.On());
}

Task<> FailLater(int& runs) {
  ++runs;
  co_await base::MainQueue::Delay(1000);
  throw std::runtime_error("No answer");
}

TEST_F(Widgets, ARequestGoesOutOnceAtATime) {
  auto& button = Add("button", {0, 0, 100, 100}).Add<Button>();
  int runs = 0, failures = 0, others = 0;
  button.Runs(button, [&] { return FailLater(runs); });
  button.clicked.Add(button, [&] { ++others; });
  base::LogListener listener(
      [&](const base::Logger::LogDescriptor& entry) { failures += entry.level == base::Logger::LogLevel::Exception; });
  // Three taps take 0.12 seconds, far less than the delay of 1000 ms, so the last two and the
  // Press below find the button locked by the first run. They reach neither the task nor the other
  // clicked listener.
  for (int i = 0; i < 3; ++i) Tap({50, 50});
  EXPECT_FALSE(button.IsInteractable());
  button.Press();
  // Twenty steps of 0.1 make 2 seconds, enough for the task to fail and free the button for one
  // more run.
  for (int i = 0; i < 20; ++i) Step(0.1);
  Tap({50, 50});
  for (int i = 0; i < 20; ++i) Step(0.1);
  EXPECT_EQ(runs, 2);
  EXPECT_EQ(others, 2);
  EXPECT_EQ(failures, 2);
  EXPECT_TRUE(button.IsInteractable());
}

TEST_F(Widgets, SlidersFollowTheFingerWithinTheirBounds) {
  auto& slider = Add("slider", {100, 0, 200, 50}).Add<Slider>();
  slider.minimum = 10;
  slider.maximum = 20;
  slider.wholeNumbers = true;
  slider.changed.Add(slider, [&](float value) { m_told += std::to_string(static_cast<int>(value)) + " "; });
  // 3 is raised to the minimum and told as 10; 10 again is no change.
  slider.SetValue(3);
  slider.SetValue(10);
  EXPECT_EQ(TakeTold(), "10 ");
  // The slider spans x 100 to 300, so 202 is 0.51 of the way, or 15.1 between 10 and 20, which
  // whole numbers make 15. The move to 900 stops at the maximum.
  Press({202, 25});
  Move({900, 25});
  Release();
  EXPECT_EQ(TakeTold(), "15 20 ");
  EXPECT_EQ(slider.Normalised(), 1);
}

TEST_F(Widgets, DropdownsOpenOverEverythingElse) {
  Object& object = Add("dropdown", {0, 0, 200, 50});
  auto& dropdown = object.Add<Dropdown>();
  Text& label = AddText("Label", {0, 0, 200, 50}, object);
  Object& list = Add("List", {0, 50, 200, 100}, object);
  list.SetActive(false);
  Object& content = Add("Content", {0, 0, 200, 100}, list);
  content.Add<VerticalLayout>();
  AddText("Row", {}, content);
  Object& cover = Add("cover", {0, 0, 1000, 1000});
  auto& coverButton = cover.Add<Button>();
  coverButton.clicked.Add(coverButton, [&] { m_told += "cover "; });
  dropdown.changed.Add(dropdown, [&](int index) { m_told += std::to_string(index) + " "; });

  dropdown.options = {"Passing", "Running"};
  dropdown.SetIndex(-1);
  EXPECT_EQ(label.text, "");
  EXPECT_EQ(TakeTold(), "-1 ");
  for (Vec2 tap : {Vec2(100, 75), Vec2(800, 800)}) {
    // Called directly, since a tap would land on the cover, which was added later. The open list
    // lies above both: the tap at y 75 hits the lower of two rows and chooses index 1, while the
    // one outside closes the list without a choice and is kept from the cover.
    dropdown.OnPointerClick({});
    Step();
    EXPECT_TRUE(list.ActiveInScene());
    Tap(tap);
    EXPECT_FALSE(list.ActiveInScene());
  }
  EXPECT_EQ(TakeTold(), "1 ");
  EXPECT_EQ(label.text, "Running");
  dropdown.options[1] = "Rushing";
  // Brings the label up to date with an option changed in place, without telling a change.
  dropdown.Refresh();
  EXPECT_EQ(label.text, "Rushing");
  Tap({400, 800});
  EXPECT_EQ(TakeTold(), "cover ");
}

TEST_F(Widgets, ListsScrollAndComeBack) {
  Object& view = Add("view", {0, 0, 200, 400});
  auto& scroll = view.Add<ScrollView>();
  // 300 high at y 100, so its top meets the top of the view at 400 and nothing is left to scroll.
  Rect& content = *Add("content", {0, 100, 200, 300}, view).GetRect();
  scroll.content = content;
  scroll.moved.Add(scroll, [&](Vec2) { m_told += "moved "; });
  Step();
  // What fits stands at its beginning.
  for (int i = 0; i < 3; ++i) {
    scroll.SetVerticalPosition(0);
    Step();
  }
  EXPECT_EQ(scroll.VerticalPosition(), 1);
  EXPECT_EQ(scroll.HorizontalPosition(), 0);
  EXPECT_EQ(content.AnchoredPosition(), Vec2(0, 100));
  EXPECT_EQ(TakeTold(), "");

  content.SetSizeDelta({200, 1400});
  // Now 1000 of the 1400 are out of sight. Position p puts the content at y -1000 * p, so 1 is the
  // top at -1000 and 0.25 gives -250.
  content.SetAnchoredPosition({0, -1000});
  Step();
  EXPECT_EQ(scroll.VerticalPosition(), 1);
  scroll.SetVerticalPosition(0.5f);
  scroll.SetVerticalPosition(0.25f);
  Step();
  EXPECT_EQ(TakeTold(), "moved ");
  EXPECT_EQ(content.AnchoredPosition(), Vec2(0, -250));

  // With the finger, and on by itself when it lets go.
  Press({100, 100});
  // The finger goes up 80 in all, but the first 20 only begin the drag, so the content follows by
  // 60.
  for (int y = 120; y <= 180; y += 20) Move({100, y});
  float dragged = content.AnchoredPosition().y;
  EXPECT_NEAR(dragged, -250 + 60, 0.1f);
  Release();
  for (int i = 0; i < 200; ++i) Step();
  EXPECT_GT(content.AnchoredPosition().y, dragged + 50);
  EXPECT_LE(content.AnchoredPosition().y, 0.01f);

  // Beyond the end it follows less and less, but far enough to pull for news.
  scroll.SetVerticalPosition(1);
  Press({100, 390});
  Move({100, 370});
  // 1000 further down, the finger pulls the content between 200 and 400 past its top; after the
  // release it has one second to come back.
  Move({100, -630});
  EXPECT_LT(content.AnchoredPosition().y, -1000 - 200);
  EXPECT_GT(content.AnchoredPosition().y, -1000 - 400);
  EXPECT_GT(scroll.VerticalPosition(), 1);
  Release();
  for (int i = 0; i < 50; ++i) Step();
  EXPECT_NEAR(scroll.VerticalPosition(), 1, 1e-5f);

  // The position of a Wheel event is its turn and not a place, so the Move puts the pointer over
  // the view. A turn of -1 moves the content up by 120.
  Window::Post({.kind = WindowEvent::Kind::Wheel, .position = {0, -1}});
  Window::Post({.kind = WindowEvent::Kind::Move, .position = {100, 100}});
  Step();
  EXPECT_NEAR(content.AnchoredPosition().y, -1000 + 120, 0.01f);
}

TEST_F(Widgets, AListThatIsGoneForAMomentGoesOnUnderTheFinger) {
  Object& view = Add("view", {0, 0, 200, 400});
  auto& scroll = view.Add<ScrollView>();
  scroll.content = Add("content", {0, -1000, 200, 1400}, view).GetRect();
  Step();
  Press({100, 100});
  Move({100, 120});
  view.SetActive(false);
  view.SetActive(true);
  // The drag has to begin again after the break: this move only starts it, and from 140 to 200 the
  // content follows by 60.
  Move({100, 140});
  Move({100, 200});
  EXPECT_NEAR(scroll.content->AnchoredPosition().y, -1000 + 60, 0.1f);
}

TEST_F(Widgets, FieldsTakeWhatTheyAreMeantFor) {
  Object& object = Add("field", {0, 0, 400, 100});
  auto& field = object.Add<TextInput>();
  AddText("Content", {0, 0, 400, 100}, object);
  field.changed.Add(field, [&](const std::string& text) { m_told += text + "|"; });
  field.ended.Add(field, [&](const std::string&) { m_told += "ended "; });
  field.limit = 3;
  Tap({50, 50});
  EXPECT_TRUE(field.Focused());
  // Three signs would fit a limit of 3, so the emoji counts for more than one here. It is left out
  // whole, not cut.
  Type("ab😀");
  EXPECT_EQ(field.GetText(), "ab");
  field.limit = 0;
  Type("ü😀");
  TakeTold();
  // Backspace takes the whole emoji and leaves "abü". Two steps left put the caret after the a,
  // where Delete removes the b.
  PressKey(Key::Backspace);
  PressKey(Key::Left);
  PressKey(Key::Left);
  PressKey(Key::Delete);
  EXPECT_EQ(TakeTold(), "abü|aü|");
  PressKey(Key::A, true);
  PressKey(Key::C, true);
  // Drops the selection and goes to the end. Without it the paste would replace the selected text
  // with itself.
  PressKey(Key::End);
  PressKey(Key::V, true);
  EXPECT_EQ(TakeTold(), "aüaü|");

  // The focused field keeps this Escape for itself; only the next one, with no field focused, is
  // seen by KeyWentDown.
  PressKey(Key::Escape);
  EXPECT_FALSE(KeyWentDown(Key::Escape));
  EXPECT_EQ(TakeTold(), "ended ");
  PressKey(Key::Escape);
  EXPECT_TRUE(KeyWentDown(Key::Escape));

  field.digits = true;
  field.SetText("4th & 10");
  EXPECT_EQ(TakeTold(), "410|");
  field.Focus();
  Tap({900, 900});
  EXPECT_EQ(TakeTold(), "ended ");
}

// --- text

std::string Shown(const Text& label) {
  // Writes down what the layout placed: a letter for each glyph, # for a picture and three dots
  // for an entry without a sign. Letters are cut to one char, so it suits plain ASCII labels.
  std::string shown;
  for (const auto& placed : label.Layout().signs) {
    if (!placed.sign) {
      shown += "...";
    } else {
      shown += placed.sign->isPicture ? '#' : static_cast<char>(placed.sign->glyph->character);
    }
  }
  return shown;
}

TEST_F(Widgets, MarkupIsReadOrShown) {
  Text& label = AddText("label", {0, 0, 900, 100}, m_canvas->GetObject(), "a<b>b</b> <sprite name=Level5> <x>");
  EXPECT_EQ(Shown(label), "ab # <x>");
  EXPECT_FALSE(label.Layout().signs[0].sign->glyph->bold);
  EXPECT_TRUE(label.Layout().signs[1].sign->glyph->bold);
  label.markup = false;
  EXPECT_EQ(Shown(label), label.text);

  label.markup = true;
  // The percentage is taken of the layout's size, the bare 20 as it is. Closing the colour leaves
  // the font open, so the 1 at index 4 is still bold. "< 2" is no tag and stays, and the break
  // adds a box but no sign.
  label.text = "<size=50%>a</size><size=20>b</size><color=#FF0000>c<font=\"Lato-Bold\">d</color>1 < 2<br>e";
  const auto& signs = label.Layout().signs;
  EXPECT_EQ(Shown(label), "abcd1 < 2e");
  EXPECT_EQ(signs[0].size, label.Layout().size / 2);
  EXPECT_EQ(signs[1].size, 20);
  EXPECT_EQ(signs[3].sign->colour, (Colour{1, 0, 0, 1}));
  EXPECT_TRUE(signs[4].sign->glyph->bold);
  EXPECT_EQ(label.Layout().boxes.size(), 2);

  label.text = "a\a\u202E\u200Fb\u2028c";  // none of these is drawn, not even as a replacement sign
  EXPECT_EQ(Shown(label), "abc");
}

TEST_F(Widgets, TextsWrapShrinkAndEndInDots) {
  Text& label = AddText("label", {0, 0, 400, 50}, m_canvas->GetObject(), "Touchdown");
  float full = label.Layout().size;
  label.text = "Touchdown for the Comets";
  label.wrap = false;
  // Without wrapping, a text too wide shrinks to 0.7 of its full size at the least; what still
  // does not fit ends in dots. With wrapping and the height it asks for, it is back at full size.
  EXPECT_LT(label.Layout().size, full);
  EXPECT_GE(label.Layout().size, full * 0.7f);
  EXPECT_EQ(Shown(label), label.text);
  label.text = "Touchdown for the Comets in the very last second of the game";
  EXPECT_EQ(label.Layout().size, full * 0.7f);
  EXPECT_TRUE(Shown(label).ends_with("..."));
  EXPECT_LE(label.Layout().bounds.width, 400);
  label.wrap = true;
  label.GetRect()->SetSizeDelta({400, label.PreferredHeight()});
  EXPECT_EQ(label.Layout().size, full);
  EXPECT_GT(label.Layout().boxes.size(), 2);
}

TEST_F(Widgets, LinksAreFoundUnderTheFinger) {
  Text& label = AddText("label", {100, 100, 800, 100}, m_canvas->GetObject(), "See <link=rules>the rules</link> first");
  label.align = Text::Align::Left;
  const auto& signs = label.Layout().signs;
  // Markup takes no index, so sign 6 is the e of "the" inside the link and sign 0 the S before it.
  // Origins count from the label's corner at 100, 100; the extra 5 and 10 reach into the letter.
  Vec2 link = signs[6].origin + Vec2(105, 110), before = signs[0].origin + Vec2(105, 110);
  EXPECT_EQ(label.LinkAt(link, nullptr), "rules");
  EXPECT_EQ(label.LinkAt(before, nullptr), std::nullopt);
}

}  // namespace
}  // namespace engine
