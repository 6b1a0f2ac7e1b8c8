#pragma once
// Replays and snapshots with what the simulation puts into them.

#include "sdk/recording/match_recording.h"
#include "sim/host/hosted_match.h"
#include "sim/host/packed_replay.h"

namespace Kalvon::ZarnVorda {

struct QuantumReplayData : SDK::ReplayData {
  std::optional<PackedReplay> packedReplay;
  std::optional<simulation::ChecksumFile> checksums;

  void Deserialize(const base::Value& json) override;
  base::Value ToJson() const override;

 protected:
  std::string_view ClassName() const override { return "QuantumReplayData"; }
};

struct QuantumSnapshotData : SDK::SnapshotData {
  MatchSnapshot snapshot;

  void Deserialize(const base::Value& json) override;
  base::Value ToJson() const override;

 protected:
  std::string_view ClassName() const override { return "QuantumSnapshotData"; }
};

// The caller fills in who plays what; the rest comes from the running match.
class QuantumMatchReplay : public SDK::MatchReplay {
 public:
  QuantumReplayData data;

  void CreateFromMatch(const simulation::Game& game, const std::vector<simulation::InputSet>& prependInputs = {});
  const SDK::RecordData& GetRecordData() const override { return data; }

 protected:
  SDK::RecordData& CreateRecordData() override { return data = {}; }
  std::string_view ClassName() const override { return "QuantumMatchReplay"; }
};

class QuantumMatchSnapshot : public SDK::MatchSnapshot {
 public:
  QuantumSnapshotData data;

  void CreateFromCurrentFrame(const simulation::Game& game);
  const SDK::RecordData& GetRecordData() const override { return data; }

 protected:
  SDK::RecordData& CreateRecordData() override { return data = {}; }
  std::string_view ClassName() const override { return "QuantumMatchSnapshot"; }
};

// How a session plays the replay, from its start or from a snapshot of the same match.
MatchArguments ReplayArguments(const PackedReplay& replay, MatchSnapshot from = {});

}  // namespace Kalvon::ZarnVorda
