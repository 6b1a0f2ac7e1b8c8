#pragma once
// The rows of a card's attributes, as its children, with what the next level adds to each.

#include "client/screens/cards/card_stat_rows.h"

namespace Kalvon::ZarnVorda {

class CardStatList : public Component {
  DECLARE_FIELDS();

 public:
  void Build(const SDK::CardTemplate& card);  // in place of the former rows; they are empty until they are set
  void SetStats(const SDK::CardTemplate& card, bool showGains);
  float FadeIn(bool atOnce);  // one after the other, with a chord; answers with the seconds until most are there
  void Clear();

 private:
  void UpdateRow(ZarnCardStatUIItem& row, const CardStat& now, const CardStat& next, bool showGain) const;

  Ref<ZarnCardStatUIItem> m_statPrefab;
  Ref<ZarnTooltipsToggle> m_tooltipToggle;
  float m_statEnterFadeTime = 0.25f;
  bool m_hideStatWithValueZero = false;  // of a speed that does not grow
  float m_statsAdditionAnimTime = 0.25f, m_statsAnimTime = 0;
  bool m_showStatUpgradeAddition = true;  // otherwise the next value stands in a label of its own
  bool m_activateVFXTransition = false;

  std::vector<Ref<ZarnCardStatUIItem>> m_stats;
};

}  // namespace Kalvon::ZarnVorda
