#pragma once
// Frames over a stream socket. Nothing here waits unless it is told to. A link ends with its peer or with a malformed
// frame; what arrived before can still be taken.

#include <deque>

#include "platform/base/descriptor.h"
#include "platform/services/wire.h"

namespace services {

class Link {
 public:
  Link() = default;  // one that has ended
  explicit Link(base::Descriptor socket, int latencyMs = 0, bool awaitsAnswers = false)
      : m_socket(std::move(socket)), m_latencyMs(latencyMs), m_awaitsAnswers(awaitsAnswers) {}

  bool Send(const Frame& frame);  // false: it is beyond the limits of a frame, and the link goes on without it
  void Flush();                   // writes as much as the socket takes
  void Receive();                 // reads what is there; if it awaits answers, all that are due
  std::optional<Frame> Take();
  void PutBack(Frame frame);                                // to be taken again, before all others
  bool HasReceived() const { return !m_received.empty(); }  // what can be taken, now or when it is due

  void Close();  // at once: what has not been taken or written is dropped
  bool Ended() const { return !m_socket && m_received.empty(); }
  std::int64_t LastTaken() const { return m_lastTaken; }  // the SteadyNow of the last frame; 0: none has come yet

  std::size_t UnfinishedBytes() const { return m_input.size(); }  // of a frame that has not come whole yet

  int Socket() const { return m_socket.Number(); }
  bool WantsToWrite() const { return !m_unsent.empty(); }

 private:
  template <class T>
  struct Delayed {
    std::int64_t due;
    T content;
  };

  void ReadInput();
  void DecodeInput();

  base::Descriptor m_socket;
  int m_latencyMs = 0;  // each way; for tests
  bool m_awaitsAnswers = false;
  int m_answersDue = 0;
  std::deque<Delayed<std::string>> m_unsent;
  std::size_t m_unsentBytes = 0;
  std::size_t m_writtenOfFirst = 0;
  std::string m_input;  // the beginning of a frame
  std::deque<Delayed<Frame>> m_received;
  std::int64_t m_lastTaken = 0;
};

}  // namespace services
