#pragma once
// Everything outside the program, one small interface for each service. The program opens the services before the
// SDK's core and closes them after it.
//
// They are used on the main thread, and answer inside MainQueue::Run. Only analytics, attribution and crash reports may
// be called from any thread.

#include <memory>

#include "platform/services/service_options.h"

namespace services {

class IAccounts;  // backend.h
class IFunctions;
class ICommerce;
class IPlayers;
class IMatchmaking;
class IRoomClient;       // rooms.h
class IChatClient;       // chat.h
class IHttpClient;       // http.h
class IAnalyticsClient;  // measure.h
class IAttributionClient;
class ICrashReporter;  // device.h
class IPushMessages;
class IDeviceNotifications;
class IRewardedAds;
class ISocialSignIn;
class ICustomerSupport;
class IStoreReview;
class IIssueTracker;

class Services {
 public:
  ~Services();

  IAccounts& Accounts();
  IFunctions& Functions();
  ICommerce& Commerce();
  IPlayers& Players();
  IMatchmaking& Matchmaking();
  IChatClient& Chat();
  IHttpClient& Http();
  IAnalyticsClient& Analytics();
  IAttributionClient& Attribution();
  ICrashReporter& CrashReports();
  IPushMessages& PushMessages();
  IDeviceNotifications& DeviceNotifications();
  IRewardedAds& RewardedAds();
  ISocialSignIn& SocialSignIn();
  ICustomerSupport& CustomerSupport();
  IStoreReview& StoreReview();
  IIssueTracker& IssueTracker();

  // It has a link of its own, and is merely disconnected when the services close before it goes.
  std::unique_ptr<IRoomClient> CreateRoomClient();

  const ServiceOptions& Options() const;
  Hub* HostedHub();  // null while another program runs the hub

  // Ends links and files. Open requests, and all later ones, are answered by ConnectionError.
  void Close();

 private:
  friend Outcome<std::unique_ptr<Services>> OpenServices(ServiceOptions options);
  struct Members;
  explicit Services(ServiceOptions options);

  std::unique_ptr<Members> m_members;
};

// Fails only when the state folder cannot be written.
Outcome<std::unique_ptr<Services>> OpenServices(ServiceOptions options);

}  // namespace services
