// Addresses, loads and what becomes of what they have loaded; data assets and scenes.

#include "content_folder.h"
#include "platform/engine/content/catalogue.h"
#include "platform/engine/content/content_system.h"
#include "platform/engine/content/theme.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// The fill is a placeholder that a row of the catalogue replaces. Tests without a catalogue load
// the same file under its own address.
constexpr std::string_view kLoadedPicture =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="4"><rect width="8" height="4" fill="{main}"/></svg>)";

class Loads : public ContentFolder, public Lifetime {
 protected:
  // Callbacks registered with this object as owner end here, before the base class stops the
  // engine.
  ~Loads() override { EndLifetime(); }
};

TEST_F(Loads, AnAddressIsAKeyAndNoPath) {
  Write("a.svg", kLoadedPicture);
  Write("sub/b.txt", "hello");
  // The file is an svg, yet the address may say png or leave the ending out.
  EXPECT_TRUE(Loaded<Sprite>("a.png"));
  EXPECT_TRUE(Loaded<Sprite>("a"));
  EXPECT_TRUE(Loaded<TextFile>("sub/b"));
  // Each of these comes near an existing file and still misses: a step upwards, other case, a
  // detour, a leading slash, nothing at all, another ending. The request itself does not throw;
  // the handle fails in a later frame and carries a message.
  for (const char* address : {"../a.png", "A.png", "sub/../a.png", "/a.png", "", "a.jpg"}) {
    auto load = Content::Get<Sprite>(address);
    Step(2);
    EXPECT_EQ(load.Status(), LoadStatus::Failed) << address;
    EXPECT_FALSE(load.Error().empty());
  }
  // Unlike an address, a label that nobody uses is no error: the search succeeds with an empty
  // list.
  auto locations = Content::Locations("nobody");
  Step(2);
  EXPECT_EQ(locations.Status(), LoadStatus::Succeeded);
  EXPECT_TRUE(locations.Result()->empty());
}

TEST_F(Loads, TheCatalogueMakesPicturesFromRows) {
  Write("art/helmet.svg", kLoadedPicture);
  Write("Cards/card_1.svg", kLoadedPicture);
  Write("Cards/card_2.png", "broken");
  // The row "comets" fills {id} and {main}, which makes a blue picture at Helmets/comets_icon.png.
  // The alias and the sprite rule then work on such made addresses just as on files, and the label
  // collects by pattern, in the order in which its patterns stand.
  WriteCatalogue(R"(<catalog>
      <rows name="teams"><row id="comets" main="#0000FF"/><row id="bisons" main="#00FF00"/></rows>
      <art address="Helmets/{id}_icon.png" svg="art/helmet.svg" rows="teams"/>
      <alias address="best" to="Helmets/comets_icon"/>
      <sprite addresses="Helmets/*.png" border="1 2 3 4" pivot="0 1" pixelsPerUnit="50"/>
      <label name="cards" addresses="Cards/card_*; Helmets/b*"/>
    </catalog>)");
  auto comets = Loaded<Sprite>("best");
  ASSERT_TRUE(comets);
  // The alias leads to the very same asset, not to a second picture with equal content.
  EXPECT_EQ(comets, Loaded<Sprite>("Helmets/comets_icon.png"));
  // The third byte is the blue of the first pixel, which shows that the row's colour went into the
  // drawing.
  EXPECT_EQ(comets->texture->Pixels().rgba[2], 255);
  EXPECT_EQ(comets->border, Vec4(1, 2, 3, 4));
  EXPECT_EQ(comets->pixelsPerUnit, 50);
  EXPECT_FALSE(Loaded<Sprite>("art/helmet"));  // a drawing with placeholders is no picture

  std::vector<std::string> names;
  // The callback runs once for each sprite. "Helmets/b*" adds the bisons and leaves the comets
  // out, so three names are expected.
  auto all = Content::GetAll<Sprite>("cards", [&](Asset<Sprite> sprite) { names.push_back(sprite->name); });
  Step(3);
  // The broken one shows its address instead.
  EXPECT_EQ(names, (std::vector<std::string>{"card_1", "card_2", "bisons_icon"}));
  EXPECT_EQ(all.Result()->size(), 3u);
  EXPECT_EQ(TakeErrors().size(), 2u);  // the picture that cannot be read, and the address that is missing
}

