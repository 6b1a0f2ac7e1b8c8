/*
 * Fills the profile view from a loaded player and sends his own changes back. FillLoadingView
 * empties everything, and FillView then writes the texts, statistics, deck and pictures and hands
 * over to FillClan, which may first have to load the clan. Statistics are built anew from
 * templates at every fill, while the deck reuses fixed slots and fades in the cards of the chosen
 * side. A new avatar or team is shown at once and saved in the background, so the picture does not
 * wait for the server.
 */
#include "client/screens/social/profile_screen.h"

#include "client/app/content/addressable_loader.h"
#include "client/app/core/app_core.h"
#include "client/app/menu/match_panel.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/zarn_utils.h"
#include "client/app/services/menu_links.h"
#include "client/screens/account/favorite_team_picker.h"
#include "client/screens/cards/card_cell.h"
#include "client/screens/cards/card_info_popup.h"
#include "client/screens/social/picture_picker.h"
#include "client/screens/social/profile_rows.h"
#include "client/screens/social/profile_tabs.h"
#include "client/screens/social/social_tools.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/confirm_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

// Keys in the custom data of a user. FillView reads the first one and SetFavTeamAsync writes both,
// so a rename here would lose what is already stored.
constexpr char kFavteam[] = "favTeam", kNumberFavteam[] = "favteamNum";

// Null for a team id that has no asset id, without a word in the log. An asset id that the
// collection lacks gives null as well, but is logged.
engine::Asset<Sprite> GetFavTeamSprite(std::string_view teamId) {
  const std::optional<std::string> assetId = ZarnFavoriteTeamUtils::GetAssetId(teamId);
  if (!assetId) return nullptr;
  engine::Asset<Sprite> sprite = UnityCore::Instance()->FavoriteTeamCollection()->GetAsset(*assetId);
  if (!sprite) Logger::LogError("[ZarnProfileInspectUI] Couldn't find sprite: {}", *assetId);
  return sprite;
}

// The width stays as it is. Where the row has a layout element its heights are set too, since a
// parent that arranges its children goes by these and not by the size of the rectangle.
void SetRowHeight(Object& row, float height) {
  row.GetRect()->SetSizeDelta({row.GetRect()->SizeDelta().x, height});
  if (auto* inLayout = row.Get<engine::LayoutElement>()) inLayout->minHeight = inLayout->height = height;
}

}  // namespace

// The members that change while the screen runs (the built items, the current side, the deck and
// the pending action) are not in this list.
DEFINE_FIELDS(ZarnProfileInspectUI, ProfileInspectBaseUI, m_profileAliasTxt, m_profileExperienceTxt,
              m_profileSkillRatingTxt, m_clanName, m_categoryTitle, m_avatar, m_favoriteTeam, m_avatarEdit, m_stadium,
              m_avatarProfileBtn, m_favoriteTeamBtn, m_clanKickBtn, m_offenseButton, m_defenseButton, m_clanEnterButton,
              m_headerTabs, m_deckCards, m_statisticsMainSectionContainer, m_statisticsContainer,
              m_statisticsSecondaryContainerPrefab, m_statisticsMainTags, m_statisticsTags, m_statisticsMainItemPrefab,
              m_statisticsItemPrefab, m_itemDesiredHeight, m_fadeDuration, m_disabledDeckButton, m_selectedDeckButton,
              m_stadiumPrefix, m_enableNavigationUI, m_withHeadersOffset, m_tooltipsToggle);

// The early return skips the setup of the clan button when there is none, so anything that does
// not concern that button has to stand above it.
void ZarnProfileInspectUI::OnSingletonAwake() {
  RegisterTutorialHandler<IShowFavTeam>(*this);
  OnTap(m_favoriteTeamBtn, *this, [this] { ShowFavTeamPopup(); });
  OnTap(m_avatarProfileBtn, *this, [this] { ShowAvatarPopup(); });
  OnTap(m_clanKickBtn, *this, [this] { OnClickKick(); });
  if (!m_clanEnterButton) return;
  m_clanEnterButton->OnClick.Add(*this, [this] { Hide(); });
  m_clanEnterButton->SetupLink("social");
}

