/*
 * Finds the route for a request, checks who sends it, runs its handler and turns thrown refusals
 * into error outcomes. The constructor collects the routes, and Serve looks them up by service and
 * operation. The chat and the calls work on the same World, which holds the database and the
 * content. The functions at the end reach the concrete Server behind the interface.
 */
#include "server/server.h"

#include "server/accounts.h"
#include "server/chat.h"
#include "server/commerce.h"
#include "server/friends.h"
#include "server/leaderboards.h"
#include "server/matchmaking.h"
#include "server/named_requests.h"
#include "server/profile.h"
#include "server/sessions.h"

namespace server {
namespace {

class Server final : public services::IBackend {
 public:
  Server(const services::ServiceOptions& options, services::IHubLinks& links)
      : m_world(options), m_chat(m_world, links), m_matchmaking(options.startHouseBot) {
    ForgetOldTokens(m_world);
    for (const Routes& routes : {AccountRoutes(), ExecutionRoutes(), ProfileRoutes(), CommerceRoutes(), FriendRoutes(),
                                 LeaderboardRoutes(), m_matchmaking.MakeRoutes()}) {
      Add(services::Service::Backend, routes);
    }
    Add(services::Service::Chat, m_chat.MakeRoutes());
  }

  services::Outcome<Value> Serve(const services::Request& request) override {
    auto route = m_routes.find({request.service, request.operation});
    if (route == m_routes.end()) return services::MakeError(ErrorCode::InvalidArguments, "There is no such operation");
    m_world.content.Refresh();
    try {
      Call call(m_world, request.link);
      // Sets call.playerId, which handlers rely on, so it must precede serve. A failure here
      // throws, and the handler does not run.
      Authenticate(call, route->second.proof, request.context);
      services::Outcome<Value> outcome = route->second.serve(call, request.arguments);
      // Reached only if the handler did not throw, so a refused request delivers nothing here.
      m_chat.DeliverNewMessages(request.link);
      return outcome;
    } catch (const services::ServiceError& error) {
      return error;
    } catch (const Refusal& refusal) {
      return ToServiceError(refusal);
    }
  }

  void LinkClosed(services::LinkId link) override {
    m_chat.LinkClosed(link);
    // The link is gone whether or not this can be stored, so a database failure is logged and does
    // not reach the caller.
    try {
      m_world.LinkClosed(link);
    } catch (const DatabaseError& failure) {
      base::Logger::LogWarning("The end of a connection could not be noted: {}", failure.what());
    }
  }

  std::optional<std::int64_t> DoDueWork() override { return m_matchmaking.DoDueWork(); }

  std::optional<std::string> OwnerOfRealtimeToken(const std::string& token) override {
    std::optional<std::string> owner = OwnerOfToken(m_world, TokenKind::Realtime, token);
    return owner && !BanOf(m_world, *owner) ? owner : std::nullopt;
  }

  std::vector<services::LinkId> LinksOf(const std::string& accountId) override { return m_world.LinksOf(accountId); }

  const std::string& SetAside() const { return m_world.storage.setAside; }

  void Ban(const std::string& accountId, const std::string& reason, std::int64_t until) {
    m_world.db.Run("UPDATE players SET ban_reason = ?, ban_until = ? WHERE id = ?", {reason, until, accountId});
  }

 private:
  void Add(services::Service service, const Routes& routes) {
    // emplace keeps the first route under a key, so a second one with the same service and name
    // has no effect. The keys are views: the names must outlive the map.
    for (const Route& route : routes) m_routes.emplace(std::pair(service, route.name), route);
  }

  // Declared first because Chat takes it on construction, and so also destroyed after it.
  World m_world;
  Chat m_chat;
  Matchmaking m_matchmaking;
  std::map<std::pair<services::Service, std::string_view>, Route> m_routes;
};

}  // namespace

std::unique_ptr<services::IBackend> OpenBackend(const services::ServiceOptions& options, services::IHubLinks& links) {
  return std::make_unique<Server>(options, links);
}

// Throws std::bad_cast if the backend is not the one from OpenBackend.
std::string SetAside(services::IBackend& backend) { return dynamic_cast<Server&>(backend).SetAside(); }

void Ban(services::IBackend& backend, const std::string& accountId, const std::string& reason, std::int64_t until) {
  dynamic_cast<Server&>(backend).Ban(accountId, reason, until);
}

}  // namespace server
