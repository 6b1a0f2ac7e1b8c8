#pragma once
// When the start has failed or the backend cannot be reached. Both end in a new start. Their words stand in the layout.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class RetryScreen : public Component {
  DECLARE_FIELDS();

 public:
  void ResetGame();

 protected:
  void OnWake() override;

  Ref<Text> m_errorCodeText;  // both may be absent
  Ref<Button> m_retryButton;
};

// Shows the codes of the last errors.
class CoreInitFailedUI : public RetryScreen {
  DECLARE_FIELDS();
  void OnWake() override;
};

class BackendEndpointIssueUI : public RetryScreen {
  DECLARE_FIELDS();

 public:
  virtual void Initialize(const std::string& service, const std::string& endpoint);
};

class ZarnBackendEndpointIssueUI : public BackendEndpointIssueUI {
  DECLARE_FIELDS();

 public:
  void Initialize(const std::string& service, const std::string& endpoint) override;

 private:
  bool m_showEndPointError = false;
};

}  // namespace Kalvon::ZarnVorda