void ZarnProfileInspectUI::OnInitialize() {
  OnTap(m_offenseButton, *this, [this] { ChangeCategory(ZarnCardCategory::Offense); });
  OnTap(m_defenseButton, *this, [this] { ChangeCategory(ZarnCardCategory::Defense); });
  for (const Ref<ZarnSelectableItem>& slot : m_deckCards) {
    if (!slot) continue;
    slot->ItemSelectedEvent.Add(*this, [this](SelectableItemBase& item) { DeckItemSelected(item); });
    // UpdateDeckContent fades and blocks a slot through this group and passes over a slot without
    // one, which would then never get a card.
    if (!slot->GetObject().Get<CanvasGroup>()) slot->GetObject().Add<CanvasGroup>();
  }
}

// ---- Showing and hiding

std::string ZarnProfileInspectUI::GetTitle() { return ZarnLoc::GetTranslationOrDefault(ZarnLoc::kPlayerProfile); }

void ZarnProfileInspectUI::OnShowContent() {
  ProfileInspectBaseUI::OnShowContent();
  if (auto* list = m_visualRoot->GetBelow<ScrollView>()) list->SetVerticalPosition(1);
}

void ZarnProfileInspectUI::OnHideContent() {
  if (IsBeingShown()) {
    ShowHeaderTabs(false);
    m_clanKickBtn->SetActive(false);
  }
  // Forgets the deck, so that showing the same player again is not taken for "no change" by
  // ShowDeck and the next view begins with the offense side.
  ShowDeck({});
  ProfileInspectBaseUI::OnHideContent();
}

// Hiding the tabs also leaves the inbox, which would otherwise stay selected and open without the
// tabs that lead back. The content moves to its offset for the tabs, or to 0 when they are gone.
void ZarnProfileInspectUI::ShowHeaderTabs(bool show) {
  if (!m_headerTabs) return;
  if (!show) m_headerTabs->LeaveInbox();
  m_headerTabs->SetActive(show);
  m_visualRoot->GetRect()->SetOffsetMax(show ? m_withHeadersOffset : Vec2(0));
}

// Nothing of the player who was shown before stays.
void ZarnProfileInspectUI::FillLoadingView() {
  ShowHeaderTabs(false);
  for (const Ref<Text>& label : {m_profileAliasTxt, m_profileSkillRatingTxt, m_profileExperienceTxt, m_clanName}) {
    label->text = "...";
  }
  m_avatar->sprite = UnityCore::Instance()->DefaultProfileAvatar();
  m_favoriteTeam->sprite = m_stadium->sprite = nullptr;
  SetEditable(false);
  m_clanKickBtn->SetActive(false);
  CleanBuiltItems();
  ShowDeck({});
}

// ShowHeaderTabs, SetEditable and the kick button are set on every fill, because the same screen
// serves the player's own profile and those of others.
void ZarnProfileInspectUI::FillView(const SDK::BasicUserProfile& profile) {
  const UnityCore& app = *UnityCore::Instance();
  ShowHeaderTabs(IsSelfProfile());
  SetStatisticsTags(profile);
  SocialTools::ShowWritten(m_profileAliasTxt, profile.Alias());
  m_profileSkillRatingTxt->text = std::to_string(profile.SkillRating());
  m_profileExperienceTxt->text = std::to_string(ZarnUtils::GetLevel(profile.Experience()));
  const SDK::StadiumDataObject* stadium = profile.CurrentStadium();
  // A player without a stadium gets no picture. Otherwise the asset's name is the prefix followed
  // by the stadium's id.
  m_stadium->sprite = stadium ? app.SpriteCollection()->GetAsset(m_stadiumPrefix + stadium->id) : nullptr;
  ShowDeck(CurrentDeckOf(profile));

  const SpriteAddressableCollection& avatars = *app.ProfileAvatarCollection();
  // Without a chosen avatar the first one of the collection stands in.
  m_avatar->sprite = profile.Avatar().empty() ? avatars.GetAsset(0) : app.GetProfileIcon(&profile);
  const base::Value* team = profile.CustomData().Find(kFavteam);
  // The first avatar also stands in where no team was ever stored. A stored id that is not known
  // gives no picture at all, through GetFavTeamSprite.
  m_favoriteTeam->sprite = team ? GetFavTeamSprite(team->As<std::string>().value_or("")) : avatars.GetAsset(0);
  SetEditable(IsSelfProfile());

  FillClan();
  if (ZarnMatchUI* home = ZarnMatchUI::Instance()) home->UpdateContent();
}

