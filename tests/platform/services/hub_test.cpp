/*
 * Checks how programs that share a state folder share one hub: the first to open hosts it, the
 * others link to it, and one of them takes over when the host goes. GetTime serves mostly as a
 * sign of life, asked after something went wrong elsewhere. Where a program would never misbehave
 * as needed, the tests connect a bare socket or Link to the state folder and send frames by hand.
 * Some tests replace the backend through options, which has to happen before the hosting program
 * opens.
 */
#include <fcntl.h>
#include <sys/stat.h>

#include <latch>

#include "machine.h"
#include "platform/services/link.h"
#include "platform/services/slow_work.h"
#include "platform/services/state_folder.h"

namespace services {
namespace {

using Hubs = Machine;

TEST_F(Hubs, TheFirstProgramHostsAndTheOtherTakesOverWhenItEnds) {
  options.stateFolder = folder.Path() / std::string(120, 'x');  // longer than a socket's address
  for (bool manual : {true, false}) {
    options.manual = manual;
    auto host = Open("a"), guest = Open("b");
    EXPECT_TRUE(host->HostedHub());
    EXPECT_FALSE(guest->HostedHub());
    EXPECT_EQ(ResultOf(guest->Players().GetTime()), 42);

    host.reset();
    // The loss costs the guest this one request; by the next it hosts a hub of its own and serves
    // itself.
    EXPECT_EQ(CodeOf(guest->Players().GetTime()), ErrorCode::ConnectionError);  // sent before the loss was known
    EXPECT_EQ(ResultOf(guest->Players().GetTime()), 42);
    EXPECT_TRUE(guest->HostedHub());
  }
  EXPECT_EQ(std::filesystem::status(options.stateFolder).permissions(), std::filesystem::perms::owner_all);
}

TEST_F(Hubs, OfSeveralThatStartAtOnceOneHosts) {
  options.manual = false;
  std::shared_ptr<Hub> hubs[4];
  {
    // Holds the threads until all four have arrived, so that their calls to Open meet.
    std::latch start(std::ssize(hubs));
    // The threads are joined at the end of this block, so hubs is read only after each has written
    // its own entry.
    std::vector<std::jthread> programs;
    for (std::shared_ptr<Hub>& hub : hubs) {
      programs.emplace_back([&] {
        start.arrive_and_wait();
        if (auto opened = Hub::Open(options); opened.Ok()) hub = opened.Result();
      });
    }
  }
  EXPECT_EQ(std::ranges::count(hubs, nullptr), 3);
  auto guest = Open();
  EXPECT_EQ(CodeOf(guest->Players().GetTime()), 0);
}

TEST_F(Hubs, WithoutAHubEveryRequestFailsUntilOneIsFound) {
  options.openBackend = nullptr;
  auto lonely = Open();
  // With no backend to open, this program cannot host, and opening it succeeds all the same. The
  // request stays open at first and fails once frames run.
  Answer<std::int64_t> request = lonely->Players().GetTime();
  EXPECT_FALSE(request.Done());
  EXPECT_EQ(CodeOf(request), ErrorCode::ConnectionError);

  options.openBackend = PlainBackend::Open;
  auto host = Open("b");
  // A program without a hub looks for one again after 500 ms: at 499 the new host is still
  // unnoticed, one later it is found.
  Pass(499);
  EXPECT_EQ(CodeOf(lonely->Players().GetTime()), ErrorCode::ConnectionError);
  Pass(1);
  EXPECT_EQ(CodeOf(lonely->Players().GetTime()), 0);
}

TEST_F(Hubs, OpeningFailsOnlyForAStateFolderThatCannotBeWritten) {
  base::WriteFile(folder.Path() / "file", "");
  // A plain file stands where a folder is needed, so nothing can be created below it.
  options.stateFolder = folder.Path() / "file/services";
  EXPECT_FALSE(OpenServices(options).Ok());
}

TEST_F(Hubs, AProgramOfAnotherVersionIsTurnedAway) {
  options.version = "1";
  auto host = Open("a");
  EXPECT_TRUE(OpenServices(options).Ok());
  options.version = "2";
  EXPECT_THAT(OpenServices(options).Error().message, HasSubstr("another version"));
}

TEST_F(Hubs, ClosingAnswersOpenAndLaterRequests) {
  auto program = Open();
  Answer<SignIn> open = program->Accounts().SignInWithCustomId("device", true);
  program->Close();
  Answer<Registration> later = program->Accounts().RegisterUser("a", "a@b", "secret");
  // Both answers are read after the program is gone, so they must not depend on it.
  program.reset();
  EXPECT_EQ(CodeOf(open), ErrorCode::ConnectionError);
  EXPECT_EQ(CodeOf(later), ErrorCode::ConnectionError);
}

TEST_F(Hubs, AMalformedFrameEndsItsLinkAndNothingElse) {
  auto program = Open();
  const std::string good = *EncodeFrame(RequestFrame(Service::Backend, 1, "GetTime", Value::Map()));
  // The length is given because the text contains zero bytes, at which it would otherwise end.
  const std::string hugeCount("\x0d\0\0\0\1\1\0\0\1\0\0\0\x0b\xff\xff\xff\xff", 17);
  for (const std::string& bad :
       {hugeCount, std::string("GET / HTTP/1.1\r\n"), *EncodeFrame(AnswerFrame({}, Value()))}) {
    base::Descriptor socket = StateFolder(options.stateFolder).Connect();
    // A good request follows the bad bytes and does not save the link. The last of the three is a
    // proper frame, but an answer, which a client has no business sending.
    ASSERT_TRUE(socket.WriteAll(bad + good));
    Link stranger(std::move(socket));
    RunFrames(2);
    stranger.Receive();
    EXPECT_TRUE(stranger.Ended());
    EXPECT_EQ(CodeOf(program->Players().GetTime()), 0);
  }
}

TEST_F(Hubs, APeerWhoNeverReadsHoldsNobodyUpAndIsDropped) {
  auto program = Open();
  Link deaf(StateFolder(options.stateFolder).Connect());
  Value megabyte = op::ExecuteScript.Pack("Fill", 1 << 20, false);
  // Each request is small but asks for 1 MiB, so 70 MiB of answers pile up for a link that reads
  // none of them.
  for (std::uint32_t id = 1; id <= 70; ++id) {
    deaf.Send(RequestFrame(Service::Backend, id, op::ExecuteScript.name, megabyte));
  }
  EXPECT_EQ(CodeOf(program->Players().GetTime()), 0);
  // Only now does it read, until it finds that the link was ended from the other side.
  RunUntil([&] { return deaf.Receive(), deaf.Ended(); });
}

TEST_F(Hubs, FramesThatNeverEndFillNoMemory) {
  options.manual = false;
  auto program = Open();
  // The attachment alone is 30 MiB and the head comes on top, so a cut at 30 MiB leaves a frame
  // that still waits for its end.
  const std::string begun =
      EncodeFrame({.head = Value::List({"", Value::Map()}), .attachment = std::string(30 << 20, ' ')})
          ->substr(0, 30 << 20);
  std::deque<Link> links;
  for (int count = 0; count < 5; ++count) {
    base::Descriptor socket = StateFolder(options.stateFolder).Connect();
    fcntl(socket.Number(), F_SETFL, 0);  // waits until the hub has read it
    EXPECT_TRUE(socket.WriteAll(begun));
    links.emplace_back(std::move(socket));
    EXPECT_EQ(CodeOf(program->Players().GetTime()), 0);
  }
  for (Link& link : links) link.Receive();
  // Of the five at least three must have been dropped, so at most two unfinished frames, about 60
  // MiB, are still held.
  EXPECT_LE(std::ranges::count(links, false, &Link::Ended), 2);
}

// A password takes it as long as the Slow ones here.
TEST_F(Hubs, TheHostingProgramEndsInASecondWhateverIsLeftToDo) {
  struct Slow : PlainBackend {
    Outcome<Value> Serve(const Request& request) override {
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
      return PlainBackend::Serve(request);
    }
  };
  options.openBackend = [](auto&, auto&) { return std::make_unique<Slow>(); };
  for (bool manual : {true, false}) {
    options.manual = manual;
    auto host = Open("a");
    Link eager(StateFolder(options.stateFolder).Connect());
    // 100 requests of 100 ms each are 10 seconds of work. Ending in less than 5 is possible only
    // if most of it is dropped.
    for (std::uint32_t id = 1; id <= 100; ++id) {
      eager.Send(RequestFrame(Service::Backend, id, op::GetTime.name, Value::Map()));
    }
    auto begun = std::chrono::steady_clock::now();
    host.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5));
  }
}

