/*
 * Ties replays and snapshots to the simulation: it fills them from a running game, turns them to
 * and from JSON, and prepares a stored replay for playing. The CreateFrom methods replace the old
 * data and then call EncodeData; Deserialize and ToJson extend those of the base class with the
 * simulation's own fields. ReplayArguments checks a packed replay, unpacks its inputs into an
 * InputStore and returns the arguments for a session in replay mode.
 */
#include "sim/host/recordings.h"

#include "platform/base/encoding.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::EOnNotFound;
using base::Logger;
using base::Value;
using simulation::ChecksumFile;

Value ToJson(const ChecksumFile& file) {
  Value entries = Value::List();
  for (const std::optional<ChecksumFile::Entry>& entry : file.checksums) {
    entries.Add(entry ? Value::Map({{"Frame", entry->frame}, {"ChecksumAsLong", entry->checksumAsLong}}) : Value());
  }
  return Value::Map({{"Checksums", entries}});
}

std::optional<ChecksumFile> ReadChecksums(const Value& json) {
  const Value& entries = json["Checksums"];
  if (!entries.IsList()) {
    Logger::LogError("Unable to deserialize Checksums. Field not found ...");
    return std::nullopt;
  }
  ChecksumFile file;
  for (const Value& entry : entries.Items()) {
    // The place is added before the entry is judged, so one that is not a map stays empty and
    // later checksums keep their index: a map, a null and a map give three places with the middle
    // one empty.
    std::optional<ChecksumFile::Entry>& place = file.checksums.emplace_back();
    if (!entry.IsMap()) continue;
    place.emplace();
    base::TryGetInt(entry, "Frame", place->frame, EOnNotFound::Warning);
    base::TryGetLong(entry, "ChecksumAsLong", place->checksumAsLong, EOnNotFound::Warning);
  }
  return file;
}

}  // namespace

// ---- Replays

void QuantumReplayData::Deserialize(const Value& json) {
  ReplayData::Deserialize(json);
  Value replay, checksumFile;
  base::TryGetDictionary(json, "PackedReplay", replay, EOnNotFound::Warning);
  // Set even when the key is missing, so a value here does not prove that the file had a replay.
  packedReplay = PackedReplay::FromJson(replay);
  base::TryGetDictionary(json, "Checksums", checksumFile, EOnNotFound::Warning);
  checksums = ReadChecksums(checksumFile);
}

Value QuantumReplayData::ToJson() const {
  Value json = ReplayData::ToJson();
  if (packedReplay) json.Set("PackedReplay", packedReplay->ToJson());
  if (checksums) json.Set("Checksums", ZarnVorda::ToJson(*checksums));
  return json;
}

void QuantumMatchReplay::CreateFromMatch(const simulation::Game& game,
                                         const std::vector<simulation::InputSet>& prependInputs) {
  const auto recorded = game.GetRecordedReplay();
  // Without a recording the field is cleared, so nothing of an earlier match stays.
  data.packedReplay = recorded ? std::optional(PackedReplay::Create(*recorded, prependInputs)) : std::nullopt;
  const ChecksumFile* checksums = game.GetRecordedChecksums();
  data.checksums = checksums ? std::optional(*checksums) : std::nullopt;
  EncodeData();
}

MatchArguments ReplayArguments(const PackedReplay& replay, MatchSnapshot from) {
  const std::int32_t players = replay.sessionConfig.playerCount;
  // Unpacking repeats the first tick's players in every empty tick.
  const std::ptrdiff_t inputs = replay.packedInputs.empty() ? 0 : std::ssize(replay.packedInputs.front().inputs);
  // Tested before the store is made for that many players. A playerCount of 2 with 3 inputs in the
  // first set is refused; a replay without inputs counts as 0 and passes.
  if (players < 1 || players > Frame::MaxPlayers || inputs > players) {
    throw simulation::SimulationError("the replay has a wrong number of players");
  }
  MatchArguments arguments;
  arguments.mode = SessionMode::Replay;
  arguments.runtimeConfig = replay.runtimeConfig;
  arguments.sessionConfig = replay.sessionConfig;
  arguments.replay = std::make_shared<InputStore>(players);
  arguments.replay->ImportFromList(replay.InputHistory());
  arguments.snapshot = std::move(from);
  return arguments;
}

// ---- Snapshots

void QuantumSnapshotData::Deserialize(const Value& json) {
  SnapshotData::Deserialize(json);
  std::string text;
  base::TryGetInt(json, "FrameNumber", snapshot.tick, EOnNotFound::Warning);
  // Without the text the method ends here and the frame stays as it was.
  if (!base::TryGetString(json, "Snapshot", text, EOnNotFound::Warning)) return;
  const std::optional<std::string> bytes = base::FromBase64(text);
  if (!bytes) throw std::runtime_error("The snapshot's frame is damaged");
  snapshot.frame.assign(bytes->begin(), bytes->end());
}

Value QuantumSnapshotData::ToJson() const {
  Value json = SnapshotData::ToJson();
  json.Set("FrameNumber", snapshot.tick);
  if (!snapshot.frame.empty()) {
    json.Set("Snapshot", base::ToBase64({reinterpret_cast<const char*>(snapshot.frame.data()), snapshot.frame.size()}));
  }
  return json;
}

void QuantumMatchSnapshot::CreateFromCurrentFrame(const simulation::Game& game) {
  // Cleared first, so that without a verified frame an empty snapshot goes into EncodeData and not
  // the previous one.
  data.snapshot = {};
  if (const auto frame = game.VerifiedFrameBase()) {
    data.snapshot = {frame->Number(), frame->Serialize()};
  } else {
    Logger::LogError("No verified frame to create snapshot!");
  }
  EncodeData();
}

}  // namespace Kalvon::ZarnVorda
