#pragma once
// From a match to the record of who plays it, and back.

#include "sdk/match/match_team.h"

namespace Kalvon::SDK {

class MatchController;
struct MatchStats;
struct RecordData;
struct ReplayData;
struct SnapshotData;

// All but what the simulation adds.
void CreateFromMatch(ReplayData& record, const MatchController& match);
void CreateFromMatch(SnapshotData& record, const MatchController& match);

// With statistics the teams of a running match that this player re-enters, without them those of a mere recording.
MatchTeams GetMatchTeams(Core& core, const RecordData& record, const MatchStats* matchStats);

// Who plays for a user in an online match: the signed-in player, the online bot in his place, or somebody elsewhere.
std::unique_ptr<BaseMatchUserController> CreateOnlineUserController(Core& core, const std::string& userId,
                                                                    const std::string& alias);

}  // namespace Kalvon::SDK
