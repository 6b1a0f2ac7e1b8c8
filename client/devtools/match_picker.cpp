// A button for each match type whose id holds a text. A tap asks for a match of it.

#include "client/ui/common/views.h"
#include "sdk/commands/match_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {

// Fills a panel with buttons once, at start: GetMatchTypeIds filters the ids in the game data, and
// OnStart makes one copy of m_buttonPrefab for each. A tap looks up the menu state anew and runs
// CommandPlayMatch with the button's id. The cancel button hides m_visualRoot.
class TutorialDebugUI : public Component {
  FIELDS(TutorialDebugUI, Component, m_visualRoot, m_buttonPrefab, m_idContains, m_buttonsParent, m_cancelButton);

  void OnStart() override {
    OnTap(m_cancelButton, *this, [this] { m_visualRoot->SetActive(false); });
    for (const std::string& id : GetMatchTypeIds()) {
      Button& button = *engine::Copy(*m_buttonPrefab->root, m_buttonsParent).Get<Button>();
      button.GetLabel()->text = id;
      // The id is captured by copy, because the list it comes from is gone before a tap.
      button.clicked.Add(*this, [id] {
        auto* menu = SDK::Core::Instance()->GameStateManager()->GetState<SDK::MenuState>();
        if (menu) menu->Command<SDK::CommandPlayMatch>().Execute(id);
      });
    }
  }

  std::vector<std::string> GetMatchTypeIds() const {
    std::vector<std::string> ids;
    for (const SDK::MatchSetup& setup : SDK::Core::Instance()->GameData()->matches.GetAllTypes()) {
      // An empty m_idContains lets each id through, since find then returns 0.
      if (setup.id.find(m_idContains) != std::string::npos) ids.push_back(setup.id);
    }
    return ids;
  }

  Ref<Object> m_visualRoot, m_buttonsParent;
  engine::Asset<engine::Template> m_buttonPrefab;
  std::string m_idContains;
  Ref<Button> m_cancelButton;
};

}  // namespace Kalvon::ZarnVorda
