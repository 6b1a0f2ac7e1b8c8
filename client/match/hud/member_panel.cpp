/*
 * Binds a panel to a member of the match and keeps its energy bar, hand and next card in step with
 * him. MatchTeamsUI waits for the play to begin and calls SetMember; from then on the member's
 * events lead to UpdateMana and UpdateCardsInHand, which reach the faces through ForEachCard and
 * virtual methods that ZarnMemberTeamUI overrides. That class also works on each frame, for the
 * soft bar, the shake and the limit of units. When the hand changes sides, the real hand is filled
 * at once and the fake one only after a delay.
 */
#include "client/match/hud/member_panel.h"

#include "client/app/core/app_core.h"
#include "client/match/hud/energy_bar.h"
#include "client/match/hud/match_helpers.h"
#include "client/screens/cards/hand_card_face.h"
#include "sdk/match/match_controller.h"
#include "sim/host/card_template.h"
#include "sim/schema/match_flow_events.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kFastFadeDuration = 0.15f, kSlowFadeDuration = 0.5f, kChangeVfxDelay = 0.5f;
constexpr float kManaSmoothTime = 0.1f;

// Needs a running match, which SetMember demands and OnFrame makes sure of through Member().
float MaxMana() { return static_cast<float>(MatchHelpers::GetMatch()->Setup()->maxMana); }

// A cast to a reference throws on a face of another type, so the hand, the fake hand and the next
// card must all be made of ZarnCardUI here.
ZarnCardUI& GameFace(CardUI& face) { return dynamic_cast<ZarnCardUI&>(face); }

}  // namespace

// ---- MatchTeamMemberUI

DEFINE_FIELDS(MatchTeamMemberUI, Component, m_manaBarUI, m_cardSelectorUI, m_nextCardUI);

void MatchTeamMemberUI::SetMember(SDK::MatchTeamMember& member) {
  m_member = &member;
  // Once this token expires Member() gives null, so the bare pointer beside it is not followed
  // after the match.
  m_matchLife = MatchHelpers::GetMatch()->Token();
  member.OnManaUpdated.Add(*this, [this](auto&, int mana) { UpdateMana(mana); });
  member.OnCardsInHandUpdated.Add(*this, [this](auto&) { UpdateCardsInHand(); });
  member.OnSelectedCardChanged.Add(*this,
                                   [this](auto&, int index) { m_cardSelectorUI->OnMemberSelectionChanged(index); });
  // Added before the first value is set, or the label would miss that change.
  m_manaBarUI->OnValueChangedEvent.Add(*this, [this] { OnManaBarValueChanged(); });
  m_manaBarUI->SetMaxValue(MaxMana());
  UpdateMana(static_cast<int>(member.Mana()));
  UpdateCardsInHand();
}

bool MatchTeamMemberUI::CanPay(const SDK::CardTemplate& card) const {
  // Energy may be a fraction and the cost is whole: 3.9 does not pay for a card of 4, and 4.0
  // does.
  return m_member->Mana() >= static_cast<float>(card.ManaCost());
}

void MatchTeamMemberUI::ForEachCard(const CardSelectorUI& hand,
                                    const std::function<void(CardUI&, const SDK::CardTemplate&)>& action) const {
  if (!Member()) return;
  for (int place = 0; const SDK::CardTemplate* card : m_member->CardsInHand()) {
    // The place moves on past a null card too, so cards and faces stay paired: of A, null, B the
    // action gets places 0 and 2.
    CardUI* face = hand.CardAt(place++);
    if (face && card) action(*face, *card);
  }
}

void MatchTeamMemberUI::OnManaBarValueChanged() {
  // The cast cuts the fraction off, so 4.7 reads as 4, in agreement with what can be paid.
  m_manaBarUI->SetMainLabelText(std::to_string(static_cast<int>(m_manaBarUI->Value())));
}

