/*
 * Reads the small sections of a profile into their records. A missing key leaves the field at its
 * default, and the reading differs by field only in how loudly that is logged. Dates of the
 * account are stricter, as a text there that is no date ends the reading with an exception.
 */
#include "sdk/user/profile_records.h"

#include "platform/base/text.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {
namespace {

base::DateTime ReadTitleDate(const Value& titleInfo, std::string_view key) {
  std::string text;
  // A missing date is logged and becomes the default one; only a text that cannot be parsed
  // throws.
  if (!Read(titleInfo, key, text, EOnNotFound::LogError)) return {};
  std::optional<base::DateTime> date = base::ToDatimeOrNull(text, true);
  if (!date) throw std::runtime_error(fmt::format("The value of [{}] is no date", key));
  return *date;
}

// A text, or an object that has one under "DisplayName".
std::string ReadAlias(const Value& aliasInfo) {
  std::string alias = aliasInfo["alias"].As<std::string>().value_or("");
  // The kind decides and not the content, so an empty text is a valid alias and is not searched
  // for "DisplayName".
  if (aliasInfo["alias"].GetKind() == Value::Kind::Text) return alias;
  Value holder;
  base::TryGetDictionary(aliasInfo, "alias", holder, EOnNotFound::LogError);
  if (holder.IsMap()) base::TryGetValueFromDic(holder, "DisplayName", alias);
  return alias;
}

}  // namespace

TitleInfo::TitleInfo(const Value& titleInfo) {
  Read(titleInfo, "Origination", origination, EOnNotFound::LogError);
  createdDT = ReadTitleDate(titleInfo, "Created");
  lastLoginDT = ReadTitleDate(titleInfo, "LastLogin");
  firstLoginDT = ReadTitleDate(titleInfo, "FirstLogin");
  Read(titleInfo, "isBanned", isBanned, EOnNotFound::LogError);
  Value account = ReadMap(titleInfo, "TitlePlayerAccount", EOnNotFound::Warning);
  if (account.IsMap()) ReadTrimmed(account, "Id", titlePlayerAccount, EOnNotFound::Warning);
}

// canChange starts as false here, against the default of true in the record: a document that does
// not mention it forbids the change.
InfoAlias::InfoAlias(const Value& aliasInfo) : alias(base::Trim(ReadAlias(aliasInfo))), canChange(false) {
  Read(aliasInfo, "changesCount", changesCount, EOnNotFound::LogError);
  Read(aliasInfo, "lastChange", lastChange, EOnNotFound::LogError);
  Read(aliasInfo, "canChange", canChange, EOnNotFound::Nothing);
}

Streak::Streak(const Value& streak) {
  Read(streak, "win", win, EOnNotFound::Nothing);
  Read(streak, "lose", lose, EOnNotFound::Nothing);
}

std::string Streak::ToString() const { return fmt::format("{}/{}", win, lose); }

LastMatchInfoData::LastMatchInfoData(const Value& lastMatchInfo) {
  if (!lastMatchInfo.IsMap()) {
    Logger::LogError("No match data found");
    // The match id stays empty, so IsUnfinishedMatch is false even though finishedAt is 0.
    return;
  }
  base::TryGetValueFromDic(lastMatchInfo, "matchId", matchId, EOnNotFound::Nothing);
  base::TryGetValueFromDic(lastMatchInfo, "matchType", matchType, EOnNotFound::Nothing);
  Read(lastMatchInfo, "event", event, EOnNotFound::Nothing);
  Read(lastMatchInfo, "startedAt", startedAt, EOnNotFound::Nothing);
  // A match without this key keeps 0 and, if it has an id, counts as unfinished.
  Read(lastMatchInfo, "finishedAt", finishedAt, EOnNotFound::Nothing);
}

// An entry that lacks "claimed" counts as not claimed, with a warning in the log.
ProfileAdminReward::ProfileAdminReward(const Value& reward) {
  base::TryGetValueFromDic(reward, "rewardId", rewardId, EOnNotFound::Warning);
  base::TryGetValueFromDic(reward, "inboxMessageId", inboxMessageId, EOnNotFound::Warning);
  base::TryGetValueFromDic(reward, "claimed", claimed, EOnNotFound::Warning);
}

}  // namespace Kalvon::SDK
