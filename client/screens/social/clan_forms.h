/*
 * Collects what the player enters for a clan and hands it on to be saved. The base class declares
 * the saving sequence and gets the entries through its pure virtual getters, so it holds no input
 * control itself. CreateClanUI answers those getters from text fields and dropdowns. EditClanUI
 * reuses that form and overrides the showing and the saving, and the outcome comes back through
 * the OnCreateClan, OnSuccessCreateClan and OnFailCreateClan hooks.
 */
#pragma once
// Founding a clan, and changing the player's own. This file has the requests and the plain forms;
// the game's are in game_clan_forms.h.

#include "client/ui/common/ui_items.h"
#include "sdk/gamedata/response_code.h"

namespace Kalvon::SDK {
// Declared without its header: the forms handle clans by reference or shared_ptr, and neither
// needs the complete type here.
class Clan;
}

namespace Kalvon::ZarnVorda {

class CreateClanBaseUI : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Show();  // always a fresh form
  void Hide() { m_visualRoot->Hide(); }
  bool IsBeingShown() const { return m_visualRoot->IsBeingShown(); }

  virtual Task<> CreateClanAsync();  // saves

 protected:
  virtual void Initialize() = 0;
  virtual std::string GetNameText() const = 0;
  virtual std::string GetDescriptionText() const = 0;
  virtual int GetTrophyJoinRequirementNumber() const = 0;
  virtual bool GetClanType() const = 0;  // true: public
  virtual base::Value GetCustonData() const = 0;

  std::shared_ptr<SDK::Clan> ClanOfForm(std::string id, std::string name) const;
  bool ValidToSave(std::string& message) const;
  bool HasProfanityFilter(SDK::ResponseCode responseCode);  // and says so
  virtual void ShowProfanityFilterError();

  virtual void OnCreateClan() = 0;
  virtual void OnSuccessCreateClan() = 0;
  virtual void OnFailCreateClan(const SDK::Clan& clan, SDK::ResponseCode responseCode, const std::string& error) = 0;

  Ref<UIItemBase> m_visualRoot;

 private:
  void OnCreatedResponse(const SDK::Clan& clan, SDK::ResponseCode responseCode, bool success,
                         const std::string& message);
  Task<> RefreshMembers();
};

class CreateClanUI : public CreateClanBaseUI {
  DECLARE_FIELDS();

 public:
  void ValidateTrophyField();  // leaves only its digits

 protected:
  void OnWake() override;
  // Goes through the virtual CleanInputFields, so a form with other fields changes what is emptied
  // by overriding that one.
  void Initialize() override { CleanInputFields(); }
  virtual void CleanInputFields();
  virtual void ShowAvatarPopup();
  virtual void OnTapped(const std::string& id, engine::Asset<Sprite> sprite);

  std::string GetNameText() const override { return m_nameInputField->GetText(); }
  std::string GetDescriptionText() const override { return m_descriptionInputField->GetText(); }
  int GetTrophyJoinRequirementNumber() const override;
  // Index 0 is the choice that is not public and a higher index counts as public. Without the
  // dropdown the answer is false.
  bool GetClanType() const override { return m_typeDropdown && m_typeDropdown->Index() != 0; }
  base::Value GetCustonData() const override;

  void OnCreateClan() override;
  void OnSuccessCreateClan() override;
  void OnFailCreateClan(const SDK::Clan& clan, SDK::ResponseCode responseCode, const std::string& error) override;

  Ref<Button> m_saveBtn, m_browseAvatarBtn;
  Ref<engine::TextInput> m_nameInputField, m_descriptionInputField, m_trophyInputField;
  Ref<engine::Dropdown> m_countryDropdown, m_typeDropdown;  // the game's forms have neither
  Ref<Image> m_avatarImage;
  std::string m_avatarId;
};

// The clan keeps its name, whatever the form says.
class EditClanUI : public CreateClanUI {
  DECLARE_FIELDS();

 public:
  void Show() override;
  // Overrides the founding call, so whoever holds the form as a CreateClanBaseUI saves an edit
  // through the same method.
  Task<> CreateClanAsync() override;

 protected:
  virtual void FillDataUpdate();
  // An edit starts with the same reaction as a founding unless a subclass overrides this.
  virtual void OnEditClan() { OnCreateClan(); }
  Task<> UpdateClan();

 private:
  Ref<Text> m_clanName;
};

}  // namespace Kalvon::ZarnVorda
