// The shipped content is whole, and every piece of it finds room on the screens that players have.

#include <gmock/gmock.h>

#include "platform/base/file.h"
#include "platform/base/json_tools.h"
#include "platform/engine/content/catalogue.h"
#include "platform/engine/content/content.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/test/harness.h"
#include "platform/engine/ui/text_layout.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Pictures are drawn from tables of their own, which must keep up with the game's.
TEST(ShippedContent, HasPicturesOfWhatTheGameDataName) {
  Catalogue table(DATA_FOLDER "/content", DATA_FOLDER "/catalog.xml", [](auto) {});
  auto look = [&](std::string_view file, std::vector<std::string_view> path, std::string_view id,
                  std::string_view picture) {
    base::Value data = base::DeserializeObject(base::ReadFile(std::string(DATA_FOLDER "/gamedata/") += file).value());
    for (std::string_view key : path) data = base::Value(data[key]);
    EXPECT_FALSE(data.Items().empty()) << file;
    for (const base::Value& row : data.Items()) {
      std::string address = base::Replace(std::string(picture), "*", base::TextOf(row[id]));
      EXPECT_TRUE(table.Find(address, ContentKind::Picture)) << address;
    }
  };
  look("cards.json", {"cards"}, "name", "Cards/card_*");
  look("teams.json", {"favoriteTeams"}, "asset_id", "TeamHelmets/*_fav_game_icon.png");
  look("chests.json", {"chests", "rows"}, "id", "sprites/chest_*");
  look("rarities.json", {"rarities", "rows"}, "name", "sprites/*_card_bg");
  look("progression.json", {"stadiums"}, "idName", "Stadiums/*.png");
  look("archetypes.json", {"archetypesCommonData"}, "archetype", "sprites/*_archetype_icon");
}

// A text that does not fit even in its smallest size ends in dots of the layout's own.
bool IsCut(const Text& text) {
  return std::ranges::any_of(text.Layout().signs, [](const auto& placed) { return !placed.sign; });
}

TEST(Gallery, ShowsEveryPieceWithoutCuttingTexts) {
  for (IVec2 size : {IVec2(1080, 1920), IVec2(1080, 2340), IVec2(1536, 2048)}) {
    SCOPED_TRACE(size.x);
    Harness game({.data = DATA_FOLDER, .drawing = Drawing::None, .sound = false, .size = size});
    Scenes::LoadByName("Gallery");
    game.Step(0.1);
    Object* pages = FindByName("Pages");
    ASSERT_TRUE(pages);
    for (int i = 0; i < pages->ChildCount(); ++i) pages->Child(i)->SetActive(true);
    for (int frame = 0; frame < 3; ++frame) game.Step(0.5);
    std::vector<std::string> cut;
    for (const Text* text : pages->GetAllBelow<Text>()) {
      if (IsCut(*text)) cut.push_back(text->text);
    }
    EXPECT_THAT(cut, testing::IsEmpty());
  }
}

// The game shares these files and is apt to put its own components into them.
TEST(Gallery, ItsStageNeedsNothingButTheEngine) {
  Harness game;
  game.OpenObject("ui/gallery/Stage");
  EXPECT_THAT(game.TakeErrors(), testing::IsEmpty());
}

}  // namespace
}  // namespace engine
