/*
 * Keeps the tasks bound to an owner in a doubly linked list that runs through the tasks
 * themselves, and notifies each when the owner ends.
 */
#include "platform/base/lifetime.h"

namespace base {

Lifetime::Lifetime() : m_token(std::make_shared<char>()) {}

Lifetime::~Lifetime() { EndLifetime(); }

void Lifetime::EndLifetime() {
  m_token.reset();
  // The head is read anew each round, as OwnerEnded may unlink or destroy other tasks.
  while (BoundTask* task = m_tasks) {
    task->Unlink();
    task->OwnerEnded();
  }
}

void Lifetime::RenewLifetime() {
  EndLifetime();
  m_token = std::make_shared<char>();
}

void BoundTask::Link(const Lifetime& owner) {
  m_owner = &owner;
  m_next = owner.m_tasks;
  if (m_next) m_next->m_previous = this;
  owner.m_tasks = this;
}

void BoundTask::Unlink() {
  if (!m_owner) return;
  (m_previous ? m_previous->m_next : m_owner->m_tasks) = m_next;
  if (m_next) m_next->m_previous = m_previous;
  m_owner = nullptr;
  m_previous = m_next = nullptr;
}

}  // namespace base
