/*
 * Fills the profile screen with one player's stored values and sends edits back. The base class
 * picks the player and calls FillLoadingView while nothing is known, or FillView once there is a
 * profile. FillView can run many times for one opening, so the parts that build rows clear their
 * container before copying the prefabs again. Saving, the avatar, kicking and blocking run as
 * detached coroutines, during which another player may be opened.
 */
#include "client/screens/social/plain_profile.h"

#include "client/app/core/app_core.h"
#include "client/screens/account/avatar_picker.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/confirm_popup.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/player_progression.h"
#include "sdk/social/chat_client_wrapper.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// The copy is switched on explicitly, so it shows even when the prefab is kept inactive. The
// reference returned is to the copy, which lets callers fill it in the same expression.
template <class T>
T& AddShownCopy(const T& source, Object& parent) {
  T& copy = engine::Copy(source, parent);
  copy.SetActive(true);
  return copy;
}

// The label names what a tap would do, not the present state: a blocked player reads "Unblock". A
// button that is gone is passed over, which OnTappedBlock relies on after its wait.
void SetBlockButtonText(const Ref<ButtonBlock>& button, bool isUserBlocked) {
  if (!button) return;
  SetText(button->GetObject().GetBelow<Text>(), ZarnLoc::GetTranslationOrDefault(isUserBlocked ? "Unblock" : "Block"));
}

}  // namespace

DEFINE_FIELDS(ProfileInspectUI, ProfileInspectBaseUI, m_profileAliasTxt, m_profileSkillRatingTxt,
              m_profileMaxSkillRatingTxt, m_profileExperienceTxt, m_userIdTxt, m_profileStadiumTxt,
              m_profileStadiumMaxTxt, m_profileClanNameTxt, m_profileClanRoleTxt, m_clanAvatar, m_profileAvatar,
              m_cardPrefab, m_avatarProfileBtn, m_clanKickBtn, m_customDataTags, m_customDataPrefabs, m_buttonSave,
              m_buttonBlock, m_statisticsTags, m_statisticsPrefabs, m_customDataContainer, m_statisticsContainer,
              m_collectionContainer, m_profileInfoUIContainer);

// Runs once, on the first opening, when the player is already set but nothing has been filled.
void ProfileInspectUI::OnInitialize() {
  OnTap(m_avatarProfileBtn, *this, [this] { ShowAvatarPopup(); });
  OnTap(m_clanKickBtn, *this, [this] { OnClickKick(); });
  FillLoadingView();
}

void ProfileInspectUI::FillLoadingView() {
  for (const Ref<Text>& label :
       {m_profileAliasTxt, m_profileSkillRatingTxt, m_profileExperienceTxt, m_profileMaxSkillRatingTxt,
        m_profileStadiumTxt, m_profileStadiumMaxTxt, m_profileClanRoleTxt, m_profileClanNameTxt}) {
    label->text.clear();
  }
  m_clanAvatar->sprite = m_profileAvatar->sprite = nullptr;
  m_clanKickBtn->SetActive(false);
}

void ProfileInspectUI::FillView(const SDK::BasicUserProfile& profile) {
  auto nameOf = [](const SDK::StadiumDataObject* stadium) { return stadium ? stadium->name : ""; };
  // A clan given at opening or fetched since takes precedence; the profile's own is used just when
  // none is known.
  if (!m_clan && profile.HasClan()) m_clan = profile.Clan();
  SocialTools::ShowWritten(m_profileAliasTxt, profile.Alias());
  m_profileSkillRatingTxt->text = std::to_string(profile.SkillRating());
  m_profileMaxSkillRatingTxt->text = std::to_string(profile.MaxSkillRatingReached());
  m_profileExperienceTxt->text = std::to_string(profile.ExperienceLevel());
  m_profileStadiumTxt->text = nameOf(profile.CurrentStadium());
  m_profileStadiumMaxTxt->text = nameOf(profile.HighestStadium());
  m_userIdTxt->text = profile.PlayFabId();

  SetCustomDataTags(profile);
  SetBlockButton(profile.PlayFabId());
  SetStatisticsTags(profile);
  SetDeck(profile);
  m_avatarProfileBtn->SetActive(IsSelfProfile());
  m_profileAvatar->sprite = UnityCore::Instance()->GetProfileIcon(&profile);
  FillClan();
}

