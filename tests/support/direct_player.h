#pragma once
// How another player is made: he signs in on services of his own, which share the test's hub.

#include "platform/base/folders.h"
#include "platform/base/json_tools.h"
#include "platform/services/backend.h"
#include "platform/services/services.h"
#include "support/other_player.h"

template <class T>
T Required(services::Outcome<T> outcome) {
  if (!outcome.Ok()) throw std::runtime_error(outcome.Error().Report());
  return std::move(outcome.Result());
}

// The game lends its clock and its Await.
template <class Game>
class DirectPlayer : public OtherPlayer {
 public:
  DirectPlayer(Game& game, const services::ServiceOptions& options)
      : m_game(game), m_services(Required(services::OpenServices(options))) {
    m_signIn =
        Required(game.Await(m_services->Accounts().SignInWithCustomId(base::DeviceId(options.profileFolder), true)));
    Request("InitPlayer", base::Value::Map());
  }

  const std::string& Id() const override { return m_signIn.accountId; }
  services::Services& Services() override { return *m_services; }

  // A name is a function's or a script's.
  base::Value Request(const std::string& name, base::Value argument) override {
    services::IFunctions& functions = m_services->Functions();
    auto result = Required(m_game.Await(functions.ExecuteFunction(m_signIn.entity, name, argument, false)));
    if (result.error && result.error->error == "UnknownRequest") {
      result = Required(m_game.Await(functions.ExecuteScript(name, argument, false)));
    }
    if (result.error) throw std::runtime_error(name + ": " + result.error->error);
    return base::DeserializeDictionary(result.returnText);
  }

 private:
  Game& m_game;
  std::unique_ptr<services::Services> m_services;
  services::SignIn m_signIn;
};
