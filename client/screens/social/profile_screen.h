/*
 * Declares a screen that the base class drives through the overrides FillLoadingView, FillView and
 * FillClan, and that other code reaches through Instance. The members down to m_tooltipsToggle are
 * the views and settings it works with, and the last four hold what changes while it runs. The
 * tutorial opens the team picker through IShowFavTeam and may pass an action that waits for the
 * saved choice.
 */
#pragma once
// The game's profile: who a player is, his statistics, his deck and his clan. On his own he changes avatar and team.

#include "client/screens/social/profile_base.h"
#include "game/tutorial/handlers.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

// Declarations are enough here, since the header handles these types through pointers, references
// and Ref; the source file includes what it uses of them.
class EnableNavigationUI;
class ProfileItemBaseUI;
class SelectableItemBase;
class ZarnDeepLinkButton;
class ZarnProfileHeaderTabs;
class ZarnSelectableItem;
class ZarnTooltipsToggle;

class ZarnProfileInspectUI : public ProfileInspectBaseUI, public IZarnPopupContent, public IShowFavTeam {
  DECLARE_FIELDS();

 public:
  // Null while there is no profile screen, and also when the one that exists is of another class.
  static ZarnProfileInspectUI* Instance() {
    return dynamic_cast<ZarnProfileInspectUI*>(ProfileInspectBaseUI::Instance());
  }

  void ShowAvatarPopup() override;
  // Passes an empty action, which also drops one left over from an earlier opening.
  void ShowFavTeamPopup() { ShowFavTeamPopup(nullptr); }
  void ShowFavTeamPopup(std::function<void()> completedAction) override;  // for the tutorial
  // Raised as soon as a team is tapped, before the server has answered and also if the save fails
  // later.
  Event<const std::string& /*teamId*/> OnSetFavoriteTeam;

  // Both may be absent.
  ZarnProfileHeaderTabs* ProfileHeaderTabs() const { return m_headerTabs.Get(); }
  // The method has the name of its type and hides it inside the class, so the type needs its
  // namespace here and at the member below.
  ZarnVorda::EnableNavigationUI* EnableNavigationUI() const { return m_enableNavigationUI.Get(); }
  // The picture on display, which is the default avatar while a profile loads.
  engine::Asset<Sprite> GetProfileIcon() const { return m_avatar->sprite; }

  void OnShowContent() override;
  void OnHideContent() override;
  std::string GetTitle() override;
  bool AnimateOnEnable() override { return true; }

 private:
  void OnSingletonAwake() override;
  void OnInitialize() override;
  void FillView(const SDK::BasicUserProfile& profile) override;
  void FillLoadingView() override;
  void ShowHeaderTabs(bool show);
  void SetEditable(bool isOwn);

  void SetStatisticsTags(const SDK::BasicUserProfile& profile);
  void CleanBuiltItems();

  void ShowDeck(std::vector<const SDK::CardTemplate*> cards);
  void ChangeCategory(ZarnCardCategory category);
  void UpdateDeckContent();
  void DeckItemSelected(SelectableItemBase& item);

  void SetAvatar(const std::string& id, engine::Asset<Sprite> sprite);
  void FavTeamTapped(const std::string& id, engine::Asset<Sprite> sprite);
  Task<> SetFavTeamAsync(std::string id, engine::Asset<Sprite> sprite);

  void FillClan() override;
  void CleanClan(std::shared_ptr<SDK::Clan> clan) override;
  void ShowClanName();
  Task<> GetClan();
  void OnClickKick();

  Ref<Text> m_profileAliasTxt, m_profileExperienceTxt, m_profileSkillRatingTxt, m_clanName, m_categoryTitle;
  Ref<Image> m_avatar, m_favoriteTeam, m_avatarEdit, m_stadium;
  Ref<Button> m_avatarProfileBtn, m_favoriteTeamBtn, m_clanKickBtn, m_offenseButton, m_defenseButton;
  Ref<ZarnDeepLinkButton> m_clanEnterButton;
  Ref<ZarnProfileHeaderTabs> m_headerTabs;
  // Entries may be null and are passed over. Their number limits how many cards of one side can be
  // seen.
  std::vector<Ref<ZarnSelectableItem>> m_deckCards;
  Ref<Object> m_statisticsMainSectionContainer, m_statisticsContainer, m_statisticsSecondaryContainerPrefab;
  // In the second list "--separator--" is no statistic but begins a new section.
  std::vector<std::string> m_statisticsMainTags, m_statisticsTags;
  Ref<ProfileItemBaseUI> m_statisticsMainItemPrefab, m_statisticsItemPrefab;
  // The height is that of one row; a section gets it times its number of rows. The duration is
  // that of a card's fade.
  float m_itemDesiredHeight = 80, m_fadeDuration = 0.5f;
  engine::Asset<Sprite> m_disabledDeckButton, m_selectedDeckButton;
  std::string m_stadiumPrefix;
  Ref<ZarnVorda::EnableNavigationUI> m_enableNavigationUI;
  Vec2 m_withHeadersOffset{0};
  Ref<ZarnTooltipsToggle> m_tooltipsToggle;

  std::vector<Ref<Object>> m_builtItems;  // rows and sections of statistics
  // None occurs only for a moment inside ShowDeck, to force a redraw.
  ZarnCardCategory m_currentCategory = ZarnCardCategory::Offense;
  // The templates are not owned and have to outlive their stay here. Decks are compared by these
  // pointers.
  std::vector<const SDK::CardTemplate*> m_currentUserDeck;
  std::function<void()> m_actionCompleted;
};

}  // namespace Kalvon::ZarnVorda
