/*
 * Splits a row into a plain base, which shows name, value and icon, and a derived row that turns
 * raw values into the player's numbers through its attribute. Values travel as text in Data and
 * are parsed only when they are standardized. The derived row changes its own widgets to show a
 * gain and remembers their first look, so the same row can go back and forth between the two
 * states.
 */
#pragma once
// One attribute of a card as a row: icon, name and value. The game's layout is screens/cards/StatRow.

#include "client/screens/cards/card_stats.h"
#include "client/ui/controls/tooltip.h"

namespace Kalvon::ZarnVorda {

class CardStatUIItem : public Component {
  DECLARE_FIELDS();

 public:
  struct Data {
    Data() = default;
    Data(std::string_view key, std::string value, std::string upgradeValue = {});  // the key gives name and icon

    std::string statName, statValue, upgradeValue;
    engine::Asset<Sprite> statIcon;
  };

  virtual void UpdateValue(const Data& data);
  const Data& StatData() const { return m_data; }

 protected:
  // SetStatAddition writes to both directly, so a row that shows gains needs them in its layout.
  Ref<Text> m_statName, m_statValue;
  Colour m_updagradeEffectColor{0, 1, 0, 1};
  Ref<Image> m_statIcon;
  // The last data given to UpdateValue; the value in it is not standardized.
  Data m_data;
};

// It knows its attribute, and can show what the next level adds.
class ZarnCardStatUIItem : public CardStatUIItem {
  DECLARE_FIELDS();

 public:
  using CardStatUIItem::UpdateValue;
  // With standarize set, the attribute must already be known, since it decides how the value is
  // converted.
  void UpdateValue(const Data& data, bool standarize);
  StandardizedAttribute GetStandardizedAttribute(std::string_view attValue) const;

  void SetStatAddition(double nextLevelValue, float animationTime, float initialDelay);  // standardized
  void SetStatAdditionUpgrade(std::string_view text);
  void ResetValues();
  void ResetPositions();
  void SetEnableVFXTransitionUpgrade(bool enable);
  void SetEnableSoundVFXTransitionUpgrade(bool enable);

  void SetUnitAttribute(UnitAttributeEnum attribute);
  UnitAttributeEnum GetUnitAttribute() const { return m_attribute; }
  ZarnTooltip* Tooltip() const { return m_tooltip.Get(); }

 private:
  struct Look {
    Colour name;
    engine::Asset<Sprite> background;
  };

  const Look& DefaultLook();  // the layout's
  // The parent of the name's text, so that a slide takes along whatever else the layout puts under
  // it.
  Rect& NameBlock() const { return *m_statName->GetObject().Parent()->GetRect(); }

  Ref<Text> m_AdditionUpgradeText;
  engine::Ease m_animEase = engine::Ease::OutQuad;
  Ref<Image> m_imageBackground;
  engine::Asset<Sprite> m_spriteBackgroundUpgrade;
  Colour m_upgradeColorStatName;
  UnitAttributeEnum m_attribute{};
  Ref<Object> m_vxfUpgrade, m_vfxTransitionUpgrade;
  Ref<ZarnTooltip> m_tooltip;
  // The two marks are replaced literally. A format that lacks one simply leaves that number out.
  std::string m_upgradeValueFormat = "{{STATVALUE}} +{{UPGRADEVALUE}}";
  float m_delaySoundVFXTransitionUpgrade = 0.5f;
  // Where ResetPositions puts the name block. SetStatAddition slides it from there to x = 0, so an
  // x of 0 means no visible slide.
  Vec2 m_statInfoInitPos{0};

  // Empty until DefaultLook is first called.
  std::optional<Look> m_defaultLook;
};

// Whom a special ability affects.
class ZarnCardTargetUIItem : public Component {
  DECLARE_FIELDS();

 public:
  void FillView(std::string_view targetName, engine::Asset<Sprite> sprite);

 private:
  Ref<Text> m_targetName;
  Ref<Image> m_targetSprite;
};

}  // namespace Kalvon::ZarnVorda
