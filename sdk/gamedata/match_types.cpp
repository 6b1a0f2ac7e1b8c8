/*
 * Loads the match types and matchmaking parameters into two tables keyed by id, then links them in
 * a second stage. The constructor only fills the tables; InitializeReferences has to run
 * afterwards, or the matchmakingParameters pointer of every online setup stays null. Reading
 * errors are logged together with the data concerned and thrown on, while a failed lookup is
 * logged and answered with null.
 */
#include "sdk/gamedata/match_types.h"

namespace Kalvon::SDK {
namespace {

// Of two rows with one id the first stays.
template <class Row>
void AddFirst(ListedValuesDictionary<std::string, Row>& table, Row row) {
  if (table.ContainsKey(row.id)) {
    Logger::LogError("Trying to add the same matchsetup twice");
  } else {
    table.Add(row.id, std::move(row));
  }
}

template <class Row>
const Row* FindOrLog(const ListedValuesDictionary<std::string, Row>& table, std::string_view id,
                     std::string_view what) {
  const Row* found = table.Find(id);
  if (!found) Logger::LogError("Unknown {}: {}", what, id);
  return found;
}

// A failure is logged with the whole of what was being read, and passed on.
template <class F>
void ReadSetup(std::string_view what, const Value& data, F read) {
  // The calls nest: a bad grid is logged first with its "matchData" alone, then again with the
  // whole match row as the exception passes through the MatchSetup constructor.
  try {
    read();
  } catch (...) {
    Logger::Log("{} data : {}", what, base::WriteJson(data));
    Logger::LogException(std::current_exception(), "Failed to deserialize matchsetup game data");
    throw;
  }
}

}  // namespace

PlayFieldSetup PlayFieldSetup::CreateFromDictionary(const Value& data) {
  PlayFieldSetup setup;
  ReadSetup("PlayFieldSetup", data, [&] {
    Read(data, "gridRows", setup.rows);
    Read(data, "gridColumns", setup.columns);
    Read(data, "gridCellSize", setup.nodeSize);
    // Each of the three must lie in 1 to 255. A number still at its initial 0 fails here too.
    for (std::int32_t number : {setup.rows, setup.columns, setup.nodeSize}) {
      if (number < 1 || number > 255) throw std::out_of_range(fmt::format("No field has a grid of {}", number));
    }
  });
  setup.sourceData = data;
  return setup;
}

MatchSetup::MatchSetup(const Value& row) : sourceData(row) {
  ReadSetup("Matchsetup", row, [&] {
    if (!Read(row, "id", id, EOnNotFound::LogError)) throw std::runtime_error("A match type has no id");
    std::string modeName;
    Read(row, "mode", modeName, EOnNotFound::LogError);
    // An unknown mode becomes Offline, and InitializeReferences then leaves the setup without
    // matchmaking parameters.
    mode = base::ParseEnum<MatchMode>(modeName, true).value_or(MatchMode::Offline);
    playFieldSetup = PlayFieldSetup::CreateFromDictionary(ReadMap(row, "matchData", EOnNotFound::Log));
    Read(row, "handLength", handLength);
    Read(row, "maxMana", maxMana);
    Read(row, "startMana", startMana);
    Read(row, "manaRegeneration", manaRegeneration);
    Read(row, "duration", duration);
    // Read only for the warning when the key is missing. The number is thrown away and
    // totalPlayers keeps its 2.
    std::int32_t ignored = 0;
    Read(row, "totalPlayers", ignored, EOnNotFound::Warning);
    Read(row, "fixedCardLevel", fixedCardLevel, EOnNotFound::Nothing);
    Read(row, "maxCardLevel", maxCardLevel, EOnNotFound::Nothing);
    Read(row, "shuffleCards", shuffleCards, EOnNotFound::Nothing);
    Read(row, "enableSkillRating", enableSkillRating, EOnNotFound::Nothing);
    Read(row, "matchmakingParameters", matchmakingParametersId, EOnNotFound::Nothing);
  });
}

// A fixed level beats the limit: fixed 9 with maximum 5 gives 9. With no fixed level and maximum
// 5, a card of level 7 plays at 5 and one of level 3 stays at 3.
std::int32_t MatchSetup::GetCardLevel(std::int32_t cardLevel) const {
  if (fixedCardLevel != 0) return fixedCardLevel;
  return maxCardLevel != 0 ? std::min(maxCardLevel, cardLevel) : cardLevel;
}

MatchTypes::MatchTypes(const Value& titleData) {
  LogAndRethrow("Failed to load Matches GameData", [&] {
    Value matchTypes = ReadList(titleData, "matchTypes");
    Value parameters = ReadList(titleData, "matchmakingParameters");
    // Read once and handed to every set of parameters, which picks out the rows with its own id.
    Value levels = ReadList(titleData, "matchmakingParametersLevel", EOnNotFound::Nothing);
    ForEachRow(matchTypes, "matchTypes", [&](const Value& row) { AddFirst(m_data, MatchSetup(row)); });
    ForEachRow(parameters, "matchmakingParameters",
               [&](const Value& row) { AddFirst(m_matchmakingParameters, MatchmakingParameters(row, levels)); });
  });
}

void MatchTypes::InitializeReferences() {
  for (MatchSetup& setup : m_data) {
    // Other modes are passed over, so that an id they leave empty does not log an error.
    if (setup.mode != MatchMode::Online) continue;
    // A raw pointer into m_matchmakingParameters, good only while that table keeps its entries in
    // place. An unknown id leaves null, so users must test it.
    setup.matchmakingParameters = GetMatchmakingParameters(setup.matchmakingParametersId);
  }
}

const MatchSetup* MatchTypes::GetMatchSetup(std::string_view matchType) const {
  return FindOrLog(m_data, matchType, "matchType");
}

const MatchmakingParameters* MatchTypes::GetMatchmakingParameters(std::string_view id) const {
  return FindOrLog(m_matchmakingParameters, id, "matchmaking parameters");
}

}  // namespace Kalvon::SDK
