#pragma once
// Clips call operations of their own object only. These two carry such a call further.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Actions by name, for the whole game. Each ends with its owner.
class AnimationEventsDispatcher {
 public:
  template <class T>
  class Actions {
   public:
    base::HandlerId AddAction(const std::string& name, const base::Lifetime& owner, std::function<void(T)> action) {
      return m_actions[name].Add(owner, std::move(action));
    }
    void RemoveAction(const std::string& name, base::HandlerId action) { m_actions[name].Remove(action); }
    void CallAction(const std::string& name, T value) { m_actions[name].Raise(value); }

   private:
    std::map<std::string, Event<T>> m_actions;
  };

  static constexpr char kFadeBall[] = "fade_ball";

  static AnimationEventsDispatcher& Instance();

  Actions<int> intActions;
  Actions<float> floatActions;
  Actions<std::string> stringActions;
  Actions<Ref<Object>> objectActions;
};

// Runs what is listed under the key that a clip names.
class AnimatorEventsBaseHandler : public Component {
  DECLARE_FIELDS();

 public:
  struct VFXAnimatorResponse {
    std::string key;
    std::function<void()> action;
  };

  void OnAnimatorResponse(const std::string& key);

  std::vector<VFXAnimatorResponse> animatorResponses;
  Ref<engine::Animator> animator;
};

}  // namespace Kalvon::ZarnVorda