void MatchTeamMemberUI::UpdateMana(int mana) {
  m_manaBarUI->SetValue(static_cast<float>(mana));
  UpdateCardsUIInteractability();
}

void MatchTeamMemberUI::UpdateCardsUIInteractability() {
  ForEachCard(*m_cardSelectorUI, [this](CardUI& face, auto& card) { UpdateCardInteractability(face, card); });
}

void MatchTeamMemberUI::UpdateCardInteractability(CardUI& face, const SDK::CardTemplate& card) {
  face.SetEnoughMana(CanPay(card));
}

void MatchTeamMemberUI::UpdateCardsInHand() {
  // With no cards at all the faces keep what they show.
  if (m_member->CardsInHand().empty()) return;
  FillHand(*m_cardSelectorUI);
  if (m_member->NextCard()) SetCardUIContent(*m_nextCardUI, *m_member->NextCard(), false);
}

// A face without a card is made clear rather than inactive, which is the hand's own way to hide one.
void MatchTeamMemberUI::FillHand(const CardSelectorUI& hand) {
  const auto show = [](CardUI& face, bool shown) {
    auto* group = face.GetObject().Get<CanvasGroup>();
    if (!group) return;
    group->alpha = shown ? 1 : 0;
    group->blocksTouches = shown;
  };
  // All faces are hidden first, so those beyond the cards stay hidden: with four faces and three
  // cards the last one is clear and lets touches through.
  for (const Ref<CardUI>& face : hand.Cards()) show(*face, false);
  ForEachCard(hand, [&](CardUI& face, auto& card) {
    show(face, true);
    SetCardUIContent(face, card, CanPay(card));
  });
}

void MatchTeamMemberUI::SetCardUIContent(CardUI& face, const SDK::CardTemplate& card, bool enoughMana) {
  // A card without assets leaves the former picture on the face.
  if (const auto assets = UnityCore::Instance()->GetCardAssets(card)) face.SetImage(assets->uiImage);
  face.SetManaCost(card.ManaCost());
  face.SetLabel(UnityCore::GetCardLabelLocalized(card));
  face.SetEnoughMana(enoughMana);
  face.SetCardLevel(card.Level());
}

// ---- ZarnMemberTeamUI

DEFINE_FIELDS(ZarnMemberTeamUI, MatchTeamMemberUI, m_selectPlayCanvasGroup, m_selectPlayUI, m_look, m_fakeLook,
              m_fakeCardSelectorUI, m_fakeManaBarUI, m_handContainersAnimator, m_resetTime, m_darkPanelBackground,
              m_lightPanelBackground, m_leftDarkPanelBackground, m_switchColorDurationTime);

void ZarnMemberTeamUI::OnWake() {
  m_selectPlayFader = CanvasGroupController(m_selectPlayCanvasGroup, *this);
  m_selectPlayUI->Setup(*m_cardSelectorUI);
}

void ZarnMemberTeamUI::OnEnable() {
  // Kept in m_subscriptions, which OnDisable clears, so the panel listens only while enabled and
  // enabling it again does not bind twice.
  m_subscriptions.push_back(EventShowPlayDecisionUI::OnRaised.Add([this](const EventShowPlayDecisionUI& event) {
    if (!MatchHelpers::IsLocalTeam(event.teamIdx)) return;
    m_selectPlayUI->Activate(event.playTypes);
    m_selectPlayFader.Toggle(true);
    m_selectPlayFader.LerpAlpha(1, kFastFadeDuration);  // this ends a fade out, and its deactivation with it
  }));
  m_subscriptions.push_back(EventHidePlayDecisionUI::OnRaised.Add([this](const EventHidePlayDecisionUI& event) {
    m_selectPlayFader.Toggle(false);
    // The play calls are deactivated only when the fade has ended, or they would vanish at once.
    // Running out of time takes the short fade of 0.15 seconds, other endings 0.5.
    m_selectPlayFader.LerpAlpha(0, event.endByTime ? kFastFadeDuration : kSlowFadeDuration,
                                [this] { m_selectPlayUI->Deactivate(); });
  }));
  m_subscriptions.push_back(
      EventHidePlayDecisionButtonsUI::OnRaised.Add([this](const EventHidePlayDecisionButtonsUI& event) {
        if (MatchHelpers::IsLocalTeam(event.teamIdx)) m_selectPlayUI->HideButtons(kSlowFadeDuration);
      }));
  m_subscriptions.push_back(
      EventSetInteractableCardSelectorUI::OnRaised.Add([this](const EventSetInteractableCardSelectorUI& event) {
        if (MatchHelpers::IsLocalTeam(event.teamIdx)) m_cardSelectorUI->Enable(event.interactable);
      }));
}

