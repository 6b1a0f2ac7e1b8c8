/*
 * Holds translation keys and pieces of keys from which the text functions build their lookups,
 * plus one logging switch. Some constants are complete keys with category and name; others are a
 * category ending in a slash, a bare name or a suffix, and have to be joined first. The values
 * must match the localization content letter for letter, so unusual spellings belong to the key.
 */
#pragma once
// Keys of the languages, and parts of keys, that code names.

namespace Kalvon::ZarnVorda::ZarnLoc {

// Not a constant, so it can be turned on at run time; GetTranslationOrDefault then logs each key
// whose text comes back empty.
inline bool kLogMissingTranslations = false;

// Complete keys, category before the slash and name after it; pass them to a lookup as they are.
inline constexpr char kNoLeague[] = "Common/noLeague";
inline constexpr char kFreeKey[] = "Common/free";
inline constexpr char kOk[] = "Common/ok";
inline constexpr char kPlay[] = "Common/play";
inline constexpr char kContinue[] = "Common/continue";
inline constexpr char kOpen[] = "Common/open";
inline constexpr char kCancel[] = "Common/cancel";
inline constexpr char kConfirm[] = "Common/confirm";
inline constexpr char kClaim[] = "Common/claim";
inline constexpr char kClose[] = "Common/close";

// Complete keys as well. The kickoff, punt, pass and run keys also feed the tables behind
// GetPlayPhaseMessage and GetPlayType, so a change here reaches those texts.
inline constexpr char kKickOffKey[] = "InGame/inGame_kickoff";
inline constexpr char kPuntKey[] = "InGame/inGame_punt";
// The Kick phase doesn't use this one: GetPlayPhaseMessage has "InGame/inGame_fieldGoalAttempt"
// for it.
inline constexpr char kKickKey[] = "InGame/inGame_kick";
inline constexpr char kSnapKey[] = "InGame/inGame_snap";
inline constexpr char kMaxKey[] = "InGame/inGame_max";
inline constexpr char kPassKey[] = "InGame/inGame_pass";
inline constexpr char kRunKey[] = "InGame/inGame_run";
inline constexpr char kDroppedPass[] = "InGame/inGame_droppedPass";
inline constexpr char kDeflectedPass[] = "InGame/inGame_deflectedPass";
inline constexpr char kMissedCatch[] = "InGame/inGame_missedCatch";
inline constexpr char kInterception[] = "InGame/inGame_interception";
inline constexpr char kPancake[] = "InGame/inGame_pancake";
inline constexpr char kIncompletePass[] = "InGame/inGame_incompletePass";
inline constexpr char kBreakThrough[] = "InGame/inGame_breakThrough";
inline constexpr char kThrownAway[] = "InGame/inGame_thrownAway";
inline constexpr char kQBRollOut[] = "InGame/inGame_rollOut";
inline constexpr char kQBTuckAndRun[] = "InGame/inGame_tuckAndRun";
inline constexpr char kQBPressuredPass[] = "InGame/inGame_pressuredPass";
inline constexpr char kFumble[] = "InGame/inGame_fumble";
inline constexpr char kKnockDownPass[] = "InGame/inGame_knockDown";
// Differs from the TurnOver phase, whose message is "InGame/inGame_turnOverOnDowns".
inline constexpr char kTurnOver[] = "InGame/inGame_turnOver";

// These ten fill kSkillKeys, where their position has to agree with UnitAttributeEnum.
inline constexpr char kSpeed[] = "CardStats/speed";
inline constexpr char kStamina[] = "CardStats/stamina";
inline constexpr char kPower[] = "CardStats/power";
inline constexpr char kPassSkill[] = "CardStats/passSkill";
inline constexpr char kCatchSkill[] = "CardStats/catchSkill";
inline constexpr char kInterceptSkill[] = "CardStats/interceptSkill";
inline constexpr char kDeceptionSkill[] = "CardStats/deceptionSkill";
inline constexpr char kInsightSkill[] = "CardStats/insightSkill";
inline constexpr char kAgilitySkill[] = "CardStats/agilitySkill";
inline constexpr char kStrengthSkill[] = "CardStats/strengthSkill";

// A prefix: GetRarity adds a rarity id, and GetCardRarityLoc adds a key and "_tmp".
inline constexpr char kRarity[] = "Rarity/";
inline constexpr char kRarityCommon[] = "Rarity/Common";
inline constexpr char kRarityRare[] = "Rarity/Rare";
inline constexpr char kRarityEpic[] = "Rarity/Epic";
inline constexpr char kRarityLegendary[] = "Rarity/Legendary";
// The card variants end in "Card"; GetCardRarityLabelLoc chooses among them by rarity name.
inline constexpr char kCardRarityCommon[] = "Rarity/CommonCard";
inline constexpr char kCardRarityRare[] = "Rarity/RareCard";
inline constexpr char kCardRarityEpic[] = "Rarity/EpicCard";
inline constexpr char kCardRarityLegendary[] = "Rarity/LegendaryCard";

// Goes before the chest and stadium names below. The matchmaking keys already contain it and must
// not be joined with it again.
inline constexpr char kMainMenuCategory[] = "MainMenu/";
inline constexpr char kSearchingOpponentKey[] = "MainMenu/matchmaking_searchingOpponent";
inline constexpr char kSearchingKey[] = "MainMenu/matchmaking_searching";
inline constexpr char kWaitingForOpponentKey[] = "MainMenu/matchmaking_waitingOpponent";
inline constexpr char kFindingOpponentKey[] = "MainMenu/matchmaking_findingOpponent";
inline constexpr char kOpponentFoundKey[] = "MainMenu/matchmaking_opponentFound";
inline constexpr char kEstimatedTimeFoundKey[] = "MainMenu/matchmaking_estimatedTime";
inline constexpr char kLoadingKey[] = "MainMenu/matchmaking_loading";
inline constexpr char kGameStartingKey[] = "MainMenu/matchmaking_gameStarting";
// From here the names lack their category: GetChestInstruction looks up
// "MainMenu/game_view_chest_instruction".
inline constexpr char kChestInstruction[] = "game_view_chest_instruction";
inline constexpr char kChestRemainingTimeMessage[] = "game_view_chest_remainingTimeMsg";
inline constexpr char kUnlockingAnotherChest[] = "game_view_chest_anotherChestUnlocking";
inline constexpr char kChestUnlocking[] = "game_view_chest_unlocking";
inline constexpr char kChestUnlocked[] = "game_view_chest_unlocked";
// The stadium's number replaces {0} before the lookup, so stadium 3 gives
// "stadiumProgression_Stadium3_idName".
inline constexpr char kStadiumIDName[] = "stadiumProgression_Stadium{0}_idName";
inline constexpr char kStadiumName[] = "stadiumProgression_Stadium{0}_name";

// Goes before an item's key or a bare name; the three keys after it are already complete.
inline constexpr char kStoreCategory[] = "Store/";
inline constexpr char kDiscountRibbonKey[] = "Store/discountRibbonText";
inline constexpr char kOfferEndingSoon[] = "Store/offer_ending_soon";
inline constexpr char kRemainingTime[] = "Store/SpecialOffer_RemainingTime";
// Suffixes for an item's own key: "pack" becomes "Store/pack_name" and "Store/pack_description".
inline constexpr char kStoreItemNameSufix[] = "_name";
inline constexpr char kStoreItemNameDescription[] = "_description";

// Goes before the event names and ids that the pieces below are combined with.
inline constexpr char kEvents[] = "Events/";
// Serves whole events and single steps: "Events/cup_desc" and "Events/cup_step_2_desc".
inline constexpr char kEventDescription[] = "_desc";
inline constexpr char kEventLongDescription[] = "_longDesc";
// This and the next name are defaults, used when the caller gives no key of its own.
inline constexpr char kEventRemainingTime[] = "remainingTimePrefix";
inline constexpr char kEventComingSoon[] = "comingSoonPrefix";
inline constexpr char kEventInstruction[] = "_instruction";
inline constexpr char kEventInstructionTitle[] = "_instructionTitle";
inline constexpr char kEventCompletedMsg[] = "eventCompletedMessage";
inline constexpr char kEventWinContainer[] = "winContainer";
inline constexpr char kEventChestRewardPopUpMsg[] = "chestRewardPopUpMessage";
// Stands before an asset id, while the next one stands between event id and step index.
inline constexpr char kEventRewardPrefix[] = "rewardStep_";
inline constexpr char kEventStepPrefix[] = "_step_";
// Ends the warning of one particular condition; the next name is the general warning used when
// that text doesn't exist.
inline constexpr char kEventStepWarningSufix[] = "_warning";
inline constexpr char kEventStepDefaultWarning[] = "stepsWarning";
// GetEventWinCounter needs this text; the prefix and suffix texts below may be absent.
inline constexpr char kEventCompletedSteps[] = "winCounter";
inline constexpr char kEventCompletedStepsPrefix[] = "winCounterPrefix";
inline constexpr char kEventCompletedStepsSufix[] = "winCounterSufix";
inline constexpr char kEventEntryFee[] = "entryFee";
inline constexpr char kEventLosses[] = "losses";
// A category of its own, not to be joined with kEvents.
inline constexpr char kEventsStats[] = "EventsStats/";

// The names below lack this category: GetError turns "openChest_msg" into "Errors/openChest_msg".
// Those ending in _msg and _title form pairs where both exist.
inline constexpr char kErrorsCategory[] = "Errors/";
inline constexpr char kErrorsUpgradeCard_Msg[] = "cardUpgrade_msg";
inline constexpr char kErrorsUpgradeCard_Title[] = "cardUpgrade_title";
inline constexpr char kErrorsDefaultError_Msg[] = "default_msg";
inline constexpr char kErrorsDefaultError_Title[] = "default_title";
inline constexpr char kErrorsOpenChest_Msg[] = "openChest_msg";
inline constexpr char kErrorsOpenChest_Title[] = "openChest_title";
inline constexpr char kErrorProfanityFilterLeague[] = "profanity_error_league";
inline constexpr char kErrorsDivisionAlreadyClaim_Msg[] = "divisionRewardAlreadyClaim_msg";
inline constexpr char kErrorsDivisionUnknownError_Msg[] = "divisionRewardUnknown_msg";

// Completed with an id, as in GetChestDisplayName.
inline constexpr char kChestCategory[] = "Chests/";
inline constexpr char kSpecialAbilityCategory[] = "SpecialAbility/";
inline constexpr char kRewardTitle[] = "Achievements/reward";
inline constexpr char kDailyChallengesCategory[] = "DailyChallenges/";
inline constexpr char kTooltipsCategory[] = "Tooltips/";
// Bare names below kTooltipsCategory. GetTooltipTitle and GetTooltipDescription append their own
// suffix, whereas GetDailyDealLockedMessage uses its name without one.
inline constexpr char kTooltipSlotLockedKey[] = "slot_locked";
inline constexpr char kDailyDealLocked[] = "daily_deal_locked";
// A category despite its name; GetDivisionName adds "division_name_" and the number.
inline constexpr char kDivisionsKey[] = "Divisions/";
inline constexpr char kLogout[] = "SettingsMenu/logout";
inline constexpr char kLogoutDescription[] = "SettingsMenu/logoutDescription";
// Keys without a category, spaces and capitals included.
inline constexpr char kLeague[] = "League";
inline constexpr char kLeagues[] = "Leagues";
inline constexpr char kSocial[] = "Social";
inline constexpr char kPlayerProfile[] = "Player Profile";
inline constexpr char kLevel[] = "Level";
// Not a text but the name of the parameter under which amounts are handed to Localization::Fill.
inline constexpr char kPluralKey[] = "PLURAL";

}  // namespace Kalvon::ZarnVorda::ZarnLoc
