// Shows every piece that screens are made of, and the match stage: in a window, or as a picture.

#include <fmt/core.h>

#include <cmath>
#include <iostream>
#include <span>

#include "platform/engine/content/content.h"
#include "platform/engine/content/theme.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/renderers.h"
#include "platform/engine/drive/script.h"
#include "platform/engine/input/input.h"
#include "platform/engine/motion/animator.h"
#include "platform/engine/motion/tween.h"
#include "platform/engine/services/sound.h"
#include "platform/engine/services/sound_bank.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Fills the pages of the gallery scene from the theme and from loaded content, and shows one page
// at a time. main reads the words into Arguments, and Show chooses between a window with live
// input and a Driver that draws offscreen, for one look, a script or pictures of the pages. Except
// for a look, OpenGallery first loads the scene and then adds the Gallery component, which wires
// the buttons as it wakes. The portraits and the match stage are not loaded before their page is
// first shown, and they arrive later through callbacks.
constexpr std::string_view kUsage = R"(usage: gallery [options]
  --page NAME        Controls, Looks, Lists, Cards, Messages or Match
  --screenshot FILE  writes a PNG picture, without a display: of one page, or of all side by side
  --look ADDRESS     the picture shows this layout instead, whether or not its code exists; look.png without a FILE
)";

constexpr std::array<std::string_view, 6> kPages{"Controls", "Looks", "Lists", "Cards", "Messages", "Match"};

// A name that the scene lacks becomes an exception that tells the name, so callers can use the
// reference without a null check.
Object& Named(Object& above, std::string_view name) {
  Object* found = above.FindBelow(name);
  if (!found) throw std::runtime_error(fmt::format("The gallery has no {}", name));
  return *found;
}

// Runs from side to side, as players do who want to be looked at.
class Runner : public Component {
 public:
  // The speed is the way along the circle per second, and the phase is an angle in radians that is
  // added from the start.
  float speed = 2, phase = 0, turn = 0;

 private:
  // The place where the object stands at the start becomes the centre of its circle, so it has to
  // be set before.
  void OnStart() override { m_start = GetObject().Position(); }
  void OnFrame() override {
    m_time += Time().step;
    // Way divided by radius gives radians: at speed 2.6 and radius 1.3 he turns by 2 radians a
    // second, a full circle in about 3.1 seconds.
    float angle = m_time * speed / kRadius + phase;
    Vec3 at = m_start + Vec3(std::sin(angle), 0, std::cos(angle)) * kRadius;
    GetObject().SetPosition(at);
    // On a circle of (sin, cos) the motion points along (cos, -sin), a quarter turn on from the
    // radius. Hence the 90, added after the conversion to degrees.
    GetObject().SetEuler({0, glm::degrees(angle) + 90, 0});
    GetObject().GetBelow<Animator>()->SetFloat("Forward", speed);
  }
  static constexpr float kRadius = 1.3f;
  Vec3 m_start{0};
  float m_time = 0;
};

// What clips tell whoever has started them.
class ClipNotices : public Component {
  FIELDS(ClipNotices, Component, &ClipNotices::OnShowAnimationFinish, &ClipNotices::OnHideAnimationFinish,
         &ClipNotices::EventAnimationChestOpen, &ClipNotices::EventAnimationFinished, &ClipNotices::SpawnDust);

 private:
  // Sends the banner away again by itself, some time after it has come in.
  void OnShowAnimationFinish() { PlayLater("Hide"); }
  void OnHideAnimationFinish() {}
  void EventAnimationChestOpen() {}
  void SpawnDust() {}
  void EventAnimationFinished() { PlayLater("Drop"); }
  // The callback keeps a view and not a copy of the name, so the text must outlive the wait. The
  // callers pass literals, which do.
  void PlayLater(std::string_view state) {
    After(*this, 1, [this, state] { GetObject().Get<Animator>()->Play(state); });
  }
};

