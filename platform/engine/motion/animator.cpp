/*
 * Runs the enabled animators once a frame and keeps the parameter values that lead their graphs.
 * OnEnable and OnDisable keep the shared list s_live, which the module walks to step each
 * animator's GraphPlayer. That player is made when it is first needed and replaced when the graph
 * changes, while the values stay with the animator.
 */
#include "platform/engine/motion/animator.h"

#include <algorithm>
#include <set>

#include "platform/engine/core/module.h"
#include "platform/engine/motion/graph_player.h"

namespace engine {

// Those that are active and enabled, in the order in which they became so.
class Animators : public Module {
 public:
  void Run(FrameStep step) override {
    if (step != FrameStep::Animators) return;
    // By index, since a step may enable further animators: push_back would invalidate iterators,
    // and the newcomers still get their step in this frame. Those that leave become null instead
    // of being erased, so that no index shifts.
    for (std::size_t i = 0; i < s_live.size(); ++i) {
      Animator* animator = s_live[i];
      if (!animator || animator->speed == 0) continue;
      // A copy, not a reference: OnDisable may reset m_player in the middle of the step, and this
      // keeps the player alive until the step is over.
      std::shared_ptr<GraphPlayer> player = animator->Player();
      if (player) Guarded(&animator->GetObject(), [&] { player->Step(Time().step * animator->speed); });
    }
    std::erase(s_live, nullptr);
  }

  static inline std::vector<Animator*> s_live;  // null: has left during this frame
};

namespace {

const bool s_animatorAdded =
    AddModule(100, [](const Options&) -> std::unique_ptr<Module> { return std::make_unique<Animators>(); });

}  // namespace

DEFINE_FIELDS(Animator, Component, graph, speed, &Animator::SetTrigger, &Animator::ResetTrigger);

Animator::Animator() = default;
// No pointer to a dead animator may stay in the list, even if it is destroyed while Run walks over
// it.
Animator::~Animator() { std::ranges::replace(Animators::s_live, this, nullptr); }

void Animator::OnEnable() { Animators::s_live.push_back(this); }

// Disabled it freezes; hidden with its object it begins anew when that is shown again.
void Animator::OnDisable() {
  std::ranges::replace(Animators::s_live, this, nullptr);
  // Past this line the object itself is hidden. Numbers and bools outlive that, but a trigger
  // still waiting is dropped, so it cannot fire when the object is shown again.
  if (GetObject().ActiveInScene() || !graph) return;
  m_player.reset();
  for (const auto& parameter : graph->parameters) {
    if (parameter.kind == "trigger") std::erase_if(m_values, [&](auto& value) { return value.first == parameter.id; });
  }
}

const std::shared_ptr<GraphPlayer>& Animator::Player() {
  if (!graph) {
    m_player.reset();
  } else if (!m_player || &m_player->Graph() != graph.get()) {
    m_player = std::make_shared<GraphPlayer>(*this, graph);
  }
  return m_player;
}

void Animator::Set(Id id, float value) {
  if (graph && !graph->FindParameter(id.hash)) {
    // Shared by all animators, so many objects with one graph give a single warning for each
    // unknown parameter. Without a graph nothing can be checked, and the value is stored.
    static std::set<std::pair<std::string, int>> known;
    if (known.emplace(graph->name, id.hash).second) {
      Log(LogKind::Warning, graph->name + " has no parameter " + NameOfId(id.hash), &GetObject());
    }
    return;
  }
  auto found = std::ranges::find(m_values, id.hash, &std::pair<int, float>::first);
  if (found == m_values.end()) {
    m_values.emplace_back(id.hash, value);
  } else {
    found->second = value;
  }
}

float Animator::GetFloat(Id id) const {
  auto found = std::ranges::find(m_values, id.hash, &std::pair<int, float>::first);
  return found == m_values.end() ? 0 : found->second;
}

std::vector<Animator::Parameter> Animator::Parameters() const {
  std::vector<Parameter> list;
  if (!graph) return list;
  for (const auto& [name, kind, id] : graph->parameters) {
    // "number" is reported as Float; Integer never comes from here.
    list.push_back({name, kind == "trigger" ? Kind::Trigger : kind == "bool" ? Kind::Bool : Kind::Float, id});
  }
  return list;
}

void Animator::Play(std::string_view state, int layer) {
  std::shared_ptr<GraphPlayer> player = Player();
  if (player && layer >= 0 && layer < graph->LayerCount()) {
    const auto& states = graph->layers[static_cast<std::size_t>(layer)].states;
    auto found = std::ranges::find(states, state, &AnimatorGraph::State::name);
    if (found != states.end()) return player->Enter(layer, static_cast<int>(found - states.begin()));
  }
  Log(LogKind::Warning, "There is no state " + std::string(state) + " to play", &GetObject());
}

std::string Animator::CurrentState(int layer) const {
  // Player() may have to create the player, hence the cast: even this question can start the
  // graph.
  const AnimatorGraph::State* state = const_cast<Animator*>(this)->Player() ? m_player->Current(layer) : nullptr;
  return state ? state->name : std::string();
}

}  // namespace engine
