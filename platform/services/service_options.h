#pragma once
// Where the services keep their files, and what the program lends them.

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "platform/services/common.h"

namespace services {

class Hub;
class IBackend;
class IHubLinks;

// One small dialog, with a text field when there is a proposal. None: the player has cancelled.
using Ask = std::function<Task<std::optional<std::string>>(std::string title, std::string text, std::string proposal)>;

struct ServiceOptions {
  std::filesystem::path stateFolder;    // shared by all profiles of this user
  std::filesystem::path profileFolder;  // this player's own files
  std::filesystem::path dataFolder;     // read only
  std::string version;  // while a program of another one runs, this one is turned away; empty fits every other
  std::filesystem::path newPlayerFile;  // empty: profiles/new_player.json in the data folder

  // Makes the server when this program comes to run the hub. Without it the program can only join another one's hub.
  std::function<std::unique_ptr<IBackend>(const ServiceOptions&, IHubLinks&)> openBackend;
  // Brings somebody of the house to a player who waits alone in that queue: a bot of the game data whose trophies are
  // close to his. False when nobody will come before this program has been started anew. May be empty; for the main
  // thread only.
  std::function<bool(const std::string& queue, const base::Value& bot)> startHouseBot;
  Ask ask;  // without it every proposal is taken

  // For tests.
  std::shared_ptr<Hub> hub;   // use this one: two players in one test
  bool manual = false;        // no threads: the hub works inside MainQueue::Run
  bool awaitAnswers = false;  // no frame goes on before another program's server has answered: it does so in real time
  int latencyMs = 0;          // each way
};

}  // namespace services
