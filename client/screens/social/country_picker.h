#pragma once
// The list from which a clan takes its country.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

std::vector<std::string> EnabledCountries();  // in the order of the game data

class ZarnCountryUIItem : public Component {
  DECLARE_FIELDS();

 public:
  void SetContent(std::string country, std::function<void(const std::string&)> actionOnTapped);
  const std::string& GetCountry() const { return m_countryName; }

 private:
  Ref<Text> m_name;
  Ref<Button> m_button;
  std::string m_countryName;
};

class ZarnSelectCountry : public MonoSingleton<ZarnSelectCountry> {
  DECLARE_FIELDS();

 public:
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }

  void SetCurrentCountry(const std::string& country);  // and closes
  const std::string& SelectedCountry() const { return m_selectedCountry; }
  Event<> OnSelectCountry;

 private:
  void OnSingletonAwake() override;

  Ref<Object> m_visualRoot, m_content;
  Ref<Button> m_exitButton;
  Ref<ZarnCountryUIItem> m_itemTemplate;
  std::string m_selectedCountry;
};

}  // namespace Kalvon::ZarnVorda
