/*
 * Opens the files of one run and writes lines to them after blanking out the known secrets. Both
 * ways of writing pass through WithoutSecrets, which reads m_secrets without locking, so its
 * callers hold m_mutex. A secret has to be added before the first line that contains it, as
 * written lines are not changed afterwards.
 */
#include "platform/services/log_files.h"

#include <fcntl.h>

#include "platform/base/clock.h"
#include "platform/base/date_time.h"
#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/text.h"

namespace services {
namespace {

base::Descriptor BeginFile(const std::filesystem::path& path) {
  base::MakeFolders(path.parent_path());
  // Truncating starts the file empty, appending puts each write at its end, and mode 0600 leaves
  // it to its owner.
  return base::Descriptor(open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0600));
}

}  // namespace

LogFiles::LogFiles(const std::filesystem::path& profileFolder) {
  if (profileFolder.empty()) return;
  // The order must match the enumerators of LogFile, since Write uses their numbers as indexes.
  m_files = {BeginFile(profileFolder / "logs/analytics.jsonl"), BeginFile(profileFolder / "logs/attribution.jsonl"),
             BeginFile(profileFolder / "logs/telemetry.jsonl")};
  std::error_code firstRun;
  // This has to come before BeginFile, which would empty the last run's file.
  std::filesystem::rename(profileFolder / "crash.log", profileFolder / "crash.old.log", firstRun);
  m_crashFile = BeginFile(profileFolder / "crash.log");
}

void LogFiles::AddSecret(const std::string& secret) {
  constexpr std::size_t kShortest = 8;  // anything shorter would be found in ordinary words
  std::lock_guard lock(m_mutex);
  if (secret.size() >= kShortest) m_secrets.insert(secret);
}

void LogFiles::Write(LogFile file, const Value& entries) {
  std::lock_guard lock(m_mutex);
  Value line = Value::Map({{"time", base::UtcNow()}});
  Value harmless = WithoutSecrets(entries);
  for (const auto& [key, value] : harmless.Entries()) line.Set(key, value);
  m_files[static_cast<std::size_t>(file)].WriteAll(base::WriteJson(line) + "\n");
}

void LogFiles::WriteCrashLine(std::string_view text) {
  std::lock_guard lock(m_mutex);
  // Line breaks in the text become a visible \n, so one call stays one line.
  m_crashFile.WriteAll(base::ToIsoText(base::DateTime::Now()) + " " + base::Replace(WithoutSecrets(text), "\n", "\\n") +
                       "\n");
}

void LogFiles::Close() {
  std::lock_guard lock(m_mutex);
  m_files = {};
  m_crashFile.Close();
}

std::string LogFiles::WithoutSecrets(std::string_view text) const {
  std::string harmless(text);
  for (const std::string& secret : m_secrets) harmless = base::Replace(harmless, secret, "***");
  return harmless;
}

Value LogFiles::WithoutSecrets(const Value& value) const {
  if (auto text = value.As<std::string_view>()) return WithoutSecrets(*text);
  // Lists and maps are rebuilt from empty ones, so the caller's value stays as it was.
  Value harmless = value.IsList() ? Value::List() : value.IsMap() ? Value::Map() : value;
  for (const Value& item : value.Items()) harmless.Add(WithoutSecrets(item));
  for (const auto& [key, item] : value.Entries()) {
    if (key == "session_id") continue;  // the session ticket, under the name that analytics has for it
    harmless.Set(key, WithoutSecrets(item));
  }
  return harmless;
}

}  // namespace services
