/*
 * Turns each move of a dragged card into a forecast. ShowPreview builds the ghosts under the
 * finger once, then moves them and asks the coach anew: EnableSnapDropIndicator works out a
 * Formation, ShowFormation draws it, ShowNextPlay announces the play and UpdatePlayType feeds the
 * band. The formation's ghosts and arrows are hidden at the start of each pass and shown again
 * where needed. HidePreview ends the drag, while OnCardPlayed detaches the ghosts that are to
 * outlive it. m_gamePreview and m_currentCard are set and cleared together, so the later steps use
 * the card without a check.
 */
#include "client/match/underlays/drop_preview.h"

#include "client/app/content/id_collections.h"
#include "client/app/core/app_core.h"
#include "client/match/effects/effect_manager.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/underlays/relocation_band.h"
#include "client/match/underlays/underlay_controller.h"
#include "client/match/underlays/unit_ghost.h"
#include "client/match/underlays/with_hand.h"
#include "client/match/units/unit.h"
#include "sim/host/card_template.h"
#include "sim/schema/frame.h"
#include "sim/units/unit_view.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP kLastMomentToRelocate = FP_0_50;  // seconds before the snap

bool CanTakeTheBall(ZarnPosition role) {
  return role == ZarnPosition::ORunningBack || role == ZarnPosition::OWideReceiver;
}

}  // namespace

DEFINE_FIELDS(SelectorPreviewOverrider, Component, m_dropIndicatorColor);

void SelectorPreviewOverrider::OnWake() {
  m_relocateIndicator = engine::FindFirst<RelocateIndicatorUI>();
  WithHand(*this, [this](CardSelectorUI& hand) {
    m_cardSelector = hand;
    hand.EventShowPreview.Add(*this, [this](const SDK::CardTemplate* card, Vec3 point) { ShowPreview(card, point); });
    hand.EventHidePreview.Add(*this, [this] { HidePreview(); });
    hand.EventCardPlayed.Add(*this, [this](Vec3, const SDK::CardTemplate*, int) { OnCardPlayed(); });
  });
}

const Coach& SelectorPreviewOverrider::GetCoach(Frame& f) const {
  // Reached only by way of the hand's preview event, so m_cardSelector is set by then.
  return *f.GetGameData().GetCoach(f, f.GetTeam(m_cardSelector->TeamIdx()).Ref());
}

// ---- The drag

void SelectorPreviewOverrider::ShowPreview(const SDK::CardTemplate* card, Vec3 position) {
  // Ghosts remove themselves, for one when an earlier card is refused; the dragged card must not go unseen then.
  if (m_gamePreview && m_gamePreview->ChildCount() == 0) HidePreview();
  // The card is taken up once, when there is no preview yet; further calls only move what was
  // built, until HidePreview clears it.
  if (!m_gamePreview) {
    const ZarnCardTemplate* dragged = ZarnCardTemplate::Of(card);
    if (!dragged || !dragged->GetUnitAttributes()) return;
    m_currentCard = dragged;
    BuildPreview();
  }
  m_gamePreview->SetPosition(position);
  Frame* f = QuantumHelper::CurrentFrame();
  // Without a frame the ghosts still follow the finger, but nothing is forecast.
  if (!f) return;
  EnableSnapDropIndicator(*f, ToField(position));
  UpdatePlayType(*f, ToField(position));
}

void SelectorPreviewOverrider::BuildPreview() {
  m_gamePreview = engine::CreateObject("preview");
  for (const ZarnEntity& entity : m_currentCard->Entities()) {
    UnitGhost* ghost = CreateGhost(entity, true);
    if (!ghost) continue;
    ghost->GetObject().SetParent(m_gamePreview);
    // Local to the preview object, so ShowPreview moves the whole group by setting one position.
    ghost->GetObject().SetLocalPosition(ToWorld(entity.deploymentPositionOffset));
  }
}

void SelectorPreviewOverrider::HidePreview() {
  if (auto* underlays = ArchetypeUnderlaysController::Instance()) underlays->SetTempPlayType(PlayType::None, false);
  // The formation's entries point at entities of the current card, so they go before m_currentCard
  // is dropped.
  DestroyGhosts();
  DisableIndicators();
  if (m_gamePreview) Destroy(*m_gamePreview);
  m_gamePreview = nullptr;
  m_currentCard = nullptr;
  HidePlayTypePredictionEvent.Raise();
  if (m_relocateIndicator) m_relocateIndicator->SetTempPlayType(PlayType::None);
}

// The ghosts in the formation, or else those under the finger, stay behind until their units come.
void SelectorPreviewOverrider::OnCardPlayed() {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f || !m_gamePreview) return;
  std::vector<UnitGhost*> kept;
  for (FormationGhost& entry : m_unitsPreviewGhosts) {
    // Taking the ghost out of its entry saves it from DestroyGhosts below, which then removes just
    // the hidden ones that are left over.
    if (entry.ghost && entry.ghost->GetObject().ActiveSelf()) kept.push_back(std::exchange(entry.ghost, nullptr).Get());
  }
  // No formation ghost is visible when relocation was not possible, so the ones under the finger
  // are kept instead.
  if (kept.empty()) kept = m_gamePreview->GetAllBelow<UnitGhost>();
  for (UnitGhost* ghost : kept) {
    ghost->SetCardOrder(f->GetGameData().currentState.playerIncrementalIndex);
    // Detached from m_gamePreview, or HidePreview would destroy them along with it.
    ghost->GetObject().SetParent(nullptr);
  }
  DestroyGhosts();
}

