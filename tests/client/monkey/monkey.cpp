/*
 * Plays the game at random from a seed and throws when the log shows an exception or a screen will
 * not let him go. Play repeats Act, which draws a weighted action, notes it, runs it and lets game
 * time pass; now and then FindWayHome must succeed too. His draws come from the one generator
 * m_random, so adding, dropping or reordering a draw changes the rest of the run for a seed.
 * Targets touched are counted by kind, and TakeAim uses these counts to favour what is new.
 */
#include "client/monkey/monkey.h"

#include <fmt/ranges.h>

#include <iostream>

#include "client/app/core/app_core.h"
#include "client/app/menu/navigation.h"
#include "client/tutorial/coach_follower.h"
#include "client/tutorial/tutorial_utils.h"
#include "platform/engine/drive/sight.h"
#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr int kActionsBetweenWaysHome = 200;

// The nearest object above that is sorted by itself, or else the one that stands on the canvas.
std::string ScreenOf(const Object& object) {
  // The test for a grandparent stops the climb one step below the root: without a Canvas on the
  // way, the button in Root/Shop/Row/Button gives "Shop".
  const Object* screen = &object;
  while (!screen->Get<engine::Canvas>() && screen->Parent() && screen->Parent()->Parent()) screen = screen->Parent();
  return screen->name;
}

// All copies of a row or cell count as one.
std::string KindOfTarget(const Object& object) {
  std::string kind = fmt::format("{}:{}/{}", ScreenOf(object), object.Parent()->name, object.name);
  // "Deck:Row12/Card3" becomes "Deck:Row/Card". The letter is taken as unsigned char because
  // isdigit is undefined for the negative values a plain char may have.
  std::erase_if(kind, [](unsigned char letter) { return std::isdigit(letter); });
  return kind;
}

bool LooksLikeAWayOut(std::string_view name) {
  constexpr std::string_view kWords[] = {"back", "close", "cancel", "exit", "retry", "continue", "okbutton", "_main"};
  return std::ranges::any_of(kWords, [name = base::ToLower(name)](auto word) { return name.find(word) != name.npos; });
}

bool IsInAMatch() { return SDK::Core::Instance() && SDK::Core::Instance()->MatchController(); }

bool GivesMatchUp(const Object& button) {
  return IsInAMatch() && (button.name == "m_cancelButton" || KindOfTarget(button).ends_with("Choices/m_exitButton"));
}

}  // namespace

// The remainder picks the player by his place in the enum: seed 4 gives Established, seed 1
// Newcomer, seed 6 Rich. m_game is built from m_player and so must be declared after it.
Monkey::Monkey(unsigned seed)
    : m_seed(seed), m_player(static_cast<MonkeysPlayer>(seed % 4)), m_random(seed), m_game(m_player, seed) {}

void Monkey::Play(int actions) {
  // The count lives on between calls, so actions is a total: Play(300) after Play(200) adds 100.
  while (m_actionsDone < actions) {
    ++m_actionsDone;
    Act();
    ExpectNoException();
    // With 300 actions he goes home after the 200th and the 300th.
    if (m_actionsDone % kActionsBetweenWaysHome == 0 || m_actionsDone == actions) FindWayHome();
  }
}

void Monkey::Act() {
  static constexpr Action kActions[] = {
      {"tap", 1200, &Monkey::Tap},
      {"double tap", 100, &Monkey::TapTwice},
      {"blind tap", 60, &Monkey::TapAnywhere},
      {"two fingers", 50, &Monkey::TapWithTwoFingers},
      {"drag", 100, &Monkey::Drag},
      {"swipe", 100, &Monkey::Swipe},
      {"lost touch", 20, &Monkey::HoldAndLoseTouch},
      {"back key", 100, &Monkey::PressBack},
      {"key", 30, &Monkey::PressAnyKey},
      {"text", 10, &Monkey::Type},
      {"as the coach says", 150, &Monkey::Obey},
      {"wait", 60, &Monkey::Linger},
      {"lost link", 8, &Monkey::LoseLink},
      {"sleep", 4, &Monkey::Sleep},
      {"resize", 4, &Monkey::Resize},
      {"reset", 2, &Monkey::Reset},
      {"restart", 2, &Monkey::Restart},
  };
  // The weights in the table add up to 2000, so a tap normally comes up in 60 of 100 draws. With
  // an input focused, Type alone rises from 10 to 1500 of then 3490; in a match Drag rises from
  // 100 to 1500 of then 3400.
  auto weightOf = [](const Action& action) {
    const bool fits =
        action.run == &Monkey::Type ? engine::FocusedInput() != nullptr : action.run == &Monkey::Drag && IsInAMatch();
    return fits ? 1500 : action.weight;
  };
  std::vector<int> weights;
  std::ranges::transform(kActions, std::back_inserter(weights), weightOf);
  const Action& action = kActions[std::discrete_distribution(weights.begin(), weights.end())(m_random)];
  ++m_timesDone[action.name];
  Note(fmt::format("{} {}", m_actionsDone, action.name));
  (this->*action.run)();
  m_game.Pass(OneIn(3) ? 0 : Between(0.1, 0.4));  // often he is quicker than any animation
}

