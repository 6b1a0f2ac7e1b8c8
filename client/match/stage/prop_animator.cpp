/*
 * Shows an entity's simulated animation on its view. Each frame the updater finds the
 * KalvonAnimator that the view's entity carries and hands its current index and variant to Show,
 * which changes the graph when the animation's name changes. m_lastAnimation remembers the switch
 * that is on.
 */
#include "client/match/stage/prop_animator.h"

#include "client/match/stage/quantum_helper.h"
#include "client/match/stage/view_updater.h"
#include "sim/schema/match_game.h"
#include "sim/units/kalvon_animator.h"

namespace Kalvon::ZarnVorda {
namespace {

// Takes the frame from the game itself, not from QuantumHelper::CurrentFrame, so views find their
// entities before the match has started too.
Entity* EntityOfView(const Object& view) {
  const auto* root = view.Get<EntityPrefabRoot>();
  Frame* frame = QuantumHelper::Game() ? QuantumHelper::Game()->CurrentFrame() : nullptr;
  return root && frame ? frame->Get(root->entityRef) : nullptr;
}

}  // namespace

DEFINE_FIELDS(KalvonAnimatorUpdater, Component, m_randomVariationParameter);

const KalvonAnimator* KalvonAnimatorUpdater::FindPlaying() const {
  Entity* entity = EntityOfView(GetObject());
  if (!entity) return nullptr;
  const KalvonAnimator* found = nullptr;
  // Goes through the carriers of the component and compares addresses. The game and its frame
  // exist here, since the entity was found through them.
  QuantumHelper::Game()->CurrentFrame()->Each<KalvonAnimator>(
      [&](const Entity& carrier, const KalvonAnimator& playing) {
        if (&carrier == entity) found = &playing;
      });
  return found;
}

void KalvonAnimatorUpdater::OnStart() {
  const std::string& name = GetObject().name;
  if (!GetObject().GetBelow<engine::Animator>()) {
    Logger::LogError("{} lacks the Animator that shows the simulation's animator states", name);
    // Switched off because Show can't work without an Animator. A missing entity, below, only ends
    // these checks: OnFrame goes on looking for it.
    return SetEnabled(false);
  }
  if (!EntityOfView(GetObject())) return;
  if (!FindPlaying()) return Logger::LogError("The entity of {} has no KalvonAnimator component", name);
  if (!FindPlaying()->data) Logger::LogError("The KalvonAnimator of {} has no KalvonAnimatorData reference", name);
}

void KalvonAnimatorUpdater::OnFrame() {
  const KalvonAnimator* playing = FindPlaying();
  if (playing && playing->data) Show(*playing->data, playing->currentAnimIdx, playing->randomAnimIdx);
}

void KalvonAnimatorUpdater::Show(const KalvonAnimatorData& data, std::size_t animation, int variant) {
  // An index past the list gives the empty name, which turns the last switch off and puts none on.
  const std::string name = animation < data.animations.size() ? data.animations[animation] : "";
  // The name alone decides, so a new variant of the running animation waits until the name
  // changes.
  if (name == m_lastAnimation) return;
  engine::Animator& animator = *Ref(GetObject().GetBelow<engine::Animator>());
  if (!m_lastAnimation.empty()) animator.SetBool(m_lastAnimation, false);
  m_lastAnimation = name;
  if (name.empty()) return;
  // The variant goes in before the switch, so that it is already there when the graph reacts.
  animator.SetInteger(m_randomVariationParameter, variant);
  animator.SetBool(name, true);
}

}  // namespace Kalvon::ZarnVorda
