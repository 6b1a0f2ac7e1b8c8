/*
 * Lets a tester send a report to the issue tracker from within the game. If logging is on, waking
 * opens a log file that later goes along with the report. The issue types have to be downloaded
 * first: they configure the tracker and fill the list, without which the form refuses to send.
 * Sending then locks the form, adds details of the match, user and device, optionally takes a
 * picture, and either clears the form or leaves it for another try.
 */
#include "client/devtools/issue_form.h"

#include "client/app/core/app_core.h"
#include "client/app/core/build_manifest.h"
#include "client/match/result/screenshot.h"
#include "client/ui/common/timed_routines.h"
#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/localization.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"
#include "sdk/core/version_handler.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::string_view kTrackerTag = "[IssueTracker] ";
constexpr float kNoticeSeconds = 2;

// The offset is in minutes, so a zone of 120 adds two hours to the UTC time.
std::string LocalTimeText(std::int64_t zoneMinutes) {
  return engine::FormatTime(base::UtcNow() + zoneMinutes * base::MinuteMs, "MM/dd/yyyy HH:mm:ss");
}

void LogTrackerFailure(const services::ServiceError& error) {
  Logger::LogWarning("{}{} - {}", kTrackerTag, error.httpStatus, error.message);
}

}  // namespace

DEFINE_FIELDS(BaseJiraReporter, Component, jiraBaseRestURL, jiraUser, jiraPassword, jiraProjectKey, m_visualRoot,
              fillUI, feedbackForm, showIssueType, defaultIssueType, titleInput, descriptionInput, issueTypesDropdown,
              sendButton, logActive, initLogMessage, debugLog, includeWarnings, takeScreenshot);

void BaseJiraReporter::OnWake() {
  sendButton->clicked.Add(*this, [this] { SendForm(); });
  if (logActive) StartLog();
}

// The entries may come on another thread, and so use nothing of the form.
void BaseJiraReporter::StartLog() {
  const int zone = engine::Time().zoneMinutes;
  m_logFilePath = engine::Device::PersistentFolder() / "TLog.txt";
  base::WriteFile(m_logFilePath,
                  fmt::format("============= Begin Log ===============\n\n[{}]\n{}"
                              "================= Init Message ===================\n{}\n"
                              "==================================================\n\n",
                              LocalTimeText(zone), debugLog ? "Debug Log is active!\n" : "", initLogMessage));
  // The head has been written already, so the report has a file to attach even when no entries are
  // recorded.
  if (!debugLog) return;
  m_logRecorder = std::make_unique<base::LogListener>(
      [zone, file = m_logFilePath, withWarnings = includeWarnings](const Logger::LogDescriptor& entry) {
        // Only warnings can be filtered out; entries of other levels are written regardless.
        if (entry.level == Logger::LogLevel::Warning && !withWarnings) return;
        base::AppendToFile(file, fmt::format("[{0}] - \n {0} {1} \n {2}\n \n", LocalTimeText(zone),
                                             base::NameOf(entry.level), entry.ToString()));
      });
}

Task<> BaseJiraReporter::DownloadIssueTypes() {
  issueTypesDropdown->SetActive(showIssueType);
  // Entry 0 is a prompt and not a type. SendForm refuses it, so the form stays blocked if one of
  // the early returns below leaves nothing else in the list.
  issueTypesDropdown->options = {UnityCore::GetTranslationOrDefault("Dev/issue_type")};
  const std::pair<const std::string*, std::string_view> settings[] = {
      {&jiraUser, "Please set the Jira user in the Jira object"},
      {&jiraPassword, "Please set the Jira password in the Jira object"},
      {&jiraBaseRestURL, "Please set the Jira Base Rest URL in the Jira object"},
      {&jiraProjectKey, "Please set the Jira Project Key."}};
  for (const auto& [setting, request] : settings) {
    if (setting->empty()) co_return Logger::Log("{}{}", kTrackerTag, request);
  }
  if (jiraBaseRestURL.ends_with('/')) jiraBaseRestURL.pop_back();

  services::IIssueTracker& tracker = UnityCore::Services().IssueTracker();
  tracker.Configure({jiraBaseRestURL, jiraUser, jiraPassword, jiraProjectKey});
  const auto types = co_await tracker.GetIssueTypes();
  if (!types.Ok()) co_return LogTrackerFailure(types.Error());
  m_issueTypes = types.Result();
  for (const services::IssueType& type : m_issueTypes) issueTypesDropdown->options.push_back(type.name);
  // One is added to step over the prompt: default type 0 selects entry 1.
  issueTypesDropdown->SetWithoutNotify(static_cast<int>(defaultIssueType) + 1);
}

