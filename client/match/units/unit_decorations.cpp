/*
 * Ties small extras to the match. Card labels get the word that suits the play, through a function
 * which is handed to the app once and asks for the match data at each call. Objects tied to events
 * are let through for one side's units, and animation clips set off the ball's fade and the dust.
 */
#include "client/match/units/unit_decorations.h"

#include "client/app/core/app_core.h"
#include "client/match/effects/effect_manager.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/stage/view_updater.h"
#include "client/match/units/animation_events.h"
#include "client/ui/sound/sound_manager.h"
#include "platform/base/text.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// From "One Two" it gives "One", or "Two" if second is set. A name without a blank comes back
// whole, and later blanks stay in the second part.
std::string_view WordOf(std::string_view name, bool second) {
  const std::size_t blank = name.find(' ');
  if (blank == std::string_view::npos) return name;
  return second ? name.substr(blank + 1) : name.substr(0, blank);
}

}  // namespace

DEFINE_FIELDS(UnitLabelsManager, Component, m_kickerDisplayName, m_catcherDisplayName, m_punterDisplayName);

void UnitLabelsManager::OnStart() {
  if (UnityCore* app = UnityCore::Instance()) app->GetCardLabelFunc = LabelFunction();
}

std::function<std::string(std::string_view)> UnitLabelsManager::LabelFunction() const {
  // Captures copies of the names instead of this, so the function still works when the component
  // is gone.
  return [kicker = m_kickerDisplayName, catcher = m_catcherDisplayName,
          punter = m_punterDisplayName](std::string_view name) -> std::string {
    if (const ZarnGameData* game = QuantumHelper::GameData()) {
      if (QuantumHelper::Config()->hideOnFieldLabels) return {};
      const bool isKicker = base::EqualsIgnoringCase(name, kicker);
      // The punt is tested first, or the kicker's card would fall through to the choice between
      // its two words.
      if (isKicker && game->OnPunt()) {
        name = punter;
      } else if (isKicker || base::EqualsIgnoringCase(name, catcher)) {
        name = WordOf(name, game->OnKickoffTypeMainPhase());
      }
    }
    return UnityCore::GetCardLabelLocalized(name);
  };
}

DEFINE_FIELDS(UnitActivateOnEvent, ActivateOnEvent, m_userType);

bool UnitActivateOnEvent::CanActivate(Frame& frame) {
  const ZarnUnit* unit = frame.Get(Ref(GetObject().Get<EntityPrefabRoot>())->UnitRef());
  // A missing unit activates neither side.
  return unit && QuantumHelper::IsLocalTeam(unit->team) == (m_userType == UserType::User);
}

DEFINE_FIELDS(UnitAnimationEvents, Component, &UnitAnimationEvents::BallFade, &UnitAnimationEvents::SpawnDust);

void UnitAnimationEvents::BallFade(float value) {
  AnimationEventsDispatcher::Instance().floatActions.CallAction(AnimationEventsDispatcher::kFadeBall, value);
}

void UnitAnimationEvents::SpawnDust() {
  WWiseManager::Play("PlayBallHitGround");
  // The sound is played even where there is no effect manager.
  if (!EffectManager::Instance()) return;
  const float size = engine::RandomFloat(0.3f, 0.48f);
  EffectManager::Instance()->SpawnDust(GetObject().Position()).SetLocalScale({size, size, 1});
}

DEFINE_FIELDS(UnitHair, Component);

}  // namespace Kalvon::ZarnVorda
