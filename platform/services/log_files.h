#pragma once
// What the services write about one run into the profile folder: logs/NAME.jsonl and crash.log. Each begins anew with
// each start, a line is written at once, and no secret gets in. Any thread may write.

#include <array>
#include <filesystem>
#include <mutex>
#include <set>

#include "platform/base/descriptor.h"
#include "platform/services/common.h"

namespace services {

enum class LogFile { Analytics, Attribution, Telemetry };

class LogFiles {
 public:
  explicit LogFiles(const std::filesystem::path& profileFolder);  // keeps the last run's crash.log as crash.old.log

  void AddSecret(const std::string& secret);  // wherever it turns up from now on, it is left out

  void Write(LogFile file, const Value& entries);  // one JSON line: "time", then these entries
  void WriteCrashLine(std::string_view text);
  void Close();

 private:
  std::string WithoutSecrets(std::string_view text) const;
  Value WithoutSecrets(const Value& value) const;

  std::mutex m_mutex;
  std::array<base::Descriptor, 3> m_files;
  base::Descriptor m_crashFile;
  std::set<std::string> m_secrets;
};

}  // namespace services
