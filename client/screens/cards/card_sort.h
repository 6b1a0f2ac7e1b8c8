#pragma once
// One button that steps through the orders of the collection.

#include "client/ui/controls/buttons.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class CardSortUI : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(std::span<const ECardSort> types);        // the first is in force at once
  void UpdateSetup(std::span<const ECardSort> types);  // their labels, in another language

  // Below 0: x comes first. No order breaks ties.
  static int CompareCards(ECardSort sort, const SDK::CardTemplate& x, const SDK::CardTemplate& y);
  int CompareCards(const SDK::CardTemplate& x, const SDK::CardTemplate& y) const {
    return CompareCards(CurrentSort, x, y);
  }

  ECardSort CurrentSort = ECardSort::Name;
  Event<> OnSortChanged;

 private:
  void OnWake() override;

  Ref<MultiLabelButtonUI> m_sortByButton;
};

}  // namespace Kalvon::ZarnVorda
