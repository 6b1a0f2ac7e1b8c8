#include "server/call.h"

#include "server/catch_up.h"

namespace server {

Player& Call::Me() {
  if (!m_me) CatchUp(m_me.emplace(world, playerId));
  return *m_me;
}

void Call::Transact(const std::function<void()>& work) {
  m_me.reset();  // an earlier try may have changed him and failed
  Database::Transaction transaction(db);
  work();
  if (m_me) m_me->Save();
  transaction.Commit();
}

Reply ReplyWith(std::vector<Value::Entry> payload) { return {Value::Map(std::move(payload))}; }

Reply ReplyWithProfile(Player& me, std::vector<Value::Entry> payload, const std::string& key) {
  payload.emplace_back(key, me.Profile());
  return {.payload = Value::Map(std::move(payload)), .profileKey = key};
}

Reply ProfileOnly(Call& call, const Arguments&) { return ReplyWithProfile(call.Me()); }

Reply NoRewards(Call&, const Arguments&) { return ReplyWith({{"rewards", Value::List()}}); }

}  // namespace server
