// A screen as its developer writes it, driven as a player does.

#include "platform/engine/test/harness.h"

#include "platform/base/clock.h"
#include "platform/base/main_queue.h"
#include "platform/engine/content/content_folder.h"
#include "platform/engine/services/links.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Shows a small popup screen, written as a component with a layout, and drives it through a
// Harness as a player would. The layout file names its objects like the component's fields, which
// links the two; Show fills in the title and the action, and a tap on the button runs the action
// and hides the popup. Further tests control clock, loads, links and logs through the harness, and
// draw a layout whose component class does not exist.
class QuestionUI : public Component {
  FIELDS(QuestionUI, Component, m_visualRoot, m_okButton, m_titleText);

 public:
  void Show(std::string title, std::function<void()> onOk) {
    m_titleText->text = std::move(title);
    m_onOk = std::move(onOk);
    m_visualRoot->SetActive(true);
  }

 private:
  void OnStart() override {
    m_okButton->clicked.Add(*this, [this] {
      m_onOk();
      m_visualRoot->SetActive(false);
    });
  }
  Ref<Object> m_visualRoot;
  Ref<Button> m_okButton;
  Ref<Text> m_titleText;
  std::function<void()> m_onOk;
};

class Driven : public testing::Test, protected ContentFiles {
 protected:
  // Cover follows the button at the same size and takes touches, so once active it lies over the
  // button.
  Driven() {
    Write("Question.xml", R"(<object anchor="fill"> <QuestionUI/>
        <object name="m_visualRoot" anchor="fill" active="false">
          <object name="m_titleText" size="800 100" at="0 300"><Text/></object>
          <object name="m_okButton" size="380 132"><Image sprite=""/><Button/></object>
          <object name="Cover" size="380 132" active="false"><Image sprite="" touches="yes"/></object>
        </object> </object>)");
  }
  Options With(Drawing drawing) { return {.data = Folder(), .drawing = drawing, .sound = false}; }
};

TEST_F(Driven, APopupIsOpenedTappedAndGone) {
  Harness game(With(Drawing::None));
  int runs = 0;
  game.Open<QuestionUI>("Question").Show("Leave?", [&] { ++runs; });
  EXPECT_TRUE(game.Shows("Leave"));
  // Reached through its parent, since Find does not return hidden objects, as the last check
  // shows.
  game.Find("m_visualRoot").Child("Cover")->SetActive(true);
  EXPECT_THROW(game.Tap("m_okButton"), std::runtime_error);  // as a player could not reach it
  game.Find("Cover").SetActive(false);
  game.Tap("m_okButton");
  EXPECT_EQ(runs, 1);
  EXPECT_FALSE(game.Shows("Leave"));
  EXPECT_THROW(game.Find("m_okButton"), std::runtime_error);
}

TEST_F(Driven, TimeAndLoadsObeyTheTest) {
  Write("word.txt", "hello");
  Harness game(With(Drawing::None));
  game.SetUtc(5000);
  Task<> delay = base::MainQueue::Delay(900);
  EXPECT_TRUE(game.WaitUntil([&] { return delay.Done(); }, 1));
  // 5000 plus the delay of 900 milliseconds, with 40 to spare for the length of a frame.
  EXPECT_NEAR(static_cast<double>(base::UtcNow()), 5900, 40);
  EXPECT_NEAR(static_cast<double>(Time().utcMilliseconds), static_cast<double>(base::UtcNow()), 2);
  // From here a load stays unfinished, however long the wait, until FinishLoad names it.
  game.HoldLoads(true);
  auto load = Content::Get<TextFile>("word");
  game.Wait(1);
  EXPECT_FALSE(load.Done());
  game.FinishLoad("word");
  EXPECT_TRUE(load.Result());
  OpenLink("https://a.example/");
  EXPECT_EQ(game.TakeLinks(), std::vector<std::string>{"https://a.example/"});
  Log(LogKind::Error, "expected");
  EXPECT_EQ(game.TakeErrors(), std::vector<std::string>{"expected"});
}

TEST_F(Driven, ALayoutShowsItsLooksWithoutItsCode) {
  Write("Later.xml", R"(<object anchor="fill"> <NobodyHasWrittenThisYet m_button="x"/>
      <object name="Root" anchor="fill" active="false"><Image sprite="" colour="#FF0000"/></object> </object>)");
  Write("ui/plain.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4">
      <rect width="4" height="4" fill="#ffffff"/></svg>)");
  // Sets the sprite on the template's Root and leaves its colour, so white times red must give
  // red. Root is inactive in the layout, yet Look shows it.
  Write("Filled.xml", R"(<object template="Later"><object name="Root"><Image sprite="ui/plain"/></object></object>)");
  Harness game(With(Drawing::Offscreen));
  Picture picture = game.Look("Filled", {64, 48});
  ASSERT_EQ(picture.rgba.size(), 64u * 48 * 4);
  EXPECT_EQ(picture.rgba[0], 255);
  EXPECT_EQ(picture.rgba[1], 0);
}

}  // namespace
}  // namespace engine
