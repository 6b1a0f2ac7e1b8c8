#include "platform/base/folders.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>

#include "platform/base/descriptor.h"
#include "platform/base/file.h"
#include "platform/base/logger.h"
#include "platform/base/random_id.h"
#include "platform/base/text.h"

namespace base {

std::filesystem::path ProgramFolder() {
  std::error_code error;
  return std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
}

std::filesystem::path ShippedDataFolder() {
  std::error_code error;
  for (auto folder = ProgramFolder(); folder.has_relative_path(); folder = folder.parent_path()) {
    if (std::filesystem::is_directory(folder / "data", error)) return folder / "data";
  }
  return {};
}

std::filesystem::path UserDataFolder() {
  const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
  std::filesystem::path folder = data && *data   ? std::filesystem::path(data)
                                 : home && *home ? std::filesystem::path(home) / ".local/share"
                                                 : std::filesystem::temp_directory_path();
  return folder / "zarnvorda";
}

std::filesystem::path ProfileFolder(std::string_view name) {
  if (name.empty()) return UserDataFolder();
  // Whatever the name is, it stays one folder below profiles/.
  return UserDataFolder() / "profiles" / Replace(Replace(name, "/", "_"), ".", "_");
}

std::string DeviceId(const std::filesystem::path& profileFolder) {
  std::filesystem::path file = profileFolder / "device_id";
  std::string id(Trim(ReadFile(file).value_or("")));
  if (!id.empty()) return id;  // no two devices with a damaged file may sign in as the same nobody

  // Of several programs that start at once the first one draws it.
  MakeFolders(profileFolder);
  Descriptor kept(open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600));
  flock(kept.Number(), LOCK_EX);
  id = Trim(kept.ReadAll().value_or(""));
  if (!id.empty()) return id;
  id = NewRandomId();
  if (!kept.WriteAll(id) || fdatasync(kept.Number()) != 0) {
    Logger::LogError("The device id cannot be kept in {}", file.string());
  }
  return id;
}

}  // namespace base
