#pragma once
// The tokens by which a player shows who he is, and the ban that shuts him out.

#include "server/call.h"

namespace server {

enum class TokenKind { SessionTicket, EntityToken, Realtime, Chat };  // as the table has them

std::string IssueToken(World& world, TokenKind kind, const std::string& player);
std::optional<std::string> OwnerOfToken(World& world, TokenKind kind, std::string_view token);
void ForgetOldTokens(World& world);

// Tells the call who makes it, or fails.
void Authenticate(Call& call, services::Proof proof, const services::AuthenticationContext& context);

std::optional<services::ServiceError> BanOf(World& world, const std::string& player);
void FailIfBanned(World& world, const std::string& player);

services::EntityKey EntityOf(World& world, const std::string& player);
void FailUnlessOwn(Call& call, const services::EntityKey& entity);

}  // namespace server
