// Screens made of the shipped pieces, as their authors and a script meet them.

#include <gmock/gmock.h>

#include <sstream>

#include "platform/base/main_queue.h"
#include "platform/engine/content/content_folder.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/drive/script.h"
#include "platform/engine/test/harness.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/widgets.h"

namespace screens_test {
namespace {

using namespace engine;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// Drives screens built from the shipped layouts through a Harness, by direct calls and by scripts,
// and checks what can be seen, tapped and reported. The fixture copies the shipped layouts into a
// folder, adds two screens, Clans and Ask, and then starts the game there. ClanListUI fills a list
// with copies of its row; a tap on a row starts a delayed task that notes the row's number in
// joined, which the tests read after enough waiting.
class ClanListUI : public Component {
  FIELDS(ClanListUI, Component, content, row);

 public:
  void Fill(int count) {
    std::vector<int> numbers(static_cast<std::size_t>(count));
    int next = 0;
    // The values are not used; their count makes the rows, and next numbers them from 1.
    FillList(*content, *row, numbers, [&](Button& copy, int) {
      copy.GetLabel()->text = fmt::format("<b>{}</b> wins", ++next);
      // number copies the present value, since next goes on rising and ends with Fill. The task is
      // tied to the screen and not to the row, so it can outlive a refill.
      copy.Runs(*this, [this, number = next]() -> Task<> {
        co_await base::MainQueue::Delay(500);
        joined.push_back(number);
      });
    });
  }

  Ref<Object> content;
  Ref<Button> row;
  std::vector<int> joined;
};

class ShippedPieces : public testing::Test, protected ContentFiles {
 protected:
  ShippedPieces() {
    std::filesystem::create_directories(Folder() / "content");
    std::filesystem::copy(DATA_FOLDER "/content/ui", Folder() / "content/ui", std::filesystem::copy_options::recursive);
    std::filesystem::remove_all(Folder() / "content/ui/gallery");
    Write("Clans.xml", R"(<object anchor="fill"> <ClanListUI content="List/Content"/>
        <object name="List" template="ui/List" size="0">
          <object name="Content">
            <object name="row" size="0 200" active="false">
              <Button/> <HorizontalLayout expandWidth="false"/>
              <object name="Name" size="* 0"><Text wrap="false"/></object>
              <object name="Score"><Text text="1,988"/></object>
            </object>
          </object>
        </object> </object>)");
    // One object for each reason a tap can fail: Idle is not interactable, Faded has alpha 0,
    // Through lets touches pass, Words has no button. The ground takes touches, which shields
    // whatever lies below it.
    Write("Ask.xml", R"(<object anchor="fill"> <Image sprite="ui/plain" colour="back 0.5" touches="yes"/>
        <object name="Ok" size="300 100"><Button/><Text text="1"/></object>
        <object name="Idle" size="300 100" at="0 200"><Button interactable="false"/></object>
        <object name="Faded" size="300 100" at="0 400"><CanvasGroup alpha="0"/><Button/><Text text="2"/></object>
        <object name="Through" size="300 100" at="0 600"><CanvasGroup blocksTouches="false"/><Button/></object>
        <object name="Words" size="300 100" at="0 -200"><Text text="3"/></object>
        <object name="Field" template="ui/TextInput" size="600 132" at="0 -400"/> </object>)");
    game.emplace(Options{.data = Folder(), .drawing = Drawing::None, .sound = false, .size = {1080, 1920}});
  }

