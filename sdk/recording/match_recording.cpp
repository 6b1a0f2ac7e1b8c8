/*
 * Turns the record of a match into JSON text and back, and keeps the encoded form and the JSON
 * side by side in the recording. EncodeData fills both from the record's ToJson, while
 * LoadFromEncodedData decodes, parses and hands the resulting map to the Deserialize of a new
 * record. Replays and snapshots add their own fields to those of the base record and check their
 * own version before the common one. SaveToFile writes the two strings as they stand, so encoding
 * or loading has to come first.
 */
#include "sdk/recording/match_recording.h"

#include "platform/base/encoding.h"
#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

// Recordings also come from other players. No match is longer than this.
constexpr std::size_t MostBytes = 64 << 20;

std::string_view WithoutZeroEnds(std::string_view version) {
  version = base::Trim(version);
  while (version.ends_with(".0")) version.remove_suffix(2);
  return version;
}

// Makes the exception without throwing it, so that file errors can go through LogException like
// those that were caught.
std::exception_ptr FileFailure(const char* what) { return std::make_exception_ptr(std::runtime_error(what)); }

Value MapOrEmpty(const Value& map) { return map.IsNone() ? Value::Map() : map; }

RecordData::Member ReadMember(const Value& json) {
  RecordData::Member member;
  Read(json, "Alias", member.alias, EOnNotFound::Warning);
  Read(json, "UserId", member.userId, EOnNotFound::Warning);
  Read(json, "IsCoreUser", member.isCoreUser, EOnNotFound::Warning);
  member.customData = ReadMap(json, "CustomData", EOnNotFound::Warning);
  // Read into a local string first, so that a missing key leaves the optional empty instead of
  // holding an empty name.
  std::string stadium;
  if (Read(json, "StadiumId", stadium, EOnNotFound::Warning)) member.stadiumId = stadium;
  return member;
}

Value ToJson(const RecordData::Member& member) {
  Value json = Value::Map({{"UserId", member.userId}, {"Alias", member.alias}, {"IsCoreUser", member.isCoreUser}});
  if (member.stadiumId) json.Set("StadiumId", *member.stadiumId);
  json.Set("CustomData", MapOrEmpty(member.customData));
  return json;
}

std::vector<std::optional<RecordData::Team>> ReadTeams(const Value& json) {
  std::vector<std::optional<RecordData::Team>> teams;
  const Value& list = json["Teams"];
  if (!list.IsList()) Logger::LogWarning("Unable to deserialize teams. Field not found");
  for (const Value& row : list.Items()) {
    // The place is added before the row is checked, because the index is the team number. If the
    // second of three rows has no Members, place 1 stays empty and the third team is still number
    // 2.
    std::optional<RecordData::Team>& team = teams.emplace_back();
    const Value& members = row["Members"];
    if (!members.IsList()) {
      Logger::LogWarning("Unable to find Members field for Team [{}]. Skipping to the next one", teams.size() - 1);
      continue;
    }
    team.emplace().customData = ReadMap(row, "CustomData", EOnNotFound::Warning);
    for (const Value& member : members.Items()) team->members.push_back(ReadMember(member));
  }
  return teams;
}

Value ToJson(const std::optional<RecordData::Team>& team) {
  // An empty place is written as an empty value and not left out, so the teams after it keep their
  // numbers.
  if (!team) return {};
  Value members = Value::List();
  for (const RecordData::Member& member : team->members) members.Add(ToJson(member));
  return Value::Map({{"Members", members}, {"CustomData", MapOrEmpty(team->customData)}});
}

// ---- Compressed recordings begin with the length of their JSON, least significant byte first

std::string WithLength(std::size_t length, std::string_view bytes) {
  std::string text;
  // A length of 300 is 0x12C and gives the bytes 2C 01 00 00. Inflate reads them in the same
  // order, so the two must change together.
  for (int shift = 0; shift < 32; shift += 8) text += static_cast<char>(length >> shift & 0xFF);
  return text.append(bytes);
}

std::string Inflate(std::string_view encoded) {
  if (encoded.size() < 4) throw std::runtime_error("The recording ends too early");
  std::size_t length = 0;
  // The cast to unsigned char keeps a byte of 0x80 or more from being sign-extended into the
  // higher bits. The bytes 2C 01 00 00 give 0x2C + 0x100 = 300.
  for (std::size_t i = 0; i < 4; ++i) length |= std::size_t{static_cast<unsigned char>(encoded[i])} << 8 * i;
  // Checked before decompression, because the length comes from the recording itself and is passed
  // on as the size of the result. Exactly 64 MiB still passes.
  if (length > MostBytes) throw std::runtime_error("The recording is longer than any match");
  std::optional<std::string> json = base::Decompress(encoded.substr(4), length);
  if (!json) throw std::runtime_error("The recording is damaged");
  return std::move(*json);
}

}  // namespace

bool IsSameVersion(std::string_view a, std::string_view b) { return WithoutZeroEnds(a) == WithoutZeroEnds(b); }

// ---- Every record

void RecordData::Deserialize(const Value& json) {
  Read(json, "GameDataVersion", gameDataVersion, EOnNotFound::Warning);
  Read(json, "Id", id, EOnNotFound::Warning);
  Read(json, "EventId", eventId, EOnNotFound::Warning);
  teams = ReadTeams(json);
  customData = ReadMap(json, "CustomData", EOnNotFound::Warning);
}

