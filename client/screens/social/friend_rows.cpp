/*
 * Puts a player's public profile into a list row, a card and a popup of choices. A row hands its
 * friend to the given action when its button is tapped. The popup instead remembers the friend and
 * two actions, which its buttons look up at the moment of the tap. Online status does not come
 * with the profile: a row starts as offline and is told later through SetStatusOnline().
 */
#include "client/screens/social/friend_rows.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/zarn_utils.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/social/clan.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/public_user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(FriendListUIElement, Component, m_alias, m_skillRating, m_avatar, m_inspectButton, m_statusOnline);

void FriendListUIElement::Show(std::shared_ptr<SDK::PublicUser> friendInfo, FriendAction viewPopup) {
  SocialTools::ShowWritten(m_alias, friendInfo->Alias());
  m_skillRating->text = std::to_string(friendInfo->SkillRating());
  m_avatar->sprite = UnityCore::Instance()->GetProfileIcon(friendInfo.get());
  // This call is virtual, so the derived row also resets its badge and its IsOnline() answer; a
  // row filled anew does not keep the last friend's status.
  SetStatusOnline(nullptr);
  // The handler holds copies of the pointer and the action, which keeps the profile alive for as
  // long as the handler exists.
  OnTap(m_inspectButton, *this, [=] { viewPopup(friendInfo); });
}

void FriendListUIElement::SetStatusOnline(const SDK::UserStatusOnline* userStatusOnline) {
  // The status image is optional; a row without one skips this.
  if (m_statusOnline) m_statusOnline->sprite = UnityCore::Instance()->GetStatusOnlineIcon(userStatusOnline);
}

DEFINE_FIELDS(ZarnFriendListUIElement, FriendListUIElement, m_league, m_level, m_onlineBadge, m_offlineBadgeSprite,
              m_onlineBadgeSprite);

void ZarnFriendListUIElement::Show(std::shared_ptr<SDK::PublicUser> friendInfo, FriendAction viewPopup) {
  // friendInfo is copied here, not moved, because the lines below still read it.
  FriendListUIElement::Show(friendInfo, std::move(viewPopup));
  SocialTools::ShowWritten(m_league, friendInfo->HasClan() ? friendInfo->Clan()->Name()
                                                           : ZarnLoc::GetTranslationOrDefault(ZarnLoc::kNoLeague));
  m_level->text = std::to_string(ZarnUtils::GetLevel(friendInfo->Experience()));
}

void ZarnFriendListUIElement::SetStatusOnline(const SDK::UserStatusOnline* userStatusOnline) {
  FriendListUIElement::SetStatusOnline(userStatusOnline);
  // No status at all counts as offline, the same as a status whose online flag is false.
  m_isOnline = userStatusOnline && userStatusOnline->online;
  m_onlineBadge->sprite = m_isOnline ? m_onlineBadgeSprite : m_offlineBadgeSprite;
}

DEFINE_FIELDS(FriendListProfileUIElement, Component, m_alias, m_skillRating, m_avatar, m_closeButton);

void FriendListProfileUIElement::OnWake() {
  OnTap(m_closeButton, *this, [this] { Close(); });
}

void FriendListProfileUIElement::Show(const SDK::PublicUser& friendInfo) {
  SetActive(true);
  SocialTools::ShowWritten(m_alias, friendInfo.Alias());
  // A rating of 1200 reads "Skill Rating: 1200" here, while the row shows only "1200".
  m_skillRating->text = fmt::format("Skill Rating: {}", friendInfo.SkillRating());
  m_avatar->sprite = UnityCore::Instance()->GetProfileIcon(&friendInfo);
}

DEFINE_FIELDS(FriendOptionsPopupUI, MonoSingleton, m_visualRoot, m_closeBtn, m_viewProfileBtn, m_viewCompareStatBtn,
              m_title);

void FriendOptionsPopupUI::OnSingletonAwake() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
  // The handlers are set once and read the members when tapped, so each Show() gives the same
  // buttons a new friend. Show() must have come before a tap, since calling an empty std::function
  // throws.
  OnTap(m_viewProfileBtn, *this, [this] { m_viewProfileAction(m_friendInfo); });
  OnTap(m_viewCompareStatBtn, *this, [this] { m_viewCompareStatsAction(m_friendInfo); });
}

void FriendOptionsPopupUI::Show(std::shared_ptr<SDK::PublicUser> friendInfo, FriendAction viewProfileAction,
                                FriendAction viewCompareStatsAction) {
  m_friendInfo = std::move(friendInfo);
  m_viewProfileAction = std::move(viewProfileAction);
  m_viewCompareStatsAction = std::move(viewCompareStatsAction);
  // The parameter is null after the move above, so the name must be read from the member.
  SocialTools::ShowWritten(m_title, m_friendInfo->Alias());
  m_visualRoot->SetActive(true);
}

}  // namespace Kalvon::ZarnVorda
