// The user interface as files describe it.

#include "platform/engine/content/content_folder.h"
#include "platform/engine/ui/text_layout.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

using Authored = ContentFolder;

// Builds small interfaces from XML with Made and checks what their texts become. Pictures and
// themes are written to the content folder first, as the objects refer to them by name. Step lets
// frames pass, after which loaded pictures and changed styles show in the texts.
TEST_F(Authored, TextsShowPicturesByTheirNames) {
  Write("inline/coin.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="4"><rect width="8" height="4"/></svg>)");
  Object& canvas = Made(R"(<object name="Canvas"><Canvas/>
    <object name="Price" size="300 80"><Text size="50" text="&lt;sprite name=coin&gt; 20"/></object>
  </object>)");
  const Text& price = *canvas.Child("Price")->Get<Text>();
  EXPECT_EQ(canvas.GetRect()->Size(), Vec2(540, 960));
  // Until the picture is loaded a square holds its place. Then its shape of 8 by 4 makes it 100
  // wide at a size of 50.
  EXPECT_EQ(price.Layout().signs[0].sign->Width(50), 50);  // until it is there
  Step(3);
  EXPECT_EQ(price.Layout().signs[0].sign->Width(50), 100);
}

TEST_F(Authored, TextsTakeTheirStyleUnlessTheFileSaysMore) {
  Write("ui/theme.xml", R"(<Theme>
    <colours><item key="dim" value="#808080"/></colours>
    <styles><item key="body" size="40" colour="#FFFFFF"/><item key="small" size="30" colour="dim"/></styles>
  </Theme>)");
  Object& canvas = Made(R"(<object name="Canvas"><Canvas/>
    <object name="Plain"><Text style="small"/></object>
    <object name="Own"><Text style="small" colour="#FF0000"/></object>
  </object>)");
  auto &plain = *canvas.Child("Plain")->Get<Text>(), &own = *canvas.Child("Own")->Get<Text>();
  EXPECT_EQ(plain.FullSize(), 30);
  EXPECT_EQ(plain.colour, ThemeColour("dim"));
  plain.style = own.style = "body";
  Step(2);
  // The new style brings white, which equals a default Colour. The other text keeps its red,
  // because a colour given in the file goes before the one of any style.
  EXPECT_EQ(plain.colour, Colour{});
  EXPECT_EQ(own.colour, (Colour{1, 0, 0, 1}));
}

}  // namespace
}  // namespace engine
