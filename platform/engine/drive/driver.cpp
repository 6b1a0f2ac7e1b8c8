/*
 * Runs an engine by hand, as a test would: frames pass only when asked for, on a clock that is
 * moved along with them. Input is posted as window events and taken up by the next Step; Sight
 * then tells what can be seen or reached. The state holds the engine, the log lines and the
 * profile folder, and End takes them down in order. Look draws one template alone, from an asset
 * store of its own.
 */
#include "platform/engine/drive/driver.h"

#include <fmt/format.h>

#include <cmath>
#include <mutex>

#include "platform/base/clock.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/base/random_id.h"
#include "platform/engine/content/check.h"
#include "platform/engine/content/content_system.h"
#include "platform/engine/core/forwarded_log.h"
#include "platform/engine/core/world.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/drive/sight.h"
#include "platform/engine/services/links.h"
#include "platform/engine/ui/pointer.h"
#include "platform/engine/ui/touch.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

constexpr double kFrame = 1.0 / 60;

// A popup's visible part is often a hidden child until its code shows it.
void ShowHidden(Object& root) {
  root.SetActive(true);
  // If one child is active by itself the others stay as they are; if none is, all are shown.
  bool shows = false;
  for (int i = 0; i < root.ChildCount(); ++i) shows |= root.Child(i)->ActiveSelf();
  for (int i = 0; i < root.ChildCount() && !shows; ++i) root.Child(i)->SetActive(true);
  for (ScrollView* list : root.GetAllBelow<ScrollView>(true)) {
    Object* content = list->content ? &list->content->GetObject() : nullptr;
    // A list with one hidden child takes it as the pattern of its rows: four copies are shown, and
    // the pattern stays hidden.
    if (!content || content->ChildCount() != 1 || content->Child(0)->ActiveSelf()) continue;
    for (int row = 0; row < 4; ++row) Copy(*content->Child(0), *content).SetActive(true);
  }
  for (Text* text : root.GetAllBelow<Text>(true)) {
    const bool isTyped = text->GetObject().GetAbove<TextInput>() != nullptr;
    if (text->text.empty() && text->Term().empty() && !isTyped) text->text = text->GetObject().name;
  }
}

Object& CreateWholeCanvas() {
  Object& canvas = CreateObject("Canvas");
  canvas.Add<Canvas>();
  canvas.Add<CanvasScaler>().showsAll = true;
  return canvas;
}

}  // namespace

struct Driver::State {
  State(Options given, std::int64_t utc) : clock(utc) {
    // Only a folder made here is remembered, because End deletes the remembered one; a profile
    // that the caller names is left alone. The random name keeps drivers apart.
    if (given.profile.empty()) {
      ownProfile = std::filesystem::temp_directory_path() / ("profile_" + base::NewRandomId());
      given.profile = ownProfile;
    }
    given.drawsEveryFrame = false;
    // Built last, when the clock and both log listeners stand, so that faults while it starts are
    // kept as well.
    engine.emplace(std::move(given));
  }

  void Keep(std::vector<std::string>& lines, std::string line) {
    std::lock_guard lock(mutex);
    lines.push_back(std::move(line));
  }
  std::vector<std::string> Take(std::vector<std::string>& lines) {
    std::lock_guard lock(mutex);
    return std::exchange(lines, {});
  }

  std::mutex mutex;
  std::vector<std::string> errors, warnings;
  Subscription log = Logged().Add([this](const std::string& text, const std::string&, LogKind kind) {
    if (kind != LogKind::Log) Keep(kind == LogKind::Warning ? warnings : errors, text);
  });
  base::LogListener logic{[this](const base::Logger::LogDescriptor& entry) {
    using enum base::Logger::LogLevel;
    // Such an entry was passed on from the engine's log and kept by the listener above; here it
    // would count twice.
    if (entry.context.name == kForwardedLogContext) return;
    if (entry.level == Warning) Keep(warnings, entry.message);
    if (entry.level == Error || entry.level == Exception) {
      Keep(errors, entry.exception ? entry.ToString() : entry.message);
    }
  }};
  base::ManualClock clock;
  double seconds = 0;  // given to the clock so far, and what was left over
  std::filesystem::path ownProfile;
  std::optional<Engine> engine;
  Ref<Object> canvas;
  std::unique_ptr<AssetStore> looks;
};

Driver::Driver(Options options, std::int64_t utcMilliseconds)
    : m_state(std::make_unique<State>(std::move(options), utcMilliseconds)) {}