class Gallery : public Component {
 public:
  // The name must be one of kPages: any other switches all of them off. Read checks the name from
  // the command line against the same list.
  void ShowPage(std::string_view name) {
    for (std::string_view page : kPages) {
      bool isShown = page == name;
      Named(*m_pages, page).SetActive(isShown);
      Object& tab = Named(*m_tabs, std::string(page) + "Tab");
      tab.Child("Label")->SetActive(!isShown);
      tab.Child("SelectedLabel")->SetActive(isShown);
      tab.Child("Mark")->SetActive(isShown);
    }
    ShowStage(name == "Match");
    // The match page fills the screen without tabs; its Leave button, wired in OnWake, leads back
    // to the first page.
    m_tabs->SetActive(name != "Match");
    if (name == "Cards") FillCards();
  }

  // Does what a click would do, for pictures that are taken without a pointer.
  void Press(std::string_view button) { Named(*m_pages, button).Get<Button>()->Press(); }

 private:
  void OnWake() override {
    Object& canvas = *FindByName("Canvas");
    canvas.Get<CanvasScaler>()->showsAll = true;
    m_pages = Named(canvas, "Pages");
    m_tabs = Named(canvas, "Tabs");
    for (std::string_view page : kPages) {
      // The view in the callback points into kPages, which lasts as long as the program.
      OnClick(*m_tabs, std::string(page) + "Tab", [this, page] {
        ShowPage(page);
        Sound::Post("PlayUINavButton", GetObject());
      });
    }
    OnClick(Named(*m_pages, "Match"), "Leave", [this] { ShowPage(kPages[0]); });
    m_sounds = Content::Get<SoundBank>("sounds/menu");
    m_sounds.WhenDone(*this, [](auto& load) { Sound::LoadBank(load.Result()); });
    FillLooks();
    FillMotion();
    // Comes last, since ShowPage needs m_pages and m_tabs. OpenGallery may switch to another page
    // right afterwards.
    ShowPage(kPages[0]);
  }

  void OnFrame() override {
    if (KeyWentDown(Key::Escape)) Quit();
  }

  void OnClick(Object& above, std::string_view button, std::function<void()> action) {
    Named(above, button).Get<Button>()->clicked.Add(*this, std::move(action));
  }

  void FillLooks() {
    Object &colours = Named(*m_pages, "Colours"), &icons = Named(*m_pages, "Icons");
    FillList(colours, *colours.Child(0)->Get<Image>(), Theme::Current().colours, [](Image& swatch, const auto& entry) {
      const auto& [name, colour] = entry;
      swatch.colour = colour;
      Text& text = *swatch.GetObject().GetBelow<Text>(true);
      text.text = name;
      // A weighted brightness from 0 to 1 that counts green most: pure green gives 0.6 and gets
      // the "on-primary" text, pure red gives 0.3 and gets "text".
      bool isBright = colour.r * 0.3f + colour.g * 0.6f + colour.b * 0.1f > 0.4f;
      text.colour = ThemeColour(isBright ? "on-primary" : "text");
    });
    m_icons = Content::GetAll<Sprite>("icons");
    // Capturing a reference by reference binds to the scene's object itself and not to the local
    // name, so the callback may run after this method has returned.
    m_icons.WhenDone(*this, [&icons](auto& load) {
      if (!load.Result()) return;
      FillList(icons, *icons.Child(0)->Get<Image>(), *load.Result(),
               [](Image& icon, const Asset<Sprite>& sprite) { icon.sprite = sprite; });
    });
  }

  // Every portrait, once somebody wants to see them.
  void FillCards() {
    Object& cards = Named(*m_pages, "Portraits");
    // The list starts with one child, the pattern for the entries. More than one means that the
    // portraits are there; until then a visit to the page asks for them again.
    if (cards.ChildCount() > 1) return;
    m_portraits = Content::GetAll<Sprite>("cards");
    m_portraits.WhenDone(*this, [&cards](auto& load) {
      if (!load.Result()) return;
      FillList(cards, *cards.Child(0)->Get<Image>(), *load.Result(),
               [](Image& image, const Asset<Sprite>& sprite) { image.sprite = sprite; });
    });
  }

