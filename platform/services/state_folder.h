#pragma once
// The lock and the socket through which the programs of one state folder find each other.

#include <filesystem>

#include "platform/base/descriptor.h"

namespace services {

class StateFolder {
 public:
  explicit StateFolder(const std::filesystem::path& path);  // makes it, and keeps other users out
  bool Writable() const;

  // None while another holds it; let go with the descriptor. The others learn the holder's version from it.
  base::Descriptor Lock(std::string_view version) const;
  std::string HolderVersion() const;
  base::Descriptor Listen() const;  // for the holder of the lock only: takes the place of an earlier socket
  base::Descriptor Connect() const;

 private:
  base::Descriptor m_folder;
};

}  // namespace services
