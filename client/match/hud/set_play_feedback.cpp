// While a card is dragged, draws the play that its drop would set up: a line from the ball carrier to the target.

#include "client/match/effects/ball_view.h"
#include "client/match/hud/dependency_injector.h"
#include "client/match/hud/play_lines.h"
#include "client/match/stage/game_object_manager.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/underlays/drop_preview.h"
#include "platform/simulation/float_conversion.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

// The preview's events set just the wanted state, and OnLateFrame moves the drawn state towards
// it, so a hide in mid-fade continues from what is on the screen.
class SetPlayFeedbackUI : public Component {
  FIELDS(SetPlayFeedbackUI, Component, m_passLine, m_currentActivePlayColor, m_currentPosiblePlayColor);

  static constexpr float kFadeTime = 0.25f, kColourTime = 0.15f, kFlatHeight = 0.05f;
  static constexpr Vec3 kHandHeight{0, 1, 0};

  void OnStart() override {
    m_passLine->SetActive(false);
    SelectorPreviewOverrider* preview = MatchDependencyInjector::Preview();
    if (!preview) return;
    preview->ShowNextPlayFeedback.Add(*this, [this](const auto&, Vec3 target, bool forcePlay, PlayType playType) {
      Show(target, forcePlay, playType);
    });
    preview->HideNextPlayFeedback.Add(*this, [this] { m_shown = false; });
  }

  void Show(Vec3 target, bool forcePlay, PlayType playType) {
    if (playType == PlayType::Run) return;
    // Pass or not is settled by the first call after a hide and holds while the line is shown; the
    // target and forcePlay follow later calls too.
    if (!std::exchange(m_shown, true)) m_isPass = playType == PlayType::Pass;
    m_target = target;
    m_isActivePlay = !forcePlay;
  }

  // It grows as it fades in, and shrinks as it fades out.
  void OnLateFrame() override {
    const float step = engine::Time().step;
    // A step of 0.05 seconds moves the progress by 0.2, so a full fade takes five such frames.
    m_progress = std::clamp(m_progress + (m_shown ? step : -step) / kFadeTime, 0.0f, 1.0f);
    // The share falls during a hide too, and faster than the line fades, so once the line has gone
    // the next preview starts from m_currentPosiblePlayColor.
    m_activeShare = std::clamp(m_activeShare + (m_shown && m_isActivePlay ? step : -step) / kColourTime, 0.0f, 1.0f);
    m_passLine->SetActive(m_progress > 0);
    if (m_progress == 0) return;
    // The ends must be set first, because UpdateLine lays the shadow between them.
    Aim();
    // The colour goes before SetAlpha, which keeps the line's colour and replaces its alpha; the
    // other way round, the colour's own alpha would undo the fade.
    m_passLine->Line().SetColor(engine::Lerp(m_currentPosiblePlayColor, m_currentActivePlayColor, m_activeShare));
    m_passLine->SetAlpha(m_progress);
    m_passLine->UpdateLine(m_progress);
  }

  // Without a ball carrier the line stays where it was.
  void Aim() {
    Frame* f = QuantumHelper::CurrentFrame();
    const Object* carrier = f ? ZarnGameObjectManager::ViewOf(f->GetGameData().currentState.ballCarrier) : nullptr;
    if (!carrier) return;
    const Ball* ball = f->GetGameData().GetBall(*f);
    CurvedLine& line = m_passLine->Line();
    // Without a ball there is no transfer to take the arc from, so even a pass is then drawn at
    // kFlatHeight.
    line.height = m_isPass && ball ? BallView::GetBallHeightOnPass(ToFloat(ball->transferTimeMax), ball->transferType)
                                   : kFlatHeight;
    line.start = carrier->Position() + kHandHeight;
    line.end = m_target + kHandHeight;
  }

  Ref<PassLineUI> m_passLine;
  Colour m_currentActivePlayColor, m_currentPosiblePlayColor;

  bool m_shown = false, m_isPass = false, m_isActivePlay = false;
  Vec3 m_target{0};
  float m_progress = 0, m_activeShare = 0;
};

}  // namespace Kalvon::ZarnVorda
