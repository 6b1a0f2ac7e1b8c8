/*
 * Compares the signed-in player's statistics with a friend's, row by row. Show starts a coroutine
 * that waits for the friend's clan, fills both heads and the list, and makes the popup visible at
 * the end. Each row gets its values in the order own, other, which puts the signed-in player on
 * the left.
 */
#include "client/screens/social/profile_compare.h"

#include "client/app/core/app_core.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/social/clan.h"
#include "sdk/user/public_user.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

void ShowComparedPlayer(const SDK::BasicUserProfile& player, Image& avatar, const Ref<Text>& alias,
                        const Ref<Text>& clan) {
  // The clan label is written even without a clan, so the name from an earlier comparison does not
  // remain.
  avatar.sprite = UnityCore::Instance()->GetProfileIcon(&player);
  SocialTools::ShowWritten(alias, player.Alias());
  SocialTools::ShowWritten(clan, player.HasClan() ? player.Clan()->Name() : "");
}

}  // namespace

DEFINE_FIELDS(ProfileCompareItemUI, ProfileCompareItemBaseUI, m_termPrefix);

// Missing values fall back to the default: with one value "12" and the default "0", the left shows
// 12 and the right 0. Values after the second are ignored.
void ProfileCompareItemUI::Initialized(const std::string& nameItem, const std::vector<std::string>& values,
                                       const std::string& valueDefault) {
  m_text->text = m_termPrefix.empty() ? nameItem : ZarnLoc::GetTranslationOrDefault(m_termPrefix + nameItem);
  m_valueLeft->text = !values.empty() ? values[0] : valueDefault;
  m_valueRight->text = values.size() > 1 ? values[1] : valueDefault;
}

DEFINE_FIELDS(ProfileCompareStatsUI, MonoSingleton, m_visualRoot, m_closeBtn, m_statisticsPrefabs, m_profileAvatarLeft,
              m_profileAvatarRight, m_profileAliasLeft, m_profileClanLeft, m_profileAliasRight, m_profileClanRight,
              m_statisticsContainer);

void ProfileCompareStatsUI::OnSingletonAwake() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
}

void ProfileCompareStatsUI::Show(std::shared_ptr<SDK::PublicUser> friendInfo) {
  base::Detach(ShowAsync(std::move(friendInfo)));
}

// Holds the friend by value, which keeps him alive during the wait even when a later call replaces
// m_friendInfo.
Task<> ProfileCompareStatsUI::ShowAsync(std::shared_ptr<SDK::PublicUser> friendInfo) {
  m_friendInfo = friendInfo;
  PleaseWaitPopup::Scope waiting;
  co_await friendInfo->GetClanAsync();
  // If B is asked for while A is loading, m_friendInfo is B by now, and A's coroutine ends without
  // drawing.
  if (friendInfo != m_friendInfo) co_return;

  const SDK::User& user = SDK::SignedInUser();
  ShowComparedPlayer(user, *m_profileAvatarLeft, m_profileAliasLeft, m_profileClanLeft);
  ShowComparedPlayer(*friendInfo, *m_profileAvatarRight, m_profileAliasRight, m_profileClanRight);
  engine::FillList(*m_statisticsContainer, *m_statisticsPrefabs, user.CompareStats(*friendInfo),
                   [](auto& row, const auto& both) {
                     row.Initialized(both.id, {both.own, both.other}, "0");
                   });
  m_visualRoot->SetActive(true);
}

DEFINE_FIELDS(ProfileCompareItemBaseUI, Component, m_text, m_valueLeft, m_valueRight);

}  // namespace Kalvon::ZarnVorda
