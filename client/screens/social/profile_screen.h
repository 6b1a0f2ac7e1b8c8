#pragma once
// The game's profile: who a player is, his statistics, his deck and his clan. On his own he changes avatar and team.

#include "client/screens/social/profile_base.h"

namespace Kalvon::ZarnVorda {

class EnableNavigationUI;
class ProfileItemBaseUI;
class SelectableItemBase;
class ZarnDeepLinkButton;
class ZarnProfileHeaderTabs;
class ZarnSelectableItem;
class ZarnTooltipsToggle;

class ZarnProfileInspectUI : public ProfileInspectBaseUI, public IZarnPopupContent {
 public:
  static ZarnProfileInspectUI* Instance() {
    return dynamic_cast<ZarnProfileInspectUI*>(ProfileInspectBaseUI::Instance());
  }
  ZarnProfileInspectUI();
  ~ZarnProfileInspectUI() override;
  void Describe(engine::Fields& fields) override;

  void ShowAvatarPopup() override;
  void ShowFavTeamPopup();
  void ShowFavTeamPopup(std::function<void()> completedAction);  // for the tutorial
  Event<const std::string& /*teamId*/> OnSetFavoriteTeam;

  // Both may be absent.
  ZarnProfileHeaderTabs* ProfileHeaderTabs() const { return m_headerTabs.Get(); }
  ZarnVorda::EnableNavigationUI* EnableNavigationUI() const { return m_enableNavigationUI.Get(); }
  engine::Asset<Sprite> GetProfileIcon() const { return m_avatar->sprite; }

  void OnShowContent() override;
  void OnHideContent() override;
  std::string GetTitle() override;
  bool AnimateOnEnable() override { return true; }

 private:
  struct TutorialHandler;
  enum class Category { Defense, Offense, None };

  void OnSingletonAwake() override;
  void OnInitialize() override;
  void FillView(const SDK::BasicUserProfile& profile) override;
  void FillLoadingView() override;
  void ShowHeaderTabs(bool show);

  void SetStatisticsTags(const SDK::BasicUserProfile& profile);
  void CleanBuiltItems();

  void ChangeCategory(Category category);
  void RemoveCardItemCallbacks();
  void UpdateDeckContent();
  void UpdateButtonSprite();
  void DeckItemSelected(SelectableItemBase& item);

  void SetAvatarProfile(const SDK::BasicUserProfile& profile);
  Task<> SetAvatarAsync(std::string id, engine::Asset<Sprite> sprite);
  void SetFavoriteTeamProfile(const SDK::BasicUserProfile& profile);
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
  std::vector<Ref<ZarnSelectableItem>> m_deckCards;
  Ref<Object> m_statisticsMainSectionContainer, m_statisticsContainer, m_statisticsSecondaryContainerPrefab;
  std::vector<std::string> m_statisticsMainTags, m_statisticsTags;
  Ref<ProfileItemBaseUI> m_statisticsMainItemPrefab, m_statisticsItemPrefab;
  float m_itemDesiredHeight = 80, m_fadeDuration = 0.5f;
  engine::Asset<Sprite> m_disabledDeckButton, m_selectedDeckButton;
  std::string m_stadiumPrefix;
  Ref<ZarnVorda::EnableNavigationUI> m_enableNavigationUI;
  Vec2 m_withHeadersOffset{0};
  Ref<ZarnTooltipsToggle> m_tooltipsToggle;

  std::vector<Ref<Object>> m_builtItems;  // rows and sections of statistics
  Category m_currentCategory = Category::None;
  std::vector<std::pair<std::string, int>> m_currentUserDeck;  // each card with its level
  std::vector<base::Subscription> m_cardTaps;
  std::function<void()> m_actionCompleted;
  std::unique_ptr<TutorialHandler> m_tutorialHandler;

  static inline const bool s_known = engine::AddType<ZarnProfileInspectUI>("ZarnProfileInspectUI");
};

}  // namespace Kalvon::ZarnVorda