  void FillMotion() {
    Object& page = Named(*m_pages, "Messages");
    Object& popup = Named(page, "Popup");
    OnClick(page, "OpenPopup", [&popup] { popup.SetActive(true); });
    for (std::string_view button : {"Stay", "Go", "CloseButton"}) {
      OnClick(popup, button, [&popup] { popup.SetActive(false); });
    }
    OnClick(page, "OpenToast", [&page] { Named(page, "Toast").Get<Animator>()->Play("reveal"); });
    Object& banner = Named(page, "Banner");
    // Without this component nothing would answer the end of the banner's show clip, and it would
    // stay.
    banner.Add<ClipNotices>();
    OnClick(page, "OpenBanner", [&banner] { banner.Get<Animator>()->SetTrigger("Show"); });

    Animator& chest = *Named(page, "Chest").Get<Animator>();
    chest.GetObject().Add<ClipNotices>();
    chest.SetBool("Idle", true);
    OnClick(page, "Prize", [&chest] { chest.SetTrigger("Open"); });

    Object& lanes = Named(page, "Lanes");
    constexpr std::array kEases{Ease::Linear, Ease::OutQuad, Ease::InOutCubic, Ease::OutBack, Ease::OutBounce};
    FillList(lanes, *lanes.Child(0)->GetRect(), kEases, [](Rect& lane, Ease ease) {
      lane.GetObject().GetBelow<Text>(true)->text = base::NameOf(ease);
      // Distance and time are the same in all lanes, so the dots differ by their easing alone and
      // the curves can be compared.
      AnchorXTo(*Named(lane.GetObject(), "Dot").GetRect(), 560, 1.2f).SetEase(ease).Loops(-1, Loop::PingPong);
    });
  }

  // Read when it is first shown, as the game does.
  void ShowStage(bool show) {
    // Keeps the latest wish, because the stage may arrive after the user has moved on to another
    // page. The callback below applies this value and not the one from the call that started the
    // load.
    m_showsStage = show;
    if (m_stage) return m_stage->SetActive(show);
    if (!show) return;
    m_stageTemplate = Content::Get<Template>("ui/gallery/Stage");
    m_stageTemplate.WhenDone(*this, [this](auto& load) {
      // Leaving and coming back before the template has arrived asks for it twice. The first
      // answer builds the stage, and a later one must not build a second.
      if (m_stage || !load.Result()) return;
      m_stage = Copy(*load.Result()->root);
      FillStage();
      Decorate();
      m_stage->SetActive(m_showsStage);
    });
  }

  void FillStage() {
    Object& model = *m_stage->Child("Unit");
    struct Role {
      Vec2 at;
      std::string_view pose;  // none: he runs
    };
    // Places on the ground, as x and z. The order counts: the first eleven are dressed as the own
    // team and the other eleven as the rivals, by their index alone.
    constexpr std::array<Role, 22> kRoles{{
        {{-1.8f, -1.7f}, "block"},
        {{-0.9f, -1.4f}, "block"},
        {{0, -1.3f}, "block"},
        {{0.9f, -1.4f}, "block"},
        {{1.8f, -1.7f}, "block"},
        {{0, -4.4f}, "Pass"},
        {{-2.8f, -5.2f}, ""},
        {{-4.1f, 1.6f}, ""},
        {{4.1f, 3.4f}, ""},
        {{3.9f, -2.6f}, ""},
        {{-1.4f, 5.2f}, "Reception_Stand"},
        {{-1.8f, -0.5f}, "block"},
        {{-0.6f, -0.1f}, "block"},
        {{0.6f, -0.1f}, "block"},
        {{1.8f, -0.5f}, "block"},
        {{-1.6f, 2.2f}, "idle"},
        {{1.2f, 2.4f}, ""},
        {{4.4f, 0.6f}, "idle"},
        {{-4.1f, 4.4f}, ""},
        {{4, 6.2f}, ""},
        {{-2, 7.6f}, "idle"},
        {{1.2f, 7.4f}, ""},
    }};
    for (int i = 0; const Role& role : kRoles) {
      const bool own = i < 11;
      Object& unit = Copy(model, *m_stage);
      // Set before a Runner is added, which takes this place as the centre of its circle.
      unit.SetPosition({role.at.x, 0, role.at.y});
      unit.SetEuler({0, own ? 0.0f : 180.0f, 0});
      // Shirt numbers run from 7 for the first player to 70 for the last, so two digits are
      // enough.
      Dress(unit, own ? "team08_Home" : "team07_Away", 7 + i * 3);
      Named(unit, "Ring").Get<SpriteRenderer>()->colour = ThemeColour(own ? "own" : "rival");
      unit.Add<ClipNotices>();
      unit.SetActive(true);
      if (role.pose.empty()) {
        auto& runner = unit.Add<Runner>();
        // Speeds go from 1.2 to 3.2 in steps of 0.2, depending on the index: player 6 gets 2.4.
        // With the index as phase, too, the runners don't move in step.
        runner.speed = 1.2f + static_cast<float>(i % 11) * 0.2f;
        runner.phase = static_cast<float>(i);
      } else {
        unit.Get<Animator>()->SetTrigger(role.pose);
      }
      ++i;
    }
  }

