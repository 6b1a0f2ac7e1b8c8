#pragma once
// For a run that must repeat itself exactly: in which frame and order the workers end is otherwise up to the machine.

namespace base {

// While it is on, a job for a worker of the main queue is done at once by whoever starts it. Its result still comes
// through the queue.
void WorkInPlace(bool on);

}  // namespace base