// ---- What must hold

// With a sound link, by any taps and the back key, but never by leaving the game.
void Monkey::FindWayHome() {
  constexpr int kMostTries = 500;
  m_game.MendLink();
  for (int tries = 0; !IsHome(); ++tries) {
    if (tries == kMostTries) Fail("This screen cannot be left");
    Note("homeward");
    if (!OneIn(4) && FollowCoach(Hand())) {
      Note("  as the coach says");
    } else if (OneIn(3)) {
      PressBack();
    } else if (IsInAMatch() && OneIn(3)) {
      Drag();
    } else {
      Hand().TapAt(TakeAim(true));
    }
    m_game.Pass(0.6);
    ExpectNoException();
  }
}

// Nothing lies over Home, and nothing has been left behind that holds its pages still.
bool Monkey::IsHome() {
  const Navigation* pages = engine::FindFirst<Navigation>();
  if (!pages || !pages->IsEnabled() || IsInAMatch() || TutorialUtils::OnFtue()) return false;
  const engine::Sight sight;
  // A button that exists but cannot be reached has no point, so a popup over either one means he
  // is not home yet.
  return std::ranges::all_of(std::array{"MenuButton", "tab_button_deck"}, [&](const char* name) {
    const Object* button = sight.Find(name);
    return button && sight.ReachOf(*button).point;
  });
}

void Monkey::ExpectNoException() {
  const std::vector<std::string> exceptions = m_game.TakeExceptions();
  if (!exceptions.empty()) Fail(fmt::format("In the log: {}", fmt::join(exceptions, "\n")));
}

void Monkey::Fail(std::string_view why) {
  throw std::runtime_error(fmt::format("Seed {}, action {}: {}\n\nHe did:\n{}\n\nHe sees:\n{}", m_seed, m_actionsDone,
                                       why, fmt::join(m_lastDeeds, "\n"), engine::Sight().List()));
}

void Monkey::Note(std::string what) {
  static const bool isShown = std::getenv("SHOW_LOG") || std::getenv("SHOW_MONKEY");
  if (isShown) std::cout << "Monkey: " << what << std::endl;
  // Hashed before the string is moved away. Multiplying by 31 makes the order of the notes count,
  // not just their set.
  m_fingerprint = m_fingerprint * 31 + std::hash<std::string>{}(what);
  m_lastDeeds.push_back(std::move(what));
  // Thirty notes, not thirty actions: a tap on a target writes two, its name and what it hit.
  if (m_lastDeeds.size() > 30) m_lastDeeds.pop_front();
}

std::string Monkey::Report() const {
  std::string report = fmt::format("Seed {} ({}): {} actions, {} kinds of things touched, fingerprint {:x}\n", m_seed,
                                   base::NameOf(m_player), m_actionsDone, m_timesTouched.size(), m_fingerprint);
  report += fmt::format("Actions: {}\nScreens: {}\n", m_timesDone, fmt::join(m_screens, ", "));
  for (const auto& [line, times] : m_game.complaints) report += fmt::format("Logged {} times: {}\n", times, line);
  return report;
}

// ---- Aiming

Vec2 Monkey::Anywhere() { return Vec2(Between(0, engine::Screen::Width()), Between(0, engine::Screen::Height())); }

// The less often a thing has been touched, the likelier it is. Any place, when nothing can be touched.
Vec2 Monkey::TakeAim(bool wantsHome) {
  const engine::Sight sight;
  std::vector<std::pair<double, const Object*>> byTurn;
  for (const Object* target : sight.TapHandlers()) {
    if (wantsHome && target->name == "m_acceptButton") continue;  // of "Leave the game?"
    if (GivesMatchUp(*target) && !OneIn(20)) continue;            // or he would never see a result
    const auto touched = m_timesTouched.find(KindOfTarget(*target));
    const double weight = wantsHome ? (LooksLikeAWayOut(target->name) ? 20 : 1)
                                    : 1.0 / (1 + (touched == m_timesTouched.end() ? 0 : touched->second));
    // A race: each target draws a waiting time and the shortest goes first, with a chance in
    // proportion to its weight. Against an untouched kind of weight 1, one touched three times has
    // 1/4 and wins one race in five. On the way home a likely exit beats a single other target 20
    // times in 21.
    byTurn.emplace_back(std::exponential_distribution(weight)(m_random), target);
  }
  // Only the drawn time is compared, never the pointer, whose value could differ between runs. The
  // order also serves as a fallback: if the first target cannot be reached, the next is tried
  // without a new draw.
  std::ranges::sort(byTurn, {}, &std::pair<double, const Object*>::first);
  for (const auto& [turn, target] : byTurn) {
    const std::optional<Vec2> point = sight.ReachOf(*target).point;
    if (!point) continue;
    const std::string kind = KindOfTarget(*target);
    ++m_timesTouched[kind];
    m_screens.insert(ScreenOf(*target));
    Note("  at " + kind);
    return *point;
  }
  return Anywhere();
}

