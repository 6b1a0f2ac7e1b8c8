/*
 * Runs the dialog in which the player changes his name, in a plain form and in a stricter one
 * built on it. SettingShow() fills the dialog through the virtual Initialize(), which picks the
 * free or the paid button, and then makes it visible. In the stricter form an edit goes through
 * ChangeText() to BrokenRule(), and the answer sets the frames, the message and whether the
 * buttons take taps. The buttons only raise events: a listener sends the name and brackets the
 * request with OnChangeNameStart() and OnChangeNameEnd(). What is free follows from the user's
 * InfoAlias, read anew at each use.
 */
#include "client/screens/account/alias_popup.h"

#include <unicode/uchar.h>

#include "client/screens/common/currency_text.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "platform/base/utf8.h"
#include "platform/engine/input/keyboard.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Sizes are in UTF-16 units, so a character above 0xFFFF counts as two. The maximum serves when
// the game data has no MaxNameSize.
constexpr int kMinNameSize = 3, kDefaultMaxNameSize = 16;

const SDK::GeneralGameData& AliasRules() { return SDK::LoadedGameData().general; }

// Gives a default InfoAlias when there is no user, so callers need no null check.
SDK::InfoAlias CurrentAlias() {
  const SDK::User* user = SDK::User::GetInstance();
  return user ? user->InfoAlias() : SDK::InfoAlias();
}

// Never through a character.
std::string CutToUnits(std::string_view text, int units) {
  // rest stays one character behind next, so on a break it still begins at the character that did
  // not fit. With 3 units, two letters and a character above 0xFFFF leave 2, 1 and then -1: the
  // letters are returned and the last one is dropped whole.
  std::string_view rest = text;
  for (std::string_view next = rest; !next.empty(); rest = next) {
    units -= base::TakeUtf8(next) > 0xFFFF ? 2 : 1;
    if (units < 0) break;
  }
  return std::string(text.substr(0, text.size() - rest.size()));
}

bool IsNameCharacter(std::uint32_t character) {
  return character == ' ' || (character <= 0xFFFF && u_isalnum(static_cast<UChar32>(character)));
}

}  // namespace

DEFINE_FIELDS(SettingsPopup, SettingsPopupBaseUI, m_settingSave, m_settingClose, m_settingPayChangeAlias, m_alias,
              m_message, m_changeAliasCost);

void SettingsPopup::OnSingletonAwake() {
  auto send = [this](const Event<>* request) {
    // Cleaned before the event is raised, or a message that a listener sets at once would be
    // wiped.
    CleanMessage();
    request->Raise();
  };
  OnTap(m_settingSave, *this, std::bind_front(send, &OnSetAliasButtonEvent));
  OnTap(m_settingPayChangeAlias, *this, std::bind_front(send, &OnPayForSetAliasButtonEvent));
  OnTap(m_settingClose, *this, [this] { OnClosedButtonEvent.Raise(); });
}

std::string SettingsPopup::Alias() const { return m_alias->GetText(); }

void SettingsPopup::SettingShow() {
  Initialize();
  OnShowContent();
}

void SettingsPopup::Initialize() {
  const SDK::InfoAlias alias = CurrentAlias();
  m_alias->SetWithoutNotify(std::string(base::Trim(alias.alias)));
  CleanMessage();
  m_settingSave->SetActive(alias.canChange);
  // Comes after CleanMessage(), since it may write the notice about the used-up free changes.
  InitializePayForSetAliasButton();
}

void SettingsPopup::InitializePayForSetAliasButton() {
  const bool isFree = CurrentAlias().canChange;
  m_settingPayChangeAlias->SetActive(!isFree);
  if (isFree) return;
  SetMessage(fmt::format("You have exceeded the limit of {} free changes", AliasRules().changeAliasLimit));
  m_changeAliasCost->SetValue(AliasRules().changeAliasCurrency, AliasRules().changeAliasCost);
}

// ---- The game's

DEFINE_FIELDS(ZarnSettingsPopup, SettingsPopup, m_infoText, m_limitMessageID, m_infoMessageID, m_infoContainer,
              m_errorContainer, m_errorFrame, m_normalFrame, m_loading, m_specialCharacters, m_maxSpecialCharacters,
              m_canContainOnlySpecialCharacters);

void ZarnSettingsPopup::OnSingletonAwake() {
  SettingsPopup::OnSingletonAwake();
  m_alias->changed.Add(*this, [this](const std::string& text) { ChangeText(text); });
  SetShown(m_loading, false);
}

void ZarnSettingsPopup::SettingShow() {
  if (SDK::User* user = SDK::User::GetInstance()) base::Detach(user->RequestPlayerProfile(false));
  SettingsPopup::SettingShow();
}

void ZarnSettingsPopup::OnShowContent() {
  SettingsPopup::OnShowContent();
  m_alias->Focus();
  m_alias->Handle({.key = engine::Key::A, .control = true});  // selects it: what he types takes its place
}

