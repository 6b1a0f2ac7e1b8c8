#pragma once
// Asking the player to rate the game: first here, with stars, and when he likes it, in the store's own dialog.

#include "client/engine.h"
#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

struct RateApplication {
  // In place of a review that is under way. The end is not told when the store has no dialog to give.
  static void RateNow(std::function<void()> startRequestReview = {}, std::function<void()> endRequestReview = {});
  static void OpenAndroidStore();
};

// An article's wish for the stars to come first, by platform.
struct RateAppData {
  explicit RateAppData(const base::Value& data, bool allRequired = true);  // then a missing key is an exception

  bool showRateUIAndroid = false, showRateUIiOS = false, showRateUIDefault = false;
};

// On the object of its slider, whose touches it shares.
class PreRate : public Component, public engine::IPointerDown, public engine::IPointerUp {
  DECLARE_FIELDS();

 public:
  int Stars() const;  // 1 to 5
  Event<> OnClosedEvent;

  void OnPointerDown(const engine::PointerEvent&) override { ++m_pressed; }
  void OnPointerUp(const engine::PointerEvent&) override { --m_pressed; }

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnAccept();
  void Close();

  std::vector<Ref<Image>> m_starSlots;
  engine::Asset<Sprite> m_activeSprite, m_inactiveSprite, m_pressedSprite;
  Ref<engine::Slider> m_slider;
  Ref<Button> m_acceptButton, m_cancelButton;
  Ref<Object> m_UIRoot;
  int m_minStarsToRate = 4, m_pressed = 0;
};

}  // namespace Kalvon::ZarnVorda
