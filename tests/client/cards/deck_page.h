#pragma once
// The established player on the deck page. Of his offense, Finch can be upgraded and Ashdown is at his highest level.

#include "client/screens/cards/deck_builder.h"
#include "client/started_client.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/persistent_data_tools.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

inline constexpr char kFinch[] = "c910009", kCragmoor[] = "c910010", kAshdown[] = "c910015";  // in deck 1
inline constexpr char kSwiftwater[] = "c910011", kBrightwell[] = "c910012";                   // beside it
inline constexpr char kThrace[] = "c910013";                                                  // not found yet

using CardIds = std::vector<std::string>;

inline CardIds IdsOf(const ManageDeckUI::Cells& cells) {
  CardIds ids;
  for (const auto& cell : cells) ids.push_back(cell->CurrentCard()->CardName());
  return ids;
}

class DeckPage : public testing::Test {
 protected:
  DeckPage() { game.Play("tap tab_button_deck\nwait 0.6"); }

  static ZarnManageDeckUI& Page() { return *ZarnManageDeckUI::Instance(); }
  void TapCard(const std::string& id) { game.Play("tap SelectableItem_" + id + "\nwait 0.3"); }
  int SlotOf(const std::string& id) { return game.User().CurrentDeck().GetCardSlot(id); }
  int LevelOf(const std::string& id) { return game.User().CardCollection().GetCardStatus(id)->level; }

  static bool IsRequest(const services::Request& request, std::string_view name) {
    return request.operation.starts_with("Execute") && request.arguments["name"].As<std::string>() == name;
  }

  // In the profile on the device only.
  void Give(const std::string& id, int copies) {
    base::Detach(game.User().ExecuteUserAction(
        [=](auto& data) { SDK::PersistentDataTools::ModifyCardCount(data, id, copies); }));
    game.Wait(0.1);
  }

  StartedClient game;
};

}  // namespace Kalvon::ZarnVorda
