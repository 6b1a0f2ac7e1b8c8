/*
 * Shows on a hand card whether it can be played. SetEnoughMana stores the cost and the verdict,
 * ShowPayable turns them into the energy shade and the input state, and OnFrame repeats this while
 * mana is short so that the shade follows it. Grey is worked out apart, in UpdateGrayscale, from
 * mana, the unit limit and whether the card is interactable.
 */
#include "client/screens/cards/hand_card_face.h"

#include "client/match/hud/card_hand.h"
#include "client/match/hud/match_helpers.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/effects/animation_utils.h"
#include "sdk/match/match_team.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnCardUI, CardUI, m_content, m_energyFill, m_isNextCard, m_grayscaleImages, m_grayscaleMat,
              m_fullManaHighlightFX, m_fullManaBarVFXsIsActive, m_changeVfx, m_changeVfxDuration);

void ZarnCardUI::OnStart() {
  CardUI::OnStart();
  auto* hand = GetObject().GetAbove<CardSelectorUI>();
  // Outside a hand there are no drags or selections to follow.
  if (!hand) return;
  const auto reset = [this](auto...) { ResetInputState(); };
  hand->EventOnDragOverUI.Add(*this, reset);
  hand->EventOnDragOverWorld.Add(*this, reset);
  hand->EventOnCancelDrag.Add(*this, reset);
  hand->EventCardSelected.Add(*this, [this](int index) {
    if (index != Index()) ResetInputState();
  });
}

void ZarnCardUI::OnFrame() {
  if (!m_hasEnoughMana) ShowPayable(false);
}

void ZarnCardUI::ResetInputState() {
  if (auto* state = GetObject().Get<ZarnInputStateUI>()) state->ResetToDefaultState();
}

void ZarnCardUI::SetEnoughMana(bool enough, int cost) {
  m_manaCostCardValue = cost;
  m_hasEnoughMana = enough;
  // The values are kept for the next card too, but its face is not updated from here.
  if (m_isNextCard) return;
  ShowPayable(enough);
  UpdateGrayscale();
}

void ZarnCardUI::ShowPayable(bool payable) {
  if (auto* state = GetObject().Get<ZarnInputStateUI>()) {
    // The reset comes before the disabling, and only while the state is enabled, so the calls from
    // OnFrame do not repeat it.
    if (state->Enabled() && !payable) state->ResetToDefaultState();
    state->SetEnabled(payable);
  }
  if (const SDK::MatchTeamMember* member = MatchHelpers::GetLocalTeamMember(); member && m_energyFill) {
    const auto cost = static_cast<float>(m_manaCostCardValue);
    // The missing share of the cost: with cost 4 and mana 3 it is 0.25. A cost of 0 would divide
    // by zero, and surplus mana is clamped to 0.
    m_energyFill->fillAmount = payable || cost <= 0 ? 0 : std::max(0.0f, 1 - member->Mana() / cost);
  }
  // Clearing the flag here keeps the calls from OnFrame from starting the fade again each time.
  if (std::exchange(m_fullManaBarVFXsIsActive, false)) {
    m_fullManaHighlightFX->alpha = 1;
    engine::FadeTo(*m_fullManaHighlightFX, 0, 0.2f).OnEnd([this] { m_fullManaHighlightFX->SetActive(false); });
  }
}

void ZarnCardUI::ShowChangeVfx() { ZarnAnimationUtils::ShowBriefly(*this, m_changeVfx, m_changeVfxDuration); }

void ZarnCardUI::Enable(bool enabled) {
  CardUI::Enable(enabled);
  UpdateGrayscale();
}

void ZarnCardUI::SetMaxUnitsVisuals(bool reached) {
  m_maxUnitsReached = reached;
  UpdateGrayscale();
}

void ZarnCardUI::UpdateGrayscale() {
  const bool grey = m_maxUnitsReached || !m_hasEnoughMana || !IsInteractable();
  for (const Ref<Image>& image : m_grayscaleImages) image->material = grey ? m_grayscaleMat : nullptr;
}

void ZarnCardUI::SetLabel(std::string_view label) { SetText(m_content.m_displayedName, label); }

void ZarnCardUI::SetManaCost(int cost) { SetText(m_content.m_elixirCost, std::to_string(cost)); }

}  // namespace Kalvon::ZarnVorda
