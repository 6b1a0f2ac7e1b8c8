#pragma once
// The game's forms for founding and editing a clan.

#include "client/screens/social/clan_forms.h"

namespace Kalvon::ZarnVorda {

// What both add to their plain form: two buttons for the type, steps for the trophies, and pickers of their own.
template <class PlainForm>
class ZarnClanFormOf : public PlainForm {
 public:
  void Describe(engine::Fields& fields) override;

  void SetClanType(bool isPublic);
  void UpdateTrophiesCount(bool isAddition);  // a number that is no step goes up to the first, and not down

 protected:
  void OnWake() override;
  void ShowAvatarPopup() override;
  void ShowProfanityFilterError() override;
  bool GetClanType() const override { return m_type; }
  base::Value GetCustonData() const override;
  void SelectCountry(std::string country);

 private:
  Ref<Button> m_publicType, m_privateType, m_selectCountry;
  Ref<Text> m_selectedCountryText;  // at first it names the country itself; left empty, that is the first one
  engine::Asset<Sprite> m_selectedTypeButtonSprite, m_unselectedTypeButtonSprite;
  bool m_type = true;
  std::string m_selectedCountry;
};

extern template class ZarnClanFormOf<CreateClanUI>;
extern template class ZarnClanFormOf<EditClanUI>;

class ZarnCreateClanUI : public ZarnClanFormOf<CreateClanUI> {
  DECLARE_FIELDS();

 public:
  Task<> CreateClanAsync() override;

 private:
  void OnWake() override;
  void CleanInputFields() override;
  void OnTapped(const std::string& id, engine::Asset<Sprite> sprite) override;
  void OnFailCreateClan(const SDK::Clan& clan, SDK::ResponseCode responseCode, const std::string& error) override;

  Ref<Image> m_defaultLogo;                                  // while no badge is chosen
  Ref<Text> m_avatarError, m_nameError, m_descriptionError;  // what the popup has said stays beside its field
};

class ZarnEditClanUI : public ZarnClanFormOf<EditClanUI> {
  DECLARE_FIELDS();

 public:
  Task<> CreateClanAsync() override;

 private:
  void OnWake() override;
  void FillDataUpdate() override;
  void OnEditClan() override;

  Ref<Button> m_closeButton;
};

}  // namespace Kalvon::ZarnVorda
