#pragma once
// The row of cards through which the player plays. It changes nothing in the match: it raises events, the match view
// turns them into commands, and the simulation's answer comes back here.
//
//   resting --touch--> selected --drag--> dragged --let go over the field--> queued, hidden
//      ^                  ^--- over the controls ---'                             |
//      '----------------------- answer, or 2 s ----------------------------------'

#include <map>
#include <set>

#include "client/match/hud/hand_card.h"
#include "client/ui/common/input_controller.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::SDK {
class CardTemplate;
class MatchTeamMember;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class EmojiButtons;
struct EventPlayCard;

// Its cards are its direct children, and nothing else is.
class CardSelectorUI : public UIElement, public IDraggable {
  DECLARE_FIELDS();

 public:
  static constexpr float kRecoverDelay = 2;  // seconds that a dropped card waits for its answer

  const std::vector<Ref<CardUI>>& Cards() const { return m_cards; }
  CardUI* CardAt(int index) const;  // null beyond them
  int SelectedCardIndex() const { return m_selectedCardIdx; }
  CardUI* SelectedCard() const { return CardAt(m_selectedCardIdx); }
  SDK::MatchTeamMember* Member() const;  // of the panel around it; null until that is bound
  int TeamIdx() const;                   // -1 until then

  // World points lie on the ground, screen points are pixels.
  Event<int /*handIdx*/> EventCardSelected;
  Event<Vec3 /*world*/> EventOnBeginDrag, EventOnDragOverWorld;
  Event<Vec2 /*screen*/> EventOnDragOverUI, EventOnDrop;
  Event<const SDK::CardTemplate*, Vec3 /*where it would land*/> EventShowPreview;
  Event<> EventHidePreview, EventOnCancelDrag;
  Event<Vec3 /*under the finger*/, const SDK::CardTemplate*, int /*handIdx*/> EventCardPlayed;
  Event<Vec3 /*world*/> EventAttemptPlayCard;  // the field was touched without a card
  Event<int /*handIdx*/, PlayCardType, const SDK::CardTemplate*> EventPlayCardResolved;

  void SetSelectedCard(CardUI& card, int fingerId);
  void OnSelectedCardChanged(int selectedIndex);     // -1: none
  void OnMemberSelectionChanged(int selectedIndex);  // the simulation's, which lags behind the finger

  void OnBeginDrag(Vec2 point, int fingerId) override;
  void OnDrag(Vec2 point, int fingerId) override;
  void OnDrop(Vec2 point, int fingerId) override;
  void OnCancel(int fingerId) override;

  // For the tutorial. A component is a place in the hand; Enable also takes a card's name.
  void Enable(bool enable) override;
  void Enable(const std::string& component, bool enable) override;
  void Highlight(bool highlighted) override { Enable(highlighted); }
  void Highlight(const std::string& component, bool highlighted) override;

 protected:
  void OnStart() override;
  virtual bool ShowCardOverField() const { return false; }
  virtual void InternalOnDrop(CardUI& card, Vec2 point, int fingerId);
  virtual void CardDropAction(CardUI& card) { card.SetActive(false); }
  bool IsQueued(const CardUI& card) const { return m_cardInQueue.contains(card.Index()); }

 private:
  void OnWake() override;
  void OnAppPause(bool paused) override;
  void OnInputUp(Vec2 point, int fingerId);
  void OnEventPlayCard(const EventPlayCard& event);

  CardUI* SelectedCardOf(int fingerId) const;  // null unless that finger has chosen it
  const SDK::CardTemplate* TemplateOf(const CardUI& card) const;
  std::optional<Vec3> ValidDropPoint(Vec3 world) const;
  bool EmojiButtonsAreVisible() const;
  void CheckAttemptPlayCard(int fingerId, Vec2 point);
  void Play(CardUI& card, Vec3 world);
  void CancelDrag();
  void Restore(CardUI& card, bool raised);
  Routine RecoverCard(Ref<CardUI> card, const SDK::CardTemplate* dropped);

  Vec3 m_selectedCardOffset{0};
  std::vector<Ref<CardUI>> m_cards;
  Ref<EmojiButtons> m_emojiButtons;
  int m_selectedCardIdx = -1;
  bool m_selectionUnconfirmed = false;
  Ref<CardUI> m_draggedCard;
  std::optional<std::uint64_t> m_lastInputDownFrame;

  // Cards stand here by their places in the hand.
  std::map<int /*finger*/, int> m_cardsByFinger;
  std::set<int> m_cardInQueue;
  std::map<int, engine::RoutineHandle> m_recoveries;
};

}  // namespace Kalvon::ZarnVorda
