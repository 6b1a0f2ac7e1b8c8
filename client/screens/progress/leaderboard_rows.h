#pragma once
// A player in the ranking of the world.

#include "client/engine.h"

namespace Kalvon::SDK {
struct LeaderboardData;
}

namespace Kalvon::ZarnVorda {

class BaseLeaderboardItem : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(const SDK::LeaderboardData& leaderboardData);
  void UpdateData(const SDK::LeaderboardData& leaderboardData);
  const SDK::LeaderboardData& LeaderBoardData() const { return *m_leaderboardData; }
  bool IsOwn() const;
  bool IsVisible() const;  // within its list's view

 protected:
  virtual void FillData();
  virtual void ShowProfileMemberAsync();

  // The look of this row: the player's own whatever his place, else that of the podium, else the usual one.
  template <class Look>
  const Look& LookOfPlace(const Look& player, const Look& first, const Look& second, const Look& third,
                          const Look& usual) const {
    const std::array looks{&first, &second, &third, &usual};
    return IsOwn() ? player : *looks[PodiumPlace()];
  }

  Ref<Text> m_nameItemTxt;

 private:
  std::size_t PodiumPlace() const;  // 3 below the podium

  Ref<Button> m_itemBtn;
  Ref<Text> m_positionItemTxt, m_ratingItemTxt, m_levelItemTxt, m_clanItemTxt;
  Ref<Image> m_avatar;
  std::shared_ptr<const SDK::LeaderboardData> m_leaderboardData;
};

// The plain form tints its ground.
class LeaderboardItem : public BaseLeaderboardItem {
  DECLARE_FIELDS();

  void FillData() override;

  Ref<Image> m_backgroundImg;
  Colour m_defaultPlace, m_playerPlace, m_firstPlace, m_secondPlace, m_thirdPlace;
};

class ZarnLeaderboardItem : public BaseLeaderboardItem {
  DECLARE_FIELDS();

  void FillData() override;
  void ShowProfileMemberAsync() override;

  Ref<Object> m_positionDeltaContainer;
  Ref<Image> m_backgroundImg;
  engine::Asset<Sprite> m_defaultPlaceSprite, m_playerPlaceSprite, m_firstPlaceSprite, m_secondPlaceSprite,
      m_thirdPlaceSprite;
  bool m_forceAboutToOpenPopupHideOnly = false;
};

}  // namespace Kalvon::ZarnVorda
