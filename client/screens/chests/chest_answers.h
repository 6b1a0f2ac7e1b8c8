#pragma once
// What the timed, the free and the score chests do alike with the backend's answer.

#include <optional>

#include "sdk/user/chest_unlock_result.h"

namespace Kalvon::ZarnVorda {

using ChestAnswer = std::optional<SDK::ChestUnlockResult>;
using ChestOutcome = SDK::ChestUnlockResult::EResultCode;

inline ChestOutcome OutcomeOf(const ChestAnswer& answer) { return answer ? answer->Result() : ChestOutcome::Error; }

void TellChestNotOpened();
void ReportChestError(std::string_view instanceId, const ChestAnswer& answer);  // to the log and the player
void UpdateBadgesAfterOpening();

}  // namespace Kalvon::ZarnVorda
