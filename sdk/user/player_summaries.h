#pragma once
// Short records of players that the backend hands out in bulk.

#include <optional>
#include <string>
#include <vector>

#include "platform/base/date_time.h"
#include "platform/base/task.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

class Core;

struct ProfileData {
  std::string playerId;
  std::string clanId;  // empty: no clan
  std::string alias;
  base::DateTime lastConnection;
  base::Value sourceData;

  explicit ProfileData(const base::Value& row);  // what is no map is an exception
  std::string ToString() const;

  // None when the request has failed. Unknown players are left out.
  static base::Task<std::optional<std::vector<ProfileData>>> GetProfile(Core& core, std::vector<std::string> playerIds);
  static base::Task<std::optional<ProfileData>> GetProfile(Core& core, std::string playerId);
};

struct UserStatusOnline {
  std::string playerId;
  bool online = false;  // when it was read
  base::DateTime lastConnection;

  explicit UserStatusOnline(const base::Value& row);  // needs a running core with game data
  std::string ToString() const;
};

}  // namespace Kalvon::SDK
