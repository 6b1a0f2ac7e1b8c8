/*
 * Holds the state of one match and carries out its ticks for the session that runs it. Configure
 * has to come first: it stores the player count that Restore checks and StartNew uses, and makes
 * the record that RunTick writes to. Restore or StartNew then supplies the frame. For each tick,
 * TakeInput joins what the callbacks poll for a player with his oldest queued sending, and RunTick
 * simulates the finished set and records it.
 */
#include "platform/simulation/game.h"

#include <fmt/core.h>

#include "platform/simulation/log.h"

namespace simulation {

void ChecksumFile::Add(std::int32_t frame, std::uint64_t checksum) {
  // Finds the first empty place by walking from the front. With 64 full places the next entry
  // grows the list to 128 and lands at index 64.
  auto place = std::ranges::find(checksums, false, &std::optional<Entry>::has_value);
  if (place == checksums.end()) {
    std::size_t used = checksums.size();
    checksums.resize(used + 64);
    // Taken anew, because the resize may have moved the elements and left the old iterator
    // invalid.
    place = checksums.begin() + used;
  }
  *place = Entry{frame, static_cast<std::int64_t>(checksum)};
}

RuntimeSettings RuntimeSettings::Read(std::span<const std::uint8_t> runtimeConfig) {
  RuntimeSettings settings;
  // Read only to move the stream on to the recording flags, which come after them.
  std::optional<std::string> map, simulationConfig;
  BitStream stream = BitStream::ForReading(runtimeConfig);
  stream.Serialize(settings.seed);
  stream.Serialize(map);
  stream.Serialize(simulationConfig);
  stream.Serialize(settings.recording);
  if (stream.Failed()) throw SimulationError("the runtime configuration cannot be read");
  return settings;
}

Game::Game(std::shared_ptr<GameCallbacks> callbacks) : m_callbacks(std::move(callbacks)) {}
Game::~Game() = default;

void Game::ContinueFrom(const Game& earlier) {
  // A copy, so that new ticks do not change the earlier game's record. Configure makes a store
  // only where there is none and so keeps this one.
  if (earlier.m_record) m_record = std::make_shared<InputStore>(*earlier.m_record);
  m_checksums = earlier.m_checksums;
}

void Game::SendPlayerData(std::int32_t player, Bytes data) { Send(player, {std::move(data), false}); }
void Game::SendCommandBytes(std::int32_t player, Bytes command) { Send(player, {std::move(command), true}); }

bool Game::HasSendings(std::int32_t player) const {
  auto sendings = m_sendings.find(player);
  return sendings != m_sendings.end() && !sendings->second.empty();
}

void Game::Send(std::int32_t player, Sending sending) {
  // Looked up with find, since having an entry at all is what marks a player as accepted;
  // operator[] would create one.
  auto sendings = m_sendings.find(player);
  if (sendings == m_sendings.end()) return;  // nobody acts for him from here: a replay, or the other device's player
  // A sending of exactly 8192 bytes still passes. SerializeInput holds messages to the same limit,
  // so a longer one would fail there.
  if (sending.bytes.size() > MaxRpcBytes) {
    SessionLog().Error(fmt::format("player {} sends {} bytes, more than a tick takes", player, sending.bytes.size()));
    return;
  }
  sendings->second.push_back(std::move(sending));
}

std::optional<RecordedReplay> Game::GetRecordedReplay() const {
  // Only Configure sets the recording flags, and it also sees to the record, so m_record exists
  // once this test has passed.
  if (!(m_runtime.recording & RecordInput) || !m_frame) return std::nullopt;
  std::int32_t length = m_frame->Number();
  return RecordedReplay{m_runtimeConfig, m_config, m_record->ExportToList(length), length};
}

const ChecksumFile* Game::GetRecordedChecksums() const {
  return m_runtime.recording & RecordChecksums ? &m_checksums : nullptr;
}

void Game::Configure(Bytes runtimeConfig, const SessionConfig& config) {
  // Read before the move empties the bytes. If it throws, the earlier settings are still in place.
  m_runtime = RuntimeSettings::Read(runtimeConfig);
  m_runtimeConfig = std::move(runtimeConfig);
  m_config = config;
  if (!m_record) m_record = std::make_shared<InputStore>(config.playerCount);
}

void Game::Restore(std::span<const std::uint8_t> bytes) {
  // Built aside and put in place last, so a refused frame leaves the current one as it was.
  std::shared_ptr<FrameBase> frame = CreateFrame();
  if (const char* refusal = frame->TryRead(bytes)) throw SimulationError(fmt::format("Frame refused: {}", refusal));
  if (frame->PlayerCount() != m_config.playerCount) {
    throw SimulationError(
        fmt::format("the initial frame has {} players instead of {}", frame->PlayerCount(), m_config.playerCount));
  }
  frame->Mark(frame->Number(), true);
  m_frame = std::move(frame);
}

void Game::StartNew() {
  m_frame = CreateFrame();
  m_frame->Start(m_runtime.seed, m_config.updateFPS, m_config.playerCount);
}

void Game::AcceptSendingsOf(std::span<const std::int32_t> players) {
  // The lookup itself creates the empty queue; a queue that is already there keeps its sendings.
  for (std::int32_t player : players) m_sendings[player];
}

// Takes at most one sending, so three queued ones need three ticks. The tick and player index of
// the result stay 0 here, and RunTick needs the real index.
TickInput Game::TakeInput(std::int32_t player) {
  PolledInput polled = m_callbacks->Poll(*this, player);
  TickInput input;
  // The command bit may come only from the queue. Polled flags of 9 become 1, and go back to 9
  // only if a command is taken below.
  input.flags = polled.flags & ~CommandInput;
  if (!polled.data.empty()) input.dataArray = std::move(polled.data);

  auto sendings = m_sendings.find(player);
  if (sendings != m_sendings.end() && !sendings->second.empty()) {
    Sending& oldest = sendings->second.front();
    input.rpc = std::move(oldest.bytes);
    if (oldest.isCommand) input.flags |= CommandInput;
    // Last, because `oldest` refers into the queue.
    sendings->second.pop_front();
  }
  return input;
}

// Every place of the set must hold an input. Handlers of OnSimulateFinished run before this tick's
// inputs are in the record.
void Game::RunTick(const InputSet& inputs) {
  m_frame->Mark(inputs.tick, true);
  m_frame->Simulate(inputs);
  m_delivery.Deliver(*m_frame, *this);
  m_callbacks->Invoke(m_callbacks->OnSimulateFinished, *this, *m_frame);
  for (const std::optional<TickInput>& input : inputs.inputs) {
    m_record->OnInputConfirmed(inputs.tick, input->playerIndex, input->rpc, input->dataArray, input->flags);
    m_callbacks->Invoke(m_callbacks->OnInputConfirmed, *this, inputs.tick, input->playerIndex, input->rpc,
                        input->dataArray, input->flags);
  }
}

void Game::KeepPreviousFrame() {
  // One frame is made at first use and then overwritten by each later copy.
  if (!m_previousFrame) m_previousFrame = CreateFrame();
  m_previousFrame->CopyFrom(*m_frame);
}

void Game::UpdateView(float interpolationFactor) {
  // Stored first, so that handlers can already ask for the new factor.
  m_interpolationFactor = interpolationFactor;
  m_callbacks->Invoke(m_callbacks->OnUpdateView, *this);
}

std::uint64_t Game::ComputeChecksum() {
  std::uint64_t checksum = m_frame->Checksum();
  // Added whatever the recording flags say; they only decide whether GetRecordedChecksums gives
  // the list out.
  m_checksums.Add(m_frame->Number(), checksum);
  m_callbacks->Invoke(m_callbacks->OnChecksumComputed, *this, m_frame->Number(), checksum);
  return checksum;
}

}  // namespace simulation
