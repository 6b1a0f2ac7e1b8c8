/*
 * Drives a complete engine from a test, with a clock that moves only when told. Input is posted to
 * the window as events and takes effect in the next Step, which most of the helpers make
 * themselves. Errors logged along the way gather in State until TakeErrors or End hands them over.
 * End takes the engine down, so nothing that needs it may be called afterwards.
 */
#include "platform/engine/test/harness.h"

#include <fmt/format.h>

#include <cmath>
#include <mutex>

#include "platform/base/clock.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/base/random_id.h"
#include "platform/engine/content/content_system.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/services/links.h"
#include "platform/engine/ui/pointer.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

constexpr double kFrame = 1.0 / 60;
constexpr std::int64_t kStart = 1'767'614'400'000;  // a Monday in January, at noon

// An object counts as within itself, and null is within nothing.
bool IsWithin(const Object* object, const Object& whole) {
  while (object && object != &whole) object = object->Parent();
  return object != nullptr;
}

// A popup's visible part is often a hidden child until its code shows it.
void ShowHidden(Object& root) {
  root.SetActive(true);
  bool shows = false;
  for (int i = 0; i < root.ChildCount(); ++i) shows |= root.Child(i)->ActiveSelf();
  // Only when no child is active by itself are all of them shown; one visible child is enough to
  // leave the rest hidden.
  for (int i = 0; i < root.ChildCount() && !shows; ++i) root.Child(i)->SetActive(true);
  for (Text* text : root.GetAllBelow<Text>(true)) {
    // A label that its code would fill gets its object's name, so that the picture shows where it
    // is.
    if (text->text.empty() && text->Term().empty()) text->text = text->GetObject().name;
  }
}

}  // namespace

struct Harness::State {
  // The engine is made in the body, after all members, so the listeners already catch what its
  // start logs and the clock is in place. WithProfile also needs ownProfile to exist by then.
  explicit State(Options given) { engine.emplace(WithProfile(std::move(given))); }

  Options WithProfile(Options given) {
    if (given.profile.empty()) {
      // A random name keeps harnesses from sharing a profile. Only a folder made here is removed
      // by End; one that was given stays.
      ownProfile = std::filesystem::temp_directory_path() / ("profile_" + base::NewRandomId());
      given.profile = ownProfile;
    }
    return given;
  }

  void Add(std::string error) {
    std::lock_guard lock(mutex);
    errors.push_back(std::move(error));
  }

  std::mutex mutex;
  std::vector<std::string> errors;
  Subscription log = Logged().Add([this](const std::string& text, const std::string&, LogKind kind) {
    if (kind == LogKind::Error || kind == LogKind::Assert || kind == LogKind::Exception) Add(text);
  });
  base::LogListener logic{[this](const base::Logger::LogDescriptor& entry) {
    if (entry.level == base::Logger::LogLevel::Error || entry.level == base::Logger::LogLevel::Exception)
      Add(entry.message);
  }};
  base::ManualClock clock{kStart};
  double seconds = 0;  // given to the clock so far, and what was left over
  std::filesystem::path ownProfile;
  std::optional<Engine> engine;
  Ref<Object> canvas;
  std::unique_ptr<AssetStore> looks;
};

Harness::Harness(Options options) : m_state(std::make_shared<State>(std::move(options))) {}

std::vector<std::string> Harness::End() {
  // The order matters: workers finish while the engine still exists, and the looks go before the
  // engine from whose store they took their table. Errors are taken last, so those of the shutdown
  // are among them.
  base::MainQueue::WaitForWorkers();
  m_state->looks.reset();
  m_state->engine.reset();
  std::error_code ignored;
  if (!m_state->ownProfile.empty()) std::filesystem::remove_all(m_state->ownProfile, ignored);
  return TakeErrors();
}

// --- what is there

Object& Harness::OpenObject(std::string_view address) {
  auto loaded = ContentSystem::Get().Store().Load<Template>(address);
  if (!loaded) throw std::runtime_error(fmt::format("There is no template \"{}\"", address));
  // Opened templates share one canvas.
  if (!m_state->canvas) {
    Object& canvas = CreateObject("Canvas");
    canvas.Add<Canvas>();
    canvas.Add<CanvasScaler>();
    m_state->canvas = canvas;
  }
  Object& object = Copy(*loaded->root, m_state->canvas);
  Step();
  return object;
}