// ---- Fingers and keys

void Monkey::Tap() { Hand().TapAt(TakeAim()); }
void Monkey::TapAnywhere() { Hand().TapAt(Anywhere()); }

void Monkey::TapTwice() {
  const Vec2 point = TakeAim();
  for (int tap = 0; tap < 2; ++tap) Hand().TapAt(point);
}

void Monkey::TapWithTwoFingers() {
  for (const int finger : {0, 1}) Hand().Press(TakeAim(), finger);
  Hand().Step();
  for (const int finger : {0, 1}) Hand().Release(finger);
  Hand().Step();
}

void Monkey::Drag() {
  // Drawn in a statement of its own, since a call's arguments may be evaluated in any order and
  // both draw from m_random.
  const Vec2 from = TakeAim();
  Hand().Drag(from, Anywhere(), 3);
}

void Monkey::Swipe() {
  const Vec2 from = Anywhere();
  Vec2 to = Anywhere();
  const int heldAxis = OneIn(2);
  // Copying one coordinate makes the stroke straight: from (100, 200) to (400, 700) with axis 0
  // held, it ends at (100, 700).
  to[heldAxis] = from[heldAxis];
  Hand().Drag(from, to, 3);
}

void Monkey::HoldAndLoseTouch() {
  Hand().Press(TakeAim());
  Hand().Step();
  Hand().Move(Anywhere());
  // Pass may restart the program, which replaces the driver, so Hand() is asked again afterwards
  // instead of keeping a reference.
  m_game.Pass(Between(0.1, 1));
  Hand().Cancel();
  Hand().Step();
}

void Monkey::PressBack() {
  Note("  back key");
  Hand().PressKey(engine::Key::Escape);
}

void Monkey::PressAnyKey() {
  using enum engine::Key;
  constexpr engine::Key kKeys[] = {Return, Return, Tab, Backspace, Delete, Left, Right, Up,
                                   Down,   Home,   End, Digit0,    A,      F1,   F2};
  Hand().PressKey(AnyOf(kKeys));
}

void Monkey::Type() {
  const std::string texts[] = {"Amber",
                               "Robin",
                               "robin@example.com",
                               "123456",
                               "-1",
                               " ",
                               "a\nb",
                               "{0}{",
                               "%s%n",
                               "<b><size=900>",
                               "'; DROP TABLE x; --",
                               "../../x",
                               "Größe 漢字 🏈",
                               "\u202Eשלום",
                               "\xff\xc3",
                               std::string(600, 'W')};
  const std::string text = AnyOf(texts);
  Note("  " + text.substr(0, 20));
  Hand().Type(text);
  if (OneIn(2)) Hand().PressKey(engine::Key::Return);
}

// Or he would take very long over the tutorial.
void Monkey::Obey() {
  if (!FollowCoach(Hand())) Tap();
}

// ---- What happens to him

void Monkey::Linger() { m_game.Pass(Between(1, 3)); }

void Monkey::LoseLink() {
  if (!OneIn(3)) {
    const auto link = OneIn(2) ? ShakenGame::Link::LosesRequests : ShakenGame::Link::LosesAnswers;
    m_game.BreakLink(link, Between(1, 25));
  }
  if (OneIn(2)) m_game.CutSockets();
}

// In the background, or with the whole machine.
void Monkey::Sleep() {
  constexpr double kSeconds[] = {5, 90, 20 * 60, 4 * 3600, 25 * 3600, 8 * 86'400};
  const bool isTold = OneIn(2);
  const double seconds = AnyOf(kSeconds);
  Note(fmt::format("  {} s{}", seconds, isTold ? " in the background" : ""));
  // When told, the game gets a pause before the jump and a resume after it; otherwise the clock
  // leaps without notice.
  if (isTold) Hand().Pause(true);
  Hand().Skip(seconds);
  if (isTold) Hand().Pause(false);
}

void Monkey::Resize() {
  const engine::IVec2 sizes[] = {{540, 960}, {540, 1170}, {768, 1024}, {1280, 720}};
  Hand().Resize(AnyOf(sizes));
}

void Monkey::Reset() { base::Detach(UnityCore::ResetGame()); }
// The newcomer gets a new profile in three of four restarts, the others in one of four.
void Monkey::Restart() { m_game.Restart(m_player == MonkeysPlayer::Newcomer ? !OneIn(4) : OneIn(4)); }

}  // namespace Kalvon::ZarnVorda