void ZarnMemberTeamUI::SetMember(SDK::MatchTeamMember& member) {
  MatchTeamMemberUI::SetMember(member);
  if (m_fakeManaBarUI) m_fakeManaBarUI->SetMaxValue(MaxMana());
}

void ZarnMemberTeamUI::OnFrame() {
  if (!Member()) return;
  // The bar never stands below the whole energy, so that its label and the payable cards agree.
  const float mana = Member()->Mana();
  const float soft =
      engine::SmoothDamp(m_manaBarUI->Value(), mana, m_currentManaSpeed, kManaSmoothTime, engine::Time().step);
  // With energy at 5.1 and a soft value of 4.7 the floor lifts the bar to 5. After a payment that
  // leaves 3.4, a soft value of 7 is above the floor of 3, so the bar glides down.
  m_manaBarUI->SetValue(std::max(soft, std::floor(mana)));
  ShakeWhileFull();

  // Units also come and go while the energy stands still.
  const bool reached = MatchHelpers::ReachedMaxUnitsOnField(Member()->Team().TeamIdx());
  // The new flag must be stored before the update, which reads it for each card. Comparing it with
  // the old one spares the faces an update on every frame.
  if (std::exchange(m_maxUnitsReached, reached) != reached) UpdateCardsUIInteractability();
}

void ZarnMemberTeamUI::ShakeWhileFull() {
  auto* animator = m_cardSelectorUI->GetObject().Get<engine::Animator>();
  auto* bar = dynamic_cast<ZarnSliderBar*>(m_manaBarUI.Get());
  if (!animator || !bar) return;
  const bool full = Member()->Mana() >= MaxMana();
  // Any spending below the maximum sets the count back to zero. The bar's effect starts as soon as
  // the energy is full, the shake only after m_resetTime.
  m_timeFull = full ? m_timeFull + engine::Time().step : 0;
  bar->SetForceFullManaVFX(full);
  animator->SetBool("shake", full && m_timeFull >= m_resetTime);
}

void ZarnMemberTeamUI::OnManaBarValueChanged() {
  MatchTeamMemberUI::OnManaBarValueChanged();
  if (!m_fakeManaBarUI) return;
  // The fake bar copies value and label, so that the two panels agree while both are seen.
  m_fakeManaBarUI->SetValue(m_manaBarUI->Value());
  m_fakeManaBarUI->SetMainLabelText(std::to_string(static_cast<int>(m_manaBarUI->Value())));
}

void ZarnMemberTeamUI::UpdateCardInteractability(CardUI& face, const SDK::CardTemplate& card) {
  GameFace(face).SetEnoughMana(CanPay(card), card.ManaCost());
  GameFace(face).SetMaxUnitsVisuals(m_maxUnitsReached);
}

void ZarnMemberTeamUI::SetCardUIContent(CardUI& face, const SDK::CardTemplate& card, bool enoughMana) {
  GameFace(face).Content().SetContent(&card, true);
  GameFace(face).SetEnoughMana(enoughMana, card.ManaCost());
}

