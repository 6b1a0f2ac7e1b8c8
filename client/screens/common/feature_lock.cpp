/*
 * Works out whether a feature is open to the player and shows a lock while it is not. The static
 * functions of ZarnUnlockThresholds find the needed level and compare it with the player's; the
 * screen lock and the button both build on them. Each keeps the state and level of its last update
 * and makes its text from these through LockText, so a change of level shows only after another
 * Show or UpdateLockFeature.
 */
#include "client/screens/common/feature_lock.h"

#include "client/app/core/app_core.h"
#include "client/devtools/debug_config.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using LockState = ZarnUnlockThresholds::State;

constexpr float kLockMessageSeconds = 3;

// An open feature has no text. For a lock at level 5 the parameter becomes "<sprite name=Level5>"
// as an icon and "5" without.
std::string LockText(LockState state, int level, bool asIcon, std::string_view lockKey, std::string_view disableKey) {
  if (state == LockState::Unlock) return {};
  if (state == LockState::Disable) return ZarnLoc::GetTranslationOrDefault(disableKey);
  const std::string shown = asIcon ? fmt::format("<sprite name=Level{}>", level) : std::to_string(level);
  return ZarnLoc::GetTranslationWithParameter(lockKey, "LEVEL SPRITE", shown);
}

}  // namespace

// The callback holds a view of the name and not a copy, so the characters behind it must live
// until it has run.
bool CheckFeatureLock(std::string_view feature) {
  return UnityCore::UnlockThresholds(feature, [feature] { TellPlayer(fmt::format("Feature lock {}", feature)); });
}

DEFINE_FIELDS(ZarnUnlockThresholds, Component, m_root, m_title, m_description, m_featureNameKey, m_lockKey,
              m_disableKey, m_showLevelIcon);

// The debug level is looked up only after a row was found: it can move a feature's level but not
// add a feature. With 5 in the row and 2 in the debug configuration the result is 2.
std::optional<int> ZarnUnlockThresholds::TryGetUnlockThresholdLevel(const Feature& feature) {
  const SDK::Core* core = SDK::Core::Instance();
  const auto* row = core && core->GameData() ? core->GameData()->unlockThresholds.GetByFeature(feature.name) : nullptr;
  if (!row) return std::nullopt;
  const ZarnDebugConfig* config = ZarnConfig::Config();
  return config ? config->unlockThresholds.GetUnlockLevel(feature.name).value_or(row->levelUnlock) : row->levelUnlock;
}

// A missing level becomes -1 and so falls under Disable. At a needed level of 5, a player of level
// 4 gets Lock and one of level 5 Unlock; without a user even level 0 stays locked.
LockState ZarnUnlockThresholds::GetUnlockThresholdState(const Feature& feature) {
  const int level = TryGetUnlockThresholdLevel(feature).value_or(-1);
  if (level < 0) return State::Disable;
  const SDK::User* user = SDK::User::GetInstance();
  return user && user->ExperienceLevel() >= level ? State::Unlock : State::Lock;
}

void ZarnUnlockThresholds::Show(const Feature& feature) {
  m_unlockLevel = GetUnlockThresholdLevel(feature);
  m_state = GetUnlockThresholdState(feature);
  m_root->SetActive(m_state != State::Unlock);
  // An open feature shows no lock, so its texts need not follow the language any longer.
  if (m_state == State::Unlock) return m_language.End();
  m_language = engine::Localization::Changed().Add([this] { SetTexts(); });
  SetTexts();
}

void ZarnUnlockThresholds::SetTexts() {
  m_title->text = ZarnLoc::GetTranslationOrDefault(m_featureNameKey);
  m_description->text = LockText(m_state, m_unlockLevel, m_showLevelIcon, m_lockKey, m_disableKey);
}

DEFINE_FIELDS(ZarnUnlockThresholdsMessage, Component, m_text);

// The text is set before the object is activated, and the destruction is put off by the given
// seconds.
void ZarnUnlockThresholdsMessage::Activate(std::string description, float duration) {
  m_text->text = std::move(description);
  SetActive(true);
  Destroy(GetObject(), duration);
}

DEFINE_FIELDS(ZarnUnlockThesholdsButton, Component, m_images, m_featureName, m_button, m_messagePrefab,
              m_externalButton, m_grayScaleMaterial, m_lockKey, m_disableKey, m_showLevelIcon);

void ZarnUnlockThesholdsButton::OnWake() {
  OnTap(m_button, *this, [this] { ShowMessage(); });
}

// Two buttons trade places here: while the feature is locked the outer one takes no taps, and
// m_button is active to catch them and explain. This runs at each enabling, which also renews what
// GetText reads.
void ZarnUnlockThesholdsButton::UpdateLockFeature() {
  m_state = ZarnUnlockThresholds::GetUnlockThresholdState(m_featureName);
  m_unlockLevel = ZarnUnlockThresholds::GetUnlockThresholdLevel(m_featureName);
  const bool locked = m_state != LockState::Unlock;
  m_externalButton->interactable = !locked;
  m_button->SetActive(locked);
  ChangeGrayscaleMat(locked);
}

// Without a grey material the images keep what they have; otherwise null takes the grey off again.
void ZarnUnlockThesholdsButton::ChangeGrayscaleMat(bool apply) {
  if (!m_grayScaleMaterial) return;
  for (const Ref<Image>& image : m_images) image->material = apply ? m_grayScaleMaterial : nullptr;
}

// Taps while a message is still up are dropped, so messages don't pile up over the button.
void ZarnUnlockThesholdsButton::ShowMessage() {
  if (m_currentMessage) return;
  m_currentMessage = engine::Copy(*m_messagePrefab, GetObject());
  m_currentMessage->Activate(GetText(), kLockMessageSeconds);
}

std::string ZarnUnlockThesholdsButton::GetText() const {
  return LockText(m_state, m_unlockLevel, m_showLevelIcon, m_lockKey, m_disableKey);
}

}  // namespace Kalvon::ZarnVorda
