#pragma once
// Takes the SDK's records to the two measuring services: tokens to the attribution service, events with their header
// values to the analytics service. There is one for each core, made before the core is initialised.

#include <optional>
#include <string>

#include "game/analytics/app_facts.h"
#include "platform/base/task.h"
#include "platform/services/measure.h"
#include "sdk/analytics/event_tags.h"

namespace Kalvon::SDK {
class Core;
}

namespace Kalvon::ZarnVorda {

class AnalyticsSenders : public base::Lifetime {
 public:
  // Starts the attribution client, and unless the app is offline the analytics client, and installs the senders. They
  // end with this object; the clients go on.
  AnalyticsSenders(SDK::Core& core, const std::string& buildVersion, AppFacts facts = {});
  ~AnalyticsSenders() { EndLifetime(); }

  void SetAdjustID();  // once the menu is there: the service takes a moment to answer
  std::optional<std::string> GetAdjustCampaign() const;

  bool disableDiveSDK = false;

 private:
  void Init();
  base::Task<> FetchAdvertisingId();
  void DiveSetGameVersionAndInit(const std::string& buildVersion);
  void InitAdjustSDK();
  void RegisterAdjustEvents() const;
  void DiveLaunchEvent();

  bool SendAdjustEvent(SDK::Analytics::EventTag tag, const base::Value& record);
  bool SendDiveEvent(SDK::Analytics::EventTag tag, const std::string& customTag, const base::Value& record);
  bool SendDiveEvent(const std::string& eventName, const base::Value& parameters);
  bool IsDisconnected() const;

  SDK::Core& m_core;
  services::IAnalyticsClient& m_analytics;
  services::IAttributionClient& m_attribution;
  AppFacts m_facts;
  std::optional<std::string> m_advertisingId, m_adjustId;
};

}  // namespace Kalvon::ZarnVorda
