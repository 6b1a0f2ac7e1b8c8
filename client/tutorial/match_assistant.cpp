/*
 * Decides on waking whether this player gets the hint assistant, then watches each frame for a
 * match to get under way before it creates a JustInTimeManager. The settings are read from the
 * game data, with the component's own fields as fallbacks. Once the manager exists, frames that
 * have match data do nothing but update it.
 */
#include "client/engine.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/hint_manager.h"
#include "game/tutorial/tutorial_match.h"
#include "game/tutorial/tutorial_starter.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

// In the HUD: runs a set of hints in the matches of a player who is past the first run, but still new.
class ZarnTutorialAssistant : public Component {
  FIELDS(ZarnTutorialAssistant, Component, m_defaultAssistantId, m_assistantEnabledByDefault, m_defaultUserLvl);

  void OnWake() override {
    constexpr auto kQuietly = base::EOnNotFound::Nothing;
    const SDK::Core* core = SDK::Core::Instance();
    if (!core) return SetEnabled(false);
    const base::Value& general = core->GameData()->general.sourceData;
    bool useAssistant = false;
    std::int32_t untilLevel = 0;
    TryGetBool(general, "EnablePlayerAssistant", useAssistant, kQuietly, m_assistantEnabledByDefault);
    TryGetString(general, "AssistantID", m_assistantId, kQuietly, m_defaultAssistantId);
    TryGetInt(general, "AssistPlayerUntilLvl", untilLevel, kQuietly, m_defaultUserLvl);
    // The level limit is inclusive: with the fallback of 3, a player at level 3 still gets hints
    // and one at level 4 does not.
    SetEnabled(useAssistant && !ZarnTutorialStarter::OnFtue() && core->User()->ExperienceLevel() <= untilLevel);
  }

  void OnFrame() override {
    const ZarnGameData* game = TutorialMatch::GameData();
    if (!game) return;
    if (m_jitManager) return m_jitManager->UpdateState();
    const GamePhase phase = game->currentState.gamePhase;
    // Latched, because the handler asked for below may turn up only after these phases have
    // passed; the manager can then still be created in a later one.
    m_gameStarted |= phase == GamePhase::PreSnap || phase == GamePhase::Kickoff;
    if (m_gameStarted && FindTutorialHandler<IUserAssistant>()) {
      m_jitManager = std::make_unique<JustInTimeManager>(m_assistantId);
    }
  }

  std::string m_defaultAssistantId = "playerAssistant";
  bool m_assistantEnabledByDefault = true;
  std::int32_t m_defaultUserLvl = 3;

  std::string m_assistantId;
  bool m_gameStarted = false;
  std::unique_ptr<JustInTimeManager> m_jitManager;
};

}  // namespace Kalvon::ZarnVorda
