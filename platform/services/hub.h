#pragma once
// The hub: the one place on this machine where all programs of a state folder meet. It runs the rooms itself and hands
// the requests of backend and chat to the server.
//
// The program that gets the lock on hub.lock runs it and listens on hub.sock; the others connect, and one of them takes
// over when it ends. It takes one message at a time, in the order of arrival, on a thread of its own (or inside
// MainQueue::Run, when the options say manual).

#include <functional>
#include <memory>
#include <optional>

#include "platform/base/descriptor.h"
#include "platform/services/backend.h"
#include "platform/services/service_options.h"

namespace services {

enum class Service : std::uint8_t { Backend = 1, Rooms = 2, Chat = 3 };

// Never given twice by one hub. A program's backend and chat requests come over one link.
using LinkId = std::uint64_t;

// Nothing in it is to be trusted but the link.
struct Request {
  LinkId link = 0;
  Service service = Service::Backend;
  std::string operation;          // see operations.h
  Value arguments;                // a map
  AuthenticationContext context;  // empty texts where none was shown
};

// The hub as the server sees it. To be used only while the hub calls the server.
class IHubLinks {
 public:
  virtual ~IHubLinks() = default;

  // Nothing happens when the link has gone.
  virtual void Notify(LinkId link, Service service, std::string_view operation, const Value& arguments) = 0;
};

// The server as the hub sees it. It is made and destroyed on the main thread; in between the hub calls it from its own,
// never twice at once.
class IBackend {
 public:
  virtual ~IBackend() = default;

  virtual Outcome<Value> Serve(const Request& request) = 0;  // an exception is logged and answered by InternalError
  virtual void LinkClosed(LinkId link) = 0;

  // Called whenever the hub has been awake. The time of SteadyNow at which it has to be called at the latest; none: not
  // before the next message.
  virtual std::optional<std::int64_t> DoDueWork() = 0;

  virtual std::optional<std::string> OwnerOfRealtimeToken(const std::string& token) = 0;  // an account id
  virtual std::vector<LinkId> LinksOf(const std::string& accountId) = 0;
};

class Hub : public std::enable_shared_from_this<Hub> {
 public:
  // WrongState: another program runs the hub of this state folder.
  static Outcome<std::shared_ptr<Hub>> Open(const ServiceOptions& options);
  virtual ~Hub() = default;

  virtual base::Descriptor Connect() = 0;               // a new link of this program
  virtual std::vector<std::string> UsersInRooms() = 0;  // whose matches would end with this hub

  // For tests and developers.
  virtual void CutLinks(const std::string& accountId) = 0;                     // as if that player's network had failed
  virtual void WithBackend(const std::function<void(IBackend&)>& action) = 0;  // at once, between two messages
};

}  // namespace services
