/*
 * Runs the result screen from its first frame until the player leaves. OnStart fills in the
 * players and puts labels and buttons into their waiting state; OnMatchRewards later shows the
 * rating and the rewards and opens the exit. What happened at the whistle comes from Whistle(),
 * because the profile may have moved on since. Event rewards and leaving both wait for the profile
 * to show the match, with a time limit. The rematch banners start transparent at height 0, slide
 * in on request and go back there when a rematch is prepared.
 */
#include "client/match/result/result_screen.h"

#include "client/app/content/addressable_loader.h"
#include "client/app/core/app_core.h"
#include "client/app/menu/info_holder.h"
#include "client/app/menu/zarn_utils.h"
#include "client/app/screens/loading_ui.h"
#include "client/match/hud/emote_picker.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/hud/status_bar.h"
#include "client/match/result/final_whistle.h"
#include "client/match/stage/game_object_manager.h"
#include "client/match/start/player_looks.h"
#include "client/screens/events/events_utils.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/tutorial/visuals_controller.h"
#include "client/ui/common/views.h"
#include "client/ui/sound/sound_manager.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// This limit picks the sound state alone. The animation has its own in m_bigWinDiff, also 20 by
// default, so a change to one needs a look at the other.
constexpr int kBigWinMargin = 20;
constexpr double kProfileWaitSeconds = 10;

bool IsProfileUpToDate() {
  const SDK::Core* core = SDK::Core::Instance();
  // Without a core there is nothing to wait for, so this counts as up to date.
  return !core || core->User()->IsProfileUpdatedWithMatchInfo(false);
}

// A condition to wait for. It gives up in the end, since the backend may never record the match.
std::function<bool()> ProfileShowsMatch() {
  // The deadline is fixed when the condition is made: made at 100 seconds, it gives up at 110.
  // Make it once before the loop, since making it anew each frame would keep moving the deadline.
  return [giveUpAt = engine::Time().realTime + kProfileWaitSeconds] {
    return IsProfileUpToDate() || engine::Time().realTime >= giveUpAt;
  };
}

}  // namespace

DEFINE_FIELDS(ZarnMatchResultUI, MatchResultUI, m_userAvatar, m_rivalAvatar, m_userFavTeam, m_rivalFavTeam, m_chestSlot,
              m_trophies, m_trophiesCounter, m_rewardsLabel, m_rewards, m_userLeagueText, m_rivalLeagueText,
              m_favTeamSuffix, m_favTeamPrefix, m_statsButton, m_RematchTitle, m_versusTitle, m_animationDuration,
              m_ftueResultEvent, m_tutorialExitButtonEvent, m_handOffset, m_buttonTransparency,
              m_activateExitBtnOnStart, m_victoryTagNameBackgroundVFX, m_defeatTagNameBackgroundVFX,
              m_matchResultAnimation, m_shareButton, m_emotesButton, m_emoteButtonCounterUIElements, m_opponentRematchY,
              m_playerRematchY);

void ZarnMatchResultUI::OnWake() {
  for (const Ref<Object>& banner : {m_opponentRematchRequest, m_playerRematchRequest, m_opponentCantRematch}) {
    if (!banner) continue;
    banner->GetRect()->SetAnchoredPosition({banner->GetRect()->AnchoredPosition().x, 0});
    banner->Get<CanvasGroup>()->alpha = 0;
  }
}

void ZarnMatchResultUI::OnStart() {
  SDK::Core& core = Match().GetCore();
  if (ZarnInfoHolder* info = ZarnInfoHolder::Instance()) info->WasInMatch = true;
  OnTap(m_exitButton, *this, [this] { ExitMatch(); });
  OnTap(m_shareButton, *this, [this] { ShareScreenshot(); });
  if (m_remainingRematchLabel && TutorialUtils::OnFtue()) {
    // The parent is hidden instead of the label because OnMatchRewards shows the label itself
    // again.
    m_remainingRematchLabel->GetObject().Parent()->SetActive(false);
  }

  ShowPlayers();
  SetShown(m_rewardsLabel, false);
  SetShown(std::vector{m_trophies, m_chestSlot, m_RematchTitle}, false);
  HideButtons();
  core.OnPrepareRematch.Add(*this, [this] { Run(PrepareRematch()); });

  // The steps above hide and reset, so they come first; run later, they would undo what the base
  // start shows. The steps below read the margin and whether there is a result, so they stay
  // behind it.
  MatchResultUI::OnStart();

  UpdateResultsVfx();
  SetResultSoundState();
  SetShown(m_exitButton, true);
  // If none of these holds, the button stays locked until OnMatchRewards opens it.
  SetButtonInteractable(m_exitButton, HasResult() || MatchHelpers::IsReplay() || m_activateExitBtnOnStart);
  SetShown(m_shareButton, !IsTutorialRunning());
  RegisterTutorialHandler<IShowTrophiesMatchInResultUI>(*this);
}

