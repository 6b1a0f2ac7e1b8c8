#include "platform/base/child_process.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <system_error>

namespace base {

// A socket and no pipe, because writing to a pipe whose reader has died would end this program.
ChildProcess::ChildProcess(const std::filesystem::path& program, std::vector<std::string> arguments) {
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) {
    throw std::system_error(errno, std::generic_category(), program.string());
  }
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, ends[1], STDIN_FILENO);
  for (int output : {STDOUT_FILENO, STDERR_FILENO}) {
    posix_spawn_file_actions_addopen(&files, output, "/dev/null", O_WRONLY, 0);
  }
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);  // or it would hold on to locks and links

  arguments.insert(arguments.begin(), program.string());
  std::vector<char*> words;
  for (std::string& argument : arguments) words.push_back(argument.data());
  words.push_back(nullptr);
  const int error = posix_spawn(&m_process, words[0], &files, nullptr, words.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  close(ends[1]);
  if (error != 0) {
    close(ends[0]);
    throw std::system_error(error, std::generic_category(), program.string());
  }
  m_input = ends[0];
}

ChildProcess::~ChildProcess() {
  if (IsRunning() && kill(m_process, SIGKILL) == 0) waitpid(m_process, nullptr, 0);
  close(m_input);
}

bool ChildProcess::IsRunning() {
  if (m_process != 0 && waitpid(m_process, nullptr, WNOHANG) != 0) m_process = 0;
  return m_process != 0;
}

void ChildProcess::Write(std::string_view text) {
  send(m_input, text.data(), text.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
}

}  // namespace base
