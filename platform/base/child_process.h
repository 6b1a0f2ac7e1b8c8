#pragma once
// Another program that works for this one. It reads what this one writes to it.

#include <sys/types.h>

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/descriptor.h"

namespace base {

// It is killed with this object. When this program dies first, it finds the end of its input.
class ChildProcess {
 public:
  struct Options {
    bool isHeard = false;                       // otherwise its output goes nowhere
    std::vector<std::string> environment = {};  // "NAME=value", over this program's own
  };

  // Throws; uses no shell.
  ChildProcess(const std::filesystem::path& program, std::vector<std::string> arguments, Options options);
  ChildProcess(const ChildProcess&) = delete;
  ~ChildProcess();

  bool IsRunning();
  int ExitCode() const { return m_exitCode; }  // once it runs no longer; -1 when it was killed
  void Write(std::string_view text);           // a few lines: what it does not take at once is lost

  // What a heard one has printed, waiting a millisecond at most. None at the end of its output.
  std::optional<std::string> Read();

 private:
  pid_t m_process = 0;
  int m_exitCode = -1;
  Descriptor m_link;
};

}  // namespace base
