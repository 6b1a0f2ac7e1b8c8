#pragma once
// All events of the match.

#include "sim/schema/match_flow_events.h"
#include "sim/schema/play_events.h"
#include "sim/schema/sound_events.h"
#include "sim/schema/unit_events.h"
