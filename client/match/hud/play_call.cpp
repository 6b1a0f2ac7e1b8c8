/*
 * Offers the play types of one decision as buttons and hands the tapped one to the current match.
 * Setup ties the buttons to the card drag, Activate opens a decision with a bit mask, and
 * HideButtons or Deactivate ends it. In between, m_showingButtons lets drags fade the group out
 * and back; once it is false, drags leave the buttons alone.
 */
#include "client/match/hud/play_call.h"

#include "client/match/hud/card_hand.h"
#include "client/match/stage/quantum_helper.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "game/match/kalvon_game_match.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kLerpAlphaDuration = 0.15f;

bool TutorialHoldsPlayCallsBack() {
  const ISetPlayButton* lesson = FindTutorialHandler<ISetPlayButton>();
  // An open popup, or a lesson that refuses the buttons, leads on to the next line, which still
  // lets them through outside OnFtue and in overtime. Without a frame, overtime is not assumed.
  if (!IsTutorialPopupOpen() && (!lesson || lesson->CanShowButton())) return false;
  Frame* f = QuantumHelper::CurrentFrame();
  return TutorialUtils::OnFtue() && !(f && f->GetMatchState()->matchState == MatchState::Overtime);
}

}  // namespace

DEFINE_FIELDS(SetPlayUI, Component, m_buttons, m_buttonsContainer, m_buttonsCanvasGroup, m_alphaOnDrag);

void SetPlayUI::OnStart() {
  for (const Ref<SetPlayButtonUI>& button : m_buttons) {
    OnTap(button->GetObject().Get<Button>(), *this,
          [this, playType = button->PlayType()] { SelectPlayType(playType); });
  }
  RegisterTutorialHandler<IShowForceSetPlayButton>(*this);
}

void SetPlayUI::Setup(CardSelectorUI& cardSelector) {
  const auto stepBack = [this](auto) {
    // The fade switches interactable off, so further drag events do not restart it until the
    // buttons are usable again.
    if (m_showingButtons && m_buttonsCanvasGroup->interactable) FadeButtons(false, m_alphaOnDrag, kLerpAlphaDuration);
  };
  const auto comeBack = [this](auto...) {
    if (m_showingButtons) FadeButtons(true, 1, kLerpAlphaDuration);
  };
  cardSelector.EventOnDragOverWorld.Add(*this, stepBack);
  cardSelector.EventOnDragOverUI.Add(*this, stepBack);
  cardSelector.EventOnDrop.Add(*this, comeBack);
  cardSelector.EventOnCancelDrag.Add(*this, comeBack);
}

void SetPlayUI::Activate(std::int32_t availablePlayTypes) {
  m_availablePlayTypes = availablePlayTypes;
  m_showingButtons = true;
  m_buttonsContainer->SetActive(true);
  FadeButtons(true, 1, 0);
  // The mask is stored before this return, because a later call of SetForceShowButton reads it to
  // reveal the buttons.
  if (TutorialHoldsPlayCallsBack()) return SetShown(m_buttons, false);
  SetForceShowButton({});
}

void SetPlayUI::SetForceShowButton(const std::function<void()>& callback) {
  for (const Ref<SetPlayButtonUI>& button : m_buttons) {
    // A mask of 6, binary 110, offers the play types 1 and 2.
    const bool offered = m_availablePlayTypes >> static_cast<int>(button->PlayType()) & 1;
    button->SetActive(offered);
    // Runs once for each offered button, so not at all when the mask is 0.
    if (offered && callback) callback();
  }
}

void SetPlayUI::HideButtons(float time) {
  if (std::exchange(m_showingButtons, false)) FadeButtons(false, 0, time);
}

void SetPlayUI::Deactivate() {
  m_showingButtons = false;
  m_buttonsContainer->SetActive(false);
}

void SetPlayUI::FadeButtons(bool usable, float alpha, float time) {
  m_buttonsCanvasGroup->interactable = m_buttonsCanvasGroup->blocksTouches = usable;
  // A fade still running would go on writing the same alpha against the new one.
  engine::KillTweens(*m_buttonsCanvasGroup);
  engine::FadeTo(*m_buttonsCanvasGroup, alpha, time);
}

void SetPlayUI::SelectPlayType(PlayType playType) {
  KalvonGameMatch* match = KalvonGameMatch::Current();
  if (!match) return;
  match->SetSelectedPlayType(match->GetCore().User()->UserID(), playType);
  m_activeTab = true;
}

DEFINE_FIELDS(SetPlayButtonUI, Component, m_playType);

}  // namespace Kalvon::ZarnVorda