void ZarnMatchResultUI::OnDestroy() {
  for (const ResultReward& slot : m_rewards) {
    // Slots that never loaded a chest picture have nothing to unload.
    if (slot.m_chest) slot.m_chest->Unload();
  }
}

// ---- Who has played, and how it went

void ZarnMatchResultUI::ShowPlayers() {
  // Both members are used without a check, so the screen needs a match with a local player and an
  // opponent.
  const SDK::MatchTeamMember& own = *MatchHelpers::GetLocalTeamMember();
  const SDK::MatchTeamMember& rival = *MatchHelpers::GetOpponentTeamMember();
  if (const ZarnMatchStatusUI* status = ZarnMatchStatusUI::Instance()) {
    // The leagues are copied from the labels of the status bar; without it the texts stay as they
    // are.
    m_userLeagueText->text = status->AllyLeague()->text;
    m_rivalLeagueText->text = status->EnemyLeague()->text;
  }
  ShowAvatar(*m_userAvatar, own.CustomData());
  ShowAvatar(*m_rivalAvatar, rival.CustomData());
  LoadHelmet(m_userFavTeamSprite, m_userFavTeam, own.CustomData());
  LoadHelmet(m_opponentFavTeamSprite, m_rivalFavTeam, rival.CustomData());
}

void ZarnMatchResultUI::LoadHelmet(AddressableAsset<Sprite>& holder, Ref<Image> helmet, const base::Value& customData) {
  const FavoriteTeamData::Team* team = MatchHelpers::GetFavoriteTeamData(base::TextOf(customData["favTeam"]));
  // An unknown or missing favorite team falls back to the default helmet.
  const std::string assetId = team ? team->assetId : ZarnUtils::GetDefaultFavoriteTeamAssetID();
  holder.Load(m_favTeamPrefix + assetId + m_favTeamSuffix, [helmet](engine::Asset<Sprite> sprite) {
    // The load may finish after the image is gone, hence the check on the helmet. A failed load
    // leaves the present picture.
    if (sprite && helmet) helmet->sprite = std::move(sprite);
  });
}

void ZarnMatchResultUI::HideButtons() {
  auto isWanted = [](std::string_view key) {
    // Starting from false, a setup that lacks the key hides its button and leaves an error in the
    // log.
    bool wanted = false;
    base::TryGetBool(Match().Setup()->sourceData, key, wanted, base::EOnNotFound::LogError);
    return wanted;
  };
  SetShown(m_statsButton, isWanted("showStatsButton"));
  SetShown(m_rematchButton, isWanted("showRematchButton"));
  SetButtonInteractable(m_rematchButton, false);
}

void ZarnMatchResultUI::UpdateScores() {
  MatchResultUI::UpdateScores();
  // The base goes first, so the animation gets the scores and the margin as they stand after its
  // update.
  if (m_matchResultAnimation) m_matchResultAnimation->SetScore(m_userScore, m_opponentScore, m_margin);
}

void ZarnMatchResultUI::UpdateResultsVfx() {
  if (!m_victoryTagNameBackgroundVFX || !m_defeatTagNameBackgroundVFX) return;
  // Both are cleared before the choice, so a draw shows neither.
  m_victoryTagNameBackgroundVFX->alpha = m_defeatTagNameBackgroundVFX->alpha = 0;
  if (m_margin == 0) return;
  engine::FadeTo(m_margin > 0 ? *m_victoryTagNameBackgroundVFX : *m_defeatTagNameBackgroundVFX, 1, 0.4f);
}

void ZarnMatchResultUI::SetResultSoundState() const {
  WWiseManager* sound = WWiseManager::Instance();
  if (!sound || m_margin == 0) return;
  // A margin of -7 gives "RewardsLoose", 7 gives "RewardsWin" and 20 gives "RewardsBigWin". A draw
  // has returned above and leaves the state alone.
  sound->SetState(m_margin < 0 ? "RewardsLoose" : m_margin < kBigWinMargin ? "RewardsWin" : "RewardsBigWin");
}

