/*
 * Places, tints, flips and times the signs, and keeps them in pools for reuse. OnFrame first makes
 * sure that a unit's sign still has its unit, then leaves the rest to the virtual Step. Signs of
 * units start a fade there that ends in TurnOff, while a ghost's sign stays until somebody turns
 * it off. The variant with a line replaces Step altogether and asks Aim where its second mark
 * belongs. Since objects are reused, TurnOff and Bind must clear what the last use left behind.
 */
#include "client/match/underlays/underlay.h"

#include "client/devtools/debug_config.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/quantum_helper.h"
#include "sim/rules/field_areas.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kUnderlayHeight = 0.04f;
constexpr float kLineGrowthSeconds = 0.5f;

}  // namespace

DEFINE_FIELDS(UnderlayBase, Component, unitTex, timeToDestroy, timeToFade, m_flipTextureOn, m_ghostAlpha,
              m_lastsAllPhase);

void UnderlayBase::TurnOn(Colour tint) {
  m_on = true;
  m_tint = tint;
}

void UnderlayBase::Init(EntityRefOf<ZarnUnit> unit, EntityRefOf<Team> team) {
  m_unitRef = unit;
  m_ghostAttributes = nullptr;
  Bind(team, 1);
}

void UnderlayBase::InitGhost(const UnitAttributes& attributes, EntityRefOf<Team> team) {
  m_unitRef = {};
  m_ghostAttributes = &attributes;
  Bind(team, m_ghostAlpha);
}

void UnderlayBase::Bind(EntityRefOf<Team> team, float alpha) {
  m_team = team;
  Paint({m_tint.r, m_tint.g, m_tint.b, m_tint.a * alpha});
  // Signs of the team with index 0 stay upright and the others are turned half round. This also
  // undoes a flip from an earlier use.
  unitTex->SetLocalEuler({0, 0, team.index == 0 ? 0 : 180});
}

void UnderlayBase::SetGhostPosition(Vec3 position) { PutOnField(*unitTex, ToField(position)); }

void UnderlayBase::SetState(bool state) {
  SetEnabled(state);
  if (!state || GetObject().ActiveSelf()) return;
  SetActive(true);
  // Brings the sign up to date at once, so that a reused one does not show at its old place. It
  // must be active by then, as StartFade passes over parts that are not.
  OnFrame();
}

void UnderlayBase::TurnOff() {
  m_on = false;
  m_animatorsInFade.clear();
  StopAll();
  SetActive(false);
}

void UnderlayBase::OnFrame() {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f) return;
  if (!IsGhost() && !f->Get(m_unitRef)) return TurnOff();  // a quarterback who was replaced, for one
  Step(*f);
}

void UnderlayBase::Step(Frame& f) {
  if (const ZarnUnit* unit = f.Get(m_unitRef)) {
    // After the snap the sign stays where it was and no longer follows the unit.
    if (f.GetGameData().currentState.gamePhase == GamePhase::PreSnap) PutOnField(*unitTex, unit->GetXZPosition());
    if (!unitTex->Get<engine::Animator>()) {
      Logger::LogWarning("{} This animator has not been asigned", GetObject().name);
    }
    // Without an animator no fade starts, so such a sign does not run out by itself.
    StartFade(*unitTex);
  }
  FlipTextureOnField();
}

void UnderlayBase::FlipTextureOnField() {
  const float x = unitTex->Position().x;
  if (m_flipTextureOn == FlipTexture::DontFlip || x == 0) return;
  // Sides are meant as the team sees them: x = 3 is on the right for index 0 and on the left for
  // the other. In the exact middle the sign keeps its last flip.
  const bool onItsRight = (x > 0) == (m_team.index == 0);
  const bool flipped = onItsRight == (m_flipTextureOn == FlipTexture::RightSideOfField);
  unitTex->SetLocalEuler({0, flipped ? 180 : 0, m_team.index == 0 ? 0 : 180});
}

void UnderlayBase::Paint(Colour colour) {
  for (auto* sprite : GetObject().GetAllBelow<engine::SpriteRenderer>(true)) sprite->colour = colour;
}

