/*
 * Issues tokens, finds their owners and decides for whom a call speaks. The database holds tokens
 * as keyed hashes, so a lookup hashes what is shown and compares. Authenticate goes from proof to
 * token, owner and ban, and fills in the call last; its failures are thrown as ServiceErrors.
 */
#include "server/sessions.h"

#include "platform/base/clock.h"
#include "platform/base/date_time.h"

namespace server {
namespace {

constexpr std::int64_t TokenLifeMs = 30 * base::DayMs;

}  // namespace

std::string IssueToken(World& world, TokenKind kind, const std::string& player) {
  // The plain token leaves only through the return value: the row keeps its hash, so it cannot be
  // read back later.
  std::string token = NewToken();
  world.db.Run("INSERT INTO tokens (token_hash, kind, player, issued) VALUES (?, ?, ?, ?)",
               {world.secrets.Hash(token), static_cast<int>(kind), player, base::UtcNow()});
  return token;
}

std::optional<std::string> OwnerOfToken(World& world, TokenKind kind, std::string_view token) {
  // The kind has to match too, so a realtime token does not pass as a session ticket.
  Value owner = world.db.Cell("SELECT player FROM tokens WHERE token_hash = ? AND kind = ?",
                              {world.secrets.Hash(token), static_cast<int>(kind)});
  return owner.As<std::string>();
}

void ForgetOldTokens(World& world) {
  world.db.Run("DELETE FROM tokens WHERE issued < ?", {base::UtcNow() - TokenLifeMs});
}

void Authenticate(Call& call, services::Proof proof, const services::AuthenticationContext& context) {
  if (proof == services::Proof::None) return;
  bool byTicket = proof == services::Proof::SessionTicket;
  const std::string& shown = byTicket ? context.sessionTicket : context.entityToken;
  if (shown.empty()) Fail(ErrorCode::NotAuthenticated, "Nobody is signed in");

  auto owner = OwnerOfToken(call.world, byTicket ? TokenKind::SessionTicket : TokenKind::EntityToken, shown);
  if (!owner && byTicket) Fail(ErrorCode::InvalidSessionTicket, "The session ticket is not known");
  if (!owner) Fail(ErrorCode::EntityTokenInvalid, "The entity token is not known");
  // Comes before the call is filled in, so a banned player's id does not get into it.
  FailIfBanned(call.world, *owner);

  call.playerId = *owner;
  // The same value as token_hash, so the row of this session can be found again.
  call.session = call.world.secrets.Hash(shown);
  call.world.SpeaksFor(call.link, *owner);
}

// A ban holds while its reason is not empty and its end is 0 or still ahead.
std::optional<services::ServiceError> BanOf(World& world, const std::string& player) {
  Value ban = world.db.Row(
      "SELECT ban_reason, ban_until FROM players "
      "WHERE id = ? AND ban_reason != '' AND (ban_until = 0 OR ban_until > ?)",
      {player, base::UtcNow()});
  if (ban.IsNone()) return std::nullopt;
  // For a ban with an end, substr skips the ten characters of the date and the T, and takes hours
  // and minutes, such as 18:30.
  std::int64_t until = Number(ban["ban_until"]);
  // The client passes over a ban without details, and shows the end as it stands here.
  const std::string end =
      until == 0 ? "Indefinite" : fmt::format("{} {} UTC", IsoDate(until), IsoTime(until).substr(11, 5));
  services::ErrorDetails details = {{Text(ban["ban_reason"]), {end}}};
  return services::MakeError(ErrorCode::AccountBanned, "The account is banned", std::move(details));
}

void FailIfBanned(World& world, const std::string& player) {
  if (std::optional<services::ServiceError> ban = BanOf(world, player)) throw *ban;
}

// The entity's id is the title_id column, not the id that tokens and calls carry.
services::EntityKey EntityOf(World& world, const std::string& player) {
  return {Text(world.db.Cell("SELECT title_id FROM players WHERE id = ?", {player})), "title_player_account"};
}

void FailUnlessOwn(Call& call, const services::EntityKey& entity) {
  services::EntityKey own = EntityOf(call.world, call.playerId);
  if (entity.id != own.id || entity.type != own.type) {
    Fail(ErrorCode::EntityTokenInvalid, "The token belongs to another entity");
  }
}

}  // namespace server
