/*
 * Adds up named counts over many matches and prints them as text or as a table of averages. Each
 * play and each result is broken down into names in one map, m_counts. ToText writes that map as
 * lines that AddText reads back and adds, so tallies from separate runs can be merged. Table only
 * reads: it divides one count by another, and its names have to be spelled exactly as they were
 * added.
 */
#include "sim/host/match_tally.h"

#include <fmt/format.h>

#include <charconv>

#include "platform/base/text.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {

// A name comes into being with its first count, starting from 0, even if that count is 0 itself.
void MatchTally::Add(std::string_view name, std::int64_t count) {
  auto place = m_counts.find(name);
  if (place == m_counts.end()) place = m_counts.emplace(name, 0).first;
  place->second += count;
}

// Reads a missing name as 0 without creating it, so printing a table doesn't add lines to ToText.
std::int64_t MatchTally::operator[](std::string_view name) const {
  auto found = m_counts.find(name);
  return found == m_counts.end() ? 0 : found->second;
}

// ---- What counts as what

void MatchTally::Add(const PlayRecord& play) {
  using Kind = PlayMoment::Kind;
  Add("plays");
  if (play.stuck) Add("stuck plays");
  for (const PlayRecord::Card& card : play.cards) {
    if (!card.card) continue;
    Add("cards");
    Add("card " + card.card->name);
    if (const UnitAttributes* unit = card.card->GetUnitAttributes()) Add("archetype " + unit->Archetype());
  }

  constexpr std::pair<Kind, std::string_view> Counted[] = {
      {Kind::Kickoff, "kick-offs"},
      {Kind::Punt, "punts"},
      {Kind::FieldGoalGood, "field goals"},
      {Kind::FieldGoalMissed, "missed field goals"},
      {Kind::Pass, "passes"},
      {Kind::Catch, "catches"},
      {Kind::Incomplete, "incomplete"},
      {Kind::KnockDown, "knocked down"},
      {Kind::Interception, "interceptions"},
      {Kind::ThrowAway, "thrown away"},
      {Kind::Sack, "sacks"},
      {Kind::Fumble, "fumbles"},
      {Kind::TackleBroken, "broken tackles"},
      {Kind::Touchdown, "touchdowns"},
      {Kind::Safety, "safeties"},
      {Kind::Touchback, "touchbacks"},
  };
  for (auto [kind, name] : Counted) {
    if (int count = play.Count(kind)) Add(name, count);
  }

  if (play.kind == GamePhase::Kickoff || play.kind == GamePhase::Punt) {
    // A return without a gain isn't counted at all, so the average in the table covers only those
    // that gained ground.
    if (play.returnYards > 0) Add("returns"), Add("return yards", play.returnYards);
    return;
  }
  if (play.kind != GamePhase::Snap) return;
  Add("downs");
  // Leaves here, so that the yards of a play that lost the ball count neither as pass nor as run
  // yards.
  if (play.changedHands) return Add(play.Find(Kind::Interception) ? "interception losses" : "fumbles lost");
  if (play.Find(Kind::Catch)) {
    Add("pass yards", play.yards);
  } else if (!play.Find(Kind::Pass) && !play.Find(Kind::ThrowAway) && !play.Find(Kind::Sack)) {
    Add("runs");
    Add("run yards", play.yards);
  }
}

void MatchTally::AddResult(std::int32_t home, std::int32_t away) {
  Add("matches");
  Add("points", home + away);
  Add(home > away ? "home wins" : home < away ? "away wins" : "draws");
}

// ---- Text

std::string MatchTally::ToText() const {
  std::string text;
  // The count comes first because names may contain spaces, as "card " plus a card's name does.
  for (const auto& [name, count] : m_counts) text += fmt::format("{} {}\n", count, name);
  return text;
}

void MatchTally::AddText(std::string_view text) {
  for (std::string_view line : base::Split(text, '\n')) {
    std::int64_t count = 0;
    const char* end = std::from_chars(line.data(), line.data() + line.size(), count).ptr;
    // Expects lines as ToText writes them. For "12 passes" the number ends at place 2, and the
    // name begins one further on, after the space. The empty piece behind the last line break has
    // nothing after its number and is skipped.
    if (end != line.data() + line.size()) Add(line.substr(static_cast<std::size_t>(end - line.data()) + 1), count);
  }
}

std::string MatchTally::Table() const {
  std::string table;
  auto ratio = [&](std::string_view part, std::string_view whole) {
    // The divisor is at least 1, so an empty tally prints zeros instead of dividing by zero. With
    // 3 touchdowns in 2 matches the result is 1.5.
    return static_cast<double>((*this)[part]) / static_cast<double>(std::max<std::int64_t>((*this)[whole], 1));
  };
  auto line = [&](std::string_view title, const std::string& value, const std::string& note = {}) {
    table += fmt::format("{:<22}{:>9}  {}\n", title, value, note);
  };
  auto perMatch = [&](std::string_view name, const std::string& note = {}) {
    line(name, fmt::format("{:.1f}", ratio(name, "matches")), note);
  };
  auto share = [&](std::string_view title, std::string_view part, std::string_view whole) {
    // 30 catches from 50 passes print as "60.0 %". The shares of one group need not add up to 100,
    // as each is taken from its own count.
    line(title, fmt::format("{:.1f} %", 100 * ratio(part, whole)));
  };
  auto average = [&](std::string_view title, std::string_view part, std::string_view whole) {
    line(title, fmt::format("{:.1f}", ratio(part, whole)));
  };

  table += fmt::format("{} matches; figures for one match\n\n", (*this)["matches"]);
  perMatch("points");
  perMatch("touchdowns");
  perMatch("field goals", fmt::format("{:.1f} missed", ratio("missed field goals", "matches")));
  perMatch("safeties");
  perMatch("plays");
  share("ended by the watchdog", "stuck plays", "plays");
  table += '\n';
  perMatch("passes");
  share("  caught", "catches", "passes");
  share("  incomplete", "incomplete", "passes");
  share("  knocked down", "knocked down", "passes");
  share("  intercepted", "interceptions", "passes");
  average("  yards a catch", "pass yards", "catches");
  perMatch("thrown away");
  perMatch("sacks");
  perMatch("runs");
  average("  yards a run", "run yards", "runs");
  perMatch("broken tackles");
  table += '\n';
  perMatch("fumbles", fmt::format("{:.1f} lost", ratio("fumbles lost", "matches")));
  perMatch("turnovers on downs");
  perMatch("kick-offs");
  perMatch("punts");
  perMatch("returns", fmt::format("{:.1f} yards each", ratio("return yards", "returns")));
  perMatch("touchbacks");
  perMatch("cards");
  table += '\n';
  share("home wins", "home wins", "matches");
  share("away wins", "away wins", "matches");
  share("draws", "draws", "matches");
  // A plain total, unlike the figures per match above. Like ticks and microseconds, it isn't
  // derived from plays or results and reads 0 until it is added by name.
  line("errors in the log", std::to_string((*this)["errors"]));
  line("µs a tick", fmt::format("{:.1f}", ratio("microseconds", "ticks")));
  return table;
}

}  // namespace Kalvon::ZarnVorda
