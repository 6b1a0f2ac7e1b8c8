#include "platform/simulation/entity.h"

#include <fmt/core.h>

#include <algorithm>

#include "platform/simulation/log.h"

namespace simulation {
namespace {

std::span<const std::string_view> typeNames;  // the name of type n stands at n - 1

}  // namespace

std::string_view EntityTypeName(std::int32_t type) {
  auto place = static_cast<std::size_t>(type) - 1;
  return place < typeNames.size() ? typeNames[place] : std::string_view{};
}

std::int32_t EntityTypeNumber(std::string_view name) {
  auto found = std::ranges::find(typeNames, name);
  return found == typeNames.end() ? 0 : static_cast<std::int32_t>(found - typeNames.begin()) + 1;
}

namespace detail {

bool NameEntityTypes(std::span<const std::string_view> names) {
  typeNames = names;
  return true;
}

void ThrowWrongEntityType(std::string_view target, std::int32_t type) {
  throw SimulationError(
      fmt::format("entity_ref can't be converted to EntityRef{}, it has type {}", target,
                  EntityTypeName(type).empty() ? std::to_string(type) : std::string(EntityTypeName(type))));
}

}  // namespace detail
}  // namespace simulation
