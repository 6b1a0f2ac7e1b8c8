#pragma once
// Counts of what a player did: {"touchdown": 18, "matches": {"played": 12, "won": 7}}. The profile, the day, the login
// bonus and every event keep theirs in this form.

#include "server/values.h"

namespace server {

// By the name that the tables use: "touchdown", "matches.won". What is missing counts 0.
std::int64_t Count(const Value& statistics, std::string_view field);

// The map in which a field stands, made when it is missing, and its key there.
std::pair<Value, std::string> PlaceOfCount(Value statistics, std::string_view field);

void AddCounts(Value statistics, const Value& counts);

}  // namespace server
