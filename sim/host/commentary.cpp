/*
 * Tells a match as text, one play at a time. Tell builds a row of clock, situation, call, yards
 * and tale, adds the cards played, and adds the score when it has changed. The tale strings the
 * play's moments together into sentences. Possession and score are remembered from one call to the
 * next, so plays have to be told in their order, and Verdict goes by the last score told.
 */
#include "sim/host/commentary.h"

#include <fmt/format.h>

#include <cctype>

#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

using Kind = PlayMoment::Kind;

// {0} did it, to {1}. A text that begins with a letter or sign other than a name goes on with the sentence before.
std::string_view TextOf(Kind kind) {
  // The placeholders are numbered because the order varies: in a fumble, {0} loses the ball and
  // {1} comes first in the sentence. A text may leave out either one.
  switch (kind) {
    case Kind::Kickoff:
      return "{0} kicks off";
    case Kind::Punt:
      return "{0} punts";
    case Kind::FieldGoalGood:
      return "{0} kicks, and IT IS GOOD";
    case Kind::FieldGoalMissed:
      return "{0} kicks, and misses";
    case Kind::Handoff:
      return "{0} hands off to {1}";
    case Kind::RollOut:
      return "{0} rolls out";
    case Kind::TuckAndRun:
      return "{0} keeps the ball and runs";
    case Kind::ThrowAway:
      return "{0} throws it away";
    case Kind::Pass:
      return "{0} throws to {1}";
    case Kind::Catch:
      return ", who catches it";
    case Kind::Incomplete:
      return ": incomplete";
    case Kind::KnockDown:
      return ": knocked down";
    case Kind::Interception:
      return ", but {0} INTERCEPTS";
    case Kind::TackleBroken:
      return "{0} gets past {1}";
    case Kind::Tackle:
      return "{0} tackles {1}";
    case Kind::Sack:
      return "{0} SACKS {1}";
    case Kind::Fumble:
      return "{1} knocks the ball out of the hands of {0}";
    case Kind::FumbleRecovered:
      return "{0} picks it up";
    case Kind::Touchdown:
      return "TOUCHDOWN, {0}";
    case Kind::Safety:
      return "SAFETY: {0} tackles {1} in his own end zone";
    case Kind::Touchback:
      return "Touchback";
  }
  return "";
}

class Story {
 public:
  void Add(const PlayMoment& moment) {
    const std::string_view text = TextOf(moment.kind);
    // Avoids repeating a name the story has already used: "A throws to B, who catches it. C
    // tackles him."
    const bool him = moment.kind == Kind::Tackle && m_text.find(moment.other) != std::string::npos;
    // The text is chosen at run time, so fmt can't check it while compiling and needs the runtime
    // wrapper.
    Add(fmt::format(fmt::runtime(text), NameOf(moment.unit), him ? "him" : NameOf(moment.other)));
  }
  void Add(std::string words) {
    // A comma or colon continues the last sentence, anything else starts a new one after a full
    // stop.
    if (!m_text.empty() && words[0] != ',' && words[0] != ':') m_text += ". ";
    // Sentences may start with "somebody" or a lower-case name. A leading comma or colon is
    // unchanged by this.
    words[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(words[0])));
    m_text += words;
  }
  std::string Text() const { return m_text + '.'; }

 private:
  static std::string_view NameOf(const std::string& unit) { return unit.empty() ? "somebody" : std::string_view(unit); }

  std::string m_text;
};

std::string YardText(std::int32_t yards) { return fmt::format("{} {}", yards, yards == 1 ? "yard" : "yards"); }

std::string Tale(const PlayRecord& play) {
  Story story;
  // Starts as true when there is nothing to tell about a return, which keeps the sentence below
  // out.
  bool returned = play.returnYards <= 0;
  for (const PlayMoment& moment : play.moments) {
    // The stronger moment stands for the weaker one: a sack hides the tackles of the play, and a
    // safety hides the sack. Find looks at the whole play, so the order of the moments doesn't
    // matter.
    if (moment.kind == Kind::Tackle && play.Find(Kind::Sack)) continue;
    if (moment.kind == Kind::Sack && play.Find(Kind::Safety)) continue;
    const bool ends = moment.kind == Kind::Tackle || moment.kind == Kind::Touchdown;
    // The exchange runs at the first tackle or touchdown that gets this far and sets the flag, so
    // the return is told once, just before it. It also names the runner, so a tackle on him can
    // then say "him".
    if (ends && !std::exchange(returned, true)) {
      story.Add(fmt::format("{} brings it back {}", play.runner, YardText(play.returnYards)));
    }
    story.Add(moment);
  }
  if (play.stopType == StopPlayType::OutOfBounds) story.Add("Out of bounds");
  if (play.stuck) story.Add("The referee has seen enough");
  return story.Text();
}

