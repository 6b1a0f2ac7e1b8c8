#pragma once
// A defender needs a moment to see what the offence does; until it is over he plays on as if nothing had happened.

#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Each gives the unit a delay at most once per play, and answers true when it has just done so.
bool CheckInitialDelay(Frame& f, ZarnUnit& unit);
bool CheckReactionDelay(Frame& f, ZarnUnit& unit);  // to a pass, a hand-off or a run; the initial one comes first

}  // namespace Kalvon::ZarnVorda