TEST_F(Hubs, AnAnswerThatTakesTheServerLongHoldsNobodyUp) {
  struct Thorough : PlainBackend {
    Outcome<Value> Serve(const Request& request) override {
      if (request.operation != op::GetTime.name) return PlainBackend::Serve(request);
      // Waits until the test sets the promise. A future gives its result only once, so this
      // backend can do this work for a single GetTime.
      return Value(std::int64_t{std::stoll(work.ResultOf("", [this] { return thought.get(); }))});
    }
    SlowWork work;
    std::promise<std::string> result;
    // Made from result, so it has to stand after it.
    std::future<std::string> thought = result.get_future();
  };
  std::promise<std::string>* result = nullptr;
  options.openBackend = [&](auto&, auto&) {
    auto backend = std::make_unique<Thorough>();
    // The hub owns the backend, so this pointer is the test's only way to it and is good as long
    // as the host lives.
    result = &backend->result;
    return backend;
  };
  options.manual = false;
  auto host = Open("a"), guest = Open("b");
  Answer<std::int64_t> slow = host->Players().GetTime();
  // Answered while the host's own request still waits, as the next line proves.
  EXPECT_EQ(CodeOf(guest->Players().WriteTelemetry({})), 0);
  EXPECT_FALSE(slow.Done());
  result->set_value("7");
  EXPECT_EQ(ResultOf(slow), 7);
}

