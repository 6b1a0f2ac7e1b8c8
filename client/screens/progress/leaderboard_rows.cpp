/*
 * Fills a row of the ranking from its own copy of an entry and opens that player's profile on a
 * tap. Initialize goes through UpdateData to the virtual FillData, so a derived row lets the base
 * write the texts first and then adds its ground; later updates take the same path. The copy has
 * to be set before anything asks for the row's position, owner or look, since these read it
 * without a check.
 */
#include "client/screens/progress/leaderboard_rows.h"

#include "client/app/core/app_core.h"
#include "client/screens/social/profile_base.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/popup_container.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/loc_keys.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/utf8.h"
#include "sdk/social/clan.h"
#include "sdk/social/leaderboard_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr int kLongestRankedName = 16;

// Takes up to count characters off the front of a second view and measures what is left, so a cut
// never falls inside a UTF-8 sequence. With 20 plain letters and a count of 16, rest keeps 4 and
// the result is the first 20 - 4 = 16 bytes. A shorter text comes back whole. The result points
// into the text and must not outlive it.
std::string_view FirstCharacters(std::string_view text, int count) {
  std::string_view rest = text;
  while (count-- > 0 && !rest.empty()) base::TakeUtf8(rest);
  return text.substr(0, text.size() - rest.size());
}

}  // namespace

DEFINE_FIELDS(BaseLeaderboardItem, Component, m_itemBtn, m_positionItemTxt, m_ratingItemTxt, m_nameItemTxt,
              m_levelItemTxt, m_clanItemTxt, m_avatar);

void BaseLeaderboardItem::Initialize(const SDK::LeaderboardData& leaderboardData) {
  UpdateData(leaderboardData);
  OnTap(m_itemBtn, *this, [this] { ShowProfileMemberAsync(); });
}

void BaseLeaderboardItem::UpdateData(const SDK::LeaderboardData& leaderboardData) {
  m_leaderboardData = std::make_shared<SDK::LeaderboardData>(leaderboardData);
  FillData();
}

bool BaseLeaderboardItem::IsOwn() const { return m_leaderboardData->playFabId == SDK::SignedInUser().PlayFabId(); }

// A row outside any scroll view has nothing to be clipped by, so being active in the scene is
// enough.
bool BaseLeaderboardItem::IsVisible() const {
  const ScrollView* list = GetObject().GetAbove<ScrollView>();
  return list ? GetRect()->ShownIn(*list) : GetObject().ActiveInScene();
}

// Positions count from 0: 0, 1 and 2 pick the podium looks, while 7 becomes 3, the usual look at
// the end of the array in LookOfPlace.
std::size_t BaseLeaderboardItem::PodiumPlace() const { return std::min<std::size_t>(m_leaderboardData->position, 3); }

void BaseLeaderboardItem::FillData() {
  const SDK::LeaderboardData& entry = *m_leaderboardData;
  Logger::Log("m_leaderboardData playFabId {} alias {} ", entry.playFabId, entry.displayName);
  m_nameItemTxt->text = entry.displayName;
  m_ratingItemTxt->text = std::to_string(entry.statValue);
  // Position 0 is shown as 1.
  m_positionItemTxt->text = std::to_string(entry.position + 1);
  SetText(m_levelItemTxt, std::to_string(entry.experienceLevel));
  const std::string clan = entry.clan ? entry.clan->Name() : "";
  SetText(m_clanItemTxt, clan);
  // Hidden both for a player without a clan and for a clan with an empty name.
  SetShown(m_clanItemTxt, !clan.empty());
  m_avatar->sprite = UnityCore::Instance()->GetProfileIcon(entry.avatar);
}

void BaseLeaderboardItem::ShowProfileMemberAsync() {
  if (ProfileInspectBaseUI* profile = ProfileInspectBaseUI::Instance()) profile->Show(m_leaderboardData->playFabId);
}

DEFINE_FIELDS(LeaderboardItem, BaseLeaderboardItem, m_backgroundImg, m_defaultPlace, m_playerPlace, m_firstPlace,
              m_secondPlace, m_thirdPlace);

void LeaderboardItem::FillData() {
  BaseLeaderboardItem::FillData();
  m_backgroundImg->colour = LookOfPlace(m_playerPlace, m_firstPlace, m_secondPlace, m_thirdPlace, m_defaultPlace);
}

DEFINE_FIELDS(ZarnLeaderboardItem, BaseLeaderboardItem, m_positionDeltaContainer, m_backgroundImg, m_defaultPlaceSprite,
              m_playerPlaceSprite, m_firstPlaceSprite, m_secondPlaceSprite, m_thirdPlaceSprite,
              m_forceAboutToOpenPopupHideOnly);

void ZarnLeaderboardItem::FillData() {
  BaseLeaderboardItem::FillData();
  // Has to follow the base call, which writes the full name into the same label.
  m_nameItemTxt->text = FirstCharacters(LeaderBoardData().displayName, kLongestRankedName);
  m_backgroundImg->sprite = LookOfPlace(m_playerPlaceSprite, m_firstPlaceSprite, m_secondPlaceSprite,
                                        m_thirdPlaceSprite, m_defaultPlaceSprite);
  SetShown(m_positionDeltaContainer, false);
}

// Any response popup is hidden first. If the container or the profile is missing, the player gets
// the default error instead of a tap without effect. Otherwise the container shows the profile
// before the base call gives it the player's id.
void ZarnLeaderboardItem::ShowProfileMemberAsync() {
  ResponsePopup& response = *Ref(ResponsePopup::Instance());
  response.Hide();
  ZarnPopupContainerUI* container = ZarnPopupContainerUI::Instance();
  ProfileInspectBaseUI* profile = ProfileInspectBaseUI::Instance();
  if (!container || !profile) return response.Show(ZarnLoc::GetError(ZarnLoc::kErrorsDefaultError_Msg), true);
  container->Show(*profile, m_forceAboutToOpenPopupHideOnly);
  BaseLeaderboardItem::ShowProfileMemberAsync();
}

}  // namespace Kalvon::ZarnVorda