// Others' profiles keep the buttons visible but dead, and the edit mark goes away.
void ZarnProfileInspectUI::SetEditable(bool isOwn) {
  m_avatarProfileBtn->interactable = m_favoriteTeamBtn->interactable = isOwn;
  m_avatarEdit->SetActive(isOwn);
}

// ---- Statistics

void ZarnProfileInspectUI::CleanBuiltItems() {
  // The list is emptied before the loop, so it never holds items that are being destroyed.
  // Destruction comes 0.1 seconds later; switching the items off first keeps the old rows from
  // standing beside the new ones until then.
  for (const Ref<Object>& item : std::exchange(m_builtItems, {})) {
    item->SetActive(false);
    engine::Destroy(*item, 0.1f);
  }
  if (m_tooltipsToggle) m_tooltipsToggle->Clean();
}

// Builds the main rows straight into their container, then one section for each group of the other
// tags. Clearing comes first, or a second fill would add its rows to those of the first.
void ZarnProfileInspectUI::SetStatisticsTags(const SDK::BasicUserProfile& profile) {
  CleanBuiltItems();
  // Copies a template, fills it from the statistics with "0" as the default, and returns its
  // object. Rows are not editable here. Only a ZarnProfileGameStat can carry a tooltip, hence the
  // cast, which gives null for other kinds of row.
  auto addRow = [&](const ProfileItemBaseUI& rowTemplate, Object& parent, const std::string& key) -> Object& {
    ProfileItemBaseUI& row = engine::Copy(rowTemplate, parent);
    row.SetActive(true);
    row.Initialized(profile.Statistics(), key, false, "0");
    const auto* statistic = dynamic_cast<ZarnProfileGameStat*>(&row);
    if (m_tooltipsToggle && statistic && statistic->Tooltip()) m_tooltipsToggle->AddTooltip(statistic->Tooltip());
    return row.GetObject();
  };
  for (const std::string& key : m_statisticsMainTags) {
    m_builtItems.push_back(addRow(*m_statisticsMainItemPrefab, *m_statisticsMainSectionContainer, key));
  }

  // Starts with one group, so that back() is valid before any separator. The tags a, b,
  // --separator--, c give the groups {a, b} and {c}. A separator at the very end leaves an empty
  // group, which becomes a section of height 0.
  std::vector<std::vector<std::string>> groups(1);
  for (const std::string& key : m_statisticsTags) {
    // The cast to void gives both branches the same type, as emplace_back returns a reference and
    // push_back nothing.
    key == "--separator--" ? void(groups.emplace_back()) : groups.back().push_back(key);
  }
  for (const std::vector<std::string>& keys : groups) {
    Object& section = engine::Copy(*m_statisticsSecondaryContainerPrefab, m_statisticsContainer);
    section.SetActive(true);
    // Rows inside the section are not remembered themselves, because they are its children and go
    // with it.
    m_builtItems.push_back(section);
    // With a row height of 80, a group of three tags makes a section of 240.
    SetRowHeight(section, m_itemDesiredHeight * static_cast<float>(keys.size()));
    for (const std::string& key : keys) {
      SetRowHeight(addRow(*m_statisticsItemPrefab, section, key), m_itemDesiredHeight);
    }
  }
}

// ---- The deck

// The side that the player has chosen stays, also when he was quicker than the cards.
void ZarnProfileInspectUI::ShowDeck(std::vector<const SDK::CardTemplate*> cards) {
  // The same cards again change nothing, so a refill of the same profile does not restart the
  // fade. An empty deck goes on, since it has to clear the slots and reset the side.
  if (cards == m_currentUserDeck && !cards.empty()) return;
  const ZarnCardCategory side = cards.empty() ? ZarnCardCategory::Offense : m_currentCategory;
  m_currentUserDeck = std::move(cards);
  // None differs from both sides, which gets the call below past the check for an unchanged
  // category. Without it new cards on the same side would not be drawn.
  m_currentCategory = ZarnCardCategory::None;
  ChangeCategory(side);
}

