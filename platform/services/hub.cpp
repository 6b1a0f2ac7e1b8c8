#include "platform/services/hub.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <map>
#include <thread>

#include "platform/base/clock.h"
#include "platform/base/date_time.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/services/link.h"
#include "platform/services/room_server.h"
#include "platform/services/slow_work.h"
#include "platform/services/state_folder.h"

namespace services {
namespace {

using base::Descriptor;
using base::Logger;
using Clock = std::chrono::steady_clock;  // a player waits for the end in real time, whatever a test's clock shows

constexpr std::size_t kMostLinks = 256;  // well below the descriptors that a process may have
constexpr std::size_t kMostUnfinishedBytes = 2 * kMostFrameBytes;
constexpr int kPauseMs = 20;  // before a request is made again whose answer takes the server long
constexpr Clock::duration kLongestEnd = std::chrono::seconds(1);

class RunningHub final : public Hub, public base::Lifetime, private IHubLinks, private RoomServer::Host {
 public:
  RunningHub(Descriptor lock, Descriptor listener) : m_lock(std::move(lock)), m_listener(std::move(listener)) {}

  // The links end last: whoever notices it finds the lock free and the database closed.
  ~RunningHub() override {
    EndLifetime();
    m_end = Clock::now() + kLongestEnd;
    eventfd_write(m_alarm.Number(), 1);
    if (m_thread.joinable()) m_thread.join();
    m_listener.Close();
    if (m_backend) {
      WorkOff();  // what was sent before the end still counts, as far as there is time for it
      for (const auto& [id, link] : m_links) Guarded([&] { m_backend->LinkClosed(id); });
    }
    m_backend.reset();
    m_lock.Close();
  }

  // Gives the reason why there is no server; empty: there is one.
  std::string Start(ServiceOptions options) {
    if (options.newPlayerFile.empty()) options.newPlayerFile = options.dataFolder / "profiles/new_player.json";
    m_options = std::move(options);
    try {
      m_backend = m_options.openBackend(m_options, *this);
    } catch (const std::exception& failure) {
      Logger::LogException(std::current_exception(), "The server cannot be started");
      return failure.what();
    }
    if (m_options.manual) {
      base::Detach(WorkInEveryFrame());
    } else {
      m_thread = std::thread([this] { WorkUntilStopped(); });
    }
    return {};
  }

  Descriptor Connect() override {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return {};
    Interrupt([&] { m_links.emplace(++m_lastLink, Descriptor(ends[0])); });
    return Descriptor(ends[1]);
  }

  std::vector<std::string> UsersInRooms() override {
    std::lock_guard lock(m_mutex);
    return m_rooms.UsersInRooms();
  }

  void CutLinks(const std::string& accountId) override {
    Interrupt([&] {
      for (LinkId link : m_backend->LinksOf(accountId)) Close(link);
      for (LinkId link : m_rooms.LinksOf(accountId)) Close(link);
    });
  }

  void WithBackend(const std::function<void(IBackend&)>& action) override {
    Interrupt([&] { action(*m_backend); });
  }

 private:
  // From another thread than the hub's, which then looks again at what there is to do.
  void Interrupt(const std::function<void()>& action) {
    std::lock_guard lock(m_mutex);
    eventfd_write(m_alarm.Number(), 1);
    action();
  }

  static void Guarded(const std::function<void()>& action) {
    try {
      action();
    } catch (...) {
      Logger::LogException(std::current_exception(), "The server failed");
    }
  }

  Task<> WorkInEveryFrame() {
    while (true) {
      co_await base::MainQueue::NextFrame();
      WorkOff();
    }
  }

  void WorkUntilStopped() {
    while (Work(SleepTime())) {
    }
  }

  // All that has come, but not what a peer who never stops will still send.
  void WorkOff() {
    constexpr int MostRounds = 10'000;
    for (int round = 0; round == 0 || (m_isBehind && round < MostRounds && !IsOverdue()); ++round) Work(0);
  }

  bool IsOverdue() const { return Clock::now() >= m_end.load(); }

  int SleepTime() const {
    if (m_isBehind) return 0;
    if (m_isWaiting) return kPauseMs;
    return m_due ? static_cast<int>(std::clamp<std::int64_t>(*m_due - base::SteadyNow(), 0, base::HourMs)) : -1;
  }

  // Sleeps until something happens and deals with it. False: the hub is stopping.
  bool Work(int mostSleepMs) {
    std::unique_lock lock(m_mutex);
    std::vector<pollfd> watched = {{m_alarm.Number(), POLLIN, 0}, {m_listener.Number(), POLLIN, 0}};
    for (const auto& [id, link] : m_links) {
      watched.push_back({link.Socket(), static_cast<short>(POLLIN | (link.WantsToWrite() ? POLLOUT : 0)), 0});
    }
    lock.unlock();
    poll(watched.data(), watched.size(), mostSleepMs);
    lock.lock();

    eventfd_t alarms = 0;
    if (watched[0].revents) eventfd_read(m_alarm.Number(), &alarms);
    // Links come and go only below: so they still stand in the order in which they were watched, and those that this
    // program has made meanwhile at the end.
    std::size_t place = 2;
    m_isBehind = false;
    m_isWaiting = false;
    for (auto& [id, link] : m_links) {
      if (IsOverdue()) break;
      const bool isAsking = place >= watched.size() || watched[place].revents || link.HasReceived();
      const bool hasToWait = isAsking && !Serve(id, link);
      m_isWaiting |= hasToWait;
      m_isBehind |= !hasToWait && link.HasReceived();
      ++place;
    }
    BoundUnfinishedFrames();
    if (watched[1].revents) Accept();
    m_due.reset();
    do {
      RemoveEndedLinks();
      Guarded([&] { m_due = m_backend->DoDueWork(); });
    } while (FirstEndedLink() != m_links.end());
    return m_end.load() == Clock::time_point::max();
  }

