// Shows each roll of the match's dice as a number over the unit that has rolled.

#include "client/match/stage/conversions.h"
#include "client/match/stage/field_rotator.h"
#include "game/match/kalvon_game_match.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/renderers.h"
#include "sim/schema/unit_events.h"

namespace Kalvon::ZarnVorda {

class RandomnessDebugger : public Component {
  FIELDS(RandomnessDebugger, Component, m_textsParent, m_rollText, m_textTime, m_textYPos);

  // The switch is read once: it takes effect with the next match.
  void OnStart() override {
    m_mainCamera = engine::MainCamera();
    if (!UnityDebugConfig::attributes.fields.showDiceRolls) return;
    EventShowDiceRoll::OnRaised.Add(*this, [this](const EventShowDiceRoll& event) { ShowDiceRoll(event); });
  }

  void ShowDiceRoll(const EventShowDiceRoll& event) {
    Object& roll = engine::Copy(*m_rollText->root, m_textsParent);
    const Vec3 unit = AsVector3(event.unitPos);
    roll.SetPosition({unit.x, m_textYPos, unit.z});
    roll.GetBelow<engine::WorldText>()->text = std::to_string(Floor(event.roll));

    const Vec3 toCamera = engine::Normalised(m_mainCamera->GetObject().Position() - roll.Position());
    const float pitch = engine::ToEuler(engine::LookRotation(toCamera)).x;
    roll.SetEuler({-pitch, FieldOpponentRotator::IsFieldRotated() ? 180 : 0, 0});
    engine::Destroy(roll, m_textTime);
  }

  Ref<Object> m_textsParent;
  engine::Asset<engine::Template> m_rollText;
  float m_textTime = 2, m_textYPos = 2;
  Ref<engine::Camera> m_mainCamera;
};

}  // namespace Kalvon::ZarnVorda
