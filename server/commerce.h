#pragma once
// The stores. An order goes
//
//   started -> paid -> confirmed -> redeemed
//                \_________\______> refunded
//
// Every step may be repeated, and only the last one gives anything.

#include "server/call.h"

namespace server {

// Those that were paid and never redeemed, so that a crash between the steps costs nothing.
void RefundOpenOrders(Player& player);

Routes CommerceRoutes();
NamedRequests CommerceRequests();

}  // namespace server