FPVector2 UnderlayBase::Place() const { return ToField(unitTex->Position()); }

void UnderlayBase::PutOnField(Object& mark, FPVector2 place) { mark.SetPosition(ToWorld(place, kUnderlayHeight)); }

void UnderlayBase::StartFade(const Object& part) {
  const Ref<engine::Animator> animator = part.Get<engine::Animator>();
  if (!animator || !part.ActiveInScene() || std::ranges::count(m_animatorsInFade, animator) > 0) return;
  m_animatorsInFade.push_back(animator);
  Run(FadeDestroy(animator));
}

float UnderlayBase::GetTimeToFade() const {
  const ZarnGameData* data = QuantumHelper::GameData();
  const bool allPhase = m_lastsAllPhase || (ZarnConfig::Config() && ZarnConfig::Config()->showUnderlaysAllPresnap);
  // The time left is read once, when the fade begins: with 12 seconds on the timer the sign waits
  // 12 instead of timeToFade.
  return data && allPhase ? ToFloat(data->phaseTimer.time) : timeToFade;
}

Routine UnderlayBase::FadeDestroy(Ref<engine::Animator> animator) {
  co_await engine::Seconds{GetTimeToFade()};
  animator->SetTrigger("End");
  co_await engine::Seconds{timeToDestroy};
  // Gives back the whole sign, not just this part. With two marks the fade that ends first
  // decides, and the StopAll in TurnOff ends the other.
  TurnOff();
}

// ---- With a line

DEFINE_FIELDS(UnderlayLineRendererBase, UnderlayBase, line, targetTex);

void UnderlayLineRendererBase::TurnOff() {
  m_grown = 0;
  UnderlayBase::TurnOff();
}

void UnderlayLineRendererBase::Paint(Colour colour) {
  UnderlayBase::Paint(colour);
  line->colour = colour;
}

const FieldArea* UnderlayLineRendererBase::GetClosestCoverageArea(Frame& f, ZarnPosition role) const {
  return f.Globals().fieldAreasData->CoverageZones().GetClosestAreaToPosition(f, m_team, role, Place().x);
}

void UnderlayLineRendererBase::Step(Frame& f) {
  const ZarnUnit* unit = f.Get(m_unitRef);
  if (unit) PutOnField(*unitTex, unit->GetXZPosition());

  // Either the unit or the ghost's attributes are there, because OnFrame turns off a sign that has
  // neither.
  const std::optional<FPVector2> target = Aim(f, (unit ? unit->GetAttributes() : m_ghostAttributes)->Role());
  const PlayField& field = *f.Globals().playField;
  targetTex->SetActive(target.has_value());
  line->SetActive(target && !field.IsOutOfBounds(f, Place()) && !field.IsOutOfBounds(f, *target));
  if (unit) {
    StartFade(*unitTex);
    StartFade(*targetTex);
  }
  if (!target) return;

  PutOnField(*targetTex, *target);
  // Grows by time, not by frames: a step of 0.1 seconds adds 0.2, so the line arrives after half a
  // second and is then held at 1.
  m_grown = std::min(m_grown + engine::Time().step / kLineGrowthSeconds, 1.0f);
  const Vec3 ends[] = {unitTex->Position(), engine::Lerp(unitTex->Position(), targetTex->Position(), m_grown)};
  line->SetPoints(ends);
}

// ---- The pool

UnderlayBase& UnderlayBasePool::GetElement(Object& parent, Colour tint) {
  auto free = std::ranges::find_if(m_elements, [](const Ref<UnderlayBase>& element) { return !element->On(); });
  if (free == m_elements.end()) {
    // The root of the template must carry an UnderlayBase. A pool grows only when all its copies
    // are handed out.
    free = m_elements.insert(free, engine::Copy(*m_prefab->root, parent).Get<UnderlayBase>());
    (*free)->SetActive(false);
  }
  (*free)->TurnOn(tint);
  return **free;
}

void UnderlayBasePool::ResetPool() {
  for (const Ref<UnderlayBase>& element : m_elements) element->TurnOff();
}

}  // namespace Kalvon::ZarnVorda
