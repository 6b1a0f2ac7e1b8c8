/*
 * Requests leave through Send, which files each handler in m_open under a fresh id, and Poll takes
 * the answers in and calls the handler that belongs to the id. Both go through LinkIfNeeded, which
 * replaces an ended link after failing whatever was still open on the old one. So a request sent
 * over a link ends in an answer or in the NoLink error.
 */
#include "platform/services/hub_connection.h"

#include "platform/base/main_queue.h"

namespace services {
namespace {

// The chat screen knows a lost link by the last words.
ServiceError NoLink() {
  return MakeError(ErrorCode::ConnectionError, "No link to the server: the request received no ack");
}

// Never at once, or a caller who repeats a failed request would hold the frame for ever.
Task<> FailInNextFrame(HubConnection::Handler<Value> handler, ServiceError error) {
  co_await base::MainQueue::NextFrame();
  handler(error);
}

}  // namespace

void HubConnection::Send(Service service, std::string_view operation, Value arguments, Proof proof,
                         Handler<Value> handler) {
  // May raise linked, whose listeners can send their own requests before this one goes out.
  LinkIfNeeded();
  if (m_link.Ended()) return base::Detach(FailInNextFrame(std::move(handler), NoLink()));

  AuthenticationContext shown = proof == Proof::None ? AuthenticationContext{} : context;
  // Also true when the link has just closed itself because the peer is too far behind; the handler
  // then waits in m_open until the next LinkIfNeeded fails it.
  if (m_link.Send(RequestFrame(service, ++m_lastId, operation, std::move(arguments), shown))) {
    m_open.emplace(m_lastId, std::move(handler));
  } else {
    base::Detach(
        FailInNextFrame(std::move(handler), MakeError(ErrorCode::InvalidArguments, "The request is too large")));
  }
}

void HubConnection::Poll() {
  m_link.Flush();
  m_link.Receive();
  while (std::optional<Frame> frame = m_link.Take()) {
    if (frame->kind == FrameKind::Notice) {
      noticeReceived.Raise(*frame);
    } else if (frame->kind == FrameKind::Answer) {
      // Taking the entry out first lets the handler send again or close the connection. An answer
      // with an unknown id is dropped.
      if (auto request = m_open.extract(frame->id)) request.mapped()(frame->Result());
    }
  }
  LinkIfNeeded();
}

void HubConnection::LinkIfNeeded() {
  if (!m_link.Ended()) return;
  Close();
  m_link = m_finder.Connect();
  if (!m_link.Ended()) linked.Raise();
}

void HubConnection::Close() {
  m_link.Close();
  for (auto& [id, handler] : std::exchange(m_open, {})) handler(NoLink());
}

}  // namespace services
