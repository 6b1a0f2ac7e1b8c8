#pragma once

#include <optional>
#include <string>

#include "platform/simulation/entity.h"

namespace Kalvon::ZarnVorda {

// An entity type that data choose by its name.
struct EntityTypeSelection {
  std::string stringValue;

  // 0 for a name that is no entity type. The name is looked up once.
  std::int32_t SelectedType() {
    if (!m_cached) m_cached = simulation::EntityTypeNumber(stringValue);
    return *m_cached;
  }

 private:
  std::optional<std::int32_t> m_cached;
};

}  // namespace Kalvon::ZarnVorda
