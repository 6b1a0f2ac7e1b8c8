/*
 * Holds the order chosen on a button and compares two cards by it. The number of each ECardSort is
 * also the value of its label, so a click becomes an order again by a cast. Setup takes over the
 * button's value without raising OnSortChanged; a click raises it.
 */
#include "client/screens/cards/card_sort.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

enum class ERarity { Common, Rare, Epic, Legendary };

// The place in ERarity is the rank, from 0 to 3. A name that matches none counts as Common.
int RankOfRarity(const SDK::CardTemplate& card) {
  return static_cast<int>(base::EnumOf<ERarity>(card.Data().rarity->name, true).value_or(ERarity::Common));
}

// A card that is no unit gets an empty text, which compares below the name of any position.
std::string PositionForSorting(const SDK::CardTemplate& card) {
  const UnitAttributes* unit = CardsUtils::GetAttributes(&card);
  return unit ? ZarnLoc::GetRole(unit->Role()) : "";
}

}  // namespace

DEFINE_FIELDS(CardSortUI, Component, m_sortByButton);

void CardSortUI::OnWake() {
  m_sortByButton->OnClickEvent.Add(*this, [this](const MultiLabelButtonUI& button) {
    // Set before the event, so that listeners already compare by the new order.
    CurrentSort = static_cast<ECardSort>(button.GetValue());
    OnSortChanged.Raise();
  });
}

void CardSortUI::Setup(std::span<const ECardSort> types) {
  for (ECardSort sort : types) m_sortByButton->AddLabel(static_cast<int>(sort), ZarnLoc::GetSort(sort));
  CurrentSort = static_cast<ECardSort>(m_sortByButton->GetValue());
}

void CardSortUI::UpdateSetup(std::span<const ECardSort> types) {
  for (ECardSort sort : types) m_sortByButton->UpdateLabelValue(static_cast<int>(sort), ZarnLoc::GetSort(sort));
  m_sortByButton->UpdateCurrentLabel();
}

int CardSortUI::CompareCards(ECardSort sort, const SDK::CardTemplate& x, const SDK::CardTemplate& y) {
  switch (sort) {
    case ECardSort::Name:
      return UnityCore::GetCardLabelLocalized(x).compare(UnityCore::GetCardLabelLocalized(y));
    case ECardSort::Rarity:
      // Legendary (3) as x against Rare (1) as y gives 1 - 3 = -2, so the Legendary card comes
      // first.
      return RankOfRarity(y) - RankOfRarity(x);
    case ECardSort::RarityDesc:
      return RankOfRarity(x) - RankOfRarity(y);
    case ECardSort::EnergyCost:
      return x.ManaCost() - y.ManaCost();
    case ECardSort::Level:
      return y.Level() - x.Level();
    case ECardSort::Stadium:
      return x.Data().stadium - y.Data().stadium;
    case ECardSort::Position:
      return PositionForSorting(x).compare(PositionForSorting(y));
  }
  return 0;
}

}  // namespace Kalvon::ZarnVorda
