#pragma once
// The teams of a match and their members: what the screens show of the simulation, and what is counted for the backend.
//
// Statistics are shared maps. Member, team, controller and statistics record all hold the same ones, so that each sees
// every count at once; a clone would go stale.

#include <memory>
#include <string_view>

#include "platform/base/event.h"
#include "platform/base/value.h"
#include "sdk/match/match_user_controller.h"

namespace Kalvon::SDK {

class MatchTeam;

class MatchTeamMember {
 public:
  using Cards = BaseMatchUserController::Cards;

  // Counts by card name and statistic, and their sums by statistic.
  class EntityStats {
   public:
    EntityStats() = default;
    explicit EntityStats(const base::Value& stats);  // what is no whole number in a map of maps is left out

    const base::Value& Stats() const { return m_stats; }
    const base::Value& StatsSum() const { return m_statsSum; }
    void CollectStat(std::string_view entityId, std::string_view statId, std::int32_t statValue);

   private:
    base::Value m_stats = base::Value::Map();
    base::Value m_statsSum = base::Value::Map();
  };

  MatchTeamMember(const MatchTeamMember&) = delete;

  BaseMatchUserController& Controller() const { return *m_controller; }
  MatchTeam& Team() const { return m_team; }
  std::string UserId() const { return m_controller->UserId(); }
  std::string UserName() const { return m_controller->UserName(); }
  const std::optional<std::string>& StadiumId() const { return m_stadiumId; }

  // ---- The simulation's state, pushed by its host

  float Mana() const { return m_mana; }
  const Cards& CardsInHand() const { return m_cardsInHand; }  // null for an empty slot
  const CardTemplate* NextCard() const { return m_nextCard; }
  std::int32_t SelectedCardIdx() const { return m_selectedCardIdx; }  // -1: none

  void UpdateMana(float mana);
  void UpdateSelectedCard(std::int32_t selectedCard);
  void UpdateCardsInHand(const Cards& cardsInHand, const CardTemplate* nextCard);  // only with another next card

  base::Event<MatchTeamMember&, std::int32_t> OnManaUpdated;  // when the whole part changes
  base::Event<MatchTeamMember&> OnCardsInHandUpdated;
  base::Event<MatchTeamMember&, std::int32_t> OnSelectedCardChanged;

  // ---- Statistics

  EntityStats& CardStats() { return m_cardStats; }
  EntityStats& UnitStats() { return m_unitStats; }  // by the card that brought the unit
  const base::Value& OtherStats() const { return m_otherStats; }
  const base::Value& Stats() const { return m_stats; }        // {"cards", "units", "other"}
  const base::Value& StatsSum() const { return m_statsSum; }  // {"cards", "units"}

  void CollectStat(std::string_view statId, std::int32_t statValue);  // adds
  void CollectStat(std::string_view statId, bool statValue);          // sets 1 or 0

  // ---- What the game attaches

  const base::Value& CustomData() const { return m_customData; }
  base::Value GetCustomData(std::string_view key) const;  // a missing key is an error in the log
  void SetCustomData(std::string key, base::Value value);

 private:
  friend class MatchTeam;
  MatchTeamMember(std::unique_ptr<BaseMatchUserController> controller, MatchTeam& team,
                  std::optional<std::string> stadiumId, const base::Value& userStats, const base::Value& customData);

  std::unique_ptr<BaseMatchUserController> m_controller;
  MatchTeam& m_team;
  std::optional<std::string> m_stadiumId;
  float m_mana = 0;
  Cards m_cardsInHand;
  const CardTemplate* m_nextCard = nullptr;
  std::int32_t m_selectedCardIdx = -1;
  EntityStats m_cardStats;
  EntityStats m_unitStats;
  base::Value m_otherStats;
  base::Value m_stats;
  base::Value m_statsSum;
  base::Value m_customData;
};

class MatchTeam {
 public:
  explicit MatchTeam(std::int32_t teamIdx, const base::Value& customData = {});
  MatchTeam(const MatchTeam&) = delete;

  // A member who re-enters a running match brings his entry of the statistics.
  // A user id that the team has already is an exception.
  MatchTeamMember& AddMember(std::unique_ptr<BaseMatchUserController> controller,
                             std::optional<std::string> stadiumId = {}, const base::Value& userStats = {},
                             const base::Value& customData = {});

  // Teams and members have the same numbers in the simulation.
  std::int32_t TeamIdx() const { return m_teamIdx; }
  const std::vector<std::unique_ptr<MatchTeamMember>>& Members() const { return m_members; }
  bool HasMember(std::string_view userId) const;

  std::int32_t Score() const { return m_score; }
  void UpdateScore(std::int32_t score);
  base::Event<MatchTeam&, std::int32_t> OnScoreUpdated;

  const base::Value& Stats() const { return m_stats; }  // the members', by user id
  const base::Value& StatsSum() const { return m_statsSum; }

  const base::Value& CustomData() const { return m_customData; }
  base::Value GetCustomData(std::string_view key) const;  // a missing key is an error in the log
  void SetCustomData(std::string key, base::Value value);

 private:
  std::int32_t m_teamIdx;
  std::int32_t m_score = 0;
  std::vector<std::unique_ptr<MatchTeamMember>> m_members;
  base::Value m_stats = base::Value::Map();
  base::Value m_statsSum = base::Value::Map();
  base::Value m_customData;
};

using MatchTeams = std::vector<std::unique_ptr<MatchTeam>>;

}  // namespace Kalvon::SDK
