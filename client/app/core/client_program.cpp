/*
 * Keeps the one client object behind a global pointer, opens the services on first demand and
 * answers questions about the main menu from the app core.
 */
#include "client/app/core/client_program.h"

#include "client/app/core/app_core.h"
#include "client/app/services/service_dialog.h"
#include "client/devtools/debug_config.h"
#include "game/start/app_start.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {

static ClientProgram* g_program = nullptr;

ClientProgram::ClientProgram(services::ServiceOptions options, ProgramChoices given)
    : choices(std::move(given)), m_options(std::move(options)) {
  // Thrown before the pointer is touched, so a refused second client leaves the first in place.
  if (g_program) throw std::logic_error("There is a client already");
  g_program = this;
  m_options.ask = AskInDialog;
}

ClientProgram::~ClientProgram() {
  // The pointer is cleared last, so Get still works while the core goes down. The services are a
  // member and end only after this body.
  EndLifetime();
  core.reset();
  config.reset();
  ZarnConfig::Clear();
  g_program = nullptr;
}

ClientProgram& ClientProgram::Get() {
  if (!g_program) throw std::logic_error("This program has not set up a client");
  return *g_program;
}

services::Services& ClientProgram::Services() {
  if (!m_services) {
    m_services = OpenServicesOrThrow(m_options);
    if (!m_options.newPlayerFile.empty() && !m_services->HostedHub()) {
      Logger::LogError("Another program that runs keeps the accounts, so no new one begins with {}",
                       m_options.newPlayerFile.string());
    }
  }
  return *m_services;
}

bool ClientProgram::GameInitFinished() const {
  // Without an app core the answer is false, as the instance is asked for only once it is known to
  // exist.
  return UnityCore::HasInstance() && UnityCore::Instance()->MainMenuLoadedOnce();
}

bool ClientProgram::LoadingMainMenu() const {
  return UnityCore::HasInstance() && UnityCore::Instance()->MainMenuBeingLoaded();
}

}  // namespace Kalvon::ZarnVorda
