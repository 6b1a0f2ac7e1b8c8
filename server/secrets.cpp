/*
 * Makes random values and hashes with libsodium. Secrets such as tokens are hashed under a key,
 * which gives the same result each time and so allows a lookup; passwords get a salted hash that
 * has to be verified instead. Password work goes through m_slowWork unless quick passwords are on.
 */
#include "server/secrets.h"

#include <sodium.h>

#include <stdexcept>

#include "platform/base/text.h"

namespace server {
namespace {

void StartSodium() {
  // The static makes this happen once, even with several threads. sodium_init gives 1 when it has
  // already run, so only a negative value is a failure.
  static const bool started = sodium_init() >= 0;
  if (!started) throw std::runtime_error("libsodium cannot start");
}

const unsigned char* SodiumBytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string ToHex(std::string_view bytes) {
  std::string hex(bytes.size() * 2, '\0');
  sodium_bin2hex(hex.data(), hex.size() + 1, SodiumBytes(bytes), bytes.size());
  return hex;
}

}  // namespace

std::string RandomBytes(std::size_t count) {
  StartSodium();
  std::string bytes(count, '\0');
  randombytes_buf(bytes.data(), count);
  return bytes;
}

std::string RandomHex(std::size_t bytes) { return base::ToUpper(ToHex(RandomBytes(bytes))); }

std::uint32_t RandomBelow(std::uint32_t limit) {
  StartSodium();
  return randombytes_uniform(limit);
}

std::string NewToken() {
  constexpr std::size_t Bytes = 32;
  constexpr int Variant = sodium_base64_VARIANT_URLSAFE_NO_PADDING;
  // Room for 43 characters and the terminating null: 32 bytes make 10 full groups of 4 and one of
  // 3.
  char text[sodium_base64_ENCODED_LEN(Bytes, Variant)];
  return sodium_bin2base64(text, sizeof text, SodiumBytes(RandomBytes(Bytes)), Bytes, Variant);
}

Secrets::Secrets(std::string key, bool quickPasswords) : m_key(std::move(key)), m_quickPasswords(quickPasswords) {
  StartSodium();
}

std::string Secrets::Hash(std::string_view secret) const {
  std::string hash(crypto_generichash_BYTES, '\0');
  crypto_generichash(reinterpret_cast<unsigned char*>(hash.data()), hash.size(), SodiumBytes(secret), secret.size(),
                     SodiumBytes(m_key), m_key.size());
  return ToHex(hash);
}

std::string Secrets::HashPassword(const std::string& password) {
  // The password is captured by copy, because the work may still run after this call has returned.
  auto hash = [password](auto steps, auto memory) -> std::string {
    char text[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str(text, password.data(), password.size(), steps, memory) == 0) return text;
    throw std::runtime_error("No memory to hash a password");
  };
  if (m_quickPasswords) return hash(crypto_pwhash_OPSLIMIT_MIN, crypto_pwhash_MEMLIMIT_MIN);
  // The work is filed under a hash instead of the password, and a repeated call comes to the same
  // key.
  return m_slowWork.ResultOf(Hash("new " + password), [hash] {
    return hash(crypto_pwhash_OPSLIMIT_INTERACTIVE, crypto_pwhash_MEMLIMIT_INTERACTIVE);
  });
}

bool Secrets::IsPassword(const std::string& password, const std::string& hash) {
  auto isRight = [password, hash] {
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
  };
  // The limits are read from the stored hash, so quick and slow hashes can both be checked.
  if (m_quickPasswords) return isRight();
  return m_slowWork.ResultOf(Hash(hash + password), [isRight] { return isRight() ? "yes" : "no"; }) == "yes";
}

}  // namespace server
