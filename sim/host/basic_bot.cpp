/*
 * Picks cards and places for a computer player. Each update wraps the frame in a view and goes
 * through a fixed order of needs, from the most pressing to the general, and chooses one card at
 * most; the cheapest affordable card is the last resort. Calling a punt or a kick is a separate
 * decision made before the snap. Places are mostly drawn at random within a band of the field, and
 * each passes through the clamp to the own half.
 */
#include "sim/host/basic_bot.h"

#include <fmt/format.h>

#include "sim/behaviours/behaviours.h"
#include "sim/rules/match_log.h"
#include "sim/units/card_asset.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

using enum ZarnPosition;

void LogBot(const BotView& view, std::string_view text, std::string_view end = {}) {
  if (IsLoggingEnabled(view.f)) Helpers::Log(view.f, fmt::format("[Bot] {}{}", text, end));
}

// The stand-in that every offence gets does not count, or no quarterback's card would ever be played.
bool HasQuarterback(const BotView& view) {
  for (const ZarnUnit& unit : view.f.All<ZarnUnit>()) {
    if (unit.team == view.team && !unit.IsFreeUnit() && unit.GetAttributes()->Role() == OQuarterback) return true;
  }
  return false;
}

SideOfField OtherSide(SideOfField side) { return side == SideOfField::Left ? SideOfField::Right : SideOfField::Left; }

}  // namespace

BasicBot::BasicBot(HostedMatch& match, std::int32_t player, const SDK::BotData& bot, std::uint32_t seed)
    : ZarnBot(match, player, bot, seed) {
  m_currentDelay = 1;
}

// ---- Offence

void BasicBot::OnUpdateOffense(Frame& f) { UpdateOnOffense(BotView(f, GetUser(f).team)); }

// True means that a play type has been selected; false leaves the call open. On the last down, 50
// yards out with a minute left, it punts. From 30 yards it kicks, and from 15 only when behind,
// since otherwise fewer than 20 yards are left to the normal play.
bool BasicBot::CallsPlay(Frame& f) {
  if (f.GetGameData().currentState.gamePhase != GamePhase::PreSnap) return false;
  if (!f.GetGameData().OnSnap()) return false;  // who receives a kick is the offence too, but has nothing to call
  const BotView view(f, GetUser(f).team);
  const FP secondsLeft = f.GetTimer()->value;
  const FP yards =
      f.FieldUnitsToYards(f.GetGameData().GetDistanceToOpponentGoal(f, view.team, {view.centerX, view.line}));
  const bool lastDown = view.data.currentState.downs == GetDownsToKick(), timeRunsOut = secondsLeft <= 10;
  if (!lastDown && !timeRunsOut) return false;

  if (yards > 40) {
    // A punt gives the ball away, which gains nothing in the last ten seconds.
    if (timeRunsOut) return false;
    SetSelectedPlayType(PlayType::Punt);
    return true;
  }
  const bool behind = f.Get(view.opponent)->score > f.Get(view.team)->score;
  if (!behind && yards < 20) return false;
  SetSelectedPlayType(PlayType::Kick);
  return true;
}

