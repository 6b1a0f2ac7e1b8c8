#pragma once
// Beside a share button: for a moment after each tap the screen is arranged for its picture.

#include "client/engine.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

class GameShareScreen : public Component {
  DECLARE_FIELDS();

 public:
  void OnShareStart();  // nothing while it is arranged

 private:
  void OnStart() override;
  void PutBack();

  Ref<Rect> m_teamsRect, m_teamsScreenShotPosition, m_rewardsRect, m_rewardsScrenShootPosition;
  Ref<Rect> m_skillRating, m_skillRatingScreenShootPosition, m_rewardTitleRect, m_rewardTitleScreenShootPosition;
  Ref<Button> m_shareButton;
  float m_screenCaptureTime = 0.5f;
  StateUIObjects m_enableOnCaptureStart;

  std::vector<std::pair<Ref<Rect>, Vec2>> m_originalPositions;
  engine::Tween m_capture;
};

}  // namespace Kalvon::ZarnVorda
