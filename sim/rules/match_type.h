#pragma once
// What one match type changes: how the match begins, which free units come, the odds, and rules of its own.

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/simulation/assets.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

class UnitInteractionsOdds;

class MatchTypeData : public AssetOf<MatchTypeData> {
 public:
  // The match type's row of the game data. A missing key gives 0, false or none.
  MatchTypeData(const base::Value& titleData, const base::Value& matchType);
  ~MatchTypeData() override;

  std::string matchTypeId;
  bool online = false;       // a match against another device: developers' switches do nothing
  int highestCardLevel = 0;  // 0 for any
  std::optional<PossessionStart> team0InitialPossession;
  int offenseStartScore = 0;
  int defenseStartScore = 0;
  bool skipKickoff = false;
  int lineStartYard = 0;  // from the offence's own goal line
  int startTime = 0;      // seconds on the clock; 0 for the whole match
  bool enableManaSpeedUp = false;
  bool showLastSecondsUI = false;
  int timeout = 0;
  FP throwReceiverInterceptorsRadius = 0;
  std::string presnapFreeUnitsOCategory;
  std::string presnapFreeUnitsDCategory;
  bool enablePassReaction = false;
  int pointsForForceWin = 50;

  const UnitInteractionsOdds& InteractionsOdds() const { return *m_odds; }

 private:
  void InitInteractionOdds(const base::Value& titleData);

  std::unique_ptr<const UnitInteractionsOdds> m_odds;
};

// A rule that the game data switch on for a match type, with its arguments by position.
class MatchTypesRule {
 public:
  virtual ~MatchTypesRule() = default;
  virtual void Load(std::span<const base::Value> args) = 0;
  virtual void Add(std::span<const base::Value>) {}  // a further entry of the same rule
};

class DownsToChangePossessionRule : public MatchTypesRule {
 public:
  void Load(std::span<const base::Value> args) override;
  int numberOfDowns = 0;
};

class ExhaustedMagnitudeRule : public MatchTypesRule {
 public:
  void Load(std::span<const base::Value> args) override;
  FP magnitude = 0;
};

class MatchTypesRulesData : public AssetOf<MatchTypesRulesData> {
 public:
  MatchTypesRulesData(const base::Value& titleData, std::string matchType);
  ~MatchTypesRulesData() override;

  // None when the match type does not have the rule.
  template <class Rule>
  const Rule* GetRule() const {
    return GetRule<Rule>(m_matchType);
  }
  template <class Rule>
  const Rule* GetRule(const std::string& matchType) const {
    auto rules = m_rulesByMatchType.find(matchType);
    if (rules == m_rulesByMatchType.end()) return nullptr;
    for (const Entry& entry : rules->second) {
      if (auto* rule = dynamic_cast<const Rule*>(entry.rule.get())) return rule;
    }
    return nullptr;
  }

 private:
  struct Entry {
    std::string type;
    std::unique_ptr<MatchTypesRule> rule;
  };
  std::map<std::string, std::vector<Entry>> m_rulesByMatchType;
  std::string m_matchType;
};

// Growth by card level.
class LevelFactorData : public AssetOf<LevelFactorData> {
 public:
  explicit LevelFactorData(const base::Value& titleData);
  FP Factor(int level) const;  // levels beyond the list have the last one's

 private:
  std::vector<FP> m_factors;
};

}  // namespace Kalvon::ZarnVorda
