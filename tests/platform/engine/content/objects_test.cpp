// What files say about objects: places, templates and their changes, references, calls.

#include <fmt/ranges.h>

#include <map>

#include "content_folder.h"
#include "platform/engine/content/theme.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Powers of two, so that a file can join them: "Apple|Plum" is 1 + 4 = 5, which has no name of its
// own.
enum class Fruit { None = 0, Apple = 1, Pear = 2, Plum = 4 };

// A plain record without a component around it. It may still hold references, which are resolved
// like those of its owner.
struct Seat {
  std::string name;
  Ref<Object> person;
  RECORD(name, person)
};

// Has one field of nearly every kind that a file can fill, and two operations that a file can
// call. What the macro lists is open to files; filled is left out and changes only through the
// operations.
class Basket : public Component {
  FIELDS(Basket, Component, m_label, m_parts, m_row, m_icon, fruit, size, back, curve, seats, prices, words, maybe,
         emptied, &Basket::Fill, &Basket::Clear);

 public:
  void Fill(int count) { filled += count; }
  void Clear() { filled = 0; }

  // The fields with the prefix have to be accounted for: named in the file, written empty, or
  // found through an object below that bears the field's name. The others simply keep their
  // defaults when a file does not mention them.
  Ref<Text> m_label;
  std::vector<Ref<Text>> m_parts;
  Ref<Basket> m_row;
  Asset<Sprite> m_icon;
  Fruit fruit = Fruit::None;
  Vec3 size{0};
  Colour back;
  Curve curve;
  std::vector<Seat> seats;
  std::map<std::string, float> prices;
  std::vector<std::string> words;
  std::optional<float> maybe;
  LayoutEvent<> emptied;
  int filled = 0;
};

// Derived to test replacement: a file may put it where its template has a plain Basket.
class BigBasket : public Basket {
  FIELDS(BigBasket, Basket, weight);

 public:
  int weight = 0;
};

class ObjectFiles : public ContentFolder {
 protected:
  // Direct children only, in their order. Deeper objects do not appear.
  static std::vector<std::string> NamesBelow(const Object& object) {
    std::vector<std::string> names;
    for (int i = 0; i < object.ChildCount(); ++i) names.push_back(object.Child(i)->name);
    return names;
  }
};

constexpr std::string_view kPicture =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="4"><rect width="8" height="4" fill="#ff0000"/></svg>)";

