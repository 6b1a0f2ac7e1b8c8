#pragma once
// Hands links from a second start of the program to the one that is running. For the engine's own use.

#include <filesystem>
#include <string>
#include <vector>

namespace engine {

class LinkSocket {
 public:
  explicit LinkSocket(const std::filesystem::path& path);  // takes the place of one that nobody listens on any more
  ~LinkSocket();
  LinkSocket(const LinkSocket&) = delete;

  std::vector<std::string> Receive();  // what has come since the last call; never waits

  static bool Send(const std::filesystem::path& path, const std::string& link);  // false: nobody listens

 private:
  std::filesystem::path m_path;
  int m_socket = -1;
};

}  // namespace engine
