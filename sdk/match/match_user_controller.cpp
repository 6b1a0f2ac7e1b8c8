/*
 * Looks up each answer in the core's user when asked and keeps no copy, so the core must have a
 * user by then.
 */
#include "sdk/match/match_user_controller.h"

#include "sdk/core/core.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

std::string LocalUserController::UserId() const { return m_core.User()->UserID(); }
std::string LocalUserController::UserName() const { return m_core.User()->Alias(); }
std::int32_t LocalUserController::ExperienceLevel() const { return m_core.User()->ExperienceLevel(); }

std::optional<BaseMatchUserController::Cards> LocalUserController::DeckCards() const {
  Cards cards = m_core.User()->CurrentDeck().GetCardTemplates();
  // Positions in the result are therefore not deck slots.
  std::erase(cards, nullptr);  // empty slots
  return cards;
}

}  // namespace Kalvon::SDK