  void Dress(Object& unit, const std::string& clothes, int number) {
    for (MeshRenderer* part : unit.GetAllBelow<MeshRenderer>(true)) {
      const std::string& cloth = part->materials.at(0)->name;
      // The name of the first material decides: "cloth" gets a number and a picture, "sleeve" the
      // picture alone, and other parts keep their look.
      if (cloth != "cloth" && cloth != "sleeve") continue;
      if (cloth == "cloth") {
        MaterialBlock block;
        // The units come first, then the tens: number 46 gives 0.6 and 0.4, a step of a tenth of
        // the texture per digit.
        block.SetVector("_NumTexOffset", {Digit(number), Digit(number / 10), 0, 0});
        if (clothes.ends_with("Away")) block.SetColour("_NumberColor", ThemeColour("bad"));
        part->SetBlock(block);
      }
      bool isHelmet = part->GetObject().name == "Helmet";
      Cover(*part,
            (isHelmet ? "PlayerTextures/Assets/FavoriteTeam/Helmet/" : "PlayerTextures/Assets/FavoriteTeam/Body/") +
                clothes);
    }
  }
  static float Digit(int number) { return static_cast<float>(number % 10) / 10; }

  void Decorate() {
    constexpr std::array<std::pair<std::string_view, const char*>, 4> kCloths{
        {{"TeamFlag", "teams/team08_flag"},
         {"TeamFlagCrowd", "teams/team08_flag"},
         {"TeamBannerLong", "teams/team08_banner_long"},
         {"TeamBannerShort", "teams/team08_banner_short"}}};
    Cover(*Named(*m_stage, "EndZoneSouth").Get<MeshRenderer>(), "teams/team07_end_zone");
    Named(*m_stage, "DefaultEndZoneSouth").SetActive(false);
    // Goes by tags, so one picture covers all parts with the same tag, however many the stage has.
    for (MeshRenderer* part : m_stage->GetAllBelow<MeshRenderer>(true)) {
      for (const auto& [tag, picture] : kCloths) {
        if (part->GetObject().tag == tag) Cover(*part, picture);
      }
    }
  }

  static void Cover(MeshRenderer& part, std::string picture) {
    Content::Get<Texture>(std::move(picture)).WhenDone(part, [&part](auto& load) {
      MaterialBlock block;
      // Starts from the values that the part has already, so that the number which Dress has set
      // stays when the block is written back with the picture.
      part.GetBlock(block);
      block.SetTexture("_MainTex", load.Result());
      block.SetColour("_Color", {});
      part.SetBlock(block);
    });
  }

  Ref<Object> m_pages, m_tabs, m_stage;
  Load<std::vector<Asset<Sprite>>> m_icons, m_portraits;
  Load<SoundBank> m_sounds;
  Load<Template> m_stageTemplate;
  bool m_showsStage = false;
};

struct Arguments {
  std::string page, screenshot, look, script;
  // Empty when not given: a window then gets a size of 0, and an offscreen picture 1080 by 1920.
  std::optional<IVec2> size;
};

bool Read(std::span<char*> given, Arguments& arguments) {
  // Goes in pairs from behind the program's name, since each option here takes one value. A lone
  // word such as --help therefore fails, which makes main print the usage.
  for (std::size_t i = 1; i < given.size(); i += 2) {
    std::string_view name = given[i];
    if (i + 1 == given.size()) return false;
    if (name == "--page") {
      arguments.page = given[i + 1];
      if (!std::ranges::count(kPages, arguments.page)) return false;
    } else if (name == "--screenshot") {
      arguments.screenshot = given[i + 1];
    } else if (name == "--look") {
      arguments.look = given[i + 1];
    } else if (name == "--script") {
      arguments.script = given[i + 1];
    } else if (name == "--size") {
      arguments.size = ReadWindowSize(given[i + 1]);
      if (!arguments.size) return false;
    } else {
      return false;
    }
  }
  return true;
}

