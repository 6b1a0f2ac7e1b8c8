#include "client/match/start/starting_screen.h"

#include "client/app/content/addressable_loader.h"
#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/start/group_fade.h"
#include "client/match/start/player_banner.h"
#include "client/match/start/player_looks.h"
#include "client/match/start/waiting_screen.h"
#include "client/ui/common/views.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

bool IsWaitingForPlayers() {
  using enum SDK::MatchController::EState;
  const SDK::MatchController* match = MatchHelpers::GetMatch();
  return match && (match->State() == Matchmaking || match->State() == RematchRequest);
}

void ScaleAndFade(Object& object, Vec3 scale, float alpha, float duration) {
  engine::KillTweens(object);
  if (duration > 0) {
    engine::ScaleTo(object, scale, duration).SetEase(engine::Ease::Linear);
  } else {
    object.SetLocalScale(scale);
  }
  FadeGroup(object.Get<CanvasGroup>(), alpha, duration);
}

}  // namespace

DEFINE_FIELDS(ZarnStartingMatchUI, MonoSingleton, m_visualRoot, m_bannersRoot, m_cinematicTime, m_background,
              m_vsContainer, m_titleText, m_initialScale, m_durationAnimation, m_showTextReceivingPlayerLocal,
              m_userData, m_opponentData, m_receivingKey, m_kickingKey, m_noLeagueKey);

void ZarnStartingMatchUI::OnSingletonAwake() {
  UnityCore* app = UnityCore::Instance();
  if (!app) return Logger::LogError("[ZarnStartingMatchUI.OnSingletonAwake] The Unity Core instance is null...");
  app->MatchPlaying.Add(*this, [this] { OnMatchPlaying(); });
  app->MatchPlayersSynchronized.Add(*this, [this] { m_playersSynchronized = true; });
  app->OnMatchSceneInitialized.Add(*this, [this] { OnMatchPlaying(); });
}

void ZarnStartingMatchUI::OnStart() {
  if (UnityCore* app = UnityCore::Instance()) app->OnMatchSceneInitialized.Add(*this, [this] { StartMatch(); });
  Run(FollowCore());
}

Routine ZarnStartingMatchUI::FollowCore() {
  while (!SDK::Core::Instance()) co_await engine::NextFrame{};
  SDK::Core::Instance()->OnCancelMatchDuringWarmUp.Add(*this, [this] { OnCancelMatchDuringWarmUp(); });
}

void ZarnStartingMatchUI::OnFrame() {
  for (const auto& action : std::exchange(m_onUpdate, {})) action();

  UnityCore* app = UnityCore::Instance();
  if (!app || !SDK::Core::Instance()) return;
  if (m_registerOnMatchAttributes && IsWaitingForPlayers()) {
    m_playerCustomData = app->MatchPlayerCustomData.Add([this] { OnMatchPlayerCustomData(); });
    m_registerOnMatchAttributes = false;
  }
  if (std::exchange(m_registerOnMatchRejoin, false)) {
    m_reconnect = app->MatchReconnect.Add([this] { OnMatchRejoin(); });
  }
}

// ---- The course of a start

void ZarnStartingMatchUI::OnMatchControllerAvailable(bool available) {
  if (UnityCore::HasInstance() && IsOnlineMatch()) RegisterMatch(available);
}

void ZarnStartingMatchUI::RegisterMatch(bool available) {
  m_registerOnMatchAttributes = available;
  if (available) {
    Stop(m_cinematic);  // of a match that was left in its first seconds
    m_matchFound = UnityCore::Instance()->MatchFound.Add([this] { OnMatchFound(); });
    return;
  }
  m_matchFound.End();
  m_playerCustomData.End();
  m_onUpdate.clear();
  Show(false);
  SetActiveWaitingOpponent(false);
}

void ZarnStartingMatchUI::OnMatchFound() {
  m_onUpdate.push_back([this] {
    DismissCarousel();
    if (ZarnWaitingOpponentUI* waiting = WaitingScreen()) waiting->ShowOpponentFound();
    Show(true);
    m_registerOnMatchAttributes = true;
    m_matchFound.End();
  });
}

void ZarnStartingMatchUI::OnMatchPlayerCustomData() {
  if (!IsWaitingForPlayers()) return;
  m_onUpdate.push_back([this] {
    const SDK::MatchTeam* own = MatchHelpers::GetLocalTeam();
    const SDK::MatchTeam* rival = MatchHelpers::GetOpponentTeam();
    if (!own || !rival) return;
    m_bannersRoot->SetActive(true);
    SetMatchPlayerCustomData(*m_userData, *own);
    SetMatchPlayerCustomData(*m_opponentData, *rival);
  });
}

void ZarnStartingMatchUI::OnMatchPlaying() {
  if (std::exchange(m_isRejoin, false) || IsLocalMatchOrReplay()) return;
  FadeBackground(0, m_durationAnimation);
  if (m_waitingOpponentUI) {
    ResetTitles();
    m_waitingOpponentUI->OnMatchPlaying();
  }
  MoveBannersToCenter();
}

void ZarnStartingMatchUI::StartMatch() {
  SetShown(m_background, false);
  m_playerCustomData.End();
  m_registerOnMatchAttributes = false;
  Stop(m_cinematic);
  m_cinematic = Run(WaitForCinematic());
}

Routine ZarnStartingMatchUI::WaitForCinematic() {
  co_await engine::Seconds{m_cinematicTime};
  Show(false);
  if (m_waitingOpponentUI) m_waitingOpponentUI->SetActiveVisualRoot(false);
}

