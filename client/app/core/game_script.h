#pragma once
// A script that also knows the game's own words.

#include "platform/engine/drive/script.h"

namespace Kalvon::ZarnVorda {

class GameScript : public engine::Script {
 public:
  static constexpr std::string_view kOwnUsage =
      R"(      do INSTRUCTION       runs a text command, as the console does: "do playmatch localTraining"
      play THING [SECONDS] as until, and drags meanwhile each card that can be paid for onto the field
      follow               does what the coach asks until the running match is over
      unpack               taps through the rewards of the chest that opens
      menu                 waits until the main menu takes taps; a script begins at the first frame
      popups off|on        holds back the popups that come by themselves (login bonus, season, banner), or lets them come
      say TEXT             prints the text: whoever feeds the script learns how far it has come
)";

  GameScript(engine::Driver& driver, std::ostream& out);
};

// All give the driver its frames, and throw when they wait in vain.
void AwaitMainMenu(engine::Driver& driver);
void EmptyTheChest(engine::Driver& driver);  // from the request for it to the last of its rewards
void RunInstruction(engine::Driver& driver, std::string instruction);

}  // namespace Kalvon::ZarnVorda
