/*
 * Shows signs of a slow or lost link. Both components ask the core's connection monitor anew on
 * each frame, so they need no subscription and cope with a core that is not there yet.
 * ZarnConnectionMonitorUI shows its images steadily and moves one of them out of the match
 * result's way, while ConnectionMonitorUI blinks a status text with its images.
 */
#include "client/app/menu/connection_signs.h"

#include "client/match/hud/status_bar_base.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/connection_monitor.h"
#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {
namespace {

using LinkState = SDK::ConnectionMonitor::EState;

const SDK::ConnectionMonitor* LinkMonitor() {
  const SDK::Core* core = SDK::Core::Instance();
  return core ? core->ConnectionMonitor() : nullptr;
}

}  // namespace

DEFINE_FIELDS(ZarnConnectionMonitorUI, MonoSingleton, m_laggedImage, m_errorImage, m_pingContainer,
              m_healthyConnectionThreshold, m_waitForMatchController, m_placeOnResult, m_roundTripTimeText,
              m_prefixTerm, m_suffixTerm);

void ZarnConnectionMonitorUI::OnSingletonAwake() {
  // Read before UpdateImages first moves the image, so that it can be put back.
  if (m_laggedImage) m_usualPlace = m_laggedImage->GetRect()->AnchoredPosition();
}

void ZarnConnectionMonitorUI::OnFrame() {
  const SDK::ConnectionMonitor* monitor = LinkMonitor();
  if (!monitor || (m_waitForMatchController && !SDK::Core::Instance()->MatchController())) return UpdateImages(false);
  const bool lagged = monitor->RoundtripTime() > m_healthyConnectionThreshold;
  const LinkState status = monitor->Status();
  // Once set it stays set. Before the first round trip Unknown just means that nothing has been
  // measured, so it must not count as a lost link.
  m_hadRoundTrip |= status == LinkState::Healthy || status == LinkState::Lagged;
  // In the menu a lost link shows only in that the backend's round trip is no longer known.
  const bool gone = status == LinkState::DisconnectedOrError || (status == LinkState::Unknown && m_hadRoundTrip);
  // A Lagged status alone is not enough: with a threshold of 300, a round trip of 250 shows
  // nothing and one of 350 shows the signs. A lost link shows them whatever the time.
  const bool trouble = gone || (status == LinkState::Lagged && lagged);
  if (trouble) UpdateRoundTripTime(monitor->RoundtripTime(), lagged);
  UpdateImages(trouble);
}

void ZarnConnectionMonitorUI::UpdateImages(bool show) {
  if (show && m_laggedImage) {
    const MatchStatusUI* hud = MatchStatusUI::Instance();
    const bool isOverResult = hud && hud->MatchResultUI();
    // Only the height differs over a result. The place is set on each shown frame, so the image
    // returns by itself when the result is gone.
    m_laggedImage->GetRect()->SetAnchoredPosition(isOverResult ? Vec2(m_usualPlace.x, m_placeOnResult) : m_usualPlace);
  }
  SetShown(m_laggedImage, show);
  SetShown(m_errorImage, show);
}

void ZarnConnectionMonitorUI::UpdateRoundTripTime(std::int64_t milliseconds, bool isLagged) {
  if (!m_pingContainer) return;
  // A lost link whose last round trip was within the threshold shows the images without a time.
  m_pingContainer->SetActive(isLagged);
  SetText(m_roundTripTimeText, fmt::format("{} {} {}", ZarnLoc::GetTranslationOrDefault(m_prefixTerm), milliseconds,
                                           ZarnLoc::GetTranslationOrDefault(m_suffixTerm)));
}

DEFINE_FIELDS(ConnectionMonitorUI, Component, m_statusText, m_laggedImage, m_errorImage);

void ConnectionMonitorUI::OnFrame() {
  const SDK::ConnectionMonitor* monitor = LinkMonitor();
  if (!monitor) return;
  const bool lagged = monitor->Status() == LinkState::Lagged;
  const bool gone = monitor->Status() == LinkState::DisconnectedOrError;
  m_statusText->text = lagged ? fmt::format("Lagged ({} ms)", monitor->RoundtripTime()) : gone ? "Disconnected!" : "";
  // With neither state the text is empty, so its colour is left as it was.
  if (lagged || gone) m_statusText->colour = lagged ? Colour{1, 1, 0, 1} : Colour{1, 0, 0, 1};
  // Off for the first half of each second and on for the second: 7.3 leaves 0.3 and hides, 7.8
  // leaves 0.8 and shows.
  const bool on = std::fmod(engine::Time().realTime, 1.0) > 0.5;
  m_laggedImage->SetActive(on && lagged);
  m_errorImage->SetActive(on && gone);
  m_statusText->SetActive(on && monitor->Status() != LinkState::Healthy);
}

}  // namespace Kalvon::ZarnVorda