// There before any content is, and no part of it.
TEST_F(Loads, PackedResourcesStandApart) {
  // The length is given so that the zero byte in the middle survives. It proves that bytes are
  // kept as they are and not cut like a C string.
  base::WriteFile(Folder() / "resources/LUT/night.bytes", std::string_view("a\0b", 3));
  Write("word.txt", "content");
  Start();
  EXPECT_EQ(Resource<TextFile>("LUT/night")->bytes.size(), 3u);
  EXPECT_FALSE(Resource<TextFile>("word"));
  // Neither the plain name nor a path upwards leads from the resources to the content.
  EXPECT_FALSE(Resource<TextFile>("../content/word"));
  auto load = ResourceAsync<TextFile>("LUT/night");
  // Even a resource that can be had at once arrives in a later frame when asked for this way, so
  // callers see one order of events.
  EXPECT_FALSE(load.Done());
  Step(3);
  EXPECT_EQ(load.Result()->name, "night");
}

TEST_F(Loads, ResultsComeInALaterFrameAndOnce) {
  Write("a.txt", "hello");
  Start();
  int calls = 0;
  auto load = Content::Get<TextFile>("a");
  load.WhenDone(*this, [&](Load<TextFile>& done) {
    ++calls;
    EXPECT_EQ(done.Result()->text, "hello");
    // This releases the handle passed to the callback. The test's own handle still has its result,
    // as the check after the frames shows.
    done.Release();
  });
  // The amounts tell the callbacks apart: 1 for the success, 10 for the failure, and 100 if the
  // cancelled one were called. The expected 11 therefore means that two ran once and the third did
  // not.
  auto cancelled = Content::Get<TextFile>("a"), missing = Content::Get<TextFile>("b");
  cancelled.WhenDone(*this, [&](auto&) { calls += 100; });
  missing.WhenDone(*this, [&](auto& done) { calls += done.Status() == LoadStatus::Failed ? 10 : 0; });
  // Somebody is waiting when the load is released. The wait has to end all the same, or its
  // coroutine would hang for good.
  Task<> wait = cancelled.Wait();
  cancelled.Release();
  EXPECT_FALSE(cancelled.Valid());
  EXPECT_FALSE(load.Done());
  Step(3);
  EXPECT_EQ(calls, 11);
  EXPECT_TRUE(load.Result());
  EXPECT_TRUE(wait.Done());
  // Asking a finished load still does not call back on the spot: the count stays at 11 until the
  // next frame makes it 12.
  load.WhenDone(*this, [&](auto&) { ++calls; });
  EXPECT_EQ(calls, 11);
  Step();
  EXPECT_EQ(calls, 12);
}

TEST_F(Loads, WhatIsShownOutlivesItsLoad) {
  Write("a.svg", kLoadedPicture);
  Write("row.xml", R"(<object><Text text="row"/></object>)");
  Write("list.xml", R"xml(<object><Button clicked="@row:SetActive(true)"/></object>)xml");
  Start();
  auto load = Content::Get<Sprite>("a");
  Step(3);
  Object& object = CreateObject("picture");
  auto& image = object.Add<Image>();
  image.sprite = load.Result();
  // A weak pointer, so that the test watches the texture without keeping it alive itself.
  std::weak_ptr<Texture> texture = image.sprite->texture;
  // From here on the image alone holds the sprite. The texture has to survive as long as the
  // object does and go in the frame that removes it.
  load.Release();
  Step(3);
  EXPECT_FALSE(texture.expired());
  Destroy(object);
  Step();
  EXPECT_TRUE(texture.expired());

  // A copy keeps the templates that its file names, and a copy of a copy too.
  auto list = Loaded<Template>("list");
  // The button's call points into the template "row", which nothing else holds. Once the list is
  // let go, only the copy of the copy can keep that target alive.
  Object& copy = Copy(Copy(*list->root));
  list = nullptr;
  Step(2);
  EXPECT_TRUE(copy.Get<Button>()->clicked.calls.at(0).target);
}

