/*
 * Moves frames through two queues: Send encodes into m_unsent, which Flush writes out, and Receive
 * decodes the input into m_received, from which Take serves the caller. Each entry carries the
 * time from which it may move on. The end of the socket is noticed while reading and leaves
 * m_received alone, whereas Close empties everything.
 */
#include "platform/services/link.h"

#include <poll.h>
#include <sys/socket.h>

#include <cerrno>

#include "platform/base/clock.h"

namespace services {
namespace {

constexpr std::size_t kMostUnsentBytes = 2 * kMostFrameBytes;  // a peer that is so far behind does not read at all
constexpr int kMostReadsInARow = 8;                            // so that a peer who never stops starves nobody

}  // namespace

bool Link::Send(const Frame& frame) {
  std::optional<std::string> bytes = EncodeFrame(frame);
  if (!bytes) return false;
  // Checked before the new frame is added, so the queue can pass the limit by one frame. Close
  // also empties m_socket, and the frame is then dropped with true, because false is kept for
  // frames that cannot be encoded.
  if (m_unsentBytes > kMostUnsentBytes) Close();
  if (!m_socket) return true;
  m_answersDue += frame.kind == FrameKind::Request;
  m_unsentBytes += bytes->size();
  m_unsent.push_back({base::SteadyNow() + m_latencyMs, std::move(*bytes)});
  Flush();
  return true;
}

void Link::Flush() {
  while (!m_unsent.empty() && m_unsent.front().due <= base::SteadyNow()) {
    // If the socket takes 60 of 100 bytes, the frame stays in front with m_writtenOfFirst at 60,
    // and the next round offers the last 40.
    std::string_view rest = std::string_view(m_unsent.front().content).substr(m_writtenOfFirst);
    ssize_t count = send(Socket(), rest.data(), rest.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
    if (count < 0) shutdown(Socket(), SHUT_RDWR);  // Receive finds the end, behind what the peer has still sent

    // After a failure the rest counts as written, so that the loop goes on and clears what is due.
    std::size_t done = count < 0 ? rest.size() : static_cast<std::size_t>(count);
    m_unsentBytes -= done;
    m_writtenOfFirst += done;
    if (done == rest.size()) {
      m_unsent.pop_front();
      m_writtenOfFirst = 0;
    }
  }
}

void Link::Receive() {
  ReadInput();
  // Requests may still be unsent, and the peer cannot answer those: so the loop writes as well as
  // reads. There is no time limit; only the last answer or the end of the socket stops it.
  while (m_awaitsAnswers && m_answersDue > 0 && m_socket) {
    pollfd socket{Socket(), static_cast<short>(WantsToWrite() ? POLLIN | POLLOUT : POLLIN), 0};
    poll(&socket, 1, -1);
    Flush();
    ReadInput();
  }
}

void Link::ReadInput() {
  char buffer[64 * 1024];
  // At most 8 reads of 64 KiB, 512 KiB in one call; the rest stays in the socket for the next one.
  for (int reads = 0; m_socket && reads < kMostReadsInARow; ++reads) {
    ssize_t count = recv(Socket(), buffer, sizeof buffer, MSG_DONTWAIT);
    if (count > 0) {
      m_input.append(buffer, static_cast<std::size_t>(count));
      DecodeInput();
    } else if (count < 0 && (errno == EAGAIN || errno == EINTR)) {
      return;
    } else {
      m_socket.Close();
    }
  }
}

void Link::DecodeInput() {
  std::string_view rest = m_input;
  Frame frame;
  Decoded decoded;
  while ((decoded = DecodeFrame(rest, frame)) == Decoded::Frame) {
    m_answersDue -= frame.kind == FrameKind::Answer;
    m_received.push_back({base::SteadyNow() + m_latencyMs, std::move(frame)});
  }
  if (decoded == Decoded::Malformed) m_socket.Close();
  // The view points into m_input, so the remainder is copied before the old buffer goes.
  if (rest.size() < m_input.size()) std::string(rest).swap(m_input);  // so that a large frame leaves no memory behind
}

// A due time of 0 has long passed, so the next Take gets this frame whatever the latency.
void Link::PutBack(Frame frame) { m_received.push_front({0, std::move(frame)}); }

std::optional<Frame> Link::Take() {
  if (m_received.empty() || m_received.front().due > base::SteadyNow()) return std::nullopt;
  Frame frame = std::move(m_received.front().content);
  m_received.pop_front();
  m_lastTaken = base::SteadyNow();
  return frame;
}

// Replaces the settings too: latency, waiting for answers and LastTaken are back at their
// defaults.
void Link::Close() { *this = Link(); }

}  // namespace services
