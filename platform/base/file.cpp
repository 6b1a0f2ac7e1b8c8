#include "platform/base/file.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

namespace base {
namespace {

class Descriptor {
 public:
  explicit Descriptor(int number) : m_number(number) {}
  ~Descriptor() { Close(); }
  Descriptor(const Descriptor&) = delete;

  explicit operator bool() const { return m_number >= 0; }

  bool Close() {
    int number = std::exchange(m_number, -1);
    return number < 0 || close(number) == 0;
  }

  std::optional<std::string> ReadAll() const {
    std::string content;
    while (true) {
      std::size_t size = content.size(), step = std::max<std::size_t>(size, 64 * 1024);
      content.resize(size + step);
      ssize_t count = read(m_number, content.data() + size, step);
      content.resize(size + static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
      if (count == 0) return content;
      if (count < 0 && errno != EINTR) return std::nullopt;
    }
  }

  bool WriteAll(std::string_view content) const {
    while (!content.empty()) {
      ssize_t count = write(m_number, content.data(), content.size());
      if (count < 0 && errno != EINTR) return false;
      content.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
    }
    return true;
  }

  bool Sync() const { return fdatasync(m_number) == 0; }

 private:
  int m_number;
};

void MakeFolderOf(const std::filesystem::path& path) {
  std::error_code ignored;  // opening the file tells
  if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), ignored);
}

}  // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
  return file ? file.ReadAll() : std::nullopt;
}

bool WriteFile(const std::filesystem::path& path, std::string_view content) {
  MakeFolderOf(path);
  std::string unfinished = path.string() + ".XXXXXX";
  Descriptor file(mkostemp(unfinished.data(), O_CLOEXEC));
  if (!file) return false;
  bool good =
      file.WriteAll(content) && file.Sync() && file.Close() && std::rename(unfinished.c_str(), path.c_str()) == 0;
  if (!good) unlink(unfinished.c_str());
  return good;
}

bool AppendToFile(const std::filesystem::path& path, std::string_view text) {
  MakeFolderOf(path);
  Descriptor file(open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600));
  return file && file.WriteAll(text);
}

}  // namespace base