void ProfileInspectUI::SetCustomDataTags(const SDK::BasicUserProfile& profile) {
  engine::DestroyChildren(*m_customDataContainer);
  // Tag and prefab with the same index belong together. at() throws when there are fewer prefabs
  // than tags, so a new tag needs a prefab as well.
  for (std::size_t i = 0; i < m_customDataTags.size(); ++i) {
    AddShownCopy(*m_customDataPrefabs.at(i), *m_customDataContainer)
        .Initialized(profile.CustomData(), m_customDataTags[i], IsSelfProfile());
  }
  if (!IsSelfProfile()) return;
  // The button lies in the same container as the rows, so the next refill removes it along with
  // them.
  AddShownCopy(*m_buttonSave, *m_customDataContainer).Initialize([this] { base::Detach(SetCustomDataAsync()); });
}

// Merges the texts of the rows into one map and sends it in a single request. A row reports its
// text whether it was edited or not. The map is complete before the wait, and nothing of the
// screen is used after it, so a refill meanwhile does not disturb the request.
Task<> ProfileInspectUI::SetCustomDataAsync() {
  base::Value changes = base::Value::Map();
  for (const ProfileItemBaseUI* row : m_customDataContainer->GetAllBelow<ProfileItemBaseUI>()) {
    // Held in a local of its own, so that the entries walked below do not depend on a temporary.
    const base::Value ofRow = row->GetDictionaryChanges();
    for (const auto& [key, value] : ofRow.Entries()) changes.Set(key, value);
  }
  const SDK::CloudScriptResult result = co_await SDK::SignedIn::Player().SetCustomData(changes);
  if (result.Succeeded()) TellPlayer(result.message);
}

// Statistics are read-only even on the own profile, and one that the player lacks is shown as 0.
void ProfileInspectUI::SetStatisticsTags(const SDK::BasicUserProfile& profile) {
  engine::DestroyChildren(*m_statisticsContainer);
  for (std::size_t i = 0; i < m_statisticsTags.size(); ++i) {
    AddShownCopy(*m_statisticsPrefabs.at(i), *m_statisticsContainer)
        .Initialized(profile.Statistics(), m_statisticsTags[i], false, "0");
  }
}

void ProfileInspectUI::SetDeck(const SDK::BasicUserProfile& profile) {
  engine::DestroyChildren(*m_collectionContainer);
  // The container stays empty when the profile has no valid current deck.
  for (const SDK::CardTemplate* card : CurrentDeckOf(profile)) {
    AddShownCopy(*m_cardPrefab, *m_collectionContainer).Setup(card);
  }
}

void ProfileInspectUI::ShowAvatarPopup() {
  Ref(AvatarPopupUI::Instance())
      ->Initialize(UnityCore::Instance()->ProfileAvatarCollection(),
                   [screen = Ref(this)](const std::string& id, auto sprite) {
                     base::Detach(screen->SetAvatarAsync(id, sprite));
                   });
}

// Id and sprite are taken by value because the coroutine outlives the callback that passed them.
// The picture changes after success, and just if the own profile is the one shown by then.
Task<> ProfileInspectUI::SetAvatarAsync(std::string id, engine::Asset<Sprite> sprite) {
  const SDK::CloudScriptResult result = co_await SDK::SignedIn::Player().SetAvatar(id);
  if (result.Succeeded() && IsSelfProfile()) m_profileAvatar->sprite = sprite;
}

// ---- His clan

