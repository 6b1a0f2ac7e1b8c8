#pragma once
// The popups that screens own: a body with a title and a close button over a dimmed ground.

#include "client/engine.h"
#include "client/ui/popups/fade_background.h"

namespace Kalvon::ZarnVorda {

class PopupUI : public Component {
  DECLARE_FIELDS();

 public:
  void Initilize();  // once, at its wake or before it is first shown; leaves it hidden
  void Show();
  void Hide();
  void SetTitle(std::string_view title);  // a text, not a term

 protected:
  void OnWake() override { Initilize(); }
  void OnDestroy() override { Destroy(); }
  virtual void OnInitialize() {}
  virtual void OnShow() {}
  virtual void OnHide() {}
  virtual void Destroy() {}

  Ref<Object> m_content;
  Ref<Text> m_title, m_title1;
  Ref<Button> m_closeButton;
  Ref<FadeBackgroundUI> m_fadeBackground;
  bool m_init = false;
};

// Two options. The action of the chosen one runs, then the popup hides.
class ZarnPopupUI : public PopupUI {
  DECLARE_FIELDS();

 public:
  using PopupUI::Show;
  void Show(std::string_view title, std::string_view description, std::string_view leftOption,
            std::string_view rightOption, std::function<void()> onLeftOptionClick,
            std::function<void()> onRightOptionClick);

  std::function<void()> OnHideCallback, OnShowCallback;

 private:
  void OnShow() override;
  void OnHide() override;
  void BindOption(Button& button, std::function<void()> action);

  Ref<Button> m_leftOptionButton, m_rightOptionButton;
  Ref<Text> m_description, m_leftOptionLabel, m_rightOptionLabel;
};

// A message with one button, or the store's word on what chests hold. It dims nothing.
class ZarnInfoMsgAndButtonPopup : public PopupUI {
  DECLARE_FIELDS();

 public:
  void ShowSimpleMessage(std::string_view titleKey, std::string_view messageKey, std::string_view buttonKey,
                         bool showInfoButton = true, bool showCloseButton = true);
  // What is left empty stays as it was. The button opens the support link of that key.
  void ShowDropInfo(std::string_view remoteDropInfoKey = {}, std::string_view keySectionPrefix = {},
                    std::string_view keyPrefix = {});

 private:
  void OnShow() override { m_fadeBackground->Hide(); }

  Ref<Button> m_infoButton;
  Ref<Text> m_infoButtonText, m_description;
  std::string m_keySectionPrefix = "Store/", m_keyPrefix = "moreInfoWindow", m_remoteDropInfoKey = "remoteStoreInfo";
  base::Subscription m_infoAction;
};

}  // namespace Kalvon::ZarnVorda
