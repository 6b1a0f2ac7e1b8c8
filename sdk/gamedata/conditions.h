#pragma once
// What client and server must decide alike: whether a count meets a condition, and which weekday's challenges run.

#include "sdk/gamedata/login_bonus_data.h"

namespace Kalvon::SDK {

constexpr bool Holds(float count, TimedLoginData::ConditionOperator op, float target) {
  using enum TimedLoginData::ConditionOperator;
  switch (op) {
    case GreaterThanOrEqual:
      return count >= target;
    case GreaterThan:
      return count > target;
    case Equals:
      return count == target;
    case LessThan:
      return count < target;
    case LessThanOrEqual:
      return count <= target;
  }
  return true;
}

// As the schedule of the challenges names it.
constexpr const char* WeekdayName(std::int64_t daysSince1970) {
  constexpr const char* Names[] = {"thursday", "friday", "saturday", "sunday", "monday", "tuesday", "wednesday"};
  return Names[(daysSince1970 % 7 + 7) % 7];
}

}  // namespace Kalvon::SDK
