/*
 * Plays the level-up window as a chain of animations in which the end of one sequence starts the
 * next, from the body through the badge and the perk holder to the perks and the close button. It
 * begins when both the level and the delivered experience have been reported, and then waits for
 * its turn in the popup queue. The close button's blocksTouches doubles as the sign that closing
 * is allowed. s_rootActive is shared by all instances and stays true from Show until the closing
 * animation has ended or the window is destroyed.
 */
#include "client/screens/progress/level_up_window.h"

#include "client/app/menu/menu_view.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/common/popup_queue.h"
#include "client/ui/effects/top_bar_flights.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/sound/sound_manager.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr char kPerksSheet[] = "userLevelPerks", kPerkPrefixInSpriteDB[] = "levelUpPerks_";
constexpr float kPerkSoundDelay = 1, kCloseButtonFadeSeconds = 0.5f;

}  // namespace

DEFINE_FIELDS(ZarnLevelUpPerkItem, Component, m_canvasGroup, m_icon, m_background, m_title, m_subTitle,
              m_backgroundDefaultSprite, m_backgroundUpgradeSprite, m_highlightVfx);

// The item starts transparent, for PerkItemsSequence to fade in. The upgrade background is laid on
// as an override and gives way to the default one when the item has finished growing.
void ZarnLevelUpPerkItem::Build(const LeveLUpData& lvlData) {
  m_canvasGroup->alpha = 0;
  m_icon->sprite = m_icon->overrideSprite = lvlData.icon;
  m_background->overrideSprite = m_backgroundUpgradeSprite;
  m_title->text = ZarnLoc::GetTranslationOrDefault(lvlData.title);
  m_subTitle->text = ZarnLoc::GetTranslationOrDefault(lvlData.subTitle);
}

// ---- When it opens

DEFINE_FIELDS(ZarnLevelUpNotificationWindow, Component, m_root, m_levelUpHeadHolder, m_levelUpHeadCanvasGroup,
              m_levelUpHeadText, m_levelUpHeadIconHighlight, m_perksHolder, m_perkItemPrefab, m_closeButtonVisuals,
              m_vfxGlow, m_showInitDelay, m_showFadeInScaleFrom, m_showFadeInDuration, m_showFadeInEase,
              m_closeFadeOutDuration, m_closeFadeOutEase, m_levelUpHeadFromPosition, m_levelUpHeadToPosition,
              m_levelUpHeadInDuration, m_levelUpHeadInEase, m_headerFadeInDuration, m_innerMidScaleTo,
              m_innerMidScaleDuration, m_innerMidScaleEase, m_innerMidPunchFactor, m_innerMidTextScaleEase,
              m_changeLevelStartDelay, m_changeLevelDelay, m_holderScaleInFrom, m_holderFadeInDelay,
              m_holderFadeInDuration, m_holderFadeInEase, m_perkAppearInterval, m_perkAppearDuration, m_perkScaleFrom,
              m_perkScaleInEase, m_closeBtnAppearDelay, &ZarnLevelUpNotificationWindow::Close);

void ZarnLevelUpNotificationWindow::OnWake() {
  DeckManagementView::OnLevelUp.Add(*this, [this](int current, int previous) { OnLevelUp(current, previous); });
  // Keeps the queue from opening popups while the experience is still flying to its counter.
  PopupQueue::HoldWhile(*this, [] { return SpawnAndDirectVFXExperienceAfterCardUpgrade::IsShowingVFX; });
}

void ZarnLevelUpNotificationWindow::OnLevelUp(int currentLevel, int previousLevel) {
  m_lastLevel = previousLevel;
  m_currentLevel = currentLevel;
  // Level 1 is where a player starts, so there is nothing to celebrate. The event is raised at
  // once, so that whoever waits for the window to finish can go on.
  if (currentLevel < 2) return OnAnimationComplete.Raise();
  m_levelUpReadyToTrigger = true;
  CheckShouldShow();
}

void ZarnLevelUpNotificationWindow::SetDeliverExperience() {
  m_experienceDelivered = true;
  CheckShouldShow();
}

void ZarnLevelUpNotificationWindow::CheckShouldShow() {
  if (!m_levelUpReadyToTrigger || !m_experienceDelivered) return;
  // Both reports are used up together, so the next window needs a fresh level and a fresh
  // delivery.
  m_levelUpReadyToTrigger = m_experienceDelivered = false;
  // If 4 to 5 is still queued when 5 to 6 arrives, no second entry is added. OnLevelUp has already
  // stored 5 and 6, so the one window counts from 5 to 6 and shows the perks of level 6.
  if (std::exchange(m_waitsForTurn, true)) return;  // that turn will tell of the newest level
  // IsLevelingUp goes along so that the queue can tell how long this window occupies its turn.
  PopupQueue::Add(
      PopupQueue::Kind::LevelUp, *this, [this] { Show(); }, IsLevelingUp);
}

