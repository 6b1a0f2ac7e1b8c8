/*
 * Starts a program with one end of a socket pair as its input and, if it is to be heard, as its
 * output; this object keeps the other end for Write and Read. IsRunning also collects the exit
 * status, so ExitCode has a meaning only after it has returned false. The destructor kills what
 * still runs and waits for it, so that no dead process is left in the system's table.
 */
#include "platform/base/child_process.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <system_error>

namespace base {

// A socket and no pipe, because writing to a pipe whose reader has died would end this program.
ChildProcess::ChildProcess(const std::filesystem::path& program, std::vector<std::string> arguments, Options options) {
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) {
    throw std::system_error(errno, std::generic_category(), program.string());
  }
  m_link = Descriptor(ends[0]);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, ends[1], STDIN_FILENO);
  for (int output : {STDOUT_FILENO, STDERR_FILENO}) {
    posix_spawn_file_actions_addopen(&files, output, "/dev/null", O_WRONLY, 0);
  }
  // The actions run in the order in which they are added, so this must follow the loop, or
  // /dev/null would replace the link again.
  if (options.isHeard) posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);  // or it would hold on to locks and links

  // The pointers below lead into these strings, so the list must not change after this.
  arguments.insert(arguments.begin(), program.string());
  std::vector<char*> words;
  for (std::string& argument : arguments) words.push_back(argument.data());
  words.push_back(nullptr);
  std::vector<char*> settings;  // of two with one name the first holds
  for (std::string& setting : options.environment) settings.push_back(setting.data());
  for (char** setting = environ; *setting; ++setting) settings.push_back(*setting);
  settings.push_back(nullptr);
  const int error = posix_spawn(&m_process, words[0], &files, nullptr, words.data(), settings.data());
  posix_spawn_file_actions_destroy(&files);
  // The child has its own copy. If this one stayed open, Read would never see the end of the
  // output.
  close(ends[1]);
  if (error != 0) throw std::system_error(error, std::generic_category(), program.string());
}

ChildProcess::~ChildProcess() {
  if (IsRunning() && kill(m_process, SIGKILL) == 0) waitpid(m_process, nullptr, 0);
}

bool ChildProcess::IsRunning() {
  int status = 0;
  // Zero means that it still runs. Otherwise the number is cleared, since the system may give it
  // to another process, which the destructor must not kill.
  if (m_process != 0 && waitpid(m_process, &status, WNOHANG) != 0) {
    m_process = 0;
    if (WIFEXITED(status)) m_exitCode = WEXITSTATUS(status);
  }
  return m_process != 0;
}

void ChildProcess::Write(std::string_view text) {
  send(m_link.Number(), text.data(), text.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
}

std::optional<std::string> ChildProcess::Read() {
  pollfd link{m_link.Number(), POLLIN, 0};
  // Empty text means that nothing has come yet, unlike the missing value below, which ends the
  // reading.
  if (poll(&link, 1, 1) <= 0) return "";
  char bytes[4096];
  const ssize_t count = read(m_link.Number(), bytes, sizeof bytes);
  if (count <= 0) return std::nullopt;
  return std::string(bytes, static_cast<std::size_t>(count));
}

}  // namespace base
