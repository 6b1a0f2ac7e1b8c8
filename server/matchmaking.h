#pragma once
// Tickets of players who look for an opponent; a queue is a match type. They end with the hub.

#include <atomic>
#include <list>

#include "server/call.h"

namespace server {

class Matchmaking {
 public:
  using StartHouseBot = decltype(services::ServiceOptions::startHouseBot);

  explicit Matchmaking(StartHouseBot startHouseBot);

  Routes MakeRoutes();

  // Gives up tickets, forgets old ones and calls for house opponents. Tells when, by SteadyNow, there is more to do.
  std::optional<std::int64_t> DoDueWork();

 private:
  struct Ticket {
    std::string id;
    std::string queue;
    std::string player;
    services::EntityKey entity;
    Value attributes;
    std::int64_t ends = 0;  // of its waiting
    services::Ticket state;
    bool hasReadMatch = false;
    Value houseBot;  // who would suit the player
    std::int64_t callsHouseBotAt = 0;
    bool hasCalledHouseBot = false;

    bool IsWaiting() const;
    bool IsBot() const;
    bool Fits(const Ticket& other) const;
    void End(services::Ticket finalState);
  };

  std::string Create(Call& call, const services::EntityKey& creator, const Value& attributes,
                     std::int32_t giveUpSeconds, const std::string& queue);
  services::Ticket Get(Call& call, const std::string& ticketId, const std::string& queue);
  std::vector<services::MatchMember> GetMatch(Call& call, const std::string& queue, const std::string& matchId,
                                              bool returnAttributes, bool escapeObject);
  std::vector<std::string> List(Call& call, const services::EntityKey& creator, const std::string& queue);
  Nothing CancelAll(Call& call, const services::EntityKey& creator, const std::string& queue);
  services::QueueStatistics Statistics(Call& call, const std::string& queue);

  void GiveUpHopelessTickets();
  void GiveUpTicketsOfTheGone(const World& world, const std::string& queue);
  std::vector<Ticket*> Waiting(const std::string& queue);  // the oldest first

  // Called on the main thread. A call that is still on its way when the server ends is dropped.
  struct House {
    StartHouseBot start;
    std::atomic<bool> sendsNobody = false;  // by the last call
  };
  std::shared_ptr<House> m_house;
  std::list<Ticket> m_tickets;
};

}  // namespace server