void ZarnSettingsPopup::Initialize() {
  SetRequestRunning(m_request && !m_request->Done());  // it was sent before the popup was closed
  SettingsPopup::Initialize();
  base::TryGetInt(AliasRules().sourceData, "MaxNameSize", m_maxSize, base::EOnNotFound::Warning, kDefaultMaxNameSize);
  // Replaces the trimmed text of the base with the untrimmed alias, because ChangeText() knows an
  // unchanged name by comparing with exactly that. This raises no change, so ChangeText() is
  // called by hand, once m_maxSize is there for BrokenRule().
  m_alias->SetWithoutNotify(CutToUnits(CurrentAlias().alias, m_maxSize));
  ChangeText(Alias());
}

void ZarnSettingsPopup::InitializePayForSetAliasButton() {
  SettingsPopup::InitializePayForSetAliasButton();
  const bool isFree = CurrentAlias().canChange;
  m_errorContainer->SetActive(!isFree);
  m_infoContainer->SetActive(isFree);
  m_infoText->text = isFree ? ZarnLoc::GetTranslationOrDefault(m_infoMessageID) : "";
  if (!isFree) {
    SetMessage(ZarnLoc::GetTranslationWithParameter(m_limitMessageID, "LIMIT", AliasRules().changeAliasLimit));
  }
}

void ZarnSettingsPopup::ChangeText(const std::string& text) {
  if (text == CurrentAlias().alias) {
    // OnHideError() enables sending, so the buttons are turned off after it: an unchanged name is
    // no error, but there is nothing to send.
    OnHideError();
    return SetCanSend(false);
  }
  const std::optional<std::string> rule = BrokenRule(text);
  rule ? OnShowError(*rule) : OnHideError();
}

std::optional<std::string> ZarnSettingsPopup::BrokenRule(std::string_view name) const {
  const int length = base::Utf16Units(name);
  if (length > m_maxSize) return ZarnLoc::GetTranslationOrDefault("MainMenu/username_character_limit_error");
  if (length < kMinNameSize) {
    return ZarnLoc::Format("MainMenu/username_min_character_limit_error", {std::to_string(kMinNameSize)});
  }

  int specials = 0;
  while (!name.empty()) {
    const std::uint32_t character = base::TakeUtf8(name);
    std::string written;
    base::AppendUtf8(written, character);
    // Looked up apart from the letter test, so a letter or blank that is listed counts as special
    // too.
    const bool isSpecial = m_specialCharacters.find(written) != std::string::npos;
    if (!isSpecial && !IsNameCharacter(character)) {
      return ZarnLoc::GetTranslationOrDefault("MainMenu/name_contains_especial_character_error");
    }
    specials += isSpecial;
  }
  if (specials == length && !m_canContainOnlySpecialCharacters) {
    return ZarnLoc::GetTranslationOrDefault("MainMenu/contains_only_special_characters_error");
  }
  // Reaching the limit already fails: with 5, four special characters pass and five do not.
  if (specials >= m_maxSpecialCharacters) {
    return ZarnLoc::Format("MainMenu/max_amount_special_characters_error", {std::to_string(m_maxSpecialCharacters)});
  }
  return std::nullopt;
}

void ZarnSettingsPopup::OnShowError(std::string_view message) {
  SetErrorContainer(true);
  SetMessage(message);
  SetCanSend(false);
}

void ZarnSettingsPopup::OnHideError() {
  SetErrorContainer(false);
  if (!CurrentAlias().canChange) {
    // The frame stays normal, for the name itself is fine; only the containers are swapped back to
    // show the notice about the limit.
    m_infoContainer->SetActive(false);
    m_errorContainer->SetActive(true);
    SetMessage(
        ZarnLoc::Format("MainMenu/free_name_change_limit_exceeded", {std::to_string(AliasRules().changeAliasLimit)}));
  }
  SetCanSend(true);
}

void ZarnSettingsPopup::SetErrorContainer(bool error) {
  m_infoContainer->SetActive(!error);
  m_errorContainer->SetActive(error);
  m_errorFrame->SetActive(error);
  m_normalFrame->SetActive(!error);
}

void ZarnSettingsPopup::SetCanSend(bool can) {
  m_settingSave->interactable = m_settingPayChangeAlias->interactable = can;
}

void ZarnSettingsPopup::SetRequestRunning(bool running) {
  SetShown(m_loading, running);
  // When a request ends, the typed name is judged again, and that decides whether the buttons come
  // back.
  running ? SetCanSend(false) : ChangeText(Alias());  // which brings back what is said of the name
  m_alias->interactable = !running;
}

DEFINE_FIELDS(SettingsPopupBaseUI, MonoSingleton, m_visualRoot, m_isPopup);

}  // namespace Kalvon::ZarnVorda
