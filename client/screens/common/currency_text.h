#pragma once
// An amount with the icon of its currency: every price and every reward.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class CurrencyText : public Component {
  DECLARE_FIELDS();

 public:
  void SetValue(std::string_view id, int amount);  // below 1 it is free
  void SetGold(int amount);
  void SetGems(int amount);
  void SetAmount(int amount);            // without prefix; the icon stays
  void SetMoney(std::string_view text);  // words in place of amount and icon
  virtual void SetFree();
  virtual void SetCurrencyIcon(std::string_view currencyID);
  virtual void SetIconColor(Colour color);

  static std::string ToNumberFormat(int number);  // "12,345"

 protected:
  void SetSprite(const std::string& id);

  Ref<Text> _label;
  Ref<Image> _icon;
  std::string _valuePrefix, m_iconSuffix;
};

// With a title and a subtitle, and for counts and ranges.
class ZarnCurrencyText : public CurrencyText {
  DECLARE_FIELDS();

 public:
  using CurrencyText::SetValue;
  void SetValue(std::string_view title, std::string_view id, int amount);
  void SetValue(std::string_view title, std::string_view subtitle, std::string_view id, int amount);
  void SetValue(std::string_view title, std::string_view id, int min, int max);
  void SetValue(std::string_view title, std::string_view subtitle, std::string_view id, int min, int max);
  void SetLabelMinMaxValue(int min, int max);  // "x1,000-2,500"
  void SetLabelValue(int value);               // "x12345"
  void SetLabelText(std::string_view text) { SetMoney(text); }
  void SetLabelColor(Colour color) { _label->colour = color; }
  void SetIcon(const std::string& iconId) { SetSprite(iconId); }  // shown or hidden as before

  void SetFree() override;
  void SetIconColor(Colour color) override;  // of the subtitle

 private:
  Ref<Text> m_title, m_subTitle;
};

}  // namespace Kalvon::ZarnVorda
