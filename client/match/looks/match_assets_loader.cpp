/*
 * Collects the cards that each member of the running match can field, has TexturesFactory make
 * their uniforms, and answers look-ups by card and team. InternalLoad waits for the decks and then
 * loads the raw material; OnSceneLoaded waits for the newest load to end and turns that material
 * into textures; InternalUnload drops them. GetCardsSet makes one set per member in team order and
 * the factory keeps that order, so GetUnitTextures can use a team index as list index as long as
 * each team has one member.
 */
#include "client/match/looks/match_assets_loader.h"

#include "client/app/core/app_core.h"
#include "client/match/looks/match_colours.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/json_tools.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr int kDeckPollMilliseconds = 100;

// Numbers become decimal text, so a card stored as 17 and one stored as "17" give the same id. A
// value of another type gives an empty string.
std::string TextIn(const base::Value& value) {
  if (auto number = value.As<std::int64_t>()) return std::to_string(*number);
  return value.As<std::string>().value_or("");
}

}  // namespace

DEFINE_FIELDS(ZarnMatchAssetsLoader, SceneAssetsLoader);

const ZarnMatchAssetsLoader* ZarnMatchAssetsLoader::Current() {
  const UnityCore* app = UnityCore::Instance();
  return app ? dynamic_cast<const ZarnMatchAssetsLoader*>(app->MatchSceneAssetsLoader()) : nullptr;
}

// Only the presence of the "deck" key counts, not its contents. A match without teams is not in
// sync, or the loops would find nothing amiss and report true.
bool ZarnMatchAssetsLoader::PlayersDecksInSync() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  if (!match || match->Teams().empty()) return false;
  for (const auto& team : match->Teams()) {
    for (const auto& member : team->Members()) {
      if (!member->CustomData().Find("deck")) return false;
    }
  }
  return true;
}

std::vector<std::string> ZarnMatchAssetsLoader::GetFreeUnitCards() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  if (!match || !match->Setup()) return {};
  const base::Value& setup = match->Setup()->sourceData;
  // The two categories before the snap depend on this match's setup; the six for kicks are the
  // same for each match.
  const std::string categories[] = {TextIn(setup["presnapFreeUnitsOCategory"]),
                                    TextIn(setup["presnapFreeUnitsDCategory"]),
                                    "kickoff_offense",
                                    "kickoff_defense",
                                    "punt_offense",
                                    "punt_defense",
                                    "fieldGoal_offense",
                                    "fieldGoal_defense"};
  TeamCardsSet units;
  const base::Value& data = match->GetCore().GameData()->sourceData;
  const base::Value rows = SDK::ReadList(data, "freeUnits", base::EOnNotFound::LogError);
  for (const base::Value& row : rows.Items()) {
    const std::string unit = TextIn(row["unit"]);
    // A unit listed under several wanted categories is still returned once, since AddCards skips
    // what it already holds.
    if (!unit.empty() && std::ranges::count(categories, TextIn(row["category"])) > 0) units.AddCards({unit});
  }
  return units.cards;
}

std::vector<TeamCardsSet> ZarnMatchAssetsLoader::GetCardsSet(const std::vector<std::string>& freeUnits) {
  std::vector<TeamCardsSet> sets;
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  if (!match) return sets;
  for (const auto& team : match->Teams()) {
    for (const auto& member : team->Members()) {
      TeamCardsSet& set = sets.emplace_back();
      // With the player on team 1, the members of team 0 become Visitor and those of team 1 Local.
      set.category = team->TeamIdx() == MatchColours::HomeTeamIndex() ? TeamCategory::Local : TeamCategory::Visitor;
      set.favoriteTeam = MatchColours::FavoriteTeamIdOf(*member);
      for (const base::Value& card : member->CustomData()["deck"].Items()) set.cards.push_back(TextIn(card));
      // Free units go in after the deck, and one that the deck already holds is not repeated.
      set.AddCards(freeUnits);
    }
  }
  return sets;
}

const UniformTexturesSet* ZarnMatchAssetsLoader::GetUnitTextures(std::string_view id, int teamIdx) const {
  if (m_teamTexturesList.empty()) {
    Logger::LogError("Texture list is empty");
    return nullptr;
  }
  // Both bounds are checked, so an index of -1, or of 2 in a list of two, ends in the log and
  // null.
  if (teamIdx >= 0 && teamIdx < std::ssize(m_teamTexturesList)) {
    const auto& ofTeam = m_teamTexturesList[static_cast<std::size_t>(teamIdx)];
    if (auto found = ofTeam.find(id); found != ofTeam.end()) return &found->second;
  }
  Logger::LogError("Cannot find texture for unit {} in team {}", id, teamIdx);
  return nullptr;
}

// A failure ends it too: the match then goes on in plain uniforms, where it would otherwise never begin.
Task<> ZarnMatchAssetsLoader::InternalLoad() {
  // Each load takes the next number. When load 2 begins while load 1 still polls, load 1 sees that
  // 1 is no longer the newest, leaves its loop and requests nothing.
  const int load = ++m_loadsBegun;
  try {
    // Losing the match ends the wait as well; the decks then count as not in sync and the next
    // step is skipped.
    while (load == m_loadsBegun && KalvonGameMatch::Current() && !PlayersDecksInSync()) {
      co_await base::MainQueue::Delay(kDeckPollMilliseconds);
    }
    if (load == m_loadsBegun && PlayersDecksInSync()) {
      Task<> loading =
          Ref(TexturesFactory::Instance())->LoadUniformResources(GetCardsSet(GetFreeUnitCards()), "Default");
      co_await loading;
    }
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Couldn't load the uniforms");
  }
  // An older load may end after a newer one. If load 2 has ended and load 1 follows, the maximum
  // keeps 2; a plain assignment would put back 1 and OnSceneLoaded would wait forever.
  m_lastLoadEnded = std::max(m_lastLoadEnded, load);
}

Task<> ZarnMatchAssetsLoader::OnSceneLoaded() {
  while (m_lastLoadEnded != m_loadsBegun) co_await base::MainQueue::Delay(kDeckPollMilliseconds);
  // The match or the factory may have gone during the wait, so both are looked up again here.
  if (!KalvonGameMatch::Current() || !TexturesFactory::Instance()) co_return;
  TeamTexturesList textures = co_await TexturesFactory::Instance()->CreateTexturesFromUniformResources();
  m_teamTexturesList = std::move(textures);
}

Task<> ZarnMatchAssetsLoader::InternalUnload() {
  m_teamTexturesList.clear();
  co_return;
}

}  // namespace Kalvon::ZarnVorda
