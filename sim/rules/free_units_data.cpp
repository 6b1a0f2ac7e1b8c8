/*
 * Turns the "freeUnits" rows into drops listed by category, and turns a drop into a card that can
 * be grouped or played. Grouping and playing both find the card through FreeUnitCard, so a unit is
 * grouped under the same level with which it is later played as long as the hand stays the same.
 */
#include "sim/rules/free_units_data.h"

#include "sim/schema/frame.h"
#include "sim/schema/json_utils.h"
#include "sim/schema/named_asset.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {

FreeUnitsData::FreeUnitsData(const base::Value& titleData) {
  base::Value rows;
  base::TryGetList(titleData, "freeUnits", rows, base::EOnNotFound::LogError);
  for (const base::Value& row : rows.Items()) {
    // The list is created before the unit is read, so a row with a category but no unit makes
    // GetCollection return an empty list instead of null.
    auto& drops = m_categories[row["category"].As<std::string>().value_or("")];
    std::string cardId = row["unit"].As<std::string>().value_or("");
    if (cardId.empty()) continue;  // only makes the category known
    drops.push_back(
        {std::move(cardId), {JsonUtils::GetFloatValue(row, "x", 10), JsonUtils::GetFloatValue(row, "y", 10)}});
  }
}

const std::vector<FreeUnitDropPosition>* FreeUnitsData::GetCollection(std::string_view category) const {
  auto found = m_categories.find(category);
  return found == m_categories.end() ? nullptr : &found->second;
}

namespace {

// The first card in the hand of the team's first member stands for the whole team. If a link on
// the way is missing, or the card is of another class, the level is 1.
int CardLevel(Frame& f, const TeamGameData& team) {
  const Team* members = f.Get(team.team);
  const User* user = members ? f.Get(members->members[0]) : nullptr;
  const CardsHand* hand = user ? f.Get(user->cardsHand) : nullptr;
  const CardData* card = hand ? hand->GetCardAtIndex(0) : nullptr;
  return card && card->Is(ZarnCardAsset::Class) ? static_cast<const ZarnCardAsset*>(card)->level : 1;
}

}  // namespace

ZarnCardAsset* FreeUnitCard(Frame& f, const TeamGameData& team, std::string_view cardId) {
  // For "a" at level 3 this tries "a_3", "a_2" and "a_1" and takes the first that exists.
  for (int level = CardLevel(f, team); level >= 1; --level) {  // a free unit may have fewer levels
    if (auto* card = FindAsset<ZarnCardAsset>("{}_{}", cardId, level)) return card;
  }
  return nullptr;
}

FixedList<FreeUnitGroup, 10> GroupFreeUnitsByRole(Frame& f, const TeamGameData& team,
                                                  std::span<const FreeUnitDropPosition> drops) {
  FixedList<FreeUnitGroup, 10> groups;
  for (const FreeUnitDropPosition& drop : drops) {
    const ZarnCardAsset* card = FreeUnitCard(f, team, drop.cardId);
    const UnitAttributes* attributes = card ? card->GetUnitAttributes() : nullptr;
    if (!attributes) continue;
    auto group = std::find_if(groups.begin(), groups.end(),
                              [&](const FreeUnitGroup& other) { return other.role == attributes->Role(); });
    if (group == groups.end()) {
      groups.Add({attributes->Role(), {}});
      group = groups.end() - 1;
    }
    // The group keeps a pointer into the caller's drops, so these must outlive the result.
    group->drops.Add(&drop);
  }
  return groups;
}

void ZarnGameData::AddFreeUnits(Frame& f, Coach& coach, std::string_view cardId, FPVector2 dropPosition) {
  const ZarnCardAsset* card = FreeUnitCard(f, GetTeamGameData(coach.team), cardId);
  const Team* owner = f.Get(coach.team);
  User* user = owner ? f.Get(owner->members[0]) : nullptr;
  if (card && user) card->Play(f, coach.team, *user, coach.LineRelativeToFieldPosition(f, dropPosition));
}

}  // namespace Kalvon::ZarnVorda