// ---- What it brings

void ZarnMatchResultUI::OnMatchRewards() {
  const SDK::MatchController& match = Match();
  ZarnInfoHolder* info = ZarnInfoHolder::Instance();
  if (info) {
    info->LastMatchWasPlayed = true;
    // The stadium of the whistle is stored, as the user's current one may have changed with the
    // match.
    info->LastStadiumIndex = Whistle().stadiumIndex;
  }
  // The rating at the whistle is the old value here; the user's present one could already include
  // this match.
  if (!MatchHelpers::IsReplay() && match.SkillRatingAtMatchEnd() != Whistle().skillRating) {
    m_trophies->SetActive(true);
    SetSkillRating(Whistle().skillRating, match.SkillRatingAtMatchEnd());
  }
  if (!Whistle().event.Active()) {
    ShowMatchRewards();
  } else {
    if (info) info->SetLastEvent(Whistle().event);
    // The event's steps are judged by the profile, so this runs in the background until it is
    // current, while the rest of the screen goes on.
    Run(CheckEventsRewards());
  }

  MatchResultUI::OnMatchRewards();
  SetButtonInteractable(m_exitButton, true);
  // The flag keeps its value; the call just brings the transparency in line with it.
  if (m_rematchButton) SetButtonInteractable(m_rematchButton, m_rematchButton->interactable);
  // The active warning banner serves as the record that the opponent can't play again.
  const bool opponentHasLeft = m_opponentCantRematch && m_opponentCantRematch->ActiveSelf();
  const bool offersRematch = !MatchHelpers::IsReplay() && Match().Event()->rematchCap > 0 && !opponentHasLeft;
  // Without an offer the label is shown with an empty text.
  SetText(m_remainingRematchLabel, offersRematch ? ZarnLoc::GetRemainingMatchesText(RemainingMatches()) : "");
  SetShown(m_remainingRematchLabel, true);
  ReportToTutorial();
}

void ZarnMatchResultUI::ShowMatchRewards() {
  const std::optional<SDK::ItemCollection>& rewards = Match().Rewards();
  // The first item alone is shown, and one with an empty id counts as no reward.
  if (!rewards || rewards->Empty() || rewards->Items().front().id.empty()) return;
  ShowRewards({EventReward(rewards->Items().front(), true)});
}

Routine ZarnMatchResultUI::CheckEventsRewards() {
  for (const auto isDone = ProfileShowsMatch(); !isDone();) co_await engine::NextFrame{};
  ShowEventReward();
}

void ZarnMatchResultUI::ShowEventReward() {
  std::vector<EventReward> rewards;
  // This is a copy, so counting its step up leaves the whistle's event as it was.
  EventInfo reached = Whistle().event;  // one match can reach several steps
  // Starting at step 2 with steps 2 and 3 complete and unclaimed, both bring rewards and the loop
  // ends at step 4. It stops at the first step that is undefined, unfinished or claimed.
  for (; reached.GetStepDefinition() && reached.IsStepComplete() && !reached.IsStepClaimed(); ++reached.stepIndex) {
    const SDK::EventStepDefinition& step = *reached.GetStepDefinition();
    const std::vector<EventReward> ofStep =
        ZarnEventsUtils::GetRewards(step.assetName, ZarnEventsUtils::GetEventRewardBundle(step.eventReward));
    rewards.insert(rewards.end(), ofStep.begin(), ofStep.end());
  }
  // If no step was reached, the match's own rewards take the place.
  rewards.empty() ? ShowMatchRewards() : ShowRewards(rewards);
}

void ZarnMatchResultUI::ShowRewards(const std::vector<EventReward>& rewards) {
  SetShown(m_rewardsLabel, true);
  SetShown(m_chestSlot, true);
  for (std::size_t i = 0; i < m_rewards.size(); ++i) {
    // Two rewards in three slots hide the third; rewards beyond the number of slots are not shown.
    SetShown(m_rewards[i].m_container, i < rewards.size());
    if (i < rewards.size()) m_rewards[i].SetEventData(*this, rewards[i]);
  }
}

