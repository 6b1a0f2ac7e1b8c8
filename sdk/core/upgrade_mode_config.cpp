/*
 * Fills the texts and switches of the upgrade prompts from a settings map, which may hold the
 * messages in a nested map or as flat keys. Equals and ToString serve to compare and print the
 * result.
 */
#include "sdk/core/upgrade_mode_config.h"

#include <tuple>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

UpgradeModeConfig::UpgradeModeConfig(const Value& data) {
  constexpr EOnNotFound Noted = EOnNotFound::Log;
  Value messages, prompt;
  // The nested map wins: when it is present, a customupgradetitle beside it is not read. The flat
  // keys offer only the hard prompt's text and title and the button's visibility, so the soft
  // texts and both addresses are not read from them.
  if (base::TryGetDictionary(data, "upgrademessages", messages, Noted) && messages.IsMap()) {
    Read(messages, "buttonVisible", buttonVisible, Noted);
    Read(messages, "buttonAndroidUrl", buttonAndroidUrl, Noted);
    Read(messages, "buttonIosUrl", buttonIosUrl, Noted);
    Read(messages, "hardPromptMessage", hardPromptMessage, Noted);
    Read(messages, "hardPromptTitle", hardPromptTitle, Noted);
    Read(messages, "softPromptMessage", softPromptMessage, Noted);
    Read(messages, "softPromptTitle", softPromptTitle, Noted);
  } else {
    Read(data, "customupgrademessage", hardPromptMessage, Noted);
    Read(data, "customupgradetitle", hardPromptTitle, Noted);
    Read(data, "upgradebuttonvisible", buttonVisible, Noted);
  }
  // Read apart from the messages, so the two switches work with either layout.
  if (base::TryGetDictionary(data, "upgradeprompt", prompt, Noted) && prompt.IsMap()) {
    Read(prompt, "softPrompt", softPrompt, Noted);
    Read(prompt, "hardPrompt", hardPrompt, Noted);
  }
}

bool UpgradeModeConfig::Equals(const UpgradeModeConfig& other) const {
  // The tie holds references, so nothing is copied. A new field must be added here, or a change in
  // it goes unnoticed.
  auto compared = [](const UpgradeModeConfig& c) {
    return std::tie(c.buttonVisible, c.buttonAndroidUrl, c.hardPromptTitle, c.hardPromptMessage, c.softPromptTitle,
                    c.softPromptMessage, c.softPrompt, c.hardPrompt);
  };
  return compared(*this) == compared(other);
}

std::string UpgradeModeConfig::ToString() const {
  return fmt::format(
      "ButtonVisible: {}\nButtonAndroidUrl:{}\nButtonIosUrl:{}\nHardPromptTitle:{}\nHardPromptMessage: {}\n"
      "SoftPromptTitle:{}\nSoftPromptMessage: {}\nSoftPrompt: {}\nHardPrompt: {}",
      base::TextOf(buttonVisible), buttonAndroidUrl, buttonIosUrl, hardPromptTitle, hardPromptMessage, softPromptTitle,
      softPromptMessage, base::TextOf(softPrompt), base::TextOf(hardPrompt));
}

}  // namespace Kalvon::SDK