TEST_F(Loads, TestsChooseTheOrderOfLoads) {
  Write("a.txt", "a");
  Write("b.txt", "b");
  Start();
  // While loads are held, none finishes on its own; each waits until FinishLoad names it. The flag
  // there decides between success and failure, so b can arrive before a although a was asked for
  // first.
  ContentSystem::Get().HoldLoads(true);
  auto a = Content::Get<TextFile>("a"), b = Content::Get<TextFile>("b");
  Step(3);
  EXPECT_FALSE(a.Done() || b.Done());
  EXPECT_TRUE(ContentSystem::Get().FinishLoad("b", true));
  Step();
  EXPECT_TRUE(!a.Done() && b.Done());
  ContentSystem::Get().FinishLoad("a", false);
  Step();
  EXPECT_EQ(a.Status(), LoadStatus::Failed);
}

class Meal : public Authored {
  FIELDS(Meal, Authored, price);

 public:
  float price = 0;
};
struct Course {
  std::string name;
  std::vector<std::shared_ptr<Meal>> meals;
  void Describe(Fields& fields) { fields("name, meals", name, meals); }
};
// A data asset whose words in the file differ from its members: every course element adds one
// entry to courses, and every word element one to the map, under its key.
class Menu : public DataAsset {
 public:
  void Describe(Fields& fields) override { fields("course, word, next", courses, words, next); }
  // Runs once the fields are filled, so the count taken here shows how much had been read by then.
  // The exception gives a later test an asset whose loading fails.
  void OnLoaded() override {
    loaded = courses.size();
    if (words.contains("closed")) throw std::runtime_error("The kitchen is closed");
  }
  std::vector<Course> courses;
  std::map<std::string, std::string> words;
  Asset<Menu> next;
  std::size_t loaded = 0;
};
// Registers the element name before any test runs. The constant exists so that its initialiser is
// executed.
const bool s_menu = AddType<Menu>("Menu");

TEST_F(Loads, DataAssetsAreRecordsInTheirOwnWords) {
  Write("lunch.xml", R"(<Menu next="dinner"> <course name="first"> <Meal price="3"/> <Meal price="4"/> </course>
      <course name="second"/> <word key="Common/ok">All right</word> </Menu>)");
  // The fault stands in the third row of the text, after one complete course. That is the row the
  // message has to name.
  Write("dinner.xml", "<Menu>\n<course name=\"late\"/>\n<course nam='x'></Menu>");
  auto menu = Loaded<Menu>("lunch.asset");
  ASSERT_TRUE(menu);
  EXPECT_EQ(menu->name, "lunch");
  EXPECT_EQ(menu->loaded, 2u);
  EXPECT_EQ(menu->courses[0].meals.at(1)->price, 4);
  EXPECT_EQ(menu->words.at("Common/ok"), "All right");
  // A broken file keeps what stands before the fault.
  EXPECT_EQ(menu->next->courses.at(0).name, "late");
  auto errors = TakeErrors();
  ASSERT_FALSE(errors.empty());
  EXPECT_EQ(errors[0].substr(0, 13), "dinner.xml:3:");
  // Asking by address yields the asset that the reference already loaded, so both share one
  // instance.
  EXPECT_EQ(Loaded<Menu>("dinner"), menu->next);
  // The file holds a Menu. Asking for it as another type gives nothing.
  EXPECT_FALSE(Loaded<Theme>("dinner"));
  EXPECT_EQ(CopyAsset(*menu)->courses[0].meals.size(), 2u);
}

TEST_F(Loads, TheThemeNamesColoursAndStyles) {
  Write("ui/theme.xml", R"(<Theme> <colours><item key="text" value="#00FF00"/></colours>
      <styles><item key="body" size="40" colour="text"/><item key="title" size="72" bold="true" outline="text 0.5"/>
      </styles> </Theme>)");
  Start();
  EXPECT_EQ(ThemeColour("text"), (Colour{0, 1, 0, 1}));
  EXPECT_EQ(ThemeColour("unknown"), Colour{});
  // The outline names a theme colour followed by its own opacity, so green at one half.
  EXPECT_EQ(Theme::Current().Style("title").outline, (Colour{0, 1, 0, 0.5f}));
  // An unknown style is still usable and has the text colour, whereas an unknown colour gives the
  // default value. Neither is logged, as the last check shows.
  EXPECT_EQ(Theme::Current().Style("unknown").colour, (Colour{0, 1, 0, 1}));
  EXPECT_EQ(TakeErrors(), std::vector<std::string>{});
}

