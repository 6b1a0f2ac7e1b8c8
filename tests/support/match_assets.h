#pragma once
// The assets of a match of the shipped game data.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "sdk/gamedata/match_types.h"
#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/host/match_assets.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/match_data.h"
#include "sim/units/card_asset.h"
#include "sim/units/entity_physics.h"
#include "sim/units/play_field.h"
#include "support/shipped_data.h"

namespace Kalvon::ZarnVorda {

// A test of the rules moves the units itself: they have no positions and behaviours then, and stand still.
enum class Units { Think, StandStill };

class MatchAssets {
 public:
  // The match type's row may be changed before the assets are made of it.
  using Change = std::function<void(base::Value& matchType)>;

  explicit MatchAssets(Units units = Units::Think, std::string_view matchTypeId = "localTraining",
                       const Change& change = {}) {
    base::Value matchType = RowOf(GameData()["matchTypes"], "id", matchTypeId).Clone();
    matchType.Set("shuffleCards", false);  // so that a test knows the hands
    if (change) change(matchType);
    m_assets = CreateMatchAssets(GameData(), ShippedCards(), SDK::MatchSetup(matchType));
    if (units == Units::StandStill) {
      for (std::shared_ptr<Asset>& asset : m_assets) {
        if (!asset || !asset->Is(AssetTypesDictionary::Class)) continue;
        auto empty = std::make_shared<AssetTypesDictionary>();
        empty->guid = asset->guid;
        asset = empty;
      }
    }
    AssetDatabase::Init(m_assets);
  }
  ~MatchAssets() { AssetDatabase::Dispose(); }

  // Rows that only one test needs.
  void Add(const std::vector<std::shared_ptr<Asset>>& more) {
    m_assets.insert(m_assets.end(), more.begin(), more.end());
    AssetDatabase::Init(m_assets);
  }

  // The first card of a role or of an archetype; one that only the match itself brings when there is no other.
  static const ZarnCardAsset& CardOf(ZarnPosition role) {
    return FirstCard([&](const ZarnCardAsset& card) { return card.GetUnitAttributes()->Role() == role; });
  }
  static const ZarnCardAsset& CardOf(std::string_view archetype) {
    return FirstCard([&](const ZarnCardAsset& card) { return card.GetUnitAttributes()->Archetype() == archetype; });
  }

  // Eight cards for the defence, then eight for the offence: two of each common role.
  static std::vector<std::optional<std::string>> Deck() {
    using enum ZarnPosition;
    std::vector<std::optional<std::string>> deck;
    for (ZarnPosition role :
         {DCornerback, DLine, DMiddleLinebacker, DSafety, OQuarterback, ORunningBack, OWideReceiver, OLine}) {
      const ZarnCardAsset& first = CardOf(role);
      deck.push_back(first.guid);
      deck.push_back(FirstCard([&](const ZarnCardAsset& card) {
                       return card.name != first.name && card.GetUnitAttributes()->Role() == role;
                     }).guid);
    }
    return deck;
  }

  static const base::Value& GameData() { return ShippedData().sourceData; }

  static const base::Value& RowOf(const base::Value& rows, std::string_view key, std::string_view value) {
    for (const base::Value& row : rows.Items()) {
      if (row[key].As<std::string_view>() == value) return row;
    }
    throw std::invalid_argument("no row " + std::string(value));
  }

 private:
  template <class Fits>
  static const ZarnCardAsset& FirstCard(Fits fits) {
    for (bool freeUnits : {false, true}) {
      for (std::int32_t id = 1; const Asset* asset = AssetDatabase::Find(id); ++id) {
        if (!asset->Is(ZarnCardAsset::Class)) continue;
        const auto& card = static_cast<const ZarnCardAsset&>(*asset);
        if (card.IsFreeUnit() == freeUnits && fits(card)) return card;
      }
    }
    throw std::invalid_argument("no such card");
  }

  std::vector<std::shared_ptr<Asset>> m_assets;
};

}  // namespace Kalvon::ZarnVorda
