#pragma once
// Makes states, so that the game can put its own classes in place of the SDK's and give each new state its view.

#include <map>
#include <typeindex>

#include "sdk/core/core_state.h"

namespace Kalvon::SDK {

class GameStateBuilder {
 public:
  explicit GameStateBuilder(Core& core) : m_core(core) {}

  // Whoever asks for a T gets what the function makes. A second one for T is an error in the log.
  template <class T>
  void RegisterBuilder(std::function<std::unique_ptr<T>(Core&)> build) {
    Register(typeid(T), std::move(build));
  }

  // For states of exactly this class; a second one replaces the first.
  template <class T>
  void SetViewInitialization(std::function<void(T&)> initialize) {
    m_views[typeid(T)] = [initialize](CoreState& state) { initialize(static_cast<T&>(state)); };
  }

  // With its view, and not entered yet.
  template <class T>
  std::unique_ptr<T> BuildGameState() {
    std::unique_ptr<T> state(static_cast<T*>(TryRegisteredBuilders(typeid(T)).release()));
    if (!state) state = std::make_unique<T>(m_core);
    InitializeView(*state);
    return state;
  }

 private:
  using Builder = std::function<std::unique_ptr<CoreState>(Core&)>;

  void Register(const std::type_info& type, Builder build);
  std::unique_ptr<CoreState> TryRegisteredBuilders(const std::type_info& type) const;
  void InitializeView(CoreState& state) const;

  Core& m_core;
  std::map<std::type_index, Builder> m_builders;
  std::map<std::type_index, std::function<void(CoreState&)>> m_views;
};

}  // namespace Kalvon::SDK
