#pragma once
// How many cards of each rarity an offer gives.

#include "client/app/menu/drop_tally.h"
#include "client/ui/common/object_pool.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

class ZarnCurrencyText;

struct ZarnCardRarityPrefab {
  std::string rarity;
  Ref<ZarnCurrencyText> prefab;
  Ref<Object> parent;
  bool useProbabilityDrop = false;  // shows a range where the amount is not certain
  void Describe(engine::Fields& fields);
};

class ZarnCardRarityContent : public Component {
  DECLARE_FIELDS();

 public:
  void SetContent(const GameItemDictionary<std::string>& cardRarityDrop);  // by the id of the rarity

 private:
  std::vector<ZarnCardRarityPrefab> m_cardRarityPrefabList;
  engine::Asset<ZarnUIColor> m_color;
  std::map<std::string, ZarnObjectPool> m_pools;
};

}  // namespace Kalvon::ZarnVorda
