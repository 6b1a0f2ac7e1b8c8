#pragma once
// The popups that come by themselves take turns: one at a time, and only in a menu in which nothing else goes on.
//
//   PopupQueue::Add(PopupQueue::Kind::Welcome, *this, [this] { Show(); }, [this] { return IsBeingShown(); });
//
// The menu is busy during a match, a tutorial, a load or a wait, and while a dimmed ground is up or the pages are
// locked. Whatever else may not be covered says so with HoldWhile.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Stands once in the menu's scene. What was added or held is forgotten with its owner.
class PopupQueue : public Component {
  DECLARE_FIELDS();

 public:
  // Of those that wait, the first named comes first. A level-up answers the player's own upgrade, so it alone may lie
  // over what he has opened. An event's step comes on the events' page, and all after it wait until he is at Home.
  enum class Kind { LevelUp, EventStep, Stadium, LoginBonus, Season, Welcome, Banner };

  // Show runs once, in a later frame. The turn lasts for as long as isOpen holds after it.
  static void Add(Kind kind, const base::Lifetime& owner, std::function<void()> show, std::function<bool()> isOpen);
  static void HoldWhile(const base::Lifetime& owner, std::function<bool()> isBusy);
  static bool IsIdle();  // at Home nothing is open or waits: for those who ask again and again

 private:
  void OnFrame() override;

  float m_quietSeconds = 0;
};

}  // namespace Kalvon::ZarnVorda