// By the faces as they are, so it must be asked before they are filled.
bool ZarnMemberTeamUI::CheckPlayerSwitchedHands() const {
  bool switched = false;
  ForEachCard(*m_cardSelectorUI, [&](CardUI& face, auto& card) {
    // A face that shows no card yet is passed over, so the first filling is no switch. One place
    // with another category is enough.
    const ZarnCardTemplate* shown = GameFace(face).Content().CardTemplate();
    switched |= shown && shown->Category() != ZarnCardTemplate::Of(&card)->Category();
  });
  return switched && m_handContainersAnimator;
}

std::optional<ZarnCardCategory> ZarnMemberTeamUI::HandCategory() const {
  for (const SDK::CardTemplate* card : Member()->CardsInHand()) {
    const ZarnCardCategory category = card ? ZarnCardTemplate::Of(card)->Category() : ZarnCardCategory::None;
    // The first offense or defense card decides for the whole hand, and cards of other categories
    // are skipped. If there is none, the caller leaves the panel's look as it is.
    if (category == ZarnCardCategory::Offense || category == ZarnCardCategory::Defense) return category;
  }
  return std::nullopt;
}

void ZarnMemberTeamUI::UpdateCardsInHand() {
  const bool switched = CheckPlayerSwitchedHands();
  const std::optional<ZarnCardCategory> category = HandCategory();
  // From offense to defense, the first update finds a switch and leaves the fake hand on offense
  // while the real one is filled with defense. The delayed update then finds equal categories and
  // fills the fake hand too.
  if (!switched && m_fakeCardSelectorUI) {
    FillHand(*m_fakeCardSelectorUI);
    if (category) ShowCategory(m_fakeLook, *category);
  }
  MatchTeamMemberUI::UpdateCardsInHand();
  if (category) {
    ShowCategory(m_look, *category);
    const float alpha = category == ZarnCardCategory::Offense ? 1 : 0;
    if (m_leftDarkPanelBackground) engine::FadeTo(*m_leftDarkPanelBackground, alpha, m_switchColorDurationTime);
  }
  if (!switched) return;
  m_handContainersAnimator->SetTrigger("SwitchHands");
  engine::After(*this, kChangeVfxDelay, [this] { ShowChangeVfx(); }).RealTime();
}

void ZarnMemberTeamUI::ShowCategory(const HandLook& look, ZarnCardCategory category) const {
  const bool offense = category == ZarnCardCategory::Offense;
  if (look.background) look.background->sprite = offense ? m_lightPanelBackground : m_darkPanelBackground;
  if (look.categoryBackground) {
    // The category's plate takes the opposite sprite to the panel, so that it stands out: dark on
    // light for offense, light on dark for defense.
    look.categoryBackground->sprite = offense ? m_darkPanelBackground : m_lightPanelBackground;
  }
  if (look.categoryText) look.categoryText->SetTerm(offense ? "InGame/categoryOffense" : "InGame/categoryDefense");
}

// By now the fake hand has left the screen, and gets ready for the next switch.
void ZarnMemberTeamUI::ShowChangeVfx() {
  ForEachCard(*m_cardSelectorUI, [](CardUI& face, auto&) { GameFace(face).ShowChangeVfx(); });
  // The match may have ended during the delay, so the member is asked for again.
  if (Member()) UpdateCardsInHand();
}

// ---- MatchTeamsUI

DEFINE_FIELDS(MatchTeamsUI, Component, m_userUI, m_isOpponent);

void MatchTeamsUI::OnFrame() {
  if (MatchHelpers::IsWaitingForPlay()) return;
  // Switched off before the member is sought, so the binding is tried once even if none is found.
  SetEnabled(false);
  SDK::MatchTeamMember* member =
      m_isOpponent ? MatchHelpers::GetOpponentTeamMember() : MatchHelpers::GetLocalTeamMember();
  if (!member) return;
  m_userUI->SetMember(*member);
  // In a replay the hand is only for show and must not be dragged.
  if (!MatchHelpers::IsReplay()) InputController::Instance()->SetDraggable(m_userUI->CardSelector());
}

}  // namespace Kalvon::ZarnVorda
