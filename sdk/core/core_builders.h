#pragma once
// Makes everything whose class belongs to the game, which derives its own builders from these.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"

namespace Kalvon::SDK {

class BaseMatchBot;
class BaseMatchTest;
class CardTemplate;
class Core;
class GameStateBuilder;
class MatchController;
class MatchReplay;
class MatchSnapshot;
class PhotonOnlineSession;
struct BotData;
struct CardGameData;
struct DefaultStepBuilder;
struct MatchSetup;

struct MatchTestDefinition {
  std::string name;
  std::function<std::unique_ptr<BaseMatchTest>(Core&, std::string name)> create;
};

class CoreBuilders {
 public:
  virtual ~CoreBuilders() = default;

  virtual std::unique_ptr<MatchController> CreateMatchController(Core& core) = 0;
  virtual std::shared_ptr<MatchReplay> CreateMatchReplay() = 0;
  virtual std::shared_ptr<MatchSnapshot> CreateMatchSnapshot() = 0;
  virtual std::vector<MatchTestDefinition> GetMatchTestDefinitions() = 0;

  virtual std::unique_ptr<CardTemplate> CreateCardTemplate(const CardGameData& dataObject, std::int32_t level);
  virtual std::unique_ptr<PhotonOnlineSession> CreateOnlineMatchSession(Core& core);
  virtual std::unique_ptr<BaseMatchBot> CreateMatchBot(Core& core, const BotData& botData);  // a random one by default
  virtual std::unique_ptr<BaseMatchBot> CreateMatchBot(Core& core, const MatchSetup& matchType);
  virtual std::vector<DefaultStepBuilder> TutorialStepBuilders();

  virtual std::uint8_t GetSubDecksInDeck() const { return 1; }
  virtual std::string GetSubDeckName(int /*index*/) const { return "default"; }
  virtual std::string GetDefaultAlias() const;  // "Player 12345", always the same for one account

  // What "testbots" runs. Empty in a program without the developer tools.
  std::function<base::Task<bool>(Core&, std::string configName, std::string outputFolder)> RunBotsMatch;

  // Near the end of start-up.
  virtual void CoreInitializedCustomization(Core&) {}

  // At its beginning: first the game's builders register their states and views, then the subscribers.
  void InternalSetupGameStateBuilder(GameStateBuilder& builder);
  base::Event<GameStateBuilder&> SetupGameStateBuilderEvent;

 protected:
  static std::int32_t DefaultAliasNumber();  // five digits
  virtual void SetupGameStateBuilder(GameStateBuilder&) {}
};

}  // namespace Kalvon::SDK
