#include "platform/base/descriptor.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>

namespace base {

Descriptor& Descriptor::operator=(Descriptor&& other) noexcept {
  Descriptor replaced(std::exchange(m_number, std::exchange(other.m_number, -1)));
  return *this;
}

bool Descriptor::Close() {
  int number = std::exchange(m_number, -1);
  return number < 0 || close(number) == 0;
}

std::optional<std::string> Descriptor::ReadAll() const {
  std::string content;
  char piece[64 * 1024];  // the text itself takes only the room that it needs: many small ones are kept
  while (true) {
    ssize_t count = read(m_number, piece, sizeof piece);
    if (count > 0) content.append(piece, static_cast<std::size_t>(count));
    if (count == 0) return content;
    if (count < 0 && errno != EINTR) return std::nullopt;
  }
}

bool Descriptor::WriteAll(std::string_view content) const {
  while (!content.empty()) {
    ssize_t count = write(m_number, content.data(), content.size());
    if (count < 0 && errno != EINTR) return false;
    content.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
  }
  return true;
}

}  // namespace base
