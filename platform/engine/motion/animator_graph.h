#pragma once
// What an animator plays: states with their clips, and the transitions between them.
//
//   <AnimatorGraph>
//     <parameter name="Open" kind="trigger"/>
//     <layer>
//       <state name="Closed" clip="rattle" loop="true"/> <state name="Open" clip="open"/>
//       <go from="*" to="Open" when="Open" blend="0.1"/>
//     </layer>
//     <clip name="open" length="0.8"> <track object="Lid" property="turn" keys="0:0 0.8:110"/> </clip>
//     ...

#include <optional>
#include <string>
#include <vector>

#include "platform/engine/motion/clip.h"

namespace engine {

class Animator;

int IdOfName(std::string_view name);  // the same for the life of the process
std::string NameOfId(int id);

// Runs when the state that holds it is entered.
class StateBehaviour : public Authored {
 public:
  virtual void OnStateEnter(Animator&) {}
};

class AnimatorGraph : public DataAsset {
 public:
  struct Parameter {
    std::string name, kind = "number";  // or "trigger", "bool"
    RECORD(name, kind)
    int id = 0;
  };
  // Part of a state that mixes clips by one number or two.
  struct Motion {
    std::string clip;
    Vec2 at{0};
    RECORD(clip, at)
    int index = -1;
  };
  struct State {
    std::string name, clip;
    std::string on;  // "Catch Jump": triggers that lead here from any state, "*": all that no other state of the layer
                     // names. They need no <parameter>, but the state needs a way out that waits for none.
    std::string next;  // the state that follows when the clip has played
    bool loop = false;
    float speed = 1;
    std::string by;  // the numbers that decide: "Forward" or "Forward Strafing"
    std::vector<Motion> motions;
    std::vector<std::shared_ptr<StateBehaviour>> behaviours;
    void Describe(Fields& fields) {
      fields("name, clip, on, next, loop, speed, by, motion, behaviours", name, clip, on, next, loop, speed, by,
             motions, behaviours);
    }
    std::vector<int> numbers;  // ids of by
  };
  struct Condition {
    int id = 0;
    char test = '!';  // one of ! = < >; "Name" is Name != 0
    float value = 0;
  };
  struct Transition {
    std::string from, to;          // "*", "Idle" or "Idle Walk"
    std::string when{};            // "Idle !Open Speed>0.1": all must hold
    std::optional<float> after{};  // share of the clip that must have played
    std::optional<float> blend{};  // seconds; otherwise the layer's
    RECORD(from, to, when, after, blend)
    int fromIndex = -1, toIndex = -1;  // -1: from any state
    std::vector<Condition> conditions{};
    bool firesOnTrigger = false;
  };
  struct Layer {
    float blend = 0;
    std::string moves;          // the only objects that it moves, over what the layers before it do; empty: all
    std::vector<State> states;  // the first is the start
    std::vector<Transition> transitions;
    void Describe(Fields& fields) { fields("blend, moves, state, go", blend, moves, states, transitions); }
    std::vector<bool> writes;  // by channel
  };

  // Something that clips write, whichever of them does.
  struct Channel {
    std::string object;
    ClipTrack::Property property;
    bool operator==(const Channel&) const = default;
  };

  void Describe(Fields& fields) override { fields("parameter, layer, clip", parameters, layers, clips); }
  void OnLoaded() override;

  int LayerCount() const { return static_cast<int>(layers.size()); }
  const Parameter* FindParameter(int id) const;
  const std::vector<Channel>& Channels() const { return m_channels; }

  std::vector<Parameter> parameters;
  std::vector<Layer> layers;
  std::vector<Clip> clips;

 protected:
  void Prepare();

 private:
  void AddTransitionsOfStates(Layer& layer);
  void Prepare(Layer& layer);
  void Prepare(State& state);
  void Prepare(Transition& go);
  void Prepare(Clip& clip);
  int ParameterId(std::string_view name);

  std::vector<Channel> m_channels;
  static const bool s_known;
};

// Another graph with clips of the same names replaced.
class AnimatorOverride : public AnimatorGraph {
 public:
  void Describe(Fields& fields) override { fields("graph, clip", graph, clips); }
  void OnLoaded() override;

  Asset<AnimatorGraph> graph;

 private:
  static const bool s_known;
};

}  // namespace engine
