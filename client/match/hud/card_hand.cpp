/*
 * Turns touches on the hand into events and takes the simulation's answers back. A touch selects a
 * card for one finger; the drag moves it and raises previews; letting go leads through
 * InternalOnDrop to Play or back to the hand. Play puts the card into m_cardInQueue, where it
 * stays until OnEventPlayCard or RecoverCard takes it out. m_cardsByFinger and m_selectedCardIdx
 * must agree before a finger may drag or drop a card, so clearing either ends its hold.
 */
#include "client/match/hud/card_hand.h"

#include "client/match/hud/emote_picker.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/hud/member_panel.h"
#include "platform/base/json_tools.h"
#include "platform/base/text.h"
#include "sdk/match/match_controller.h"
#include "sim/host/card_template.h"
#include "sim/schema/match_flow_events.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr int kNotFromTheHand = 255;

Vec3 GroundPointUnder(Vec2 point) { return InputController::GetPointInPlaneFromInputPosition(point, engine::Plane{}); }

}  // namespace

DEFINE_FIELDS(CardSelectorUI, UIElement, m_selectedCardOffset);

void CardSelectorUI::OnWake() {
  for (CardUI* card : GetObject().GetAllBelow<CardUI>()) {
    m_cards.emplace_back(card);
    card->Setup(m_selectedCardOffset, [this](CardUI& touched, int fingerId) { SetSelectedCard(touched, fingerId); });
  }
}

void CardSelectorUI::OnStart() {
  m_emojiButtons = engine::FindFirst<EmojiButtons>();
  if (InputController* input = InputController::Instance()) {
    input->OnInputUp.Add(*this, [this](Vec2 point, int fingerId) { OnInputUp(point, fingerId); });
  }
  UIElement::OnStart();
  EventPlayCard::OnRaised.Add(*this, [this](const EventPlayCard& event) { OnEventPlayCard(event); });
}

void CardSelectorUI::OnAppPause(bool paused) {
  if (paused) OnSelectedCardChanged(-1);
}

CardUI* CardSelectorUI::CardAt(int index) const {
  return index >= 0 && index < std::ssize(m_cards) ? m_cards[index].Get() : nullptr;
}

SDK::MatchTeamMember* CardSelectorUI::Member() const {
  const auto* panel = GetObject().GetAbove<MatchTeamMemberUI>();
  return panel ? panel->Member() : nullptr;
}

int CardSelectorUI::TeamIdx() const { return Member() ? Member()->Team().TeamIdx() : -1; }

CardUI* CardSelectorUI::SelectedCardOf(int fingerId) const {
  // Two fingers can each have chosen a card, but only the later choice counts: with finger 0 on
  // card 1 and then finger 1 on card 3, the selection is 3 and finger 0 gets null.
  const auto held = m_cardsByFinger.find(fingerId);
  return held != m_cardsByFinger.end() && held->second == m_selectedCardIdx ? SelectedCard() : nullptr;
}

const SDK::CardTemplate* CardSelectorUI::TemplateOf(const CardUI& card) const {
  const SDK::MatchTeamMember* member = Member();
  return member && card.Index() < std::ssize(member->CardsInHand()) ? member->CardsInHand()[card.Index()] : nullptr;
}

std::optional<Vec3> CardSelectorUI::ValidDropPoint(Vec3 world) const {
  if (!Member()) return std::nullopt;
  // The drop position has only x and y, so the world's z goes in as y and comes back as z.
  const auto valid = MatchHelpers::GetMatch()->GetValidDropPosition(Member()->UserId(), {world.x, world.z});
  return valid ? std::optional(Vec3(valid->x, 0, valid->y)) : std::nullopt;
}

bool CardSelectorUI::EmojiButtonsAreVisible() const { return m_emojiButtons && m_emojiButtons->IsVisible(); }

void CardSelectorUI::Restore(CardUI& card, bool raised) {
  card.SetActive(true);
  card.SetPosition(raised);
  card.SetRaycastTarget(true);
}

// ---- Choosing

void CardSelectorUI::SetSelectedCard(CardUI& card, int fingerId) {
  if (&card != SelectedCard()) EventHidePreview.Raise();
  EventCardSelected.Raise(card.Index());
  // Of several touches in the same frame, only the first gets past here and changes the selection.
  if (std::exchange(m_lastInputDownFrame, engine::Time().frame) == engine::Time().frame) return;
  m_cardsByFinger[fingerId] = card.Index();
  m_selectionUnconfirmed = Member() && Member()->SelectedCardIdx() != card.Index();
  OnSelectedCardChanged(card.Index());
}

