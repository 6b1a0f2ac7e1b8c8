#pragma once
// The life of an object as others see it: subscriptions, tasks and whatever else was bound to it end with it.

#include <memory>

namespace base {

class BoundTask;

class Lifetime {
 public:
  Lifetime(const Lifetime&) : Lifetime() {}
  Lifetime& operator=(const Lifetime&) { return *this; }

  std::weak_ptr<const void> Token() const { return m_token; }

 protected:
  Lifetime();
  ~Lifetime();

  // Ends everything that is bound. Classes that own running tasks call it first in their destructor, so that the
  // scope guards of those tasks still find the whole object.
  void EndLifetime();

  // The same for an object that goes on: what is bound from now on belongs to a new life.
  void RenewLifetime();

 private:
  friend class BoundTask;
  std::shared_ptr<const void> m_token;
  mutable BoundTask* m_tasks = nullptr;
};

// A coroutine that ends with an owner; a link in the owner's list.
class BoundTask {
 public:
  BoundTask() = default;
  BoundTask(const BoundTask&) = delete;
  BoundTask& operator=(const BoundTask&) = delete;

 protected:
  ~BoundTask() { Unlink(); }
  void Link(const Lifetime& owner);
  void Unlink();
  bool IsLinked() const { return m_owner != nullptr; }

 private:
  friend class Lifetime;
  virtual void OwnerEnded() = 0;

  const Lifetime* m_owner = nullptr;
  BoundTask* m_previous = nullptr;
  BoundTask* m_next = nullptr;
};

}  // namespace base
