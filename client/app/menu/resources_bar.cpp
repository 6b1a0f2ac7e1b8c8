/*
 * Keeps the gold and gems counters in step with the player's balances. New user data only moves
 * the targets; Animate then starts a routine per currency that walks the shown number to its
 * target. While the rewards popup is open the count is held back, and whoever closes it has to
 * call AnimateAll. At start, rewards not yet seen are taken off the starting number so that the
 * first count adds them visibly.
 */
#include "client/app/menu/resources_bar.h"

#include "client/app/menu/experience_value.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/common/currency_text.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/animation_utils.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::ZarnVorda {

const bool ZarnResourcesUI::s_known = engine::AddType<ZarnResourcesUI>("ZarnResourcesUI");

void ZarnResourcesUI::Describe(engine::Fields& fields) {
  fields(
      "m_expResourceValue, m_increaseGoldVfx, m_increaseGemsVfx, m_vfxDelay, m_vfxDuration, m_purchaseGoldButton, "
      "m_purchaseGemsButton, m_levelButton, m_goldCounterHolder, m_gemsCounterHolder, m_levelExperienceHolder, "
      "m_goldCounter, m_gemsCounter, m_experienceBar",
      m_expResourceValue, m_increaseGoldVfx, m_increaseGemsVfx, m_vfxDelay, m_vfxDuration, m_purchaseGoldButton,
      m_purchaseGemsButton, m_levelButton, m_goldCounterHolder, m_gemsCounterHolder, m_levelExperienceHolder,
      m_goldCounter, m_gemsCounter, m_experienceBar);
}

// The counters show the balances, but their first count starts before the rewards of the last match.
void ZarnResourcesUI::OnInitialize() {
  // The last animation target stays 0 here, so the first count runs for any balance other than 0.
  m_gold = {m_goldCounter, m_increaseGoldVfx, GetGold(), GetGold()};
  m_gems = {m_gemsCounter, m_increaseGemsVfx, GetGems(), GetGems()};
  const auto write = [this] {
    // Writes the target and not the running number. A language change during a count therefore
    // shows the final balance until the next step of the count overwrites it.
    m_goldCounter->text = ZarnCurrencyText::ToNumberFormat(m_gold.target);
    m_gemsCounter->text = ZarnCurrencyText::ToNumberFormat(m_gems.target);
  };
  write();
  engine::Localization::Changed().Add(*this, write);
  if (m_levelButton) m_levelButton->interactable = true;
  SDK::Core* core = SDK::Core::Instance();
  if (!core || !core->LastMatchRewards() || core->LastMathRewardsSeen()) return;
  // Marked before the subtraction, so the same rewards are counted up only once, even if the bar
  // is built again.
  core->SetLastMathRewardsSeen(true);
  for (const SDK::Item& reward : core->LastMatchRewards()->Items()) {
    // With a balance of 500 and a reward of 120 the count starts at 380 and ends at 500. Several
    // rewards of one currency add up.
    if (IsGold(reward.id)) m_gold.current -= reward.amount;
    if (IsGems(reward.id)) m_gems.current -= reward.amount;
  }
}

void ZarnResourcesUI::UpdateCurrencyValues() {
  m_gold.target = GetGold();
  m_gems.target = GetGems();
}

void ZarnResourcesUI::OnUserDataReceived() {
  UpdateValues();
  const UIManager* menu = UIManager::Instance();
  if (!menu || !menu->IsRewardsPopupBeingShown()) AnimateAll();
}

void ZarnResourcesUI::AnimateAll() {
  Animate(m_gold);
  Animate(m_gems);
}

void ZarnResourcesUI::Animate(std::string_view id) {
  if (IsGold(id)) return Animate(m_gold);
  if (IsGems(id)) return Animate(m_gems);
  Logger::LogWarning("Animate - Id not being handled: {}", id);
}

void ZarnResourcesUI::Animate(Resource& resource) {
  // Before the first count the last target is 0, which is also what is left when everything has been spent.
  const bool spentAll = resource.target == 0 && resource.current != 0 && !resource.routine;
  // A target already counted to is ignored, so a second call during a count does not start it over
  // with a full duration.
  if (!Initialized() || (resource.target == resource.lastAnimationTarget && !spentAll)) return;
  // Only a growing balance gets the effect, and not while it is still active from an earlier one.
  if (resource.target > resource.current && resource.increaseVfx && !resource.increaseVfx->ActiveSelf()) {
    After(*this, m_vfxDelay, [this, effect = resource.increaseVfx] { ShowIncreaseValueVfx(effect); }).RealTime();
  }
  resource.lastAnimationTarget = resource.target;
  // Two routines would write to the same counter. The new one starts from the number last shown:
  // stopped at 420 on the way to 500, with a new target of 300, it counts down from 420.
  Stop(resource.routine);
  if (!GetObject().ActiveInScene()) return SetText(resource.counter, ZarnCurrencyText::ToNumberFormat(resource.target));
  auto show = [&resource](int value) {
    resource.current = value;
    resource.counter->text = ZarnCurrencyText::ToNumberFormat(value);
  };
  resource.routine = Run(AnimateIncrement(resource.current, resource.target, show, ANIMATION_DURATION));
}

void ZarnResourcesUI::ShowIncreaseValueVfx(Ref<Object> effect) {
  ZarnAnimationUtils::ShowBriefly(*this, effect, m_vfxDuration);
}

// The function is taken by value because the routine outlives the call that starts it.
Routine ZarnResourcesUI::AnimateIncrement(int initial, int target, std::function<void(int)> process, float duration) {
  for (float elapsed = 0; elapsed < duration; elapsed += engine::Time().step) {
    // From 380 to 500 in 1.5 seconds, the number at 0.75 seconds is 440. Fractions are cut off.
    process(static_cast<int>(std::lerp(initial, target, elapsed / duration)));
    co_await engine::NextFrame{};
  }
  // The loop ends without showing the exact target, so it is set here. A duration of 0 comes
  // straight to this line.
  process(target);
}

}  // namespace Kalvon::ZarnVorda
