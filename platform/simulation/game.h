#pragma once
// A running match: its frames, its record, and the way in for commands. A session decides when its ticks run.

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "platform/simulation/callbacks.h"
#include "platform/simulation/events.h"
#include "platform/simulation/frame_base.h"
#include "platform/simulation/input.h"
#include "platform/simulation/session_config.h"

namespace simulation {

struct ChecksumFile {
  struct Entry {
    std::int32_t frame;
    std::int64_t checksumAsLong;
  };
  std::vector<std::optional<Entry>> checksums;  // grows by 64 places, filled from the front

  void Add(std::int32_t frame, std::uint64_t checksum);
};

struct RecordedReplay {
  Bytes runtimeConfig;
  SessionConfig sessionConfig;
  std::vector<InputSet> inputHistory;
  std::int32_t length;
};

// The part of the runtime configuration that a session needs; the match reads the rest.
struct RuntimeSettings {
  std::int32_t seed = 0;
  RecordingFlags recording = RecordNone;

  static RuntimeSettings Read(std::span<const std::uint8_t> runtimeConfig);  // throws SimulationError
};

class Game {
 public:
  explicit Game(std::shared_ptr<GameCallbacks> callbacks);
  virtual ~Game();
  Game(const Game&) = delete;
  Game& operator=(const Game&) = delete;

  GameCallbacks& Callbacks() const { return *m_callbacks; }

  // After a connection loss: takes over the record, so that the replay still begins where this device began. To be
  // called before the new session is made.
  void ContinueFrom(const Game& earlier);

  // Each tick takes one of these from each player, in sending order.
  void SendPlayerData(std::int32_t player, Bytes data);
  void SendCommandBytes(std::int32_t player, Bytes command);
  bool HasSendings(std::int32_t player) const;  // that no tick has taken yet

  // The current frame is the state from which the next tick goes on, and may be written between updates. The previous
  // one is a copy from before the last tick of an update.
  std::shared_ptr<FrameBase> CurrentFrameBase() const { return m_frame; }
  std::shared_ptr<FrameBase> VerifiedFrameBase() const { return m_frame; }
  std::shared_ptr<FrameBase> PreviousFrameBase() const { return m_previousFrame; }
  float InterpolationFactor() const { return m_interpolationFactor; }

  std::optional<RecordedReplay> GetRecordedReplay() const;
  const ChecksumFile* GetRecordedChecksums() const;

  // What the game's schema fixes.
  virtual std::int32_t MaxPlayers() const = 0;
  virtual std::size_t InputRecordBytes() const = 0;

  // For the session that runs this game.
  void Configure(Bytes runtimeConfig, const SessionConfig& config);
  void Restore(std::span<const std::uint8_t> frame);  // throws SimulationError
  void StartNew();
  void AcceptSendingsOf(std::span<const std::int32_t> players);
  TickInput TakeInput(std::int32_t player);
  void RunTick(const InputSet& inputs);
  void KeepPreviousFrame();
  void UpdateView(float interpolationFactor);
  std::uint64_t ComputeChecksum();
  std::shared_ptr<const InputStore> Record() const { return m_record; }

 protected:
  virtual std::shared_ptr<FrameBase> CreateFrame() = 0;

 private:
  struct Sending {
    Bytes bytes;
    bool isCommand;
  };
  void Send(std::int32_t player, Sending sending);

  std::shared_ptr<GameCallbacks> m_callbacks;
  Bytes m_runtimeConfig;
  RuntimeSettings m_runtime;
  SessionConfig m_config;

  std::shared_ptr<FrameBase> m_frame, m_previousFrame;
  EventDelivery m_delivery;
  float m_interpolationFactor = 0;

  std::map<std::int32_t, std::deque<Sending>> m_sendings;  // of the players who act from here
  std::shared_ptr<InputStore> m_record;                    // shared with the online protocol, which outlives the game
  ChecksumFile m_checksums;
};

template <class Frame>
class GameOf : public Game {
 public:
  using Game::Game;

  Frame* CurrentFrame() const { return static_cast<Frame*>(CurrentFrameBase().get()); }
  Frame* VerifiedFrame() const { return static_cast<Frame*>(VerifiedFrameBase().get()); }
  Frame* PreviousFrame() const { return static_cast<Frame*>(PreviousFrameBase().get()); }

  template <class C>
  void SendCommand(std::int32_t player, const C& command) {
    SendCommandBytes(player, EncodeCommand<typename Frame::Command>(command));
  }

  std::int32_t MaxPlayers() const override { return Frame::MaxPlayers; }
  std::size_t InputRecordBytes() const override { return EncodeRecord(typename Frame::Input{}).size(); }

 protected:
  std::shared_ptr<FrameBase> CreateFrame() override { return std::make_shared<Frame>(); }
};

}  // namespace simulation
