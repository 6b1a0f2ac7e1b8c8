/*
 * Prepares two kinds of flight for the shared base class. The card flight makes a hidden copy of a
 * cell and hands it out as the prefab; the trophy flight sets how many icons fly and between which
 * values the number counts. Both setters have to be called before the flight starts, because it
 * reads what they stored.
 */
#include "client/ui/effects/reward_flights.h"

#include "client/app/core/app_core.h"
#include "client/ui/controls/selectable_item.h"
#include "platform/engine/input/input.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(SpawnAndDirectVFXCardAfterPurchase, SpawnAndDirectVFX);

void SpawnAndDirectVFXCardAfterPurchase::SetDesiredTargetAsPrefab(const SelectableItemBase& item) {
  // The template of the last purchase goes first, so only one is kept at a time.
  if (m_card) engine::Destroy(m_card->GetObject());
  Object& copy = engine::Copy(item.GetObject(), m_spawnPivot);
  // The copied cell may bring a canvas group of its own; one is added only where it has none.
  m_card = copy.Get<CanvasGroup>() ? copy.Get<CanvasGroup>() : &copy.Add<CanvasGroup>();
  m_card->alpha = 0;
  m_card->interactable = m_card->blocksTouches = false;
}

DEFINE_FIELDS(SpawnAndDirectVFXMatchUITrophies, SpawnAndDirectVFX);

void SpawnAndDirectVFXMatchUITrophies::SetLastSkillRating(int lastSkillRating, int lastObtainedTrophies) {
  m_amountOfObjectsSpawned = lastObtainedTrophies;
  m_currentIntervalValue = lastSkillRating;
  // The end is the user's present rating, not the sum of the two arguments. With (1180, 20) and a
  // present rating of 1200, twenty icons fly while the count starts at 1180.
  m_endValueTarget = SDK::SignedInUser().SkillRating();
}

// Without icons nothing would count the old number up again.
void SpawnAndDirectVFXMatchUITrophies::OnStartAnimation(std::function<void()> realStartAction) {
  ShowCountedValue(m_amountOfObjectsSpawned > 0 ? m_currentIntervalValue : m_endValueTarget);
  SpawnAndDirectVFX::OnStartAnimation(std::move(realStartAction));
}

// A trial run, for developers only: players have a keyboard too.
void SpawnAndDirectVFXMatchUITrophies::OnFrame() {
  if (!engine::KeyWentDown(engine::Key::Digit0) || !UnityCore::ShowDebugOptions()) return;
  const int rating = SDK::SignedInUser().SkillRating();
  // Whole-number division: a rating of 1005 gives a start of 904 and 100 icons.
  SetLastSkillRating(rating * 9 / 10, rating / 10);
  SpawnAndFollowTarget();
}

}  // namespace Kalvon::ZarnVorda
