#include "platform/engine/core/routine.h"

#include <algorithm>

#include "platform/engine/core/world.h"

namespace engine {

RoutineHandle Routines::Start(Routine routine, Component* owner) {
  if (owner && !owner->GetObject().ActiveInScene()) return {};
  auto running = std::make_unique<Running>(std::move(routine), owner, std::make_shared<char>());
  Running& started = *running;
  started.innermost = started.routine.m_handle;
  started.innermost.promise().wait = &started.wait;
  started.innermost.promise().innermost = &started.innermost;
  m_running.push_back(std::move(running));
  RoutineHandle handle;
  handle.m_life = started.life;
  Continue(started);
  return handle;
}

// The first step is taken inside the call that starts the routine, so this may be entered from a running one.
void Routines::Continue(Running& running) {
  const Clock& clock = Time();
  running.wait = {};
  running.active = true;
  running.innermost.resume();
  running.active = false;
  running.since = clock.frame;
  if (auto* scaled = std::get_if<Seconds>(&running.wait)) {
    running.due = clock.time + static_cast<double>(scaled->scaled);
  }
  if (auto* real = std::get_if<RealSeconds>(&running.wait)) {
    running.due = clock.realTime + static_cast<double>(real->real);
  }
  if (running.innermost && !running.innermost.done() && !running.stopped) return;

  const Object* context = running.owner ? &running.owner->GetObject() : nullptr;
  if (auto failure = running.routine.m_handle.promise().failure) {
    Guarded(context, [&] { std::rethrow_exception(failure); });
  }
  running.stopped = true;
  running.life.reset();
}

bool Routines::IsDue(const Running& running, bool endOfFrame) const {
  const Clock& clock = Time();
  if (running.active || running.stopped) return false;
  if (std::holds_alternative<EndOfFrame>(running.wait)) return endOfFrame;
  if (endOfFrame || running.since == clock.frame) return false;
  if (std::holds_alternative<Seconds>(running.wait)) return running.due <= clock.time;
  if (std::holds_alternative<RealSeconds>(running.wait)) return running.due <= clock.realTime;
  if (auto* until = std::get_if<Until>(&running.wait)) {
    bool over = true;  // a check that throws ends the wait; the failure is in the log
    Guarded(running.owner ? &running.owner->GetObject() : nullptr, [&] { over = until->check(); });
    return over && !running.stopped;  // the check may have ended its own routine
  }
  return true;
}

void Routines::Run(bool endOfFrame) {
  std::size_t count = m_running.size();  // what starts meanwhile has its turn later
  for (std::size_t i = 0; i < count; ++i) {
    Running& running = *m_running[i];
    if (IsDue(running, endOfFrame)) Continue(running);
  }
  Sweep();
}

// Frames of ended routines go here and nowhere else: whoever stops a routine may be running inside it. They leave the
// list first, here and in Clear, and Stop and StopAll go by index: a local that ends may start another routine.
void Routines::Sweep() {
  auto goesOn = [](const auto& running) { return !running->stopped || running->active; };
  auto ended = std::ranges::stable_partition(m_running, goesOn);
  std::vector frames(std::move_iterator(ended.begin()), std::move_iterator(ended.end()));
  m_running.erase(ended.begin(), ended.end());
}

void Routines::Stop(const RoutineHandle& handle) {
  auto life = handle.m_life.lock();
  for (std::size_t i = 0; life && i < m_running.size(); ++i) {
    if (m_running[i]->life == life) End(*m_running[i]);
  }
}

void Routines::StopAll(const Component& owner) {
  for (std::size_t i = 0; i < m_running.size(); ++i) {
    if (Running& running = *m_running[i]; running.owner == &owner && !running.stopped) End(running);
  }
}

void Routines::End(Running& running) {
  running.stopped = true;
  running.life.reset();
  if (running.active) return;
  // Locals are destroyed now, while their owner exists.
  Routine ended = std::move(running.routine);
}

void Routines::Clear() { auto frames = std::exchange(m_running, {}); }

RoutineHandle Component::Run(Routine routine) { return World::Get().routines.Start(std::move(routine), this); }
void Component::Stop(RoutineHandle& handle) {
  World::Get().routines.Stop(handle);
  handle = {};
}
void Component::StopAll() {
  if (World* world = World::Find()) world->routines.StopAll(*this);
}
RoutineHandle RunsOnNobody::Run(Routine routine) { return World::Get().routines.Start(std::move(routine), nullptr); }

}  // namespace engine
