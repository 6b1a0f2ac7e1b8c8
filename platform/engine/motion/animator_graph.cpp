/*
 * Turns a graph as it was written into one that can be played by index. OnLoaded declares the
 * triggers that states name, expands the shorthands on and next into ordinary transitions, and
 * then lets Prepare resolve names to ids, indices and channels. An override borrows the expanded
 * layers of its graph and only repeats Prepare with its own clips. Prepare must therefore give the
 * same result when it runs on data that is already prepared.
 */
#include "platform/engine/motion/animator_graph.h"

#include <algorithm>
#include <mutex>
#include <unordered_map>

#include "platform/engine/core/frame.h"

namespace engine {
namespace {

// Names of all ids, for the log.
constinit std::mutex g_namesMutex;
// Takes no lock itself: callers hold g_namesMutex for as long as they use the map.
std::unordered_map<int, std::string>& Names() {
  static std::unordered_map<int, std::string> names;
  return names;
}

template <class List>
int IndexOf(const List& list, std::string_view name) {
  auto found = std::ranges::find_if(list, [&](const auto& entry) { return entry.name == name; });
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

// The words are views into the text, which must outlive them. Repeated spaces yield no empty
// words, so callers may read word[0].
std::vector<std::string_view> Words(std::string_view text) {
  std::vector<std::string_view> words = base::Split(text, ' ');
  std::erase_if(words, [](std::string_view word) { return word.empty(); });
  return words;
}

// Whether somebody whom a trigger has led there would do the same for ever, whatever he really does. A layer that moves
// only parts, such as arms, may.
bool IsTrap(const AnimatorGraph::Layer& layer, const AnimatorGraph::State& state) {
  // The first state is where the layer starts, so resting there is no trap. The state must be an
  // element of layer.states, as its index comes from its address.
  if (state.on.empty() || !layer.moves.empty() || &state == &layer.states.front()) return false;
  const int index = static_cast<int>(&state - layer.states.data());
  return std::ranges::none_of(layer.transitions, [&](const AnimatorGraph::Transition& go) {
    // A way out counts by its form, not by whether its conditions can come true. With on="Jump"
    // alone a state is a trap; next="Idle" adds a transition without a trigger and frees it.
    return !go.firesOnTrigger && go.toIndex != index && (go.fromIndex == index || go.fromIndex < 0);
  });
}

}  // namespace

int IdOfName(std::string_view name) {
  int id = static_cast<int>(base::HashOf(name));
  std::lock_guard lock(g_namesMutex);
  // If two names share a hash, the first stays for the log.
  if (auto known = Names().find(id); known == Names().end()) Names().emplace(id, name);
  return id;
}

std::string NameOfId(int id) {
  std::lock_guard lock(g_namesMutex);
  auto known = Names().find(id);
  return known == Names().end() ? std::to_string(id) : known->second;
}

const bool AnimatorGraph::s_known = AddType<AnimatorGraph>("AnimatorGraph");

const AnimatorGraph::Parameter* AnimatorGraph::FindParameter(int id) const {
  auto found = std::ranges::find(parameters, id, &Parameter::id);
  return found == parameters.end() ? nullptr : &*found;
}

int AnimatorGraph::ParameterId(std::string_view parameter) {
  int id = IdOfName(parameter);
  if (!FindParameter(id)) Fault("there is no parameter " + std::string(parameter));
  return id;
}

void AnimatorGraph::OnLoaded() {
  // All layers are searched before any is expanded, because "*" in one layer also covers triggers
  // that only a later layer names.
  for (const Layer& layer : layers) {
    for (const State& state : layer.states) {
      for (std::string_view trigger : Words(state.on)) {
        if (trigger != "*" && IndexOf(parameters, trigger) < 0) parameters.push_back({std::string(trigger), "trigger"});
      }
    }
  }
  for (Layer& layer : layers) AddTransitionsOfStates(layer);
  Prepare();
  // Needs the indices and firesOnTrigger, which Prepare has just set.
  for (const Layer& layer : layers) {
    for (const State& state : layer.states) {
      if (IsTrap(layer, state)) Fault("state " + state.name + " lasts until another trigger: it needs a next");
    }
  }
}

// The triggers come first and the ends last, so that a trigger of the same frame wins.
void AnimatorGraph::AddTransitionsOfStates(Layer& layer) {
  // Taken out first, so that the list can be rebuilt in order of precedence and isTaken below sees
  // only what the states' own on has claimed. A second run would add the transitions of next
  // again.
  const std::vector<Transition> written = std::exchange(layer.transitions, {});
  const auto enterOn = [&](const State& state, std::string_view trigger) {
    layer.transitions.push_back({.from = "*", .to = state.name, .when = std::string(trigger)});
  };
  const State* otherwise = nullptr;
  for (const State& state : layer.states) {
    for (std::string_view trigger : Words(state.on)) {
      trigger == "*" ? void(otherwise = &state) : enterOn(state, trigger);
    }
  }
  for (const Parameter& parameter : parameters) {
    if (!otherwise || parameter.kind != "trigger") continue;
    const bool isTaken = std::ranges::count(layer.transitions, parameter.name, &Transition::when) > 0;
    // With on="Jump" at one state, on="*" at another and the triggers Jump, Catch and Fall, the
    // latter two lead to the "*" state. If several states have "*", the last one gets them.
    if (!isTaken) enterOn(*otherwise, parameter.name);
  }
  for (const Transition& go : written) {
    // "Idle Walk" becomes two transitions that differ only in from, so that each has a single
    // fromIndex.
    for (std::string_view from : Words(go.from)) layer.transitions.emplace_back(go).from = from;
  }
  for (const State& state : layer.states) {
    if (!state.next.empty()) layer.transitions.push_back({.from = state.name, .to = state.next, .after = 1});
  }
}

// The order matters: conditions look parameters up by id, states look clips up by index, and each
// layer's writes needs the channels that the clips have collected.
void AnimatorGraph::Prepare() {
  m_channels.clear();
  for (Parameter& parameter : parameters) {
    parameter.id = IdOfName(parameter.name);
    if (parameter.kind != "number" && parameter.kind != "trigger" && parameter.kind != "bool") {
      Fault("parameter " + parameter.name + " has the unknown kind " + parameter.kind);
    }
  }
  for (Clip& clip : clips) Prepare(clip);
  for (Layer& layer : layers) Prepare(layer);
}

void AnimatorGraph::Prepare(Clip& clip) {
  std::ranges::stable_sort(clip.events, {}, &ClipEvent::at);
  for (ClipTrack& track : clip.tracks) {
    for (ClipKeys::Key& key : track.keys.keys) {
      // A key after the stated length extends the clip: length 0.5 with a key at 0.8 gives 0.8.
      clip.length = std::max(clip.length, key.time);
      if (key.numbers != 1) continue;
      // A single number scales all axes alike, while a single turn is about z: 110 becomes 0, 0,
      // 110.
      if (track.property == ClipTrack::Property::scale) key.value = Vec4(key.value.x);
      if (track.property == ClipTrack::Property::turn) key.value = {0, 0, key.value.x, 0};
      // Otherwise a second pass would take x of that turn, now 0, and lose the 110.
      key.numbers = 4;  // an override prepares the clips of its graph once more
    }
    Channel channel{track.object, track.property};
    // Tracks of different clips that write the same property of the same object share a number; a
    // new pair gets the next one.
    track.channel = static_cast<int>(std::ranges::find(m_channels, channel) - m_channels.begin());
    if (track.channel == static_cast<int>(m_channels.size())) m_channels.push_back(channel);
  }
}

void AnimatorGraph::Prepare(Layer& layer) {
  layer.writes.clear();
  for (const Channel& channel : m_channels) {
    // Names are compared whole, so "Arm" does not include "Arm/Hand".
    layer.writes.push_back(layer.moves.empty() || std::ranges::count(Words(layer.moves), channel.object) > 0);
  }
  for (State& state : layer.states) Prepare(state);
  for (Transition& go : layer.transitions) {
    go.fromIndex = go.from == "*" ? -1 : IndexOf(layer.states, go.from);
    go.toIndex = IndexOf(layer.states, go.to);
    Prepare(go);
  }
  std::erase_if(layer.transitions, [this](const Transition& go) {
    // An unknown from also has index -1, which means any state, so only the name tells them apart.
    // Kept, such a transition would start from everywhere.
    const bool isLost = go.toIndex < 0 || (go.fromIndex < 0 && go.from != "*");
    if (isLost) Fault("a transition leads from " + go.from + " to " + go.to + ", but one of them is unknown");
    return isLost;
  });
}

void AnimatorGraph::Prepare(State& state) {
  // A plain clip is treated as a mix of one, so that players need to know motions only.
  if (!state.clip.empty() && state.motions.empty()) state.motions = {{state.clip}};
  for (Motion& motion : state.motions) {
    motion.index = IndexOf(clips, motion.clip);
    if (motion.index < 0) Fault("state " + state.name + " names the unknown clip " + motion.clip);
  }
  std::erase_if(state.motions, [](const Motion& motion) { return motion.index < 0; });
  state.numbers.clear();
  for (std::string_view number : Words(state.by)) state.numbers.push_back(ParameterId(number));
  if (state.numbers.size() < 2) {
    // With fewer than two numbers there is no second axis, so a y cannot count.
    for (Motion& motion : state.motions) motion.at.y = 0;
  }
}

void AnimatorGraph::Prepare(Transition& go) {
  go.conditions.clear();
  go.firesOnTrigger = false;
  for (std::string_view word : Words(go.when)) {
    std::size_t test = word.find_first_of("=<>");
    bool isNegated = word[0] == '!';
    // "Open" becomes Open != 0 and "!Open" becomes Open = 0. "Speed>0.1" starts as the former and
    // gets its '>' and 0.1 below. Without a comparison test is npos, and substr stops at the end
    // of the word.
    Condition condition{ParameterId(word.substr(isNegated, test - isNegated)), isNegated ? '=' : '!', 0};
    if (test != word.npos) {
      double value = 0;
      if (!FromText(word.substr(test + 1), value)) Fault("\"" + go.when + "\" compares with no number");
      condition.test = word[test];
      condition.value = static_cast<float>(value);
    }
    const Parameter* parameter = FindParameter(condition.id);
    go.firesOnTrigger |= parameter && parameter->kind == "trigger";
    go.conditions.push_back(condition);
  }
}

const bool AnimatorOverride::s_known = AddType<AnimatorOverride>("AnimatorOverride");

// The graph must have been loaded before, since its layers are copied with their transitions
// already expanded. Expanding them here again would double some.
void AnimatorOverride::OnLoaded() {
  if (!graph) return Fault("replaces clips of no graph");
  parameters = graph->parameters;
  layers = graph->layers;
  for (const Clip& clip : clips) {
    if (IndexOf(graph->clips, clip.name) < 0) Fault("replaces the unknown clip " + clip.name);
  }
  for (const Clip& clip : graph->clips) {
    if (IndexOf(clips, clip.name) < 0) clips.push_back(clip);
  }
  // Clips may stand in another order here than in the graph, so the copied indices and channels
  // have to be found anew.
  Prepare();
}

}  // namespace engine