void BasicBot::UpdateOnOffense(const BotView& view) {
  Frame& f = view.f;
  const ZarnGameData& data = view.data;
  if (data.OnKickoff() && !Settings().canPlayOffenseCardOnKickoff) {
    return LogBot(view, "(*) Can't play offense card during kickoff");
  }

  const bool mayPlaceQB = !f.GetDebugConfig()->fields.lockPlacingCards && data.currentState.downs != 0 &&
                          (data.currentState.gamePhase == GamePhase::PreSnap || data.OnMainPhase());
  // Comes before all other needs. With no affordable quarterback in hand the update simply goes on
  // to the next need.
  if (mayPlaceQB && !HasQuarterback(view) &&
      TryToPlay(view, {{OQuarterback, "(**) Play QB"}}, CloseToLine(view, SideOfField::Middle, 3))) {
    return;
  }

  // With nobody blocking, a lineman is wanted first and a tight end second. The tight end goes
  // between line and ball if the ball is on the own side, and close to the line otherwise.
  if (!view.DoesAnybody(BlockUnitBehaviour::Class)) {
    if (TryToPlay(view, {{OLine, "(2) Play OL on random position"}}, CloseToLine(view, SideOfField::Middle, 3))) return;
    const FPVector2 position =
        view.BallOnMySide() ? BetweenLineAndBall(view, SideOfField::Middle) : CloseToLine(view, SideOfField::Middle, 3);
    if (TryToPlay(view, {{OTightEnd, "(3) Play TE on "}}, position, base::NameOf(SideOfField::Middle))) return;
  }

  // Both a receiver and a running back must be in hand and affordable, though only the running
  // back is played. The results are optionals, so a card at index 0 counts as found.
  if (!view.DoesAnybody(GoGetBallBehaviour::Class) && !view.IsKickLike() && GetCardIndexByRole(view, OWideReceiver) &&
      GetCardIndexByRole(view, ORunningBack)) {
    constexpr ZarnPosition RunStoppers[] = {DSideLinebacker, DMiddleLinebacker, DSafety};
    const int left = view.Count(view.opponent, SideOfField::Left, RunStoppers);
    // The run goes to the side with fewer stoppers: 2 on the left and 1 on the right send him
    // right. Only a tie is left to chance.
    const int right = view.Count(view.opponent, SideOfField::Right, RunStoppers);
    const SideOfField side = left == right ? GetRandomSide() : left < right ? SideOfField::Left : SideOfField::Right;
    TryToPlay(view, {{ORunningBack, "(4) Play Player on "}}, BetweenLineAndBall(view, side), base::NameOf(side));
    return;
  }

  if (PlayReceiver(view)) return;
  // Reached only when no need above has ended the update.
  if (auto cheapest = GetCheapestCard(view)) {
    PlayCard(f, cheapest, CloseToLine(view, SideOfField::None, 3));
    LogBot(view, "(10) Play cheapest card");
  }
}

// Where no safety waits for him.
bool BasicBot::PlayReceiver(const BotView& view) {
  constexpr ZarnPosition PassDefenders[] = {DSideLinebacker, DSafety}, Receivers[] = {OWideReceiver},
                         Runners[] = {ORunningBack};
  SideOfField side = GetRandomSide();
  // The random side is tried first and the other one if it is defended. With defenders on both,
  // the caller falls back to its cheapest card.
  if (view.IsAnybodyAt(view.opponent, side, PassDefenders)) {
    side = OtherSide(side);
    if (view.IsAnybodyAt(view.opponent, side, PassDefenders)) return false;
  }

  const FPVector2 position = BetweenLineAndBall(view, side);
  const std::string_view name = base::NameOf(side);
  // A side that already has a receiver gets a tight end; an empty one gets a receiver, or a tight
  // end if none can be had. The running back comes last, and only where no other stands.
  const bool played =
      view.IsAnybodyAt(view.team, side, Receivers)
          ? TryToPlay(view, {{OTightEnd, "(7) Play TE on "}}, position, name)
          : TryToPlay(view, {{OWideReceiver, "(6) Play WR on "}, {OTightEnd, "(6) Play TE on "}}, position, name);
  return played || (!view.IsAnybodyAt(view.team, side, Runners) &&
                    TryToPlay(view, {{ORunningBack, "(8) Play RB on "}}, position, name));
}

// ---- Defence

void BasicBot::OnUpdateDefense(Frame& f) { UpdateOnDefense(BotView(f, GetUser(f).team)); }

void BasicBot::UpdateOnDefense(const BotView& view) {
  const ZarnGameData& data = view.data;
  if (data.OnKickoff() && !Settings().canPlayDefenseCardOnKickoff) {
    return LogBot(view, "(*) Can't play defense card during kickoff");
  }
  // A runner takes precedence over everything else, but if no card can be afforded against him the
  // later steps still get their turn. Open bands are looked at only while nobody runs with the
  // ball.
  if (PlayAgainstRunner(view)) return;
  if (!data.GetBallRunner(view.f) && CoverOpenBand(view)) return;

  if (!view.DoesAnybody(TackleUnitBehaviour::Class) && !view.IsKickLike()) {
    // The linebacker is the substitute for the lineman and stands further back, 5 from the line
    // instead of 2.
    if (TryToPlay(view, {{DLine, "(4) Play Defensive Line"}}, CloseToLine(view, SideOfField::Middle, 2)) ||
        TryToPlay(view, {{DMiddleLinebacker, "(5) Play ML"}}, CloseToLine(view, SideOfField::Middle, 5))) {
      return;
    }
  }

  if (auto cheapest = GetCheapestCard(view)) {
    const ZarnUnit* carrier = data.GetBallCarrier(view.f);
    // Off the main phase, with the ball on the own side, the card goes near the carrier if there
    // is one; otherwise it goes to the line.
    const bool deep = view.BallOnMySide() && !data.OnMainPhase();
    PlayCard(view.f, cheapest,
             carrier && deep ? CloseTo(view, carrier->GetXZPosition(), 3) : CloseToLine(view, SideOfField::None, 3));
    LogBot(view, "(6) Play cheapest");
  }
}