void ZarnMatchResultUI::ResultReward::SetEventData(const base::Lifetime& owner, const EventReward& reward) {
  const bool isChest = reward.RewardType() == EventRewardType::Chest;
  // A chest shows its name alone, other rewards their quantity in front of it.
  m_label->text = isChest ? reward.Name() : reward.Quantity() + " " + reward.Name();
  m_icon->SetEnabled(!isChest);
  if (!isChest) {
    const bool isCard = reward.RewardType() == EventRewardType::Card;
    return ShowSpriteIfKnown(m_icon->sprite, isCard ? reward.AssetIcon() : reward.AssetPath());
  }
  // A chest takes two loads, first its set of assets and then the picture, which is copied below
  // m_chestRoot. The callbacks hold a pointer to this slot, so m_rewards must keep its elements in
  // place meanwhile. m_chest is kept for OnDestroy to unload.
  ZarnAddressableLoader::Instance()->GetChestAssets(
      owner, reward.AssetID(), [this, &owner](engine::Asset<ChestAssetsSet> set) {
        if (!set) return;
        m_chest = set->LoadSprite(owner, [this](engine::Asset<engine::Template> picture) {
          if (picture) engine::Copy(*picture->root, m_chestRoot);
        });
      });
}

void ZarnMatchResultUI::SetSkillRating(int oldSR, int newSR) {
  const SDK::MatchController& match = Match();
  const bool isRated = IsOnlineMatch() && match.Setup()->enableSkillRating;
  const bool changedOffline = match.Mode() == SDK::MatchMode::Offline && oldSR != newSR && !TutorialUtils::OnFtue();
  // The counter is for rated online matches and for offline ones that changed the rating outside
  // the FTUE. m_showTrophies overrides both conditions.
  if (!isRated && !changedOffline && !m_showTrophies) return m_trophies->SetActive(false);

  // From 1200 to 1225 reads "+25", from 1225 to 1210 "-15". Equal ratings are handled apart, as
  // the format would give "+0".
  m_trophiesCounter->text = oldSR == newSR ? "0" : fmt::format("{:+}", newSR - oldSR);
  // Just a gain is passed on, together with the rating it started from.
  if (ZarnInfoHolder* info = ZarnInfoHolder::Instance(); info && newSR > oldSR) {
    info->LastObtainedTrophies = newSR - oldSR;
    info->LastSkillRate = oldSR;
  }
}

void ZarnMatchResultUI::ShowTrophiesMatchInResultUI(std::int32_t userScore) {
  if (!m_matchResultAnimation) return;
  // The flag has to be set before SetSkillRating, which could otherwise hide the trophies again.
  // With 0 as the old rating the whole score reads as a gain, so 30 shows "+30".
  m_showTrophies = true;
  m_trophies->SetActive(true);
  SetSkillRating(0, userScore);
}

void ZarnMatchResultUI::ReportToTutorial() {
  if (TutorialUtils::OnFtue()) {
    engine::After(*this, 0.5f, [this] {
      auto* visuals = TutorialVisualsController::Instance();
      // Half a second later the visuals or the button may be gone, so both are checked then.
      if (visuals && m_exitButton) visuals->ActivateTutorialHand(*m_exitButton->GetRect(), m_handOffset);
    });
  }
  // The exit button's event is sent while a tutorial runs; the result's event is sent regardless.
  if (IsTutorialRunning()) ReportTutorialEvent(m_tutorialExitButtonEvent);
  ReportTutorialEvent(m_ftueResultEvent);
}

// ---- Playing again

void ZarnMatchResultUI::ShowOponentRematchRequestSignal(const std::string& playerAlias) {
  MatchResultUI::ShowOponentRematchRequestSignal(playerAlias);
  if (m_opponentRematchRequest) MoveRematchBanner(*m_opponentRematchRequest, m_opponentRematchY, 1);
}

void ZarnMatchResultUI::ShowPlayerRematchRequestSignal() {
  MatchResultUI::ShowPlayerRematchRequestSignal();
  SetButtonInteractable(m_rematchButton, false);  // asking once is enough
  // The banner moves only if it is active after the base's call.
  if (m_playerRematchRequest && m_playerRematchRequest->ActiveSelf()) {
    MoveRematchBanner(*m_playerRematchRequest, m_playerRematchY, 1);
  }
}