// ---- The formation

void SelectorPreviewOverrider::EnableSnapDropIndicator(Frame& f, FPVector2 dropPoint) {
  // Everything is hidden first, because the new drop point may need fewer arrows and ghosts than
  // the last one.
  DisableIndicators();
  DisableGhosts();
  const ZarnGameData& data = f.GetGameData();
  if (!data.OnSnapTypeMainPhase() || f.GetDebugConfig()->fields.hideOnFieldGameplayEffects) {
    return HideNextPlayFeedback.Raise();
  }

  Formation formation;
  // The comparison is strict: with 0.6 seconds left the coach may still move units, with exactly
  // 0.5 he may not.
  formation.canRelocate =
      data.currentState.gamePhase == GamePhase::PreSnap && data.phaseTimer.time > kLastMomentToRelocate;
  for (const ZarnEntity& entity : m_currentCard->Entities()) {
    // Entities without attributes get no place, so dropped and finalPositions count only the
    // others. ShowFormation has to skip the same ones to keep its index in step.
    if (!entity.attributes) continue;
    const FPVector2 place = dropPoint + entity.deploymentPositionOffset;
    formation.dropped.push_back({place, entity.attributes->Role(), entity.attributes->Archetype()});
    // The drop point serves as the final position unless the coach is asked below.
    formation.finalPositions.push_back(place);
  }
  if (formation.canRelocate) {
    // The coach works out the room to be made, and only then are formation ghosts drawn. Otherwise
    // just the next play is shown, reckoned from the plain drop points.
    GetCoach(f).GetAreaPositionsForPlayers(f, formation.dropped, formation.finalPositions, formation.relocations);
    ShowFormation(f, formation);
  }
  ShowNextPlay(f, formation);
}

// Arrows are drawn only when somebody has to make room.
void SelectorPreviewOverrider::ShowFormation(Frame& f, const Formation& formation) {
  std::size_t arrows = 0;
  for (const RelocateUnit& move : formation.relocations) {
    ShowArrow(arrows++, move.deployPosition, move.newPosition);
    const ZarnUnit& unit = *f.Get(move.unitRef);
    ShowFormationGhost(*unit.GetCard()->GetEntity(unit.cardEntityIndex), move.unitRef, move.newPosition);
  }
  std::size_t index = 0;
  for (const ZarnEntity& entity : m_currentCard->Entities()) {
    if (!entity.attributes) continue;
    // The count doubles as the test. Two relocations take arrows 0 and 1, so a dragged card with
    // two units gets 2 and 3; with no relocation the count stays 0 and no arrow is drawn.
    if (arrows > 0) ShowArrow(arrows++, formation.dropped[index].position, formation.finalPositions[index]);
    ShowFormationGhost(entity, {}, formation.finalPositions[index++]);
  }
}

// ---- The next play

// Backs, receivers, carrier and snapper, each where he would stand after the drop.
std::vector<PositionRoleUnit> SelectorPreviewOverrider::UnitsForNextPlay(Frame& f, const Formation& formation) const {
  const Coach& coach = GetCoach(f);
  const GameState& state = f.GetGameData().currentState;
  std::vector<PositionRoleUnit> units;
  for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.team != coach.team) continue;
    PositionRoleUnit entry = PositionRoleUnit::Of(unit);
    // A back or receiver who is being blocked drops out, unless he is the carrier or the snapper.
    bool involved = (CanTakeTheBall(entry.positionRole.role) && !UnitView(unit.Ref()).IsBeingBlocked(f)) ||
                    unit.Ref() == state.ballCarrier || unit.Ref() == state.ballSnapper;
    for (const RelocateUnit& move : formation.relocations) {
      // A unit that is moved joins whatever its role, and with its new place, so that the line to
      // the target ends where he would stand.
      if (move.unitRef == unit.Ref()) entry.positionRole.position = move.newPosition, involved = true;
    }
    if (involved) units.push_back(entry);
  }
  return units;
}

