#pragma once
// What the comparison shows of each of its two cards, and the rows that hold the values of both.

#include "client/app/content/addressable_asset.h"
#include "client/screens/cards/card_stat_rows.h"

namespace Kalvon::ZarnVorda {

class SpecialAbilityTargetIcons;
class ZarnCardTemplate;
class ZarnSelectableItem;
struct SpecialAbilityDefinition;

class ZarnCardCompareCardHeader : public Component {
  DECLARE_FIELDS();

 public:
  void SetSelectedCard(const ZarnCardTemplate& card);

 private:
  Ref<ZarnSelectableItem> m_card;
  Ref<Text> m_cardName, m_level;
  Ref<Image> m_portrait, m_raritySeparator;
  bool m_grayscaleOnLockedCard = false;
  engine::Asset<engine::Material> m_grayScaleMaterial;
  AddressableAsset<Sprite> m_bigCardImage;
};

// In the deck, ready for use, or still to be found.
class ZarnCardCompareCardStatus : public Component {
  DECLARE_FIELDS();

 public:
  void SetSelectedCard(const ZarnCardTemplate& card);
  Event<const ZarnCardTemplate&> ClickedUseButton;

 private:
  void OnWake() override;

  Ref<Object> m_textHolder, m_trophyPrefab, m_cardPrefab;
  Ref<Text> m_statusText;
  std::string m_unlocksInStadium = "Deck/title_available_in_stadium";
  Ref<Button> m_useButton;
  const ZarnCardTemplate* m_currentCard = nullptr;
};

// In a few words, or as its effect and its targets.
class ZarnCardCompareSpecialAbility : public Component {
  DECLARE_FIELDS();

 public:
  void SetSelectedCard(const ZarnCardTemplate& card);

 private:
  void ShowEffect(const SpecialAbilityDefinition& ability);

  Ref<ZarnCardStatUIItem> m_zarnCardStatUIItem;
  Ref<ZarnCardTargetUIItem> m_zarnCardTargetUIItem;
  engine::Asset<SpecialAbilityTargetIcons> m_specialAbilityTargets;
  Ref<Object> m_specialAbilityContainer, m_specialAbilityTextContainer;
  Ref<Button> m_infoButton;
  Ref<ZarnTooltip> m_tootlip;
  Ref<Text> m_shortDesc;
  bool m_useShortDescription = true;
  std::vector<Ref<ZarnCardTargetUIItem>> m_targetRows;
};

class ZarnCardCompareCardStatUIItem : public ZarnCardStatUIItem {
  DECLARE_FIELDS();

 public:
  using ZarnCardStatUIItem::UpdateValue;
  void UpdateValue(const Data& data, const Data& secondData);

 private:
  static void ShowArrow(Text& label, double own, double other);

  Ref<Text> m_secondStatValue, m_firstStatStatus, m_secondStatStatus;
};

}  // namespace Kalvon::ZarnVorda
