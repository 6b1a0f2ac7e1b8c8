/*
 * Turns the backend's notice of withdrawn cards into lists of cards, rewards and deck changes,
 * then derives the notification's id from the cards.
 */
#include "sdk/user/deprecated_cards.h"

namespace Kalvon::SDK {

DeprecatedCard::DeprecatedCard(const Value& row) {
  Read(row, "name", name);
  Read(row, "level", level);
  Read(row, "copies", copies);
}

DeprecatedCardNotification::DeprecatedCardNotification(const Value& entry) : BackendNotification(entry) {
  Value cards = ReadList(Payload(), "deprecatedCardsFound", EOnNotFound::LogError);
  Value rewards = ReadList(Payload(), "rewardsGiven", EOnNotFound::LogError);
  Value replacements = ReadList(Payload(), "deckModifications", EOnNotFound::Warning);
  // All three lists must be present before any row is read. An empty list is still a list and
  // passes.
  if (!cards.IsList() || !rewards.IsList() || !replacements.IsList()) {
    throw std::runtime_error("The notice of withdrawn cards is incomplete");
  }
  m_cards = ReadRows<DeprecatedCard>(cards, "deprecatedCardsFound");
  for (const Value& reward : rewards.Items()) m_rewards.push_back(Item::FromQuantityForm(reward));
  m_deckModifications = ReadRows<SDK::DeckModifications>(replacements, "deckModifications");

  std::string id;
  // Cards "a1" and "b2" give the id "a1b2". The order counts: the same cards the other way round
  // give "b2a1".
  for (const DeprecatedCard& card : m_cards) id += card.name;
  SetID(id);
  SetType(std::string(TypeName));
}

}  // namespace Kalvon::SDK
