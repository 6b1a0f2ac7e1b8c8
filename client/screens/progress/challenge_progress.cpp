/*
 * Passes each question about a challenge on to whichever of the two SDK records the variant holds,
 * so that one row and one list can serve both kinds. The ratio and the finished and claimable
 * tests in the header are worked out from these calls anew each time. Apart from that, a daily
 * challenge's deep link is looked up by id in a table read from the game data's sheet.
 */
#include "client/screens/progress/challenge_progress.h"

#include "client/screens/store/per_game_data.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {
namespace {

// Of two rows with one id the first holds.
struct DailyChallengeTemplates : std::map<std::string, ZarnDailyChallengesInfo> {
  // A missing sheet is logged and leaves the table empty, so that lookups give null. A row without
  // an id is filed under the empty string.
  explicit DailyChallengeTemplates(const SDK::GameData& data) {
    base::Value sheet;
    if (!TryGetList(data.sourceData, "challengesTemplates", sheet, base::EOnNotFound::LogError)) return;
    for (const base::Value& row : sheet.Items()) {
      const std::string id = row["id"].As<std::string>().value_or("");
      try_emplace(id, ZarnDailyChallengesInfo{id, row["deepLink"].As<std::string>().value_or("")});
    }
  }
};

}  // namespace

// The lambda returns an address because its deduced return type would otherwise copy the string,
// and the reference given back here would dangle. The next three do the same.
const std::string& ChallengeProgress::GetID() const {
  return *std::visit([](const auto& progress) { return &progress.ID(); }, m_progress);
}

const std::string& ChallengeProgress::GetField() const {
  return *std::visit([](const auto& progress) { return &progress.Definition().field; }, m_progress);
}

const std::string& ChallengeProgress::GetBundle() const {
  return *std::visit([](const auto& progress) { return &progress.Definition().bundle; }, m_progress);
}

const std::string& ChallengeProgress::GetAsset() const {
  return *std::visit([](const auto& progress) { return &progress.Definition().asset; }, m_progress);
}

float ChallengeProgress::Current() const {
  return std::visit([](const auto& progress) { return progress.Current(); }, m_progress);
}

float ChallengeProgress::Target() const {
  return std::visit([](const auto& progress) { return progress.Target(); }, m_progress);
}

bool ChallengeProgress::IsClaimed() const {
  return std::visit([](const auto& progress) { return progress.IsClaimed(); }, m_progress);
}

std::string ChallengeProgress::ToString() const {
  return std::visit([](const auto& progress) { return progress.ToString(); }, m_progress);
}

const ZarnDailyChallengesInfo* DailyChallengesInfoUtil::TryGetInfoData(const std::string& id) {
  const auto& templates = PerGameData<DailyChallengeTemplates>();
  const auto found = templates.find(id);
  return found == templates.end() ? nullptr : &found->second;
}

}  // namespace Kalvon::ZarnVorda
