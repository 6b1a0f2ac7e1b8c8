#pragma once
// Every clan has one channel, named by its id, for its members only. A message is a row of the database first, and goes
// out to the listeners once its transaction has been committed.

#include "server/call.h"

namespace server {

enum class ClanEvent { Updated = 101, Joined, Left, Kicked, NewAdministrator };  // as the client knows them

void PostClanEvent(World& world, const std::string& clan, ClanEvent event, const std::string& player);

class Chat {
 public:
  Chat(World& world, services::IHubLinks& links);

  Routes MakeRoutes();
  static NamedRequests Requests();

  // Sends what the request that came over this link has posted. A user's own message is his answer already.
  void DeliverNewMessages(services::LinkId from);
  void LinkClosed(services::LinkId link) { m_users.erase(link); }

 private:
  struct User {
    std::string player;
    std::string channel;  // that he has entered
  };

  template <class Operation, class Handler>
  Route HandleForUser(const Operation& operation, Handler handler);

  services::ChatServiceUser Connect(Call& call, const std::string& userId, const std::string& accessToken);
  services::ChatServiceMessage Send(Call& call, const std::string& channel, const std::string& text,
                                    const std::string& data, const std::string& customType);
  std::vector<services::ChatServiceUser> Participants(Call& call, const std::string& channel) const;
  std::vector<services::ChatServiceUser> BlockedUsers(Call& call) const;
  services::ChatServiceUser Describe(const std::string& player) const;

  World& m_world;
  services::IHubLinks& m_links;
  std::map<services::LinkId, User> m_users;
  std::int64_t m_lastDelivered;
};

}  // namespace server
