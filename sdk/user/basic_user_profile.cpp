/*
 * Holds a player's values, cards, decks and clan, and derives stadiums and statistics from them
 * with the core's game data. The contents arrive through Take, either from a persistent document
 * or from another profile. The lookups that need game data cope with its absence and give null, 0
 * or an empty list.
 */
#include "sdk/user/basic_user_profile.h"

#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/user/persistent_data.h"

namespace Kalvon::SDK {

std::string BasicUserProfile::Alias() const { return std::string(base::Trim(InfoAlias().alias)); }

const StadiumDataObject* BasicUserProfile::CurrentStadium() const {
  return m_core.GameData() ? m_core.GameData()->stadium.GetHighestStadium(SkillRating()) : nullptr;
}

const StadiumDataObject* BasicUserProfile::HighestStadium() const {
  return m_core.GameData() ? m_core.GameData()->stadium.GetHighestStadium(MaxSkillRatingReached()) : nullptr;
}

// Index 0 is also the answer when there is no stadium or no game data.
std::int32_t BasicUserProfile::CurrentStadiumIndex() const {
  const StadiumDataObject* stadium = CurrentStadium();
  return stadium ? stadium->index : 0;
}

Deck* BasicUserProfile::GetDeck(std::int32_t deckIndex) {
  auto found = std::ranges::find(m_decks, deckIndex, &Deck::DeckIndex);
  return found == m_decks.end() ? nullptr : &*found;
}

// The checked access throws for an index without a deck; a negative one becomes huge in the cast
// and throws as well.
Deck& BasicUserProfile::CurrentDeck() { return m_decks.at(static_cast<std::size_t>(m_currentDeckIndex)); }
const Deck& BasicUserProfile::CurrentDeck() const { return m_decks.at(static_cast<std::size_t>(m_currentDeckIndex)); }

std::vector<BasicUserProfile::StatComparison> BasicUserProfile::CompareStats(const BasicUserProfile& other) const {
  std::vector<StatComparison> rows;
  if (!m_core.GameData()) {
    Logger::LogWarning("ProfileGameplayStatsData visible is null");
    return rows;
  }
  // A statistic that is missing on either side is shown as "0", so each row has two values.
  auto textOf = [](const Value& statistic) { return statistic.IsNone() ? "0" : base::TextOf(statistic); };
  for (const ProfileGameplayStatsDefinition& stat : m_core.GameData()->profileGameplayStatsData) {
    if (stat.visible) rows.push_back({stat.id, textOf(Statistics()[stat.id]), textOf(other.Statistics()[stat.id])});
  }
  return rows;
}

bool BasicUserProfile::HasClan() const { return m_clan && !base::IsBlank(m_clan->Id()); }

void BasicUserProfile::ResetClan() { m_clan = std::make_shared<SDK::Clan>(*this); }

base::Task<> BasicUserProfile::GetClanAsync() {
  Logger::Log("Clan");
  if (!m_clan) ResetClan();
  co_await m_clan->GetUserClan();
  Logger::Log("Clan -->{}", m_clan->Id());
}

void BasicUserProfile::Take(const std::shared_ptr<PersistentData>& document, bool initializing) {
  // The cards must come before the decks, because TakeDecks checks the names against this
  // collection.
  m_cardCollection.ProcessBackendData_CardCollection({document, &document->cardCollection});
  TakeValues(document->userProfile);
  // Later documents update cards and values but leave the decks and the chosen deck alone.
  if (!initializing) return;
  // The document counts decks from 1 and the index from 0, so 3 becomes 2.
  m_currentDeckIndex = std::max(m_values.currentDeck, 0) - 1;
  TakeDecks(document->decks);
}

void BasicUserProfile::Take(const BasicUserProfile& other) {
  m_cardCollection.ProcessBackendData_CardCollection(other.m_cardCollection);
  TakeValues(other.m_values);
  m_currentDeckIndex = other.m_currentDeckIndex;
  m_decks = other.m_decks;
}

void BasicUserProfile::TakeValues(const UserProfileData& values) {
  m_values = values;
  Logger::Log("Profile SkillRating: {} Streak: {} lastMatchId: {} finishedAt: {}", SkillRating(), Streak().ToString(),
              LastMatchInfo().matchId, LastMatchInfo().finishedAt);
}

void BasicUserProfile::TakeDecks(const DecksData& decks) {
  Logger::Log("Loading decks");
  m_decks.clear();
  // Each deck is copied, so clearing a name does not touch the document. An unknown card leaves an
  // empty name in its place, and the other cards keep their positions.
  for (DecksData::DeckCards names : decks.decks) {
    for (std::string& name : names) {
      if (name.empty() || m_cardCollection.HasCard(name)) continue;
      Logger::LogError("Couldn't find card status of card [{}]", name);
      name.clear();
    }
    m_decks.emplace_back(GetDeckCount(), std::move(names));
  }
}

}  // namespace Kalvon::SDK
