/*
 * Shows one stored value as a row with a label and either plain text or an input field.
 * Initialized looks the value up by its tag and leaves the wording to ShowLabel and TextOfValue; a
 * value that is missing or refused gives way to the default. GetDictionaryChanges returns the
 * input under the same tag.
 */
#include "client/screens/social/profile_rows.h"

#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ProfileItemBaseUI, Component, m_profileText, m_profileValue, m_profileInputValue);

void ProfileItemBaseUI::Initialized(const base::Value& data, std::string tagData, bool isEditable,
                                    std::string_view valueDefault) {
  m_tagData = std::move(tagData);
  ShowLabel(base::Trim(m_tagData));
  // The tag is trimmed for the label alone; reading here and writing in GetDictionaryChanges use
  // it unchanged, so the keys match.
  const base::Value& stored = data[m_tagData];
  const auto text = stored.IsNone() ? std::nullopt : TextOfValue(base::Trim(base::TextOf(stored)));
  const std::string value = text.value_or(std::string(base::Trim(valueDefault)));

  SetShown(m_profileInputValue, isEditable);
  m_profileValue->SetActive(!isEditable);
  // A read-only row may lack the input field, but GetDictionaryChanges needs it.
  if (m_profileInputValue) m_profileInputValue->SetText(isEditable ? value : "");
  SocialTools::ShowWritten(m_profileValue, isEditable ? "" : value);
}

base::Value ProfileItemBaseUI::GetDictionaryChanges() const {
  return base::Value::Map({{m_tagData, m_profileInputValue->GetText()}});
}

DEFINE_FIELDS(ZarnProfileGameStat, ProfileItemBaseUI, m_tooltip);

void ZarnProfileGameStat::ShowLabel(std::string_view key) {
  m_profileText->text = ZarnLoc::GetTranslationOrDefault(fmt::format("GameStats/{}", key));
  if (!m_tooltip) return;
  m_tooltip->SetLocKey(std::string(key));
  m_tooltip->SetTitle(m_profileText->text);
}

std::optional<std::string> ZarnProfileGameStat::TextOfValue(std::string_view value) const {
  double number = 0;
  // The negated comparison also refuses NaN, and the bound keeps the cast within 64 bits, beyond
  // which it is undefined. The cast cuts towards zero: 12.9 gives 12 and -3.7 gives -3.
  if (!engine::FromText(value, number) || !(std::abs(number) < 1e18)) return std::nullopt;
  return std::to_string(static_cast<std::int64_t>(number));
}

DEFINE_FIELDS(ProfileItemUI, ProfileItemBaseUI);

}  // namespace Kalvon::ZarnVorda
