/*
 * Creates a folder with a random name under the system's temporary path and removes it with all
 * its contents at the end; a failed removal is ignored, as a destructor must not throw.
 */
#pragma once
// An empty folder that goes with this object.

#include <filesystem>

#include "platform/base/random_id.h"

class TemporaryFolder {
 public:
  TemporaryFolder() { std::filesystem::create_directories(m_path); }
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(m_path, ignored);
  }

  const std::filesystem::path& Path() const { return m_path; }

 private:
  std::filesystem::path m_path = std::filesystem::temp_directory_path() / ("zarnvorda-" + base::NewRandomId());
};
