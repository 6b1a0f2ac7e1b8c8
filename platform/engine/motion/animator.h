#pragma once
// Plays an animator graph on the objects below it: one state per layer, led by parameters.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/motion/animator_graph.h"

namespace engine {

class GraphPlayer;

class Animator : public Component {
  DECLARE_FIELDS();

 public:
  // Of a parameter, made from its name.
  struct Id {
    int hash;
    Id(int hash) : hash(hash) {}
    Id(std::string_view name) : hash(IdOfName(name)) {}
    Id(const char* name) : Id(std::string_view(name)) {}
    Id(const std::string& name) : Id(std::string_view(name)) {}
  };

  Animator();
  ~Animator() override;

  Asset<AnimatorGraph> graph;  // another one starts from its first state
  float speed = 1;             // 0 holds everything

  // An unknown parameter does nothing, with one warning.
  void SetBool(Id id, bool value) { Set(id, value ? 1 : 0); }  // true fires a trigger
  void SetInteger(Id id, int value) { Set(id, static_cast<float>(value)); }
  void SetFloat(Id id, float value) { Set(id, value); }
  void SetTrigger(Id id) { Set(id, 1); }  // stays set until a transition has used it
  void ResetTrigger(Id id) { Set(id, 0); }
  bool GetBool(Id id) const { return GetFloat(id) != 0; }
  int GetInteger(Id id) const { return static_cast<int>(GetFloat(id)); }
  float GetFloat(Id id) const;

  enum class Kind { Float, Integer, Bool, Trigger };
  struct Parameter {
    std::string name;
    Kind kind;
    Id id;
  };
  std::vector<Parameter> Parameters() const;  // in the graph's order

  void Play(std::string_view state, int layer = 0);  // from its beginning, at once
  std::string CurrentState(int layer = 0) const;
  int LayerCount() const { return graph ? graph->LayerCount() : 0; }

 private:
  friend class Animators;
  friend class GraphPlayer;
  void OnEnable() override;
  void OnDisable() override;
  void Set(Id id, float value);
  const std::shared_ptr<GraphPlayer>& Player();  // of the present graph; null without one

  std::vector<std::pair<int, float>> m_values;
  std::shared_ptr<GraphPlayer> m_player;  // shared: a clip may hide its own animator while it is played
};

}  // namespace engine
