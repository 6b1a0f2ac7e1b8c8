#pragma once
// The kinds of match: field, hand, energy, length, and against whom.

#include "sdk/gamedata/matchmaking_parameters.h"

namespace Kalvon::SDK {

enum class MatchMode { Offline, Online, Replay };

// The grid that the field is made of.
struct PlayFieldSetup {
  std::int32_t rows = 0;
  std::int32_t columns = 0;
  std::int32_t nodeSize = 0;
  Value sourceData;

  static PlayFieldSetup CreateFromDictionary(const Value& data);
};

struct MatchSetup {
  std::string id;
  MatchMode mode = MatchMode::Offline;
  PlayFieldSetup playFieldSetup;
  std::int32_t handLength = 0;
  std::int32_t maxMana = 0;
  std::int32_t startMana = 0;
  std::int32_t manaRegeneration = 0;
  std::int32_t duration = 0;        // seconds
  std::int32_t totalPlayers = 2;    // whatever the data says
  std::int32_t fixedCardLevel = 0;  // 0: each card plays at its own level
  std::int32_t maxCardLevel = 0;    // 0: no limit
  bool shuffleCards = false;
  bool enableSkillRating = false;
  std::string matchmakingParametersId;
  const SDK::MatchmakingParameters* matchmakingParameters = nullptr;  // online matches only
  Value sourceData;                                                   // with the keys that the match itself reads

  MatchSetup() = default;
  explicit MatchSetup(const Value& row);

  // The level at which a card of the player's plays in this match.
  std::int32_t GetCardLevel(std::int32_t cardLevel) const;
};

class MatchTypes {
 public:
  MatchTypes() = default;
  explicit MatchTypes(const Value& titleData);
  void InitializeReferences();

  const ListedValuesDictionary<std::string, MatchSetup>& GetAllTypes() const { return m_data; }

  // Null for an unknown id, with an error in the log.
  const MatchSetup* GetMatchSetup(std::string_view matchType) const;
  const MatchmakingParameters* GetMatchmakingParameters(std::string_view id) const;

 private:
  ListedValuesDictionary<std::string, MatchSetup> m_data;
  ListedValuesDictionary<std::string, MatchmakingParameters> m_matchmakingParameters;
};

}  // namespace Kalvon::SDK
