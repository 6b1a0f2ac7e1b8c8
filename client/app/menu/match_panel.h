#pragma once
// Home: who the player is, his stadium, and the buttons around it. What the buttons do is the menu view's.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class GameStadiumRenderItem;
class SpawnAndDirectVFXMatchUITrophies;

class ZarnMatchUI : public MonoSingleton<ZarnMatchUI> {
 public:
  void Describe(engine::Fields& fields) override;

  void UpdateContent();
  void UpdateProfileImage();
  void UpdateStadiumPreview(bool isAnStadiumUpdate);        // the new one fades in over the old
  void ShowWonTrophies(int lastSkillRating, int obtained);  // they fly into the counter
  void ReplayMatchBtnListener();                            // shows the last match, when it was recorded

  // Each may be absent.
  const Ref<Button>& OnlineMatchBtn() const { return m_onlineMatchBtn; }
  const Ref<Button>& OfflineMatchBtn() const { return m_offlineMatchBtn; }
  const Ref<Button>& ReplayMatchBtn() const { return m_replayMatchBtn; }
  const Ref<Button>& SettingsBtn() const { return m_settingsBtn; }
  const Ref<Button>& CommunityBtn() const { return m_communityBtn; }
  const Ref<Button>& ProfileBtn() const { return m_profileBtn; }
  const Ref<Button>& LeaderboardsBtn() const { return m_leaderboardsBtn; }
  const Ref<Button>& SupportBtn() const { return m_supportBtn; }
  Text* SkillRating() const { return m_skillRating.Get(); }
  SpawnAndDirectVFXMatchUITrophies* SkillRatingVfxSpawner() const { return m_skillRatingVfxSpawner.Get(); }
  GameStadiumRenderItem* StadiumPreviewInstance() const { return m_stadiumPreviewInstance.Get(); }

 private:
  void OnSingletonAwake() override;
  void OnStart() override { Run(TimeUpdate()); }
  Routine TimeUpdate();
  void ShowStadium(const Object& stadium);

  Ref<Button> m_onlineMatchBtn, m_offlineMatchBtn, m_replayMatchBtn, m_settingsBtn, m_communityBtn, m_profileBtn,
      m_leaderboardsBtn, m_supportBtn;
  Ref<Object> m_stadiumContainer;
  Ref<Text> m_alias, m_clan, m_skillRating, m_stadiumNumber, m_stadiumName;
  Ref<SpawnAndDirectVFXMatchUITrophies> m_skillRatingVfxSpawner;
  Ref<Image> m_profilePicture;

  bool m_trophiesAreFlying = false;  // the counter is theirs meanwhile
  Ref<Object> m_stadium;
  Ref<GameStadiumRenderItem> m_stadiumPreviewInstance;
  static const bool s_known;
};

// The plain form: three numbers.
class MatchUI : public Component {
  DECLARE_FIELDS();

 public:
  void Show(bool show);
  void UpdateLabels();

 private:
  void OnStart() override;

  Ref<Text> m_arenaIndexLabel, m_trophiesLabel, m_highestArena;
  Ref<Button> m_winMatchbutton, m_loseMatchButton;
};

}  // namespace Kalvon::ZarnVorda