void ZarnStartingMatchUI::OnMatchRejoin() {
  m_onUpdate.push_back([this] {
    m_isRejoin = true;
    DismissCarousel();
    Show(true);
    m_reconnect.End();
  });
}

void ZarnStartingMatchUI::OnCancelMatchDuringWarmUp() {
  Show(false);
  OnMatchControllerAvailable(false);
  SetActiveWaitingOpponent(false);
}

// ---- The waiting screen

ZarnWaitingOpponentUI* ZarnStartingMatchUI::WaitingScreen() {
  if (!m_waitingOpponentUI) m_waitingOpponentUI = engine::FindFirst<ZarnWaitingOpponentUI>();
  return m_waitingOpponentUI.Get();
}

void ZarnStartingMatchUI::SetActiveWaitingOpponent(bool enable) {
  if (ZarnWaitingOpponentUI* waiting = WaitingScreen()) waiting->SetActiveWaiting(enable);
}

void ZarnStartingMatchUI::DismissCarousel() {
  if (ZarnWaitingOpponentUI* waiting = WaitingScreen()) {
    waiting->FadeCarousel(0, m_durationAnimation, [waiting] { waiting->DestroyCarousel(); });
  }
}

// ---- What is seen

void ZarnStartingMatchUI::Show(bool show) {
  if (show ? !IsOnlineMatch() : IsLocalMatchOrReplay() && !m_visualRoot->ActiveSelf()) return;
  m_navigationLock.SetHeld(show);
  if (show) {
    SetShown(m_background, true);
  } else {
    ResetTitles();
    m_bannersRoot->SetActive(false);
  }
  m_visualRoot->SetActive(show);
}

void ZarnStartingMatchUI::FadeBackground(float endValue, float duration) {
  FadeBackdrop(m_background, endValue, duration);
}

void ZarnStartingMatchUI::ShowTitleText(std::string_view text, Vec3 endScale, float fadeEndValue, float duration) {
  if (!m_titleText) return;
  m_titleText->text = text;
  ScaleAndFade(m_titleText->GetObject(), endScale, fadeEndValue, duration);
}

void ZarnStartingMatchUI::ShowVs(Vec3 endScale, float fadeEndValue, float duration) {
  if (m_vsContainer) ScaleAndFade(m_vsContainer->GetObject(), endScale, fadeEndValue, duration);
}

void ZarnStartingMatchUI::ResetTitles() {
  ShowVs(Vec3(m_initialScale), 0, 0);
  ShowTitleText("", Vec3(m_initialScale), 0, 0);
}

void ZarnStartingMatchUI::SetMatchPlayerCustomData(ZarnPlayerMatchInfoUI& banner, const SDK::MatchTeam& team) {
  constexpr auto kWarn = base::EOnNotFound::Warning;
  const SDK::MatchTeamMember& member = *team.Members().at(0);
  const base::Value& data = member.CustomData();
  banner.SetUserAlias(member.UserName());

  if (std::int32_t level; base::TryGetInt(data, "experienceLevel", level, kWarn)) banner.SetLevelExperience(level);
  if (std::string teamId; base::TryGetString(data, "favTeam", teamId, kWarn)) {
    banner.SetFavoriteTeam(teamId);
    ZarnAddressableLoader::Instance()->GetFavoriteTeamAssets(banner, teamId,
                                                             [&banner](engine::Asset<FavoriteTeamAssetsSet> set) {
                                                               if (set) {
                                                                 banner.SetColorFavoriteTeam(set->GetPrimaryColor());
                                                               }
                                                             });
  }
  const std::string league = SDK::ReadText(data, "league", kWarn);
  banner.SetLeagueName(league.empty() ? UnityCore::GetTranslationOrDefault(m_noLeagueKey) : league);
  m_visualRoot->SetActive(true);
}

void ZarnStartingMatchUI::MoveBannersToCenter() {
  if (!MatchHelpers::GetMatch()) return Show(false);
  const std::string& key = IsUserTeamReceiving() ? m_receivingKey : m_kickingKey;
  OnMoveBannersToCenter(*m_userData, m_showTextReceivingPlayerLocal, key);
  OnMoveBannersToCenter(*m_opponentData, !m_showTextReceivingPlayerLocal, key);
}

void ZarnStartingMatchUI::OnMoveBannersToCenter(ZarnPlayerMatchInfoUI& banner, bool showTextReceiving,
                                                std::string_view key) {
  banner.SetReceivingBanner(UnityCore::GetTranslationOrDefault(key));
  banner.MoveContentToCenter([this, &banner, showTextReceiving] {
    ShowVs(Vec3(2), 1, m_durationAnimation);
    if (showTextReceiving) banner.ShowReceiving();
  });
}

// The first possession is drawn, so only the match itself knows: the offence receives the kick-off.
bool ZarnStartingMatchUI::IsUserTeamReceiving() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  const SDK::MatchTeamMember* member = match ? match->GetTeamMember(match->GetCore().User()->UserID()) : nullptr;
  if (!member) return false;
  Frame* f = match->CurrentFrame();
  ZarnGameData* game = f ? f->GetGameDataInstance() : nullptr;
  return member->Team().TeamIdx() == (game ? TeamNumber(game->GetOffenseTeamGameData().team) : 0);
}

}  // namespace Kalvon::ZarnVorda