bool BasicBot::PlayAgainstRunner(const BotView& view) {
  // A candidate is preferred to an actual runner, so the defence can react before the run has
  // begun.
  const ZarnUnit* runner = view.data.GetBallRunnerCandidate(view.f);
  if (!runner) runner = view.data.GetBallRunner(view.f);
  if (!runner) return false;

  const FPVector2 position = InTheRunnersWay(view, *runner);
  if (TryToPlay(view,
                {{DSafety, "(*) Play Safety"},
                 {DCornerback, "(*) Play Cornerback"},
                 {DSideLinebacker, "(*) Play Side Linebacker"},
                 {DMiddleLinebacker, "(*) Play Middle Linebacker"}},
                position)) {
    return true;
  }
  // Against a runner any card is better than none, so the cheapest goes to the same spot.
  auto cheapest = GetCheapestCard(view);
  if (!cheapest) return false;
  PlayCard(view.f, cheapest, position);
  LogBot(view, "(*) Play cheapest");
  return true;
}

// A band without a defender of the second row is covered, the one against the fewest receivers first. Left and right
// are crossed: the count of one side speaks for the other.
bool BasicBot::CoverOpenBand(const BotView& view) {
  constexpr ZarnPosition Defenders[] = {DSafety, DMiddleLinebacker, DSideLinebacker};
  constexpr ZarnPosition Attackers[] = {ORunningBack, OWideReceiver};
  constexpr std::pair<SideOfField, SideOfField> CountedAndCovered[] = {
      {SideOfField::Left, SideOfField::Right},
      {SideOfField::Right, SideOfField::Left},
      {SideOfField::Middle, SideOfField::Middle},
  };
  std::optional<SideOfField> open;
  int fewest = 0;
  for (auto [counted, covered] : CountedAndCovered) {
    if (view.IsAnybodyAt(view.team, counted, Defenders)) continue;
    const int attackers = view.Count(view.opponent, counted, Attackers);
    // Equal counts keep the earlier band, so a side wins over the middle. With no defenders
    // anywhere and 2, 1 and 1 attackers counted left, right and middle, the right side is opened
    // with 2, the left replaces it with 1, and the middle changes nothing.
    if (open && attackers >= fewest) continue;
    open = covered;
    fewest = attackers;
  }
  if (!open) return false;

  const bool deep = view.BallOnMySide() && !view.data.OnMainPhase();
  return TryToPlay(view,
                   {{DSafety, "(1) Play Safety"},
                    {DCornerback, "(2) Play Cornerback"},
                    {DSideLinebacker, "(3) Play Side Linebacker"},
                    {DMiddleLinebacker, "(3) Play Middle Linebacker"}},
                   deep ? BetweenGoalAndBall(view, *open) : CloseToLine(view, *open, 3));
}

// ---- Where

SideOfField BasicBot::GetRandomSide() { return Random(0, 1) < FP_0_50 ? SideOfField::Left : SideOfField::Right; }

FPVector2 BasicBot::CloseToLine(const BotView& view, SideOfField side, FP distance) {
  const auto [from, to] = view.BandOf(side);
  // The distance is added towards the own goal, whichever way that lies: from a line at 10, a
  // distance of 3 gives 13 with the goal at 50 and 7 with the goal at -50.
  return view.ClampToOwnHalf({Random(from, to), view.line + (view.line < view.ownGoal ? distance : -distance)});
}

FPVector2 BasicBot::BetweenLineAndBall(const BotView& view, SideOfField side) {
  const auto [from, to] = view.BandOf(side);
  const FP line = view.f.Globals().playField->Center.y + view.line;
  const FP x = Random(from, to);
  // The ball may lie on either side of the line, so the limits are sorted before the draw.
  return view.ClampToOwnHalf({x, Random(Min(view.ball.y, line), Max(view.ball.y, line))});
}

