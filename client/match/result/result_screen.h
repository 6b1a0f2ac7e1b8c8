/*
 * Builds this game's version of the result screen on top of MatchResultUI. The base class drives
 * it: its OnStart and its core event handlers call the virtual hooks for scores, rewards and
 * rematch signals, and the overrides declared here take those calls. The stats panel finds this
 * screen at run time and reads both league texts from it. Trophies go through a separate
 * interface, so a caller can switch them without knowing this class.
 */
#pragma once
// The game's result screen: helmets and clans, trophies and the chest, the signals of a rematch, and their entry.

#include "client/app/content/asset_sets.h"
#include "client/match/result/result_animation.h"
#include "client/match/result/result_screen_base.h"
#include "game/match/match_screen_handlers.h"

namespace Kalvon::ZarnVorda {

class EventReward;
class ZarnEmojiButtons;

// The hook overrides are private, yet they still run, because the base reaches them by virtual
// call. A changed signature in the base must be matched here, and `override` makes the build fail
// if it is not.
class ZarnMatchResultUI : public MatchResultUI, public IShowTrophiesMatchInResultUI {
 public:
  struct ResultReward {
    // Four of the five members are listed. The loader m_chest is not among them.
    RECORD(m_container, m_label, m_icon, m_chestRoot);
    void SetEventData(const base::Lifetime& owner, const EventReward& reward);

    Ref<Object> m_container;
    Ref<Text> m_label;
    Ref<Image> m_icon;
    Ref<Object> m_chestRoot;
    AssetsSet::Loader<engine::Template> m_chest;
  };

  DECLARE_FIELDS();

 public:
  void SetEmotesButton(ZarnEmojiButtons& emotesManager);
  void SetEnableEmotesButton(bool enable);
  // Returns a reference into the label itself, so the label must be set and must outlive the use.
  // The stats panel copies both texts the first time it is shown, and a later change here does not
  // reach it.
  const std::string& UserLeagueText() const { return m_userLeagueText->text; }
  const std::string& RivalLeagueText() const { return m_rivalLeagueText->text; }

  // The base version sends the exit command at once. As the call is virtual, code that holds only
  // a MatchResultUI gets this one too.
  void ExitMatch() override;  // once the profile shows the match, so that the menu does

  bool ShowTrophies() const override { return m_showTrophies; }
  void SetShowTrophies(bool show) override { m_showTrophies = show; }
  void ShowTrophiesMatchInResultUI(std::int32_t userScore) override;

 private:
  void OnWake() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDestroy() override;
  // The base calls this from its own OnStart, and OnMatchRewards as well if the result is already
  // there. Both must therefore cope with running during the start, not just later from an event.
  void UpdateScores() override;
  void OnMatchRewards() override;
  void ShowOponentRematchRequestSignal(const std::string& playerAlias) override;
  void ShowPlayerRematchRequestSignal() override;
  void ShowOpponentCantPlayAgainWarning() override;

  void ShowPlayers();
  void LoadHelmet(AddressableAsset<Sprite>& holder, Ref<Image> helmet, const base::Value& customData);
  void HideButtons();
  void UpdateResultsVfx();
  void SetResultSoundState() const;
  void ShowMatchRewards();
  Routine CheckEventsRewards();
  void ShowEventReward();
  void ShowRewards(const std::vector<EventReward>& rewards);  // as many as there are slots
  void SetSkillRating(int oldSR, int newSR);
  void ReportToTutorial();

  // Hands the tween back, so the caller can decide what follows it.
  engine::Tween MoveRematchBanner(Object& banner, float destinationY, float finalAlpha) const;
  Routine PrepareRematch();
  Routine WaitForUserProfileUpdate();
  void SetEmoteCounterUIVisibility(bool show);
  void SetButtonInteractable(const Ref<Button>& button, bool interactable) const;

  Ref<Image> m_userAvatar, m_rivalAvatar, m_userFavTeam, m_rivalFavTeam;
  Ref<Object> m_chestSlot, m_trophies;
  Ref<Text> m_trophiesCounter, m_rewardsLabel;
  std::vector<ResultReward> m_rewards;
  Ref<Text> m_userLeagueText, m_rivalLeagueText;
  std::string m_favTeamSuffix = "_fav_game_icon.png", m_favTeamPrefix = "TeamHelmets/";
  Ref<Button> m_statsButton;
  Ref<Object> m_RematchTitle, m_versusTitle;
  float m_animationDuration = 0.25f;
  std::string m_ftueResultEvent = "MatchResultCompleted", m_tutorialExitButtonEvent = "EndMatchOkButtonActivated";
  Vec2 m_handOffset{0, 60};
  float m_buttonTransparency = 0.26f;
  bool m_activateExitBtnOnStart = false;
  Ref<CanvasGroup> m_victoryTagNameBackgroundVFX, m_defeatTagNameBackgroundVFX;
  Ref<ZarnMatchResultAnimation> m_matchResultAnimation;
  Ref<Button> m_shareButton, m_emotesButton;
  std::vector<Ref<Object>> m_emoteButtonCounterUIElements;  // make room for the emotes
  float m_opponentRematchY = 0, m_playerRematchY = 0;

  AddressableAsset<Sprite> m_userFavTeamSprite, m_opponentFavTeamSprite;
  Ref<ZarnEmojiButtons> m_emotePicker;
  bool m_showTrophies = false, m_isEmotePickerOpen = false;
  engine::RoutineHandle m_leaving;
};

}  // namespace Kalvon::ZarnVorda
