#pragma once
// Work that takes the server long, such as the hash of a password, is done beside the hub's thread, which serves others
// meanwhile. The request that needs it ends with NotYet, and the hub makes it again until the result is there.

#include <functional>
#include <future>
#include <map>
#include <string>

namespace services {

struct NotYet {};

class SlowWork {
 public:
  // The work touches nothing but its own copies, for which the key stands. One is done at a time, as each may take much
  // memory.
  std::string ResultOf(const std::string& key, std::function<std::string()> work);

 private:
  std::string m_key;
  std::future<std::string> m_running;
  std::map<std::string, std::string> m_results;  // by key, until they are asked for
};

}  // namespace services
