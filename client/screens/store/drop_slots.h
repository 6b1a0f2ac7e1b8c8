#pragma once
// How a drop is written into a slot. popups/store/Slot is the usual one.

#include "client/app/menu/drop_tally.h"
#include "client/screens/common/currency_text.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

// Both show the amount, or the range when more is possible.
void ShowResourceDrop(ZarnCurrencyText& slot, std::string_view titleKey, std::string_view iconId, DropInfo drop);
void ShowRarityDrop(ZarnCurrencyText& slot, const std::string& rarity, DropInfo drop, const ZarnUIColor& colours,
                    std::string_view title = {});

// "2" in place of "x0-2".
inline DropInfo TopAmountIfUnsure(DropInfo drop) { return drop.min < 1 ? DropInfo{drop.MaxAmount(), 0} : drop; }

}  // namespace Kalvon::ZarnVorda
