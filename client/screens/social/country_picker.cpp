/*
 * Builds the list of enabled countries once, when the singleton wakes, and keeps the one the
 * player taps. The tap goes from the row to SetCurrentCountry, which stores the name, raises the
 * event and closes the list.
 */
#include "client/screens/social/country_picker.h"

#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

std::vector<std::string> EnabledCountries() {
  std::vector<std::string> names;
  for (const SDK::CountryDefinitionData& country : SDK::LoadedGameData().countriesData) {
    if (country.isCountryEnabled) names.push_back(country.countryName);
  }
  return names;
}

DEFINE_FIELDS(ZarnCountryUIItem, Component, m_name, m_button);

void ZarnCountryUIItem::SetContent(std::string country, std::function<void(const std::string&)> actionOnTapped) {
  // The row keeps the name as the game data has it, since that is what a tap hands on; only the
  // label is translated.
  m_countryName = std::move(country);
  m_name->SetTerm(ZarnLoc::GetCountryNameKey(m_countryName));
  if (actionOnTapped) OnTap(m_button, *this, [this, actionOnTapped] { actionOnTapped(m_countryName); });
}

DEFINE_FIELDS(ZarnSelectCountry, MonoSingleton, m_visualRoot, m_content, m_exitButton, m_itemTemplate);

void ZarnSelectCountry::OnSingletonAwake() {
  OnTap(m_exitButton, *this, [this] { Hide(); });
  engine::FillList(*m_content, *m_itemTemplate, EnabledCountries(), [this](auto& item, const std::string& country) {
    item.SetContent(country, [this](const std::string& chosen) { SetCurrentCountry(chosen); });
  });
}

void ZarnSelectCountry::SetCurrentCountry(const std::string& country) {
  // Stored before the event is raised: the event carries no value, so its handlers have to read
  // SelectedCountry.
  m_selectedCountry = country;
  OnSelectCountry.Raise();
  Hide();
}

}  // namespace Kalvon::ZarnVorda
