/*
 * Checks how simulation events are hashed, pooled and delivered to handlers. The delivery tests
 * push ticks through one EventDelivery, and the handlers append a word to a shared text for what
 * they are told, so one string comparison covers which calls came and in what order. A tick is
 * simulated as a prediction, as verified, or first one and then the other. Tests that set a log
 * handler reset the log at the end, because it outlives them.
 */
#include <gtest/gtest.h>

#include <vector>

#include "platform/simulation/log.h"
#include "platform/simulation/test_match.h"

namespace simulation::test {
namespace {

struct EventWhistle : EventOf<EventWhistle, 5, false> {};
struct EventPoints : EventOf<EventPoints, 5, false> {
  FP points;
  using Fields = FieldList<&EventPoints::points>;
};
struct EventFar : EventOf<EventFar, 37, false> {};
struct EventFarther : EventOf<EventFarther, 67, false> {};

// The type's number picks the prime: counted from 37 as number 0, prime 5 is 59, prime 37 is 227
// and prime 67 is 401. A field is then mixed in as hash * 31 + raw, here 59 * 31 + 3 = 1832.
TEST(EventHash, StartsFromAPrimeOfItsType) {
  EXPECT_EQ(EventWhistle().GetHashCode(), 59);
  EXPECT_EQ(EventFar().GetHashCode(), 227);
  EXPECT_EQ(EventFarther().GetHashCode(), 401);
  EventPoints points;
  points.points = FP::FromRaw(3);
  EXPECT_EQ(points.GetHashCode(), 1832);
}

TEST(EventPool, HandsAnInstanceOutOnce) {
  std::vector<std::string> errors;
  SimulationLog().error = [&](std::string_view line) { errors.emplace_back(line); };
  EventWhistle* event = EventPool<EventWhistle>::Alloc();
  event->Release();
  // The second release is refused with one error. Were it accepted, the pool would hold the
  // pointer twice, and the two Allocs below would give the same event to two owners.
  event->Release();
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_EQ(EventPool<EventWhistle>::Alloc(), event);
  EventWhistle* other = EventPool<EventWhistle>::Alloc();
  EXPECT_NE(other, event);
  event->Release();
  other->Release();
  // The handler refers to the local errors, so it must go before the test returns.
  SimulationLog() = {};
}

// EventOnStep is shown at once, EventOnCatch from verified ticks only.
class DeliveryTest : public testing::Test {
 protected:
  DeliveryTest() { f.Start(1, 16, 2); }

  // One simulation of a tick that raises these steps, and catches of these units.
  void Simulate(std::int32_t tick, bool verified, const std::vector<int>& steps, const std::vector<int>& catches = {}) {
    f.Reset();
    f.Mark(tick, verified);
    for (int step : steps) f.Raise<EventOnStep>(FP(step));
    for (int unit : catches) f.Raise<EventOnCatch>(EntityRefOf<Unit>{unit, 2});
    delivery.Deliver(f, game);
  }
  std::string Take() { return std::exchange(log, {}); }

  // Declared before the subscriptions whose handlers write to it, so it is destroyed after them.
  std::string log;
  std::shared_ptr<GameCallbacks> callbacks = std::make_shared<GameCallbacks>();
  TestGame game{callbacks};
  Frame f;
  EventDelivery delivery;
  base::Subscription steps = EventOnStep::OnRaised.Add([this](const EventOnStep& event) {
    log += "step " + ToString(event.distance) + "@" + std::to_string(event.tick) + " ";
  });
  base::Subscription catches = EventOnCatch::OnRaised.Add(
      [this](const EventOnCatch& event) { log += "catch " + std::to_string(event.unit.index) + " "; });
  base::Subscription confirmed = callbacks->OnEventConfirmed.Add([this](Game&, EventKey) { log += "confirmed "; });
  base::Subscription canceled = callbacks->OnEventCanceled.Add([this](Game&, EventKey) { log += "canceled "; });
};

// Steps are raised before catches, yet the log runs backwards. The confirmations follow the events
// and come for the steps, not for the catches.
TEST_F(DeliveryTest, VerifiedTicksDeliverEverythingNewestFirst) {
  Simulate(3, true, {1, 2}, {0, 1});
  EXPECT_EQ(Take(), "catch 1 catch 0 step 2@3 step 1@3 confirmed confirmed ");
  Simulate(4, true, {1, 1}, {0, 0});
  EXPECT_EQ(Take(), "catch 0 catch 0 step 1@4 confirmed ") << "equal unsynced events of one tick are one";
}

TEST_F(DeliveryTest, PredictionsShowAnEventOnce) {
  for (int i = 0; i < 3; ++i) Simulate(7, false, {1}, {0});
  EXPECT_EQ(Take(), "step 1@7 ");
  Simulate(7, true, {1}, {0});
  EXPECT_EQ(Take(), "catch 0 confirmed ");
}

// The second prediction of tick 7 no longer has step 1, but that cancels nothing yet. The verified
// tick 7 does, while step 5 waits for its own tick 8.
TEST_F(DeliveryTest, WrongPredictionsAreCanceled) {
  Simulate(7, false, {1}, {0});
  Simulate(8, false, {5});
  Simulate(7, false, {2});
  EXPECT_EQ(Take(), "step 1@7 step 5@8 step 2@7 ");
  Simulate(7, true, {2});
  EXPECT_EQ(Take(), "canceled confirmed ");
  Simulate(8, true, {5});
  EXPECT_EQ(Take(), "confirmed ");
}

TEST_F(DeliveryTest, AFailingHandlerDoesNotKeepTheNextFromBeingCalled) {
  std::vector<std::string> exceptions;
  SimulationLog().exception = [&](std::string_view line) { exceptions.emplace_back(line); };
  base::Subscription failing = EventBase::OnRaised.Add([](const EventBase&) { throw SimulationError("no view"); });
  Simulate(3, true, {1});
  EXPECT_EQ(Take(), "step 1@3 confirmed ");
  EXPECT_EQ(exceptions, std::vector<std::string>{"event handler: no view"});
  SimulationLog() = {};
}

}  // namespace
}  // namespace simulation::test