// ---- What it shows

std::vector<LeveLUpData> ZarnLevelUpNotificationWindow::GetLevelUpData(int desiredLevel) {
  constexpr auto kLogged = base::EOnNotFound::LogError;
  base::Value sheet;
  // Without the sheet there are no perks, but the window still opens and can be closed.
  if (!TryGetList(SDK::LoadedGameData().sourceData, kPerksSheet, sheet, kLogged)) return {};
  std::vector<LeveLUpData> perks;
  for (const base::Value& row : sheet.Items()) {
    std::string level, icon, title, subtitle;
    // A row lacking any of the four texts is logged and left out, whatever its level. The chain
    // stops at the first one missing, so the log names just that one.
    const bool isWhole = TryGetString(row, "level", level, kLogged) && TryGetString(row, "icon", icon, kLogged) &&
                         TryGetString(row, "title", title, kLogged) && TryGetString(row, "subtitle", subtitle, kLogged);
    if (isWhole && base::ToLong(level) == desiredLevel) {
      // An icon called "chest" is looked up as "levelUpPerks_chest". Title and subtitle stay
      // untranslated terms until the item is built.
      perks.push_back({desiredLevel, CardsUtils::GetSprite(kPerkPrefixInSpriteDB + icon), title, subtitle});
    }
  }
  return perks;
}

void ZarnLevelUpNotificationWindow::Build() {
  // The list must hold this window's items alone, since PerkItemsSequence walks it and derives the
  // close button's delay from its length.
  m_builtPerkItems.clear();
  FillList(m_perksHolder->GetObject(), *m_perkItemPrefab, GetLevelUpData(m_currentLevel),
           [this](ZarnLevelUpPerkItem& item, const LeveLUpData& perk) {
             item.Build(perk);
             item.GetObject().SetLocalScale(m_perkScaleFrom);
             m_builtPerkItems.push_back(item);
           });
}

void ZarnLevelUpNotificationWindow::Show() {
  // From here on a further level-up queues a window of its own.
  m_waitsForTurn = false;
  // Tweens left from an earlier showing would overwrite the starting values set below.
  engine::KillTweens(*this);
  Build();
  // The badge starts with the old level; ShowNewLevel replaces it in the middle of the animation.
  m_levelUpHeadText->text = std::to_string(m_lastLevel);
  m_root->alpha = m_levelUpHeadCanvasGroup->alpha = m_perksHolder->alpha = m_closeButtonVisuals->alpha = 0;
  // Until the perks have been shown, this makes Close refuse.
  m_closeButtonVisuals->blocksTouches = false;
  m_vfxGlow->SetActive(false);
  for (const Ref<CanvasGroup>& highlight : m_levelUpHeadIconHighlight) {
    highlight->alpha = 0;
    highlight->SetActive(false);
  }
  m_root->GetObject().SetLocalScale(m_showFadeInScaleFrom);
  m_levelUpHeadHolder->SetAnchoredPosition(m_levelUpHeadFromPosition);
  m_perksHolder->GetObject().SetLocalScale(m_holderScaleInFrom);
  m_root->SetActive(true);
  // Set before the initial delay, so IsLevelingUp already answers true while the window is still
  // transparent.
  s_rootActive = true;
  After(*this, m_showInitDelay, [this] { BodyFadeInSequence(); }).RealTime();
}

void ZarnLevelUpNotificationWindow::BodyFadeInSequence() {
  engine::Sequence body(*this);
  body.Append(FadeTo(*m_root, 1, m_showFadeInDuration).SetEase(m_showFadeInEase));
  // Join runs alongside the step before it, Append waits for it. With the default times the window
  // fades and grows for 0.2 s, then the badge drops for 0.3 s.
  body.Join(ScaleTo(m_root->GetObject(), Vec3(1), m_showFadeInDuration).SetEase(m_showFadeInEase));
  body.Append(
      AnchorTo(*m_levelUpHeadHolder, m_levelUpHeadToPosition, m_levelUpHeadInDuration).SetEase(m_levelUpHeadInEase));
  body.OnEnd([this] { HeadHighlightSequence(); });
}

