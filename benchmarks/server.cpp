// The server as a program meets it: over the socket of a hub that runs on its own thread. An ordinary request has 2 ms,
// also among 10,000 players, and a new database with its house players 300 ms.

#include "server/server.h"

#include <benchmark/benchmark.h>

#include "platform/services/services.h"
#include "support/json_text.h"
#include "support/run_until.h"
#include "support/temporary_folder.h"

namespace {

// The hub and the services of a Guest are opened with equal options, which is how both come to use
// the same folders.
services::ServiceOptions OptionsIn(const TemporaryFolder& folder) {
  services::ServiceOptions options;
  options.stateFolder = folder.Path() / "state";
  options.profileFolder = folder.Path() / "profile";
  options.dataFolder = DATA_FOLDER;
  options.openBackend = server::OpenBackend;
  return options;
}

// A started player in a database of so many.
struct Guest {
  // Signs in one new account for each player above the 240 of the house: one for 241, and 9,760
  // for 10,000. The entity and the session left at the end belong to the last of them, who then
  // sends the measured requests. The count must be above 240, or nobody is signed in when
  // InitPlayer runs.
  explicit Guest(std::int64_t players) {
    constexpr std::int64_t HousePlayers = 240;
    for (std::int64_t player = HousePlayers; player < players; ++player) {
      entity = Await(own->Accounts().SignInWithCustomId(std::to_string(player), true)).Result().entity;
      Script("GetPlayer", {});
    }
    Script("InitPlayer", Json(R"({"alias": "Guest"})"));
  }

  void Script(const char* name, const base::Value& argument) {
    Check(Await(own->Functions().ExecuteScript(name, argument, false)));
  }
  void Function(const char* name, const base::Value& argument) {
    Check(Await(own->Functions().ExecuteFunction(entity, name, argument, false)));
  }
  // Looks at the start of the text only, so the code has to be the first member of the reply. The
  // exception keeps a failed request from being timed as a fast one.
  static void Check(const services::Outcome<services::Execution>& outcome) {
    if (!outcome.Result().returnText.starts_with(R"({"code":200)")) throw std::runtime_error("The request has failed");
  }

  // Members end in reverse order, so the services and this handle to the hub go before the folder
  // that they work in.
  TemporaryFolder folder;
  std::shared_ptr<services::Hub> hub = services::Hub::Open(OptionsIn(folder)).Result();
  std::unique_ptr<services::Services> own = std::move(services::OpenServices(OptionsIn(folder)).Result());
  services::EntityKey entity;
};

// The request is a template argument, so that each one registers as a benchmark of its own.
// Filling the database happens before the loop and is not timed.
template <void (*request)(Guest&, int)>
void ThereAndBack(benchmark::State& state) {
  Guest guest(state.range());
  int round = 0;
  for (auto _ : state) request(guest, round++);
}

void ReadProfile(Guest& guest, int) { guest.Script("GetPlayer", {}); }
void ReadBadges(Guest& guest, int) { guest.Function("GetBadges", {}); }
void ChangeDeck(Guest& guest, int round) {
  // Rounds 0, 1, 2, 3 choose decks 1, 2, 3, 1, so two requests in a row never name the same deck.
  guest.Script("SetCurrentDeck", base::Value::Map({{"currentDeck", 1 + round % 3}}));
}
void ReadLeaderboard(Guest& guest, int) {
  Await(guest.own->Players().GetLeaderboardAround("SkillRating", "", 40)).Result();
}

void InBothDatabases(benchmark::internal::Benchmark* benchmark) {
  // The fixed count keeps the library from searching for one by running the function repeatedly,
  // which would fill the database anew each time. Real time is needed because the work is done on
  // the hub's thread, not on the one that waits.
  benchmark->Arg(241)->Arg(10'000)->Iterations(2000)->UseRealTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK_TEMPLATE(ThereAndBack, ReadProfile)->Apply(InBothDatabases);
BENCHMARK_TEMPLATE(ThereAndBack, ReadBadges)->Apply(InBothDatabases);
BENCHMARK_TEMPLATE(ThereAndBack, ChangeDeck)->Apply(InBothDatabases);
BENCHMARK_TEMPLATE(ThereAndBack, ReadLeaderboard)->Apply(InBothDatabases);

void NewDatabase(benchmark::State& state) {
  for (auto _ : state) {
    // A fresh folder in each iteration makes the hub start without a database. Making and removing
    // the folder is therefore part of the measured time.
    TemporaryFolder folder;
    benchmark::DoNotOptimize(services::Hub::Open(OptionsIn(folder)).Result());
  }
}
BENCHMARK(NewDatabase)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
