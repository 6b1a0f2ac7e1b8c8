// Who gets a touch.

#include "platform/engine/ui/pointer.h"

#include "platform/engine/draw/camera.h"
#include "platform/engine/input/input.h"
#include "platform/engine/ui/stage.h"

namespace engine {
namespace {

// Sends presses, moves and releases through the window and checks which object hears of them.
// Components that listen append a word for each event to this one string, so that a test can
// compare the order of events across objects. Pointer builds the buttons, and its ClicksAfter()
// answers whether a tap after a pause is a click. Much here rests on time and place: what has just
// appeared under a finger is not clicked at once.
std::string g_told;
// Empties the string as it reads it, so each check sees only what came since the last one.
std::string TakeTold() { return std::exchange(g_told, {}); }

// Tells everything that reaches it.
class Ears : public Component, public IPointerDown, public IPointerUp, public IPointerEnter, public IPointerExit {
 public:
  void OnPointerDown(const PointerEvent&) override { g_told += "down "; }
  void OnPointerUp(const PointerEvent&) override { g_told += "up "; }
  void OnPointerEnter(const PointerEvent&) override { g_told += "enter "; }
  void OnPointerExit(const PointerEvent&) override { g_told += "exit "; }
};

// The handlers of ScrollView are replaced and not called, so a drag is told but moves nothing.
class DragEars : public ScrollView {
 public:
  void OnPotentialDrag(const PointerEvent&) override { g_told += "potential "; }
  void OnBeginDrag(const PointerEvent&) override { g_told += "begin "; }
  void OnDrag(const PointerEvent&) override { g_told += "drag "; }
  void OnEndDrag(const PointerEvent&) override { g_told += "end "; }
};

class Pointer : public Stage {
 protected:
  // The string outlives a test, so words left by an earlier one are dropped.
  Pointer() { TakeTold(); }
  Button& AddButton(Area area, Ref<Object> parent = nullptr) {
    Object& object = Add("button", area, parent);
    object.Add<Ears>();
    auto& button = object.Add<Button>();
    // This handler is added first; those a test adds later may hide or destroy the button.
    button.clicked.Add(button, [] { g_told += "click "; });
    return button;
  }
  bool ClicksAfter(double seconds, Vec2 at) {
    // One frame passes first, so that objects just made or shown are in place before the pause
    // begins. Words told before the tap are thrown away.
    Step();
    Step(seconds);
    TakeTold();
    Tap(at);
    return TakeTold().find("click") != std::string::npos;
  }
};

TEST_F(Pointer, APressBecomesAClickOrADrag) {
  Object& list = Add("list", {0, 0, 500, 500});
  list.Add<DragEars>();
  AddButton({100, 100, 200, 100}, list);
  Tap({150, 150});
  // The click comes after "up", and the list hears of a possible drag even though none follows.
  EXPECT_EQ(TakeTold(), "enter down potential up click exit ");

  Press({150, 150});
  Move({150, 170});
  Release();
  // Once the finger has gone far enough the button gets its "up" without a click, and the list
  // takes over.
  EXPECT_EQ(TakeTold(), "enter down potential up begin drag end exit ");

  // Less than a drag is still a click, also when the finger has slid off and on.
  Press({105, 150});
  // The button starts at 100, so the finger is off it here, but only 8 away from where it pressed.
  Move({97, 150});
  Move({105, 150});
  Release();
  EXPECT_EQ(TakeTold(), "enter down potential exit enter up click exit ");

  Press({150, 150});
  Post(WindowEvent::Kind::Cancel);
  Step();
  // A cancelled touch lets the button go without a click.
  EXPECT_EQ(TakeTold(), "enter down potential up exit ");
}

TEST_F(Pointer, WhatComesUnderTheFingerTakesNoTapBeforeItCouldBeLookedAt) {
  AddButton({100, 100, 200, 100});
  Button& popup = AddButton({100, 100, 200, 100});
  // The later button lies on top, and hiding it brings the first one under the finger.
  popup.clicked.Add(popup, [&] { popup.SetActive(false); });
  EXPECT_TRUE(ClicksAfter(0, {150, 150}));
  // Each refused tap starts the wait anew: the last comes 0.8 seconds after the first and is still
  // refused. Only a pause of 0.6 ends it.
  for (double pause : {0.0, 0.4, 0.4}) EXPECT_FALSE(ClicksAfter(pause, {152, 150})) << "who taps in a rhythm";
  EXPECT_TRUE(ClicksAfter(0.6, {150, 150}));
  EXPECT_TRUE(ClicksAfter(0, {150, 150})) << "it has been there before";

  Step(3);  // the popup comes late, as with an answer of the server
  popup.SetActive(true);
  EXPECT_FALSE(ClicksAfter(0.3, {150, 150}));
  EXPECT_TRUE(ClicksAfter(0.6, {150, 150}));
  // The popup has just closed again, but this tap is 130 away from the last one, so it does not
  // have to wait.
  EXPECT_TRUE(ClicksAfter(0, {280, 150})) << "another place is meant";

  popup.SetActive(true);
  int taps = 1;
  while (taps < 9 && !ClicksAfter(0.3, {280, 150})) ++taps;
  // Four taps in a quick rhythm are refused and the fifth is taken. The bound of 9 only keeps the
  // loop from running on.
  EXPECT_EQ(taps, 5) << "he will not stop";
}

TEST_F(Pointer, TheNextRowOfAListMayBeTappedSooner) {
  Object& list = Add("list", {0, 0, 500, 500});
  list.Add<ScrollView>();
  // The same steps run once inside a scrolling list and once on the bare canvas.
  for (Ref<Object> parent : {Ref<Object>(list), Ref<Object>(nullptr)}) {
    AddButton({100, 100, 200, 100}, parent);
    Button& claimed = AddButton({100, 100, 200, 100}, parent);
    claimed.clicked.Add(claimed, [&] { Destroy(claimed.GetObject()); });
    EXPECT_TRUE(ClicksAfter(1, {150, 150}));
    EXPECT_FALSE(ClicksAfter(0.1, {150, 150}));
    // In the list 0.2 seconds after the refused tap are enough; outside they are not, so the
    // result must equal whether there is a list.
    EXPECT_EQ(ClicksAfter(0.2, {150, 150}), parent.Get() == &list);
  }
}

TEST_F(Pointer, WhatHasJustComeCanBeScrolledAndTakesATapThatIsMeantForIt) {
  Button& page = AddButton({100, 100, 200, 100});
  Button& above = AddButton({100, 100, 200, 100});
  above.clicked.Add(above, [&] { above.SetActive(false); });
  // With equal tags the button that appears counts as the one just clicked, and it may be clicked
  // at once.
  page.GetObject().tag = above.GetObject().tag = "back";
  EXPECT_TRUE(ClicksAfter(1, {150, 150}));
  EXPECT_TRUE(ClicksAfter(0, {150, 150})) << "two pages back";

  Object& list = Add("list", {0, 0, 500, 500});
  list.Add<DragEars>();
  // Lets the list itself catch touches, also where its button does not take them yet.
  list.Add<Image>().SetCatchesTouches(true);
  AddButton({100, 100, 200, 100}, list);
  Press({150, 150});
  Move({150, 170});
  Release();
  // The new button hears nothing, neither "enter" nor "down", while the list gets its drag as
  // usual.
  EXPECT_EQ(TakeTold(), "potential begin drag end ");
  AddButton({100, 100, 200, 100}, list);
  EXPECT_TRUE(ClicksAfter(0, {150, 150})) << "who scrolls a page has looked at it";

  // On a page that still moves he has met something else, and clicked nothing.
  Button& row = AddButton({350, 350, 100, 100}, list);
  Press({400, 400});
  // The row leaves while the finger is down, so the release finds it gone and is no click.
  row.GetRect()->SetAnchoredPosition({350, 200});
  Release();
  AddButton({350, 350, 100, 100}, list);
  EXPECT_TRUE(ClicksAfter(0, {400, 400}));
}

TEST_F(Pointer, WhatHasMovedOutOfThePictureUnderTheFingerIsNotClicked) {
  Button& button = AddButton({100, 100, 200, 100});
  Press({150, 150});
  // The button now reaches from -100 to 100, so the finger at -50 is still over it, but outside
  // the window.
  button.GetRect()->SetAnchoredPosition({-100, 100});
  Move({-50, 150});
  EXPECT_TRUE(IsOnUi(0));
  Release();
  EXPECT_EQ(TakeTold().find("click"), std::string::npos);
}

TEST_F(Pointer, ATouchBelongsToWhatItClosesAndTheWorldGetsTheNext) {
  Button& button = AddButton({100, 100, 200, 100});
  const auto touches = [&](Vec2 from, Vec2 to) {
    Press(from);
    // Hides the button in the middle of the touch, as a click that closes a window would. It is
    // shown again only after IsOnUi has been asked.
    button.SetActive(false);
    Move(to);
    Release();
    const bool onUi = IsOnUi(0);
    button.SetActive(true);
    return onUi;
  };
  // A touch that hardly moves stays with the interface it began on, even when that is gone by the
  // release.
  EXPECT_TRUE(touches({150, 150}, {152, 150}));
  EXPECT_FALSE(touches({150, 150}, {400, 400})) << "a drag into the world";
  EXPECT_FALSE(touches({400, 400}, {402, 400}));

  button.clicked.Add(button, [&] { button.SetActive(false); });
  Tap({150, 150});
  EXPECT_TRUE(IsOnUi(0));
  Press({150, 150});
  EXPECT_TRUE(IsOnUi(0)) << "the second half of a double tap";
  Release();
  // After a second, a press at the same place is no longer part of the double tap and goes to the
  // world.
  Step(1);
  Press({150, 150});
  EXPECT_FALSE(IsOnUi(0));
}

TEST_F(Pointer, ARowThatScrollsSidewaysLeavesOtherDragsToItsPage) {
  Object& page = Add("page", {0, 0, 500, 500});
  page.Add<DragEars>();
  auto& row = Add("row", {0, 100, 500, 200}, page).Add<ScrollView>();
  row.horizontal = true;
  row.vertical = false;
  // The first drag goes sideways and the row keeps it; the second goes along the other axis and
  // passes to the page.
  for (Vec2 to : {Vec2(200, 150), Vec2(100, 250)}) {
    Press({100, 150});
    Move(to);
    Release();
  }
  // These words come from the second drag alone. "potential" is missing because the row takes that
  // notice at the press.
  EXPECT_EQ(TakeTold(), "begin drag end ");
}

TEST_F(Pointer, TheTopmostThatCatchesDecides) {
  Button& button = AddButton({0, 0, 200, 200});
  // The label lies over the button as its child and does not keep the click from it.
  Add("label", {0, 0, 200, 200}, button.GetObject()).Add<Text>().text = "Play";
  Object& cover = Add("cover", {0, 0, 1000, 1000});
  auto& picture = cover.Add<Image>();
  auto& group = cover.Add<CanvasGroup>();
  // The pause of a second keeps the rule about things that have just appeared out of these checks.
  auto clicks = [&] { return ClicksAfter(1, {100, 100}); };
  EXPECT_TRUE(clicks());
  picture.SetCatchesTouches(true);
  EXPECT_FALSE(clicks());
  group.alpha = 0;
  // Being invisible does not matter: a picture with alpha 0 still catches touches until
  // blocksTouches is off.
  EXPECT_FALSE(clicks());
  // The topmost object comes first, and the label, which catches nothing, is not listed.
  EXPECT_EQ(UiUnder({100, 100}), (std::vector<Object*>{&cover, &button.GetObject()}));
  group.blocksTouches = false;
  EXPECT_TRUE(clicks());
  EXPECT_EQ(SelectedObject(), &button.GetObject());

  // A canvas with a sorting of its own lies over what stands later in the tree.
  group.blocksTouches = true;
  auto& canvas = button.GetObject().Add<Canvas>();
  canvas.overrideSorting = true;
  canvas.sortingOrder = 1;
  EXPECT_TRUE(clicks());
  button.interactable = false;
  EXPECT_FALSE(clicks());
}

TEST_F(Pointer, CanvasesBeforeACameraAndInTheWorldAreTouchedToo) {
  Object& eye = CreateObject("eye");
  eye.tag = "MainCamera";
  eye.SetPosition({5, 6, 7});
  // The camera stands off the origin and is turned, so touches are right only if they are
  // converted through it.
  eye.SetEuler({30, 40, 0});
  auto& camera = eye.Add<Camera>();

  m_canvas->mode = Canvas::Mode::Camera;
  m_canvas->camera = camera;
  Step();
  EXPECT_NEAR(m_canvas->GetRect()->Width(), 1000, 0.01f);
  Button& button = AddButton({100, 100, 200, 100});
  // The button ends at 300: 295 hits it and 305 does not, just as on a canvas without a camera.
  Tap({295, 195});
  EXPECT_NE(TakeTold().find("click"), std::string::npos);
  Tap({305, 195});
  EXPECT_EQ(TakeTold(), "");
  Vec2 local = button.GetRect()->ScreenToLocal({150, 120}, &camera);
  // Counted from the corner of the button at 100, 100: the point 150, 120 becomes 50, 20.
  EXPECT_NEAR(local.x, 50, 0.1f);
  EXPECT_NEAR(local.y, 20, 0.1f);

  // In the world a canvas is where its object is, and takes touches only with a receiver.
  Object& sign = CreateObject("sign");
  auto& canvas = sign.Add<Canvas>();
  canvas.mode = Canvas::Mode::World;
  // Straight ahead of the camera and turned like it, so the sign is met in the middle of the
  // picture, at 500, 500.
  sign.SetPosition(eye.Position() + eye.Forward() * 5.0f);
  sign.SetRotation(eye.Rotation());
  sign.GetRect()->SetSizeDelta({1, 1});
  AddButton({0, 0, 1, 1}, sign);
  Tap({500, 500});
  EXPECT_EQ(TakeTold(), "");
  sign.Add<TouchReceiver>();
  Tap({500, 500});
  EXPECT_NE(TakeTold().find("click"), std::string::npos);
  Tap({500, 700});
  EXPECT_EQ(TakeTold(), "");
}

TEST_F(Pointer, ViewportsCutOffTouches) {
  Object& view = Add("view", {0, 0, 200, 200});
  auto& scroll = view.Add<ScrollView>();
  Object& viewport = Add("viewport", {0, 50, 200, 100}, view);
  Object& content = Add("content", {0, 0, 200, 400}, viewport);
  scroll.viewport = viewport.GetRect();
  scroll.content = content.GetRect();
  AddButton({0, 0, 200, 400}, content);
  // The viewport passes touches from 50 to 150. The next tap, at 20, is inside the view but
  // outside the viewport, and reaches nobody.
  Tap({100, 100});
  EXPECT_NE(TakeTold().find("click"), std::string::npos);
  Tap({100, 20});
  EXPECT_EQ(TakeTold(), "");
}

TEST_F(Pointer, TouchesComeAndGoInStepsOfAFrame) {
  // All within one frame of the window, as a quick tap on a slow device comes in.
  Post(WindowEvent::Kind::Press, {5, 6}, 1);
  Post(WindowEvent::Kind::Move, {7, 8}, 1);
  Post(WindowEvent::Kind::Release, {}, 1);
  Post(WindowEvent::Kind::Press, {1, 1}, 0);
  std::string seen;
  for (int i = 0; i < 4; ++i) {
    Step();
    for (int touch = 0; touch < TouchCount(); ++touch) {
      Touch each = GetTouch(touch);
      seen += std::to_string(each.finger) + std::string(base::NameOf(each.phase)) + " ";
    }
  }
  // A finger that begins and ends within one frame is spread over two, so that its beginning is
  // not lost; its move does not show as a phase. Touches are listed by finger and not by arrival:
  // 0 comes first though it pressed last.
  EXPECT_EQ(seen, "0Began 1Began 0Stationary 1Ended 0Stationary 0Stationary ");

  Window::Post({.kind = WindowEvent::Kind::Focus, .on = false});
  Step();
  ASSERT_EQ(TouchCount(), 1);
  // Losing the focus ends a touch as cancelled. It is seen for one frame and then gone.
  EXPECT_EQ(GetTouch(0).phase, TouchPhase::Cancelled);
  Step();
  EXPECT_EQ(TouchCount(), 0);

  PressKey(Key::Escape);
  // True only in the frame of the press; after the next step it is false again.
  EXPECT_TRUE(KeyWentDown(Key::Escape));
  Step();
  EXPECT_FALSE(KeyWentDown(Key::Escape));
}

}  // namespace
}  // namespace engine
