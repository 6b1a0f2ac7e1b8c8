/*
 * Stretches a band between the line of scrimmage and the watched team's end zone while the phase
 * timer runs before the snap. The event for a started timer places the band and makes it active,
 * and OnFrame then refreshes the seconds, the colour and the play's name. The band's active state
 * steers this: once UpdateTimer has hidden it, OnFrame does nothing until it is shown again.
 */
#include "client/match/underlays/relocation_band.h"

#include "client/devtools/debug_config.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/field_rotator.h"
#include "client/match/stage/quantum_helper.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/match/match_team.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

bool IsPassOrRun(PlayType playType) { return playType == PlayType::Pass || playType == PlayType::Run; }

EntityRefOf<Team> WatchedTeam(Frame& f) { return f.GetTeam(MatchHelpers::GetLocalTeam()->TeamIdx()).Ref(); }

}  // namespace

DEFINE_FIELDS(RelocateIndicatorUI, Component, m_timer, m_playtype, m_background, m_verticalSizeOffset);

void RelocateIndicatorUI::OnStart() {
  if (const ZarnDebugConfig* config = ZarnConfig::Config()) m_showPlayTypeText = config->showPlayTypeText;
  // Has to be read before UpdateTimer first writes to the background, since each pulse starts from
  // this colour.
  m_originalColor = m_background->colour;
  m_playtype->text.clear();
  EventActivatePhaseTimer::OnRaised.Add(*this, [this](const auto&) { OnTimerStarted(); });
}

void RelocateIndicatorUI::OnTimerStarted() {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f || !MatchHelpers::GetLocalTeam()) return;
  ZarnGameData& data = f->GetGameData();
  if (!data.OnSnapTypeMainPhase() || data.currentState.gamePhase > GamePhase::PreSnap) return;

  const float line = ToFloat(data.GetLineOfScrimmage(*f)->Z());
  const float end = ToFloat(data.GetTeamGameData(WatchedTeam(*f)).GetEndZoneZPosition(*f));
  Object& tint = m_background->GetObject();
  // For a sprite one unit high, a line at 10, an end at 50 and an offset of 2 give a height of 42
  // around 29, so the band runs from 8 to 50.
  tint.SetLocalScale({tint.LocalScale().x, std::abs(line - end) + m_verticalSizeOffset, 1});
  Band().SetLocalPosition({0, (line + end - m_verticalSizeOffset) / 2, 0});
  Band().SetActive(true);
  m_timer->GetObject().Parent()->SetLocalEuler({0, 0, FieldOpponentRotator::IsFieldRotated() ? 180 : 0});
}

void RelocateIndicatorUI::OnFrame() {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f || !IsEnabled()) return;
  // Goes first because it drops the temporary play type when the time is over, so the text of the
  // same frame no longer names it.
  UpdateTimer(*f);
  if (m_showPlayTypeText) m_playtype->text = PlayTypeText(*f);
}

void RelocateIndicatorUI::UpdateTimer(Frame& f) {
  const ZarnGameData& data = f.GetGameData();
  const float seconds = ToFloat(data.phaseTimer.time);
  const bool isOver = f.GetMatchState()->matchState == MatchState::Finish;  // which stops the phase's time
  if (seconds <= 0 || isOver || data.currentState.gamePhase > GamePhase::PreSnap) {
    m_tempPlayType = PlayType::None;
    m_background->colour = m_originalColor;
    return Band().SetActive(false);
  }
  m_timer->text = std::to_string(static_cast<int>(seconds));
  // The colour is full at even seconds and gone at odd ones: 2.5 seconds left give 0.5, which is
  // halfway, and 3 give 1.
  m_background->colour = engine::Lerp(m_originalColor, Colour{0, 0, 0, 0}, engine::PingPong(seconds, 1));
}

std::string RelocateIndicatorUI::PlayTypeText(Frame& f) const {
  ZarnGameData& data = f.GetGameData();
  if (data.currentState.gamePhase != GamePhase::PreSnap || !data.OnSnap()) return {};
  if (!f.GetDebugConfig()->fields.displayPlaytypeOnField || !data.IsOffenseTeam(WatchedTeam(f))) return {};

  const PlayType called = data.GetOffenseCoach(f)->playType;
  std::string text = IsPassOrRun(called) ? ZarnLoc::GetPlayType(called) : "";
  if (IsPassOrRun(m_tempPlayType) && m_tempPlayType != called) text += " > " + ZarnLoc::GetPlayType(m_tempPlayType);
  return text;
}

}  // namespace Kalvon::ZarnVorda
