/*
 * Supplies the defaults for a game whose builders override nothing: a plain card template, a
 * Photon session, a random bot, the SDK's tutorial steps and an alias derived from the account.
 */
#include "sdk/core/core_builders.h"

#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/match/match_bot.h"
#include "sdk/match/online_session.h"
#include "sdk/tutorial/sdk_steps.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

std::unique_ptr<CardTemplate> CoreBuilders::CreateCardTemplate(const CardGameData& dataObject, std::int32_t level) {
  return std::make_unique<CardTemplate>(dataObject, level);
}

std::unique_ptr<PhotonOnlineSession> CoreBuilders::CreateOnlineMatchSession(Core& core) {
  return std::make_unique<PhotonOnlineSession>(core);
}

std::unique_ptr<BaseMatchBot> CoreBuilders::CreateMatchBot(Core& core, const BotData&) {
  return std::make_unique<RandomBot>(core, RandomBot::GetDefaultBotData());
}

std::unique_ptr<BaseMatchBot> CoreBuilders::CreateMatchBot(Core& core, const MatchSetup&) {
  // The qualified name bypasses virtual dispatch, so a game's override of the BotData overload is
  // not used here.
  return CoreBuilders::CreateMatchBot(core, RandomBot::GetDefaultBotData());
}

std::vector<DefaultStepBuilder> CoreBuilders::TutorialStepBuilders() { return SdkTutorialStepBuilders(); }

std::string CoreBuilders::GetDefaultAlias() const { return fmt::format("Player {}", DefaultAliasNumber()); }

// Needs a core with a user. The remainder is taken before abs, so the result stays within 10000 to
// 99999: a hash of -123456 leaves -33456 and gives 43456.
std::int32_t CoreBuilders::DefaultAliasNumber() {
  auto hash = static_cast<std::int32_t>(base::HashOf(Core::Instance()->User()->PlayFabId()));
  return 10000 + std::abs(hash % 90000);
}

void CoreBuilders::InternalSetupGameStateBuilder(GameStateBuilder& builder) {
  SetupGameStateBuilder(builder);
  SetupGameStateBuilderEvent.Raise(builder);
}

}  // namespace Kalvon::SDK
