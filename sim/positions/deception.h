#pragma once
// May a runner mislead the opponent who marks him?

#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

bool IsCloseToDeceiveInterceptor(Frame& f, const ZarnUnit& unit, const ZarnUnit& opponent);
bool RollDeception(Frame& f, const ZarnUnit& unit, const ZarnUnit& opponent);  // one draw

}  // namespace Kalvon::ZarnVorda
