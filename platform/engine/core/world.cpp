/*
 * Holds the one engine instance a process can have at a time and drives it frame by frame. Each
 * Step advances the clock and goes through the frame steps, in which components start and get
 * their hooks, tasks and routines go on, and marked objects are destroyed. Destroying takes two
 * stages: Mark only records, and Destruction later runs the hooks, detaches what was marked and
 * frees it. Modules are made last and released last, so hooks can still use them.
 */
#include "platform/engine/core/world.h"

#include <cmath>
#include <ctime>
#include <map>

#include "platform/base/folders.h"
#include "platform/base/main_queue.h"

namespace engine {
namespace {

World* g_world = nullptr;

// A local static is built on first use, so modules can be added from static initialisers in
// whatever order these run. Equal orders keep the sequence of adding.
std::multimap<int, MakeModule>& ModuleList() {
  static std::multimap<int, MakeModule> list;
  return list;
}

Options WithFolders(Options options) {
  if (options.profile.empty()) options.profile = base::ProfileFolder();
  if (options.data.empty()) options.data = base::ShippedDataFolder();
  return options;
}

// Hooks of a tree that goes: first all of one kind, component by component, then child by child.
template <class F>
void ForEachComponent(Object& object, F&& call) {
  for (std::size_t i = 0; i < object.Components().size(); ++i) call(*object.Components()[i]);
  for (int i = 0; i < object.ChildCount(); ++i) ForEachComponent(*object.Child(i), call);
}

template <class F>
void ForEachObject(Object& object, F&& call) {
  call(object);
  for (int i = 0; i < object.ChildCount(); ++i) ForEachObject(*object.Child(i), call);
}

}  // namespace

bool AddModule(int order, MakeModule make) {
  ModuleList().emplace(order, make);
  return true;
}

const Options& EngineOptions() { return World::Get().options; }

World::World(Options given) : options(WithFolders(std::move(given))) {
  if (g_world) throw std::logic_error("There is an engine already");
  g_world = this;
  m_scenes.push_back(std::make_unique<SceneObjects>());
  m_activeScene = &OpenScene({});
  Advance(0, 0);
  try {
    for (const auto& [order, make] : ModuleList()) m_modules.push_back(make(options));
  } catch (...) {  // no display, for instance
    while (!m_modules.empty()) m_modules.pop_back();
    // The destructor does not run when a constructor throws. Without this reset the next attempt
    // to create an engine would be refused.
    g_world = nullptr;
    throw;
  }
}

World::~World() {
  for (auto& module : m_modules) module->Stop();
  CloseScenes();
  for (auto& object : m_scenes.front()->objects) Mark(*object);
  Destruction();
  // Destruction does not stop routines that have no owner. Their locals are destroyed here, while
  // the modules still exist.
  routines.Clear();
  while (!m_modules.empty()) m_modules.pop_back();
  g_world = nullptr;
}

World& World::Get() {
  if (!g_world) throw std::logic_error("No engine is running");
  return *g_world;
}

World* World::Find() { return g_world; }

// --- scenes

SceneObjects& World::OpenScene(std::string name) {
  m_scenes.push_back(std::make_unique<SceneObjects>(SceneObjects{std::move(name), {}}));
  return *m_scenes.back();
}

void World::CloseScenes() {
  std::vector<std::unique_ptr<SceneObjects>> closed;
  while (m_scenes.size() > 1) {
    // Scenes are taken from the back and inserted at the front, so their objects are marked in the
    // order the scenes were opened.
    closed.insert(closed.begin(), std::move(m_scenes.back()));
    m_scenes.pop_back();
  }
  m_activeScene = &OpenScene({});
  for (auto& scene : closed) {
    for (auto& object : scene->objects) Mark(*object);
  }
  Destruction();
}

void World::Adopt(std::unique_ptr<Object> object, Object* parent) {
  Object& adopted = *object;
  adopted.Join(std::move(object), parent, parent ? nullptr : &Get().ActiveScene());
}

void World::Adopt(std::vector<std::unique_ptr<Object>> objects, SceneObjects& scene) {
  // All objects are in the scene before the first is activated. The references show whether
  // activating one has destroyed another.
  std::vector<Ref<Object>> adopted;
  for (auto& object : objects) {
    adopted.push_back(*object);
    object->m_scene = &scene;
    object->SetInScene(true);
    scene.objects.push_back(std::move(object));
  }
  for (auto& object : adopted) {
    if (object) object->UpdateActive();
  }
}

void World::Keep(Object& object) {
  std::unique_ptr<Object> self = object.Release();
  if (self) object.Join(std::move(self), nullptr, &KeptObjects());
}

// --- life and death

void World::Woken(Component& component) {
  m_components.push_back(component);
  m_unstarted.push_back(component);
}

void World::Mark(Object& object) {
  object.m_marked = true;
  m_marked.emplace_back(object, nullptr);
}

void World::Mark(Component& component) {
  component.m_marked = true;
  m_marked.emplace_back(nullptr, component);
}

// The delay counts in scaled time: with clock.scale at 0.5, 2 seconds last for 4 seconds of steps.
// An object that is gone by then is just dropped from the list.
void World::MarkLater(Object& object, float afterSeconds) {
  m_markLater.emplace_back(clock.time + static_cast<double>(afterSeconds), object);
}

// What is marked goes with whatever lies below it now. References stay readable until the last hook has run, and the
// tasks of what goes end before them, so that their guards find a whole world.
void World::Destruction() {
  std::erase_if(m_markLater, [&](auto& entry) {
    if (entry.first > clock.time) return false;
    if (entry.second) Mark(*entry.second);
    return true;
  });
  if (m_marked.empty()) return;

  std::vector<std::unique_ptr<Object>> objects;
  std::vector<std::unique_ptr<Component>> components;
  auto disable = [](Component& component) {
    // Clearing the flag first keeps OnDisable from running twice for a component that is marked
    // itself and also lies below a marked object.
    if (!std::exchange(component.m_live, false)) return;
    component.StopAll();
    Guarded(component, [&] { component.OnDisable(); });
  };
  auto end = [](Component& component) {
    if (std::exchange(component.m_ended, true) || !component.m_woken) return;
    component.StopAll();
    Guarded(component, [&] { component.OnDestroy(); });
  };
  // Hooks may mark more meanwhile, so the size is read anew each time. The pointers are copied out
  // because a growing list moves its entries.
  for (std::size_t i = 0; i < m_marked.size(); ++i) {
    Object* object = m_marked[i].first.Get();
    Component* component = m_marked[i].second.Get();
    if (object && !object->m_ended) {
      // The whole tree turns inactive before its first hook, and its OnDisable hooks all precede
      // the first OnDestroy. m_ended comes last; a child marked along with its parent is then
      // skipped when its own entry comes up.
      ForEachObject(*object, [](Object& each) { each.m_activeInScene = false; });
      ForEachComponent(*object, disable);
      ForEachComponent(*object, end);
      ForEachObject(*object, [](Object& each) { each.m_ended = true; });
      if (auto self = object->Release()) objects.push_back(std::move(self));
    } else if (component && !component->m_ended) {
      disable(*component);
      end(*component);
      auto& siblings = component->m_object->m_components;
      auto self = std::ranges::find_if(siblings, [&](auto& sibling) { return sibling.get() == component; });
      components.push_back(std::move(*self));
      siblings.erase(self);
      ++component->m_object->m_componentsStamp;
    }
  }
  m_marked.clear();

  for (auto& object : objects) {
    ForEachComponent(*object, [](Component& each) { each.EndLifetime(); });
    ForEachObject(*object, [](Object& each) { each.EndLifetime(); });
  }
  for (auto& component : components) component->EndLifetime();
  for (auto& object : objects) {
    ForEachComponent(*object, [](Component& each) { each.EndReferences(); });
    ForEachObject(*object, [](Object& each) { each.EndReferences(); });
  }
  for (auto& component : components) component->EndReferences();
  // References to what has ended read as empty by now, though the two local lists hold the memory
  // until this returns.
  std::erase_if(m_components, [](const Ref<Component>& component) { return !component; });
}

// What is going to be destroyed does not start any more.
bool World::IsMarked(const Component& component) {
  for (const Object* object = component.m_object; object; object = object->m_parent) {
    if (object->m_marked) return true;
  }
  return component.m_marked;
}

void World::StartComponents() {
  // Hooks may wake further components, which start in the same step.
  std::vector<Ref<Component>> waiting;
  for (std::size_t i = 0; i < m_unstarted.size(); ++i) {
    Component* component = m_unstarted[i].Get();
    if (!component) continue;
    if (!component->m_live || IsMarked(*component)) {
      // Tried again at the next Start or LateStart. A marked one drops out after its destruction,
      // when its reference is empty.
      waiting.push_back(*component);
      continue;
    }
    component->m_started = true;
    Guarded(*component, [&] { component->OnStart(); });
  }
  m_unstarted = std::move(waiting);
}

// --- one frame

void World::Begin() {
  for (auto& module : m_modules) module->Begin();
}

void World::Step(double realSeconds, double longestStep) {
  // Real time moves on in full, game time by longestStep at most: a stall of 3 seconds with a
  // limit of 0.1 adds 3 to realTime and, at scale 1, 0.1 to time.
  Advance(realSeconds, std::min(realSeconds, longestStep));
  for (int step = 0; step <= static_cast<int>(FrameStep::Present); ++step) {
    RunStep(static_cast<FrameStep>(step));
    for (auto& module : m_modules) {
      Guarded(nullptr, [&] { module->Run(static_cast<FrameStep>(step)); });
    }
  }
}

void World::Advance(double realSeconds, double stepSeconds) {
  // The queue's clock runs on over several engines of one process.
  static double queueSeconds = 0;
  queueSeconds += realSeconds;
  m_queueMilliseconds = static_cast<std::int64_t>(std::llround(queueSeconds * 1000));

  // Routines::IsDue compares frame numbers, so a step in which no real time passes does not resume
  // routines that wait for the next frame.
  if (realSeconds > 0) ++clock.frame;
  clock.realStep = static_cast<float>(stepSeconds);
  clock.step = clock.realStep * clock.scale;
  clock.realTime += realSeconds;
  clock.time += stepSeconds * static_cast<double>(clock.scale);
  m_fixedRest += stepSeconds * static_cast<double>(clock.scale);
  // With a fixed step of 0.02, say, a rest of 0.05 gives 2 steps and carries 0.01 over. The small
  // addition counts a step that rounding left just short of whole; the rest then turns slightly
  // negative and evens out later.
  clock.fixedSteps = static_cast<int>(m_fixedRest / static_cast<double>(Clock::kFixedStep) + 1e-6);
  m_fixedRest -= clock.fixedSteps * static_cast<double>(Clock::kFixedStep);

  // Whole milliseconds go to the clock and the fraction stays: 16.7 adds 16 and keeps 0.7, and
  // another 16.7 makes 17.4 and adds 17.
  m_utcRest += realSeconds * 1000;
  auto milliseconds = static_cast<std::int64_t>(m_utcRest);
  m_utcRest -= static_cast<double>(milliseconds);
  clock.utcMilliseconds += milliseconds;
  std::time_t seconds = clock.utcMilliseconds / 1000;
  std::tm local{};
  localtime_r(&seconds, &local);
  clock.zoneMinutes = static_cast<int>(local.tm_gmtoff / 60);
  clock.standardZoneMinutes = clock.zoneMinutes - (local.tm_isdst > 0 ? 60 : 0);
}

void World::RunStep(FrameStep step) {
  switch (step) {
    case FrameStep::Start:
    case FrameStep::LateStart:
      return StartComponents();
    case FrameStep::Frame:
      return ForEachLive(true, [](Component& component) { component.OnFrame(); });
    case FrameStep::Tasks:
      return base::MainQueue::Run(m_queueMilliseconds);
    case FrameStep::Routines:
      // Routines that wait for EndOfFrame are passed over here and left to Run(true), which
      // resumes no others.
      return routines.Run(false);
    case FrameStep::LateFrame:
      return ForEachLive(true, [](Component& component) { component.OnLateFrame(); });
    case FrameStep::EndOfFrame:
      return routines.Run(true);
    case FrameStep::Destruction:
    case FrameStep::LastDestruction:
      return Destruction();
    default:
      return;
  }
}

}  // namespace engine