void SelectorPreviewOverrider::ShowNextPlay(Frame& f, const Formation& formation) {
  const Coach& coach = GetCoach(f);
  if (!coach.CanCalculateNextPlay(f)) return HideNextPlayFeedback.Raise();
  const PlayCall call = coach.GetPlayType(f);
  ShowPlayTypePredictionEvent.Raise(call.playType);
  if (!f.GetGameData().GetBallCarrier(f) &&
      std::ranges::count(formation.finalPositions, coach.GetBallCarrierFormationPosition(f)) == 0) {
    Logger::LogError("CalculateNextPlay.BallCarrierAttributes is null! This should not happend");
  }

  const std::vector<PositionRoleUnit> units = UnitsForNextPlay(f, formation);
  // The target is sought among the units already on the field, with their places after the move; a
  // unit that is not in the list gets no feedback.
  const auto target = std::ranges::find(units, call.unit, &PositionRoleUnit::unitRef);
  // A run counts only when the ball changes hands. If the carrier is to run himself there is no
  // target to point at, and the feedback is hidden, while a pass is shown whenever its target is
  // found.
  const bool handsOver = call.playType == PlayType::Run && !f.GetGameData().IsBallCarrier(call.unit);
  if (target == units.end() || (call.playType != PlayType::Pass && !handsOver)) return HideNextPlayFeedback.Raise();
  const bool nobodyMoves = formation.relocations.begin() == formation.relocations.end();
  ShowNextPlayFeedback.Raise(target->positionRole, ToWorld(target->positionRole.position), nobodyMoves, call.playType);
}

// Unlike the line to the next target, the band counts the dragged card in.
void SelectorPreviewOverrider::UpdatePlayType(Frame& f, FPVector2 dropPoint) {
  const Coach& coach = GetCoach(f);
  if (!m_relocateIndicator || f.GetGameData().currentState.gamePhase != GamePhase::PreSnap) return;
  if (!coach.isPlayingOffense) return;
  ZarnTempUnit dragged(m_currentCard->Asset());
  dragged.position = dropPoint;
  dragged.teamIdx = m_cardSelector->TeamIdx();
  // The coach is handed a temporary unit that lives only for this call, so neither its address nor
  // call.card may be stored.
  const IUnit* const cards[] = {&dragged};
  const PlayCall call = coach.GetPlayType(f, cards);
  m_relocateIndicator->SetTempPlayType(call.playType);
  if (auto* underlays = ArchetypeUnderlaysController::Instance()) {
    // Comparing addresses tells whether the coach's choice fell on the dragged card itself.
    underlays->SetTempPlayType(call.playType, call.card == &dragged);
  }
}

// ---- Ghosts and arrows

UnitGhost* SelectorPreviewOverrider::CreateGhost(const ZarnEntity& entity, bool showUnderlay) const {
  if (!entity.attributes) return nullptr;
  const engine::Asset<UnitAssets> assets = UnityCore::Instance()->UnitAssetsCollection()->GetAsset(entity.assetId);
  if (!assets || !assets->entityPrefab) return nullptr;
  return &UnitGhost::Create(*m_currentCard, *assets->entityPrefab->root->Get<Unit>()->Model(), Vec3(0), showUnderlay);
}

void SelectorPreviewOverrider::ShowFormationGhost(const ZarnEntity& entity, EntityRefOf<ZarnUnit> unit,
                                                  FPVector2 place) {
  auto entry = std::ranges::find_if(
      m_unitsPreviewGhosts, [&](const FormationGhost& other) { return other.entity == &entity && other.unit == unit; });
  if (entry == m_unitsPreviewGhosts.end()) entry = m_unitsPreviewGhosts.insert(entry, {&entity, unit, nullptr});
  // An entry without a ghost gets one here; if none can be made, it stays null and is tried again
  // at the next move.
  if (!entry->ghost) entry->ghost = CreateGhost(entity, false);
  if (!entry->ghost) return;
  entry->ghost->GetObject().SetPosition(ToWorld(place));
  entry->ghost->SetActive(true);
}

void SelectorPreviewOverrider::ShowArrow(std::size_t index, FPVector2 from, FPVector2 to) {
  // The list grows by one arrow at a time, so callers must number the arrows from 0 without gaps.
  // A larger index would pass this test and reach beyond the end.
  if (index == m_indicators.size()) {
    const UIArrow::Look look{
        .style = UIArrow::ArrowStyle::Circle, .color = m_dropIndicatorColor, .headSize = {1, 1}, .circleSize = 0};
    m_indicators.push_back(EffectManager::Instance()->DrawUIArrow(Vec2(0), Vec2(0), look));
  }
  m_indicators[index]->SetActive(true);
  m_indicators[index]->UpdateArrow(AsVector2(from), AsVector2(to));
}

void SelectorPreviewOverrider::DisableIndicators() {
  for (const Ref<UIArrow>& arrow : m_indicators) arrow->SetActive(false);
}

void SelectorPreviewOverrider::DisableGhosts() {
  for (const FormationGhost& entry : m_unitsPreviewGhosts) {
    if (entry.ghost) entry.ghost->SetActive(false);
  }
}

void SelectorPreviewOverrider::DestroyGhosts() {
  // The list is emptied before the ghosts are destroyed; entries whose ghost OnCardPlayed has
  // taken are null and passed over.
  for (const FormationGhost& entry : std::exchange(m_unitsPreviewGhosts, {})) {
    if (entry.ghost) Destroy(entry.ghost->GetObject());
  }
  HideNextPlayFeedback.Raise();
}

}  // namespace Kalvon::ZarnVorda