class Guest : public Component {
  FIELDS(Guest, Component, m_menu);
  Asset<Menu> m_menu;
};

TEST_F(Loads, ASceneThatCannotBeReadIsAFailedLoad) {
  // The key "closed" makes the Menu throw while loading. The scene that refers to it has to fail
  // with it, not open with an empty field.
  Write("closed.xml", R"(<Menu><word key="closed">today</word></Menu>)");
  Write("scenes/Diner.xml", R"(<scene><object name="A"><Guest m_menu="closed"/></object></scene>)");
  // This text breaks off inside a tag, after one complete object. A data asset would keep what
  // came before; a scene is refused whole.
  Write("scenes/Half.xml", R"(<scene><object name="A"/><object na)");
  Start();
  for (const char* address : {"scenes/Diner", "scenes/Half"}) {
    SceneLoad load = Scenes::Load(address);
    // Waiting ends on failure as well, so a caller has to look at the status afterwards.
    Task<> end = load.Wait();
    Step(3);
    EXPECT_EQ(load.Status(), LoadStatus::Failed) << address;
    EXPECT_TRUE(end.Done());
  }
  // The failure is there at once, without a frame in between.
  EXPECT_EQ(Scenes::LoadByName("Diner").Status(), LoadStatus::Failed);
  EXPECT_EQ(Scenes::ActiveName(), "");
}

std::string g_order;

// Writes its hooks into the shared text. "start" instead of "alone" proves that the reference was
// already set when the component started.
class Witness : public Component {
  FIELDS(Witness, Component, m_other);
  Ref<Witness> m_other;
  void OnWake() override { g_order += "wake "; }
  void OnStart() override { g_order += m_other ? "start " : "alone "; }
  void OnDestroy() override { g_order += "destroy "; }
};

TEST_F(Loads, ScenesReplaceOneAnother) {
  // The two refer to each other, and A names B before B has been read. References can therefore be
  // resolved only after all objects exist.
  Write("scenes/First.xml", R"(<scene><object name="A"><Witness m_other="B"/></object><object name="B">
      <Witness m_other="A"/></object></scene>)");
  Write("scenes/Second.xml", R"(<scene><object name="C"/></scene>)");
  // The order in the catalogue gives the scenes their index, so 0 is First.
  WriteCatalogue(R"(<catalog><scene address="scenes/First"/><scene address="scenes/Second"/></catalog>)");
  Start();
  auto names = Scenes::Loaded().Add([](const std::string& name, SceneMode) { g_order += name + " "; });
  auto changes = Scenes::ActiveChanged().Add([](const std::string& name) { g_order += "active " + name + " "; });
  g_order.clear();
  SceneLoad first = Scenes::LoadByIndex(0);
  EXPECT_EQ(g_order, "");
  Step();
  // Both objects wake before the scene is announced, and start only afterwards. Listeners thus
  // meet objects that are awake but not started.
  EXPECT_EQ(g_order, "wake wake First active First start start ");
  EXPECT_TRUE(first.Activated() && first.Done());
  // Objects made at run time would go with the scene; this one is marked to stay, which the end of
  // the test checks.
  KeepAcrossScenes(CreateObject("Kept"));

  g_order.clear();
  // The last argument holds the scene back: it loads to the end and waits. Until Activate is
  // called, the old scene stays and nothing of the new one can be found.
  SceneLoad second = Scenes::Load("scenes/Second", SceneMode::Single, false);
  Step(4);
  EXPECT_TRUE(second.Done() && !second.Activated());
  EXPECT_EQ(second.SceneName(), "Second");
  EXPECT_TRUE(FindByName("A") && !FindByName("C"));
  second.Activate();
  Step();
  // The old objects are gone before the new scene is announced, so its listeners do not meet both.
  EXPECT_EQ(g_order, "destroy destroy Second active Second ");
  EXPECT_TRUE(!FindByName("A") && FindByName("C") && FindByName("Kept"));
  EXPECT_EQ(Scenes::ActiveName(), "Second");

  // A scene that fails to load leaves the active one standing.
  SceneLoad missing = Scenes::Load("scenes/Third");
  Step(3);
  EXPECT_EQ(missing.Status(), LoadStatus::Failed);
  EXPECT_EQ(Scenes::ActiveName(), "Second");
}

}  // namespace
}  // namespace engine
