/*
 * Reads three seed files once, when the object is made, and keeps the game tables of one day
 * beside them. Refresh replaces the tables when the day has changed, and GetTables lends out a
 * reference to them, so a refresh while such a reference is held would leave it dangling.
 */
#include "server/content.h"

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/text.h"
#include "platform/services/title_data.h"
#include "server/refusal.h"

namespace server {
namespace {

Value ReadSeedFile(const std::filesystem::path& file) {
  std::optional<Value> content = base::ParseJson(base::ReadFile(file).value_or(""));
  if (content && content->IsMap()) return *content;
  base::Logger::LogError("{} is missing or no JSON object", file.string());
  return {};
}

}  // namespace

// The text is written from a copy, because some records note things in their rows while they load.
Tables::Tables(const Value& titleData)
    : GameData(titleData.Clone()), dropTables(titleData), json(base::WriteJson(titleData)) {}

Content::Content(std::filesystem::path dataFolder, const std::filesystem::path& newPlayerFile)
    : m_dataFolder(std::move(dataFolder)),
      m_catalog(ReadSeedFile(m_dataFolder / "backend/catalog.json")),
      m_live(ReadSeedFile(m_dataFolder / "backend/live.json")),
      m_newPlayer(ReadSeedFile(newPlayerFile)) {
  Refresh();
}

void Content::Refresh() {
  std::int64_t now = base::UtcNow();
  if (m_tables && m_day == StartOfDay(now)) return;
  m_day = StartOfDay(now);
  try {
    // The new tables are built in full before they take the place of the old, so a failure leaves
    // the old ones standing.
    m_tables = std::make_unique<Tables>(services::ReadTitleData(m_dataFolder / "gamedata", now));
    m_failureLogged = false;
  } catch (const std::exception& failure) {
    // exchange raises the flag and gives its old value: a row of failures makes one line in the
    // log, until a load succeeds.
    if (!std::exchange(m_failureLogged, true)) {
      base::Logger::LogError("The server has no game data: {}", failure.what());
    }
  }
}

const Tables& Content::GetTables() const {
  if (!m_tables) Refuse(Code::INTERNAL_ERROR, "The game data is not available");
  return *m_tables;
}

Value Content::Population() const { return ReadSeedFile(m_dataFolder / "backend/population.json"); }

Value Content::NewPlayer() const {
  if (!HasNewPlayer()) Refuse(Code::INTERNAL_ERROR, "No new player can be made");
  return m_newPlayer.Clone();
}

// Finds a word inside longer ones as well, whatever the case, since both sides are lowered.
bool Content::HasBlockedWord(std::string_view text) const {
  std::string lower = base::ToLower(text);
  return std::ranges::any_of(m_live["blockedWords"].Items(), [&](const Value& word) {
    return lower.find(base::ToLower(Text(word))) != std::string::npos;
  });
}

}  // namespace server
