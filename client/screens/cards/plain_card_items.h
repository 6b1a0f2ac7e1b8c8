#pragma once
// Plain views of a card, for lists without the game's cell.

#include "client/app/content/id_collections.h"
#include "client/ui/controls/bar.h"
#include "client/ui/controls/selectable_item.h"

namespace Kalvon::ZarnVorda {

class ZarnCardAssets : public CardAssets {
  DECLARE_FIELDS();

 public:
  engine::Asset<Sprite> statsUIImage;
};

// A card that the player owns, with a bar of its copies.
class CardUIItem : public SelectableItemBase {
  DECLARE_FIELDS();

 public:
  void Setup(const std::string& cardId);
  void UpdateContent(const SDK::CardTemplate* card, bool) override;
  void Highlight(bool) override {}
  void Hide(bool) override {}

 private:
  Ref<Text> m_elementName, m_level;
  Ref<Image> m_elementIcon;
  Ref<BarUI> m_amountBar;
  Ref<Object> upgradableIndicator;
  Colour defaultBarColor{0, 0, 1, 1}, upgradableColor{0, 1, 0, 1};
};

// A strip of a card's numbers. What holds the cost is kept hidden.
class CardAttributesUI : public Component {
  DECLARE_FIELDS();

 public:
  void SetImage(engine::Asset<Sprite> sprite) { m_image->sprite = std::move(sprite); }
  void SetElixirCost(int cost) { m_elixirCost->text = std::to_string(cost); }
  Image* BackGround() const { return m_backGround.Get(); }
  void SetCardData(const SDK::CardTemplate* card);  // null empties it
  void ShowExtraLabels(bool show);

 private:
  void OnFrame() override { m_elixirCost->GetObject().Parent()->SetActive(false); }

  Ref<Image> m_image, m_backGround;
  Ref<Text> m_elixirCost, m_cardCountText, m_levelText;
};

}  // namespace Kalvon::ZarnVorda
