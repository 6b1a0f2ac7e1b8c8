#pragma once
// What the end of a match leaves for the main menu. It outlives the scenes.

#include "client/app/core/singleton.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {
struct EventDefinition;
struct EventStepDefinition;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

enum class MainMenuTab { Store, Deck, Main, Social, Events };
enum class MenuMode { Default, Event };

// An event, and the step that the player was at.
struct EventInfo {
  EventInfo() = default;
  explicit EventInfo(const SDK::EventDefinition& lastEvent);  // his first open step; without one the first of all

  bool Active() const { return eventDefinition != nullptr; }
  static bool IsStepComplete(std::string_view eventId, int stepIndex);
  bool IsStepComplete() const;  // true without an event
  bool IsStepClaimed() const;
  bool IsEventComplete() const;
  const SDK::EventStepDefinition* GetStepDefinition() const;  // null when there is none

  const SDK::EventDefinition* eventDefinition = nullptr;
  int stepIndex = 0;  // from 0
};

class ZarnInfoHolder : public MonoSingleton<ZarnInfoHolder> {
  DECLARE_FIELDS();

 public:
  ZarnInfoHolder() { m_dontDestroyOnLoad = true; }

  // How the menu opens; decided when its scene has loaded.
  MainMenuTab Tab() const { return m_tab; }
  MenuMode Mode() const { return m_mode; }

  void SetLastEvent(const SDK::EventDefinition& eventDefinition) { SetLastEvent(EventInfo(eventDefinition)); }
  void SetLastEvent(const EventInfo& played);  // the one whose match is played
  const EventInfo& MatchEventInfo() const { return m_matchEventInfo; }
  const EventInfo& MainMenuEventInfo() const { return m_mainMenuEventInfo; }  // the same, once the menu is back

  SDK::ItemCollection EventRewards;  // of the step that was just claimed
  bool ClaimedEventReward = false;
  bool LastMatchWasPlayed = false;
  int LastStadiumIndex = 0;
  int LastObtainedTrophies = 0, LastSkillRate = 0;  // a rise and the rating before it, until Home has shown them
  bool WasInMatch = false;                          // until another scene than the menu loads

 private:
  void OnSingletonAwake() override;
  void OnSceneLoaded(const std::string& scene);
  Routine SpawnTrophies();

  std::string m_mainSceneName = "MainMenu";
  MainMenuTab m_tab = MainMenuTab::Main;
  MenuMode m_mode = MenuMode::Default;
  EventInfo m_matchEventInfo, m_mainMenuEventInfo;
};

}  // namespace Kalvon::ZarnVorda
