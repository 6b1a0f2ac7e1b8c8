#pragma once
// What the tests of the signed-in player share.

#include <gmock/gmock.h>

#include "platform/base/dictionary_tools.h"
#include "platform/services/hub.h"
#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/backend/backend_client.h"
#include "sdk/store/core_store.h"
#include "sdk/store/store.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/started_game.h"

using namespace Kalvon::SDK;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using ChestOutcome = ChestUnlockResult::EResultCode;

// Stadium 1, 500 coins and 100 gems; a locked bronze chest in slot 0 and a ready silver one in slot 1.
inline const GameOptions Established = {.established = true};

inline std::int32_t Coins(StartedGame& game) { return game.User().Currency().GetCurrencyValue("CM"); }
inline std::int32_t Gems(StartedGame& game) { return game.User().Currency().GetCurrencyValue("LG"); }

inline Task<> BuyCoins(Core& core) {
  const Store::Stores stores = co_await core.Store()->GetCoreStoresAsync();
  const auto store = std::ranges::find(stores, "coinStore", &CoreStore::StoreId);
  co_await (*store)->AllCoreStoreItems().front().Purchase(1);
}

// The player's document as the backend has it now.
inline Value FetchDocument(StartedGame& game) {
  return game.Await(game->BackendClient()->RequestPlayerProfile(Transaction())).dictionary;
}

// The same with other values for some keys.
inline Value DocumentWith(StartedGame& game, std::string_view changes) {
  return base::MergeDictionary(FetchDocument(game), Json(changes));
}

// The next so many requests of this operation never reach the server.
inline void Lose(StartedGame& game, std::string operation, int times) {
  game.intercept = [=](const services::Request& request) mutable -> std::optional<services::Outcome<Value>> {
    if (request.operation != operation || times-- <= 0) return std::nullopt;
    return services::MakeError(services::ErrorCode::InternalError, "Lost");
  };
}

// From now on the server does what this operation asks, but its answer is lost.
inline void LoseAnswers(StartedGame& game, std::string operation) {
  services::IBackend* server = nullptr;
  game.WithServer([&](services::IBackend& backend) { server = &backend; });
  game.intercept = [=](const services::Request& request) -> std::optional<services::Outcome<Value>> {
    if (request.operation != operation) return std::nullopt;
    server->Serve(request);
    return services::MakeError(services::ErrorCode::ConnectionError, "lost");
  };
}

// Counts how often an event is raised.
class Raised {
 public:
  template <class... A>
  explicit Raised(base::Event<A...>& event) : m_subscription(event.Add([this](A...) { ++m_count; })) {}
  int Take() { return std::exchange(m_count, 0); }

 private:
  int m_count = 0;
  base::Subscription m_subscription;
};

// The analytics events that leave the game.
class Reports : public base::Lifetime {
 public:
  explicit Reports(StartedGame& game) {
    game->AnalyticsDispatcher().OnSendEvent.Add(
        *this, [this](Analytics::EventTag tag, const std::string&, const Value& record) {
          m_lines.push_back(fmt::format("{} {}", base::NameOf(tag), base::WriteJson(record)));
          return true;
        });
  }
  std::vector<std::string> Take() { return std::exchange(m_lines, {}); }

 private:
  std::vector<std::string> m_lines;
};
