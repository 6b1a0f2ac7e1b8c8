#pragma once
// What all requests work on.

#include <map>
#include <random>

#include "platform/services/hub.h"
#include "server/content.h"
#include "server/secrets.h"
#include "server/storage.h"

namespace server {

struct MailedCode {
  std::int64_t code = 0;
  std::string address;
  std::int64_t expires = 0;  // SteadyNow
  int triesLeft = 0;
};

// What is known of a link while it lasts.
struct Visit {
  std::string player;              // for whom it spoke last
  std::int64_t passwordsPaid = 0;  // see accounts.cpp
};

struct World {
  explicit World(const services::ServiceOptions& options);

  // One player at a time: whoever has signed out or switched is no longer there.
  void SpeaksFor(services::LinkId link, const std::string& player);
  void LinkClosed(services::LinkId link);
  std::vector<services::LinkId> LinksOf(const std::string& player) const;
  std::int64_t LastConnection(const std::string& player);  // now, while he has a link
  void NoteLastSeen(const std::string& player);
  bool Exists(const std::string& player);

  const std::filesystem::path stateFolder;
  Storage storage;
  Database& db;
  Secrets secrets;
  Content content;
  std::mt19937_64 dice;

  // What ends with the hub.
  std::map<services::LinkId, Visit> visits;
  std::map<std::string, MailedCode> mailedCodes;  // by the hash of the session ticket
};

}  // namespace server
