#pragma once
// The client's vocabulary (ids, enumerations, counts, spans) as texts in the player's language. A key without a
// translation is shown as it is.

#include <cstdint>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "client/ui/text/loc_keys.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::SDK {
class CoreStore;
class CoreStoreItem;
struct EventStepConditionDefinition;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

enum class ECardSort : std::int32_t { Name, Rarity, EnergyCost, Level, Stadium, Position, RarityDesc };

namespace ZarnLoc {

enum class ECategory { Default, Title };

std::string GetTranslationOrDefault(std::string_view key);
// Fills {[NAME]}; the parameter kPluralKey chooses the plural form.
std::string GetTranslationWithParameter(std::string_view key, std::string_view param, std::string_view paramValue);
std::string GetTranslationWithParameter(std::string_view key, std::string_view param, std::int64_t paramValue);
std::string GetTranslationWithParameters(std::string_view key, const std::map<std::string, std::string>& parameters);
// "Coin" for one and "Coins" for more, by the id of a currency; for "cards" too.
std::string GetAmountName(std::string_view key, std::int64_t amount);
// Fills {0}, {1} …
std::string Format(std::string_view key, std::initializer_list<std::string> arguments);

// Matchmaking, main menu and chests.
std::string GetWaitingForOpponentLoc();
std::string GetSearchingOpponentLoc();
std::string GetSearchingLoc();
std::string GetFindingOpponentLoc();
std::string GetLoadingOpponentLoc();
std::string GetEstimatedTimeLoc();
std::string GetOpponentFoundLoc();
std::string GetGameStartingLoc();
std::string GetLocalizePleaseWaitMessage();
std::string GetChestInstruction();
std::string GetChestRemainingTimeMsg(std::string_view remainingTime);
std::string GetStadiumName(int stadiumId);
std::string GetStadiumIDName(int stadiumId);

// In the match. A value without a text is a warning, here and below.
std::string GetPlayPhaseMessage(PlayPhaseMessage message);
std::string GetScoreMessage(StopPlayType type);
std::string GetPlayType(PlayType playType);
std::string GetRemainingMatchesText(int remainingMatches);

// Cards, deck and tooltips.
std::string GetRarity(std::string_view rarityId);
std::string GetCardRarityLabelLoc(std::string_view rarity);        // "Rare card"; empty for other than the four
std::string GetCardRarityLoc(std::string_view key, int quantity);  // "Rare cards"
std::string GetLevel(int level, bool nextLevel = false);
std::string GetFound(int amount, int totalAmount);
std::string GetCategory(ZarnCardCategory category, ECategory type = ECategory::Default);
std::string GetSort(ECardSort sort);
std::string GetRole(ZarnPosition role);
std::string GetRoleDescription(ZarnPosition role);
std::string GetArchetype(std::string_view archetypeId);
std::string GetArchetypeDescription(std::string_view archetypeId);  // a key, not a text
std::string GetSkillLocalization(UnitAttributeEnum attribute);      // a key too; empty for what is no skill
std::optional<std::string> LocalizedSkillContainFilter(std::string_view skillName);  // when it names a skill
std::string GetSpecialAbilityDescription(std::string_view specialAbilityId);
std::string GetTooltipTitle(std::string_view key);
std::string GetTooltipDescription(std::string_view key);
std::string GetDeckSlotLockedMessage(int level);

// Store, offers and rewards.
std::string GetStoreItemName(const SDK::CoreStoreItem& item, int quantity = 1);
std::string GetStoreItemDescription(const SDK::CoreStoreItem& item);
std::string GetStoreLoc(std::string_view loc);
std::string GetRemainingTime(std::int64_t remainingMs);  // "Ends in 2d 30m "; "Ending soon" below a minute
std::string GetOfferRemainingTime(const SDK::CoreStore& coreStore);
std::string GetDailyDealLockedMessage(int level);
std::string GetChestDisplayName(std::string_view chestId);
std::string GetRewardTitle();

// Events.
std::string GetEventName(std::string_view eventId);
std::string GetEventDescription(std::string_view eventId);
std::string GetEventLongDescription(std::string_view eventId);
std::string GetEventRemainingTime(std::string_view remainingTime, std::string_view locKey = {});
std::string GetEventComingSoon(std::string_view remainingTime, std::string_view locKey = {});
std::string GetEventInstruction(std::string_view instructionId);
std::string GetEventInstructionTitle(std::string_view instructionId);
std::string GetEventCompletedMessage();
std::string GetEventWinContainerText();
std::string GetEventChestRewardMessage(std::string_view eventId);
std::string GetEventStepCondition(const SDK::EventStepConditionDefinition& stepCondition);
std::string GetEventReward(std::string_view assetId);
std::string GetEventStepDescription(std::string_view eventId, std::string_view eventStepIndex);
std::string GetEventStepWarning(std::string_view stepConditionId);  // the general one when it has none of its own
std::string GetEventWinCounter(std::string_view currentStep, std::string_view totalSteps);

// Everything else.
std::string GetError(std::string_view errorId);
std::string GetLocalizeCountryName(std::string_view countryName);
std::string GetCountryNameKey(std::string_view countryName);
std::string GetDivisionName(int id);
std::string GetDailyChallengeTitle(std::string_view id);
std::string GetDailyChallengeDescription(std::string_view id);

}  // namespace ZarnLoc
}  // namespace Kalvon::ZarnVorda
