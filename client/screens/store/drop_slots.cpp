/*
 * Writes a drop into a slot as a title, an icon and an amount or range. Both public functions go
 * through ShowDropAmount and then set colours, which also undoes the tint a slot may have from its
 * last use.
 */
#include "client/screens/store/drop_slots.h"

#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {
namespace {

void ShowDropAmount(ZarnCurrencyText& slot, std::string_view title, std::string_view subtitle, std::string_view iconId,
                    DropInfo drop) {
  if (drop.maybe > 0) return slot.SetValue(title, subtitle, iconId, drop.min, drop.MaxAmount());
  slot.SetValue(title, subtitle, iconId, drop.min);
}

}  // namespace

void ShowResourceDrop(ZarnCurrencyText& slot, std::string_view titleKey, std::string_view iconId, DropInfo drop) {
  // The name is chosen for the largest amount possible, also when a range is shown.
  ShowDropAmount(slot, ZarnLoc::GetAmountName(titleKey, drop.MaxAmount()), "", iconId, drop);
  slot.SetIconColor({1, 1, 1, 1});
}

void ShowRarityDrop(ZarnCurrencyText& slot, const std::string& rarity, DropInfo drop, const ZarnUIColor& colours,
                    std::string_view title) {
  // The rarity serves three times: for the subtitle, for the icon, as in "CardRare", and for the
  // colour.
  ShowDropAmount(slot, title, ZarnLoc::GetCardRarityLoc(rarity, drop.MaxAmount()), "Card" + rarity, drop);
  slot.SetIconColor(colours.GetColorById(rarity));
  slot.SetLabelColor(colours.GetColorById(rarity));
}

}  // namespace Kalvon::ZarnVorda