Value RecordData::ToJson() const {
  Value list = Value::List();
  // Qualified because the member ToJson hides the free functions of that name inside the class.
  for (const std::optional<Team>& team : teams) list.Add(SDK::ToJson(team));
  return Value::Map({{"GameDataVersion", gameDataVersion},
                     {"Id", id},
                     {"EventId", eventId},
                     {"Teams", list},
                     {"CustomData", MapOrEmpty(customData)}});
}

bool RecordData::CheckValidVersion(const RunningVersions& running) const {
  if (IsSameVersion(gameDataVersion, running.gameData)) return true;
  Logger::LogError("{} Version mismatch!\nsaved game data version: {}  running: {}\n", ClassName(), gameDataVersion,
                   running.gameData);
  return false;
}

// The snapshot's layout version goes through here too, and is likewise compared with the running
// game code; the first argument only names it in the log.
bool RecordData::CheckCodeVersion(std::string_view what, std::string_view saved, const RunningVersions& running) const {
  if (IsSameVersion(saved, running.gameCode)) return true;
  Logger::LogError("{} Version mismatch!\nsaved {} version: {}  running: {}", ClassName(), what, saved,
                   running.gameCode);
  return false;
}

// ---- Replays and snapshots

void ReplayData::Deserialize(const Value& json) {
  RecordData::Deserialize(json);
  Read(json, "GameCodeVersion", gameCodeVersion, EOnNotFound::Warning);
}

Value ReplayData::ToJson() const {
  Value json = RecordData::ToJson();
  json.Set("GameCodeVersion", gameCodeVersion);
  return json;
}

bool ReplayData::CheckValidVersion(const RunningVersions& running) const {
  // The && stops at the first mismatch, so a recording with both versions wrong logs only the one
  // of the code.
  return CheckCodeVersion("code", gameCodeVersion, running) && RecordData::CheckValidVersion(running);
}

void SnapshotData::Deserialize(const Value& json) {
  RecordData::Deserialize(json);
  Read(json, "SnapshotLayoutVersion", snapshotLayoutVersion, EOnNotFound::Warning);
  std::string text;
  // The description is optional, so its absence gives no warning, and ToJson leaves the key out
  // again.
  if (Read(json, "Description", text, EOnNotFound::Nothing)) description = text;
}

Value SnapshotData::ToJson() const {
  Value json = RecordData::ToJson();
  json.Set("SnapshotLayoutVersion", snapshotLayoutVersion);
  if (description) json.Set("Description", *description);
  return json;
}

bool SnapshotData::CheckValidVersion(const RunningVersions& running) const {
  return CheckCodeVersion("snapshot layout", snapshotLayoutVersion, running) && RecordData::CheckValidVersion(running);
}

// ---- The encoded form

void MatchRecording::EncodeData() {
  // The formatted text is also what gets compressed, so the length in front has to be that of
  // m_json and not of the unformatted JSON.
  m_json = base::FormatJson(base::WriteJson(GetRecordData().ToJson()));
  m_encoded = UseCompressedData() ? WithLength(m_json.size(), base::Compress(m_json)) : m_json;
}

bool MatchRecording::LoadFromEncodedData(std::string encoded) {
  // Replaced before anything is checked, so a load that fails does not bring back the earlier
  // encoded data.
  m_encoded = std::move(encoded);
  try {
    m_json = UseCompressedData() ? Inflate(m_encoded) : m_encoded;
    // Only the view skips the mark; m_json keeps the text as it was decoded.
    std::string_view json = m_json;
    if (json.starts_with("\xEF\xBB\xBF")) json.remove_prefix(3);  // some programs begin UTF-8 with a mark
    const std::optional<Value> record = base::ParseJson(json, base::JsonRules::Lenient);
    if (!record || !record->IsMap()) throw std::runtime_error("The recording is no record");
    // The new record is made only after the text has proved to be a map, so damaged text does not
    // cost the recording the record it had.
    CreateRecordData().Deserialize(*record);
    return true;
  } catch (...) {
    Logger::LogException(std::current_exception(), "Failed to load {}", ClassName());
    return false;
  }
}

bool MatchRecording::LoadFromFile(const std::filesystem::path& path) {
  std::optional<std::string> encoded = base::ReadFile(path);
  if (!encoded) {
    Logger::LogException(FileFailure("The file cannot be read"), "Failed to load {} file {}", ClassName(),
                         path.string());
    return false;
  }
  // Says only that the file was read; decoding can still fail, and that result is the one
  // returned.
  Logger::Log("Loaded {} data from {}", ClassName(), path.string());
  return LoadFromEncodedData(std::move(*encoded));
}

bool MatchRecording::SaveToFile(const std::filesystem::path& path) const {
  auto save = [&](const std::filesystem::path& file, const std::string& content) {
    if (base::WriteFile(file, content)) return true;
    Logger::LogException(FileFailure("The file cannot be written"), "Failed to save {} file {}", ClassName(),
                         file.string());
    return false;
  };
  // Both files are tried before either result is looked at, so one failure does not keep the other
  // from being written, and each logs its own. For "a.rec" the second is "a.rec.json".
  const bool savedEncoded = save(path, m_encoded), savedJson = save(path.string() + ".json", m_json);
  if (!savedEncoded || !savedJson) return false;
  Logger::Log("Saved {}: {}", ClassName(), path.string());
  return true;
}

}  // namespace Kalvon::SDK
