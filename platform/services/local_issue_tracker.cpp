// Keeps the issues that players write in the profile's folder.

#include <algorithm>

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/services/local_device.h"
#include "platform/services/web_address.h"

namespace services {
namespace {

// Keep looks an issue's type id up in this list and writes the matching name, so id "3" is stored
// as "Bug".
std::vector<IssueType> AllIssueTypes() { return {{"1", "Task"}, {"2", "Story"}, {"3", "Bug"}, {"4", "Epic"}}; }

// A tracker is shown a password, which must not cross a network in the clear.
bool IsSafeTrackerAddress(const std::string& text) {
  std::optional<WebAddress> address = ParseWebAddress(text);
  return address &&
         (address->secure || address->host == "localhost" || address->host == "127.0.0.1" || address->host == "[::1]");
}

class LocalIssueTracker final : public IIssueTracker {
 public:
  explicit LocalIssueTracker(std::filesystem::path profileFolder) : m_folder(profileFolder / "issues") {}

  void Configure(IssueSettings settings) override {
    // Each call decides anew: a refusal left by an earlier address must go first, or a good or
    // empty address could not lift it.
    m_refusal.reset();
    if (settings.baseAddress.empty() || IsSafeTrackerAddress(settings.baseAddress)) return;
    m_refusal = MakeError(ErrorCode::InvalidArguments, "The issue tracker needs an https address or this machine");
  }

  Answer<std::vector<IssueType>> GetIssueTypes() override {
    if (m_refusal) co_return *m_refusal;
    co_return AllIssueTypes();
  }

  Answer<Nothing> SendIssue(Issue issue) override {
    if (m_refusal) co_return *m_refusal;
    co_return Keep(issue);
  }

 private:
  Outcome<Nothing> Keep(const Issue& issue) const {
    std::vector<IssueType> types = AllIssueTypes();
    // The search compares ids only, through the projection to IssueType::id, and an unknown id
    // returns before anything is written.
    auto type = std::ranges::find(types, issue.typeId, &IssueType::id);
    if (type == types.end()) return MakeError(ErrorCode::InvalidArguments, "Unknown issue type: " + issue.typeId);

    std::error_code ignored;
    // The time names the folder. If 500 is already taken by an earlier issue, the loop moves on to
    // 501, so neither overwrites the other.
    std::int64_t time = base::UtcNow();
    while (std::filesystem::exists(m_folder / std::to_string(time), ignored)) ++time;
    std::filesystem::path folder = m_folder / std::to_string(time);

    // An empty path means nothing to attach and counts as success; a file that cannot be read or
    // written fails the whole issue. The extension is kept, so shot.png is stored as
    // screenshot.png.
    auto attach = [&](const std::filesystem::path& file, const std::string& name) {
      if (file.empty()) return true;
      std::optional<std::string> content = base::ReadFile(file);
      return content && base::WriteFile(folder / (name + file.extension().string()), *content);
    };
    if (base::WriteFile(folder / "issue.txt", type->name + ": " + issue.summary + "\n\n" + issue.description + "\n") &&
        attach(issue.log, "log") && attach(issue.screenshot, "screenshot")) {
      return Nothing{};
    }
    // Whatever was written before the failure goes too, so that a partial issue is not taken for a
    // complete one.
    std::filesystem::remove_all(folder, ignored);
    return MakeError(ErrorCode::InternalError, "The issue and its files could not be written to " + folder.string());
  }

  std::filesystem::path m_folder;
  std::optional<ServiceError> m_refusal;
};

}  // namespace

std::unique_ptr<IIssueTracker> MakeIssueTracker(std::filesystem::path profileFolder) {
  return std::make_unique<LocalIssueTracker>(std::move(profileFolder));
}

}  // namespace services
