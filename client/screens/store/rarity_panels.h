#pragma once
// How many cards of each rarity an offer gives: one slot for each rarity that has a template in the panel.

#include "client/app/menu/drop_tally.h"
#include "client/ui/common/object_pool.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

struct ZarnCardRarityPrefab {
  std::string rarity;
  Ref<Object> prefab, parent;
  bool useProbabilityDrop = false;  // shows a range where the amount is not certain
  void Describe(engine::Fields& fields);
};

class RarityPanel : public Component {
  DECLARE_FIELDS();

 public:
  void SetContent(const GameItemDictionary<std::string>& cardRarityDrop);  // by the id of the rarity

 private:
  virtual std::optional<ZarnCardRarityPrefab> SlotFor(const std::string& rarity) const = 0;

  engine::Asset<ZarnUIColor> m_color;
  std::map<std::string, ZarnObjectPool> m_pools;
};

// All slots side by side, and with their ranges.
class CardRarityContent : public RarityPanel {
  DECLARE_FIELDS();

  std::optional<ZarnCardRarityPrefab> SlotFor(const std::string& rarity) const override;

  std::map<std::string, Ref<Object>> m_cardRarityPrefabList;  // by rarity
  Ref<Object> m_mainCardDropContent;
};

// Each rarity in a place of its own.
class ZarnCardRarityContent : public RarityPanel {
  DECLARE_FIELDS();

  std::optional<ZarnCardRarityPrefab> SlotFor(const std::string& rarity) const override;

  std::vector<ZarnCardRarityPrefab> m_cardRarityPrefabList;
};

}  // namespace Kalvon::ZarnVorda