// Until the simulation has heard of the last touch, it speaks of the card before, and must not take this one away.
void CardSelectorUI::OnMemberSelectionChanged(int selectedIndex) {
  // If the simulation holds 1 and the player touches 2, a late 1 is ignored, the 2 ends the
  // waiting, and after that any other index is taken over.
  if (selectedIndex == m_selectedCardIdx) {
    m_selectionUnconfirmed = false;
  } else if (!m_selectionUnconfirmed) {
    OnSelectedCardChanged(selectedIndex);
  }
}

void CardSelectorUI::OnSelectedCardChanged(int selectedIndex) {
  m_selectedCardIdx = selectedIndex;
  for (const Ref<CardUI>& card : m_cards) {
    if (card->Index() != selectedIndex && !IsQueued(*card)) Restore(*card, false);
  }
  CardUI* selected = SelectedCard();
  if (!selected) return CancelDrag();
  selected->SetPosition(true);
}

void CardSelectorUI::CancelDrag() {
  EventHidePreview.Raise();
  EventOnCancelDrag.Raise();
  // Without its entry here a finger that is still down has no card any more, so an OnDrop that
  // follows a play finds nothing to play again.
  m_cardsByFinger.clear();
  m_selectionUnconfirmed = false;
  m_draggedCard = nullptr;
}

// ---- Dragging

void CardSelectorUI::OnBeginDrag(Vec2 point, int fingerId) {
  CardUI* card = SelectedCardOf(fingerId);
  if (!card) return;
  card->SetRaycastTarget(false);
  card->BringToFront();
  EventOnBeginDrag.Raise(GroundPointUnder(point));
  if (!m_draggedCard) OnDrag(point, fingerId);  // the input controller would begin only in the next frame
}

void CardSelectorUI::OnDrag(Vec2 point, int fingerId) {
  CardUI* card = SelectedCardOf(fingerId);
  if (!card || EmojiButtonsAreVisible()) return;
  m_draggedCard = card;
  card->SetRaycastTarget(false);
  if (InputController::IsPointerOverUI(fingerId)) {
    EventOnDragOverUI.Raise(point);
    card->SetActive(true);
    EventHidePreview.Raise();
  } else {
    const Vec3 world = GroundPointUnder(point);
    EventOnDragOverWorld.Raise(world);
    const std::optional<Vec3> valid = ValidDropPoint(world);
    // Over ground where the card may not land, the card and the last preview stay as they were.
    if (!valid) return;
    card->SetActive(ShowCardOverField());
    EventShowPreview.Raise(TemplateOf(*card), *valid);
  }
  const engine::Canvas& canvas = GetObject().GetAbove<engine::Canvas>()->Root();
  card->GetObject().SetLocalPosition(Vec3(InputController::ScreenToPointInRectangle(point, canvas, *GetRect()), 0));
}

// ---- Letting go. Every touch ends in OnInputUp, and a drag then in OnDrop too: only one of the two may play.

void CardSelectorUI::OnInputUp(Vec2 point, int fingerId) {
  // This must come before the drop: a play clears the finger and the selection, and the same touch
  // would then count as one on the field without a card.
  CheckAttemptPlayCard(fingerId, point);
  CardUI* card = SelectedCardOf(fingerId);
  if (card && !m_draggedCard) InternalOnDrop(*card, point, fingerId);
}

void CardSelectorUI::OnDrop(Vec2 point, int fingerId) {
  if (CardUI* card = SelectedCardOf(fingerId)) InternalOnDrop(*card, point, fingerId);
}

void CardSelectorUI::OnCancel(int fingerId) {
  if (SelectedCardOf(fingerId)) OnSelectedCardChanged(-1);
}

void CardSelectorUI::CheckAttemptPlayCard(int fingerId, Vec2 point) {
  if (EmojiButtonsAreVisible() || m_cardsByFinger.contains(fingerId) || m_selectedCardIdx != -1) return;
  if (!InputController::IsPointerOverUI(fingerId)) EventAttemptPlayCard.Raise(GroundPointUnder(point));
}

