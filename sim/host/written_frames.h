#pragma once
// The coach holds a match, and shows where a card lands, by writing into its frame between two ticks. A replay has no
// coach: it takes over the frames that he has written.

#include "sim/host/hosted_match.h"

namespace Kalvon::ZarnVorda {

void RecordWrittenFrames(HostedMatch& match);  // from now on. Each tick then takes longer
void TakeWrittenFrames(GameCallbacks& callbacks, const base::Lifetime& owner, std::shared_ptr<InputStore> inputs);

}  // namespace Kalvon::ZarnVorda
