#pragma once
// A tester's report, with the facts of match, player and build, the log and a picture of the screen.

#include <filesystem>

#include "client/engine.h"
#include "platform/services/device.h"

namespace Kalvon::ZarnVorda {

enum class JiraIssueType { Task, Story, Bug, Epic };

struct IssueData {
  std::string title, description, typeId;
};

// Its object is always active, so that the log is kept from the start; m_visualRoot is what opens.
class BaseJiraReporter : public Component {
  DECLARE_FIELDS();

 public:
  std::string jiraBaseRestURL, jiraUser, jiraPassword, jiraProjectKey;
  Ref<Text> fillUI;          // the notice
  Ref<Object> feedbackForm;  // all that would cover the game in the picture
  bool showIssueType = true;
  JiraIssueType defaultIssueType = JiraIssueType::Bug;
  Ref<engine::TextInput> titleInput, descriptionInput;
  Ref<engine::Dropdown> issueTypesDropdown;  // its first option stands for none
  Ref<Button> sendButton;
  bool logActive = false, debugLog = false, includeWarnings = false, takeScreenshot = false;
  std::string initLogMessage;

  void SendForm();

 protected:
  virtual void ProcessData(IssueData& issueData);

 private:
  void OnWake() override;
  void OnStart() override { base::Detach(DownloadIssueTypes()); }
  void StartLog();
  Task<> DownloadIssueTypes();
  Routine SendFormCo();
  void EnableUIControls(bool enabled);
  void ShowNotice(std::string_view message, float seconds);

  Ref<Object> m_visualRoot;
  std::vector<services::IssueType> m_issueTypes;
  std::filesystem::path m_logFilePath;
  std::unique_ptr<base::LogListener> m_logRecorder;
  engine::RoutineHandle m_notice;
};

}  // namespace Kalvon::ZarnVorda
