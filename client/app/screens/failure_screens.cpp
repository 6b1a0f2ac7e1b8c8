/*
 * Shows an error code beside a button that resets the game. The derived screens differ in how they
 * fill the label: CoreInitFailedUI does it as it wakes, the endpoint screens when Initialize is
 * called.
 */
#include "client/app/screens/failure_screens.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(RetryScreen, Component, m_errorCodeText, m_retryButton);

void RetryScreen::OnWake() {
  OnTap(m_retryButton, *this, [this] { ResetGame(); });
}

void RetryScreen::ResetGame() {
  base::Detach(UnityCore::ResetGame());
  // With the button off, a second tap cannot start another reset beside the running one.
  if (m_retryButton) m_retryButton->interactable = false;
}

DEFINE_FIELDS(CoreInitFailedUI, RetryScreen);

void CoreInitFailedUI::OnWake() {
  RetryScreen::OnWake();
  std::vector<std::string> codes;
  for (const Logger::LogDescriptor& entry : Logger::GetLastErrors()) {
    // An entry without a family still takes its place in the list, so two of them read
    // "E-999;E-999".
    codes.push_back(entry.errorCode.family.empty() ? "E-999" : Logger::GetErrorCode(entry.errorCode));
  }
  SetText(m_errorCodeText, fmt::format("{}", fmt::join(codes, ";")));
}

DEFINE_FIELDS(BackendEndpointIssueUI, RetryScreen);

void BackendEndpointIssueUI::Initialize(const std::string& service, const std::string& endpoint) {
  SetText(m_errorCodeText, fmt::format("S: {} E:{}", service, endpoint));
}

DEFINE_FIELDS(ZarnBackendEndpointIssueUI, BackendEndpointIssueUI, m_showEndPointError);

void ZarnBackendEndpointIssueUI::Initialize(const std::string& service, const std::string& endpoint) {
  BackendEndpointIssueUI::Initialize(service, endpoint);
  // Without m_showEndPointError the label is filled but hidden; the log gets both names either
  // way.
  SetShown(m_errorCodeText, m_showEndPointError);
  Logger::LogError("[ZarnBackendEndpointIssueUI.Initialize] Endpoint error Service: {} Endpoint: {}", service,
                   endpoint);
}

}  // namespace Kalvon::ZarnVorda
