#pragma once
// The buttons with which the player calls a punt or a kick. They step back while a card is dragged.

#include "client/ui/effects/fades.h"
#include "game/match/match_screen_handlers.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

class CardSelectorUI;

class SetPlayButtonUI : public Component {
  DECLARE_FIELDS();

 public:
  ZarnVorda::PlayType PlayType() const { return m_playType; }

 private:
  ZarnVorda::PlayType m_playType = ZarnVorda::PlayType::None;
};

// Its own object stays active; the container of the buttons is shown during a decision.
class SetPlayUI : public Component, public IShowForceSetPlayButton {
  DECLARE_FIELDS();

 public:
  void Setup(CardSelectorUI& cardSelector);

  void Activate(std::int32_t availablePlayTypes);  // bit n offers the play type n
  void HideButtons(float time);                    // for the rest of this decision
  void Deactivate();
  void SelectPlayType(PlayType playType);

  bool ActiveTab() const override { return m_activeTab; }
  void SetActiveTab(bool active) override { m_activeTab = active; }
  void SetForceShowButton(const std::function<void()>& callback) override;

 private:
  void OnStart() override;
  void FadeButtons(bool usable, float alpha, float time);

  std::vector<Ref<SetPlayButtonUI>> m_buttons;
  Ref<Object> m_buttonsContainer;
  Ref<CanvasGroup> m_buttonsCanvasGroup;
  float m_alphaOnDrag = 0;

  std::int32_t m_availablePlayTypes = 0;
  bool m_showingButtons = false, m_activeTab = false;
};

}  // namespace Kalvon::ZarnVorda
