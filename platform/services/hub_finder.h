#pragma once
// Gives this program its links: to the hub of another program, or to one that it starts itself when there is none.

#include "platform/base/event.h"
#include "platform/services/link.h"

namespace services {

class HubFinder {
 public:
  explicit HubFinder(ServiceOptions options);

  // An ended link when no hub can be run or reached. After such a failure the next search is made half a second later.
  // Nobody awaits the answers of rooms: a match would stop at each tick until the other program has its turn.
  Link Connect(bool isForRooms = false);
  Hub* HostedHub() const { return m_hub.get(); }
  const std::optional<ServiceError>& Failure() const { return m_failure; }  // why it cannot play on this state folder

  void Close();  // for good
  base::Event<> closing;

 private:
  base::Descriptor Search();

  ServiceOptions m_options;
  std::shared_ptr<Hub> m_hub;
  std::optional<ServiceError> m_failure;
  std::int64_t m_nextSearch = 0;
  bool m_closed = false;
};

}  // namespace services
