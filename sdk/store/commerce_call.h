#pragma once
// The store's one way to the commerce service.

#include "platform/services/services.h"
#include "sdk/backend/backend_transports.h"
#include "sdk/core/core.h"
#include "sdk/store/store.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

// Calls the commerce service as the transports call theirs: only while the transaction's account is signed in, and once
// more after a new sign-in when the session has ended.
template <class T, class... Parameters, class... Arguments>
Task<services::Outcome<T>> CallCommerce(Store& store, Transaction transaction,
                                        services::Answer<T> (services::ICommerce::*operation)(Parameters...),
                                        Arguments... arguments) {
  Core& core = store.GetCore();
  for (bool mayRenew = true;; mayRenew = false) {
    if (!core.User()->ActsFor(transaction.account)) {
      co_return services::MakeError(services::ErrorCode::WrongState,
                                    "Unable to do this while another account is signed in");
    }
    services::Outcome<T> outcome = co_await (core.Services().Commerce().*operation)(arguments...);
    if (outcome.Ok() || !mayRenew) co_return outcome;
    try {
      bool renewed = co_await BackendPlayFabClient::CheckAuth(outcome.Error(), "store");
      if (!renewed) co_return outcome;
    } catch (const std::exception&) {
      co_return outcome;  // the sign-in has logged its failure
    }
  }
}

}  // namespace Kalvon::SDK
