#pragma once
// What happens in a match, play by play, as somebody with a notebook at the side line writes it down.

#include <array>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

struct PlayMoment {
  enum class Kind {
    Kickoff,
    Punt,
    FieldGoalGood,
    FieldGoalMissed,
    Handoff,
    RollOut,
    TuckAndRun,
    ThrowAway,
    Pass,
    Catch,
    Incomplete,
    KnockDown,
    Interception,
    TackleBroken,
    Tackle,
    Sack,
    Fumble,
    FumbleRecovered,
    Touchdown,
    Safety,
    Touchback,
  };
  Kind kind;
  std::string unit, other;  // who did it, and to whom; empty when he has left the field
};

struct PlayRecord {
  struct Card {
    std::int32_t team;
    const ZarnCardAsset* card;
  };

  GamePhase kind = GamePhase::Setup;  // Kickoff, Snap, Punt or SnapFieldGoal
  std::int32_t offense = 0;           // the team that snaps or kicks
  std::int32_t down = 0;
  PlayType call = PlayType::None;
  FP clock;                 // at its start
  std::int32_t line = 0;    // yards from the offence's own goal line
  std::vector<Card> cards;  // played since the last whistle
  std::vector<PlayMoment> moments;
  std::string runner;  // who had the ball at the end
  StopPlayType stopType = StopPlayType::None;
  std::int32_t yards = 0;        // gained by the offence
  std::int32_t returnYards = 0;  // run by the other team, or with a kick
  bool changedHands = false;     // during the play
  bool stuck = false;            // units had lost their way, and the rules ended the play or went on with it
  std::array<std::int32_t, 2> score{};

  const PlayMoment* Find(PlayMoment::Kind kind) const;
  int Count(PlayMoment::Kind kind) const;
};

class PlayRecorder {
 public:
  Event<const PlayRecord&> OnPlayEnded;
  Event<> OnHalftime, OnOvertime, OnTurnoverOnDowns;

  void Observe(Frame& f);  // after every tick

 private:
  void Note(Frame& f, const EventBase& event);
  void BeginPlay(Frame& f, ZarnGameData& data);
  void EndPlay(Frame& f, ZarnGameData& data);

  PlayRecord m_play;
  GamePhase m_lastPhase = GamePhase::Setup;
  FP m_lineZ;
  int m_direction = 0;
  bool m_live = false;
};

}  // namespace Kalvon::ZarnVorda
