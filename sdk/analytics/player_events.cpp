// Where the player goes, whom he meets, and how far he has come.

#include "platform/services/backend.h"
#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/core/core.h"
#include "sdk/tutorial/tutorial.h"
#include "sdk/tutorial/tutorial_step.h"

namespace Kalvon::SDK::Analytics {
namespace {

// The id carries the version, so that runs of different versions stay apart: id intro with version
// 3 gives "intro_3".
Value TutorialBody(std::string_view step, std::string_view tag, std::string_view id, std::int32_t version) {
  return Value::Map({{"ftue_step_name", step}, {"ftue_tag", tag}, {"ftue_id", fmt::format("{}_{}", id, version)}});
}

}  // namespace

// Nothing if the account has no link to the network asked for. For Apple the identity is the
// subject, for the other two it is the id.
std::optional<std::string> SocialIdOf(const services::AccountInfo& account, Social social) {
  if (social == Social::Google && account.google) return account.google->id;
  if (social == Social::Facebook && account.facebook) return account.facebook->id;
  if (social == Social::Apple && account.apple) return account.apple->subject;
  return std::nullopt;
}

bool SendMenuNavEvent(std::string_view action, std::string_view nextScene) {
  return Attempt("SendMenuNavEvent", [&] {
    // Stores the new scene and gives back the one before, so that calls form a chain: going home
    // and then to the shop reports scene_from home. The exchange comes before the sending, so a
    // failed event still moves the scene on.
    std::string lastScene = RunningCore().AnalyticsDispatcher().ExchangeMenuScene(std::string(nextScene));
    return SendGeneralEvent(EventTag::Menu_nav,
                            Value::Map({{"access_type", action}, {"scene_from", lastScene}, {"scene_to", nextScene}}));
  });
}

bool SendSocialConnectEvent(Social social, const services::AccountInfo& account) {
  // An account without a link to this network makes value() throw, so Attempt reports a failure
  // and no event goes out without an id. The name of the network keeps its capital, as LowerName
  // is not used.
  return Attempt("SendSocialConnectEvent", [&] {
    return SendPlayerEvent(EventTag::Social_connect, Value::Map({{"social_network_id", base::NameOf(social)},
                                                                 {"social_id", SocialIdOf(account, social).value()}}));
  });
}

bool SendAccountRegisterEvent(const services::AccountInfo& account) {
  return SendPlayerEvent(EventTag::Register_account, Value::Map({{"email", account.privateEmail}}));
}

bool SendTutorialEvent(EventTag eventTag, std::string_view step, std::string_view tag, std::string_view id,
                       std::int32_t version) {
  return SendPlayerEvent(eventTag, TutorialBody(step, tag, id, version));
}

bool SendTutorialEvent(EventTag eventTag, std::string_view step, std::string_view tag, std::string_view id,
                       std::int32_t version, std::int32_t microStepId, std::string_view microStepTag) {
  // The shared body comes first, so both forms have the same ftue keys. The micro step is added to
  // the step after a dot: step 4 with micro step 2 gives "4.2".
  Value body = TutorialBody(step, tag, id, version);
  body.Set("microstep_id", fmt::format("{}.{}", step, microStepId));
  body.Set("microstep_tag", microStepTag);
  return SendPlayerEvent(eventTag, body);
}

bool SendMicroStepTutorialEvent(std::string_view microStepTag, std::int32_t microStepIndex, const TutorialStep* step) {
  return Attempt("SendMicroStepTutorialEvent", [&] {
    // A null step and a manager without a running tutorial both throw, which Attempt turns into
    // false.
    const Tutorial& tutorial = Require(Require(step, "tutorial step").Manager().CurrentTutorial(), "running tutorial");
    // The step's number is the tutorial's current index while the tag comes from the step passed
    // in. Call this before the tutorial moves on, or the two belong to different steps.
    return SendTutorialEvent(EventTag::Ftue_step_completed, std::to_string(tutorial.CurrentIndex()), step->Tag(),
                             tutorial.Id(), tutorial.Version(), microStepIndex, microStepTag);
  });
}

bool SendFriendInvite(FriendInviteStep step, std::string_view counterpartPlayerId) {
  // The step goes out as a lower-case word, so Sent becomes "sent".
  return SendPlayerEvent(EventTag::Friend_invite, Value::Map({{"friendinvite_step", LowerName(step)},
                                                              {"counterpart_player_id", counterpartPlayerId}}));
}

bool SendFriendInvite(std::string_view counterpartPlayerId) {
  return SendFriendInvite(FriendInviteStep::Sent, counterpartPlayerId);
}

// The new level comes first and the previous one last, with the experience between them. All three
// are int32, so the compiler does not notice when they are swapped.
bool SendPlayerImprove(ImproveType type, std::int32_t newPlayerLevel, std::int32_t experience,
                       std::int32_t previousPlayerLevel) {
  return SendPlayerEvent(EventTag::Player_improve, Value::Map({{"improve_type", LowerName(type)},
                                                               {"new_player_level", newPlayerLevel},
                                                               {"previous_player_level", previousPlayerLevel},
                                                               {"experience", experience}}));
}

bool SendSkillRatingGained(std::int32_t, std::int32_t newSkillRating) {
  // The skill rating travels under the name xp_after, and through RecordEvent, so it reaches the
  // senders without the record that the player events here have.
  return RecordEvent("xpGained", [&] { return Value::Map({{"xp_after", newSkillRating}}); });
}

bool SendStadiumUnlock(std::int32_t stadium) {
  return SendPlayerEvent(EventTag::Stadium_unlock, Value::Map({{"stadium", stadium}}));
}

// The caller chooses the tag, so one body serves several events. The clan goes out as league_id.
// Clan, card and counterpart are all plain texts, so only their order tells them apart.
bool SendDonateEvent(EventTag tag, std::string_view clanId, std::string_view cardId, std::int32_t shardsAmount,
                     std::string_view counterpartPlayerId) {
  return SendPlayerEvent(tag, Value::Map({{"league_id", clanId},
                                          {"card_id", cardId},
                                          {"shards_amt", shardsAmount},
                                          {"counterpart_player_id", counterpartPlayerId}}));
}

}  // namespace Kalvon::SDK::Analytics