  // Optional, so that the harness starts after the files are written.
  std::optional<Harness> game;
};

TEST_F(ShippedPieces, OnlyWhatAPlayerCouldSeeAndTapIsSeenAndTapped) {
  game->Open<ClanListUI>("Clans").Fill(30);
  EXPECT_TRUE(game->Shows("2 wins"));
  EXPECT_FALSE(game->Shows("25 wins")) << "scrolled out";

  Object& lower = game->OpenObject("Ask");
  Object& upper = game->OpenObject("Ask");
  EXPECT_TRUE(game->Find("Ok").IsWithin(upper));
  EXPECT_FALSE(game->Sees("Faded"));
  EXPECT_NO_THROW(game->Tap("Ok"));
  // row is a button too, but it lies behind the grounds of both Ask screens.
  for (const char* dead : {"Idle", "Faded", "Through", "Words", "row"}) EXPECT_ANY_THROW(game->Tap(dead)) << dead;
  EXPECT_ANY_THROW(game->Tap(*lower.Child("Ok")));

  upper.Get<Image>()->colour.a = 1;
  EXPECT_FALSE(game->Shows("wins")) << "behind an opaque ground";
}

TEST_F(ShippedPieces, AListSaysWhenItIsEmptyAndIsAtItsPlaceAtOnce) {
  ClanListUI& clans = game->Open<ClanListUI>("Clans");
  ShowListLoading(*clans.content);
  EXPECT_TRUE(game->Sees("Spinner"));
  clans.Fill(0);
  EXPECT_TRUE(game->Sees("Empty"));
  EXPECT_FALSE(game->Sees("Spinner"));

  clans.Fill(100);
  // 0 is the lower end, where row 100 is.
  clans.content->GetAbove<ScrollView>()->SetVerticalPosition(0);
  EXPECT_TRUE(game->Shows("100 wins"));
  EXPECT_FALSE(game->Sees("Empty"));
  // From 100 rows to 3 while scrolled to the end: row 1 must be visible without a frame in
  // between.
  clans.Fill(3);
  EXPECT_TRUE(game->Shows("1 wins"));

  game->Find("row/Name").Get<Text>()->text = std::string(200, 'W');
  const Text& score = *game->Find("row/Score").Get<Text>();
  EXPECT_GE(score.GetRect()->Width(), score.PreferredWidth() - 0.1f) << "a long name takes the free room only";
}

TEST_F(ShippedPieces, ARowsRequestOutlivesTheRowButNotTheScreen) {
  ClanListUI& clans = game->Open<ClanListUI>("Clans");
  clans.Fill(3);
  game->Tap("row#2");
  // Replaces the rows while the request of 0.5 seconds is still under way.
  clans.Fill(3);
  game->Wait(1);
  EXPECT_THAT(clans.joined, ElementsAre(2));

  game->Tap("row#3");
  DestroyNow(clans.GetObject());
  game->Wait(1);  // the address checks would see it go on
}

TEST_F(ShippedPieces, AScriptStopsAtTheFirstLineThatDoesNotHold) {
  ClanListUI& clans = game->Open<ClanListUI>("Clans");
  clans.Fill(30);
  std::ostringstream out;
  Script script(*game, out);
  script.Run(R"(
    tap "3 wins"  # joins
    skip 3600
    drag row#8 540,100
    gone "3 wins"
    list)");
  EXPECT_THAT(clans.joined, ElementsAre(3));
  // skip moves real time on by 3600 seconds but not game time, which stays under 60.
  EXPECT_GT(Time().realTime, 3600);
  EXPECT_LT(Time().time, 60);
  EXPECT_THAT(out.str(), HasSubstr("row/Score \"1,988\""));

  game->OpenObject("Ask");
  EXPECT_THAT([&] { script.Run("tap Field\ntype Ann\nkey Backspace\nuntil \"An\"\ntap Idle\nwait 1"); },
              testing::ThrowsMessage<std::runtime_error>(
                  testing::AllOf(HasSubstr("line 5"), HasSubstr("not interactable"), HasSubstr("Ask/Ok"))));
  // The field still holds An from the script that failed, so two more rounds give Annn and end the
  // loop.
  script.Run("tap Field\nrepeat\ntype n\nunless \"Annn\"");
  EXPECT_THAT([&] { script.Run("tap 9000,10"); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr("outside")));
}

// m_label is not listed with FIELDS and stays empty, so OnFrame fails in each frame.
class ForgetfulUI : public Component {
  void OnFrame() override { m_label->text = "never"; }
  Ref<Text> m_label;
};

TEST_F(ShippedPieces, MistakesOfCodeSayWhereTheyAreAndDoSoOnce) {
  CreateObject("Panel", CreateObject("Shop")).Add<ForgetfulUI>();
  // Both mistakes are made twice, and the frames repeat the one in ForgetfulUI, yet each message
  // may come once.
  for (int i = 0; i < 2; ++i) {
    CreateObject("Label").Add<Text>().SetTerm("Shop/nope");
    auto load = Content::Get<Sprite>("Cards/nope");
    game->Wait(0.1);
  }
  EXPECT_THAT(game->TakeErrors(), ElementsAre(HasSubstr("ForgetfulUI on Shop/Panel")));
  EXPECT_THAT(game->TakeWarnings(), ElementsAre(HasSubstr("Shop/nope"), HasSubstr("Cards/nope")));
}

TEST_F(ShippedPieces, MistakesOfLayoutsAreFoundByTheCheck) {
  // Each layout holds one mistake, and the word beside it must turn up in a reported fault. The
  // clicked case needs the delimiter x, as its text contains the sequence that ends a plain raw
  // string.
  const std::pair<const char*, const char*> cases[] = {
      {R"(<object><Text style="haeding"/></object>)", "haeding"},
      {R"(<object><Canvas sortingLayer="Foregrond"/></object>)", "Foregrond"},
      {R"(<object><MeshRenderer shape="shpere"/></object>)", "shpere"},
      {R"(<Material shader="unti"/>)", "unti"},
      {R"(<Material><set name="_Colour" number="1"/></Material>)", "_Colour"},
      {R"x(<object><Button clicked=".:SetActive(flase)"/></object>)x", "flase"},
      {R"(<object size="1 2 3"/>)", "1 2 3"},
      {R"(<object template="ui/TextInput"><TextInput placeholder="Your name"/></object>)", "Your name"},
      {R"(<object template="ui/List"><object name="Contnet"/></object>)", "Contnet"},
      {R"(<object><ClanListUI row=""/></object>)", "content is empty"},
  };
  for (std::size_t i = 0; i < std::size(cases); ++i) Write(fmt::format("wrong{}.xml", i), cases[i].first);
  const std::vector<std::string> faults = Content::Check();
  for (const auto& [file, word] : cases) EXPECT_THAT(faults, Contains(HasSubstr(word)));
}

}  // namespace
}  // namespace screens_test
