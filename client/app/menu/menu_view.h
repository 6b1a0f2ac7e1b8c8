#pragma once
// Joins the controls of the main menu to the commands of the menu state. It lives as long as that state, which may be
// older or younger than the menu's scene.

#include "client/engine.h"

namespace Kalvon::SDK {
class MenuState;
}

namespace Kalvon::ZarnVorda {

class UIManager;

class DeckManagementView : public base::Lifetime {
 public:
  explicit DeckManagementView(SDK::MenuState& state);
  ~DeckManagementView() { EndLifetime(); }

  static inline Event<int /*current*/, int /*previous*/> OnLevelUp;

 private:
  struct Bindings : base::Lifetime {};

  void Tick();
  void Init(UIManager& menu);
  void OnExit();

  void UpdateContent();
  void UpdateNotifications();
  void ShowCommunityHub();
  void ShopTab();
  void ShopGold();
  void FillPagesBeside();
  Task<> UpdateSegmentsAndStores();

  void PlayMatchOnline();
  void PlayMatchLocal();
  Task<> PressPlay(std::string matchTypeID, std::string accessType);
  Task<> PlayMatch(std::string matchTypeID);

  SDK::MenuState& m_state;
  Ref<UIManager> m_menu;
  std::optional<Bindings> m_bindings;  // the owner of all handlers
  bool m_lockPlayMatch = false, m_updatingStores = false;
};

}  // namespace Kalvon::ZarnVorda
