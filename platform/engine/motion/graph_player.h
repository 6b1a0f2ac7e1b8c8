#pragma once
// One animator's way through its graph. For the engine's own use.

#include <vector>

#include "platform/engine/motion/animator.h"

namespace engine {

// What a channel of the graph writes on this animator's objects.
struct ClipTarget {
  Ref<Object> object;
  bool wasFound = false;
  Ref<Component> component;  // holds what the pointers below point to
  float* number = nullptr;
  Colour* colour = nullptr;
  Asset<Sprite>* sprite = nullptr;

  static ClipTarget Find(Object& root, const AnimatorGraph::Channel& channel);
  Vec4 Read(ClipTrack::Property property) const;
  void Write(ClipTrack::Property property, Vec4 value) const;
};

class GraphPlayer {
 public:
  GraphPlayer(Animator& animator, Asset<AnimatorGraph> graph);

  const AnimatorGraph& Graph() const { return *m_graph; }
  void Step(float seconds);
  void Enter(int layer, int state, float blend = 0);
  const AnimatorGraph::State* Current(int layer) const;

 private:
  struct Playing {
    const AnimatorGraph::State* state = nullptr;
    double played = 0;    // in lengths of its clip
    bool isNew = true;    // notices at its very beginning are still to be sent
    bool isDone = false;  // has written its end, and leaves what it wrote to others
  };
  struct Layer {
    Playing now, before;
    float blended = 0, blend = 0;  // seconds
  };
  struct Mix {
    const Clip* clip;
    float weight;
  };

  void Go(int layer);
  bool Holds(const AnimatorGraph::Transition& go, const Playing& now) const;
  void Weigh(const AnimatorGraph::State& state);  // fills m_mix
  void Move(Playing& playing, float seconds, std::vector<const ClipEvent*>* passed);
  void Add(const Playing& playing, float weight);
  void Write(const std::vector<bool>& writes);  // by channel
  void Bind();

  Animator& m_animator;
  Asset<AnimatorGraph> m_graph;
  std::vector<Layer> m_layers;
  std::vector<ClipTarget> m_targets;  // by channel
  std::vector<int> m_usedTriggers;

  // Of the layer that is being written.
  std::vector<Mix> m_mix;
  std::vector<Vec4> m_values;
  std::vector<float> m_weights;
};

}  // namespace engine
