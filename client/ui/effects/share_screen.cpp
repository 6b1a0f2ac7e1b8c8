/*
 * Moves parts of the screen to the places marked for the picture, switches the state objects and
 * hides the connection signs, then undoes it all after the capture time. The timer's handle also
 * serves as the sign that the arrangement is still in force. The old positions are kept only
 * between the two steps.
 */
#include "client/ui/effects/share_screen.h"

#include "client/ui/common/views.h"

#include "client/app/menu/connection_signs.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(GameShareScreen, Component, m_teamsRect, m_teamsScreenShotPosition, m_rewardsRect,
              m_rewardsScrenShootPosition, m_skillRating, m_skillRatingScreenShootPosition, m_rewardTitleRect,
              m_rewardTitleScreenShootPosition, m_shareButton, m_screenCaptureTime, m_enableOnCaptureStart);

void GameShareScreen::OnStart() {
  OnTap(m_shareButton, *this, [this] { OnShareStart(); });
}

void GameShareScreen::OnShareStart() {
  // A second tap would store the moved positions as the original ones, and PutBack could not
  // restore the layout.
  if (m_capture.Exists()) return;
  const std::pair<Ref<Rect>, Ref<Rect>> moves[] = {{m_teamsRect, m_teamsScreenShotPosition},
                                                   {m_rewardsRect, m_rewardsScrenShootPosition},
                                                   {m_skillRating, m_skillRatingScreenShootPosition},
                                                   {m_rewardTitleRect, m_rewardTitleScreenShootPosition}};
  for (const auto& [element, place] : moves) {
    // A screen may lack some of these parts; a pair with either half missing is left where it is.
    if (!element || !place) continue;
    m_originalPositions.emplace_back(element, element->AnchoredPosition());
    // Only the anchored position is copied, so the two land on the same spot only if their
    // anchors, pivots and parents match.
    element->SetAnchoredPosition(place->AnchoredPosition());
  }
  m_enableOnCaptureStart.ActivateState(false);
  if (auto* signs = ZarnConnectionMonitorUI::Instance()) signs->SetActive(false);
  m_capture = engine::After(*this, m_screenCaptureTime, [this] { PutBack(); });
}

void GameShareScreen::PutBack() {
  m_enableOnCaptureStart.ActivateState(true);
  if (auto* signs = ZarnConnectionMonitorUI::Instance()) signs->SetActive(true);
  // Empties the list for the next tap while the loop walks the old entries. An element destroyed
  // in the meantime is skipped.
  for (const auto& [element, position] : std::exchange(m_originalPositions, {})) {
    if (element) element->SetAnchoredPosition(position);
  }
}

}  // namespace Kalvon::ZarnVorda
