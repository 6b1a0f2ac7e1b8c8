/*
 * Keeps one rules object for the match and fills it from what the tutorial's handler asks for.
 * When a match is set up a fresh object is made and, if a tutorial runs, a subscription is placed
 * that adds it to the simulation's assets. Update ticks then go on writing to the object that was
 * handed over.
 */
#include "game/tutorial/tutorial_rules_feed.h"

#include "game/match/kalvon_game_match.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/match_setup.h"
#include "game/tutorial/tutorial_match.h"
#include "game/tutorial/tutorial_starter.h"
#include "sdk/core/core.h"
#include "sim/host/written_frames.h"
#include "sim/rules/tutorial_rules.h"

namespace Kalvon::ZarnVorda {

TutorialRulesFeed::TutorialRulesFeed(SDK::Core& core) : m_core(core), m_rules(std::make_shared<TutorialRules>()) {
  core.TutorialManager()->RegisterHandler<IQBCommand>(*this);
  core.OnMatchInit.Add(*this, [this] { OnMatchInit(); });
  core.OnMatchPlaying.Add(*this, [] {
    if (IsTutorialRunning() && TutorialMatch::CanBeChanged())
      RecordWrittenFrames(*KalvonGameMatch::Current()->Hosted());
  });
  core.OnUpdateTickEvent.Add(*this, [this] { Update(); });
}

std::int32_t TutorialRulesFeed::ForcedPlayType() const {
  return static_cast<std::int32_t>(m_rules->forcedPlayType.value_or(PlayType::None));
}

void TutorialRulesFeed::SetForcedPlayType(std::int32_t playType) {
  m_rules->forcedPlayType = static_cast<PlayType>(playType);
}

// After the numbered assets, so that no number shifts.
void TutorialRulesFeed::OnMatchInit() {
  // A new object for each match drops the forced play type of the last one, which Update never
  // resets.
  m_rules = std::make_shared<TutorialRules>();
  m_rules->guid = "tutorial_rules";
  KalvonGameMatch* match = KalvonGameMatch::Current();
  if (!match || !m_core.TutorialManager()->IsTutorialRunning()) return;
  match->OnSyncQuantumDB.Add(*this, [this](auto& assets) {
    // Asked when the assets are gathered and not when subscribing, so the mode of the match counts
    // as it is then.
    if (TutorialMatch::CanBeChanged()) assets.push_back(m_rules);
  });
}

void TutorialRulesFeed::Update() {
  if (!m_core.MatchController()) return;
  auto* holder = m_core.TutorialManager()->IsTutorialRunning() ? FindTutorialHandler<ISetupTutorialMatch>() : nullptr;
  const TutorialMatchSetup setup = holder ? holder->TutorialMatchSetup() : TutorialMatchSetup{};
  // No value means that nobody forces the choice, which is different from a forced false.
  m_rules->canTackleRunner = holder && setup.forceTackle ? std::optional(setup.canTackleRunner) : std::nullopt;
  m_rules->canTackleBRunnerList = setup.tutorialTackleData.canTackleBRunnerList;
  m_rules->ignoreFreeUnitsInTackle = setup.ignoreFreeUnitsInTackle;
  m_rules->targetIgnoreList = setup.tutorialTackleData.targetIgnoreList;
  // The ignore list counts in the first-run tutorials only; the other settings pass in other
  // tutorials too.
  if (!ZarnTutorialStarter::OnFtue()) m_rules->targetIgnoreList.clear();
}

}  // namespace Kalvon::ZarnVorda
