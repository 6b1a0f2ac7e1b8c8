#pragma once
// The plain way to list what something holds or costs: an amount and an icon in a row.

#include "client/screens/common/currency_text.h"

namespace Kalvon::SDK {
struct BundleContentDefinition;
}

namespace Kalvon::ZarnVorda {

class ItemText : public Component {
  DECLARE_FIELDS();

 public:
  void SetValueCurrency(std::string_view id, int amount);  // below 1 it is free, here and for a card
  void SetValueCard(std::string_view id, int amount);
  void SetValue(int amount, std::string_view value);  // "3 x ticket"
  void SetFree();
  void SetIcon(std::string_view id, bool isCard);
  void SetIcon(engine::Asset<Sprite> sprite);
  void SetMessage(std::string_view message);  // before what it says
  // What is left of a limit; the icon shows when that is nothing.
  void SetCounter(int count, int max, engine::Asset<Sprite> icon, std::string_view messageAvailable,
                  std::string_view messageNotAvailable);

 private:
  Ref<Text> _label;
  Ref<Image> _icon;
};

// The lines of a bundle that are of one type.
class ItemGroup : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Initialized(const SDK::BundleContentDefinition& line);  // one more row

 protected:
  Ref<Object> m_items, m_prefabItem;
  Ref<Text> m_nameLabel;
};

class ZarnItemGroup : public ItemGroup {
  DECLARE_FIELDS();

 public:
  void Initialized(const SDK::BundleContentDefinition& line) override;

 private:
  Ref<CurrencyText> m_prefabCurrencyText;
};

}  // namespace Kalvon::ZarnVorda