void BaseJiraReporter::SendForm() {
  if (titleInput->GetText().empty()) return ShowNotice("Please complete the title.", kNoticeSeconds);
  if (descriptionInput->GetText().empty()) return ShowNotice("Please complete the description.", kNoticeSeconds);
  if (issueTypesDropdown->Index() == 0) return ShowNotice("Select an Issue Type.", kNoticeSeconds);
  Run(SendFormCo());
}

// A report that has not arrived stays in the form.
Routine BaseJiraReporter::SendFormCo() {
  // Locks the button as well as the texts, so that no second report can start while this one is
  // waiting.
  EnableUIControls(false);
  const auto type = std::ranges::find(m_issueTypes, issueTypesDropdown->Selected(), &services::IssueType::name);
  // The list shows names but the tracker wants ids. A name that is not found is sent as 0.
  IssueData data{titleInput->GetText(), descriptionInput->GetText(), type == m_issueTypes.end() ? "0" : type->id};
  // The details are added to this copy and not to the text field, so another try after a failure
  // does not carry them twice.
  ProcessData(data);
  ShowNotice("Sending form...", 0);

  Logger::Log("{}SendIssueForm", kTrackerTag);
  services::Issue issue{data.title, data.description, data.typeId, m_logFilePath, {}};
  if (takeScreenshot) {
    // The form is hidden and the frame allowed to finish, so that the picture shows the game
    // behind it. If saving fails, the report goes without a picture.
    feedbackForm->SetActive(false);
    co_await engine::EndOfFrame{};
    const std::filesystem::path file = engine::Device::PersistentFolder() / "screenshot.png";
    if (ShareScreen::SaveScreen(file)) issue.screenshot = file;
    feedbackForm->SetActive(true);
  }
  // Entries still waiting have to be in the file before it is sent.
  Logger::Flush();
  const auto sent = co_await UnityCore::Services().IssueTracker().SendIssue(issue);

  EnableUIControls(true);
  if (!sent.Ok()) {
    LogTrackerFailure(sent.Error());
    co_return ShowNotice("Could not send the report.", kNoticeSeconds);
  }
  titleInput->SetText("");
  descriptionInput->SetText("");
  // The sending notice was shown without a time limit, so it must be hidden here.
  fillUI->SetActive(false);
  m_visualRoot->SetActive(false);
}

// Of the device's id only the beginning: the whole of it signs in.
void BaseJiraReporter::ProcessData(IssueData& issueData) {
  SDK::Core& core = *SDK::Core::Instance();
  issueData.description += fmt::format(
      "\nMatchID: {}\nUser: {} ({})\nApp: {}\nVersion: {} {}\nDevice Name: {}\nDevice Model: {}\n"
      "Operating system: {}\nDevice ID: {}\nChangelist: {}",
      core.MatchController() ? core.MatchController()->MatchID() : "", core.User()->Alias(), core.User()->PlayFabId(),
      core.GameProductName(), core.Version()->buildVersion, core.Version()->buildNumber, engine::Device::Name(),
      engine::Device::Model(), engine::Device::OperatingSystem(), core.User()->DeviceIDForLog(),
      GetCloudBuildChangelist());
}

void BaseJiraReporter::EnableUIControls(bool enabled) {
  sendButton->interactable = titleInput->interactable = descriptionInput->interactable = enabled;
}

// For 0 seconds: until somebody hides it.
void BaseJiraReporter::ShowNotice(std::string_view message, float seconds) {
  // An older timer would hide the new notice too early: one begun 1.5 s before would leave it only
  // 0.5 s of its 2.
  Stop(m_notice);
  fillUI->text = message;
  fillUI->SetActive(true);
  if (seconds > 0) m_notice = Run(CoroutinesUtils::DelayLambda(seconds, [this] { fillUI->SetActive(false); }));
}

}  // namespace Kalvon::ZarnVorda
