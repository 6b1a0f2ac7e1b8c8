// How a scene is read, held back and opened in place of the others.

#include <fmt/format.h>

#include "platform/engine/content/content_system.h"
#include "platform/engine/core/world.h"
#include "platform/engine/draw/graphics.h"
#include "platform/engine/draw/renderers.h"

namespace engine {

// A failed load also gives 1, so this tells that loading has ended, not that it went well.
float SceneLoad::Progress() const { return !m_state || m_state->status == LoadStatus::None ? 0.0f : 1.0f; }
// A load that is held back counts as done once it has been read. Calling Activate then sets
// activate, so Done turns false again until SwitchTo has set activated.
bool SceneLoad::Done() const {
  return m_state && (m_state->status == LoadStatus::Failed ||
                     (m_state->status == LoadStatus::Succeeded && (m_state->activated || !m_state->activate)));
}
LoadStatus SceneLoad::Status() const { return m_state ? m_state->status : LoadStatus::None; }
std::string SceneLoad::SceneName() const { return m_state ? m_state->name : std::string(); }
Task<> SceneLoad::Wait() const { return m_state->end.GetTask(); }
bool SceneLoad::Activated() const { return m_state && m_state->activated; }

// The exchange lets only the first call through, and none if the load began with activate set.
// While the file is still being read, setting the flag is enough, because ReadScene looks at it at
// the end; a scene already read has to be switched from here.
void SceneLoad::Activate() {
  if (!m_state || m_state->status == LoadStatus::Failed || std::exchange(m_state->activate, true)) return;
  if (m_state->status == LoadStatus::Succeeded) ContentSystem::Get().Switch(m_state);
}

// Before activation this calls the load off: RunScene and Run both check cancelled, the objects
// made so far are destroyed, and whoever waits gets OwnerGone. After activation the world owns the
// objects, so only the handle is dropped.
void SceneLoad::Release() {
  if (m_state && !m_state->activated) {
    m_state->cancelled = true;
    m_state->objects.clear();
    m_state->end.Fail(std::make_exception_ptr(base::OwnerGone{}));
  }
  m_state.reset();
}

void ContentSystem::ReadScene(const std::shared_ptr<SceneLoad::State>& state, const ContentFile& file) {
  state->name = LastPart(file.address);
  bool isRead = Guarded(nullptr, [&] { state->objects = Store().LoadScene(file, state->fog); });
  state->status = isRead ? LoadStatus::Succeeded : LoadStatus::Failed;
  // On this branch end stays unset until SwitchTo sets it, so waiters go on only when the objects
  // are in the world. A scene held back or failed has no switch to wait for and sets end at once.
  if (isRead && state->activate) {
    Switch(state);
  } else {
    state->end.Set();
  }
}

// Both parameters are taken by value, since the coroutine outlives the call that started it. The
// frame is noted before the first co_await, as later ones may resume in another frame.
Task<> ContentSystem::RunScene(std::shared_ptr<SceneLoad::State> state, std::string address) {
  const std::uint64_t frame = Time().frame;
  const ContentFile* file = Store().Table().Find(address, ContentKind::Scene);
  // Holds the textures read ahead until the coroutine ends, and so until ReadScene has made the
  // objects that use them.
  std::vector<Asset<Texture>> kept;
  std::vector<const ContentFile*> files(1, file);
  if (file) kept = co_await ReadAhead(Store(), files);
  bool succeed = co_await Wait(address, frame);
  // Release may have run during either wait; it has already failed end, so nothing more may be set
  // here.
  if (state->cancelled) co_return;
  if (file && succeed) {
    ReadScene(state, *file);
  } else {
    Log(LogKind::Error, fmt::format("There is no scene \"{}\"", address));
    state->status = LoadStatus::Failed;
    state->end.Set();
  }
}

void ContentSystem::Begin() {
  if (!Scenes::ActiveName().empty()) return;  // a program may have opened another one
  if (Store().Table().scenes.empty()) {
    throw std::runtime_error(fmt::format("There is no scene to begin with. {}", fmt::join(m_reported, "\n")));
  }
  Scenes::LoadByIndex(0);
}

void ContentSystem::Run(FrameStep step) {
  if (step != FrameStep::Scenes) return;
  // The list is taken out first, so a switch added to m_due while these run cannot disturb the
  // loop and waits for a later call.
  for (auto& state : std::exchange(m_due, {})) {
    if (!state->cancelled) SwitchTo(*state);
  }
}

// The old objects go, all new ones wake, and only then others hear of it; whatever starts, starts after that.
void ContentSystem::SwitchTo(SceneLoad::State& state) {
  World& world = World::Get();
  if (state.mode == SceneMode::Single) {
    world.CloseScenes();
    world.ActiveScene().name = state.name;
    SceneFog().on = state.fog;
    // The pages never give back the room of a picture that has gone; without this they would grow with every scene.
    if (Graphics* graphics = Graphics::Get()) graphics->Pages().Clear();
  }
  SceneObjects& scene = state.mode == SceneMode::Single ? world.ActiveScene() : world.OpenScene(state.name);
  World::Adopt(std::exchange(state.objects, {}), scene);
  // Set before anyone is told, so that a Release called by a listener does not cancel a scene that
  // is already open.
  state.activated = true;
  state.end.Set();
  Guarded(nullptr, [&] { sceneLoaded.Raise(state.name, state.mode); });
  if (state.mode == SceneMode::Single) Guarded(nullptr, [&] { activeSceneChanged.Raise(state.name); });
}

namespace Scenes {

SceneLoad Load(std::string address, SceneMode mode, bool activate, int /*priority*/) {
  auto state = std::make_shared<SceneLoad::State>();
  state->mode = mode;
  state->activate = activate;
  Detach(ContentSystem::Get().RunScene(state, std::move(address)));
  return SceneLoad(state);
}

SceneLoad LoadByName(std::string name, SceneMode mode) {
  ContentSystem& system = ContentSystem::Get();
  auto state = std::make_shared<SceneLoad::State>();
  state->mode = mode;
  const auto& files = system.Store().Table().Files();
  // Either the full address or its last part will do. If two scenes share a last part, the one
  // that comes first in Files() is taken.
  auto file = std::ranges::find_if(files, [&](const auto& each) {
    return each->kind == ContentKind::Scene && (each->address == name || LastPart(each->address) == name);
  });
  if (file != files.end()) {
    // Without reading ahead, which would also wait for the pictures of all that the scene only names for later.
    system.ReadScene(state, **file);
  } else {
    Log(LogKind::Error, fmt::format("There is no scene \"{}\"", name));
    state->status = LoadStatus::Failed;
    state->end.Set();
  }
  return SceneLoad(state);
}

SceneLoad LoadByIndex(int index) {
  const auto& scenes = ContentSystem::Get().Store().Table().scenes;
  bool known = index >= 0 && static_cast<std::size_t>(index) < scenes.size();
  // An index out of range becomes a name that is not expected to exist: -1 looks for "number -1",
  // which LoadByName logs and returns as a failed load.
  return LoadByName(known ? scenes[static_cast<std::size_t>(index)] : fmt::format("number {}", index));
}

std::string ActiveName() { return World::Get().ActiveScene().name; }
Event<const std::string&, SceneMode>& Loaded() { return ContentSystem::Get().sceneLoaded; }
Event<const std::string&>& ActiveChanged() { return ContentSystem::Get().activeSceneChanged; }

}  // namespace Scenes
}  // namespace engine
