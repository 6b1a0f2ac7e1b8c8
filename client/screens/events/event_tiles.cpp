/*
 * Fills small event pieces with text and connects a button to its match. SetEventData stores the
 * click subscription in the item, and a click goes to PlayEventMatch, which needs the menu state
 * to run the play command. EventAssetsSet passes its one template reference to the loader of its
 * base class.
 */
#include "client/screens/events/event_tiles.h"

#include "sdk/analytics/analytics.h"
#include "sdk/commands/match_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/gamedata/events.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnEventItem, Component, m_playButton, m_background, m_eventName, m_eventDescription);

void ZarnEventItem::SetEventData(const SDK::EventDefinition& event, const std::string& matchTypeId) {
  m_eventName->text = event.name;
  m_eventDescription->text = event.description;
  // The id is captured by value, since the caller's string may be gone when the button is clicked.
  m_playEventAction = m_playButton->clicked.Add([matchTypeId] { PlayEventMatch(matchTypeId); });
}

void ZarnEventItem::PlayEventMatch(const std::string& matchTypeId) {
  const SDK::MenuState* menu = SDK::RunningCore().GameStateManager()->GetState<SDK::MenuState>();
  // Outside the menu nothing is played and no navigation event is sent.
  if (!menu) return;
  menu->Command<SDK::CommandPlayMatch>().Execute(matchTypeId);
  SDK::Analytics::SendMenuNavEvent("event_button", "play_scene");
}

DEFINE_FIELDS(ZarnEventsInstruction, Component, m_title, m_message);

void ZarnEventsInstruction::Initialize(std::string title, std::string message) {
  m_title->text = std::move(title);
  m_message->text = std::move(message);
}

DEFINE_FIELDS(EventAssetsSet, AssetsSet, m_prefab);

AssetsSet::Loader<engine::Template> EventAssetsSet::LoadPrefab(const base::Lifetime& holder,
                                                               OnAsset<engine::Template> onComplete) {
  return LoadAsset(holder, m_prefab, std::move(onComplete));
}

}  // namespace Kalvon::ZarnVorda
