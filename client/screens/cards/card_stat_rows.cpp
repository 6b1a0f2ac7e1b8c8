/*
 * Fills the widgets of a row from its data and dresses it up when the next level adds something.
 * UpdateValue keeps the data as it came, with the raw value, and SetStatAddition later
 * standardizes that value again to work out the difference. So the attribute has to be set first,
 * then the value, then the addition. ResetValues and ResetPositions undo the dressing, which lets
 * a row be filled again.
 */
#include "client/screens/cards/card_stat_rows.h"

#include "client/app/menu/zarn_utils.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/sound/sound_manager.h"
#include "platform/base/text.h"

namespace Kalvon::ZarnVorda {

// One key serves both lookups: "power" is translated for the name and asks for the sprite
// "Stat_power".
CardStatUIItem::Data::Data(std::string_view key, std::string value, std::string upgrade)
    : statName(ZarnLoc::GetTranslationOrDefault(key)),
      statValue(std::move(value)),
      upgradeValue(std::move(upgrade)),
      statIcon(CardsUtils::GetSprite(fmt::format("Stat_{}", key))) {}

DEFINE_FIELDS(CardStatUIItem, Component, m_statName, m_statValue, m_updagradeEffectColor, m_statIcon);

void CardStatUIItem::UpdateValue(const Data& data) {
  m_data = data;
  SetText(m_statName, data.statName);
  SetText(m_statValue, data.statValue);
  if (m_statIcon) m_statIcon->sprite = data.statIcon;
  if (!m_statValue || data.upgradeValue.empty()) return;
  const auto byte = [](float part) { return std::lround(part * 255); };
  const Colour& colour = m_updagradeEffectColor;
  // Appends to the text just set. With the default colour and an upgrade of 5, a value of 40 is
  // followed by " <color=#00FF00FF> + 5 </color>".
  m_statValue->text += fmt::format(" <color=#{:02X}{:02X}{:02X}{:02X}> + {} </color>", byte(colour.r), byte(colour.g),
                                   byte(colour.b), byte(colour.a), data.upgradeValue);
}

DEFINE_FIELDS(ZarnCardStatUIItem, CardStatUIItem, m_AdditionUpgradeText, m_animEase, m_imageBackground,
              m_spriteBackgroundUpgrade, m_upgradeColorStatName, m_attribute, m_vxfUpgrade, m_vfxTransitionUpgrade,
              m_tooltip, m_upgradeValueFormat, m_delaySoundVFXTransitionUpgrade, m_statInfoInitPos);

void ZarnCardStatUIItem::SetUnitAttribute(UnitAttributeEnum attribute) {
  m_attribute = attribute;
  if (m_tooltip) m_tooltip->SetLocKey(std::string(base::NameOf(attribute)));
}

void ZarnCardStatUIItem::UpdateValue(const Data& data, bool standarize) {
  UpdateValue(data);
  if (m_tooltip) m_tooltip->SetTitle(data.statName);
  // Replaces the whole text, including an upgrade that the call above may have appended. m_data
  // still holds the raw value.
  if (standarize) SetText(m_statValue, GetStandardizedAttribute(data.statValue).text);
}

// Builds the factors anew from the loaded game data at each call. A text that is no number is read
// as 0, for which Standardize answers with an empty text and 0.
StandardizedAttribute ZarnCardStatUIItem::GetStandardizedAttribute(std::string_view attValue) const {
  return AttributeStandardization().Standardize(m_attribute, std::atoi(std::string(attValue).c_str()));
}

void ZarnCardStatUIItem::SetStatAddition(double nextLevelValue, float animationTime, float initialDelay) {
  // Called for its side effect: the layout's colour and sprite must be remembered before the next
  // lines replace them.
  DefaultLook();
  if (m_imageBackground) m_imageBackground->sprite = m_spriteBackgroundUpgrade;
  m_statName->colour = m_upgradeColorStatName;
  SetShown(m_vxfUpgrade, true);
  const StandardizedAttribute now = GetStandardizedAttribute(m_data.statValue);
  const std::string withValue = base::Replace(m_upgradeValueFormat, "{{STATVALUE}}", now.text);
  // Both numbers are standardized. If 120 rises to 126, the default format gives "120 +6"; for a
  // speed the first part is a word and the second the steps gained.
  m_statValue->text = base::Replace(withValue, "{{UPGRADEVALUE}}", fmt::format("{}", nextLevelValue - now.number));
  engine::AnchorXTo(NameBlock(), 0, animationTime).Delay(initialDelay).SetEase(m_animEase);
}

void ZarnCardStatUIItem::SetStatAdditionUpgrade(std::string_view text) {
  SetText(m_AdditionUpgradeText, fmt::format("+{}", text));
}

const ZarnCardStatUIItem::Look& ZarnCardStatUIItem::DefaultLook() {
  // Captured once, at the first call. Code that changes the name's colour or the background must
  // call this beforehand, or the changed look would pass for the layout's.
  if (!m_defaultLook) m_defaultLook = {m_statName->colour, m_imageBackground ? m_imageBackground->sprite : nullptr};
  return *m_defaultLook;
}

void ZarnCardStatUIItem::ResetValues() {
  SetText(m_statValue, "");
  SetText(m_AdditionUpgradeText, "");
  m_statName->colour = DefaultLook().name;
  if (m_imageBackground) m_imageBackground->sprite = DefaultLook().background;
  SetShown(m_vxfUpgrade, false);
}

void ZarnCardStatUIItem::ResetPositions() {
  // A slide begun by SetStatAddition would otherwise go on and pull the block away from the
  // position set next.
  engine::KillTweens(NameBlock());
  NameBlock().SetAnchoredPosition(m_statInfoInitPos);
}

void ZarnCardStatUIItem::SetEnableVFXTransitionUpgrade(bool enable) { SetShown(m_vfxTransitionUpgrade, enable); }

void ZarnCardStatUIItem::SetEnableSoundVFXTransitionUpgrade(bool enable) {
  // Turning it off starts nothing, but does not take back a sound already scheduled.
  if (!enable) return;
  ZarnUtils::DelayAction(*this, m_delaySoundVFXTransitionUpgrade, [] {
    WWiseManager::Play(WWiseManager::SoundsPlayerLevelUp::PlayPlayerLevelUpGreenCardAppearFinal);
  });
}

DEFINE_FIELDS(ZarnCardTargetUIItem, Component, m_targetName, m_targetSprite);

void ZarnCardTargetUIItem::FillView(std::string_view targetName, engine::Asset<Sprite> sprite) {
  m_targetName->text = targetName;
  m_targetSprite->sprite = std::move(sprite);
}

}  // namespace Kalvon::ZarnVorda
