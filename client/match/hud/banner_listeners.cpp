// Turn the match's events into banners.

#include "client/match/hud/banner_manager.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/stage/quantum_helper.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/simulation/float_conversion.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

using BannerRef = Ref<ZarnInGameNotification>;

// With what one of the banner's Show takes.
template <class... Content>
void Announce(BannerRef banner, Content... content) {
  // Banner and content are captured by value, so the manager can run the call after the event is
  // gone. The content picks the overload: nothing, a text or a unit.
  ZarnBannersVFXManager::Instance()->ShowBanner(banner, [=] { banner->Show(content...); });
}

}  // namespace

// Scores, turnovers, half time and overtime.
class BannerVfxsController : public Component {
  FIELDS(BannerVfxsController, Component, m_scoreBanners, m_overTimeBanner, m_fumbleBanner, m_missGoalFieldBanner,
         m_halfTimeBanner, m_interceptionBanner, m_turnOverOndownsBanner, m_opponentLeftBanner,
         m_touchDownNotification);

  void OnStart() override {
    EventOnTouchdown::OnRaised.Add(*this, [this](const EventOnTouchdown& event) {
      // The unit overload is virtual, so the touchdown banner's own version runs although Announce
      // holds it as a plain notification.
      if (m_touchDownNotification) return Announce(m_touchDownNotification, event.touchdownUnit);
      Logger::LogError("[BannerVfxsController.OnTouchdownNotification] Touchdown notification is null");
    });
    EventOnFieldGoal::OnRaised.Add(*this, [this](const EventOnFieldGoal& event) {
      // Only a miss is announced from this event; a successful kick passes without a banner here.
      if (!event.successful) Announce(m_missGoalFieldBanner, std::string());
    });
    EventShowScoreUI::OnRaised.Add(*this, [this](const EventShowScoreUI& event) {
      const auto banner = m_scoreBanners.find(event.scoreType);
      // Score types without an entry in the map are passed over silently.
      if (banner != m_scoreBanners.end()) Announce(banner->second, ZarnLoc::GetScoreMessage(event.scoreType));
    });
    EventMatchNotification::OnRaised.Add(*this, [this](const EventMatchNotification& event) {
      if (event.matchNotificationType == MatchNotificationType::Fumble) Announce(m_fumbleBanner);
    });
    EventShowOvertimeUI::OnRaised.Add(*this, [this](const EventShowOvertimeUI&) {
      // The exchange sets the flag and returns its old value, so only the first event gets through
      // for as long as this component lives.
      if (!std::exchange(m_overTimeBannerTriggered, true)) Announce(m_overTimeBanner);
    });
    EventShowHalfTimeUI::OnRaised.Add(*this, [this](const EventShowHalfTimeUI&) {
      // A repeated event does not restart a banner that is still on screen.
      if (m_halfTimeBanner && !m_halfTimeBanner->IsVisible()) Announce(m_halfTimeBanner);
    });
    EventOnInterception::OnRaised.Add(*this, [this](const EventOnInterception&) { Announce(m_interceptionBanner); });
    EventShowPlayPhaseUI::OnRaised.Add(*this, [this](const EventShowPlayPhaseUI& event) {
      // NotificationPopup listens to the same event and handles this message too, so a change to
      // one affects what appears beside the other.
      if (event.message == PlayPhaseMessage::TurnOver) Announce(m_turnOverOndownsBanner);
    });
    SDK::Core* core = SDK::Core::Instance();
    // The match events above are connected by now and work without the core; only the two
    // reactions below need it.
    if (!core) return;
    core->OnAllOpponentsDisconnected.Add(*this, [this] {  // after the whistle the result says it
      const SDK::MatchController* match = MatchHelpers::GetMatch();
      if (match && match->State() == SDK::MatchController::EState::Playing) Announce(m_opponentLeftBanner);
    });
    // Clears the view for the end of the match.
    core->OnMatchFinished.Add(*this, [this] { HideAll(); });
  }

