#pragma once
// One value of a profile with its name: a statistic, or an entry of the custom data that its owner may edit.

#include "client/ui/controls/tooltip.h"
#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

class ProfileItemBaseUI : public Component {
  DECLARE_FIELDS();

 public:
  void Initialized(const base::Value& data, std::string tagData, bool isEditable, std::string_view valueDefault = {});
  base::Value GetDictionaryChanges() const;  // its key, with what the input holds

 protected:
  virtual void ShowLabel(std::string_view key) = 0;
  virtual std::optional<std::string> TextOfValue(std::string_view value) const = 0;  // none: the default

  Ref<Text> m_profileText;

 private:
  Ref<Text> m_profileValue;
  Ref<engine::TextInput> m_profileInputValue;  // absent in a row that is never edited
  std::string m_tagData;
};

// Key and value as they are stored.
class ProfileItemUI : public ProfileItemBaseUI {
  DECLARE_FIELDS();

  void ShowLabel(std::string_view key) override { m_profileText->text = key; }
  std::optional<std::string> TextOfValue(std::string_view value) const override { return std::string(value); }
};

// A statistic: its name in the player's language, and its whole number.
class ZarnProfileGameStat : public ProfileItemBaseUI {
  DECLARE_FIELDS();

 public:
  ZarnTooltip* Tooltip() const { return m_tooltip.Get(); }

 private:
  void ShowLabel(std::string_view key) override;
  std::optional<std::string> TextOfValue(std::string_view value) const override;

  Ref<ZarnTooltip> m_tooltip;
};

}  // namespace Kalvon::ZarnVorda
