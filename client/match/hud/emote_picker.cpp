/*
 * Fills the emote panel with buttons copied from the app's emotes and sends the number of the one
 * tapped, both as a local bubble and through the match. ZarnEmojiButtons opens and closes through
 * DisableButtonsVisibility, which swaps the panel with the cards, may change the mute setting and
 * renews the icon. A touch beside the panel goes through Cancel, which leaves the setting alone
 * and keeps IsVisible true until the end of the frame in which a touch ends. None of this is wired
 * up before the InputController exists.
 */
#include "client/match/hud/emote_picker.h"

#include "client/app/core/app_core.h"
#include "client/app/core/device_settings.h"
#include "client/match/hud/emotes.h"
#include "client/match/hud/match_helpers.h"
#include "client/ui/common/input_controller.h"
#include "client/ui/common/views.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

// ---- EmojiButtons

DEFINE_FIELDS(EmojiButtons, Component, m_rootButton, m_emojiButtonRoot);

int EmojiButtons::EmoteCount() {
  const auto* emotes = UnityCore::Instance() ? UnityCore::Instance()->EmotesCollection() : nullptr;
  return emotes ? static_cast<int>(emotes->Entries().size()) : 0;
}

Object* EmojiButtons::CreateEmote(int index, Object& parent) {
  const auto emote = EmojiController::GetEmoji(index);
  if (emote && emote->root->GetRect()) return &engine::Copy(*emote->root, parent);
  if (emote) Logger::LogError("Emoji doesn't contain a UI rect component");
  return nullptr;
}

void EmojiButtons::Send(int index) {
  const SDK::MatchTeamMember* member = MatchHelpers::GetLocalTeamMember();
  if (!member) return;
  if (EmojiController* bubbles = EmojiController::Instance()) bubbles->ShowLocalUserEmoji(index);
  MatchHelpers::GetMatch()->SendEmoji(member->UserId(), index);
}

void EmojiButtons::OnStart() {
  if (MatchHelpers::IsReplay()) return engine::Destroy(m_rootButton->GetObject());
  for (int index = 0; index < EmoteCount(); ++index) {
    Object* emote = CreateEmote(index, *m_emojiButtonRoot);
    if (!emote) continue;
    // The number is captured, not the position in m_emojiButtons: with emote 1 skipped, emote 2
    // stands at position 1 and must still be sent as 2.
    OnTap(m_emojiButtons.emplace_back(emote->Add<Button>()), *this, [this, index] {
      Send(index);
      ShowButtons(false);
    });
  }
  OnTap(m_rootButton, *this, [this] { ToggleShowButtons(); });
  ShowButtons(false);
}

void EmojiButtons::ShowButtons(bool show) {
  m_buttonsShown = show;
  SetShown(m_emojiButtons, show);
}

DEFINE_FIELDS(ZarnEmojiIcon, Component, m_thisImage, m_normalIcon, m_disableIcon, m_enableIcon);

void ZarnEmojiIcon::UpdateButtonIcon(bool open) {
  const bool muted = DeviceSettings::MuteEmojis();
  // Closed and unmuted gives the normal icon, open and unmuted or closed and muted the disable
  // icon, open and muted the enable icon.
  m_thisImage->sprite = open != muted ? m_disableIcon : muted ? m_enableIcon : m_normalIcon;
}

// ---- ZarnEmojiButtons

DEFINE_FIELDS(ZarnEmojiButtons, EmojiButtons, m_textEmojiRoot, m_background, m_emojiNumber, m_cards, m_cardsContainer,
              m_emojiIcon, m_exitEmojisCanvas);

Routine ZarnEmojiButtons::Start() {
  while (!InputController::HasInstance()) co_await engine::NextFrame{};
  OnTap(m_exitEmojisCanvas, *this, [this] {
    Cancel();
    Run(EndCancelling());  // Escape presses it too, and no touch follows
  });
  InputController::Instance()->OnInputDown.Add(*this, [this](Vec2, int fingerId) {
    if (m_buttonsShown && !m_cancellingEmojis && !InputController::IsPointerOverUI(fingerId)) Cancel();
  });
  InputController::Instance()->OnInputUp.Add(*this, [this](Vec2, int) {
    if (m_cancellingEmojis) Run(EndCancelling());
  });
  for (int index = 0; index < EmoteCount(); ++index) {
    CreateButton(index, index < m_emojiNumber ? *m_emojiButtonRoot : *m_textEmojiRoot);
  }
  OnTap(m_rootButton, *this, [this] { ToggleShowButtons(); });
  // ShowButtons(false) would count as a closing tap here and flip the mute setting at each start.
  DisableButtonsVisibility(false, false);
}

void ZarnEmojiButtons::CreateButton(int index, Object& parent) {
  Object* object = CreateEmote(index, parent);
  if (!object) return;
  const auto* emote = object->Get<ZarnEmoji>();
  if (!emote) return Logger::LogError("Emoji doesn't contain a ZarnEmoji component");
  OnTap(m_emojiButtons.emplace_back(emote->GetButton()), *this, [this, index] {
    m_localEmojiWasTrigger = true;
    Send(index);
    // Two taps in one frame must end in one close: the first would use up m_localEmojiWasTrigger
    // and unmute, and a second would then flip the setting to muted.
    Stop(m_disableCoroutine);
    m_disableCoroutine = Run(CloseAfterSend());
  });
}

// At the end of the frame, so that the touch that sent it still finds the panel under it.
Routine ZarnEmojiButtons::CloseAfterSend() {
  co_await engine::EndOfFrame{};
  DisableButtonsVisibility(false, true);
  OnSendEmoji.Raise();
}

void ZarnEmojiButtons::Cancel() {
  m_cancellingEmojis = true;
  DisableButtonsVisibility(false, false);
}

Routine ZarnEmojiButtons::EndCancelling() {
  co_await engine::EndOfFrame{};
  m_cancellingEmojis = false;
}

void ZarnEmojiButtons::SetEmotesContainerVisibility(bool show, bool killInGameButton) {
  DisableButtonsVisibility(show, false);
  if (killInGameButton && m_rootButton) engine::Destroy(m_rootButton->GetObject());
}

void ZarnEmojiButtons::DisableButtonsVisibility(bool show, bool updateSilence) {
  // Qualified, as the virtual ShowButtons comes back to this method and would never end.
  EmojiButtons::ShowButtons(show);
  SetShown(m_cards, !show);
  SetShown(m_cardsContainer, !show);
  SetShown(m_background, show);
  if (!show && updateSilence) {
    // The exchange runs in either case and clears the flag. After a sent emote the result is
    // unmuted, otherwise the opposite of the current setting. The icon reads that setting, so it
    // is renewed afterwards.
    DeviceSettings::SetMuteEmojis(!std::exchange(m_localEmojiWasTrigger, false) && !DeviceSettings::MuteEmojis());
  }
  if (m_emojiIcon) m_emojiIcon->UpdateButtonIcon(show);
}

}  // namespace Kalvon::ZarnVorda