Object& Harness::Find(std::string_view name) {
  // Split at the first slash: "Popup/Buttons/Ok" looks for Popup anywhere and then for the path
  // Buttons/Ok below it. Without a slash the whole name is looked for.
  std::size_t slash = name.find('/');
  Object* object = FindByName(name.substr(0, slash));
  if (object && slash != name.npos) object = object->Child(name.substr(slash + 1));
  if (!object) throw std::runtime_error(fmt::format("Nothing named \"{}\" is shown", name));
  return *object;
}

bool Harness::Shows(std::string_view text) {
  return std::ranges::any_of(FindAll<Text>(), [&](const Text* label) {
    // A part of the label is enough, so "12" is also found in "120".
    return label->ActiveAndEnabled() && label->text.find(text) != std::string::npos;
  });
}

Vec2 Harness::PixelsOf(const Object& object) {
  Vec3 middle = object.Position();
  Camera* camera = MainCamera();
  if (const Rect* rect = object.GetRect()) {
    middle = Vec3(0);
    // The mean of the four corners is the middle wherever the pivot lies: corners from (0, 0) to
    // (100, 40) give (50, 20).
    for (Vec3 corner : rect->WorldCorners()) middle += corner / 4.0f;
    Canvas* canvas = object.GetAbove<Canvas>();
    // On an overlay canvas world positions are already pixels. Other canvases go through their own
    // camera if they have one, else through the main camera.
    if (canvas && canvas->Root().mode == Canvas::Mode::Overlay) return Vec2(middle);
    if (canvas && canvas->Root().camera) camera = canvas->Root().camera.Get();
  }
  if (!camera) throw std::runtime_error(fmt::format("No camera shows \"{}\"", object.name));
  return Vec2(camera->WorldToScreen(middle));
}

// --- fingers and keys

void Harness::Tap(Object& object) {
  // The position is read next, so the layout must be up to date.
  UpdateCanvases();
  Vec2 at = PixelsOf(object);
  std::vector<Object*> under = UiUnder(at);
  // What is hit may be a part of the object, such as a button's label, or something that contains
  // it. With no UI at that point the tap goes ahead, as for objects of the scene.
  if (!under.empty() && !IsWithin(under[0], object) && !IsWithin(&object, *under[0])) {
    throw std::runtime_error(fmt::format("\"{}\" cannot be tapped: \"{}\" is in the way", object.name, under[0]->name));
  }
  Press(at);
  // Press and release fall into separate frames, so code that looks once a frame sees the finger
  // down.
  Step();
  Release();
  Step();
}

void Harness::Drag(Vec2 from, Vec2 to, int frames) {
  Press(from);
  Step();
  for (int i = 1; i <= frames; ++i) {
    // With 4 frames from 0 to 100 the finger is at 25, 50, 75 and 100, so it ends exactly at the
    // target. With 0 frames it does not move at all.
    Move(from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames)));
    Step();
  }
  Release();
  Step();
}

void Harness::PressKey(Key key) {
  Window::Post({.kind = WindowEvent::Kind::KeyDown, .key = static_cast<int>(key)});
  Step();
}

void Harness::Type(std::string text) {
  Window::Post({.kind = WindowEvent::Kind::Text, .text = std::move(text)});
  Step();
}

// This and the next three just post, so several fingers can act within one frame. The caller has
// to step.
void Harness::Press(Vec2 at, int finger) {
  Window::Post({.kind = WindowEvent::Kind::Press, .finger = finger, .position = at});
}
void Harness::Move(Vec2 to, int finger) {
  Window::Post({.kind = WindowEvent::Kind::Move, .finger = finger, .position = to});
}
void Harness::Release(int finger) { Window::Post({.kind = WindowEvent::Kind::Release, .finger = finger}); }
void Harness::Cancel(int finger) { Window::Post({.kind = WindowEvent::Kind::Cancel, .finger = finger}); }

// --- time and surroundings

void Harness::Step(double seconds) {
  // What workers have begun is finished before the frame, so results do not depend on how fast the
  // threads are.
  base::MainQueue::WaitForWorkers();
  m_state->seconds += seconds;
  // The clock takes whole milliseconds and the rest is carried over: steps of 1/60 second move it
  // by 16 and then 17. The engine itself gets the exact seconds.
  auto milliseconds = static_cast<std::int64_t>(std::floor(m_state->seconds * 1000));
  m_state->seconds -= static_cast<double>(milliseconds) / 1000;
  m_state->clock.Advance(milliseconds);
  m_state->engine->Step(seconds);
}

