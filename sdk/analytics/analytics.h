#pragma once
// Tells the measuring services what happens to the player. Each operation builds a record from its arguments and the
// running core's state and hands it to the core's AnalyticsDispatcher. None throws: a failure is logged and answers
// false. The pieces that records are made of are in analytics_bodies.h.

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/value.h"
#include "sdk/analytics/event_tags.h"

namespace services {
struct AccountInfo;
}

namespace Kalvon::SDK {

using base::Value;

class MatchController;
class TutorialStep;
struct AchievementDefinition;
struct DailyChallengesDefinition;
struct DivisionInboxMessageReward;
struct DivisionUpdateNotification;
struct Item;
struct ItemCollectionResult;

namespace Analytics {

// ---- One sender for each table, for records whose data the caller has built ----

bool SendGeneralEvent(EventTag tag, const Value& data);
bool SendEconomyEvent(EventTag tag, const Value& data);
bool SendPlayerEvent(EventTag tag, const Value& data);
bool SendGameplayEvent(EventTag tag, const Value& data);
bool SendGameplayEvent(EventTag tag, const MatchController& match, const Value& data, const Value& opponentData);
bool SendGameplayMatchEvent(EventTag tag, const Value& header, const Value& data);
bool SendGameplayMatchEvent(EventTag tag, const MatchController& match, const Value& data);
bool SendDeckEvent(EventTag tag, std::int32_t deck, const Value& data);
bool SendDiveEvent(EventTag tag, const Value& data = {});
bool SendAdjustEvent(EventTag tag, const Value& header = {});
bool RecordDiveError(std::string_view errorCode, std::string_view errorMessage);

// ---- Matches ----

bool SendMatchmakingComplete(const Value& data, const Value& opponentData);
bool SendMatchStart(const MatchController& match);
bool SendMatchAbortError(const MatchController& match, std::int32_t tick);
bool SendMatchFinish(const MatchController& match, std::int32_t startTrophies, std::int32_t endTrophies,
                     std::int32_t userTeamScore, std::int32_t opponentTeamScore);  // and the match's reward

// ---- Rewards and purchases. Without rewards no game reward is sent. ----

bool SendGameReward(const MatchController& match);
bool SendGameReward(std::string_view eventId, std::int32_t stepIndex, const std::vector<Item>& rewards);
bool SendGameReward(const AchievementDefinition& achievement, const std::vector<Item>& rewards);
bool SendGameReward(const DailyChallengesDefinition& challenge, const std::vector<Item>& rewards);
bool SendStorePurchase(std::string_view currencyName, std::int32_t currencyAmount, std::string_view spendTarget,
                       const std::vector<Item>& rewards, std::string_view storeId);

// eventData holds "currency_before", CurrencyMap() as it was before the claim; the rest is added to it.
bool SendEventTimedLoginClaimed(const ItemCollectionResult& result, Value eventData);
bool SendWatchToEarnAdStarted(std::string_view placementId);
bool SendWatchToEarnAdFinished(std::string_view placementId, const Value& rewardData, const Value& currencyBefore);

// ---- Events and divisions ----

bool SendOptInEvent(std::string_view eventId);
bool SendEventContinuePlaying(std::string_view eventId);
bool SendCompletedEventSteps();  // of the first "STEPS_UNLOCK" notification, which it clears
bool SendDivisionsResult(const DivisionUpdateNotification& notification);
bool SendDivisionInboxMessageReward(const DivisionInboxMessageReward& reward);

// ---- The player ----

bool SendMenuNavEvent(std::string_view action, std::string_view nextScene);
bool SendSocialConnectEvent(Social social, const services::AccountInfo& account);
bool SendAccountRegisterEvent(const services::AccountInfo& account);
bool SendTutorialEvent(EventTag eventTag, std::string_view step, std::string_view tag, std::string_view id,
                       std::int32_t version);
bool SendTutorialEvent(EventTag eventTag, std::string_view step, std::string_view tag, std::string_view id,
                       std::int32_t version, std::int32_t microStepId, std::string_view microStepTag);
bool SendMicroStepTutorialEvent(std::string_view microStepTag, std::int32_t microStepIndex, const TutorialStep* step);
bool SendFriendInvite(FriendInviteStep step, std::string_view counterpartPlayerId);
bool SendFriendInvite(std::string_view counterpartPlayerId);  // sent
bool SendPlayerImprove(ImproveType type, std::int32_t newPlayerLevel, std::int32_t experience,
                       std::int32_t previousPlayerLevel);
bool SendSkillRatingGained(std::int32_t oldSkillRating, std::int32_t newSkillRating);
bool SendStadiumUnlock(std::int32_t stadium);
bool SendDonateEvent(EventTag tag, std::string_view clanId, std::string_view cardId, std::int32_t shardsAmount,
                     std::string_view counterpartPlayerId);

}  // namespace Analytics
}  // namespace Kalvon::SDK
