/*
 * Runs the settings panel: it wires the close, music and sound buttons, fills the language list
 * and passes on the player's choice. The stored audio settings decide how the buttons look, since
 * a tap flips the setting first and then draws the button from what was stored. A language is
 * known by its row, which stands for the same position in the lists of codes and names.
 */
#include "client/app/menu/menu_setting.h"

#include "client/app/core/app_core.h"
#include "client/app/core/device_settings.h"
#include "client/app/core/startup_road.h"
#include "client/ui/common/views.h"
#include "client/ui/sound/sound_settings.h"
#include "platform/engine/services/localization.h"
#include "platform/services/device.h"
#include "platform/services/services.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(MenuSetting, MonoSingleton, m_visualRoot, m_closeBtn, m_musicBtn, m_sfxBtn, m_playerSettingsBtn,
              m_loginKalvonBtn, m_loginFBBtn, m_loginAppleBtn, m_loginGPBtn, m_profileBtn, m_debugResetProfileBtn,
              m_debugOptionBtn, m_debugContainer, m_languageDropDown, &MenuSetting::Show, &MenuSetting::Hide);

void MenuSetting::OnStart() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
  m_musicBtn->OnClickEvent.Add(*this, [this](HighlightButtonUI& button) { MusicBtnListener(button); });
  m_sfxBtn->OnClickEvent.Add(*this, [this](HighlightButtonUI& button) { SfxBtnListener(button); });
  m_musicBtn->Highlight(AudioSettings::MusicEnabled());
  m_sfxBtn->Highlight(AudioSettings::SfxEnabled());
  FillLanguages();
}

void MenuSetting::MusicBtnListener(HighlightButtonUI& button) {
  AudioSettings::SetMusicEnabled(!AudioSettings::MusicEnabled());
  button.Highlight(AudioSettings::MusicEnabled());
}

void MenuSetting::SfxBtnListener(HighlightButtonUI& button) {
  AudioSettings::SetSfxEnabled(!AudioSettings::SfxEnabled());
  button.Highlight(AudioSettings::SfxEnabled());
}

void MenuSetting::FillLanguages() {
  const std::vector<std::string> codes = engine::Localization::Codes();
  const auto current = std::ranges::find(codes, engine::Localization::Code());
  m_languageDropDown->options = engine::Localization::Names();
  // Set without notifying, so that filling the list does not count as a choice. With codes en, de,
  // fr and fr current, row 2 is selected; an unlisted code selects row 0.
  m_languageDropDown->SetWithoutNotify(current == codes.end() ? 0 : static_cast<int>(current - codes.begin()));
  m_languageDropDown->Refresh();
  m_languageDropDown->changed.Add(*this, LocaleSelected);
}

void MenuSetting::LocaleSelected(int index) {
  // Relies on the codes keeping the order they had when the list was filled; an index past the end
  // throws.
  const std::string code = engine::Localization::Codes().at(index);
  DeviceSettings::SetCurrentLocale(code);
  UnityCore::Services().CustomerSupport().SetLanguage(code);
  GetDeviceProfileInfo();
}

}  // namespace Kalvon::ZarnVorda
