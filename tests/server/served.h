#pragma once
// The real server on a state folder of its own, with players who talk to it as the hub would hand it over.
//
//   Served world;
//   Client ann = world.NewPlayer();
//   EXPECT_EQ(ann.Code("UpgradeCard", R"({"name": "c910009"})"), 200);

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "platform/base/clock.h"
#include "platform/base/date_time.h"
#include "platform/base/file.h"
#include "server/named_requests.h"
#include "server/server.h"
#include "support/json_text.h"
#include "support/temporary_folder.h"

namespace server {

inline constexpr std::int64_t Monday = 1'704'672'000'000;  // 2024-01-08 00:00
inline constexpr std::int64_t Wednesday = Monday + 2 * base::DayMs;

inline std::string Written(const Value& value) { return base::WriteJson(value); }

// For the long runs.
inline int CountFromEnvironment(const char* name, int otherwise) {
  const char* count = std::getenv(name);
  return count ? std::atoi(count) : otherwise;
}

class Served;

struct Client {
  Served* served = nullptr;
  services::LinkId link = 0;
  services::SignIn session = {};

  const std::string& Id() const { return session.accountId; }

  services::Outcome<Value> Send(services::Service service, std::string_view operation, const Value& arguments) const;

  template <class R, class... A>
  services::Outcome<R> Do(const services::Operation<R(A...)>& operation, std::type_identity_t<A>... arguments) const {
    return Typed<R>(Send(services::Service::Backend, operation.name, operation.Pack(arguments...)));
  }
  template <class R, class... A>
  services::Outcome<R> Chat(const services::Operation<R(A...)>& operation, std::type_identity_t<A>... arguments) const {
    return Typed<R>(Send(services::Service::Chat, operation.name, operation.Pack(arguments...)));
  }

  // A named request; gives the envelope. A failure of the service or of the script is an exception.
  Value Ask(std::string_view name, const Value& argument) const;
  Value Ask(std::string_view name, const std::string& json = "{}") const { return Ask(name, Json(json)); }
  Value Ask(std::string_view name, const char* json) const { return Ask(name, Json(json)); }
  template <class... A>
  std::int64_t Code(std::string_view name, const A&... argument) const {
    return Number(Ask(name, argument...)["code"]);
  }
  template <class... A>
  Value Payload(std::string_view name, const A&... argument) const {
    return Ask(name, argument...)["payload"];
  }

  Value Profile() const { return Payload("GetPlayer")["profile"]; }
  std::int64_t Coins() const { return Number(Profile()["currencies"]["CM"]); }
  std::int64_t Gems() const { return Number(Profile()["currencies"]["LG"]); }
  std::vector<Value> Badges(std::string_view type) const;  // their payloads
  std::vector<Value> Mails(std::string_view type) const;

  // Starts, pays and confirms; gives the argument of "RedeemPurchase".
  Value Order(const std::string& store, const std::string& item, const std::string& currency,
              std::uint32_t quantity = 1) const;
  // The report of a match of his team 0 against team 1, with his own counts.
  Value Report(const std::string& type, int own, int other, std::string_view counts = "{}",
               const std::string& opponent = "bot") const;
  Value Play(const std::string& type, int own, int other, std::string_view counts = "{}") const {
    return Payload("MatchEnd", Report(type, own, other, counts));
  }

 private:
  template <class R>
  static services::Outcome<R> Typed(const services::Outcome<Value>& outcome) {
    if (!outcome.Ok()) return outcome.Error();
    R result{};
    EXPECT_TRUE(services::FromValue(outcome.Result(), result));
    return result;
  }
};

template <class T>
int ErrorOf(const services::Outcome<T>& outcome) {
  return outcome.Ok() ? 0 : outcome.Error().code;
}

class Served : public services::IHubLinks {
 public:
  Served();  // on a Wednesday at noon

  void Restart();
  void UseData(const std::string& file, std::string_view content);  // restarts on a copy of the data with this file
  Client Visitor() { return {this, ++m_links}; }
  Client SignIn(const std::string& device);
  Client NewPlayer(std::string_view changes = "{}");  // started once; the changes replace keys of his document
  void Edit(const Client& player, std::string_view changes);
  std::filesystem::path StateFolder() const { return options.stateFolder; }

  void Notify(services::LinkId link, services::Service, std::string_view, const Value& arguments) override {
    notices[link].push_back(arguments);
  }

  base::ManualClock clock{Wednesday + 12 * base::HourMs};
  TemporaryFolder folder;
  services::ServiceOptions options;
  std::vector<std::string> houseBots;  // who was called to lone players
  std::map<services::LinkId, std::vector<Value>> notices;
  std::unique_ptr<services::IBackend> backend;

 private:
  services::LinkId m_links = 0;
};

}  // namespace server