void ZarnMatchResultUI::ShowOpponentCantPlayAgainWarning() {
  // Where no rematch is possible anyway, the warning would tell the player nothing.
  if (!CanRematch()) return;
  MatchResultUI::ShowOpponentCantPlayAgainWarning();
  SetButtonInteractable(m_rematchButton, false);
  // The warning goes to the same height as the opponent's request, so the requests have to make
  // room.
  SetShown(std::vector{m_opponentRematchRequest, m_playerRematchRequest}, false);
  if (m_opponentCantRematch) MoveRematchBanner(*m_opponentCantRematch, m_opponentRematchY, 1);
}

// Move and fade take the same time. The fade is the one returned, so a caller's OnEnd hangs on it.
engine::Tween ZarnMatchResultUI::MoveRematchBanner(Object& banner, float destinationY, float finalAlpha) const {
  engine::AnchorYTo(*banner.GetRect(), destinationY, m_animationDuration);
  return engine::FadeTo(*banner.Get<CanvasGroup>(), finalAlpha, m_animationDuration);
}

Routine ZarnMatchResultUI::PrepareRematch() {
  // The exit is locked first, so the player can't tap it while the rematch is being prepared.
  SetButtonInteractable(m_exitButton, false);
  SetButtonInteractable(m_statsButton, false);
  SetShown(m_RematchTitle, true);
  SetShown(m_versusTitle, false);
  co_await engine::Seconds{1};
  for (const Ref<Object>& banner : {m_opponentRematchRequest, m_playerRematchRequest}) {
    // Height 0 and alpha 0 are the state OnWake set. Hiding waits for the end of the fade, and the
    // banner is captured by value because the loop's list is gone by then.
    if (banner) MoveRematchBanner(*banner, 0, 0).OnEnd([banner] { SetShown(banner, false); });
  }
}

// ---- Leaving

void ZarnMatchResultUI::ExitMatch() {
  // The running routine is remembered, so further taps don't start a second exit.
  if (!m_leaving) m_leaving = Run(WaitForUserProfileUpdate());
}

Routine ZarnMatchResultUI::WaitForUserProfileUpdate() {
  // As a local of the routine, the cover lasts through the wait and the base's exit.
  const LoadingCover cover;
  if (auto* objects = ZarnGameObjectManager::Instance()) objects->NotifyDeactivateAllChildren();
  if (!IsProfileUpToDate()) Logger::Log("Waiting for updated info on match profile");
  // The wait ends after ten seconds at the latest, so a profile that never shows the match can't
  // keep the player here.
  for (const auto isDone = ProfileShowsMatch(); !isDone();) co_await engine::NextFrame{};
  MatchResultUI::ExitMatch();
}

// ---- Buttons

void ZarnMatchResultUI::SetEmotesButton(ZarnEmojiButtons& emotesManager) {
  m_emotePicker = emotesManager;
  // Earlier taps are dropped first; otherwise setting a picker again would toggle twice for one
  // tap.
  m_emotesButton->clicked.Clear();
  OnTap(m_emotesButton, emotesManager, [&emotesManager] { emotesManager.ToggleEmotesContainer(); });
}

// The picker also closes without a word, at a tap beside it.
void ZarnMatchResultUI::OnLateFrame() {
  const bool isOpen = m_emotePicker && m_emotePicker->IsVisible();
  // The exchange stores the new state and compares it with the old, so the counters are touched
  // only when the picker opens or closes.
  if (std::exchange(m_isEmotePickerOpen, isOpen) != isOpen) SetEmoteCounterUIVisibility(!isOpen);
}

void ZarnMatchResultUI::SetEnableEmotesButton(bool enable) { SetShown(m_emotesButton, enable); }

void ZarnMatchResultUI::SetEmoteCounterUIVisibility(bool show) {
  SetShown(m_emoteButtonCounterUIElements, show);
  // During a tutorial the share button stays hidden, as in OnStart, whatever the line above has
  // shown.
  if (IsTutorialRunning()) SetShown(m_shareButton, false);
}

void ZarnMatchResultUI::SetButtonInteractable(const Ref<Button>& button, bool interactable) const {
  if (!button) return;
  button->interactable = interactable;
  // The transparency needs a CanvasGroup on the button; without one just the flag changes.
  if (auto* group = button->GetObject().Get<CanvasGroup>()) group->alpha = interactable ? 1 : m_buttonTransparency;
}

}  // namespace Kalvon::ZarnVorda
