#pragma once
// How the engine's folders take part in a frame without core knowing them: a module lives as long as the engine and is
// called at every step of every frame. For the engine's own use.

#include <memory>

#include "platform/engine/core/frame.h"

namespace engine {

// The steps of one frame, in order.
enum class FrameStep {
  WindowEvents,  // size, focus, keys, touches
  Clock,
  Scenes,   // due scene switches
  Pointer,  // touches reach the user interface
  Start,    // OnStart of what has woken
  Frame,    // OnFrame
  Tasks,
  Routines,
  Tweens,
  Animators,  // poses, clip events, camera rigs
  LateStart,  // OnStart of what woke since
  LateFrame,  // OnLateFrame
  Destruction,
  Layout,
  Drawing,
  EndOfFrame,  // routines that wait for final sizes
  LastDestruction,
  Present,
};

class Module {
 public:
  virtual ~Module() = default;
  virtual void Begin() {}  // the program runs by itself, not step by step
  virtual void Run(FrameStep step) = 0;
  virtual void Stop() {}  // before anything is destroyed
};

using MakeModule = std::unique_ptr<Module> (*)(const Options& options);
bool AddModule(int order, MakeModule make);  // at start-up; modules of lower order come first in every step

const Options& EngineOptions();

std::string ReadableName(const std::type_info& type);

// With the place where it happened. One that comes again in every frame is logged the first time only.
void LogCurrentException(const Object* context);
void LogCurrentException(const Component& context);

// Runs one hook or handler of a component, an object or nobody; its exception is logged and goes no further.
// False when there was one.
template <class Context, class F>
bool Guarded(const Context& context, F&& action) {
  try {
    action();
    return true;
  } catch (...) {
    LogCurrentException(context);
    return false;
  }
}

// What code has asked for and does not exist: one warning for each such thing.
void WarnOfMissing(std::string_view kind, std::string_view name);

}  // namespace engine
