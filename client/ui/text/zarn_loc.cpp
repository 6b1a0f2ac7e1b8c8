/*
 * Turns game values, ids and numbers into text for the player. Functions build a key from
 * constants, an id or a table; plain lookups end in GetTranslationOrDefault, which asks the app
 * core, while texts with named parameters go through Localization::Find and Fill, and positional
 * ones through Format. The tables map enumerators and ids to keys, and TranslatedValue logs enum
 * values that its table lacks. A few functions return a key instead of a text, so check which one
 * you have before showing the result.
 */
#include "client/ui/text/zarn_loc.h"

#include "client/app/core/app_core.h"
#include "platform/base/date_time.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/events.h"
#include "sdk/store/core_store.h"

namespace Kalvon::ZarnVorda::ZarnLoc {
namespace {

using engine::Localization;
using std::string;
using std::string_view;

// One table row: the value to look for and its key, or a piece of one.
template <class E>
using KeyOf = std::pair<E, string_view>;

// Rows are found by value, so their order is free. An interception shares the first-down text with
// Down1, and "forthDown" is spelled as the key has it.
constexpr KeyOf<PlayPhaseMessage> kPhaseKeys[] = {
    {PlayPhaseMessage::Kickoff, kKickOffKey},
    {PlayPhaseMessage::Down1, "InGame/inGame_firstDown"},
    {PlayPhaseMessage::Intercepted, "InGame/inGame_firstDown"},
    {PlayPhaseMessage::Down2, "InGame/inGame_secondDown"},
    {PlayPhaseMessage::Down3, "InGame/inGame_thirdDown"},
    {PlayPhaseMessage::Down4, "InGame/inGame_forthDown"},
    {PlayPhaseMessage::Punt, kPuntKey},
    {PlayPhaseMessage::Kick, "InGame/inGame_fieldGoalAttempt"},
    {PlayPhaseMessage::TurnOver, "InGame/inGame_turnOverOnDowns"},
    {PlayPhaseMessage::Touchback, "InGame/inGame_touchback"},
    {PlayPhaseMessage::HalfTime, "InGame/inGame_halftime"},
};
constexpr KeyOf<StopPlayType> kScoreKeys[] = {
    {StopPlayType::Touchdown, "InGame/inGame_touchdown"},
    {StopPlayType::Safety, "InGame/inGame_safety"},
    {StopPlayType::FieldGoal, "InGame/inGame_fieldGoal"},
};
constexpr KeyOf<PlayType> kPlayTypeKeys[] = {{PlayType::Pass, kPassKey}, {PlayType::Run, kRunKey}};
// Keys without a category; GetCategory may extend them with " Lineup".
constexpr KeyOf<ZarnCardCategory> kCategoryKeys[] = {{ZarnCardCategory::Defense, "Defensive"},
                                                     {ZarnCardCategory::Offense, "Offensive"}};
constexpr KeyOf<ECardSort> kSortKeys[] = {
    {ECardSort::Name, "Deck/sort_name"},
    {ECardSort::Rarity, "Deck/sort_rarity"},
    {ECardSort::EnergyCost, "Deck/sort_energy"},
    {ECardSort::Level, "Deck/sort_level"},
    {ECardSort::Stadium, "Deck/sort_stadium"},
    {ECardSort::Position, "Deck/sort_position"},
    {ECardSort::RarityDesc, "Deck/sort_rarity_desc"},
};
// Each key also needs a partner ending in "_full", such as "Positions/qb_full", for
// GetRoleDescription.
constexpr KeyOf<ZarnPosition> kRoleKeys[] = {
    {ZarnPosition::DCornerback, "Positions/cb"},       {ZarnPosition::DLine, "Positions/dl"},
    {ZarnPosition::DMiddleLinebacker, "Positions/lb"}, {ZarnPosition::DSafety, "Positions/s"},
    {ZarnPosition::OQuarterback, "Positions/qb"},      {ZarnPosition::ORunningBack, "Positions/rb"},
    {ZarnPosition::OWideReceiver, "Positions/wr"},     {ZarnPosition::OLine, "Positions/ol"},
};
// Compared as exact strings, so "common" in lower case finds nothing.
constexpr KeyOf<string_view> kRarityLabelKeys[] = {{"Common", kCardRarityCommon},
                                                   {"Rare", kCardRarityRare},
                                                   {"Epic", kCardRarityEpic},
                                                   {"Legendary", kCardRarityLegendary}};
// The second column is the middle of a key: "QuarterbackRunner" leads to
// "ArchetypeInfo/QBRunnerDescription". Its spellings, "DLPashRusher" included, are part of those
// keys.
constexpr KeyOf<string_view> kArchetypeTerms[] = {
    {"CornerbackBallHawk", "CBBallHawk"},
    {"CornerbackNextToMenExpert", "CBManToMan"},
    {"CornerbackVersatile", "CBVersatile"},
    {"DefensiveLinePassRusher", "DLPashRusher"},
    {"DefensiveLineRunStopper", "DLRunStopper"},
    {"LinebackerPassRusher", "LBPassRusher"},
    {"LinebackerRunStopper", "LBRunStopper"},
    {"LinebackerZoneDefender", "LBZoneDefender"},
    {"OffensiveLinePassProtector", "OLPassProtector"},
    {"OffensiveLineRunBlocker", "OLRunBlocker"},
    {"QuarterbackEscapeArtist", "QBEscapeArtist"},
    {"QuarterbackPocketPasser", "QBPocketPasser"},
    {"QuarterbackRunner", "QBRunner"},
    {"RunningBackAllPurpose", "RBAllPurpose"},
    {"RunningBackPowerRunner", "RBPowerRunner"},
    {"RunningBackSatelliteBack", "RBSatelliteBack"},
    {"SafetyFreeSafety", "SFreeSafety"},
    {"SafetyPassRusher", "SPassRusher"},
    {"SafetyStrongSafety", "SStrongSafety"},
    {"WideReceiverAllPurpose", "WRAllPurpose"},
    {"WideReceiverDeepReceiver", "WRDeep"},
    {"WideReceiverPossessionReceiver", "WRPossession"},
};
// In the order of UnitAttributeEnum.
constexpr string_view kSkillKeys[] = {kSpeed,          kStamina,        kPower,        kPassSkill,    kCatchSkill,
                                      kInterceptSkill, kDeceptionSkill, kInsightSkill, kAgilitySkill, kStrengthSkill};
// Handed to the lookup like a key, not returned directly.
constexpr string_view kNothingToShow = "--";

// Copies the parts into a new string, so they may be temporaries that end with the calling
// expression.
string Joined(std::initializer_list<string_view> parts) {
  string key;
  for (string_view part : parts) key += part;
  return key;
}

string Translated(std::initializer_list<string_view> keyParts) { return GetTranslationOrDefault(Joined(keyParts)); }

// Searches from the front and returns an empty view if the value has no row. The view points at
// constant text and outlives the call.
template <class E, std::size_t N>
string_view KeyIn(const KeyOf<E> (&keys)[N], E value) {
  auto found = std::ranges::find(keys, value, &KeyOf<E>::first);
  return found == std::end(keys) ? "" : found->second;
}

// The suffix is added to the key, not to the translated text. For a value without a row, otherwise
// names a key to translate instead.
template <class E, std::size_t N>
string TranslatedValue(const KeyOf<E> (&keys)[N], E value, string_view kind, string_view suffix = {},
                       string_view otherwise = {}) {
  if (const string_view key = KeyIn(keys, value); !key.empty()) return Translated({key, suffix});
  // A number outside the enumerators can have no name; the warning then shows the number itself.
  const string_view name = base::NameOf(value);
  Logger::LogWarning("ZarnLoc - {} not being handled: {}", kind,
                     name.empty() ? std::to_string(static_cast<int>(value)) : string(name));
  // Without a substitute key the result is empty and no lookup is made.
  return otherwise.empty() ? "" : GetTranslationOrDefault(otherwise);
}

// An item may bring its own key in its custom data. A missing entry, or one that isn't a string,
// gives an empty result, which callers take as "use the core's text".
string OwnStoreKey(const SDK::CoreStoreItem& item) {
  const base::Value& key = item.CustomData()["locKey"];
  return key.As<string>().value_or("");
}

}  // namespace

// The common exit for plain lookups. The warning depends on kLogMissingTranslations and on an
// empty text; the result is the same either way.
string GetTranslationOrDefault(string_view key) {
  string text = UnityCore::GetTranslationOrDefault(key);
  if (text.empty() && kLogMissingTranslations) Logger::LogWarning("ZarnLoc - Translation not found for key: {}", key);
  return text;
}

// Find tells a missing text from a present one. If it is missing, the ordinary lookup answers and
// the parameters are not filled in.
string GetTranslationWithParameters(string_view key, const std::map<string, string>& parameters) {
  std::optional<string> text = Localization::Find(key);
  return text ? Localization::Fill(std::move(*text), parameters) : GetTranslationOrDefault(key);
}

string GetTranslationWithParameter(string_view key, string_view param, string_view paramValue) {
  return GetTranslationWithParameters(key, {{string(param), string(paramValue)}});
}

string GetTranslationWithParameter(string_view key, string_view param, std::int64_t paramValue) {
  return GetTranslationWithParameter(key, param, std::to_string(paramValue));
}

// Looks under "Amount/" first and hands the amount over as PLURAL. The fallback uses the bare key
// and leaves the amount out.
string GetAmountName(string_view key, std::int64_t amount) {
  std::optional<string> forms = Localization::Find(Joined({"Amount/", key}));
  return forms ? Localization::Fill(std::move(*forms), {{kPluralKey, std::to_string(amount)}})
               : GetTranslationOrDefault(key);
}

// Arguments are matched by position, so their order is part of the agreement with the translated
// text.
string Format(string_view key, std::initializer_list<string> arguments) {
  return engine::Format(GetTranslationOrDefault(key), arguments);
}

string GetWaitingForOpponentLoc() { return GetTranslationOrDefault(kWaitingForOpponentKey); }
string GetSearchingOpponentLoc() { return GetTranslationOrDefault(kSearchingOpponentKey); }
string GetSearchingLoc() { return GetTranslationOrDefault(kSearchingKey); }
string GetFindingOpponentLoc() { return GetTranslationOrDefault(kFindingOpponentKey); }
string GetLoadingOpponentLoc() { return GetTranslationOrDefault(kLoadingKey); }
string GetEstimatedTimeLoc() { return GetTranslationOrDefault(kEstimatedTimeFoundKey); }
string GetOpponentFoundLoc() { return GetTranslationOrDefault(kOpponentFoundKey); }
string GetGameStartingLoc() { return GetTranslationOrDefault(kGameStartingKey); }
string GetLocalizePleaseWaitMessage() { return GetTranslationOrDefault("pleaseWait"); }
string GetChestInstruction() { return Translated({kMainMenuCategory, kChestInstruction}); }

// The time arrives as finished text; "RemainingTime" is the parameter name that the translation
// has to use.
string GetChestRemainingTimeMsg(string_view remainingTime) {
  return GetTranslationWithParameter(Joined({kMainMenuCategory, kChestRemainingTimeMessage}), "RemainingTime",
                                     remainingTime);
}

// The number goes into the key, not into the text: stadium 3 looks up
// "MainMenu/stadiumProgression_Stadium3_name".
string GetStadiumName(int stadiumId) { return Translated({kMainMenuCategory, fmt::format(kStadiumName, stadiumId)}); }
string GetStadiumIDName(int stadiumId) {
  return Translated({kMainMenuCategory, fmt::format(kStadiumIDName, stadiumId)});
}

string GetPlayPhaseMessage(PlayPhaseMessage message) {
  return TranslatedValue(kPhaseKeys, message, "PlayPhaseMessage");
}
string GetScoreMessage(StopPlayType type) { return TranslatedValue(kScoreKeys, type, "StopPlayType"); }
string GetPlayType(PlayType playType) { return TranslatedValue(kPlayTypeKeys, playType, "PlayType"); }

// None left, one left and several left are separate texts. The first takes no parameter, and a
// number below zero would get the plural text.
string GetRemainingMatchesText(int remainingMatches) {
  if (remainingMatches == 0) return GetTranslationOrDefault("InGame/rematch_noMoreRematchesLeft");
  return GetTranslationWithParameter(
      remainingMatches == 1 ? "InGame/rematch_singleRematchLeft" : "InGame/rematch_multipleRematchesLeft",
      "RemainingMatches", remainingMatches);
}

string GetRarity(string_view rarityId) { return Translated({kRarity, rarityId}); }

// Unlike GetRarity, which appends whatever id it gets, this accepts the four rarities of the table
// and returns an empty text for others, without a warning.
string GetCardRarityLabelLoc(string_view rarity) {
  const string_view key = KeyIn(kRarityLabelKeys, rarity);
  return key.empty() ? "" : GetTranslationOrDefault(key);
}

// Uses texts such as "Rarity/Epic_tmp". If there is none, an empty string is filled instead, and
// the ordinary lookup is not tried.
string GetCardRarityLoc(string_view key, int quantity) {
  return Localization::Fill(Localization::Find(Joined({kRarity, key, "_tmp"})).value_or(""),
                            {{kPluralKey, std::to_string(quantity)}});
}

string GetLevel(int level, bool nextLevel) {
  return Format(nextLevel ? "next_level_param" : "level_param", {std::to_string(level)});
}

// The number found comes first, the total second.
string GetFound(int amount, int totalAmount) {
  return Format("Deck/title_found", {std::to_string(amount), std::to_string(totalAmount)});
}

// For a title the whole of "Offensive Lineup" is one key; the two words aren't translated
// separately.
string GetCategory(ZarnCardCategory category, ECategory type) {
  return TranslatedValue(kCategoryKeys, category, "Category", type == ECategory::Title ? " Lineup" : "");
}

string GetSort(ECardSort sort) { return TranslatedValue(kSortKeys, sort, "CardSort"); }
// A role without a row gives the text for "--" rather than an empty one.
string GetRole(ZarnPosition role) { return TranslatedValue(kRoleKeys, role, "Position", "", kNothingToShow); }
string GetRoleDescription(ZarnPosition role) {
  return TranslatedValue(kRoleKeys, role, "Position", "_full", kNothingToShow);
}
string GetArchetype(string_view archetypeId) { return Translated({"Positions/", archetypeId}); }

// Returns the key for a known archetype, still to be translated, but the looked-up "--" for an
// unknown one.
string GetArchetypeDescription(string_view archetypeId) {
  const string_view term = KeyIn(kArchetypeTerms, archetypeId);
  return term.empty() ? GetTranslationOrDefault(kNothingToShow) : Joined({"ArchetypeInfo/", term, "Description"});
}

// Returns a key, not its translation, for the ten attributes that have one.
string GetSkillLocalization(UnitAttributeEnum attribute) {
  // The conversion to an unsigned index also sends negative values past the end of the table.
  if (const auto index = static_cast<std::size_t>(attribute); index < std::size(kSkillKeys)) {
    return string(kSkillKeys[index]);
  }
  // Only attributes before LobPassMaxYards are worth a warning; from that one on, an empty result
  // comes without a log entry.
  if (attribute < UnitAttributeEnum::LobPassMaxYards) {
    Logger::LogWarning("[ZarnLoc.GetSkillLocalization] Location cannot be found for this skill: {}",
                       base::NameOf(attribute));
  }
  return "";
}

// Gives the name back unchanged if it contains the translated name of one of the ten skills,
// otherwise nothing. The comparison is done in the current language and is case-sensitive.
std::optional<string> LocalizedSkillContainFilter(string_view skillName) {
  auto isNamed = [&](string_view key) { return skillName.find(GetTranslationOrDefault(key)) != skillName.npos; };
  return std::ranges::any_of(kSkillKeys, isNamed) ? std::optional<string>(skillName) : std::nullopt;
}

string GetSpecialAbilityDescription(string_view specialAbilityId) {
  return Translated({kSpecialAbilityCategory, specialAbilityId});
}
string GetTooltipTitle(string_view key) { return Translated({kTooltipsCategory, key, "_title"}); }
string GetTooltipDescription(string_view key) { return Translated({kTooltipsCategory, key, "_description"}); }
string GetDeckSlotLockedMessage(int level) {
  return Format("Tooltips/slot_locked_description", {std::to_string(level)});
}

// The item's own key wins over the core's translation. Both ways pass the quantity as PLURAL, so
// either text can adapt to it.
string GetStoreItemName(const SDK::CoreStoreItem& item, int quantity) {
  const string key = OwnStoreKey(item);
  if (!key.empty()) {
    return GetTranslationWithParameter(Joined({kStoreCategory, key, kStoreItemNameSufix}), kPluralKey, quantity);
  }
  return Localization::Fill(UnityCore::GetTranslation(item, ""), {{kPluralKey, std::to_string(quantity)}});
}

// Follows the same order of sources as the name, but takes no quantity.
string GetStoreItemDescription(const SDK::CoreStoreItem& item) {
  const string key = OwnStoreKey(item);
  return key.empty() ? UnityCore::GetTranslation(item, "description")
                     : Translated({kStoreCategory, key, kStoreItemNameDescription});
}

string GetStoreLoc(string_view loc) { return Translated({kStoreCategory, loc}); }

// Whole minutes count and seconds are dropped. Anything under a minute, zero and negative times
// included, gives the ending-soon text.
string GetRemainingTime(std::int64_t remainingMs) {
  const std::int64_t minutes = remainingMs / base::MinuteMs;
  if (minutes < 1) return GetTranslationOrDefault(kOfferEndingSoon);
  string text = GetTranslationOrDefault(kRemainingTime) + " ";
  // 1500 minutes split into 1 day, 1 hour and 0 minutes. Zero parts are skipped, so "1d 1h " is
  // appended, with a space at the end; the unit letters aren't translated.
  for (auto [count, unit] : {std::pair(minutes / (24 * 60), 'd'), {minutes / 60 % 24, 'h'}, {minutes % 60, 'm'}}) {
    if (count > 0) fmt::format_to(std::back_inserter(text), "{}{} ", count, unit);
  }
  return text;
}

// If the core, its game data or a closing time is absent, 0 is passed on, which yields the
// ending-soon text.
string GetOfferRemainingTime(const SDK::CoreStore& coreStore) {
  const SDK::Core* core = SDK::Core::Instance();
  const bool closes = core && core->StoreGameData() && coreStore.HasClosingTime();
  return GetRemainingTime(closes ? core->StoreGameData()->RemainingTime(coreStore.StoreDefinitionData()) : 0);
}

string GetDailyDealLockedMessage(int level) {
  return Format(Joined({kTooltipsCategory, kDailyDealLocked}), {std::to_string(level)});
}
string GetChestDisplayName(string_view chestId) { return Translated({kChestCategory, chestId}); }
string GetRewardTitle() { return GetTranslationOrDefault(kRewardTitle); }

string GetEventName(string_view eventId) { return Translated({kEvents, eventId}); }
string GetEventDescription(string_view eventId) { return Translated({kEvents, eventId, kEventDescription}); }
string GetEventLongDescription(string_view eventId) { return Translated({kEvents, eventId, kEventLongDescription}); }

// An event may name its own text through locKey, which is looked up under "Events/" too; an empty
// one selects the default.
string GetEventRemainingTime(string_view remainingTime, string_view locKey) {
  return GetTranslationWithParameter(Joined({kEvents, locKey.empty() ? kEventRemainingTime : locKey}), "DATE",
                                     remainingTime);
}

// Picks its own default first, so the key passed on is not empty and the remaining-time default
// doesn't apply.
string GetEventComingSoon(string_view remainingTime, string_view locKey) {
  return GetEventRemainingTime(remainingTime, locKey.empty() ? kEventComingSoon : locKey);
}

string GetEventInstruction(string_view instructionId) {
  return Translated({kEvents, instructionId, kEventInstruction});
}
string GetEventInstructionTitle(string_view instructionId) {
  return Translated({kEvents, instructionId, kEventInstructionTitle});
}
string GetEventCompletedMessage() { return Translated({kEvents, kEventCompletedMsg}); }
string GetEventWinContainerText() { return Translated({kEvents, kEventWinContainer}); }

// The event's name is translated first and then placed into the message.
string GetEventChestRewardMessage(string_view eventId) {
  return GetTranslationWithParameter(Joined({kEvents, kEventChestRewardPopUpMsg}), "EventName", GetEventName(eventId));
}

string GetEventStepCondition(const SDK::EventStepConditionDefinition& stepCondition) {
  // Only the first stat condition supplies the number; with no condition it is 0.
  const float count = stepCondition.statCondition.empty() ? 0 : stepCondition.statCondition.front().value;
  return GetTranslationWithParameter(Joined({kEvents, stepCondition.conditionId}), "CONDITIONCOUNT",
                                     fmt::format("{}", count));
}

string GetEventReward(string_view assetId) { return Translated({kEvents, kEventRewardPrefix, assetId}); }

// Event "cup" and step "2" give "Events/cup_step_2_desc".
string GetEventStepDescription(string_view eventId, string_view eventStepIndex) {
  return Translated({kEvents, eventId, kEventStepPrefix, eventStepIndex, kEventDescription});
}

// Find serves only to test whether the condition has its own warning; the general one stands in if
// not.
string GetEventStepWarning(string_view stepConditionId) {
  const string own = Joined({kEvents, stepConditionId, kEventStepWarningSufix});
  return Localization::Find(own) ? GetTranslationOrDefault(own) : Translated({kEvents, kEventStepDefaultWarning});
}

// The prefix is joined without a space and must bring its own, while the suffix gets one. Filling
// happens once, after joining, so CURRENTWINS and MAXWINS may stand in any of the three parts.
string GetEventWinCounter(string_view currentStep, string_view totalSteps) {
  string text = Localization::Find(Joined({kEvents, kEventCompletedStepsPrefix})).value_or("") +
                Translated({kEvents, kEventCompletedSteps});
  if (auto suffix = Localization::Find(Joined({kEvents, kEventCompletedStepsSufix}))) text += " " + *suffix;
  return Localization::Fill(std::move(text), {{"CURRENTWINS", string(currentStep)}, {"MAXWINS", string(totalSteps)}});
}

string GetError(string_view errorId) { return Translated({kErrorsCategory, errorId}); }
string GetLocalizeCountryName(string_view countryName) {
  return GetTranslationOrDefault(GetCountryNameKey(countryName));
}
// "South Korea" becomes "Social/country_south_korea". This is the key alone;
// GetLocalizeCountryName translates it.
string GetCountryNameKey(string_view countryName) {
  return "Social/country_" + base::Replace(base::ToLower(countryName), " ", "_");
}
// Division 3 looks up "Divisions/division_name_3".
string GetDivisionName(int id) { return Translated({kDivisionsKey, "division_name_", std::to_string(id)}); }
string GetDailyChallengeTitle(string_view id) { return Translated({kDailyChallengesCategory, id, "_name"}); }
string GetDailyChallengeDescription(string_view id) {
  return Translated({kDailyChallengesCategory, id, "_description"});
}

}  // namespace Kalvon::ZarnVorda::ZarnLoc