void ZarnLevelUpNotificationWindow::HeadHighlightSequence() {
  Object& badge = m_levelUpHeadHolder->GetObject();
  // The short steps last a quarter of the swell: 0.1 s with the default of 0.4 s.
  const float beat = m_innerMidScaleDuration / 4;
  engine::Sequence head(*this);
  head.Append(FadeTo(*m_levelUpHeadCanvasGroup, 1, m_headerFadeInDuration));
  head.AppendCall([this] { m_vfxGlow->SetActive(true); });
  head.Append(ScaleTo(badge, m_innerMidScaleTo, m_innerMidScaleDuration).SetEase(m_innerMidScaleEase));
  head.Append(PunchScale(badge, m_innerMidPunchFactor, beat).Delay(m_changeLevelStartDelay).OnBegin([this] {
    // The number changes on a timer started by the punch, not as a step of the sequence. With the
    // default of 1 s the sequence does not wait for it and runs on to the perk holder. Changing
    // the step times therefore shifts what is on screen when the new number appears.
    After(*this, m_changeLevelDelay, [this] { ShowNewLevel(); }).RealTime();
  }));
  for (const Ref<CanvasGroup>& highlight : m_levelUpHeadIconHighlight) {
    head.Join(FadeTo(*highlight, 1, beat).OnBegin([highlight] { highlight->SetActive(true); }));
  }
  head.Join(ScaleTo(m_levelUpHeadText->GetObject(), Vec3(1), beat).SetEase(m_innerMidTextScaleEase));
  // The last highlight fades out again while the others stay lit. back() needs at least one entry,
  // hence the check.
  if (!m_levelUpHeadIconHighlight.empty()) head.Append(FadeTo(*m_levelUpHeadIconHighlight.back(), 0, beat));
  head.Append(ScaleTo(badge, Vec3(1), beat));
  head.OnEnd([this] { HolderGrowSequence(); });
}

void ZarnLevelUpNotificationWindow::ShowNewLevel() {
  m_levelUpHeadText->text = std::to_string(m_currentLevel);
  WWiseManager::Play(WWiseManager::SoundsProfileLevelUp::PlayProfileLevelUpMainSting);
}

void ZarnLevelUpNotificationWindow::HolderGrowSequence() {
  engine::Sequence holder(*this);
  holder.AppendInterval(m_holderFadeInDelay);
  holder.Append(FadeTo(*m_perksHolder, 1, m_holderFadeInDuration).SetEase(m_holderFadeInEase));
  holder.Join(ScaleTo(m_perksHolder->GetObject(), Vec3(1), m_holderFadeInDuration));
  // The perks wait for their holder: its own transparency would hide their entrance.
  holder.OnEnd([this] { PerkItemsSequence(); });
}

void ZarnLevelUpNotificationWindow::PerkItemsSequence() {
  // Staggers the items. With three perks and the defaults they start at 0, 0.2 and 0.4 s, and
  // delay ends at 0.6. The close button then follows at 0.6 + 0.5 = 1.1 s, after the last perk has
  // finished at 0.7 s. Without perks it comes after 0.5 s.
  float delay = 0;
  for (const Ref<ZarnLevelUpPerkItem>& item : m_builtPerkItems) {
    After(*this, kPerkSoundDelay, [] {
      WWiseManager::Play(WWiseManager::SoundsProfileLevelUp::PlayProfileLevelUpGreenCardAppear);
    }).RealTime();
    FadeTo(item->ContentHolder(), 1, m_perkAppearDuration).SetEase(m_perkScaleInEase).Delay(delay);
    ScaleTo(item->GetObject(), Vec3(1), m_perkAppearDuration).SetEase(m_perkScaleInEase).Delay(delay).OnEnd([item] {
      item->SetDefaultBackground();
      item->HighlightVfx().SetActive(true);
    });
    delay += m_perkAppearInterval;
  }
  After(*this, delay + m_closeBtnAppearDelay, [this] {
    // Closing is allowed as soon as the button begins to fade in.
    m_closeButtonVisuals->blocksTouches = true;
    FadeTo(*m_closeButtonVisuals, 1, kCloseButtonFadeSeconds);
  }).RealTime();
}

// The back key may come at any moment; it closes only what the button could.
void ZarnLevelUpNotificationWindow::Close() {
  // Reading and clearing the flag in one step also turns away a second call during the fade-out,
  // so the window closes once and raises its event once.
  if (!std::exchange(m_closeButtonVisuals->blocksTouches, false)) {
    return FadeBackgroundUI::RefuseToClose(m_root->GetObject());
  }
  engine::Sequence closing(*this);
  closing.Append(FadeTo(*m_root, 0, m_closeFadeOutDuration));
  closing.Join(ScaleTo(m_root->GetObject(), m_showFadeInScaleFrom, m_closeFadeOutDuration));
  closing.SetEase(m_closeFadeOutEase).OnEnd([this] {
    m_root->SetActive(false);
    // Cleared before the event, so that a listener asking IsLevelingUp already hears that the
    // window is gone.
    s_rootActive = false;
    OnAnimationComplete.Raise();
  });
}

}  // namespace Kalvon::ZarnVorda
