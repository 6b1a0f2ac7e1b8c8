#pragma once
// An open file, socket or pipe, which is closed with this object.

#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace base {

class Descriptor {
 public:
  Descriptor() = default;
  explicit Descriptor(int number) : m_number(number) {}  // below 0: none
  Descriptor(Descriptor&& other) noexcept : m_number(std::exchange(other.m_number, -1)) {}
  Descriptor& operator=(Descriptor&& other) noexcept;
  ~Descriptor() { Close(); }

  explicit operator bool() const { return m_number >= 0; }
  int Number() const { return m_number; }
  bool Close();

  std::optional<std::string> ReadAll() const;  // up to the end
  bool WriteAll(std::string_view content) const;

 private:
  int m_number = -1;
};

}  // namespace base