// The new category is stored before UpdateDeckContent runs, which filters by it. A tap on the side
// already shown ends at the first line.
void ZarnProfileInspectUI::ChangeCategory(ZarnCardCategory category) {
  if (std::exchange(m_currentCategory, category) == category) return;
  m_categoryTitle->text = ZarnLoc::GetCategory(category);
  UpdateDeckContent();
  const bool isOffense = category == ZarnCardCategory::Offense;
  (isOffense ? m_offenseButton : m_defenseButton)->GetImage()->sprite = m_selectedDeckButton;
  (isOffense ? m_defenseButton : m_offenseButton)->GetImage()->sprite = m_disabledDeckButton;
}

// Works on a copy, as the full deck is needed again for the other side. Cards without a game
// template are dropped too. With 3 matching cards and 5 slots, the first 3 fade in and the last 2
// stay invisible and let touches through; cards beyond the last slot are not shown.
void ZarnProfileInspectUI::UpdateDeckContent() {
  std::vector<const SDK::CardTemplate*> cards = m_currentUserDeck;
  std::erase_if(cards, [this](const SDK::CardTemplate* each) {
    const ZarnCardTemplate* card = ZarnCardTemplate::Of(each);
    return !card || card->Category() != m_currentCategory;
  });
  for (std::size_t i = 0; i < m_deckCards.size(); ++i) {
    CanvasGroup* group = m_deckCards[i] ? m_deckCards[i]->GetObject().Get<CanvasGroup>() : nullptr;
    if (!group) continue;
    // A fade still running from the side before would go on raising the alpha that is set to 0
    // next.
    engine::KillTweens(*group);
    group->alpha = 0;
    group->blocksTouches = i < cards.size();
    if (i >= cards.size()) continue;
    engine::FadeTo(*group, 1, m_fadeDuration);
    m_deckCards[i]->ChangeCard(cards[i]);
    m_deckCards[i]->SetContentForProfileUI();
  }
}

void ZarnProfileInspectUI::DeckItemSelected(SelectableItemBase& item) {
  ZarnCardInfoPopUp* popup = ZarnCardInfoPopUp::Instance();
  if (!popup) return;
  ZarnCardInfoPopUp::Inspect(item.CurrentCard(), true, true);
  popup->SetLastCardSelectedInDeck(item);
}

// ---- Avatar and team

void ZarnProfileInspectUI::ShowAvatarPopup() {
  ZarnAvatarPopupUI::Open(UnityCore::Instance()->ProfileAvatarCollection(),
                          [screen = Ref(this)](const std::string& id, auto sprite) { screen->SetAvatar(id, sprite); });
}

// The picture changes before the request is answered, and its result is not looked at here.
void ZarnProfileInspectUI::SetAvatar(const std::string& id, engine::Asset<Sprite> sprite) {
  m_avatar->sprite = std::move(sprite);
  base::Detach(SDK::SignedInUser().SetAvatar(id));
}

// The action is kept until the choice has been saved. Opening the picker again replaces it, also
// with an empty one.
void ZarnProfileInspectUI::ShowFavTeamPopup(std::function<void()> completedAction) {
  const Ref<ZarnFavoriteTeamPopupUI> picker = ZarnFavoriteTeamPopupUI::Instance();
  Ref(PopupContainerBaseUI::Instance())->Show(*picker);
  picker->UpdateContent(
      UnityCore::Instance()->FavoriteTeamCollection(),
      [screen = Ref(this)](const std::string& id, auto sprite) { screen->FavTeamTapped(id, sprite); },
      SDK::LoadedGameData().sourceData[ZarnFavoriteTeamUtils::kFavteamSheetName]);
  picker->SetCompletedAction(completedAction);
  m_actionCompleted = std::move(completedAction);
}