TEST_F(ObjectFiles, ReadEveryKindOfField) {
  Write("a.svg", kPicture);
  Write("ui/theme.xml", R"(<Theme><colours><item key="panel" value="#FF0000"/></colours></Theme>)");
  // The Basket sits one level below the root, so "@row" has to search the template's tree for the
  // component wanted.
  Write("row.xml",
        R"(<object><object name="deep"><Basket m_label="" m_parts="" m_row="" m_icon=""/></object></object>)");
  // Paths start at the object that holds the component, while the bare "Title" is found at any
  // depth. One number fills all three parts of a size, and an item may give its value as an
  // attribute or as text.
  auto& basket = *Made(R"xml(<object>
      <Basket m_label="Head/Title" m_parts="List/*" m_row="@row" m_icon="a.png" fruit="Apple|Plum" size="2"
              back="panel 0.5" curve="0:0 1:2" words="x; y" maybe="1.5" emptied=".:Fill(3); Head:SetActive(false)">
        <seats name="left" person="Title"/>
        <seats name="right" person=""/>
        <prices><item key="gem" value="2.5"/><item key="coin">1</item></prices>
      </Basket>
      <object name="Head"> <object name="Title"><Text/></object> </object>
      <object name="List">
        <object name="1"><Text/></object> <object name="-"/> <object name="2"><Text/></object>
      </object>
    </object>)xml")
                      .Get<Basket>();
  EXPECT_EQ(TakeErrors(), std::vector<std::string>{});
  EXPECT_EQ(basket.m_label->GetObject().name, "Title");
  // The pattern matches three children, but the one named "-" has no Text and is left out.
  ASSERT_EQ(basket.m_parts.size(), 2u);
  EXPECT_EQ(basket.m_parts[1]->GetObject().name, "2");
  EXPECT_EQ(basket.m_row->GetObject().name, "deep");
  // The reference leads to the template itself and not to a copy, so the object is in no scene.
  EXPECT_FALSE(basket.m_row->GetObject().InScene());
  EXPECT_EQ(basket.m_icon->part.width, 8);
  EXPECT_EQ(static_cast<int>(basket.fruit), 5);
  EXPECT_EQ(basket.size, Vec3(2));
  EXPECT_EQ(basket.back, (Colour{1, 0, 0, 0.5f}));
  // Straight between its two points: a quarter of the way from 0 to 2 is 0.5.
  EXPECT_EQ(basket.curve.At(0.25f), 0.5f);
  EXPECT_EQ(basket.words, (std::vector<std::string>{"x", "y"}));
  EXPECT_EQ(basket.maybe, 1.5f);
  ASSERT_EQ(basket.seats.size(), 2u);
  EXPECT_EQ(basket.seats[0].person->name, "Title");
  EXPECT_EQ(basket.prices, (std::map<std::string, float>{{"gem", 2.5f}, {"coin", 1}}));
  // Both calls written in the file run in one go: Fill receives the 3, and Head is switched off.
  basket.emptied.Raise();
  EXPECT_EQ(basket.filled, 3);
  EXPECT_FALSE(basket.GetObject().Child("Head")->ActiveSelf());
}

TEST_F(ObjectFiles, TemplatesAreChangedFromOutside) {
  Write("button.xml", R"(<object size="380 132" tag="t">
      <Basket words="old" fruit="Pear" m_parts="" m_row="" m_icon=""/>
      <object name="Frame"> <object name="m_label"><Text text="old"/></object> </object>
    </object>)");
  // An object whose name exists in the template changes that one, however deep it lies; m_label is
  // inside Frame. A name not found there is added, like Extra. Attributes given here win, and the
  // others, such as the tag and the size, come from the template.
  Object& object = Made(R"(<object name="Own" template="button">
      <BigBasket words="new" weight="7"/>
      <object name="m_label"><Text text="new"/></object>
      <object name="Extra"/>
    </object>)");
  EXPECT_EQ(TakeErrors(), std::vector<std::string>{});
  EXPECT_EQ(NamesBelow(object), (std::vector<std::string>{"Frame", "Extra"}));
  EXPECT_EQ(object.name, "Own");
  EXPECT_EQ(object.tag, "t");
  EXPECT_EQ(object.GetRect()->SizeDelta(), Vec2(380, 132));
  EXPECT_EQ(object.GetAllBelow<Text>().size(), 1u);
  EXPECT_EQ(object.GetBelow<Text>()->text, "new");
  // A derived component takes the place and the fields of the template's.
  ASSERT_EQ(object.GetAll<Basket>().size(), 1u);
  auto& basket = *object.Get<BigBasket>();
  EXPECT_EQ(basket.weight, 7);
  EXPECT_EQ(basket.fruit, Fruit::Pear);
  // The new list replaces the old one and is not appended to it.
  EXPECT_EQ(basket.words, std::vector<std::string>{"new"});
  // Neither file mentions this field. It was filled by looking for an object called m_label.
  EXPECT_EQ(basket.m_label->text, "new");
}

// An attribute looks at the tree of its own file; a name that nothing mentions at the whole one.
TEST_F(ObjectFiles, AttributesOfATemplateDoNotSeeWhatIsAddedOutside) {
  Write("inner.xml", R"(<object>
      <Basket m_label="Title" m_parts="" m_row="" m_icon=""/>
      <object name="Deep"> <object name="Title"><Text text="own"/></object> </object>
    </object>)");
  // Near/Title is added from outside and has no Text, so picking it would leave the label wrong.
  // The nested copy brings another Title of its own.
  Object& object = Made(R"(<object template="inner"> <object name="Near"> <object name="Title"/> </object>
      <object name="Title2" template="inner"/> </object>)");
  EXPECT_EQ(object.Get<Basket>()->m_label->text, "own");
}

TEST_F(ObjectFiles, RectanglesStandWhereTheirFileSaysInPlainWords) {
  struct Case {
    const char* attributes;
    Vec2 low, high, pivot, at, size;
  };
  // The columns hold what the attributes must become. Without a pivot the anchor decides it, so
  // "right top" gives (1, 1). For the inset 10 40 30 20, read as left, top, right, bottom, the
  // size is -(10+30) by -(40+20), and the position is half of each difference: (10-30)/2 and
  // (20-40)/2.
  const Case cases[] = {
      {R"(size="10 20")", {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {10, 20}},
      {R"(anchor="fill")", {0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}},
      {R"(anchor="right top" at="-5 -6" size="30")", {1, 1}, {1, 1}, {1, 1}, {-5, -6}, {30, 30}},
      {R"(anchor="stretch bottom" size="0 50")", {0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 50}},
      {R"(anchor="fill" inset="10 40 30 20")", {0, 0}, {1, 1}, {0.5f, 0.5f}, {-10, -10}, {-40, -60}},
      {R"(anchor="0.2 0 0.8 1" pivot="0 1")", {0.2f, 0}, {0.8f, 1}, {0, 1}, {0, 0}, {0, 0}},
  };
  // The loop takes a reference because the file name is the distance from the start of the array;
  // a copy would have an address elsewhere. All files are written before the first Loaded starts
  // the engine.
  for (const Case& test : cases) {
    Write(fmt::format("{}.xml", &test - cases), fmt::format("<object {}/>", test.attributes));
  }
  Write("stage.xml", R"(<object place="1 2 3" turn="90" scale="2"> <object name="child" place="1 0 0"/> </object>)");
  for (const Case& test : cases) {
    SCOPED_TRACE(test.attributes);
    Object& object = Copy(*Loaded<Template>(fmt::format("{}", &test - cases))->root);
    const Rect& rect = *object.GetRect();
    EXPECT_EQ(rect.AnchorMin(), test.low);
    EXPECT_EQ(rect.AnchorMax(), test.high);
    EXPECT_EQ(rect.Pivot(), test.pivot);
    EXPECT_EQ(rect.AnchoredPosition(), test.at);
    EXPECT_EQ(rect.SizeDelta(), test.size);
  }
  EXPECT_EQ(TakeErrors(), std::vector<std::string>{});
  Object& stage = Copy(*Loaded<Template>("stage")->root);
  // An object with a place stands in space and has no rectangle.
  EXPECT_EQ(stage.GetRect(), nullptr);
  // The child's (1, 0, 0) is doubled to (2, 0, 0), turned by 90 degrees to (0, 2, 0) and moved by
  // (1, 2, 3), which makes (1, 4, 3).
  EXPECT_NEAR(glm::distance(stage.Child(0)->Position(), Vec3(1, 4, 3)), 0, 1e-5);
}

TEST_F(ObjectFiles, InAListASizeIsAWish) {
  // Under a layout the parent decides sizes, so the attribute becomes a LayoutElement. The single
  // 120 counts for both directions, and a star asks for a share of the free space.
  Object& list = Made(R"(<object size="600 100"> <HorizontalLayout/>
      <object name="1" size="120"/> <object name="2" size="* 0"><Text/></object> </object>)");
  auto &first = *list.Child(0)->Get<LayoutElement>(), &second = *list.Child(1)->Get<LayoutElement>();
  EXPECT_EQ(first.width, 120);
  EXPECT_EQ(first.minHeight, 120);
  EXPECT_EQ(second.flexWidth, 1);
  // A zero height means no wish, so the fields stay unset and the text's own height can count.
  EXPECT_FALSE(second.height || second.minHeight);
  EXPECT_EQ(second.width, 0);
}

TEST_F(ObjectFiles, FaultsNameTheirPlaceAndEndNothing) {
  Write("loop.xml", R"(<object template="loop"/>)");
  // The row breaks are written out because the messages checked below name the row of each fault.
  Write("faulty.xml",
        "<object name=\"Root\">\n"
        "  <Baskett/>\n"
        "  <Basket m_label=\"Titel\" m_icon=\"none.png\" m_parts=\"\" m_row=\"\" fruit=\"Cherry\"\n"
        "    wheels=\"4\" emptied=\".:Explode\"/>\n"
        "  <object name=\"Title\" colour=\"red\"><Text text=\"fine\"><enabled/></Text></object>\n"
        "  <object name=\"Plate\" template=\"nowhere\"/>\n"
        "</object>");
  Start();
  // Goes through all files, also those that nothing has asked for, and returns the faults as text.
  auto faults = Content::Check();
  auto count = [&](std::string_view part) {
    return std::ranges::count_if(faults, [&](const std::string& fault) { return fault.find(part) != fault.npos; });
  };
  EXPECT_EQ(count("faulty.xml:2: Root: there is no component Baskett"), 1);
  EXPECT_EQ(count("faulty.xml:3: Root: m_label: there is no object \"Titel\""), 1);
  EXPECT_EQ(count("faulty.xml:3: Root: m_icon: there is nothing at \"none.png\""), 1);
  EXPECT_EQ(count("faulty.xml:3: Root: fruit: \"Cherry\" is no Fruit"), 1);
  EXPECT_EQ(count("Basket has no field \"wheels\""), 1);
  EXPECT_EQ(count("faulty.xml:5: Root/Title: enabled is neither true nor false"), 1);
  EXPECT_EQ(count("Root has no operation Explode"), 1);
  EXPECT_EQ(count("faulty.xml:5: Root/Title: an object has no attribute \"colour\""), 1);
  EXPECT_EQ(count("faulty.xml:6: Root: there is no template \"nowhere\""), 1);
  EXPECT_EQ(count("faulty.xml:5: the literal text"), 1);
  EXPECT_EQ(count("loop.xml:1: the template \"loop\" contains itself"), 1);
  // Eleven messages are counted one by one above, so this catches an additional one that nobody
  // expected. The joined list is printed if the number differs.
  EXPECT_EQ(faults.size(), 11u) << fmt::format("{}", fmt::join(faults, "\n"));

  // Faults do not stop the building: what is sound still stands, and a missing template is
  // replaced by an image that shows its address.
  Object& object = Copy(*Loaded<Template>("faulty")->root);
  EXPECT_EQ(object.GetBelow<Text>()->text, "fine");
  EXPECT_EQ(object.Child("Plate")->Get<Image>()->sprite->name, "nowhere");
  std::size_t once = TakeErrors().size();
  EXPECT_EQ(once, 9u);
  Copy(*Loaded<Template>("faulty")->root);
  // Faults are logged the first time only. A repeated load and copy of the same file stays silent.
  EXPECT_EQ(TakeErrors().size(), 0u);
}

// What a class relies on must be there, or written empty.
TEST_F(ObjectFiles, NothingStaysEmptyUnseen) {
  // m_row is neither written nor found, which is a fault. m_parts is not written either, but an
  // object below has its name, and that is enough here even without a Text.
  Write("a.xml", R"(<object><Basket m_label="" m_icon=""/> <object name="m_parts"/></object>)");
  Write("b.xml", R"(<object><Basket m_label="" m_icon="" m_row="" m_parts=""/></object>)");
  // Two objects bear the field's name. The search reports that instead of quietly taking the
  // first.
  Write("c.xml", R"(<object><Basket m_icon="" m_row="" m_parts=""/>
      <object name="m_label"><Text/></object> <object name="m_label"><Text/></object> </object>)");
  Start();
  auto faults = Content::Check();
  // Stops the test if the number is wrong, because the lines below read both entries. It also
  // shows that b.xml, where everything is written empty, has no fault.
  ASSERT_EQ(faults.size(), 2u);
  EXPECT_EQ(faults[0], "a.xml:1: a: m_row is empty, and no object below has its name");
  EXPECT_EQ(faults[1], "c.xml:1: c: m_label could mean 2 objects");
}

}  // namespace
}  // namespace engine
