// Where rectangles, canvases and layouts put things.

#include "platform/engine/ui/layout.h"

#include "platform/engine/ui/stage.h"

namespace engine {
namespace {

// Builds trees of rectangles in code, lets a frame pass with Step() and compares where the layouts
// have put things. Entry() makes list members of a given size, and Placed() reads positions back
// from the top. The tests go from plain anchor arithmetic through lists and grids to the scaling
// of a canvas. One class counts placements, to show that a layout rests while nothing changes.
class Layout : public Stage {
 protected:
  // Left and top end, width and height, as a reader of a layout thinks of them.
  static Area Placed(const Object& object) {
    const Rect& rect = *object.GetRect();
    Vec2 offset = rect.OffsetMin();
    // Offsets count upwards from the anchor, so something below a top anchor has a negative y.
    // With an offset of -42.5 and a height of 32.5 the top end is 10.
    return {offset.x, -offset.y - rect.Height(), rect.Width(), rect.Height()};
  }

  Object& Entry(Object& list, std::optional<float> width, std::optional<float> height) {
    Object& entry = Add("entry", {}, list);
    auto& element = entry.Add<LayoutElement>();
    // The same value serves as least and as wanted size, so the entry does not shrink below it. An
    // empty one leaves that direction to the layout.
    element.minWidth = element.width = width;
    element.minHeight = element.height = height;
    return entry;
  }
};

TEST_F(Layout, OffsetsAnchorsAndSizesAgree) {
  Object& parent = Add("parent", {0, 0, 1000, 500});
  Rect& rect = *Add("child", {}, parent).GetRect();
  rect.SetAnchorMax({1, 1});
  rect.SetPivot(Vec2(0.5f));
  rect.SetOffsetMin({10, 20});
  rect.SetOffsetMax({-30, -40});
  // The parent less the offsets: 1000 - 10 - 30 and 500 - 20 - 40.
  EXPECT_EQ(rect.Size(), Vec2(960, 440));
  // With the pivot in the middle this is the mean of the two offsets: (10 - 30) / 2 and (20 - 40)
  // / 2.
  EXPECT_EQ(rect.AnchoredPosition(), Vec2(-10, -10));
  EXPECT_EQ(rect.SizeDelta(), Vec2(-40, -60));

  parent.GetRect()->SetSizeDelta({500, 500});
  // The offsets stay and the size follows the parent: 500 - 40.
  EXPECT_EQ(rect.Width(), 460);
  EXPECT_EQ(rect.WorldCorners()[0], Vec3(10, 20, 0));
  EXPECT_EQ(rect.WorldCorners()[2], Vec3(470, 460, 0));

  // Moving by place or in the world moves the anchored position, and nothing else.
  rect.GetObject().SetPosition({100, 200, 5});
  // The position is that of the pivot, so the lower left corner lies half of 460 and half of 440
  // away from it.
  EXPECT_EQ(rect.WorldCorners()[0], Vec3(100 - 230, 200 - 220, 5));
  EXPECT_EQ(rect.SizeDelta(), Vec2(-40, -60));
}

TEST_F(Layout, ListsShareTheirRoom) {
  Object& column = Add("column", {0, 0, 200, 100});
  auto& vertical = column.Add<VerticalLayout>();
  vertical.padding = {0, 0, 10, 10};
  vertical.spacing = 5;
  Object *first = &Entry(column, {}, 20), *second = &Entry(column, {}, 30);

  Object& line = Add("line", {0, 200, 600, 132});
  auto& horizontal = line.Add<HorizontalLayout>();
  horizontal.padding = {24, 24, 0, 0};
  horizontal.spacing = 24;
  // Without this, spare width would go to every entry; now only flexWidth earns a share.
  horizontal.expandWidth = false;
  Object& icon = Entry(line, 120, {});
  Object& label = Add("label", {}, line);
  label.Add<LayoutElement>().flexWidth = 1;
  label.Add<Text>().text = "A text that is much too long for the little room that the two others leave in the line";
  Object& button = Entry(line, 260, {});

  Step();
  // Of 100, padding and spacing leave 75. The entries want 20 and 30, and each gets half of the
  // remaining 25, so the second begins at 10 + 32.5 + 5.
  EXPECT_EQ(Placed(*first), (Area{0, 10, 200, 32.5f}));
  EXPECT_EQ(Placed(*second), (Area{0, 47.5f, 200, 42.5f}));
  EXPECT_NEAR(Placed(icon).width, 120, 0.01f);
  // The label gets what is left: 600 less 48 padding, 48 spacing, 120 and 260. Its long text wants
  // more, but must not press the others below their least width.
  EXPECT_NEAR(Placed(label).width, 124, 0.01f);
  EXPECT_NEAR(Placed(button).width, 260, 0.01f);
  EXPECT_NEAR(Placed(button).x, 24 + 120 + 24 + 124 + 24, 0.01f);
}

TEST_F(Layout, ChangesAreSeenByThemselves) {
  Object& list = Add("list", {0, 0, 300, 100});
  auto& layout = list.Add<VerticalLayout>();
  layout.expandHeight = false;
  list.Add<FitContent>();
  Object& text = Add("text", {}, list);
  auto& label = text.Add<Text>();
  label.text = "One line";
  Object& entry = Entry(list, {}, 50);
  Step();
  float one = list.GetRect()->Height();
  EXPECT_GT(one, 50 + 40);
  // The entry comes last, so it ends where the list ends.
  EXPECT_EQ(Placed(entry).y, one - 50);

  label.text = "Now there are many more words than one line of this width can hold";
  Step();
  float many = list.GetRect()->Height();
  EXPECT_GT(many, one + 80);
  EXPECT_EQ(Placed(entry).y, many - 50);

  struct Case {
    std::function<void()> change;
    float height;
  };
  LayoutElement& element = *entry.Get<LayoutElement>();
  // The changes add up, so their order matters: 70 and 5 padding make 75, another entry makes 85,
  // ignoring the one of 70 leaves 15, and without children only the padding remains.
  for (const Case& each : std::vector<Case>{
           {[&] { text.SetActive(false); }, 50},
           {[&] { element.minHeight = 70; }, 70},
           {[&] { layout.padding.top = 5; }, 75},
           {[&] { Entry(list, {}, 10); }, 85},
           {[&] { element.ignore = true; }, 15},
           {[&] { DestroyChildren(list); }, 5},
       }) {
    each.change();
    Step();
    EXPECT_EQ(list.GetRect()->Height(), each.height);
  }
}

// A list whose rows glide to their places must not be asked again while nothing has changed.
class Counting : public VerticalLayout {
 public:
  int calls = 0;
  void SetChild(Rect& child, int axis, float position, float size, float scale) override {
    // A layout places each child once for each axis, so a run over one child counts two calls.
    ++calls;
    VerticalLayout::SetChild(child, axis, position, size, scale);
  }
};

TEST_F(Layout, RunsOnlyAfterAChange) {
  Object& outer = Add("outer", {0, 0, 300, 600});
  auto& around = outer.Add<Counting>();
  Object& list = Add("list", {}, outer);
  auto& layout = list.Add<Counting>();
  Object& entry = Entry(list, {}, 50);
  Step();
  // The first step has to lay everything out; counting starts after it.
  around.calls = layout.calls = 0;
  Step();
  EXPECT_EQ(around.calls + layout.calls, 0);
  entry.Get<LayoutElement>()->minHeight = 60;
  Step();
  // A new least height in the inner list can change what the outer one must give it, so both run.
  EXPECT_EQ(around.calls, 2);
  EXPECT_EQ(layout.calls, 2);
  // Its size alone concerns the inner list and not the outer one.
  list.GetRect()->SetSizeDelta({200, 200});
  Step();
  EXPECT_EQ(around.calls, 2);
  EXPECT_EQ(layout.calls, 4);
  // The outer list has not run, so the width set by hand stands and the entry fills it.
  EXPECT_EQ(entry.GetRect()->Width(), 200);
}

TEST_F(Layout, GridsFillRowByRow) {
  Object& grid = Add("grid", {0, 0, 350, 400});
  auto& layout = grid.Add<GridLayout>();
  layout.padding = {10, 10, 10, 10};
  layout.spacing = {10, 20};
  std::vector<Object*> cells;
  for (int i = 0; i < 4; ++i) cells.push_back(&Add("cell", {}, grid));
  Step();
  // The width of 350 less padding is 330. Three cells with gaps need 320 and a fourth would need
  // 430, so it starts a new row at 10 + 100 + 20.
  EXPECT_EQ(Placed(*cells[2]), (Area{230, 10, 100, 100}));
  EXPECT_EQ(Placed(*cells[3]), (Area{10, 130, 100, 100}));
  EXPECT_EQ(layout.SizeOn(1).preferred, 10 + 100 + 20 + 100 + 10);
  layout.columns = 2;
  layout.align = {0.5f, 0};
  Step();
  // Two columns take 210 of 330. Half of the spare 120 is put before them, which gives 10 + 60.
  EXPECT_EQ(Placed(*cells[0]), (Area{70, 10, 100, 100}));
  EXPECT_EQ(Placed(*cells[2]), (Area{70, 130, 100, 100}));
  EXPECT_EQ(layout.SizeOn(0).preferred, 10 + 100 + 10 + 100 + 10);
}

TEST_F(Layout, InactiveContainersCanBeRebuilt) {
  Object& list = Add("list", {0, 0, 300, 300});
  list.Add<VerticalLayout>().expandHeight = false;
  list.SetActive(false);
  Object &first = Entry(list, {}, 50), &second = Entry(list, {}, 50);
  // Works at once and without a step, also for a list that is not active, so that it can be
  // measured before it is shown.
  RebuildLayoutNow(*list.GetRect());
  EXPECT_EQ(Placed(first).height, 50);
  EXPECT_EQ(Placed(second).y, 50);
}

TEST_F(Layout, CanvasesMeasureWhatTheirReferenceSays) {
  Object& scaled = CreateObject("Scaled");
  auto& scaler = scaled.Add<CanvasScaler>();
  scaled.Add<Canvas>();
  struct Case {
    IVec2 window;
    float matchHeight;
    Vec2 size;
  };
  // matchHeight 1 goes by the height: 2048 shown as 1920 turns the width 1536 into 1440. With 0
  // the width decides, here at a scale of 1.
  for (const Case& each : {Case{{1536, 2048}, 1, {1440, 1920}}, Case{{1080, 2340}, 0, {1080, 2340}}}) {
    scaler.matchHeight = each.matchHeight;
    Window::Post({.kind = WindowEvent::Kind::Resize, .position = each.window});
    Step();
    Vec2 size = scaled.GetRect()->Size();
    EXPECT_NEAR(size.x, each.size.x, 0.01f);
    EXPECT_NEAR(size.y, each.size.y, 0.01f);
    // The size is in units of the canvas, but its corners in the world stay in pixels of the
    // window.
    EXPECT_NEAR(scaled.GetRect()->WorldCorners()[2].x, each.window.x, 0.01f);
    EXPECT_NEAR(scaled.GetRect()->WorldCorners()[2].y, each.window.y, 0.01f);
  }
}

}  // namespace
}  // namespace engine
