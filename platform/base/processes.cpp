/*
 * Forks one copy of the process per core, lets each write its result into a pipe of its own, and
 * collects the results in the order of the copies' numbers.
 */
#include "platform/base/processes.h"

#include <fmt/core.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <stdexcept>
#include <thread>

#include "platform/base/descriptor.h"

namespace base {
namespace {

struct Copy {
  pid_t process;
  Descriptor output;
};

}  // namespace

std::vector<std::string> RunOnAllCores(const std::function<std::string(int, int)>& work) {
  const int count = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
  std::fflush(nullptr);  // or each copy would write what is still in the buffers
  std::vector<Copy> copies;
  for (int number = 0; number < count; ++number) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe to a further process");
    pid_t process = fork();
    if (process < 0) throw std::runtime_error("no further process");
    if (process == 0) {
      try {
        if (!Descriptor(ends[1]).WriteAll(work(number, count))) _exit(1);
      } catch (const std::exception& failure) {
        fmt::print(stderr, "{}\n", failure.what());
        _exit(1);
      }
      std::fflush(nullptr);
      // Unlike exit, this skips the exit handlers and static destructors that the copy inherited.
      _exit(0);
    }
    // While the parent held a writing end, ReadAll would never meet the end of the output.
    close(ends[1]);
    copies.push_back({process, Descriptor(ends[0])});
  }

  std::vector<std::string> results;
  bool failed = false;
  for (const Copy& copy : copies) {
    // Reading precedes waiting, since a copy with more output than the pipe holds can't finish
    // until somebody reads.
    results.push_back(copy.output.ReadAll().value_or(""));
    int status = 0;
    // Evaluated for each copy even after a failure, so that none is left unreaped.
    failed |= waitpid(copy.process, &status, 0) != copy.process || status != 0;
  }
  if (failed) throw std::runtime_error("one of the processes has failed");
  return results;
}

}  // namespace base
