#include "platform/simulation/collections.h"

#include "platform/simulation/log.h"

namespace simulation::detail {

void ThrowIndexOutOfRange() { throw SimulationError("index out of range"); }

}  // namespace simulation::detail