  // The teams are known once the match plays.
  void OnFrame() override {
    if (MatchHelpers::IsWaitingForPlay()) return;
    // Switching itself off makes this a one-time step, so the colours are requested once and not
    // in each frame.
    SetEnabled(false);
    if (m_touchDownNotification) m_touchDownNotification->LoadTeamColours();
  }

  void HideAll() {
    for (ZarnInGameNotification* banner : GetObject().GetAllBelow<ZarnInGameNotification>()) {
      // Goes to the banners directly and does not wait for their least time, unlike
      // FastForwardHide.
      banner->FadeOutAndDisableAnimator();
    }
  }

  std::map<StopPlayType, BannerRef> m_scoreBanners;
  BannerRef m_overTimeBanner, m_fumbleBanner, m_missGoalFieldBanner, m_halfTimeBanner, m_interceptionBanner,
      m_turnOverOndownsBanner, m_opponentLeftBanner;
  // Kept with its own type because LoadTeamColours exists only there.
  Ref<ZarnTouchDownBanner> m_touchDownNotification;
  bool m_overTimeBannerTriggered = false;
};

// What comes next: kick-off, downs, punt and kick. A message without a banner gets a plain popup.
class NotificationPopup : public Component {
  FIELDS(NotificationPopup, Component, m_banners, m_background, m_offenseBackground, m_defenseBackground,
         m_notificationPopupText, m_fumble, m_fadeImage);

  void OnStart() override {
    EventShowPlayPhaseUI::OnRaised.Add(*this, [this](const EventShowPlayPhaseUI& event) { OnPlayPhase(event); });
    EventShowFumbleNotificationUI::OnRaised.Add(*this, [this](const EventShowFumbleNotificationUI&) {
      if (m_fumble) m_fumble->Show();
    });
  }

  void OnPlayPhase(const EventShowPlayPhaseUI& event) {
    // In the tutorial the kick-off is not announced, neither as a banner nor as a popup.
    if (event.message == PlayPhaseMessage::Kickoff && IsTutorialRunning()) return;
    const std::string text = ZarnLoc::GetPlayPhaseMessage(event.message);
    // A message with a banner ends here, so the popup below serves only the rest.
    if (const auto banner = m_banners.find(event.message); banner != m_banners.end()) {
      return Announce(banner->second, text);
    }

    const ZarnGameData* data = QuantumHelper::GameData();
    // Without game data the side cannot be told, so no popup appears.
    if (!data || !m_notificationPopupText) return;
    const bool attacks = QuantumHelper::IsLocalTeam(data->teamsData[0].team);
    // A turnover swaps the sides, so the comparison reverses the choice: the attacking player
    // normally sees the offense background, but the defense one on a turnover, and the defender
    // the other way round.
    m_background->sprite =
        attacks != (event.message == PlayPhaseMessage::TurnOver) ? m_offenseBackground : m_defenseBackground;
    m_notificationPopupText->text = text;
    // The earlier popup's routine must end first. If it began at 0 with a time of 3 and a new one
    // came at 2, it would close the new popup at 3.
    Stop(m_popup);
    m_popup = Run(ShowPopup(ToFloat(event.delay), ToFloat(event.time)));
    if (m_fadeImage) m_fadeImage->Animate(0.5f, ToFloat(event.time), 0.5f);
  }

  // With a delay of 1 and a time of 3, the popup opens after one second and closes four seconds
  // after the start.
  Routine ShowPopup(float delay, float time) {
    const Ref<Object> popup = m_notificationPopupText->GetObject().Parent();
    co_await engine::Seconds{delay};
    popup->SetActive(true);
    co_await engine::Seconds{time};
    popup->SetActive(false);
  }

  // A message gets a banner by having an entry here; the others fall through to the popup.
  std::map<PlayPhaseMessage, BannerRef> m_banners;
  Ref<Image> m_background;
  engine::Asset<Sprite> m_offenseBackground, m_defenseBackground;
  Ref<Text> m_notificationPopupText;  // its parent is the popup
  BannerRef m_fumble;                 // shown past the manager
  Ref<FadeImage> m_fadeImage;
  // Kept so that the next message can stop a popup that is still waiting or showing.
  engine::RoutineHandle m_popup;
};

}  // namespace Kalvon::ZarnVorda
