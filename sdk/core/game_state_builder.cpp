/*
 * Stores state builders and view initializers under their type; a null from TryRegisteredBuilders
 * makes BuildGameState construct the requested class itself.
 */
#include "sdk/core/game_state_builder.h"

#include "platform/base/logger.h"

namespace Kalvon::SDK {

void GameStateBuilder::Register(const std::type_info& type, Builder build) {
  if (m_builders.try_emplace(type, std::move(build)).second) return;
  base::Logger::LogError("Builder already registered for state: {}", FullNameOf(type));
}

std::unique_ptr<CoreState> GameStateBuilder::TryRegisteredBuilders(const std::type_info& type) const {
  auto builder = m_builders.find(type);
  return builder == m_builders.end() ? nullptr : builder->second(m_core);
}

void GameStateBuilder::InitializeView(CoreState& state) const {
  // typeid gives the object's actual class, so a view set for T is not found when a builder
  // returned a subclass.
  auto view = m_views.find(typeid(state));
  if (view == m_views.end()) return base::Logger::Log("No viewer set for state {}", state.FullName());
  view->second(state);
}

}  // namespace Kalvon::SDK