Driver::~Driver() { End(); }

void Driver::Begin() { World::Get().Begin(); }
bool Driver::HasQuit() const { return World::Get().quit.has_value(); }

void Driver::End() {
  // Workers first, since they may still use the engine; then the looks, which share the engine's
  // asset table; then the engine, and last its folder. A second call, from the destructor, finds
  // nothing left to do. No Step may follow, as the engine is gone.
  base::MainQueue::WaitForWorkers();
  m_state->looks.reset();
  m_state->engine.reset();
  std::error_code ignored;
  if (!m_state->ownProfile.empty()) std::filesystem::remove_all(m_state->ownProfile, ignored);
}

// --- what is there

Object& Driver::OpenObject(std::string_view address) {
  auto loaded = ContentSystem::Get().Store().Load<Template>(address);
  if (!loaded) throw std::runtime_error(fmt::format("There is no template \"{}\"", address));
  // Shared by all opened objects, and made anew once the former one has been destroyed.
  if (!m_state->canvas) m_state->canvas = CreateWholeCanvas();
  Object& object = Copy(*loaded->root, m_state->canvas);
  Step();
  return object;
}

Object& Driver::Find(std::string_view name) {
  const Sight sight;
  if (Object* object = sight.Find(name)) return *object;
  throw std::runtime_error(fmt::format("Nothing named \"{}\" can be seen, but:\n{}", name, sight.List()));
}

Object& Driver::FindText(std::string_view words) {
  const Sight sight;
  if (Object* object = sight.FindText(words)) return *object;
  throw std::runtime_error(fmt::format("No text \"{}\" can be seen, but:\n{}", words, sight.List()));
}

bool Driver::Sees(std::string_view name) { return Sight().Find(name) != nullptr; }
bool Driver::Shows(std::string_view words) { return Sight().FindText(words) != nullptr; }

Vec2 Driver::PixelsOf(const Object& object) {
  if (std::optional<Vec2> middle = Sight().MiddleOf(object)) return *middle;
  throw std::runtime_error(fmt::format("\"{}\" cannot be seen", object.Path()));
}

// --- fingers and keys

void Driver::Tap(Object& object) {
  // The object may be destroyed while waiting, so only the Ref and a copy of its path are used
  // from here on. The wait also ends when it is gone; then reach has no point and the last
  // obstacle is told.
  const Ref<Object> target = object;
  const std::string path = object.Path();
  Sight::Reach reach;
  WaitUntil([&] { return !target || (reach = Sight().ReachOf(*target)).point; }, 2 * kLookSeconds);
  if (!reach.point) throw std::runtime_error(fmt::format("\"{}\" cannot be tapped: {}", path, reach.obstacle));
  TapAt(*reach.point);
}

void Driver::TapAt(Vec2 pixels) {
  // Down and up fall into separate frames, so that each is seen by itself.
  Press(pixels);
  Step();
  Release();
  Step();
}

void Driver::Drag(Vec2 from, Vec2 to, int frames) {
  Press(from);
  Step();
  for (int i = 1; i <= frames; ++i) {
    // From 0 to 100 in 4 frames the finger is at 25, 50, 75 and 100, so it ends on the goal before
    // it lifts. With 0 frames it never moves.
    Move(from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames)));
    Step();
  }
  Release();
  Step();
}

void Driver::PressKey(Key key) {
  Window::Post({.kind = WindowEvent::Kind::KeyDown, .key = static_cast<int>(key)});
  Step();
}

void Driver::Type(std::string text) {
  Window::Post({.kind = WindowEvent::Kind::Text, .text = std::move(text)});
  Step();
}

// This and the next three only post, so several fingers can act in the one frame that the caller
// steps.
void Driver::Press(Vec2 at, int finger) {
  Window::Post({.kind = WindowEvent::Kind::Press, .finger = finger, .position = at});
}
void Driver::Move(Vec2 to, int finger) {
  Window::Post({.kind = WindowEvent::Kind::Move, .finger = finger, .position = to});
}
// A release carries no position; the event's stays at zero.
void Driver::Release(int finger) { Window::Post({.kind = WindowEvent::Kind::Release, .finger = finger}); }
void Driver::Cancel(int finger) { Window::Post({.kind = WindowEvent::Kind::Cancel, .finger = finger}); }

// --- time and surroundings

