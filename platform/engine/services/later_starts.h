#pragma once
// One program at a time plays a profile in a window. Whoever starts it again means that window: it comes to the front
// and gets the links of the later start, which ends.

#include <filesystem>
#include <string>
#include <vector>

#include "platform/base/descriptor.h"

namespace engine {

// The profile's lock, to be kept while its files are written. None: another program has it, and now the links too.
// Throws when that one neither answers nor ends, and for a link that is too long.
base::Descriptor LockProfile(const std::filesystem::path& profile, const std::vector<std::string>& links);

// Where the program with the window hears of them.
class LaterStarts {
 public:
  explicit LaterStarts(const std::filesystem::path& profile);
  ~LaterStarts();
  LaterStarts(const LaterStarts&) = delete;

  std::vector<std::string> Receive();  // since the last call: the links, or an empty text for a start without any

 private:
  std::filesystem::path m_path;
  base::Descriptor m_socket;
};

}  // namespace engine