TEST_F(Hubs, LinksThatAskForNothingTakeNobodysPlace) {
  auto host = Open("a");
  std::deque<Link> idle;
  for (int count = 0; count < 300; ++count) {
    idle.emplace_back(StateFolder(options.stateFolder).Connect());
    // Runs frames after every 100 links, so the hub can accept them before more are waiting.
    if (count % 100 == 99) RunFrames();
  }
  auto guest = Open("b");
  EXPECT_EQ(CodeOf(guest->Players().GetTime()), 0);
  EXPECT_EQ(CodeOf(host->Players().GetTime()), 0);
}

TEST_F(Hubs, PeersTakeTurns) {
  struct Listing : PlainBackend {
    explicit Listing(std::vector<LinkId>& list) : served(list) {}
    Outcome<Value> Serve(const Request& request) override {
      served.push_back(request.link);
      return PlainBackend::Serve(request);
    }
    std::vector<LinkId>& served;
  };
  // Declared before the program, so the list outlives the backend that writes to it.
  std::vector<LinkId> served;
  options.openBackend = [&](auto&, auto&) { return std::make_unique<Listing>(served); };
  auto program = Open();
  Link eager(StateFolder(options.stateFolder).Connect()), other(StateFolder(options.stateFolder).Connect());
  const Frame request = RequestFrame(Service::Backend, 1, op::GetTime.name, Value::Map());
  for (int count = 0; count < 5; ++count) eager.Send(request);
  other.Send(request);
  RunFrames(2);
  ASSERT_EQ(served.size(), 6u);
  // All six requests wait before the first frame. The first two served come from different links,
  // and the first link is the one with five, so the other did not have to wait for the eager one
  // to finish.
  EXPECT_NE(served[0], served[1]);
  EXPECT_EQ(std::ranges::count(served, served[0]), 5);
}

TEST_F(Hubs, WhatDoesNotFitAFrameOrFailsInTheServerIsRefusedAndTheLinkGoesOn) {
  auto program = Open();
  IFunctions& functions = program->Functions();
  // A request too large is refused as the caller's mistake, an answer too large as the server's.
  // Only the exception thrown by the script reaches the log.
  EXPECT_EQ(CodeOf(functions.ExecuteScript("Echo", std::string(33 << 20, 'x'), false)), ErrorCode::InvalidArguments);
  EXPECT_EQ(CodeOf(functions.ExecuteScript("Fill", 33 << 20, false)), ErrorCode::InternalError);
  EXPECT_EQ(CodeOf(functions.ExecuteScript("Throw", {}, false)), ErrorCode::InternalError);
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Exception")));
  // 3 MiB each way still pass over the same link after the three refusals.
  EXPECT_EQ(ResultOf(functions.ExecuteScript("Echo", std::string(3 << 20, 'x'), false)).returnText.size(), 3u << 20);
}

// Or the time of a program that is driven step by step would run away while a busy machine prepares the answer.
TEST_F(Hubs, WhoAwaitsAnswersHasThemInHisNextFrame) {
  options.manual = false;
  struct Slow : PlainBackend {
    Outcome<Value> Serve(const Request& request) override {
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      return PlainBackend::Serve(request);
    }
  };
  options.openBackend = [](auto&, auto&) { return std::make_unique<Slow>(); };
  auto host = Open("a");
  // Set after the host has opened, so only the guest waits for its answers. Its one round of
  // frames has to last through two requests of 20 ms each.
  options.awaitAnswers = true;
  auto guest = Open("b");
  Answer<std::int64_t> requests[] = {guest->Players().GetTime(), guest->Players().GetTime()};
  RunFrames();
  for (const Answer<std::int64_t>& request : requests) EXPECT_TRUE(request.Done());
}

TEST_F(Hubs, LatencyCountsEachWay) {
  options.latencyMs = 100;
  auto program = Open();
  Answer<std::int64_t> request = program->Players().GetTime();
  // 100 bring the request to the hub, and the answer needs another 100 back: after 199 it is still
  // on its way, at 200 it is there.
  for (int step : {100, 0, 99}) Pass(step);
  EXPECT_FALSE(request.Done());
  Pass(1);
  EXPECT_TRUE(request.Done());
}

}  // namespace
}  // namespace services
