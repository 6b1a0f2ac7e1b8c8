#include "sim/host/commentary.h"

#include <fmt/format.h>

#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

using Kind = PlayMoment::Kind;

std::string_view Sentence(Kind kind) {
  switch (kind) {
    case Kind::Kickoff:
      return "{0} kicks off.";
    case Kind::Punt:
      return "{0} punts.";
    case Kind::FieldGoalGood:
      return "{0} kicks, and it is good!";
    case Kind::FieldGoalMissed:
      return "{0} kicks, and misses.";
    case Kind::Handoff:
      return "{0} hands off to {1}.";
    case Kind::RollOut:
      return "{0} rolls out.";
    case Kind::TuckAndRun:
      return "{0} keeps the ball and runs.";
    case Kind::ThrowAway:
      return "{0} throws the ball away.";
    case Kind::Pass:
      return "{0} throws to {1}.";
    case Kind::Catch:
      return "Caught.";
    case Kind::Incomplete:
      return "Incomplete.";
    case Kind::KnockDown:
      return "Knocked down.";
    case Kind::Interception:
      return "INTERCEPTED by {0}!";
    case Kind::TackleBroken:
      return "{0} gets past {1}.";
    case Kind::Tackle:
      return "{0} tackles {1}.";
    case Kind::Sack:
      return "SACK by {0}!";
    case Kind::Fumble:
      return "{1} knocks the ball out of {0}'s hands!";
    case Kind::FumbleRecovered:
      return "{0} picks it up.";
    case Kind::Touchdown:
      return "TOUCHDOWN, {0}!";
    case Kind::Safety:
      return "SAFETY: {0} brings {1} down in his own end zone!";
    case Kind::Touchback:
      return "Touchback.";
  }
  return "";
}

std::string Happenings(const PlayRecord& play) {
  std::string text;
  for (const PlayMoment& moment : play.moments) {
    if (moment.kind == Kind::Tackle && play.Find(Kind::Sack)) continue;
    auto name = [](const std::string& unit) { return unit.empty() ? std::string("somebody") : unit; };
    if (!text.empty()) text += ' ';
    text += fmt::format(fmt::runtime(Sentence(moment.kind)), name(moment.unit), name(moment.other));
  }
  if (play.stopType == StopPlayType::OutOfBounds) text += " Out of bounds.";
  return text;
}

std::string Clock(FP seconds) {
  const int whole = std::max(0, Floor(seconds));
  return fmt::format("{}:{:02}", whole / 60, whole % 60);
}

std::string Place(std::int32_t line) {
  if (line == 50) return "midfield";
  return line < 50 ? fmt::format("own {}", line) : fmt::format("opp {}", 100 - line);
}

std::string Situation(const PlayRecord& play) {
  constexpr std::string_view Downs[] = {"", "1st", "2nd", "3rd", "4th", "5th"};
  switch (play.kind) {
    case GamePhase::Kickoff:
      return "kick-off";
    case GamePhase::Punt:
      return fmt::format("punt, {}", Place(play.line));
    case GamePhase::SnapFieldGoal:
      return fmt::format("field goal, {}", Place(play.line));
    default:
      return fmt::format("{}, {}", Downs[std::min<std::size_t>(static_cast<std::size_t>(play.down), 5)],
                         Place(play.line));
  }
}

std::string Result(const PlayRecord& play) {
  if (play.kind == GamePhase::Snap && !play.changedHands) return fmt::format("{:+}", play.yards);
  return play.returnYards > 0 ? fmt::format("returned {}", play.returnYards) : "";
}

}  // namespace

std::string Commentary::Tell(const PlayRecord& play) {
  std::string text = Headline(play);
  std::string cards[2];
  for (const PlayRecord::Card& card : play.cards) {
    std::string& list = cards[card.team];
    list += (list.empty() ? "" : ", ") + card.card->onFieldName;
  }
  for (int team : {0, 1}) {
    if (!cards[team].empty()) text += fmt::format("{:>29}{}: {}\n", "+ ", m_teams[team], cards[team]);
  }
  text += fmt::format("{:>5}  {:<20}{} {}\n", Clock(play.clock), Situation(play), Happenings(play), Result(play));
  return text;
}

std::string Commentary::Headline(const PlayRecord& play) {
  if (play.offense == m_offense) return {};
  m_offense = play.offense;
  return fmt::format("\n{}   {} {} : {} {}\n", m_teams[play.offense], m_teams[0], play.score[0], play.score[1],
                     m_teams[1]);
}

}  // namespace Kalvon::ZarnVorda
