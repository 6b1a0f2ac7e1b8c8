#pragma once
// The backend that serves this machine: accounts, profiles, economy, matchmaking, clans and chat. All that lasts is in
// state.sqlite in the state folder, and every request is one transaction there.
//
//   options.openBackend = server::OpenBackend;

#include <memory>
#include <string>

#include "platform/services/hub.h"

namespace server {

// A state folder in which no database can be opened is an exception.
std::unique_ptr<services::IBackend> OpenBackend(const services::ServiceOptions& options, services::IHubLinks& links);

// These are called through Hub::WithBackend.
// The file of the state folder that keeps what all players had, when this start could not use it; else empty.
std::string SetAside(services::IBackend& backend);

// For tests and developers. Until 0 is for good; an empty reason lifts the ban.
void Ban(services::IBackend& backend, const std::string& accountId, const std::string& reason, std::int64_t until);

}  // namespace server
