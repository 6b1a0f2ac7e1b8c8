/*
 * Plays the opening of a match in steps that are called from outside. Finding an opponent shows
 * the screen and its title, the players' data fills two banners, and the start of play clears the
 * title and sends the banners to the middle, where VS and the receiving text follow. Show puts the
 * shared state back to its starting values, so the steps can run again for the next match.
 */
#include "client/match/start/starting_screen.h"

#include "client/app/content/addressable_loader.h"
#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/start/group_fade.h"
#include "client/match/start/player_banner.h"
#include "client/ui/text/zarn_loc.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Running tweens are ended first, so that an earlier animation can't keep pulling the object
// towards its old target. A duration of 0 sets the scale at once.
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

// ---- The course of a start

void ZarnStartingMatchUI::OnMatchFound() {
  // Has to come before the title: Show resets it to scale 4 and alpha 0, and from there it shrinks
  // to 1 and fades in over 0.25 seconds. The other way round, the reset would wipe the text.
  Show(true);
  ShowTitleText(ZarnLoc::GetOpponentFoundLoc(), Vec3(1), 1, m_durationAnimation);
}

// A duration of 0 swaps the text at once and cuts short a title that is still shrinking.
void ZarnStartingMatchUI::OnMatchJoinedRoom() { ShowTitleText(ZarnLoc::GetGameStartingLoc(), Vec3(1), 1, 0); }

void ZarnStartingMatchUI::OnMatchPlayerCustomData() {
  const SDK::MatchTeam* own = MatchHelpers::GetLocalTeam();
  const SDK::MatchTeam* rival = MatchHelpers::GetOpponentTeam();
  // Both teams are needed; until then the banners stay hidden, as Show left them.
  if (!own || !rival) return;
  m_bannersRoot->SetActive(true);
  SetMatchPlayerCustomData(*m_userData, *own);
  SetMatchPlayerCustomData(*m_opponentData, *rival);
}

void ZarnStartingMatchUI::OnMatchPlaying() {
  FadeBackdrop(m_background, 0, m_durationAnimation);
  ResetTitles();
  // The contents grow after the backdrop's fade time, while the move below starts at once. The
  // move thus takes its target from the content's resting height.
  engine::After(*this, m_durationAnimation, [this] {
    m_userData->ShowContent();
    m_opponentData->ShowContent();
  });
  MoveBannersToCenter();
}

// ---- What is seen

void ZarnStartingMatchUI::Show(bool show) {
  m_navigationLock.SetHeld(show);
  if (show) FadeBackdrop(m_background, 1, 0);
  ResetTitles();
  m_bannersRoot->SetActive(false);
  m_visualRoot->SetActive(show);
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
  // The banner presents the first member, so the team must have at least one.
  const SDK::MatchTeamMember& member = *team.Members().at(0);
  const base::Value& data = member.CustomData();
  banner.SetUserAlias(member.UserName());

  // A missing level or favourite team gives a warning and leaves that part of the banner as it
  // was.
  if (std::int32_t level; base::TryGetInt(data, "experienceLevel", level, kWarn)) banner.SetLevelExperience(level);
  if (std::string teamId; base::TryGetString(data, "favTeam", teamId, kWarn)) {
    banner.SetFavoriteTeam(teamId);
    // The colour comes through a callback that may run after this method has returned, so the
    // banner must still exist then. Without a set the old colour stays.
    ZarnAddressableLoader::Instance()->GetFavoriteTeamAssets(banner, teamId,
                                                             [&banner](engine::Asset<FavoriteTeamAssetsSet> set) {
                                                               if (set) {
                                                                 banner.SetColorFavoriteTeam(set->GetPrimaryColor());
                                                               }
                                                             });
  }
  const std::string league = SDK::ReadText(data, "league", kWarn);
  banner.SetLeagueName(league.empty() ? UnityCore::GetTranslationOrDefault(m_noLeagueKey) : league);
}

// The key tells what the user's team does, and both banners get the same text. The flag decides
// which of them opens it: the user's when true, the opponent's when false.
void ZarnStartingMatchUI::MoveBannersToCenter() {
  const std::string& key = IsUserTeamReceiving() ? m_receivingKey : m_kickingKey;
  OnMoveBannersToCenter(*m_userData, m_showTextReceivingPlayerLocal, key);
  OnMoveBannersToCenter(*m_opponentData, !m_showTextReceivingPlayerLocal, key);
}

void ZarnStartingMatchUI::OnMoveBannersToCenter(ZarnPlayerMatchInfoUI& banner, bool showTextReceiving,
                                                std::string_view key) {
  banner.SetReceivingBanner(UnityCore::GetTranslationOrDefault(key));
  // Both banners run this when they arrive, so ShowVs is called twice. The second call ends the
  // tweens of the first and goes on to the same target, scale 2 and full alpha.
  banner.MoveContentToCenter([this, &banner, showTextReceiving] {
    ShowVs(Vec3(2), 1, m_durationAnimation);
    if (showTextReceiving) banner.ShowReceiving();
  });
}

// The first possession is drawn, so only the match itself knows: the offence receives the kick-off.
bool ZarnStartingMatchUI::IsUserTeamReceiving() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  const SDK::MatchTeamMember* member = match ? match->GetTeamMember(match->GetCore().User()->UserID()) : nullptr;
  // Without a match or a member for this user the answer is false, which leads to the kicking
  // text.
  if (!member) return false;
  Frame* f = match->CurrentFrame();
  ZarnGameData* game = f ? f->GetGameDataInstance() : nullptr;
  // Compares team numbers: a user in team 1 receives when the offence is team 1. Without game data
  // the comparison is with team 0.
  return member->Team().TeamIdx() == (game ? TeamNumber(game->GetOffenseTeamGameData().team) : 0);
}

}  // namespace Kalvon::ZarnVorda
