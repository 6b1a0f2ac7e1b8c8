/*
 * Builds the service clients together and hands them out by reference. The backend and the chat
 * client share one hub connection, polled once at the start and then in every frame; room clients
 * get the finder of the hub instead. Opening tries the state folder, builds everything, and then
 * asks the finder whether it has failed. Closing ends links and files but keeps the objects, so
 * references stay valid until the services are destroyed.
 */
#include "platform/services/services.h"

#include "platform/base/main_queue.h"
#include "platform/services/backend_client.h"
#include "platform/services/chat_client.h"
#include "platform/services/http_client.h"
#include "platform/services/hub_connection.h"
#include "platform/services/local_device.h"
#include "platform/services/local_measure.h"
#include "platform/services/log_files.h"
#include "platform/services/room_client.h"
#include "platform/services/state_folder.h"

namespace services {

// Fields are built in the order in which they stand and destroyed in reverse: options come before
// those that read them, and the finder before the connection that refers to it.
struct Services::Members : base::Lifetime {
  explicit Members(ServiceOptions given) : options(std::move(given)) {
    // The fields are built by now, so the finder has been given the hub; from here on Options()
    // shows none.
    options.hub.reset();  // the finder alone keeps a hub alive
    connection.Poll();    // finds the hub; one that works by frames then comes before this loop in each of them
    base::Detach(PollInEveryFrame());
  }
  // The body runs before the fields go, so the lifetime ends while the connection that the loop
  // polls still exists.
  ~Members() { EndLifetime(); }

  // Has no end of its own, and waits before its first poll, since the constructor has made one.
  Task<> PollInEveryFrame() {
    while (true) {
      co_await base::MainQueue::NextFrame();
      connection.Poll();
    }
  }

  ServiceOptions options;
  LogFiles logs{options.profileFolder};
  // Shared, because room clients are given it too and may outlast the services.
  std::shared_ptr<HubFinder> finder = std::make_shared<HubFinder>(options);
  HubConnection connection{*finder};
  std::unique_ptr<BackendClient> backend = MakeBackendClient(connection, logs);
  std::unique_ptr<IChatClient> chat = MakeChatClient(connection);
  HttpClient http{options};
  std::unique_ptr<IAnalyticsClient> analytics = MakeAnalyticsClient(logs);
  std::unique_ptr<IAttributionClient> attribution = MakeAttributionClient(logs);
  std::unique_ptr<ICrashReporter> crashReports = MakeCrashReporter(logs);
  IPushMessages pushMessages;
  std::unique_ptr<IDeviceNotifications> notifications = MakeDeviceNotifications();
  std::unique_ptr<IRewardedAds> ads = MakeRewardedAds(options.ask);
  std::unique_ptr<ISocialSignIn> socialSignIn = MakeSocialSignIn(options.ask, options.profileFolder);
  std::unique_ptr<ICustomerSupport> support = MakeCustomerSupport(options.ask);
  std::unique_ptr<IStoreReview> review = MakeStoreReview(options.ask);
  std::unique_ptr<IIssueTracker> issues = MakeIssueTracker(options.profileFolder);
};

Services::Services(ServiceOptions options) : m_members(std::make_unique<Members>(std::move(options))) {}
// Repeats Close when the program has called it before, so the four calls in there must bear a
// second time.
Services::~Services() { Close(); }

IAccounts& Services::Accounts() { return *m_members->backend; }
IFunctions& Services::Functions() { return *m_members->backend; }
ICommerce& Services::Commerce() { return *m_members->backend; }
IPlayers& Services::Players() { return *m_members->backend; }
IMatchmaking& Services::Matchmaking() { return *m_members->backend; }
IChatClient& Services::Chat() { return *m_members->chat; }
IHttpClient& Services::Http() { return m_members->http; }
IAnalyticsClient& Services::Analytics() { return *m_members->analytics; }
IAttributionClient& Services::Attribution() { return *m_members->attribution; }
ICrashReporter& Services::CrashReports() { return *m_members->crashReports; }
IPushMessages& Services::PushMessages() { return m_members->pushMessages; }
IDeviceNotifications& Services::DeviceNotifications() { return *m_members->notifications; }
IRewardedAds& Services::RewardedAds() { return *m_members->ads; }
ISocialSignIn& Services::SocialSignIn() { return *m_members->socialSignIn; }
ICustomerSupport& Services::CustomerSupport() { return *m_members->support; }
IStoreReview& Services::StoreReview() { return *m_members->review; }
IIssueTracker& Services::IssueTracker() { return *m_members->issues; }

std::unique_ptr<IRoomClient> Services::CreateRoomClient() { return MakeRoomClient(m_members->finder); }

const ServiceOptions& Services::Options() const { return m_members->options; }
Hub* Services::HostedHub() { return m_members->finder->HostedHub(); }

// The connection goes before the finder it was built on.
void Services::Close() {
  m_members->connection.Close();
  m_members->finder->Close();
  m_members->http.Close();
  m_members->logs.Close();
}

Outcome<std::unique_ptr<Services>> OpenServices(ServiceOptions options) {
  if (!StateFolder(options.stateFolder).Writable()) {
    return MakeError(ErrorCode::InternalError, "Cannot write to " + options.stateFolder.string());
  }
  // make_unique could not reach the private constructor. The options are moved away here, so the
  // message below reads them from the services.
  std::unique_ptr<Services> services(new Services(std::move(options)));
  // The constructor has polled already, so a failure to open shows here; returning the error
  // destroys the services, which closes them.
  if (const std::optional<ServiceError>& failure = services->m_members->finder->Failure()) {
    return MakeError(failure->code, fmt::format("The saved game in {} cannot be opened: {}",
                                                services->Options().stateFolder.string(), failure->message));
  }
  return services;
}

}  // namespace services
