#pragma once
// Where the developers' tools come from. A player's game loads none of them.
//
//   windows       screens/dev/Tools, once the debug configuration allows its menu; opened from the settings
//   tool scenes   scenes/tools/NAME, by "game --tool NAME"

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

struct ToolScene {
  std::string_view name, purpose;
  bool needsMenu;  // it comes over the main menu; the others come in place of the game
};

inline constexpr ToolScene kToolScenes[] = {
    {"AnimationViewer", "plays the units' animations", false},
    {"CardPrinter", "writes every card's face as a picture", true},
    {"CardCapture", "writes every card's popup as a picture", true},
    {"Slides", "shows the mock-ups, then the game", false},
};

class DeveloperTools : public MonoSingleton<DeveloperTools> {
  DECLARE_FIELDS();

 public:
  void Open(std::string_view window);  // a child of screens/dev/Tools

 private:
  void OnSingletonAwake() override;
  void OnStart() override { Run(LoadWindows()); }
  Routine LoadWindows();
  Routine LoadToolScene(ToolScene tool);
  void CloseAll();

  engine::ContentRef<engine::Template> m_windowsAddress;
  Ref<Object> m_windows;
};

}  // namespace Kalvon::ZarnVorda
