#include "server/matchmaking.h"

#include <set>

#include "platform/base/clock.h"
#include "platform/base/main_queue.h"
#include "platform/base/random_id.h"
#include "server/sessions.h"
#include "server/statistics.h"

namespace server {
namespace {

constexpr std::int64_t HouseBotAfterMs = 2000;
constexpr std::int64_t HouseBotAgainAfterMs = 1000;  // the last one may have met somebody else, or not have come
// He stands a little above the player, so that whoever wins every second match still rises. A beginner would lose
// too often to him, so the lead grows with the rating.
constexpr std::int32_t HouseBotLead = 60;
constexpr std::int64_t TicketReadableMs = 10 * base::MinuteMs;
constexpr std::size_t LargestAttributes = 16 * 1024;
constexpr int MostTickets = 50;  // of one player, well beyond the number of queues

// A queue's name becomes part of a house opponent's command line, so only the tables' own names pass.
void CheckQueue(Call& call, const std::string& queue) {
  const SDK::MatchSetup* setup = call.world.content.GetTables().matches.GetAllTypes().Find(queue);
  if (!setup || setup->mode != SDK::MatchMode::Online) Refuse(Code::NOT_FOUND, "There is no such queue");
}

// It plays at the rating that it claims, so that its opponent wins and loses what is fair. It has signed in as people
// do and was given a seat in a division, which would stay at 0 points.
void MarkAsBot(Player& player, std::int64_t skill) {
  player.kind = PlayerKind::Bot;
  player.world.db.Run("UPDATE players SET kind = ? WHERE id = ?", {static_cast<int>(player.kind), player.id});
  player.world.db.Run("DELETE FROM division_members WHERE player = ?", {player.id});
  player.document.Set("skillRating", std::clamp<std::int64_t>(skill, 0, MostAmount));
}

// The two nearest take turns, or a lone player would meet the same one in every match. The weaker one begins with a
// newcomer, who has one match behind him: the training that the coach asks for.
Value HouseBotFor(const Player& player) {
  std::vector<const SDK::BotData*> bots;
  for (const SDK::BotData& bot : player.tables.bots.data) {
    if (bot.sourceData["useOnTraining"].As<bool>() == true) bots.push_back(&bot);
  }
  if (bots.empty()) return {};
  const std::int32_t rating = player.Rating() + std::min(HouseBotLead, player.Rating() / 2);
  std::ranges::stable_sort(bots, {}, [&](const SDK::BotData* bot) { return std::abs(bot->skillRating - rating); });
  bots.resize(std::min<std::size_t>(bots.size(), 2));
  const auto [weaker, stronger] = std::ranges::minmax_element(bots, {}, &SDK::BotData::skillRating);
  const bool isWeakersTurn = Count(player.document["statistics"], "matches.played") % 2 == 1;
  return (*(isWeakersTurn ? weaker : stronger))->sourceData;
}

}  // namespace

bool Matchmaking::Ticket::IsWaiting() const { return state.status == "WaitingForMatch"; }

bool Matchmaking::Ticket::IsBot() const { return Number(attributes["Bot"]) == 1; }

bool Matchmaking::Ticket::Fits(const Ticket& other) const {
  auto own = attributes["AllowBot"].As<std::int64_t>(), others = other.attributes["AllowBot"].As<std::int64_t>();
  if (own && others && *own != *others) return false;
  if (IsBot() && (other.IsBot() || others == 0)) return false;
  if (other.IsBot() && own == 0) return false;
  return player != other.player &&
         base::WriteJson(attributes["Version"]) == base::WriteJson(other.attributes["Version"]);
}

void Matchmaking::Ticket::End(services::Ticket finalState) {
  state = std::move(finalState);
  ends = std::min(ends, base::SteadyNow());
}

Matchmaking::Matchmaking(StartHouseBot startHouseBot) : m_house(std::make_shared<House>(std::move(startHouseBot))) {}

Routes Matchmaking::MakeRoutes() {
  return {Handle(op::CreateTicket, std::bind_front(&Matchmaking::Create, this)),
          Handle(op::GetTicket, std::bind_front(&Matchmaking::Get, this)),
          Handle(op::GetMatch, std::bind_front(&Matchmaking::GetMatch, this)),
          Handle(op::ListTickets, std::bind_front(&Matchmaking::List, this)),
          Handle(op::CancelAllTickets, std::bind_front(&Matchmaking::CancelAll, this)),
          Handle(op::GetQueueStatistics, std::bind_front(&Matchmaking::Statistics, this))};
}

std::optional<std::int64_t> Matchmaking::DoDueWork() {
  std::int64_t now = base::SteadyNow();
  GiveUpHopelessTickets();
  m_tickets.remove_if([&](const Ticket& ticket) { return now >= ticket.ends + TicketReadableMs; });

  std::optional<std::int64_t> next;
  auto wakeAt = [&](std::int64_t time) { next = std::min(time, next.value_or(time)); };
  for (Ticket& ticket : m_tickets) {
    wakeAt(ticket.ends + (ticket.IsWaiting() ? 0 : TicketReadableMs));
    // Also while the ticket refuses bots: the player's next one will not.
    if (!ticket.IsWaiting() || ticket.IsBot() || !m_house->start) continue;
    if (now >= ticket.callsHouseBotAt && Waiting(ticket.queue).size() == 1) {
      ticket.callsHouseBotAt = now + HouseBotAgainAfterMs;
      ticket.hasCalledHouseBot = true;
      m_house->sendsNobody = false;  // until it has answered
      base::MainQueue::Post([call = std::weak_ptr(m_house), queue = ticket.queue, bot = ticket.houseBot] {
        if (auto house = call.lock()) house->sendsNobody = !house->start(queue, bot);
      });
    }
    if (now < ticket.callsHouseBotAt) wakeAt(ticket.callsHouseBotAt);
  }
  return next;
}

std::string Matchmaking::Create(Call& call, const services::EntityKey& creator, const Value& attributes,
                                std::int32_t giveUpSeconds, const std::string& queue) {
  FailUnlessOwn(call, creator);
  CheckQueue(call, queue);
  CheckDocument("attributes", attributes, LargestAttributes);
  if (giveUpSeconds < 0) RefuseArgument("giveUpSeconds");
  GiveUpTicketsOfTheGone(call.world, queue);
  std::vector<Ticket*> waiting = Waiting(queue);
  if (std::ranges::count(waiting, call.playerId, &Ticket::player) > 0) {
    Fail(ErrorCode::MatchmakingTicketMembershipLimitExceeded, "The player is already waiting in this queue");
  }

  std::int64_t now = base::SteadyNow();
  Ticket ticket{.id = base::NewRandomId(),
                .queue = queue,
                .player = call.playerId,
                .entity = creator,
                .attributes = attributes,
                .ends = now + giveUpSeconds * std::int64_t{1000},
                .state = {"WaitingForMatch", "", ""},
                .houseBot = HouseBotFor(call.Me()),
                .callsHouseBotAt = now + HouseBotAfterMs};
  if (ticket.IsBot()) MarkAsBot(call.Me(), Number(attributes["Skill"]));

  // Tickets are paired as they come, so no two that wait fit each other: the oldest that fits the new one has no choice
  // between nearer and farther skills.
  auto partner = std::ranges::find_if(waiting, [&](const Ticket* other) { return other->Fits(ticket); });
  if (partner != waiting.end()) {
    ticket.End({"Matched", base::NewRandomId(), ""});
    (*partner)->End(ticket.state);
  }
  // Whoever searches and cancels for ever fills no memory.
  if (std::ranges::count(m_tickets, call.playerId, &Ticket::player) >= MostTickets) {
    m_tickets.erase(std::ranges::find(m_tickets, call.playerId, &Ticket::player));
  }
  return m_tickets.emplace_back(std::move(ticket)).id;
}

services::Ticket Matchmaking::Get(Call& call, const std::string& ticketId, const std::string& queue) {
  GiveUpHopelessTickets();
  auto ticket = std::ranges::find(m_tickets, ticketId, &Ticket::id);
  if (ticket == m_tickets.end() || ticket->player != call.playerId || ticket->queue != queue) {
    Fail(ErrorCode::NotFound, "There is no such ticket");
  }
  return ticket->state;
}

std::vector<services::MatchMember> Matchmaking::GetMatch(Call& call, const std::string& queue,
                                                         const std::string& matchId, bool returnAttributes, bool) {
  std::vector<services::MatchMember> members;
  bool isMember = false;
  for (Ticket& ticket : m_tickets) {
    if (matchId.empty() || ticket.state.matchId != matchId || ticket.queue != queue) continue;
    isMember |= ticket.player == call.playerId;
    ticket.hasReadMatch |= ticket.player == call.playerId;
    members.push_back({ticket.entity, returnAttributes ? base::WriteJson(ticket.attributes) : ""});
  }
  if (!isMember) Fail(ErrorCode::NotFound, "There is no such match");
  return members;
}

std::vector<std::string> Matchmaking::List(Call& call, const services::EntityKey& creator, const std::string& queue) {
  FailUnlessOwn(call, creator);
  std::vector<std::string> ids;
  for (const Ticket* ticket : Waiting(queue)) {
    if (ticket->player == call.playerId) ids.push_back(ticket->id);
  }
  return ids;
}

Nothing Matchmaking::CancelAll(Call& call, const services::EntityKey& creator, const std::string& queue) {
  FailUnlessOwn(call, creator);
  const services::Ticket canceled{"Canceled", "", "CanceledByUser"};
  for (Ticket* ticket : Waiting(queue)) {
    if (ticket->player == call.playerId) ticket->End(canceled);
  }
  // Whoever gives up before he has heard of his match will not come to it. The other one learns it by his own ticket.
  std::set<std::string> calledOff;
  for (const Ticket& ticket : m_tickets) {
    const bool isOwn = ticket.player == call.playerId && ticket.queue == queue;
    if (isOwn && ticket.state.status == "Matched" && !ticket.hasReadMatch) calledOff.insert(ticket.state.matchId);
  }
  for (Ticket& ticket : m_tickets) {
    if (calledOff.contains(ticket.state.matchId)) ticket.End(canceled);
  }
  return {};
}

services::QueueStatistics Matchmaking::Statistics(Call&, const std::string& queue) {
  services::QueueStatistics statistics{};
  statistics.playersMatching = static_cast<std::int32_t>(Waiting(queue).size());
  return statistics;
}

void Matchmaking::GiveUpHopelessTickets() {
  for (Ticket& ticket : m_tickets) {
    if (!ticket.IsWaiting()) continue;
    if (ticket.hasCalledHouseBot && m_house->sendsNobody) {
      ticket.End({"Canceled", "", "Outdated"});
    } else if (base::SteadyNow() >= ticket.ends) {
      ticket.End({"Canceled", "", "Timeout"});
    }
  }
}

// A newcomer would be matched with nobody. Whoever has only lost his link makes a new ticket when he is back.
void Matchmaking::GiveUpTicketsOfTheGone(const World& world, const std::string& queue) {
  for (Ticket* ticket : Waiting(queue)) {
    if (world.LinksOf(ticket->player).empty()) ticket->End({"Canceled", "", "Timeout"});
  }
}

std::vector<Matchmaking::Ticket*> Matchmaking::Waiting(const std::string& queue) {
  GiveUpHopelessTickets();
  std::vector<Ticket*> waiting;
  for (Ticket& ticket : m_tickets) {
    if (ticket.IsWaiting() && ticket.queue == queue) waiting.push_back(&ticket);
  }
  return waiting;
}

}  // namespace server
