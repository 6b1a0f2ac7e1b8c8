#include "client/match/units/animation_events.h"

namespace Kalvon::ZarnVorda {

// A game reset destroys every owner, which leaves it as good as new.
AnimationEventsDispatcher& AnimationEventsDispatcher::Instance() {
  static AnimationEventsDispatcher dispatcher;
  return dispatcher;
}

DEFINE_FIELDS(AnimatorEventsBaseHandler, Component, animator, &AnimatorEventsBaseHandler::OnAnimatorResponse);

void AnimatorEventsBaseHandler::OnAnimatorResponse(const std::string& key) {
  for (const VFXAnimatorResponse& response : std::vector(animatorResponses)) {  // an action may change the list
    if (response.key == key && response.action) response.action();
  }
}

}  // namespace Kalvon::ZarnVorda
