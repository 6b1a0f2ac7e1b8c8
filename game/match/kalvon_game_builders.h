#pragma once
// Makes for the SDK whatever belongs to the football game. An app with screens derives from it for its states.

#include "sdk/core/core_builders.h"

namespace Kalvon::ZarnVorda {

class TutorialRulesFeed;
class TutorialStarter;
struct ZarnCustomGameData;

class KalvonGameBuilders : public SDK::CoreBuilders {
 public:
  KalvonGameBuilders();
  ~KalvonGameBuilders() override;

  static KalvonGameBuilders& Of(const SDK::Core& core);
  ZarnCustomGameData& CustomGameData() const;  // an exception before the end of start-up

  std::unique_ptr<SDK::MatchController> CreateMatchController(SDK::Core& core) override;
  std::shared_ptr<SDK::MatchReplay> CreateMatchReplay() override;
  std::shared_ptr<SDK::MatchSnapshot> CreateMatchSnapshot() override;
  std::vector<SDK::MatchTestDefinition> GetMatchTestDefinitions() override { return {}; }
  std::unique_ptr<SDK::CardTemplate> CreateCardTemplate(const SDK::CardGameData& dataObject,
                                                        std::int32_t level) override;
  std::vector<SDK::DefaultStepBuilder> TutorialStepBuilders() override;

  // Both throw for game data that name no such bot.
  std::unique_ptr<SDK::BaseMatchBot> CreateMatchBot(SDK::Core& core, const SDK::BotData& botData) override;
  std::unique_ptr<SDK::BaseMatchBot> CreateMatchBot(SDK::Core& core, const SDK::MatchSetup& matchType) override;

  std::uint8_t GetSubDecksInDeck() const override { return 2; }
  std::string GetSubDeckName(int index) const override;
  std::string GetDefaultAlias() const override;

  void CoreInitializedCustomization(SDK::Core& core) override;

 protected:
  void SetupGameStateBuilder(SDK::GameStateBuilder& builder) override;

 private:
  std::unique_ptr<ZarnCustomGameData> m_customGameData;
  std::unique_ptr<TutorialStarter> m_tutorialStarter;
  std::unique_ptr<TutorialRulesFeed> m_tutorialRules;
};

}  // namespace Kalvon::ZarnVorda
