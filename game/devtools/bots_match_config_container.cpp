/*
 * Turns a JSON list of match series into configs that can be played. A config name becomes a path
 * under the core's data folder, the file's text goes on to the JSON reader, and the rows are
 * converted in the order of the list. A failure handled here is logged and answered with an empty
 * optional, so the caller has to test the result first.
 */
#include "game/devtools/bots_match_config_container.h"

#include "platform/base/file.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::SDK {
namespace {

BotsMatchConfig ReadBotsMatchConfig(const Value& row, const GameData& gameData) {
  BotsMatchConfig config;
  std::string eventId;
  Value teams;
  base::TryGetString(row, "name", config.name);
  base::TryGetInt(row, "count", config.count);
  base::TryGetString(row, "event", eventId);
  base::TryGetList(row, "teams", teams);
  config.event = gameData.events.definitions.Find(eventId);
  for (const Value& team : teams.Items()) {
    // The throw leaves the loop over the rows as well: with [["rookie1"], 7] as teams, the 7
    // discards the file although the first team was fine.
    if (!team.IsList()) throw std::runtime_error("A team is no list");
    std::vector<std::string>& members = config.teams.emplace_back().members;
    // A member that yields no string stays as an empty name, so the team keeps its size.
    for (const Value& member : team.Items()) members.push_back(member.As<std::string>().value_or(""));
  }
  return config;
}

}  // namespace

std::optional<BotsMatchConfigContainer> BotsMatchConfigContainer::LoadFromFile(const Core& core,
                                                                               const std::string& configName) {
  const std::filesystem::path path = core.DataFolder() / BasePath / (configName + ".json");
  if (std::optional<std::string> json = base::ReadFile(path)) return LoadFromJson(core, *json);
  Logger::LogError("Failed to read bots match config: {}", path.string());
  return std::nullopt;
}

std::optional<BotsMatchConfigContainer> BotsMatchConfigContainer::LoadFromJson(const Core& core,
                                                                               std::string_view json) {
  try {
    // Local to the try block, so rows read before a failure are dropped with it.
    BotsMatchConfigContainer container;
    const Value rows = base::DeserializeList(json);
    for (const Value& row : rows.Items()) container.elements.push_back(ReadBotsMatchConfig(row, *core.GameData()));
    return container;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to deserialize bots config json!");
    return std::nullopt;
  }
}

}  // namespace Kalvon::SDK
