/*
 * Plays emotes as bubbles, one at a time for each side of the match. Local and remote emotes meet
 * in TryPlayEmoji, which resolves the number, picks the side's slot and place, copies the bubble
 * and hands it to the virtual Play. The remote path filters first, by the mute setting and by
 * whether the emote was already shown when sent. The Zarn versions add a look for each side, a
 * lifetime from the game data and a second place for the local bubble when an obstruction is
 * active.
 */
#include "client/match/hud/emotes.h"

#include "client/app/core/app_core.h"
#include "client/app/core/device_settings.h"
#include "client/match/hud/match_helpers.h"
#include "client/ui/common/views.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(Emoji, Component, m_addAutoDestroy, m_destroyTime, m_onPlayBehaviorsToEnable, m_onPlayTransformsToShow);

void Emoji::EmojiPlayed() {
  for (const auto& animator : m_onPlayBehaviorsToEnable) animator->SetEnabled(true);
  SetShown(m_onPlayTransformsToShow, true);
  if (m_addAutoDestroy) engine::Destroy(GetObject(), m_destroyTime);
}

DEFINE_FIELDS(ZarnEmoji, Emoji, m_userEmoji, m_rivalEmoji, m_userEmojiStaticContainer, m_button);

// Hides the base method instead of overriding it, so the controller must fetch the component as
// ZarnEmoji to reach this one. Lifetime and autodestroy are written before the base call that
// reads them; 2500 in the data gives 2.5 seconds, and without an entry m_destroyTime stays as it
// was.
void ZarnEmoji::EmojiPlayed(const SDK::MatchTeamMember& member, bool autodestroy) {
  std::int32_t milliseconds = 0;
  if (base::TryGetInt(SDK::LoadedGameData().general.sourceData, "EmotesDestroyTime", milliseconds,
                      base::EOnNotFound::Warning)) {
    m_destroyTime = static_cast<float>(milliseconds) / 1000;
  }
  m_addAutoDestroy = autodestroy;
  ChatEmoji(MatchHelpers::IsLocalTeam(member.Team().TeamIdx()));
  Emoji::EmojiPlayed();
}

void ZarnEmoji::ChatEmoji(bool isOwnUser) {
  SetShown(m_userEmojiStaticContainer, false);
  SetShown(m_userEmoji, isOwnUser);
  SetShown(m_rivalEmoji, !isOwnUser);
}

DEFINE_FIELDS(EmojiCollection, DataAsset, m_emojiData);

engine::Asset<engine::Template> EmojiCollection::GetEmojiByIndex(int index) const {
  return index >= 0 && index < std::ssize(m_emojiData) ? m_emojiData[index] : nullptr;
}

DEFINE_FIELDS(EmojiController, MonoSingleton, m_localTeamPosition, m_opposingTeamPosition, m_emojiToggle);

// By its place in the list, which both devices know alike; the order in which they load is not.
engine::Asset<engine::Template> EmojiController::GetEmoji(int index) {
  const auto* emotes = UnityCore::Instance() ? UnityCore::Instance()->EmotesCollection() : nullptr;
  if (!emotes || index < 0 || index >= std::ssize(emotes->Entries())) return nullptr;
  return emotes->GetAsset(emotes->Entries()[index].m_id);
}

void EmojiController::OnSingletonAwake() {
  if (m_emojiToggle) {
    // Set silently, so that showing the stored setting does not count as a change by the player.
    m_emojiToggle->SetWithoutNotify(DeviceSettings::MuteEmojis());
    m_emojiToggle->changed.Add(*this, DeviceSettings::SetMuteEmojis);
  }
  if (SDK::MatchController* match = MatchHelpers::GetMatch()) {
    match->OnEmojiTriggered.Add(*this, [this](auto& member, int index) { ShowRemoteUserEmoji(member, index); });
  }
}

void EmojiController::ShowLocalUserEmoji(int emojiIndex) {
  if (const SDK::MatchTeamMember* member = MatchHelpers::GetLocalTeamMember()) TryPlayEmoji(emojiIndex, *member);
}

void EmojiController::ShowRemoteUserEmoji(const SDK::MatchTeamMember& member, int emojiIndex) {
  // The picker shows the player's own emote at once, so the match's event for it is dropped. In a
  // replay nothing is sent from here, and the event is what brings the bubble.
  const bool shownWhenSent = &member == MatchHelpers::GetLocalTeamMember() && !MatchHelpers::IsReplay();
  if (!shownWhenSent && !DeviceSettings::MuteEmojis()) TryPlayEmoji(emojiIndex, member);
}

void EmojiController::TryPlayEmoji(int emojiIndex, const SDK::MatchTeamMember& member) {
  const auto emote = GetEmoji(emojiIndex);
  if (!emote) return Logger::LogWarning("There is no emote {}", emojiIndex);  // the number came from the other device
  const bool isLocal = MatchHelpers::IsLocalTeam(member.Team().TeamIdx());
  Ref<Object>& slot = isLocal ? m_localTeamEmoji : m_opposingTeamEmoji;
  // Nothing here clears a slot: the side is free again when its Ref no longer holds a bubble,
  // after the emote has been destroyed.
  if (slot) return;
  slot = engine::Copy(*emote->root, isLocal ? GetLocalTeamPosition() : m_opposingTeamPosition);
  Play(*slot, member);
}

void EmojiController::Play(Object& bubble, const SDK::MatchTeamMember&) {
  Ref<Emoji>(bubble.Get<Emoji>())->EmojiPlayed();
}

DEFINE_FIELDS(ZarnEmojiController, EmojiController, m_localTeamPositionNoObstructions, m_obstructionObjects);

void ZarnEmojiController::OnSingletonAwake() {
  EmojiController::OnSingletonAwake();
  const SDK::MatchController* match = MatchHelpers::GetMatch();
  if (match && match->Mode() == SDK::MatchMode::Offline) SetShown(m_emojiToggle, false);
}

Ref<Object> ZarnEmojiController::GetLocalTeamPosition() const {
  return HaveObstruction() ? m_localTeamPositionNoObstructions : m_localTeamPosition;
}

bool ZarnEmojiController::HaveObstruction() const {
  // An empty list only warns: any_of is then false and the default place is used. Unset entries
  // count as no obstruction.
  if (m_obstructionObjects.empty()) {
    Logger::LogWarning("Emoji obstruction objects are empty, showing local emojis in the default position!");
  }
  return std::ranges::any_of(m_obstructionObjects, [](auto& object) { return object && object->ActiveInScene(); });
}

void ZarnEmojiController::Play(Object& bubble, const SDK::MatchTeamMember& member) {
  Ref<ZarnEmoji>(bubble.Get<ZarnEmoji>())->EmojiPlayed(member, true);
}

}  // namespace Kalvon::ZarnVorda
