#pragma once
// The teams of the game data, a block for each category, as a content of the popup container:
//
//   container.Show(picker);
//   picker.UpdateContent(app.FavoriteTeamCollection(), onTapped, gameData["favoriteTeams"]);

#include "client/screens/account/avatar_picker.h"
#include "client/ui/popups/popup_container.h"

namespace Kalvon::ZarnVorda {

struct ZarnFavoriteTeamUtils {
  static constexpr char kFavteamSheetName[] = "favoriteTeams";
  static std::optional<std::string> GetAssetId(std::string_view selectedTeam);
};

class ZarnFavoriteTeamContentUI : public Component {
  DECLARE_FIELDS();

 public:
  struct Team {
    std::string id;
    engine::Asset<Sprite> sprite;
  };

  void Initialize(const std::vector<Team>& teams, const OnPictureTapped& actionOnTapped, std::string_view category);

 private:
  Ref<Object> m_content;
  Ref<Text> m_title;
  Ref<AvatarUIItem> m_prefabs;  // a text on it gets the team's name
};

class ZarnFavoriteTeamPopupUI : public MonoSingleton<ZarnFavoriteTeamPopupUI>,
                                public IPopupContent,
                                public IZarnPopupContent {
  DECLARE_FIELDS();

 public:
  // The action gets the team's id. The first of these does nothing while the picker is shown.
  void UpdateContent(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped,
                     const base::Value& data);
  void Initialize(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped, const base::Value& data);
  void Hide();
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }
  void SetCompletedAction(std::function<void()> action) { m_CompletedAction = std::move(action); }  // after each Hide

  Rect* GetRectTransform() override { return GetRect(); }
  void OnShowContent() override {}
  void OnHideContent() override;
  std::string GetTitle() override;
  bool IsPopupContent() override { return true; }
  bool AnimateOnEnable() override { return true; }

 private:
  void AddInstruction(const Object& line, std::string_view term);

  Ref<Object> m_visualRoot, m_content, m_topMessage, m_topMessageBig;
  Ref<ZarnFavoriteTeamContentUI> m_prefabs;
  std::string m_title = "PlayerProfile/yourTeamTitle";
  std::function<void()> m_CompletedAction;
};

}  // namespace Kalvon::ZarnVorda
