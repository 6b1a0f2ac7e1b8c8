/*
 * Brings up the developers' tools in two separate ways. On waking, a tool scene named at the
 * program's start is looked up and loaded; on starting, the tool windows are fetched once the
 * debug configuration permits them, and then wait hidden or shown under this object until a match
 * closes them. Two small components link scenes to this: one opens a window at the tap of a
 * button, the other leads from a tool scene into the game.
 */
#include "client/devtools/developer_tools.h"

#include "client/app/core/app_core.h"
#include "client/app/core/client_program.h"
#include "client/app/services/menu_links.h"
#include "client/devtools/debug_config.h"
#include "client/devtools/options_menu.h"
#include "client/ui/sound/sound_manager.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(DeveloperTools, MonoSingleton, m_windowsAddress);

// Only the first start opens a tool scene: after a reset the game is itself again.
void DeveloperTools::OnSingletonAwake() {
  ClientProgram& program = ClientProgram::Get();
  // Reading the name also empties it, which is what makes a later awakening find nothing. An empty
  // or unknown name matches no entry.
  const ToolScene* tool = std::ranges::find(kToolScenes, std::exchange(program.toolScene, {}), &ToolScene::name);
  if (tool == std::end(kToolScenes)) return;
  program.startsByHand = !tool->needsMenu;
  Run(LoadToolScene(*tool));
}

// The tool is taken by value, so it lives in the routine's own frame and the waiting condition can
// refer to it.
Routine DeveloperTools::LoadToolScene(ToolScene tool) {
  co_await engine::Until{[&] { return !tool.needsMenu || ClientProgram::Get().GameInitFinished(); }};
  if (!tool.needsMenu) WWiseManager::Instance()->LoadMenuBank();  // for the buttons
  engine::Scenes::Load(fmt::format("scenes/tools/{}", tool.name),
                       tool.needsMenu ? engine::SceneMode::Additive : engine::SceneMode::Single);
}

Routine DeveloperTools::LoadWindows() {
  co_await engine::Until{[] { return ZarnConfig::Config() != nullptr; }};
  if (!ZarnConfig::Config()->showDebugMenu) co_return;
  const engine::Load<engine::Template> load = engine::Content::Get(m_windowsAddress);
  co_await load.Wait();
  if (!load.Result()) co_return;
  m_windows = engine::Copy(*load.Result()->root, GetObject());
  // Registered only after the windows exist, because CloseAll uses them without a check.
  UnityCore::Instance()->MatchRequested.Add(*this, [this] { CloseAll(); });
  UnityCore::Instance()->BeforeLoadingMatchScene.Add(*this, [this] { CloseAll(); });
}

void DeveloperTools::Open(std::string_view window) {
  if (!m_windows) return;
  // The name must be that of an existing child, since the result is dereferenced at once.
  Object& opened = *m_windows->Child(window);
  if (auto* options = opened.Get<DebugOptionsMenuBaseUI>()) return options->Initialized();
  opened.Child("m_visualRoot")->SetActive(true);
}

void DeveloperTools::CloseAll() {
  for (int i = 0; i < m_windows->ChildCount(); ++i) {
    if (Object* shown = m_windows->Child(i)->Child("m_visualRoot")) shown->SetActive(false);
  }
}

// Beside a button of any scene.
class DeveloperToolButton : public Component {
  FIELDS(DeveloperToolButton, Component, m_window);

  void OnWake() override {
    GetObject().Get<Button>()->clicked.Add(*this, [this] { DeveloperTools::Instance()->Open(m_window); });
  }

  std::string m_window;
};

// The way from a tool scene into the game: it starts, and goes to a page of the menu or carries out an instruction.
class StartsTheGame : public Component {
  FIELDS(StartsTheGame, Component, m_page, m_instruction);

  void OnStart() override {
    // The routine is started before the reset and belongs to no object of this scene, which the
    // reset may take away. It gets copies of both texts for the same reason.
    engine::RunsOnNobody::Run(AtTheMenu(m_page, m_instruction));
    ClientProgram::Get().startsByHand = false;
    base::Detach(UnityCore::ResetGame());
  }

  static Routine AtTheMenu(std::string page, std::string instruction) {
    co_await engine::Until{[] { return ClientProgram::Get().GameInitFinished() && ZarnDeepLink::HasInstance(); }};
    if (!page.empty()) ZarnDeepLink::Instance()->Open(page);
    if (instruction.empty()) co_return;
    co_await SDK::Core::Instance()->GameStateManager()->EnqueueInstructionAwaitExecution(instruction);
  }

  std::string m_page, m_instruction;
};

}  // namespace Kalvon::ZarnVorda
