#pragma once
// Shows one member of the match: his energy, his hand and his next card.

#include "client/match/hud/card_hand.h"
#include "client/match/hud/play_call.h"
#include "client/ui/controls/bar.h"

namespace Kalvon::ZarnVorda {

class MatchTeamMemberUI : public Component {
  DECLARE_FIELDS();

 public:
  virtual void SetMember(SDK::MatchTeamMember& member);  // of the running match
  SDK::MatchTeamMember* Member() const { return m_matchLife.expired() ? nullptr : m_member; }
  CardSelectorUI& CardSelector() const { return *m_cardSelectorUI; }

 protected:
  virtual void OnManaBarValueChanged();

  virtual void UpdateCardsInHand();
  virtual void UpdateCardInteractability(CardUI& face, const SDK::CardTemplate& card);
  virtual void SetCardUIContent(CardUI& face, const SDK::CardTemplate& card, bool enoughMana);

  void UpdateMana(int mana);
  void UpdateCardsUIInteractability();
  void FillHand(const CardSelectorUI& hand);
  bool CanPay(const SDK::CardTemplate& card) const;
  // Places without a card, and cards without a face, are passed over.
  void ForEachCard(const CardSelectorUI& hand,
                   const std::function<void(CardUI&, const SDK::CardTemplate&)>& action) const;

  Ref<BarUI> m_manaBarUI;
  Ref<CardSelectorUI> m_cardSelectorUI;

 private:
  Ref<CardUI> m_nextCardUI;
  SDK::MatchTeamMember* m_member = nullptr;
  std::weak_ptr<const void> m_matchLife;
};

// Adds soft filling, a shake while energy is wasted, the play calls, and the switch between offense and defense, during
// which a second, fake hand goes on showing the old cards.
class ZarnMemberTeamUI : public MatchTeamMemberUI {
  DECLARE_FIELDS();

 public:
  void SetMember(SDK::MatchTeamMember& member) override;

 private:
  struct HandLook {
    Ref<Image> background, categoryBackground;
    Ref<Text> categoryText;
    RECORD(background, categoryBackground, categoryText)
  };

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override { m_subscriptions.clear(); }
  void OnFrame() override;
  void OnManaBarValueChanged() override;
  void UpdateCardsInHand() override;
  void UpdateCardInteractability(CardUI& face, const SDK::CardTemplate& card) override;
  void SetCardUIContent(CardUI& face, const SDK::CardTemplate& card, bool enoughMana) override;

  bool CheckPlayerSwitchedHands() const;
  std::optional<ZarnCardCategory> HandCategory() const;
  void ShowCategory(const HandLook& look, ZarnCardCategory category) const;
  void ShowChangeVfx();
  void ShakeWhileFull();

  Ref<CanvasGroup> m_selectPlayCanvasGroup;
  Ref<SetPlayUI> m_selectPlayUI;
  HandLook m_look, m_fakeLook;
  Ref<CardSelectorUI> m_fakeCardSelectorUI;
  Ref<BarUI> m_fakeManaBarUI;
  Ref<engine::Animator> m_handContainersAnimator;
  float m_resetTime = 3;  // seconds of full energy before the hand shakes
  engine::Asset<Sprite> m_darkPanelBackground, m_lightPanelBackground;
  Ref<Image> m_leftDarkPanelBackground;  // seen on offense
  float m_switchColorDurationTime = 0.25f;

  CanvasGroupController m_selectPlayFader;
  float m_currentManaSpeed = 0, m_timeFull = 0;
  bool m_maxUnitsReached = false;
  std::vector<base::Subscription> m_subscriptions;
};

// Binds a panel to its member once the match plays.
class MatchTeamsUI : public Component {
  DECLARE_FIELDS();

  void OnFrame() override;

  Ref<MatchTeamMemberUI> m_userUI;
  bool m_isOpponent = false;
};

}  // namespace Kalvon::ZarnVorda