// While TutorialUtils::OnFtue holds, the team's picture becomes the avatar too. The sprite is
// copied for the first call and moved only in the last, so the two calls cannot simply trade
// places.
void ZarnProfileInspectUI::FavTeamTapped(const std::string& id, engine::Asset<Sprite> sprite) {
  base::Detach(SetFavTeamAsync(id, sprite));
  if (!TutorialUtils::OnFtue()) return;
  const std::string assetId = ZarnFavoriteTeamUtils::GetAssetId(id).value_or("");
  SetAvatar(Ref(ZarnAddressableLoader::Instance())->GetTeamAvatarID(assetId), std::move(sprite));
}

// Takes its arguments by value, because they are kept across the wait while the caller's
// references may be gone. The picture and the event come before the save, so listeners hear of a
// choice that the server has not confirmed.
Task<> ZarnProfileInspectUI::SetFavTeamAsync(std::string id, engine::Asset<Sprite> sprite) {
  m_favoriteTeam->sprite = std::move(sprite);
  OnSetFavoriteTeam.Raise(id);
  SDK::User& user = SDK::SignedInUser();
  std::int32_t changes = 0;
  // Counts changes, not choices: the first team is stored with 0, the second with 1, the third
  // with 2.
  if (user.CustomData().Find(kNumberFavteam)) {
    TryGetInt(user.CustomData(), kNumberFavteam, changes, base::EOnNotFound::Warning);
    ++changes;
  }
  const base::Value choice = base::Value::Map({{kFavteam, id}, {kNumberFavteam, changes}});
  const SDK::CloudScriptResult result = co_await user.SetCustomData(choice);
  // Taking the action out before running it makes it run once. After a failed save it stays, and a
  // later choice that succeeds runs it.
  if (result.Succeeded()) RunIfSet(std::exchange(m_actionCompleted, nullptr));
}

// ---- His clan

void ZarnProfileInspectUI::CleanClan(std::shared_ptr<SDK::Clan> clan) {
  // Puts the clan's part into its state without a clan, whatever is passed; FillClan writes over
  // it when there is one.
  m_clan = std::move(clan);
  if (m_clanEnterButton) m_clanEnterButton->SetInteractable(false);
  m_clanKickBtn->SetActive(false);
  m_clanName->text = "--";
}

void ZarnProfileInspectUI::FillClan() {
  const SDK::BasicUserProfile& profile = *UserProfile();
  // A clan that is already held wins over the one in the profile. With neither, the name stays
  // "--" while GetClan loads it.
  CleanClan(m_clan ? m_clan : profile.HasClan() ? profile.Clan() : nullptr);
  if (!m_clan) return base::Detach(GetClan());
  ShowClanName();
  // This asks for the clan of the signed-in player, not of the one shown.
  if (m_clanEnterButton) m_clanEnterButton->SetInteractable(SDK::SignedInUser().HasClan());
  m_clanKickBtn->SetActive(CanKickShownPlayer());
}

void ZarnProfileInspectUI::ShowClanName() {
  // A name of nothing but blanks leaves the "--" of CleanClan. m_clan must be set, as it is not
  // checked.
  if (!base::IsBlank(m_clan->Name())) SocialTools::ShowWritten(m_clanName, base::Trim(m_clan->Name()));
}

// LoadClan has to have set m_clan when it returns true, because ShowClanName reads it right away.
Task<> ZarnProfileInspectUI::GetClan() {
  const bool found = co_await LoadClan();
  if (found) ShowClanName();
}

// Nothing happens before the popup is confirmed. The alias goes through InMarkup for the
// confirmation, so that a "<" in it cannot open a tag there. A profile must be loaded, since
// UserProfile is read without a check.
void ZarnProfileInspectUI::OnClickKick() {
  const std::string alias = UserProfile()->Alias();
  const std::string message = alias + " " + ZarnLoc::GetTranslationOrDefault("Social/league_kickMember_message");
  Ref(ZarnConfirmPopupUI::Instance())
      ->Initialized([screen = Ref(this), message] { base::Detach(screen->ClanKick(message)); },
                    ZarnLoc::GetTranslationOrDefault("Social/league_kickMember_title"),
                    ZarnLoc::Format("Social/league_kickMember_confirmation", {SocialTools::InMarkup(alias)}),
                    ZarnLoc::GetTranslationOrDefault("Social/league_kick"));
}

}  // namespace Kalvon::ZarnVorda
