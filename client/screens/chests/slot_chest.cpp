/*
 * Draws a chest in its slot by its state, builds the tweens of its entrance and registers its
 * tutorial highlights. UpdateExistingChest hands the chest to the base class and from then on it
 * is read back through Unlockable(); the other overrides fill the texts, the price and the groups
 * of objects from it. The tweens are returned to the caller, who decides how to combine them. The
 * slot index goes into the names of the highlights, so it has to be set before they are added.
 */
#include "client/screens/chests/slot_chest.h"

#include "client/screens/common/currency_text.h"
#include "client/tutorial/highlight_element.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/small_animations.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/gamedata/unlock_process.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnChestUIItem, ChestUIItem, m_enableWhenLocked, m_enableWhenUnlocking, m_enableWhenUnlocked,
              m_enableWhenOpenning, m_chestIcons, m_chestSpriteRoot, m_openingTime, m_stadiumChest, m_currencyText,
              m_canvasGroup, m_arrowCg, m_visual, m_arrowRect, m_arrowPositionAnimation, kChestHeightFraction,
              kVisualHeightFraction);

void ZarnChestUIItem::UpdateExistingChest(UnlockablePtr unlockable) {
  // The pointer is moved away here, so the lines below must ask Unlockable() for the chest.
  ChestUIItem::UpdateExistingChest(std::move(unlockable));
  const SDK::IUnlockable& chest = *Unlockable();
  // The flag is set only if there is a root for the picture, and then the picture is asked for
  // once in the life of this item. The plain image is switched off in its favour.
  if (m_chestSpriteRoot && !std::exchange(m_spriteLoaded, true)) {
    if (m_mainImage) m_mainImage->SetEnabled(false);
    std::vector<Ref<Object>> anchors = m_chestIcons;
    anchors.push_back(m_chestSpriteRoot);
    m_picture.Show(chest.Type(), std::move(anchors));
  }
  if (!chest.Type().empty() && !IsUnLock()) SetText(m_stadiumChest, ZarnLoc::GetStadiumName(chest.Stadium()));
}

void ZarnChestUIItem::UpdateRemainingTime() {
  switch (GetCurrentState()) {
    case EState::Locked: {
      const std::string duration = Unlockable()->UnlockDurationAsString();
      // atoi reads the digits at the front and stops at the first other character: "12h" gives 12
      // and the label "12h". A text that starts with 0 or with no number gives 0, and the label
      // stays empty.
      const int hours = std::atoi(duration.c_str());
      SetText(m_openingTime, hours > 0 ? fmt::format("{}h", hours) : "");
      return SetText(m_timeLabel, duration);
    }
    case EState::Unlocked:
      return SetText(m_timeLabel, ZarnLoc::GetChestInstruction());
    default:
      return ChestUIItem::UpdateRemainingTime();
  }
}

// An object that stands in several lists must not flicker off and on.
void ZarnChestUIItem::UpdateResult() {
  const EState state = GetCurrentState();
  // The state serves as the index, so this order must match the values of EState; a new state
  // needs its list here.
  const std::array lists{&m_enableWhenLocked, &m_enableWhenUnlocking, &m_enableWhenUnlocked, &m_enableWhenOpenning};
  const std::vector<Ref<Object>>& shown = *lists[static_cast<std::size_t>(state)];
  for (const auto* list : lists) {
    // Visibility is decided by the current list alone. An object listed for both Locked and
    // Unlocking is set to shown twice while unlocking, and never hidden in between.
    for (const Ref<Object>& object : *list) SetShown(object, std::ranges::count(shown, object) > 0);
  }
  if (state == EState::Unlocked) return SetText(m_resultLabel, ZarnLoc::GetTranslationOrDefault("Common/open"));
  SetText(m_resultLabel,
          state == EState::Openning ? ZarnLoc::GetTranslationOrDefault("MainMenu/game_view_chest_unlocking") : "");
}

void ZarnChestUIItem::UpdateSpeedUpCost() {
  const SDK::IUnlockable& chest = *Unlockable();
  // Price and label go together: a chest that can't be sped up shows neither. A remaining cost
  // below 1 is written as free by CurrencyText.
  SetShown(m_currencyText, chest.CanSpeedUpUnlockProcess());
  if (!chest.CanSpeedUpUnlockProcess()) return SetText(m_speedUpLabel, "");
  if (m_currencyText) m_currencyText->SetValue(chest.InstantUnlockCost()->currency, chest.RemainingUnlockCost());
}