// Puts the page to the right of what is there, row by row with 4 bytes a pixel. Both pictures must
// have the same height, except that the first may be empty: its width of 0 makes the loop skip it,
// and the result is the page alone.
void Append(Picture& all, const Picture& page) {
  Picture joined{all.width + page.width, page.height, {}};
  for (int y = 0; y < page.height; ++y) {
    for (const Picture* part : {static_cast<const Picture*>(&all), &page}) {
      if (part->width == 0) continue;
      joined.rgba.insert(joined.rgba.end(), part->At(0, y), part->At(0, y) + part->width * 4);
    }
  }
  all = std::move(joined);
}

// Takes one picture a page, but three of Messages: at rest, with toast and banner, and with the
// popup as well. All six pages thus give eight pictures, 8640 pixels wide at the usual width of
// 1080.
Picture PicturesOfPages(Driver& driver, Gallery& gallery, const Arguments& arguments) {
  Picture all;
  for (std::string_view page : kPages) {
    if (!arguments.page.empty() && arguments.page != page) continue;
    gallery.ShowPage(page);
    auto take = [&] {
      // Lets time pass before the picture, so that loads and animations which the page has just
      // started can get on.
      driver.Wait(1);
      Append(all, driver.Screenshot());
    };
    take();
    if (page != "Messages") continue;
    gallery.Press("OpenToast");
    gallery.Press("OpenBanner");
    take();
    gallery.Press("OpenPopup");
    take();
  }
  return all;
}

Gallery& OpenGallery(const Arguments& arguments, const std::function<void()>& step) {
  Scenes::LoadByName("Gallery");
  // The Gallery looks for the Canvas as soon as it wakes, so the loaded scene has to be in place
  // first. The caller supplies the step, because Engine and Driver take it differently.
  step();
  auto& gallery = CreateObject("Gallery").Add<Gallery>();
  if (!arguments.page.empty()) gallery.ShowPage(arguments.page);
  return gallery;
}

// When several are given, a look goes before a script, and a script before pictures of the pages.
// Looks and pictures return 1 if the driver has gathered errors; a script's code comes from
// RunFile.
int Show(const Arguments& arguments) {
  if (arguments.screenshot.empty() && arguments.look.empty() && arguments.script.empty()) {
    Options options;
    options.size = arguments.size.value_or(IVec2(0));
    Engine engine(options);
    OpenGallery(arguments, [&] { engine.Step(0.01); });
    return engine.Run();
  }

  const IVec2 size = arguments.size.value_or(IVec2(1080, 1920));
  Driver driver({.drawing = Drawing::Offscreen, .sound = false, .size = size});
  if (!arguments.look.empty()) {
    WritePicture(driver.Look(arguments.look, size), arguments.screenshot.empty() ? "look.png" : arguments.screenshot);
    return driver.TakeErrors().empty() ? 0 : 1;
  }
  Gallery& gallery = OpenGallery(arguments, [&] { driver.Step(); });
  if (!arguments.script.empty()) return Script(driver, std::cout).RunFile(arguments.script);
  WritePicture(PicturesOfPages(driver, gallery, arguments), arguments.screenshot);
  return driver.TakeErrors().empty() ? 0 : 1;
}

}  // namespace
}  // namespace engine

int main(int count, char** given) {
  engine::Arguments arguments;
  if (!engine::Read({given, static_cast<std::size_t>(count)}, arguments)) {
    // Read fails on a given word at the earliest, so given[1] exists here.
    const bool isAskedFor = given[1] == std::string_view("--help");
    fmt::print(isAskedFor ? stdout : stderr, "{}{}", engine::kUsage, engine::Script::kUsage);
    return isAskedFor ? 0 : 2;
  }
  try {
    return engine::Show(arguments);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
