#pragma once
// What the program lends the client, and what outlives a game reset: the services, and the core while it shuts down.
// There is one, made before the engine and destroyed after it.

#include <optional>

#include "platform/services/service_options.h"
#include "sdk/core/core_config.h"
#include "sdk/core/game_loader.h"

namespace services {
class Services;
}

namespace Kalvon::ZarnVorda {

// Over the settings of the first scene.
struct ProgramChoices {
  bool offline = false;
  std::string configTag = {};
  std::string deviceId = {};  // signs in as another device
};

class ClientProgram : public base::Lifetime, public SDK::IGameLoader {
 public:
  ClientProgram(services::ServiceOptions options, ProgramChoices choices);
  ~ClientProgram() override;
  static ClientProgram& Get();  // throws when there is none

  services::Services& Services();  // opened at the first call, and so on the engine's clock; throws when they cannot be

  bool GameInitFinished() const override;
  bool LoadingMainMenu() const override;

  ProgramChoices choices;                 // read when the start-up road begins
  std::optional<SDK::CoreConfig> config;  // until a core takes it
  std::shared_ptr<SDK::Core> core;
  std::int64_t tickCount = 0;
  bool initOnStart = true;    // the app core starts by itself
  bool startsByHand = false;  // nor does the first scene start it: for tools and fixtures
  std::string toolScene;      // a developers' scene that the start opens
  bool resetting = false;
  std::string unreadableGame;  // the file of a saved game that had to be set aside; until the player has been told
  bool popupsComeByThemselves = true;  // off for a script that is about something else

 private:
  services::ServiceOptions m_options;
  std::unique_ptr<services::Services> m_services;
};

}  // namespace Kalvon::ZarnVorda
