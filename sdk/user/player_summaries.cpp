/*
 * Reads rows about players into short records and requests such rows by player id. Texts that a
 * row lacks become empty without a log entry. Whether a player is online is worked out once, while
 * the record is built, from the server's time and a limit in the game data.
 */
#include "sdk/user/player_summaries.h"

#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

std::string SummaryText(const Value& row, std::string_view key) {
  std::string text;
  base::TryGetValueFromDic(row, key, text, EOnNotFound::Nothing);
  return text;
}

}  // namespace

ProfileData::ProfileData(const Value& row)
    : playerId(SummaryText(row, "playerId")),
      clanId(SummaryText(row, "clanId")),
      alias(SummaryText(row, "alias")),
      lastConnection(base::ToUtcDateTime(SummaryText(row, "lastConnection"))),
      sourceData(row) {}

std::string ProfileData::ToString() const {
  return fmt::format(" PlayerId: {}\n ClanId: {}\n Alias: {}\n LastConnection: {}\n\n", playerId, clanId, alias,
                     base::GeneralDateText(lastConnection));
}

Task<std::optional<std::vector<ProfileData>>> ProfileData::GetProfile(Core& core, std::vector<std::string> playerIds) {
  if (!core.BackendClient()) co_return std::nullopt;
  // These are the fields that the constructor of ProfileData reads; one that is added there has to
  // be requested here too.
  std::vector<std::string> keys = {"playerId", "lastConnection", "clanId", "alias"};
  auto result = co_await core.BackendClient()->GetProfile(playerIds, keys, Transaction("GetProfile"));
  // A failure is only logged here. What the caller gets is the data as the client left it.
  if (!result.success) Logger::LogWarning("{}", result.message);
  co_return result.data;
}

Task<std::optional<ProfileData>> ProfileData::GetProfile(Core& core, std::string playerId) {
  std::vector<std::string> playerIds = {playerId};
  std::optional<std::vector<ProfileData>> profiles = co_await GetProfile(core, playerIds);
  // A failed request and an unknown player both end as none, so the caller cannot tell them apart.
  if (!profiles) co_return std::nullopt;
  // Rows of other players go before the count, so the exception below means two rows for this very
  // player.
  std::erase_if(*profiles, [&](const ProfileData& profile) { return profile.playerId != playerId; });
  if (profiles->size() > 1) throw std::runtime_error("More than one profile for the player " + playerId);
  co_return profiles->empty() ? std::nullopt : std::optional(profiles->front());
}

UserStatusOnline::UserStatusOnline(const Value& row)
    : playerId(SummaryText(row, "playerId")), lastConnection(base::ToUtcDateTime(SummaryText(row, "lastConnection"))) {
  base::DateTime now = {SignedInUser().PlayerClock().ServerTime()};
  // The limit itself is already offline: with a limit of 5 minutes, 4 minutes ago is online and
  // exactly 5 is not. A connection dated ahead of the server's time gives a negative span and
  // counts as online.
  online = now - lastConnection < LoadedGameData().general.onlineStatusTime;
}

std::string UserStatusOnline::ToString() const {
  return fmt::format(" PlayerId: {}\n Online: {}\n LastConnection: {}\n\n", playerId, base::TextOf(online),
                     base::GeneralDateText(lastConnection));
}

}  // namespace Kalvon::SDK
