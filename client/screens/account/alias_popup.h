#pragma once
// Where the player changes his name: free a few times, then for a price. It opens when the SDK enters its
// PlayerSettingsState, whose view sends the name.

#include "client/app/core/singleton.h"
#include "client/ui/popups/popup_container.h"

namespace Kalvon::ZarnVorda {

class CurrencyText;

class SettingsPopupBaseUI : public MonoSingleton<SettingsPopupBaseUI>, public IPopupContent {
  DECLARE_FIELDS();

 public:
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }

  Rect* GetRectTransform() override { return GetRect(); }
  void OnShowContent() override { m_visualRoot->SetActive(true); }
  void OnHideContent() override { m_visualRoot->SetActive(false); }
  bool IsPopupContent() override { return m_isPopup; }
  std::string GetTitle() override { return "Change Alias"; }

 private:
  Ref<Object> m_visualRoot;
  bool m_isPopup = false;
};

// The plain form, which leaves all checks to the backend.
class SettingsPopup : public SettingsPopupBaseUI {
  DECLARE_FIELDS();

 public:
  static SettingsPopup* Instance() { return dynamic_cast<SettingsPopup*>(SettingsPopupBaseUI::Instance()); }

  virtual void SettingShow();
  std::string Alias() const;  // as it is typed
  void SetMessage(std::string_view text) { m_message->text = text; }
  void CleanMessage() { SetMessage({}); }

  Event<> OnClosedButtonEvent, OnSetAliasButtonEvent, OnPayForSetAliasButtonEvent;

 protected:
  void OnSingletonAwake() override;
  virtual void Initialize();
  virtual void InitializePayForSetAliasButton();

  Ref<Button> m_settingSave, m_settingClose, m_settingPayChangeAlias;
  Ref<engine::TextInput> m_alias;

 private:
  Ref<Text> m_message;
  Ref<CurrencyText> m_changeAliasCost;
};

// Checks the name at every edit, and says which rule it breaks first.
class ZarnSettingsPopup : public SettingsPopup {
  DECLARE_FIELDS();

 public:
  static ZarnSettingsPopup* Instance() { return dynamic_cast<ZarnSettingsPopup*>(SettingsPopupBaseUI::Instance()); }

  void SettingShow() override;
  void OnShowContent() override;
  void SetErrorContainer(bool error);
  void OnChangeNameStart() { SetRequestRunning(true); }
  void OnChangeNameEnd() { SetRequestRunning(false); }
  void Follow(Task<> request) { m_request = std::move(request); }  // a second name could arrive before this one

 private:
  void OnSingletonAwake() override;
  void Initialize() override;
  void InitializePayForSetAliasButton() override;
  void ChangeText(const std::string& text);
  std::optional<std::string> BrokenRule(std::string_view name) const;
  void OnShowError(std::string_view message);
  void OnHideError();
  void SetCanSend(bool can);
  void SetRequestRunning(bool running);

  Ref<Text> m_infoText;
  std::string m_limitMessageID, m_infoMessageID;
  Ref<Object> m_infoContainer, m_errorContainer, m_errorFrame, m_normalFrame, m_loading;
  std::string m_specialCharacters;  // each of its characters is one
  int m_maxSpecialCharacters = 5;   // so many are too many
  bool m_canContainOnlySpecialCharacters = false;
  int m_maxSize = 0;
  std::optional<Task<>> m_request;
};

}  // namespace Kalvon::ZarnVorda
