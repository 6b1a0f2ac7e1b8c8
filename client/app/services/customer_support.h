#pragma once
// Opens the customer-support service, and tells it each time who is asking.

#include "client/app/core/singleton.h"
#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

class HelpshiftScript : public MonoSingleton<HelpshiftScript> {
  DECLARE_FIELDS();

 public:
  void Init();  // with the selected configuration
  bool IsInstalled() const { return m_installed; }

  void OnShowFaQsClick(bool contactUsAfterViewingFaQs);
  void OnShowConversationClick();
  static base::Value MetaData();  // nothing of the account while that is banned

 private:
  void UpdateMetaData();

  bool m_installed = false;
};

}  // namespace Kalvon::ZarnVorda
