/*
 * Animates the banner that presents a player and writes the team names on the stadium's screen.
 * The banner moves through three values: the height of its own rectangle, the height of its
 * content and the place of the receiving text. Its setters turn a target into a tween and hand it
 * to Play, which gives them a common easing and attaches the callback.
 */
#include "client/match/start/player_banner.h"

#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/start/player_looks.h"
#include "sdk/match/match_team.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnPlayerMatchInfoUI, Component, m_userAlias, m_leagueName, m_levelExperience, m_receivingBannerText,
              m_favoriteTeam, m_favoriteTeamBackground, m_posYDefaultBase, m_content, m_sizeDefaultContent,
              m_sizeContent, m_sizeReceiving, m_durationShowContent, m_movementDownEase, m_contentReceiving,
              m_sizeDefaultContentReceiving);

void ZarnPlayerMatchInfoUI::SetFavoriteTeam(const std::string& teamId) {
  const FavoriteTeamData::Team* team = MatchHelpers::GetFavoriteTeamData(teamId);
  m_favoriteTeam->sprite = UnityCore::Instance()->FavoriteTeamCollection()->GetAsset(team ? team->assetId : "");
}

// Starts two tweens together: the content grows to m_sizeReceiving while the receiving text moves
// to 0. The callback hangs on the second.
void ZarnPlayerMatchInfoUI::ShowReceiving(Completion onCompleted) {
  SetContentSize(m_sizeReceiving);
  SetContentReceivingSize(0, std::move(onCompleted));
}

// The target is the content's height at the moment of the call, negated: a content of 225 gives
// -225, against a resting value of -125. Growth after the call doesn't change it.
void ZarnPlayerMatchInfoUI::MoveContentToCenter(Completion onCompleted) {
  SetMoveContentSize(m_content ? -m_content->SizeDelta().y : 0, std::move(onCompleted));
}

void ZarnPlayerMatchInfoUI::Reset() {
  SetMoveContentSize(m_posYDefaultBase);
  SetContentSize(m_sizeDefaultContent);
  SetContentReceivingSize(m_sizeDefaultContentReceiving);
}

void ZarnPlayerMatchInfoUI::SetContentSize(float sizeY, Completion onCompleted) {
  // Without the rectangle the callback is dropped and never runs, here and in the next two
  // methods, so nothing essential should depend on it.
  if (!m_content) return Logger::LogWarning("[ZarnPlayerMatchInfoUI.SetContentSize] content is null...");
  Play(engine::SizeTo(*m_content, {m_content->SizeDelta().x, sizeY}, m_durationShowContent), std::move(onCompleted));
}

void ZarnPlayerMatchInfoUI::SetContentReceivingSize(float sizeY, Completion onCompleted) {
  if (!m_contentReceiving) {
    return Logger::LogWarning("[ZarnPlayerMatchInfoUI.SetContentReceivingSize] contentReceiving is null...");
  }
  const Vec2 place(m_contentReceiving->SizeDelta().x, sizeY);
  // Moves the anchored position, whatever the method's name says; the y value goes from 120 at
  // rest to 0 when shown.
  Play(engine::AnchorTo(*m_contentReceiving, place, m_durationShowContent), std::move(onCompleted));
}

void ZarnPlayerMatchInfoUI::SetMoveContentSize(float sizeY, Completion onCompleted) {
  if (!m_content || !GetRect()) {
    return Logger::LogWarning("[ZarnPlayerMatchInfoUI.SetMoveContentSize] object is null...");
  }
  Play(engine::SizeTo(*GetRect(), {m_content->SizeDelta().x, sizeY}, m_durationShowContent), std::move(onCompleted));
}

void ZarnPlayerMatchInfoUI::Play(engine::Tween move, Completion onCompleted) const {
  move.SetEase(m_movementDownEase);
  if (onCompleted) move.OnEnd(std::move(onCompleted));
}

DEFINE_FIELDS(StadiumScreen, Component, m_localText, m_rivalText);

void StadiumScreen::OnStart() {
  if (const SDK::MatchTeam* team = MatchHelpers::GetLocalTeam()) m_localText->text = MemberNames(*team);
  if (const SDK::MatchTeam* team = MatchHelpers::GetOpponentTeam()) m_rivalText->text = MemberNames(*team);
}

}  // namespace Kalvon::ZarnVorda