  // When the places run out, a newcomer gets that of the link which has never asked for anything, or not for the
  // longest time. A program whose link ends that way simply makes another one.
  void Accept() {
    while (Descriptor socket{accept4(m_listener.Number(), nullptr, nullptr, SOCK_CLOEXEC)}) {
      if (m_links.size() >= kMostLinks) {
        auto lastTaken = [](const auto& entry) { return entry.second.LastTaken(); };
        std::ranges::min_element(m_links, {}, lastTaken)->second.Close();
        RemoveEndedLinks();
      }
      m_links.emplace(++m_lastLink, std::move(socket));
      m_isBehind = true;
    }
  }

  // Whoever begins frames on many links and ends none does not fill the memory of the program that serves him.
  void BoundUnfinishedFrames() {
    std::size_t all = 0;
    for (const auto& [id, link] : m_links) all += link.UnfinishedBytes();
    while (all > kMostUnfinishedBytes) {
      auto unfinished = [](const auto& entry) { return entry.second.UnfinishedBytes(); };
      auto largest = std::ranges::max_element(m_links, {}, unfinished);
      all -= unfinished(*largest);
      largest->second.Close();
    }
  }

  // One request, then it is the next one's turn: a peer who never stops holds nobody up. False: the answer is not there
  // yet.
  bool Serve(LinkId id, Link& link) {
    link.Flush();
    if (!link.HasReceived()) link.Receive();
    std::optional<Frame> request = link.Take();
    if (!request) return true;
    try {
      if (request->kind != FrameKind::Request) {
        link.Close();
      } else if (!link.Send(AnswerFrame(*request, Answer(id, *request)))) {
        link.Send(AnswerFrame(*request, MakeError(ErrorCode::InternalError, "The answer is too large")));
      }
      return true;
    } catch (const NotYet&) {
      link.PutBack(std::move(*request));
      return false;
    }
  }

  Outcome<Value> Answer(LinkId link, const Frame& request) {
    try {
      if (request.service == Service::Rooms) return m_rooms.Serve(link, request);
      return m_backend->Serve(
          {link, request.service, std::string(request.Operation()), request.Arguments(), request.Context()});
    } catch (const NotYet&) {
      throw;
    } catch (...) {
      Logger::LogException(std::current_exception(), "The server failed in a request");
      return MakeError(ErrorCode::InternalError, "Internal error");
    }
  }

  std::map<LinkId, Link>::iterator FirstEndedLink() {
    return std::ranges::find_if(m_links, [](const auto& entry) { return entry.second.Ended(); });
  }

  void RemoveEndedLinks() {
    for (auto ended = FirstEndedLink(); ended != m_links.end(); ended = FirstEndedLink()) {
      LinkId id = ended->first;
      m_links.erase(ended);
      m_rooms.LinkClosed(id);
      Guarded([&] { m_backend->LinkClosed(id); });
    }
  }

  void Notify(LinkId link, Service service, std::string_view operation, const Value& arguments) override {
    Send(link, NoticeFrame(service, operation, arguments));
  }

  // A peer that would miss a notice has to know: its link ends.
  void Send(LinkId link, const Frame& notice) override {
    auto found = m_links.find(link);
    if (found != m_links.end() && !found->second.Send(notice)) found->second.Close();
  }

  void Close(LinkId link) override {
    if (auto found = m_links.find(link); found != m_links.end()) found->second.Close();
  }

  std::optional<std::string> OwnerOfToken(const std::string& token) override {
    return m_backend->OwnerOfRealtimeToken(token);
  }

  std::mutex m_mutex;  // held by the hub's thread except while it sleeps
  std::map<LinkId, Link> m_links;
  LinkId m_lastLink = 0;
  Descriptor m_lock;
  Descriptor m_listener;
  Descriptor m_alarm{eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)};
  ServiceOptions m_options;
  std::unique_ptr<IBackend> m_backend;
  RoomServer m_rooms{*this};
  std::optional<std::int64_t> m_due = 0;
  bool m_isWaiting = false;                                         // for an answer that takes the server long
  bool m_isBehind = false;                                          // requests may have come that nobody has looked at
  std::atomic<Clock::time_point> m_end = Clock::time_point::max();  // it is stopping, and has to be done by then
  std::thread m_thread;
};

}  // namespace

Outcome<std::shared_ptr<Hub>> Hub::Open(const ServiceOptions& options) {
  if (!options.openBackend) return MakeError(ErrorCode::InvalidArguments, "This program has no server");
  StateFolder folder(options.stateFolder);
  if (!folder.Writable()) return MakeError(ErrorCode::InternalError, "Cannot write to " + options.stateFolder.string());
  Descriptor lock = folder.Lock(options.version);
  if (!lock) return MakeError(ErrorCode::WrongState, "Another program runs the hub");

  // Before the server is made, which takes a while: others can connect and send meanwhile.
  Descriptor listener = folder.Listen();
  if (!listener) Logger::LogWarning("No socket in {}: other programs cannot join", options.stateFolder.string());
  auto hub = std::make_shared<RunningHub>(std::move(lock), std::move(listener));
  if (std::string reason = hub->Start(options); !reason.empty()) return MakeError(ErrorCode::InternalError, reason);
  return std::shared_ptr<Hub>(hub);
}

}  // namespace services
