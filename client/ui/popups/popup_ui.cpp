/*
 * Gives popups a common way to open and close: body and background are switched together, then a
 * hook lets the derived class add its part. Initilize wires the close button and the background to
 * Hide, and Show calls it first in case the component hasn't woken yet. The two derived popups set
 * their texts before they call Show, and bind their buttons anew each time because the actions
 * change with the call.
 */
#include "client/ui/popups/popup_ui.h"

#include "client/screens/account/support_links.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(PopupUI, Component, m_content, m_title, m_title1, m_closeButton, m_fadeBackground, &PopupUI::Hide);

void PopupUI::Initilize() {
  // Set before the rest runs, so that a Show from within OnInitialize doesn't start it all over.
  if (std::exchange(m_init, true)) return;
  OnTap(m_closeButton, *this, [this] { Hide(); });
  m_fadeBackground->OnPointerUpAction.Add(*this, [this] { Hide(); });
  OnInitialize();
  // This also runs OnHide, so a derived class gets that call once before it has ever been shown.
  Hide();
}

void PopupUI::Show() {
  Initilize();
  m_content->SetActive(true);
  m_fadeBackground->Show();
  // Comes after the background is shown, which lets ZarnInfoMsgAndButtonPopup switch it off again
  // in its OnShow.
  OnShow();
}

void PopupUI::Hide() {
  m_fadeBackground->Hide();
  m_content->SetActive(false);
  OnHide();
}

void PopupUI::SetTitle(std::string_view title) {
  SetText(m_title, title);
  SetText(m_title1, title);
}

DEFINE_FIELDS(ZarnPopupUI, PopupUI, m_leftOptionButton, m_rightOptionButton, m_description, m_leftOptionLabel,
              m_rightOptionLabel);

void ZarnPopupUI::Show(std::string_view title, std::string_view description, std::string_view leftOption,
                       std::string_view rightOption, std::function<void()> onLeftOptionClick,
                       std::function<void()> onRightOptionClick) {
  SetTitle(title);
  m_description->text = description;
  m_leftOptionLabel->text = leftOption;
  m_rightOptionLabel->text = rightOption;
  BindOption(*m_leftOptionButton, std::move(onLeftOptionClick));
  BindOption(*m_rightOptionButton, std::move(onRightOptionClick));
  Show();
}

void ZarnPopupUI::BindOption(Button& button, std::function<void()> action) {
  // Drops the actions of the former showing, which would otherwise run along with the new ones.
  // With no action given, the button just hides the popup.
  button.clicked.Clear();
  if (action) button.clicked.Add(*this, std::move(action));
  button.clicked.Add(*this, [this] { Hide(); });
}

void ZarnPopupUI::OnShow() { RunIfSet(OnShowCallback); }
void ZarnPopupUI::OnHide() { RunIfSet(OnHideCallback); }

DEFINE_FIELDS(ZarnInfoMsgAndButtonPopup, PopupUI, m_infoButton, m_infoButtonText, m_description, m_keySectionPrefix,
              m_keyPrefix, m_remoteDropInfoKey);

void ZarnInfoMsgAndButtonPopup::ShowSimpleMessage(std::string_view titleKey, std::string_view messageKey,
                                                  std::string_view buttonKey, bool showInfoButton,
                                                  bool showCloseButton) {
  SetTitle(ZarnLoc::GetTranslationOrDefault(titleKey));
  m_description->text = ZarnLoc::GetTranslationOrDefault(messageKey);
  // Without the button its key isn't looked up, and the label keeps its former text.
  if (showInfoButton) m_infoButtonText->text = ZarnLoc::GetTranslationOrDefault(buttonKey);
  Show();
  m_infoAction = m_infoButton->clicked.Add([this] { Hide(); });
  m_infoButton->SetActive(showInfoButton);
  m_closeButton->SetActive(showCloseButton);
}

void ZarnInfoMsgAndButtonPopup::ShowDropInfo(std::string_view remoteDropInfoKey, std::string_view keySectionPrefix,
                                             std::string_view keyPrefix) {
  if (!remoteDropInfoKey.empty()) m_remoteDropInfoKey = remoteDropInfoKey;
  if (!keySectionPrefix.empty()) m_keySectionPrefix = keySectionPrefix;
  if (!keyPrefix.empty()) m_keyPrefix = keyPrefix;
  const std::string key = m_keySectionPrefix + m_keyPrefix;
  // With the initial prefixes the key is "Store/moreInfoWindow", so the title is looked up as
  // "Store/moreInfoWindow_title".
  ShowSimpleMessage(key + "_title", key + "_description", key + "_button");
  // Takes the slot that ShowSimpleMessage has just filled with Hide, so it must come after that
  // call.
  m_infoAction = m_infoButton->clicked.Add([this] {
    // Core and link are looked up at the tap, not when the popup opens. If either is missing by
    // then, the tap opens nothing.
    const SDK::Core* core = SDK::Core::Instance();
    if (!core || !core->GameData()) return;
    if (const std::string* link = core->GameData()->supportLinks.GetLink(m_remoteDropInfoKey)) {
      SupportMenu::OpenLink(*link);
    }
  });
}

}  // namespace Kalvon::ZarnVorda
