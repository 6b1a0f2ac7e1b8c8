/*
 * Gives developers a hidden menu, forced wins, field textures, a test crash and a local match in
 * the match scene. The menu button and the forced wins share one gate, MayForceWin, which reads
 * the debug configuration each time. The other tools here don't ask it.
 */
#include "client/match/stage/match_debug_tools.h"

#include "client/devtools/crash_test.h"
#include "client/devtools/debug_config.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/stage/view_updater.h"
#include "game/match/kalvon_game_match.h"
#include "sdk/core/core.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr double kQuickTapSeconds = 0.5;
constexpr int kTapsToOpen = 4;

// Without a configuration the answer is no.
bool MayForceWin() { return ZarnConfig::Config() && ZarnConfig::Config()->canForceWinMatch; }

// Takes the method to call as a pointer, so that both outcomes pass the same checks. The local
// user's ID goes along in either case, even when the opponent is to win.
void ForceWin(void (KalvonGameMatch::*force)(std::string_view)) {
  KalvonGameMatch* match = KalvonGameMatch::Current();
  if (match && MayForceWin()) (match->*force)(match->GetCore().User()->UserID());
}

}  // namespace

DEFINE_FIELDS(DebugInGameButton, Component, m_menu);

void DebugInGameButton::OnPointerDown(const engine::PointerEvent&) {
  const double now = engine::Time().realTime;
  // The exchange stores this press and yields the one before, so the gap is between neighbouring
  // presses, not from the first. After a pause, presses at 10.0, 10.3, 10.7 and 11.1 count 1 to 4;
  // one at 12.0 starts again at 1.
  m_count = now - std::exchange(m_time, now) > kQuickTapSeconds ? 1 : m_count + 1;
}

void DebugInGameButton::OnPointerUp(const engine::PointerEvent&) {
  if (m_count < kTapsToOpen) return;
  // Cleared before the permission is asked, so a refused attempt also needs four new taps.
  m_count = 0;
  if (MayForceWin()) m_menu->SetActive(true);
}

DEFINE_FIELDS(DebugInGame, Component, m_fieldTextures, m_fieldMaterial, m_currentTexture, &DebugInGame::ChangeTexture);

void DebugInGame::ShowTexture(std::size_t index) {
  // An empty list must leave here, as the remainder below would divide by zero. With three
  // textures, index 3 wraps to 0, which lets ChangeTexture go round without end.
  if (m_fieldTextures.empty()) return;
  m_currentTextureIndex = index % m_fieldTextures.size();
  const engine::Asset<engine::Texture>& texture = m_fieldTextures[m_currentTextureIndex];
  if (m_currentTexture) m_currentTexture->text = texture->name;
  if (m_fieldMaterial) m_fieldMaterial->SetTexture("_MainTex", texture);
}

DEFINE_FIELDS(DebugUI, Component, root, &DebugUI::Show, &DebugUI::Hide, &DebugUI::CrashAppFatalError);

void DebugUI::CrashAppFatalError() { FirebaseDebug::CrashAppFatalError(); }

DEFINE_FIELDS(MatchDebugUI, Component, &MatchDebugUI::ForceUserWin, &MatchDebugUI::ForceOpponentWin);

void MatchDebugUI::ForceUserWin() { ForceWin(&KalvonGameMatch::ForceUserTeamWin); }
void MatchDebugUI::ForceOpponentWin() { ForceWin(&KalvonGameMatch::ForceOpponentTeamWin); }

DEFINE_FIELDS(DebugMatchScene, Component, m_loadLocalMatch);

void DebugMatchScene::OnStart() {
  // Asks for a match only when the flag is set, which it isn't by default, and the core already
  // exists.
  if (m_loadLocalMatch && SDK::Core::Instance()) SDK::Core::Instance()->RequestNewMatch("localTraining");
}

DEFINE_FIELDS(DebugBehavioursComponent, Component);

ZarnUnit* DebugBehavioursComponent::Unit() const {
  return QuantumHelper::FindUnit(Ref(GetObject().Get<EntityPrefabRoot>())->UnitRef());
}

}  // namespace Kalvon::ZarnVorda
