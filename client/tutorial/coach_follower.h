#pragma once
// For scripts and tests: a player who does what the coach asks, and nothing else.

namespace engine {
class Driver;
}

namespace Kalvon::ZarnVorda {

// One answer: a tap where the hand points, a tap on a message, or a card dragged onto the field.
// False when nothing is asked.
bool FollowCoach(engine::Driver& driver);

void FollowCoachThroughMatch(engine::Driver& driver);  // throws when it does not end

}  // namespace Kalvon::ZarnVorda
