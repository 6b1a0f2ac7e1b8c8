#pragma once
// The store's one way to the commerce service.

#include "platform/services/services.h"
#include "sdk/backend/backend_transports.h"
#include "sdk/core/core.h"
#include "sdk/store/store.h"

namespace Kalvon::SDK {

// Calls the commerce service; when the session has ended, signs in and calls once more, as named requests do.
template <class T, class... Parameters, class... Arguments>
Task<services::Outcome<T>> CallCommerce(Store& store,
                                        services::Answer<T> (services::ICommerce::*operation)(Parameters...),
                                        Arguments... arguments) {
  services::ICommerce& commerce = store.GetCore().Services().Commerce();
  services::Outcome<T> outcome = co_await (commerce.*operation)(arguments...);
  if (outcome.Ok()) co_return outcome;
  try {
    bool renewed = co_await BackendPlayFabClient::CheckAuth(outcome.Error(), "store");
    if (!renewed) co_return outcome;
  } catch (const std::exception&) {
    co_return outcome;  // the sign-in has logged its failure
  }
  co_return co_await (commerce.*operation)(arguments...);
}

}  // namespace Kalvon::SDK