void CardSelectorUI::InternalOnDrop(CardUI& card, Vec2 point, int fingerId) {
  if (m_draggedCard.Get() == &card) m_draggedCard = nullptr;
  const bool overControls = EmojiButtonsAreVisible() || InputController::IsPointerOverUI(fingerId);
  EventOnDrop.Raise(point);
  if (overControls) {
    Restore(card, true);
  } else {
    Play(card, GroundPointUnder(point));
  }
  EventHidePreview.Raise();
}

void CardSelectorUI::Play(CardUI& card, Vec3 world) {
  const SDK::CardTemplate* played = TemplateOf(card);
  // The final point can differ from that of the last drag. An invalid one skips only this preview;
  // the play is still reported with the raw point.
  if (const std::optional<Vec3> valid = ValidDropPoint(world)) EventShowPreview.Raise(played, *valid);
  // Must happen before OnSelectedCardChanged(-1) below, whose loop restores, and so shows, the
  // cards that are not queued.
  m_cardInQueue.insert(card.Index());
  // CardPreviewHandler takes over the shown models on this event, so the EventHidePreview raised
  // by the deselection below no longer removes them.
  EventCardPlayed.Raise(world, played, card.Index());

  engine::RoutineHandle& recovery = m_recoveries[card.Index()];
  // A wait left from an earlier play of this place could otherwise end the new one too soon.
  Stop(recovery);
  recovery = Run(RecoverCard(card, played));

  card.GetObject().SetLocalScale(Vec3(1));
  CardDropAction(card);
  card.SetRaycastTarget(true);
  OnSelectedCardChanged(-1);
}

// ---- The answer

Routine CardSelectorUI::RecoverCard(Ref<CardUI> card, const SDK::CardTemplate* dropped) {
  co_await engine::Seconds{kRecoverDelay};
  // An answer in time has taken the card out of the queue, and another template means the hand has
  // moved on; in both cases there is nothing to recover.
  if (!IsQueued(*card) || TemplateOf(*card) != dropped) co_return;
  Restore(*card, false);
  m_cardInQueue.erase(card->Index());
  EventPlayCardResolved.Raise(card->Index(), PlayCardType::Invalid, dropped);
}

void CardSelectorUI::OnEventPlayCard(const EventPlayCard& event) {
  if (event.teamIdx != TeamIdx() || event.handIndex == kNotFromTheHand) return;
  CardUI* card = CardAt(event.handIndex);
  if (!card) return Logger::LogError("The hand has no card at place {}", event.handIndex);
  // Queue is not the final answer: the card stays hidden in the queue, and the recovery goes on
  // counting.
  if (event.type == PlayCardType::Queue) {
    card->SetRaycastTarget(true);
  } else {
    Restore(*card, event.type != PlayCardType::Play && card == SelectedCard());
    m_cardInQueue.erase(card->Index());
  }
  EventPlayCardResolved.Raise(event.handIndex, event.type, ZarnCardTemplate::Of(event.card.Get()));
}

// ---- The tutorial

void CardSelectorUI::Enable(bool enable) {
  for (const Ref<CardUI>& card : m_cards) card->Enable(enable);
}

void CardSelectorUI::Enable(const std::string& component, bool enable) {
  // A number is read as a place and never as a name, while a name switches each card that bears
  // it, for example both of two equal cards.
  if (const std::optional<int> place = base::IntOf(component)) {
    if (CardUI* card = CardAt(*place)) return card->Enable(enable);
    return Logger::LogError("Card selector can't select card index [{}] it only has [{}] cards", *place,
                            m_cards.size());
  }
  bool found = false;
  for (const Ref<CardUI>& card : m_cards) {
    const SDK::CardTemplate* shown = TemplateOf(*card);
    if (!shown || !base::EqualsIgnoringCase(shown->CardName(), component)) continue;
    card->Enable(enable);
    found = true;
  }
  if (!found) Logger::Log("Couldn't enable: {}", component);
}

void CardSelectorUI::Highlight(const std::string& component, bool highlighted) {
  // Text that is no number becomes -1, for which CardAt returns null, so a name ends in the log
  // line.
  if (CardUI* card = CardAt(base::IntOf(component).value_or(-1))) return card->Highlight(highlighted);
  Logger::Log("Couldn't enable: {}", component);
}

}  // namespace Kalvon::ZarnVorda
