/*
 * Runs one set of hints: the constructor reads the tables, builds the hints and starts them, and
 * UpdateState then gives each its turn once per tick. UpdateOne reads the flags that a hint sets
 * on itself and decides whether to pause, release or remove. m_listState owns the hints while
 * m_listStateTriggered only points to them, so a hint must leave the second list before it is
 * destroyed.
 */
#include "game/tutorial/hint_manager.h"

#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/hint_state.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

base::Value HintTable(std::string_view name) {
  return SDK::ReadList(SDK::Core::Instance()->GameData()->sourceData, name, base::EOnNotFound::LogError);
}

std::string HintCell(const base::Value& row, std::string_view key) {
  return SDK::ReadText(row, key, base::EOnNotFound::LogError);
}

}  // namespace

JustInTimeManager::JustInTimeManager(std::string jitId) : m_id(std::move(jitId)) {
  BuildManager();
  SendLogs("[JustInTimeManager.Init] Starting Jit:" + m_id);
  for (const auto& state : m_listState) {
    state->SetJitManager(*this);
    state->Execute();
  }
}

JustInTimeManager::~JustInTimeManager() = default;

void JustInTimeManager::BuildManager() {
  const base::Value rows = HintTable("jits");
  for (const base::Value& row : rows.Items()) {
    if (HintCell(row, "id") != m_id) continue;
    TryGetBool(row, "completeOnEndOfMatch", m_forceCompletionOnEndOfMatch, base::EOnNotFound::Nothing);
    TryGetBool(row, "canShowLogs", m_canShowLogs, base::EOnNotFound::Nothing);
    // BuildStates needs the log setting read just above. It also clears the list, so of two rows
    // with the same id the later one supplies the hints.
    BuildStates(HintCell(row, "states"));
  }
}

void JustInTimeManager::BuildStates(const std::string& ids) {
  m_listState.clear();
  const std::vector<std::string_view> wanted = base::Split(base::Trim(ids), ',');
  const base::Value rows = HintTable("jitStates");
  // Walks the table and not the wanted list, so the table's order decides which hint triggers
  // first when two situations arise in one tick.
  for (const base::Value& row : rows.Items()) {
    const std::string id = HintCell(row, "id");
    if (id.empty() || std::ranges::count(wanted, id) == 0) continue;
    const std::string name = HintCell(row, "state");
    if (std::unique_ptr<JustInTimeBase> state = JustInTimeBase::Create(name)) {
      state->Build(row, m_canShowLogs);
      m_listState.push_back(std::move(state));
    } else {
      base::Logger::LogWarning("[JustInTimeManager:BuildStates()] {} not supported", name);
    }
  }
}

void JustInTimeManager::UpdateState() {
  if (m_forceCompletionOnEndOfMatch && TutorialMatch::IsOver()) JustInTimeIsComplete();
  if (m_isStopped) return;
  const Frame* f = TutorialMatch::CurrentFrame();
  // Stores the new number and compares the old one: a second call in tick 120 ends here, so
  // cooldowns do not run faster than the match.
  if (f && std::exchange(m_tick, f->Number()) == f->Number()) return;
  for (std::size_t i = 0; i < m_listState.size() && UpdateOne(*m_listState[i]);) ++i;
  if (m_listState.empty()) JustInTimeIsComplete();
}

// One that triggers pauses all, itself included, and is the first to be released.
bool JustInTimeManager::UpdateOne(JustInTimeBase& state) {
  const bool wasTriggered = std::ranges::count(m_listStateTriggered, &state) > 0;
  if (state.Aborted()) {
    JustInTimeIsComplete();
    return false;
  }
  // IsOnCooldown counts down as it answers, so ask it once per turn, and before IsComplete, which
  // it may clear.
  if (state.IsOnCooldown() || state.IsBlockedByOtherState()) return true;
  if (state.IsComplete()) {
    UnPauseAllStates();
    StopState(state);
    return false;
  }
  // The first triggered hint is compared with itself, say 3 >= 3, and goes on; another triggered
  // one of priority 5 would stay paused.
  if (wasTriggered && m_listStateTriggered.front()->CheckHasHighPriority(state)) state.UnPause();
  // A repeating hint arrives here when its cooldown has run out and cleared the trigger; until
  // then the others stay paused.
  if (wasTriggered && !state.HasTriggered()) {
    UnPauseAllStates();
    std::erase(m_listStateTriggered, &state);
  }
  if (state.Paused()) return true;

  state.Update();
  if (!wasTriggered && state.HasTriggered()) {
    PauseAllStates();
    m_listStateTriggered.push_back(&state);
  }
  return true;
}

void JustInTimeManager::StopState(JustInTimeBase& state) {
  SendLogs("Stopping the State" + state.StateName());
  if (std::erase(m_listStateTriggered, &state) == 0) return;
  if (auto* record = CurrentTutorialManager()->GetHandler<IJustInTimeHandler>()) {
    record->SetLastCompletedJit(state.StateName());
  }
  if (state.CanRepeat()) return;
  // Listeners receive a reference, so the event comes before the erasure, which destroys the hint.
  // Nothing may use it afterwards.
  OnStopState.Raise(state);
  std::erase_if(m_listState, [&](const auto& listed) { return listed.get() == &state; });
}

void JustInTimeManager::PauseAllStates() {
  for (const auto& state : m_listState) state->Pause();
}

void JustInTimeManager::UnPauseAllStates() {
  for (const auto& state : m_listState) {
    if (!state->IsComplete()) state->UnPause();
  }
}

void JustInTimeManager::JustInTimeIsComplete() {
  SendLogs("[JustInTimeCommand.JustInTimeComplete] Completed...");
  m_isStopped = true;
  if (!m_listState.empty()) SendLogs("[JustInTimeCommand.SendStatesCompletion] Sending jit completion analytics...");
  // Both lists are emptied before the event, so listeners already find AllJitCompleted true.
  m_listStateTriggered.clear();
  m_listState.clear();
  Completed.Raise();
}

void JustInTimeManager::SendLogs(std::string_view text) const {
  if (m_canShowLogs) base::Logger::Log("{}", text);
}

}  // namespace Kalvon::ZarnVorda
