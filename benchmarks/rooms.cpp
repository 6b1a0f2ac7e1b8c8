/*
 * Measures how long a room event takes from one player to another. Two players, each with services
 * and a client of its own, are opened on the same options and meet in the room "match".
 * Constructing a player services its client until it is in the room, so both have joined before
 * timing starts. Each iteration then raises one event on the host and services both clients until
 * the guest's count has caught up.
 */
#include "platform/services/rooms.h"

#include <benchmark/benchmark.h>

#include <thread>

#include "platform/services/plain_backend.h"
#include "platform/services/services.h"
#include "support/temporary_folder.h"

namespace {

using namespace services;

struct Player : IRoomListener {
  Player(const ServiceOptions& options, const std::string& user)
      : services(std::move(OpenServices(options).Result())), client(services->CreateRoomClient()) {
    // The listener must be there before the connection: OnConnectedToMaster is what asks for the
    // room, and without it the loop below would not end.
    client->AddListener(this);
    client->SetIdentity({"", "1", user, user, "token-" + user});
    client->ConnectToRegion("us");
    while (!client->InRoom()) client->Service();
  }
  void OnConnectedToMaster() override { client->JoinOrCreateRoom("match", 2, {}); }
  void OnEvent(std::uint8_t, std::span<const std::uint8_t>, std::int32_t) override { ++events; }

  // Declared before the client, which is made from it and is destroyed first.
  std::unique_ptr<Services> services;
  std::unique_ptr<IRoomClient> client;
  int events = 0;
};

// From RaiseEvent of one player through the hub's thread and its socket to OnEvent of the other.
void RelayEvent(benchmark::State& state) {
  TemporaryFolder folder;
  ServiceOptions options;
  options.stateFolder = folder.Path();
  options.openBackend = PlainBackend::Open;
  Player host(options, "A"), guest(options, "B");

  const std::vector<std::uint8_t> content(static_cast<std::size_t>(state.range(0)));
  // The count is the total expected so far: after the third event the wait ends once the guest has
  // seen 3.
  for (int sent = 1; [[maybe_unused]] auto _ : state) {
    host.client->RaiseEvent(100, content, {});
    do {
      std::this_thread::yield();
      host.client->Service();
      guest.client->Service();
    } while (guest.events < sent);
    ++sent;
  }
}
BENCHMARK(RelayEvent)->Arg(64)->Arg(16 << 10)->UseRealTime()->Unit(benchmark::kMicrosecond);

}  // namespace
