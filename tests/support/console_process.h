#pragma once
// The program `console` as a child: a second player with the whole app, on the real socket of a test's server.
//
//   ConsoleProcess rival(game.Folder(), {"--profile", "rival", "--stepped"});
//   rival.Send("playmatch online");
//   rival.Send("wait 0.5");  // its clock moves by nothing else

#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <vector>

#include "game/console/console.h"
#include "support/run_until.h"

class ConsoleProcess {
 public:
  // The folder stands for XDG_DATA_HOME. A stepped console has started when this returns. `frame` keeps this
  // program's server going while it waits. Another program that reads lines may take the console's place.
  ConsoleProcess(
      const std::filesystem::path& folder, std::vector<std::string> arguments, void (*frame)() = [] { RunFrames(); },
      std::string program = CONSOLE_PROGRAM)
      : m_frame(frame) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) throw std::runtime_error("No socket pair");
    m_link = ends[0];
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    for (int standard : {STDIN_FILENO, STDOUT_FILENO}) posix_spawn_file_actions_adddup2(&files, ends[1], standard);

    std::string home = "XDG_DATA_HOME=" + folder.string();
    std::vector<char*> words = {program.data()};
    for (std::string& argument : arguments) words.push_back(argument.data());
    words.push_back(nullptr);
    char* environment[] = {home.data(), nullptr};
    int error = posix_spawn(&m_process, words[0], &files, nullptr, words.data(), environment);
    posix_spawn_file_actions_destroy(&files);
    close(ends[1]);
    if (error != 0) throw std::runtime_error("Could not start " + program);
    if (std::ranges::count(arguments, "--stepped")) AwaitAcknowledgement();
  }
  ConsoleProcess(const ConsoleProcess&) = delete;
  ~ConsoleProcess() {  // killed, before the end of its input could shut it down in order
    if (m_process != 0 && kill(m_process, SIGKILL) == 0) waitpid(m_process, nullptr, 0);
    close(m_link);
  }

  void Write(const std::string& lines) { send(m_link, lines.data(), lines.size(), MSG_NOSIGNAL); }

  // For a stepped one. Gives what it has printed meanwhile.
  std::string Send(const std::string& line) {
    m_frame();  // it may be done with the line before the server has had its turn
    Write(line + "\n");
    return AwaitAcknowledgement();
  }

  // Ends its input and waits for its end.
  struct Ending {
    int status;
    std::string output;
  };
  Ending Finish() {
    shutdown(m_link, SHUT_WR);
    RunUntil([&] { return !Receive(); }, m_frame);
    int status = 0;
    waitpid(std::exchange(m_process, 0), &status, 0);
    return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, std::exchange(m_output, {})};
  }

 private:
  // This program's server answers it meanwhile, and this program's clock stands still. Behind the acknowledgement may
  // already stand what it has printed while it waits for the next line.
  std::string AwaitAcknowledgement() {
    const std::string mark = std::string(Kalvon::ZarnVorda::HouseOpponents::kAcknowledgement) + "\n";
    std::size_t end = 0;
    RunUntil(
        [&] {
          if (!Receive()) throw std::runtime_error("The console has ended:\n" + m_output);
          return (end = m_output.find(mark)) != m_output.npos;
        },
        m_frame);
    std::string printed = m_output.substr(0, end);
    m_output.erase(0, end + mark.size());
    return printed;
  }

  bool Receive() {  // false at the end of its output
    pollfd link{m_link, POLLIN, 0};
    if (poll(&link, 1, 1) <= 0) return true;
    char bytes[4096];
    ssize_t count = read(m_link, bytes, sizeof bytes);
    if (count > 0) m_output.append(bytes, static_cast<std::size_t>(count));
    return count > 0;
  }

  void (*m_frame)();
  pid_t m_process = 0;
  int m_link = -1;
  std::string m_output;
};
