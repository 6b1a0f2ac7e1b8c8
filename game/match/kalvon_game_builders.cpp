/*
 * Supplies the SDK with the football game's own states, match controller, cards, bots and tutorial
 * steps. CoreInitializedCustomization makes the parts that need a started core, among them the
 * custom game data that the room data builder and the match code later fetch through
 * CustomGameData. A bot is made in one of two ways: from bot data already chosen, or from a match
 * setup, for which a bot is first chosen by the player's level.
 */
#include "game/match/kalvon_game_builders.h"

#include "game/match/game_states.h"
#include "game/match/kalvon_game_match.h"
#include "game/match/match_bots.h"
#include "game/match/zarn_room_user_data.h"
#include "game/tutorial/game_steps.h"
#include "game/tutorial/tutorial_rules_feed.h"
#include "game/tutorial/tutorial_starter.h"
#include "platform/base/chance.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_builder.h"
#include "sdk/gamedata/custom_game_data.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/tutorial/step_builder.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"
#include "sim/host/recordings.h"

namespace Kalvon::ZarnVorda {
namespace {

// Both ends of the range count. A bound that TryGetInt leaves unset stays 0, so a minimum of 3
// without a maximum fits no level.
bool TrainsPlayersOfLevel(const SDK::BotData& bot, std::int32_t level) {
  bool trains = false;
  base::TryGetBool(bot.sourceData, "useOnTraining", trains);
  if (!trains) return false;
  std::int32_t lowest = 0, highest = 0;
  base::TryGetInt(bot.sourceData, "userLevelMin", lowest);
  base::TryGetInt(bot.sourceData, "userLevelMax", highest);
  return lowest <= level && level <= highest;
}

// A botOverride goes before level and useOnTraining, and an unknown one throws instead of falling
// back to another bot. The result refers into the bots' data and must not outlive them.
const SDK::BotData& ChooseTrainingBot(const SDK::BotsGameData& bots, const SDK::MatchSetup& setup, std::int32_t level) {
  const std::string wanted = setup.sourceData["botOverride"].As<std::string>().value_or("");
  if (!wanted.empty()) {
    if (const SDK::BotData* bot = bots.data.Find(wanted)) return *bot;
    throw std::runtime_error("Unknown bot data name: " + wanted);
  }
  // The fallback at the end dereferences begin(), so there has to be at least one bot.
  if (bots.data.begin() == bots.data.end()) throw std::runtime_error("No bots are defined!");

  std::vector<const SDK::BotData*> candidates;
  for (const SDK::BotData& bot : bots.data) {
    if (TrainsPlayersOfLevel(bot, level)) candidates.push_back(&bot);
  }
  // With three candidates a draw of 7 takes index 7 % 3 = 1, the second. The test for none comes
  // first, since a remainder by 0 is undefined.
  return candidates.empty() ? *bots.data.begin() : *candidates[base::Chance{}() % candidates.size()];
}

}  // namespace

// Constructor and destructor stand here because the header only declares the types that its
// unique_ptr members own, and deleting those needs the full types.
KalvonGameBuilders::KalvonGameBuilders() = default;
KalvonGameBuilders::~KalvonGameBuilders() = default;

// Throws std::bad_cast if the core runs with builders of another kind.
KalvonGameBuilders& KalvonGameBuilders::Of(const SDK::Core& core) {
  return dynamic_cast<KalvonGameBuilders&>(core.Builders());
}

ZarnCustomGameData& KalvonGameBuilders::CustomGameData() const {
  if (!m_customGameData) throw std::logic_error("The game's own data are not loaded yet");
  return *m_customGameData;
}

void KalvonGameBuilders::CoreInitializedCustomization(SDK::Core& core) {
  m_tutorialStarter = std::make_unique<ZarnTutorialStarter>();
  m_tutorialStarter->Initialize(core);
  m_tutorialRules = std::make_unique<TutorialRulesFeed>(core);
  m_customGameData = std::make_unique<ZarnCustomGameData>(core.GameData()->sourceData);
  // The lambda holds a bare pointer to these builders, so they must live as long as the core may
  // call it.
  core.RoomUserCustomDataBuilder = [this] { return std::make_unique<ZarnRoomUserData>(CustomGameData().favoriteTeam); };
}

void KalvonGameBuilders::SetupGameStateBuilder(SDK::GameStateBuilder& builder) {
  builder.RegisterBuilder<SDK::MenuState>([](SDK::Core& core) { return std::make_unique<ZarnMenuState>(core); });
  builder.RegisterBuilder<SDK::MatchGameState>(
      [](SDK::Core& core) { return std::make_unique<ZarnMatchGameState>(core); });
}

// The game's own steps go after the SDK's.
std::vector<SDK::DefaultStepBuilder> KalvonGameBuilders::TutorialStepBuilders() {
  StepBuilders builders = CoreBuilders::TutorialStepBuilders();
  std::ranges::move(GameTutorialStepBuilders(), std::back_inserter(builders));
  return builders;
}

// ---- Matches

std::unique_ptr<SDK::MatchController> KalvonGameBuilders::CreateMatchController(SDK::Core& core) {
  return std::make_unique<KalvonGameMatch>(core);
}

std::shared_ptr<SDK::MatchReplay> KalvonGameBuilders::CreateMatchReplay() {
  return std::make_shared<QuantumMatchReplay>();
}

std::shared_ptr<SDK::MatchSnapshot> KalvonGameBuilders::CreateMatchSnapshot() {
  return std::make_shared<QuantumMatchSnapshot>();
}

std::unique_ptr<SDK::BaseMatchBot> KalvonGameBuilders::CreateMatchBot(SDK::Core& core, const SDK::BotData& botData) {
  // The names are compared exactly, including case.
  if (botData.botClassName == "BasicBot") return std::make_unique<BasicMatchBot>(core, botData);
  if (botData.botClassName == "FTUEBot") return std::make_unique<FTUEBot>(core, botData);
  throw std::runtime_error("Unhandled bot class: " + botData.botClassName);
}

std::unique_ptr<SDK::BaseMatchBot> KalvonGameBuilders::CreateMatchBot(SDK::Core& core,
                                                                      const SDK::MatchSetup& matchType) {
  return CreateMatchBot(core, ChooseTrainingBot(core.GameData()->bots, matchType, core.User()->ExperienceLevel()));
}

// ---- Cards and players

std::unique_ptr<SDK::CardTemplate> KalvonGameBuilders::CreateCardTemplate(const SDK::CardGameData& dataObject,
                                                                          std::int32_t level) {
  // No core is passed in here, so the game data come from the global one, which must exist by now.
  return std::make_unique<ZarnCardTemplate>(dataObject, level, *SDK::Core::Instance()->GameData());
}

// Names exist for the two indexes that GetSubDecksInDeck allows; another index is logged but does
// not throw.
std::string KalvonGameBuilders::GetSubDeckName(int index) const {
  if (index == 0) return "defense";
  if (index == 1) return "offense";
  base::Logger::LogError("Unknown subdeck index: {}", index);
  return "unknown";
}

std::string KalvonGameBuilders::GetDefaultAlias() const { return fmt::format("Zarn fan {}", DefaultAliasNumber()); }

}  // namespace Kalvon::ZarnVorda
