/*
 * Writes amounts, ranges or words into a label and picks the icon for a currency. A positive
 * amount sets the number and brings the icon back, while SetMoney and SetFree hide it, so one
 * object can switch between a price and plain words. The overloads of ZarnCurrencyText fill in
 * title or subtitle and pass the rest on to a shorter one.
 */
#include "client/screens/common/currency_text.h"

#include "client/app/core/app_core.h"
#include "client/screens/common/resources_bar_base.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CurrencyText, Component, _label, _icon, _valuePrefix, m_iconSuffix);

std::string CurrencyText::ToNumberFormat(int number) { return engine::FormatNumber(number, "n0"); }

void CurrencyText::SetValue(std::string_view id, int amount) {
  // Zero and negative amounts end here. SetFree is virtual, so ZarnCurrencyText uses its own
  // translation key even when called from this method.
  if (amount < 1) return SetFree();
  // With the prefix "x", 1500 becomes "x1,500".
  _label->text = _valuePrefix + ToNumberFormat(amount);
  SetCurrencyIcon(id);
}

void CurrencyText::SetGold(int amount) { SetValue(BaseResourcesUI::GoldName(), amount); }

void CurrencyText::SetGems(int amount) { SetValue(BaseResourcesUI::GemsName(), amount); }

void CurrencyText::SetAmount(int amount) { _label->text = ToNumberFormat(amount); }

void CurrencyText::SetMoney(std::string_view text) {
  SetText(_label, text);
  SetShown(_icon, false);
}

void CurrencyText::SetFree() { SetMoney(ZarnLoc::GetTranslationOrDefault("Free")); }

void CurrencyText::SetCurrencyIcon(std::string_view currencyID) {
  // The id sits between a fixed start and the suffix: "gold" with "_big" asks for
  // "currencygold_big".
  SetSprite(fmt::format("currency{}{}", currencyID, m_iconSuffix));
  SetShown(_icon, true);
}

void CurrencyText::SetIconColor(Colour color) { _icon->colour = color; }

void CurrencyText::SetSprite(const std::string& id) {
  // Without a running core there is no collection, and the icon's sprite is cleared.
  const auto* sprites = UnityCore::HasInstance() ? UnityCore::Instance()->SpriteCollection() : nullptr;
  if (_icon) _icon->sprite = sprites ? sprites->GetAsset(id) : nullptr;
}

DEFINE_FIELDS(ZarnCurrencyText, CurrencyText, m_title, m_subTitle);

void ZarnCurrencyText::SetValue(std::string_view title, std::string_view id, int amount) {
  SetText(m_title, title);
  // Two arguments lead to the base class's overload, which the using declaration keeps visible
  // here.
  SetValue(id, amount);
}

void ZarnCurrencyText::SetValue(std::string_view title, std::string_view subtitle, std::string_view id, int amount) {
  SetText(m_subTitle, subtitle);
  SetValue(title, id, amount);
}

// Two numbers at the end mean a range, one means an amount. A range is never turned into free: 0
// and 0 give "x0-0".
void ZarnCurrencyText::SetValue(std::string_view title, std::string_view id, int min, int max) {
  SetText(m_title, title);
  SetLabelMinMaxValue(min, max);
  SetCurrencyIcon(id);
}

void ZarnCurrencyText::SetValue(std::string_view title, std::string_view subtitle, std::string_view id, int min,
                                int max) {
  SetText(m_subTitle, subtitle);
  SetValue(title, id, min, max);
}

void ZarnCurrencyText::SetLabelMinMaxValue(int min, int max) {
  _label->text = fmt::format("x{}-{}", ToNumberFormat(min), ToNumberFormat(max));
}

void ZarnCurrencyText::SetLabelValue(int value) { _label->text = fmt::format("x{}", value); }

void ZarnCurrencyText::SetFree() { SetMoney(ZarnLoc::GetTranslationOrDefault(ZarnLoc::kFreeKey)); }

void ZarnCurrencyText::SetIconColor(Colour color) {
  // Replaces the base behaviour, so the icon keeps its colour even when the call comes through a
  // CurrencyText.
  if (m_subTitle) m_subTitle->colour = color;
}

}  // namespace Kalvon::ZarnVorda