void ZarnChestUIItem::ShowMessagePopup(std::string_view message) {
  // This one error arrives as a key and is replaced by a translated text; other messages pass
  // unchanged.
  if (message != kInsufficientFundsError) return ChestUIItem::ShowMessagePopup(message);
  ChestUIItem::ShowMessagePopup(ZarnLoc::GetStoreLoc("ShopResult_FailedInsufficientFunds"));
}

// ---- The entrance

engine::Tween ZarnChestUIItem::Fade(float from, float to, float time, engine::Ease ease) {
  m_canvasGroup->alpha = from;
  return FadeTo(*m_canvasGroup, to, time).SetEase(ease);
}

engine::Tween ZarnChestUIItem::PlayChestMovementAnimation(float time, engine::Ease ease) {
  // The present position is taken as the goal, so the chest must be at rest when this is called.
  // With the default fraction, a height of 170 starts it 170 / 8.5 = 20 lower.
  Rect& chest = *m_mainImage->GetRect();
  const Vec2 place = chest.AnchoredPosition();
  chest.SetAnchoredPosition(place - Vec2(0, chest.Height() / kChestHeightFraction));
  return AnchorYTo(chest, place.y, time).SetEase(ease);
}

engine::Tween ZarnChestUIItem::PlayMovementAnimation(float time, engine::Ease ease) {
  // Two moves in a row, each lasting the full time, so the whole takes twice as long. A height of
  // 220 goes to 220 / 11 = 20 below zero and back; zero is taken as the place of rest.
  engine::Sequence bounce(*this);
  bounce.Append(AnchorYTo(*m_visual, -m_visual->Height() / kVisualHeightFraction, time).SetEase(ease));
  bounce.Append(AnchorYTo(*m_visual, 0, time).SetEase(ease));
  return bounce;
}

engine::Tween ZarnChestUIItem::PlayArrowEnterAnimation(float time, engine::Ease ease) {
  m_arrowCg->alpha = 0;
  engine::Sequence entry(*this);
  entry.Append(FadeTo(*m_arrowCg, 1, time).SetEase(ease));
  // Joined to the fade, so both run together. ResetArrow follows when they are done, and only then
  // is the arrow's own animation switched on.
  entry.Join(AnchorYTo(*m_arrowRect, 0, time).SetEase(ease));
  entry.AppendCall([this] { ResetArrow(); });
  return entry;
}

void ZarnChestUIItem::ResetArrow() {
  // Sets the height exactly and keeps the sideways position; the alpha is not touched.
  m_arrowRect->SetAnchoredPosition({m_arrowRect->AnchoredPosition().x, 0});
  m_arrowPositionAnimation->enable = true;
}

// ---- The tutorial

void ZarnChestUIItem::AddTutorialComponents() {
  auto* own = GetObject().Get<TutorialMenuHighlightElement>();
  auto* timer = m_timeLabel ? m_timeLabel->GetObject().GetAbove<TutorialMenuHighlightElement>() : nullptr;
  if (own) m_highlights.emplace_back(own)->RegisterAs(fmt::format("chest_element_{}", m_slotIndex));
  // The search upwards from the label may arrive at the item's own highlight, which must not be
  // registered again under a second name. Slot 2 gives "chest_element_2" and
  // "chest_element_2_timer".
  if (timer && timer != own) {
    m_highlights.emplace_back(timer)->RegisterAs(fmt::format("chest_element_{}_timer", m_slotIndex));
  }
}

void ZarnChestUIItem::RemoveTutorialComponents() {
  auto* registry = FindTutorialHandler<ITutorialUIManager>();
  // The list is emptied as it is taken, so the call from OnDestroy does nothing after an earlier
  // removal. Highlights that no longer exist are skipped.
  for (const auto& highlight : std::exchange(m_highlights, {})) {
    if (registry && highlight) registry->UnRegisterUIElement(*highlight);
  }
}

}  // namespace Kalvon::ZarnVorda
