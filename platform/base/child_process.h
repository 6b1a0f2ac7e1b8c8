#pragma once
// Another program that works for this one. It reads what this one writes to it, and its output goes nowhere.

#include <sys/types.h>

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace base {

// It is killed with this object. When this program dies first, it finds the end of its input.
class ChildProcess {
 public:
  ChildProcess(const std::filesystem::path& program, std::vector<std::string> arguments);  // throws; uses no shell
  ChildProcess(const ChildProcess&) = delete;
  ~ChildProcess();

  bool IsRunning();
  void Write(std::string_view text);  // a few lines: what it does not take at once is lost

 private:
  pid_t m_process = 0;
  int m_input = -1;
};

}  // namespace base
