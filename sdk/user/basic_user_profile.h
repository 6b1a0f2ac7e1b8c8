#pragma once
// What every player's profile shows. References into it last until its next update.

#include "sdk/user/card_collection.h"
#include "sdk/user/deck.h"
#include "sdk/user/user_profile_data.h"

namespace Kalvon::SDK {

class Clan;
struct PersistentData;
struct StadiumDataObject;

class BasicUserProfile : public base::Lifetime {
 public:
  struct StatComparison {
    std::string id;
    std::string own;
    std::string other;
  };

  BasicUserProfile(const BasicUserProfile&) = delete;
  BasicUserProfile& operator=(const BasicUserProfile&) = delete;

  const std::string& PlayFabId() const { return m_playFabId; }  // the account's id
  const std::string& UserID() const { return m_playFabId; }
  const std::string& AccountType() const { return m_values.accountType; }
  const std::string& Avatar() const { return m_values.userAvatar; }
  std::string Alias() const;  // without blanks at its ends
  const SDK::InfoAlias& InfoAlias() const { return m_values.infoAliasData; }

  std::int32_t Experience() const { return m_values.experience; }
  std::int32_t ExperienceLevel() const { return m_values.experienceLevel; }
  std::int32_t SkillRating() const { return m_values.skillRating; }
  std::int32_t MaxSkillRatingReached() const { return m_values.maxSkillRatingReached; }
  const SDK::Streak& Streak() const { return m_values.streak; }
  const LastMatchInfoData& LastMatchInfo() const { return m_values.lastMatchInfo; }

  // For the rating and for the highest one reached; null without game data.
  const StadiumDataObject* CurrentStadium() const;
  const StadiumDataObject* HighestStadium() const;
  std::int32_t CurrentStadiumIndex() const;  // 0 without game data

  SDK::CardCollection& CardCollection() { return m_cardCollection; }
  const SDK::CardCollection& CardCollection() const { return m_cardCollection; }
  const std::vector<Deck>& Decks() const { return m_decks; }
  std::int32_t GetDeckCount() const { return static_cast<std::int32_t>(m_decks.size()); }
  Deck* GetDeck(std::int32_t deckIndex);  // null when there is no such deck
  std::int32_t CurrentDeckIndex() const { return m_currentDeckIndex; }
  Deck& CurrentDeck();  // having none is an exception
  const Deck& CurrentDeck() const;

  const Value& CustomData() const { return m_values.customData; }  // a map or none, like the next
  const Value& Statistics() const { return m_values.statistics; }  // flattened: "matches.won"
  const SDK::DailyStatistics& DailyStatistics() const { return m_values.dailyStatisticsData; }

  // The statistics that profiles show, in the game data's order; "0" for one that a player lacks.
  std::vector<StatComparison> CompareStats(const BasicUserProfile& other) const;

  const std::shared_ptr<SDK::Clan>& Clan() const { return m_clan; }  // null until somebody has asked for it
  bool HasClan() const;
  void ResetClan();  // a new, empty record
  base::Task<> GetClanAsync();
  base::Task<> ProcessBackendData_ClanAsync() { return GetClanAsync(); }

 protected:
  explicit BasicUserProfile(Core& core) : m_core(core), m_cardCollection(core) {}
  ~BasicUserProfile() = default;

  // Values and cards; with initializing also the decks and which of them is the current one.
  void Take(const std::shared_ptr<PersistentData>& document, bool initializing);
  void Take(const BasicUserProfile& other);

  Core& m_core;
  std::string m_playFabId;
  UserProfileData m_values;
  std::int32_t m_currentDeckIndex = 0;

 private:
  void TakeValues(const UserProfileData& values);
  void TakeDecks(const DecksData& decks);

  SDK::CardCollection m_cardCollection;
  std::vector<Deck> m_decks;
  std::shared_ptr<SDK::Clan> m_clan;
};

}  // namespace Kalvon::SDK
