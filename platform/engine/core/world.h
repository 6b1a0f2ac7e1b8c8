#pragma once
// The live objects of the running engine, in open scenes, and the order in which their hooks run.
// For the engine's own use.

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "platform/engine/core/frame.h"
#include "platform/engine/core/module.h"
#include "platform/engine/core/routine.h"

namespace engine {

// The objects at the top level of one scene.
struct SceneObjects {
  std::string name;
  std::vector<std::unique_ptr<Object>> objects;
};

// Running routines, in the order in which they were started.
class Routines {
 public:
  RoutineHandle Start(Routine routine, Component* owner);
  void Stop(const RoutineHandle& handle);
  void StopAll(const Component& owner);
  void Run(bool endOfFrame);
  void Clear();

 private:
  struct Running {
    Running(Routine routine, Component* owner, std::shared_ptr<char> life)
        : routine(std::move(routine)), owner(owner), life(std::move(life)) {}
    Routine routine;
    Component* owner;
    std::shared_ptr<char> life;
    Routine::Handle innermost;
    Routine::Wait wait;
    std::uint64_t since = 0;  // frame in which it began to wait
    double due = 0;
    bool active = false, stopped = false;
  };
  void Continue(Running& running);
  void End(Running& running);
  void Sweep();
  bool IsDue(const Running& running, bool endOfFrame) const;

  std::vector<std::unique_ptr<Running>> m_running;
};

class World {
 public:
  explicit World(Options options);
  ~World();
  static World& Get();   // throws when no engine runs
  static World* Find();  // null when none runs

  void Begin();
  void Step(double realSeconds, double longestStep);  // time-outs see all the time, what moves only so much

  // Puts a tree that lives nowhere below a parent, or at the top level of the active scene; it wakes inside the call.
  static void Adopt(std::unique_ptr<Object> object, Object* parent);
  // All of them stand in the scene before the first one wakes.
  static void Adopt(std::vector<std::unique_ptr<Object>> objects, SceneObjects& scene);
  void Keep(Object& object);  // across scenes

  SceneObjects& OpenScene(std::string name);
  void CloseScenes();  // all but what is kept across scenes; with hooks, at once
  SceneObjects& ActiveScene() { return *m_activeScene; }
  SceneObjects& KeptObjects() { return *m_scenes.front(); }
  const std::vector<std::unique_ptr<SceneObjects>>& Scenes() const { return m_scenes; }

  void Woken(Component& component);
  void Mark(Object& object);
  void Mark(Component& component);
  void MarkLater(Object& object, float afterSeconds);
  void Destruction();

  // Calls every started (or, for the window's notices, every live) component, in the order in which they woke.
  template <class F>
  void ForEachLive(bool started, F&& call) {
    for (std::size_t i = 0; i < m_components.size(); ++i) {
      Component* component = m_components[i].Get();
      if (component && component->m_live && (component->m_started || !started)) {
        Guarded(*component, [&] { call(*component); });
      }
    }
  }

  const Options options;
  Clock clock;
  Routines routines;
  int targetFrameRate = 60;
  std::optional<int> quit;
  std::map<std::string, std::uint64_t> exceptionFrames;  // when each was thrown last
  std::set<std::string> missing;

 private:
  void RunStep(FrameStep step);
  void Advance(double realSeconds, double stepSeconds);
  void StartComponents();
  static bool IsMarked(const Component& component);

  std::vector<std::unique_ptr<SceneObjects>> m_scenes;  // the first holds what is kept across scenes
  SceneObjects* m_activeScene = nullptr;
  std::vector<Ref<Component>> m_components;  // in the order in which they woke
  std::vector<Ref<Component>> m_unstarted;
  std::vector<std::pair<Ref<Object>, Ref<Component>>> m_marked;  // one of the two
  std::vector<std::pair<double, Ref<Object>>> m_markLater;
  std::vector<std::unique_ptr<Module>> m_modules;
  double m_fixedRest = 0;
  double m_utcRest = 0;
  std::int64_t m_queueMilliseconds = 0;
};

}  // namespace engine