void Driver::AdvanceClock(double seconds) {
  // Time must not move while workers still run, or their outcome could depend on chance.
  base::MainQueue::WaitForWorkers();
  m_state->seconds += seconds;
  // Whole milliseconds go to the clock and the rest is kept for the next call: frames of 1/60 s
  // give 16, then 17, so the loss does not add up.
  auto milliseconds = static_cast<std::int64_t>(std::floor(m_state->seconds * 1000));
  m_state->seconds -= static_cast<double>(milliseconds) / 1000;
  m_state->clock.Advance(milliseconds);
}

void Driver::Step(double seconds) {
  AdvanceClock(seconds);
  m_state->engine->Step(seconds);
  betweenFrames.Raise();
}

void Driver::Skip(double seconds) {
  AdvanceClock(seconds);
  // Steps the world and not the engine, while the clock has already moved by the whole span.
  World::Get().Step(seconds, kFrame);
  betweenFrames.Raise();
}

void Driver::Wait(double seconds) {
  // The half frame takes up rounding: 1 second is 60 steps, 0.02 is one and 0.005 none.
  for (; seconds > kFrame / 2; seconds -= kFrame) Step();
}

bool Driver::WaitUntil(std::function<bool()> check, double atMostSeconds) {
  for (double waited = 0; waited < atMostSeconds && !check(); waited += kFrame) Step();
  // Asked once more, since the last step may have made it true. A check can thus run twice in one
  // frame.
  return check();
}

void Driver::Focus(bool gained) {
  Window::Post({.kind = WindowEvent::Kind::Focus, .on = gained});
  Step();
}

void Driver::Pause(bool paused) {
  Window::Post({.kind = WindowEvent::Kind::Pause, .on = paused});
  Step();
}

void Driver::Resize(IVec2 size, std::optional<Area> safeArea) {
  Window::Post({.kind = WindowEvent::Kind::Resize, .position = size, .safeArea = safeArea});
  Step();
}

void Driver::SetUtc(std::int64_t milliseconds) {
  m_state->clock.SetUtc(milliseconds);
  Time().utcMilliseconds = milliseconds;
}

void Driver::HoldLoads(bool hold) { ContentSystem::Get().HoldLoads(hold); }

void Driver::FinishLoad(std::string_view address, bool succeed) {
  Step();  // a load that was asked for just now is not held yet
  if (!ContentSystem::Get().FinishLoad(address, succeed)) {
    throw std::runtime_error(fmt::format("No load of \"{}\" is waiting", address));
  }
  Step();
}

std::vector<std::string> Driver::TakeErrors() { return m_state->Take(m_state->errors); }
std::vector<std::string> Driver::TakeWarnings() { return m_state->Take(m_state->warnings); }
std::vector<std::string> Driver::TakeLinks() { return TakeOpenedLinks(); }

// --- pictures

Picture Driver::Screenshot() {
  IVec2 size = Window::Size();
  return ReadTarget({0, 0, static_cast<float>(size.x), static_cast<float>(size.y)});
}

Picture Driver::Look(std::string_view address, IVec2 size) {
  if (!m_state->looks) {
    m_state->looks = std::make_unique<AssetStore>(
        ContentSystem::Get().Store().SharedTable(), [](const std::string& fault) { Log(LogKind::Error, fault); },
        AssetStore::Purpose::Looks);
  }
  auto loaded = m_state->looks->Load<Template>(address);
  if (!loaded) throw std::runtime_error(fmt::format("There is no template \"{}\"", address));
  CheckNames(*m_state->looks->Xml(*m_state->looks->Table().Find(address, ContentKind::Template)), *m_state->looks);
  // The new size stays after the look.
  if (Window::Size() != size) Resize(size);
  Object& canvas = CreateWholeCanvas();
  Object& ground = CreateObject("Ground", canvas);
  ground.GetRect()->SetAnchorMin({0, 0});
  ground.GetRect()->SetAnchorMax({1, 1});
  ground.GetRect()->SetSizeDelta({0, 0});
  Image& plain = ground.Add<Image>();
  plain.sprite = m_state->looks->Load<Sprite>("ui/plain");
  plain.colour = ThemeColour("back");
  ShowHidden(Copy(*loaded->root, canvas));
  for (int i = 0; i < 4; ++i) Step(0.25);  // what fades in is there
  Picture picture = Screenshot();
  // Goes at once, so that the next picture does not show it.
  DestroyNow(canvas);
  return picture;
}

}  // namespace engine
