#pragma once
// The pieces that analytics records are made of, read from the running core. Each call gives a new map or list; the
// order of the keys, null entries and the kinds of the numbers matter to the senders. A piece that cannot be built,
// for want of a player, a definition or an opponent, is an exception.

#include "sdk/analytics/analytics.h"

namespace Kalvon::SDK {

class CardTemplate;
class Deck;
struct ChestUnlockResult;
struct InstantUnlockCost;

namespace Analytics {

// ---- Table headers ----

Value CreateHeaderPlayer();
Value CreateHeaderGameplay();
Value CreateHeaderGameplay(const MatchController& match, const Value& opponentData);
Value CreateHeaderAnatyticsGameplayMatch(const MatchController& match);
Value CreateHeaderEconomy();
Value CreateHeaderDeck(std::int32_t deck);

// ---- The account ----

std::optional<std::string> SocialIdOf(const services::AccountInfo& account, Social social);  // none: not linked

// ---- Currencies and rewards ----

Value CurrencyMap();           // code -> the player's amount, for every currency
Value CreateCurrenciesBody();  // the same without those of which he has none
Value GetCurrenciesFromBundleId(std::string_view bundleId);
Value CreateCurrencySpend(const InstantUnlockCost& cost);

Value CreateRewardList(const std::vector<Item>& rewards);
Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards);
Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards,
                   std::string_view eventId, std::int32_t stepIndex);
Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards,
                   const AchievementDefinition& achievement);
Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards,
                   const DailyChallengesDefinition& challenge);
Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards,
                   const MatchController& match);
Value CreateOpenReward(const ChestUnlockResult& opened, RewardSource source, std::int32_t stadium);
Value CreateWatchToEarnRewardData(std::string_view rewardId);  // empty: none

// ---- Cards and decks ----

Value CreateUpgradeCard(const CardTemplate& card);  // before the upgrade; none when it costs no currency
Value CreateCardsBody();
Value FormatCardTemplateList(const std::vector<const CardTemplate*>& cards);
Value CreateMatchDeckBody();
Value CreateAllDecksBody();
void AddDeckToDict(Value& decks, const Deck& deck);      // a map; "deck_1", "deck_2", ... one for each sub-deck
void AddDeckToDictDive(Value& decks, const Deck& deck);  // a list

// ---- Matches ----

Value GetOpponentId(const MatchController& match);  // a text; none without opponents
Value GetOpponent(const MatchController& match);
Value CreateMatchBody(const MatchController& match, const Value& additional = {});
Value CreateMatchBody(std::string_view matchType);
Value CreateRematchBody(std::int32_t rematchAmount);

// ---- Events and divisions ----

EventType GetEventType(std::string_view eventId);
Value CreateDivisionBody(std::string_view name, std::string_view groupId, std::string_view seasonId);
Value CreateDivisionBody(const DivisionUpdateNotification& notification);
Value CreateDivisionBody(const DivisionInboxMessageReward& reward);
// These two add to the given body, or to a new one of the notification.
Value CreateDivisionBodyWithRank(const DivisionUpdateNotification& notification, Value body = {});
Value CreateDivisionWonBody(const DivisionUpdateNotification& notification, Value body = {});

}  // namespace Analytics
}  // namespace Kalvon::SDK
