/*
 * Gives tests the shipped data and keeps the global AssetDatabase filled while a BotGame lives, so
 * one has to outlive the matches played with it.
 */
#pragma once
// Matches of the shipped bots.

#include "sim/host/bot_match.h"
#include "sim/host/match_assets.h"
#include "support/shipped_data.h"

namespace Kalvon::ZarnVorda {

class BotGame {
 public:
  static const SDK::GameData& Data() { return ShippedData(); }
  static const SDK::MatchSetup& Setup() { return *Data().matches.GetMatchSetup("localTraining"); }
  static const SDK::BotData& Bot(std::string_view id) { return *Data().bots.data.Find(id); }

  BotGame() { AssetDatabase::Init(CreateMatchAssets(Data().sourceData, ShippedCards(), Setup())); }
  ~BotGame() { AssetDatabase::Dispose(); }

  // The same two bots meet each time; only the seed differs.
  static BotMatch Match(std::int32_t seed) { return {Data(), Setup(), Bot("tester1"), Bot("tester2"), seed}; }
};

}  // namespace Kalvon::ZarnVorda
