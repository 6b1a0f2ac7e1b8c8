/*
 * Plays an animator's graph: it picks states, advances them and writes their blended clip values
 * to the bound objects. Step binds the targets, then takes the layers in order: Go may call Enter,
 * Move advances the time and gathers notices, Add sums weighted values and Write puts them on the
 * objects, so a later layer writes over an earlier one. m_mix, m_values and m_weights are scratch
 * space, refilled for each state or layer. Triggers are reset after the last layer, and the
 * notices run at the very end.
 */
#include "platform/engine/motion/graph_player.h"

#include <algorithm>
#include <cmath>

#include "platform/engine/core/module.h"

namespace engine {
namespace {

using Property = ClipTrack::Property;

constexpr double kSameShare = 1e-4;  // frame times are sums of floats

}  // namespace

// The layer count is read from m_graph because graph has already been moved from; this needs
// m_graph to be declared before m_layers.
GraphPlayer::GraphPlayer(Animator& animator, Asset<AnimatorGraph> graph)
    : m_animator(animator), m_graph(std::move(graph)), m_layers(m_graph->layers.size()) {}

const AnimatorGraph::State* GraphPlayer::Current(int layer) const {
  if (layer < 0 || layer >= static_cast<int>(m_layers.size())) return nullptr;
  const auto& states = m_graph->layers[static_cast<std::size_t>(layer)].states;
  const auto* state = m_layers[static_cast<std::size_t>(layer)].now.state;
  // Before the first Step no state has been entered, so the state that Step will enter first is
  // reported. An empty layer gives null.
  return state || states.empty() ? state : &states[0];
}

void GraphPlayer::Enter(int layer, int state, float blend) {
  Layer& entered = m_layers[static_cast<std::size_t>(layer)];
  const auto& next = m_graph->layers[static_cast<std::size_t>(layer)].states[static_cast<std::size_t>(state)];
  // With a blend the old state goes on in before; if it was itself still fading in, the one before
  // it is dropped. Clearing isDone lets a state that had finished writing take part in the fade.
  entered.before = blend > 0 ? entered.now : Playing{};
  entered.before.isDone = false;
  entered.now = {&next};
  entered.blended = 0;
  entered.blend = blend;
  // The layer is fully set up by now, so a behaviour that asks for the current state gets the new
  // one.
  for (const auto& behaviour : next.behaviours) {
    Guarded(&m_animator.GetObject(), [&] { behaviour->OnStateEnter(m_animator); });
  }
}

bool GraphPlayer::Holds(const AnimatorGraph::Transition& go, const Playing& now) const {
  // The time is counted in lengths of the state: an after of 1 holds from 0.9999 on. Without
  // conditions all_of is true, so the time alone decides.
  if (go.after && now.played < static_cast<double>(*go.after) - kSameShare) return false;
  return std::ranges::all_of(go.conditions, [&](const AnimatorGraph::Condition& condition) {
    float value = m_animator.GetFloat(condition.id);
    switch (condition.test) {
      case '=':
        return value == condition.value;
      case '<':
        return value < condition.value;
      case '>':
        return value > condition.value;
      default:
        return value != condition.value;
    }
  });
}

// At most one transition in a frame.
void GraphPlayer::Go(int index) {
  Layer& layer = m_layers[static_cast<std::size_t>(index)];
  const AnimatorGraph::Layer& graph = m_graph->layers[static_cast<std::size_t>(index)];
  // The index comes from pointer arithmetic, so now.state must point into this layer's own states.
  int present = static_cast<int>(layer.now.state - graph.states.data());
  for (const AnimatorGraph::Transition& go : graph.transitions) {
    // From anywhere into the present state only a trigger leads, or a switch that stays on would hold it at its start.
    bool leaves = go.fromIndex == present || (go.fromIndex < 0 && (go.toIndex != present || go.firesOnTrigger));
    if (!leaves || !Holds(go, layer.now)) continue;
    // The ids are only noted here and triggers are reset at the end of Step, so that other layers
    // can still react to the same trigger in this frame. Ids of other kinds are sorted out there.
    for (const AnimatorGraph::Condition& condition : go.conditions) m_usedTriggers.push_back(condition.id);
    if (go.toIndex == present && layer.now.state->loop) return;  // goes on without a break in its stride
    return Enter(index, go.toIndex, go.blend.value_or(graph.blend));
  }
}

// How much each clip of a state counts now: all of it at its own place, nothing from the place of any other on.
void GraphPlayer::Weigh(const AnimatorGraph::State& state) {
  m_mix.clear();
  Vec2 point(0);
  for (std::size_t i = 0; i < state.numbers.size() && i < 2; ++i) {
    point[static_cast<int>(i)] = m_animator.GetFloat(state.numbers[i]);
  }
  float sum = 0;
  for (const auto& motion : state.motions) {
    float weight = 1;
    for (const auto& other : state.motions) {
      const Vec2 way = other.at - motion.at;
      // The weight falls from 1 at the motion's own place to 0 at the other's, measured along the
      // line between them. With motions at 0, 1 and 2 and a number of 0.5, the first two get 0.5
      // each and the third -0.5, so it is left out. Motions at the same place skip each other,
      // which avoids a division by zero.
      if (way != Vec2(0)) weight = std::min(weight, 1 - glm::dot(point - motion.at, way) / glm::dot(way, way));
    }
    if (weight <= 0) continue;
    m_mix.push_back({&m_graph->clips[static_cast<std::size_t>(motion.index)], weight});
    sum += weight;
  }
  for (Mix& mix : m_mix) mix.weight /= sum;
}

// The clips of one state go in step, whatever their lengths. The heaviest one sends the notices.
void GraphPlayer::Move(Playing& playing, float seconds, std::vector<const ClipEvent*>* passed) {
  Weigh(*playing.state);
  float length = 0;
  for (const Mix& mix : m_mix) length += mix.clip->length * mix.weight;
  double from = playing.played;
  double step = static_cast<double>(seconds * playing.state->speed);
  // Progress is measured in blended lengths: clips of 1 and 2 seconds at equal weight make 1.5
  // seconds, so a step of 0.15 adds 0.1. With no length the state counts as played through.
  playing.played = length > 0 ? from + step / static_cast<double>(length) : 1;
  if (!playing.state->loop && playing.played > 1 - kSameShare) playing.played = std::max(from, 1.0);
  if (!passed || m_mix.empty()) return;

  // Notices are sent for the span after from up to and including to. Only a new state also
  // includes from itself, or a notice at the very start would be lost.
  bool isNew = std::exchange(playing.isNew, false);
  double to = playing.played;
  from = std::max(from, to - 1);  // no notice twice in one frame
  const Clip& clip = *std::ranges::max_element(m_mix, {}, &Mix::weight)->clip;
  // A looping step from 0.9 to 1.1 covers passes 0 and 1, so a notice at 0.05 is sent at 1.05. For
  // an ended state that does not loop, pass starts at 1 and nothing is sent again.
  for (double pass = std::floor(from); pass <= to && (playing.state->loop || pass < 1); ++pass) {
    for (const ClipEvent& event : clip.events) {
      double at = pass + (clip.length > 0 ? static_cast<double>(event.at / clip.length) : 0);
      if (!playing.state->loop) at = std::min(at, 1.0);
      if ((at > from || (isNew && at == from)) && at <= to) passed->push_back(&event);
    }
  }
}

void GraphPlayer::Add(const Playing& playing, float weight) {
  if (!playing.state || playing.isDone || weight <= 0) return;
  // m_mix may still hold the other state of the blend, so it has to be filled again for this one.
  Weigh(*playing.state);
  double share = playing.state->loop ? playing.played - std::floor(playing.played) : std::min(playing.played, 1.0);
  for (const Mix& mix : m_mix) {
    for (const ClipTrack& track : mix.clip->tracks) {
      auto channel = static_cast<std::size_t>(track.channel);
      // Each clip is read at the same share of its own length: at 0.5 a clip of 2 seconds is read
      // at 1 second.
      Vec4 value = track.At(static_cast<float>(share) * mix.clip->length);
      float part = mix.weight * weight;
      if (track.property == Property::sprite) {
        auto place = static_cast<std::size_t>(std::max(0.0f, value.x));
        const ClipTarget& target = m_targets[channel];
        if (target.component && target.sprite && place < track.sprites.size()) *target.sprite = track.sprites[place];
      } else if (track.Jumps()) {
        // Such a value cannot be averaged, so it replaces what has been summed and takes the full
        // weight; the state added last wins.
        m_values[channel] = value;
        m_weights[channel] = 1;
      } else {
        m_values[channel] += value * part;
        m_weights[channel] += part;
      }
    }
  }
}

// What the clips do not account for stays with the present value, so that nothing jumps while states change.
void GraphPlayer::Write(const std::vector<bool>& writes) {
  for (std::size_t i = 0; i < m_targets.size(); ++i) {
    float weight = m_weights[i];
    if (weight <= 0 || !writes[i] || !m_targets[i].object) continue;
    Property property = m_graph->Channels()[i].property;
    Vec4 value = m_values[i];
    if (weight < 0.999f) {
      Vec4 present = m_targets[i].Read(property), wanted = value / weight;
      if (property == Property::turn) {
        for (int axis = 0; axis < 3; ++axis) {
          // Brings the present angle within half a turn of the wanted one. With present 350,
          // wanted 10 and weight 0.5, present becomes -10 and the result 0 instead of 180.
          present[axis] = wanted[axis] + std::remainder(present[axis] - wanted[axis], 360.0f);
        }
      }
      value += present * (1 - weight);
    }
    m_targets[i].Write(property, value);
  }
}

void GraphPlayer::Bind() {
  // Testing number covers colour and sprite too, since Find sets it whenever it sets a component.
  // Targets that were not found do not cause a new search, which would log the same error in every
  // frame.
  bool bound =
      m_targets.size() == m_graph->Channels().size() && std::ranges::none_of(m_targets, [](const ClipTarget& target) {
        return target.wasFound && (!target.object || (target.number && !target.component));
      });
  if (bound) return;
  m_targets.clear();
  for (const auto& channel : m_graph->Channels()) {
    m_targets.push_back(ClipTarget::Find(m_animator.GetObject(), channel));
  }
}

void GraphPlayer::Step(float seconds) {
  Bind();
  std::vector<const ClipEvent*> passed;
  for (std::size_t i = 0; i < m_layers.size(); ++i) {
    if (m_graph->layers[i].states.empty()) continue;
    Layer& layer = m_layers[i];
    int index = static_cast<int>(i);
    layer.now.state ? Go(index) : Enter(index, 0);

    Move(layer.now, seconds, &passed);
    if (layer.before.state) Move(layer.before, seconds, nullptr);
    layer.blended += seconds;
    float share = layer.blend > 0 ? std::min(1.0f, layer.blended / layer.blend) : 1;

    m_values.assign(m_targets.size(), Vec4(0));
    m_weights.assign(m_targets.size(), 0);
    // The old state is added first, so that jumping values and sprites of the new one replace its
    // own.
    Add(layer.before, 1 - share);
    Add(layer.now, share);
    Write(m_graph->layers[i].writes);
    // std::min yields exactly 1 at the end of a blend, so the comparison is reliable. isDone is
    // set after Write, so the end pose has been written once before the state falls silent.
    if (share == 1) {
      layer.before = {};
      // Parts have to be written again in every frame, over what the layers before have done with them.
      const bool isWhole = m_graph->layers[i].moves.empty();
      layer.now.isDone = isWhole && !layer.now.state->loop && layer.now.played >= 1;
    }
  }
  for (int id : std::exchange(m_usedTriggers, {})) {
    const auto* parameter = m_graph->FindParameter(id);
    if (parameter && parameter->kind == "trigger") m_animator.ResetTrigger(id);
  }

  // A notice may show another graph or destroy the animator: nothing of this player is used any more.
  std::vector<Call> calls;
  for (const ClipEvent* event : passed) {
    // "Play(3)" is split into the name "Play" and the argument "3"; without a bracket the whole
    // text is the name and the argument is empty.
    std::size_t bracket = event->call.find('(');
    std::string argument = bracket == event->call.npos ? "" : event->call.substr(bracket + 1);
    if (argument.ends_with(')')) argument.pop_back();
    calls.push_back({m_animator.GetObject(), event->call.substr(0, bracket), std::move(argument)});
  }
  for (const Call& call : calls) {
    // The target is tested before each call, as an earlier one may have destroyed the object.
    if (call.target) Guarded(call.target.Get(), [&] { call.Run(); });
  }
}

}  // namespace engine
