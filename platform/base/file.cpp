#include "platform/base/file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>

#include "platform/base/descriptor.h"

namespace base {
namespace {

void MakeFolderOf(const std::filesystem::path& path) {
  if (path.has_parent_path()) MakeFolders(path.parent_path());  // opening the file tells of a failure
}

}  // namespace

bool MakeFolders(const std::filesystem::path& folder) {
  std::filesystem::path made;
  for (const std::filesystem::path& name : folder) mkdir((made /= name).c_str(), 0700);
  std::error_code ignored;
  return std::filesystem::is_directory(folder, ignored);
}

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
  return file ? file.ReadAll() : std::nullopt;
}

bool WriteFile(const std::filesystem::path& path, std::string_view content) {
  MakeFolderOf(path);
  std::string unfinished = path.string() + ".XXXXXX";
  Descriptor file(mkostemp(unfinished.data(), O_CLOEXEC));
  if (!file) return false;
  bool good = file.WriteAll(content) && fdatasync(file.Number()) == 0 && file.Close() &&
              std::rename(unfinished.c_str(), path.c_str()) == 0;
  if (!good) unlink(unfinished.c_str());
  return good;
}

bool AppendToFile(const std::filesystem::path& path, std::string_view text) {
  MakeFolderOf(path);
  Descriptor file(open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600));
  return file && file.WriteAll(text);
}

}  // namespace base
