/*
 * Declares a bar that keeps knowing a balance apart from showing it. UpdateValues stores the new
 * targets, and the Animate calls move the counters to them, so a caller can delay the count while
 * something else has the player's attention. The state of each currency lives in its own Resource,
 * which both steps share.
 */
#pragma once
// The top bar of the menu: level, coins and gems. A new balance is counted up to.

#include "client/screens/common/resources_bar_base.h"

namespace Kalvon::ZarnVorda {

class ZarnExperienceValue;

class ZarnResourcesUI : public BaseResourcesUI {
 public:
  // In seconds, whatever the distance: a gain of 10 and one of 10000 take equally long.
  static constexpr float ANIMATION_DURATION = 1.5f;

  void Describe(engine::Fields& fields) override;

  void UpdateValues() override { UpdateCurrencyValues(); }
  void UpdateCurrencyValues();  // takes the balances as the counters' targets; these two start them
  void AnimateAll();
  void Animate(std::string_view id);
  static bool IsGold(std::string_view id) { return id == GoldName(); }
  static bool IsGems(std::string_view id) { return id == GemsName(); }
  // Needs no bar, since each step goes through the given function.
  static Routine AnimateIncrement(int initial, int target, std::function<void(int)> process, float duration);

  ZarnExperienceValue* ExpResourceValue() const { return m_expResourceValue.Get(); }
  Object* LevelExperienceHolder() const { return m_levelExperienceHolder.Get(); }
  engine::Slider* ExperienceBarImage() const { return m_experienceBar.Get(); }
  Object* GoldCounterHolder() const { return m_goldCounterHolder.Get(); }
  Text* GoldCounter() const { return m_goldCounter.Get(); }
  Object* GemsCounterHolder() const { return m_gemsCounterHolder.Get(); }
  Text* GemsCounter() const { return m_gemsCounter.Get(); }
  const Ref<Button>& PurchaseGoldButton() const { return m_purchaseGoldButton; }
  const Ref<Button>& PurchaseGemsButton() const { return m_purchaseGemsButton; }
  const Ref<Button>& LevelButton() const { return m_levelButton; }

 private:
  // What one currency needs for its count, so that gold and gems run through the same code
  // independently.
  struct Resource {
    Ref<Text> counter;
    Ref<Object> increaseVfx;
    // The number a count starts from, the balance it should reach, and the target the last count
    // was started for.
    int current = 0, target = 0, lastAnimationTarget = 0;
    // Kept so that a new count can stop the one before it.
    engine::RoutineHandle routine = {};
  };

  void OnInitialize() override;
  void OnUserDataReceived() override;
  void Animate(Resource& resource);
  void ShowIncreaseValueVfx(Ref<Object> effect);

  Ref<ZarnExperienceValue> m_expResourceValue;
  Ref<Object> m_increaseGoldVfx, m_increaseGemsVfx;
  // In seconds. By default the delay equals the length of a count, so the effect appears about
  // when the number arrives.
  float m_vfxDelay = 1.5f, m_vfxDuration = 1.5f;
  Ref<Button> m_purchaseGoldButton, m_purchaseGemsButton, m_levelButton;
  Ref<Object> m_goldCounterHolder, m_gemsCounterHolder, m_levelExperienceHolder;
  Ref<Text> m_goldCounter, m_gemsCounter;
  Ref<engine::Slider> m_experienceBar;

  Resource m_gold, m_gems;
  static const bool s_known;
};

}  // namespace Kalvon::ZarnVorda
