#pragma once
// The game data as they are shipped, loaded once for all tests of a program.

#include "platform/services/title_data.h"
#include "sdk/gamedata/game_data.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

inline const SDK::GameData& ShippedData() {
  static const SDK::GameData data(services::ReadTitleData(DATA_FOLDER "/gamedata", 0));
  return data;
}

inline const SDK::CardDefinitions& ShippedCards() {
  static const SDK::CardDefinitions cards = CreateCardDefinitions(ShippedData());
  return cards;
}

}  // namespace Kalvon::ZarnVorda
