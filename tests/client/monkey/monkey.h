#pragma once
// A player without a plan. He taps, drags, presses keys and types, mostly at what he has tried least, and meanwhile
// links fail, clocks jump and the program restarts. From time to time he must find his way Home.
//
// The seed decides everything: who he is, what he does, and the game's own chance.

#include <deque>
#include <random>
#include <set>

#include "client/monkey/shaken_game.h"

namespace Kalvon::ZarnVorda {

class Monkey {
 public:
  explicit Monkey(unsigned seed);

  // Throws at an exception in the log and at a screen that cannot be left, with what he did last and what he sees.
  void Play(int actions);

  const std::set<std::string>& Screens() const { return m_screens; }  // on which he has touched something
  std::string Report() const;

 private:
  struct Action {
    const char* name;
    int weight;
    void (Monkey::*run)();
  };

  void Act();
  void FindWayHome();
  bool IsHome();
  void Note(std::string what);
  void ExpectNoException();
  [[noreturn]] void Fail(std::string_view why);

  void Tap();
  void TapTwice();
  void TapAnywhere();
  void TapWithTwoFingers();
  void Drag();
  void Swipe();
  void HoldAndLoseTouch();
  void PressBack();
  void PressAnyKey();
  void Type();
  void Obey();
  void Linger();
  void LoseLink();
  void Sleep();
  void Resize();
  void Reset();
  void Restart();

  engine::Driver& Hand() { return m_game.Driver(); }
  engine::Vec2 TakeAim(bool wantsHome = false);
  engine::Vec2 Anywhere();
  double Between(double low, double high) { return std::uniform_real_distribution(low, high)(m_random); }
  bool OneIn(unsigned times) { return m_random() % times == 0; }
  template <class List>
  auto AnyOf(const List& list) {
    return list[m_random() % std::size(list)];
  }

  const unsigned m_seed;
  const MonkeysPlayer m_player;
  std::mt19937 m_random;
  ShakenGame m_game;

  int m_actionsDone = 0;
  std::deque<std::string> m_lastDeeds;
  std::size_t m_fingerprint = 0;  // of all he has done: two runs with one seed show the same
  std::map<std::string, int> m_timesTouched, m_timesDone;
  std::set<std::string> m_screens;
};

}  // namespace Kalvon::ZarnVorda
