#pragma once
// Small questions that many screens ask of the game data and the clock.

#include "client/engine.h"
#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

struct ZarnUtils {
  static std::string GetDateString(std::int64_t unixTimeStamp);  // of milliseconds: "3 hours ago"
  static base::Value GetStadiumSheet();                          // a list
  static std::string GetDefaultFavoriteTeamAssetID();            // empty when there is no such team
  static int GetLevel(int experience);
  static int GetPlayerCurrentLevel();
  static void DelayAction(const base::Lifetime& owner, float time, std::function<void()> callback);  // real seconds
};

}  // namespace Kalvon::ZarnVorda