void Harness::Wait(double seconds) {
  // Half a frame of tolerance absorbs rounding, so one second makes 60 steps and not 61. A wait of
  // 0.02 makes one.
  for (; seconds > kFrame / 2; seconds -= kFrame) Step();
}

bool Harness::WaitUntil(std::function<bool()> check, double atMostSeconds) {
  // A check that holds at once costs no step. It is asked again for the result, so it must not use
  // up what it looks at, as a call that empties a log would.
  for (double waited = 0; waited < atMostSeconds && !check(); waited += kFrame) Step();
  return check();
}

void Harness::Focus(bool gained) {
  Window::Post({.kind = WindowEvent::Kind::Focus, .on = gained});
  Step();
}

void Harness::Pause(bool paused) {
  Window::Post({.kind = WindowEvent::Kind::Pause, .on = paused});
  Step();
}

void Harness::Resize(IVec2 size, std::optional<Area> safeArea) {
  Window::Post({.kind = WindowEvent::Kind::Resize, .position = size, .safeArea = safeArea});
  Step();
}

void Harness::SetUtc(std::int64_t milliseconds) {
  m_state->clock.SetUtc(milliseconds);
  // Set here too, so that code that reads the time before the next step sees it.
  Time().utcMilliseconds = milliseconds;
}

void Harness::HoldLoads(bool hold) { ContentSystem::Get().HoldLoads(hold); }

void Harness::FinishLoad(std::string_view address, bool succeed) {
  Step();  // a load that was asked for just now is not held yet
  if (!ContentSystem::Get().FinishLoad(address, succeed)) {
    throw std::runtime_error(fmt::format("No load of \"{}\" is waiting", address));
  }
  // Lets those who waited for the load react before the test goes on.
  Step();
}

std::vector<std::string> Harness::TakeErrors() {
  std::lock_guard lock(m_state->mutex);
  // The list is left empty, so errors that a test expected and took do not come back from End.
  return std::exchange(m_state->errors, {});
}

std::vector<std::string> Harness::TakeLinks() { return TakeOpenedLinks(); }

// --- pictures

Picture Harness::Screenshot() {
  IVec2 size = Window::Size();
  return ReadTarget({0, 0, static_cast<float>(size.x), static_cast<float>(size.y)});
}

Picture Harness::Look(std::string_view address, IVec2 size) {
  if (!m_state->looks) {
    m_state->looks = std::make_unique<AssetStore>(
        ContentSystem::Get().Store().SharedTable(), [](const std::string&) {}, AssetStore::Purpose::Looks);
  }
  auto loaded = m_state->looks->Load<Template>(address);
  // Checked before the window or the scene changes, so a wrong address leaves both as they were.
  if (!loaded) throw std::runtime_error(fmt::format("There is no template \"{}\"", address));
  if (Window::Size() != size) Resize(size);
  Object& canvas = CreateObject("Canvas");
  canvas.Add<Canvas>();
  // Compared as whole numbers against 9:16: 1080 by 1920 is equal and fits the width, 1200 by 1920
  // is wider and fits the height.
  canvas.Add<CanvasScaler>().matchHeight = size.x * 16 > size.y * 9 ? 1.0f : 0.0f;  // wide screens show all of it
  Object& ground = CreateObject("Ground", canvas);
  // Anchors in opposite corners and no extra size stretch the ground over the whole canvas.
  ground.Add<Rect>().SetAnchorMin({0, 0});
  ground.GetRect()->SetAnchorMax({1, 1});
  ground.GetRect()->SetSizeDelta({0, 0});
  Image& plain = ground.Add<Image>();
  plain.sprite = m_state->looks->Load<Sprite>("ui/plain");
  plain.colour = ThemeColour("back");
  ShowHidden(Copy(*loaded->root, canvas));
  for (int i = 0; i < 4; ++i) Step(0.25);  // what fades in is there
  Picture picture = Screenshot();
  // Removed at once, so the next picture does not have this one in it.
  DestroyNow(canvas);
  return picture;
}

}  // namespace engine
