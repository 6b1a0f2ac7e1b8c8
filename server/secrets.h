#pragma once
// What lets somebody into an account is kept only as a hash, so that a copy of the database opens nothing.

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/services/slow_work.h"

namespace server {

std::string RandomBytes(std::size_t count);
std::string RandomHex(std::size_t bytes);  // in capitals
std::uint32_t RandomBelow(std::uint32_t limit);
std::string NewToken();  // 32 random bytes as URL-safe Base64

class Secrets {
 public:
  static constexpr std::size_t KeyBytes = 32;

  // Quick passwords are for tests: the hash takes no time, and neither would guessing.
  Secrets(std::string key, bool quickPasswords);

  std::string Hash(std::string_view secret) const;  // under the key, in hexadecimal

  // Both may answer with NotYet.
  std::string HashPassword(const std::string& password);
  bool IsPassword(const std::string& password, const std::string& hash);

 private:
  services::SlowWork m_slowWork;
  std::string m_key;
  bool m_quickPasswords;
};

}  // namespace server