void ProfileInspectUI::CleanClan(std::shared_ptr<SDK::Clan> clan) {
  // Null is a valid clan here: it blanks the name and the role, and the icon is the one
  // GetClanIcon gives for null.
  m_clan = std::move(clan);
  m_clanKickBtn->SetActive(false);
  m_profileClanNameTxt->text = m_profileClanRoleTxt->text = "";
  m_clanAvatar->sprite = UnityCore::Instance()->GetClanIcon(m_clan.get());
}

void ProfileInspectUI::FillClan() {
  // Passes the pointer by value, so m_clan gets its own clan back while the labels of the former
  // fill are cleared.
  CleanClan(m_clan);
  if (!m_clan) return base::Detach(LoadClan());
  SocialTools::ShowWritten(m_profileClanNameTxt, base::Trim(m_clan->Name()));
  // UserProfile() is not null here: FillView runs with a profile, and UpdatedView checks for one
  // first. Without a role the label stays blank, as CleanClan left it.
  if (const SDK::RoleClanMember* role = m_clan->GetRolMember(UserProfile()->PlayFabId())) {
    m_profileClanRoleTxt->text = role->name;
  }
  m_clanKickBtn->SetActive(CanKickShownPlayer());
}

void ProfileInspectUI::OnClickKick() {
  const std::string alias = UserProfile()->Alias();
  auto kick = [screen = Ref(this), alias] {
    // The message carries the alias as it is, because ClanKick passes the whole text through
    // InMarkup. The question below does not go that way and converts the alias itself.
    base::Detach(screen->ClanKick(alias + " has bean kicked out of the league"));
  };
  Ref(ConfirmPopupUI::Instance())
      ->Initialized(kick, "Kick",
                    fmt::format("Do you really want to kick {} out of your league?", SocialTools::InMarkup(alias)));
}

// Blocking is offered for mates in the signed-in player's clan. An empty id is ruled out, or two
// empty ids would count as the same clan.
bool ProfileInspectUI::CanBlockProfile() const {
  return !IsSelfProfile() && m_clan && !m_clan->Id().empty() && m_clan->Id() == SDK::SignedIn::ClanId();
}

// Replaces the button of the former fill, or just removes it when blocking is not possible. It
// reads m_clan through CanBlockProfile, so the clan must be set before, as FillView does.
void ProfileInspectUI::SetBlockButton(const std::string& playerId) {
  if (const Ref<ButtonBlock> former = std::exchange(m_blockButton, nullptr)) {
    // Hidden first, so that it is off the screen even if the destruction takes effect later.
    former->SetActive(false);
    engine::Destroy(former->GetObject());
  }
  if (!CanBlockProfile()) return;
  m_blockButton = AddShownCopy(*m_buttonBlock, *m_profileInfoUIContainer);
  SetBlockButtonText(m_blockButton, SDK::SignedIn::TheCore().ChatClient()->IsUserIdBlockedByMe(playerId));
  m_blockButton->Initialize([this, playerId](ButtonBlock& button) { base::Detach(OnTappedBlock(button, playerId)); });
}

// Switches the label before the answer comes and puts it back on failure. For a blocked player
// "Unblock" turns into "Block" at once, and returns to "Unblock" if the call fails. The state is
// read once, before the request, so the choice of the call and the way back agree.
Task<> ProfileInspectUI::OnTappedBlock(Ref<ButtonBlock> button, std::string playerId) {
  SDK::ChatClientWrapper& chat = *SDK::SignedIn::TheCore().ChatClient();
  const bool wasBlocked = chat.IsUserIdBlockedByMe(playerId);
  Logger::Log("{}", wasBlocked ? "User was blocked, unblocking" : "User was unblocked, blocking");
  SetBlockButtonText(button, !wasBlocked);
  const Task<SDK::ChatCallResult> request = wasBlocked ? chat.UnblockUserById(playerId) : chat.BlockUserById(playerId);
  const SDK::ChatCallResult result = co_await request;
  if (!result.Ok()) SetBlockButtonText(button, wasBlocked);
}

}  // namespace Kalvon::ZarnVorda