FPVector2 BasicBot::BetweenGoalAndBall(const BotView& view, SideOfField side) {
  const auto [from, to] = view.BandOf(side);
  const FP x = Random(from, to);
  // The own goal may have the larger or the smaller coordinate, hence the sorting here as well.
  return view.ClampToOwnHalf({x, Random(Min(view.ownGoal, view.ball.y), Max(view.ownGoal, view.ball.y))});
}

FPVector2 BasicBot::CloseTo(const BotView& view, FPVector2 position, FP distance) {
  // The spot lies in a square around the position, so a corner is further away than `distance`.
  const FP x = Random(position.x - distance, position.x + distance);
  return view.ClampToOwnHalf({x, Random(position.y - distance, position.y + distance)});
}

FPVector2 BasicBot::InTheRunnersWay(const BotView& view, const ZarnUnit& runner) const {
  const FPVector2 position = runner.GetXZPosition();
  // Four units from the runner towards the own goal, and a quarter closer to the middle of the
  // field. A runner at (8, 10) with the goal at 50 gives (6.05, 14) before clamping.
  const FP ahead = view.ownGoal == position.y ? 0 : view.ownGoal > position.y ? 4 : -4;
  return view.ClampToOwnHalf({position.x * (FP_0_50 + FP_0_25) + FP_0_05, position.y + ahead});
}

// ---- What

std::optional<std::uint8_t> BasicBot::FindCard(const BotView& view,
                                               const std::function<bool(const UnitAttributes&)>& fits) const {
  // The first fitting card in the order of the hand is taken. Cards that are missing, too dear for
  // the mana at hand or without unit attributes are passed over, and without a hand nothing is
  // found.
  const User& user = GetUser(view.f);
  const CardsHand* hand = view.f.Get(user.cardsHand);
  for (std::uint8_t i = 0; hand && i < hand->cardsCount; ++i) {
    const auto* card = static_cast<const ZarnCardAsset*>(hand->GetCardAtIndex(i));
    const UnitAttributes* unit = card && card->manaCost <= user.manaBar.value ? card->GetUnitAttributes() : nullptr;
    if (unit && fits(*unit)) return i;
  }
  return std::nullopt;
}

std::optional<std::uint8_t> BasicBot::GetCardIndexByRole(const BotView& view, ZarnPosition role) const {
  return FindCard(view, [role](const UnitAttributes& unit) { return unit.Role() == role; });
}

std::optional<std::uint8_t> BasicBot::GetCheapestCard(const BotView& view) const {
  const User& user = GetUser(view.f);
  const CardsHand* hand = view.f.Get(user.cardsHand);
  const bool hasQuarterback = HasQuarterback(view);
  std::optional<std::uint8_t> cheapest;
  int lowestCost = 0;
  for (std::uint8_t i = 0; hand && i < hand->cardsCount; ++i) {
    const auto* card = static_cast<const ZarnCardAsset*>(hand->GetCardAtIndex(i));
    // Unlike the search by role, this one accepts a card without unit attributes, as long as it
    // has entities.
    if (!card || card->entities.empty() || card->manaCost > user.manaBar.value) continue;
    const UnitAttributes* unit = card->GetUnitAttributes();
    // A second quarterback is not wanted, even as the cheapest card.
    if (hasQuarterback && unit && unit->Role() == OQuarterback) continue;
    // Only dearer cards are rejected, so the last of equal ones wins: costs of 3, 2 and 2 give
    // index 2. The first affordable card is taken whatever it costs, so the starting value of the
    // lowest cost does not matter.
    if (cheapest && card->manaCost > lowestCost) continue;
    cheapest = i;
    lowestCost = card->manaCost;
  }
  return cheapest;
}

bool BasicBot::TryToPlay(const BotView& view, std::initializer_list<Choice> choices, FPVector2 position,
                         std::string_view logEnd) {
  // The order of the choices is the order of preference. The result is false only when no role has
  // an affordable card, and then nothing is played or logged.
  for (const Choice& choice : choices) {
    const auto card = GetCardIndexByRole(view, choice.role);
    if (!card) continue;
    PlayCard(view.f, card, position);
    LogBot(view, choice.log, logEnd);
    return true;
  }
  return false;
}

}  // namespace Kalvon::ZarnVorda
