#pragma once
// What a chest or bundle can give: its currencies, how many cards of each rarity, and the cards that are sure.
// popups/store/ChestContents is the layout of the second form.

#include "client/app/menu/drop_tally.h"
#include "client/ui/common/object_pool.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

struct ZarnBundleContent;
struct ZarnBundleStyleInfo;

class ZarnChestPopupContent : public Component {
  DECLARE_FIELDS();

 public:
  // In place of what it shows, also before it has woken. The chest's id, which may be empty, chooses the style.
  virtual void ProcessBundleContent(const ZarnBundleContent& content, const std::string& chestId,
                                    bool showSpecificCardDrops);
  void DestroyCurrentChestContent();

  void SetCardRarityInfoActive(bool active) { m_cardRarityInfo->SetActive(active); }
  void SetResourcesContentActive(bool active) { m_resourcesContent->SetActive(active); }
  virtual void SetCardDropContentActive(bool active) { m_cardDropContent->SetActive(active); }

 protected:
  virtual void CreateRaritySlot(const std::string& rarity, DropInfo drop);
  void AddRaritySlot(Object& parent, const std::string& rarity, DropInfo drop);

  Ref<Object> m_cardRarityInfo;

 private:
  struct Pools {
    ZarnObjectPool resources, rarities, cards;
  };

  ZarnBundleStyleInfo StyleOf(const ZarnBundleContent& content, const std::string& chestId) const;
  void AddResourceSlot(std::string_view titleKey, std::string_view iconId, DropInfo drop);
  void AddCardCount(DropInfo drop);
  void AddSureCards(const ZarnBundleContent& content);

  Ref<Object> m_resourceSlot, m_raritySlot, m_cardSlot;  // templates
  Ref<Object> m_resourcesContent, m_cardDropContent;
  std::string m_bundleContext;
  bool m_showRarityCounter = true;
  engine::Asset<ZarnUIColor> m_color;
  std::optional<Pools> m_pools;
};

// Sets the rarities that are sure apart from those that may come.
class ZarnChestPopupInfoContent : public ZarnChestPopupContent {
  DECLARE_FIELDS();

 public:
  void ProcessBundleContent(const ZarnBundleContent& content, const std::string& chestId,
                            bool showSpecificCardDrops) override;
  void SetCardDropContentActive(bool active) override;
  bool HasChances() const { return m_chanceOfCardAmount > 0; }

 private:
  void CreateRaritySlot(const std::string& rarity, DropInfo drop) override;
  void PlaceLabels();

  Ref<Object> m_guaranteedLabelUpperCenter, m_guaranteedLabelLower, m_chanceOfLabelUpperCenter, m_chanceOfLabelLower;
  Ref<Object> m_chanceOfContainer;
  std::vector<Ref<Object>> m_emptyCardSpaces;
  int m_guaranteedCardAmount = 0, m_chanceOfCardAmount = 0;
};

}  // namespace Kalvon::ZarnVorda
