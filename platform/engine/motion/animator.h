#pragma once
// Plays the clips of an animator graph, one state per layer, on the objects below it.

#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/draw/assets.h"

namespace engine {

class AnimatorGraph : public DataAsset {
 public:
  int LayerCount() const;
};  // an override is one too
class Animator : public Component {
 public:
  struct Id {
    int hash;
    Id(int hash) : hash(hash) {}
    Id(const char* name);
    Id(const std::string& name);
  };  // the same for the life of the process
  void SetBool(Id, bool);
  void SetInteger(Id, int);
  void SetFloat(Id, float);
  void SetTrigger(Id);
  void ResetTrigger(Id);
  bool GetBool(Id) const;
  int GetInteger(Id) const;
  float GetFloat(Id) const;
  enum class Kind { Float, Integer, Bool, Trigger };
  struct Parameter {
    std::string name;
    Kind kind;
    Id id;
  };
  std::vector<Parameter> Parameters() const;  // in the graph's order
  void Play(std::string_view state, int layer = 0);
  std::string CurrentState(int layer = 0) const;
  int LayerCount() const;
  float speed = 1;
  Asset<AnimatorGraph> graph;  // another graph or override starts from its first state
};
class StateBehaviour : public Authored {
 public:
  virtual void OnStateEnter(Animator&) {}
};

}  // namespace engine