std::string Clock(FP seconds) {
  // Rounds down and stops at zero: 65.9 seconds show as 1:05, and -0.5 as 0:00.
  const int whole = std::max(0, Floor(seconds));
  return fmt::format("{}:{:02}", whole / 60, whole % 60);
}

std::string Place(std::int32_t line) {
  if (line == 50) return "midfield";
  // The line counts from 0 to 100 from the own goal: 35 is "own 35", 72 is "opp 28".
  return line < 50 ? fmt::format("own {}", line) : fmt::format("opp {}", 100 - line);
}

std::string Situation(const PlayRecord& play) {
  constexpr std::string_view Downs[] = {"", "1st, ", "2nd, ", "3rd, ", "4th, ", "5th, "};
  if (play.kind == GamePhase::Kickoff) return "kick-off";
  return fmt::format("{}{}", Downs[std::min<std::size_t>(static_cast<std::size_t>(play.down), 5)], Place(play.line));
}

std::string Call(const PlayRecord& play) {
  if (play.kind == GamePhase::Punt) return "punt";
  if (play.kind == GamePhase::SnapFieldGoal) return "field goal";
  if (play.kind != GamePhase::Snap) return "";
  return play.call == PlayType::Pass ? "pass" : "run";
}

std::string CardsOf(const PlayRecord& play, bool offense) {
  std::string list;
  for (const PlayRecord::Card& card : play.cards) {
    // Comparing the two truths picks the cards of the offense for true and those of the other team
    // for false.
    if ((card.team == play.offense) == offense) list += (list.empty() ? "" : ", ") + card.card->onFieldName;
  }
  return list;
}

}  // namespace

std::string Commentary::Title() const { return fmt::format("{} against {}\n", m_teams[0], m_teams[1]); }

std::string Commentary::Verdict() const {
  // The larger score is printed first whoever has it: 14 to 21 makes away true, and the second
  // team beats the first, 21 : 14.
  const auto [low, high] = std::minmax(m_score[0], m_score[1]);
  if (low == high) return fmt::format("\n{} and {} draw, {} : {}.\n", m_teams[0], m_teams[1], high, low);
  const bool away = m_score[1] == high;
  return fmt::format("\n{} beats {}, {} : {}.\n", m_teams[away], m_teams[!away], high, low);
}

std::string Commentary::Tell(const PlayRecord& play) {
  std::string text = Headline(play);
  // Yards are shown for a snap after which the ball has not changed hands; otherwise the column
  // stays blank to keep the row aligned.
  const bool gains = play.kind == GamePhase::Snap && !play.changedHands;
  // The columns before the tale add up to 5 + 2 + 14 + 11 + 4 + 2 = 38, the indent of the lines
  // below. Changing one width means changing that number too.
  text += fmt::format("{:>5}  {:<14}{:<11}{:>4}  {}\n", Clock(play.clock), Situation(play), Call(play),
                      gains ? fmt::format("{:+}", play.yards) : "", Tale(play));
  const std::string own = CardsOf(play, true), others = CardsOf(play, false);
  if (!own.empty() || !others.empty()) {
    // Cards A of the offense and B of the others give "[A against B]", B alone gives "[against
    // B]", and A alone "[A]".
    text += fmt::format("{:38}[{}{}{}]\n", "", own,
                        others.empty() ? ""
                        : own.empty()  ? "against "
                                       : " against ",
                        others);
  }
  // Stores the new score and compares the old one with it. Score() runs after that and so shows
  // the new one.
  if (std::exchange(m_score, play.score) != play.score) text += fmt::format("{:38}{}\n", "", Score());
  return text;
}

std::string Commentary::Tell(std::string_view event) const {
  return fmt::format("\n---- {} ---- {}\n", event, Score());
}

std::string Commentary::Headline(const PlayRecord& play) {
  const bool kickoff = play.kind == GamePhase::Kickoff;
  if (!kickoff && play.offense == m_offense) return {};
  // A kick-off gets a headline each time and leaves -1, which matches no team. The next play from
  // the line therefore announces who has the ball, even if it is the team that had it before.
  m_offense = kickoff ? -1 : play.offense;
  return fmt::format("\n{}{}\n", m_teams[play.offense], kickoff ? " kicks off" : " has the ball");
}

std::string Commentary::Score() const {
  return fmt::format("{} {} : {} {}", m_teams[0], m_score[0], m_score[1], m_teams[1]);
}

}  // namespace Kalvon::ZarnVorda
