#pragma once
// All players in the order of one statistic: the highest value first, equal ones by account id, counted from 0.

#include "server/call.h"

namespace server {

Routes LeaderboardRoutes();

}  // namespace server
