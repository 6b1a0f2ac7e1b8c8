/*
 * Runs the match screen from the intro to the result. Start of play subscribes to match, card and
 * preview events; these drive the play label and the warnings, while the frame callbacks poll the
 * simulation for clock and downs. m_playType holds the last play announced for the local team, and
 * predictions cover it on the label without changing it. At the end the screen clears its
 * controls, waits, and then lets the base class bring on the result.
 */
#include "client/match/hud/status_bar.h"

#include <cmath>

#include "client/app/core/app_core.h"
#include "client/devtools/debug_config.h"
#include "client/match/hud/dependency_injector.h"
#include "client/match/hud/emote_picker.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/result/result_screen.h"
#include "client/match/stage/game_object_manager.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/start/player_looks.h"
#include "client/match/underlays/drop_preview.h"
#include "client/ui/common/input_controller.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/confirm_popup.h"
#include "client/ui/sound/sound_manager.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/simulation/float_conversion.h"
#include "sdk/match/match_controller.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_type.h"
#include "sim/schema/match_game.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::string_view kStopCrowd = "StopCrowdAmbient";
// Seconds left in the match, not in the half, at which the voice warning plays.
constexpr float kWarningSeconds = 10;

// Does nothing without a sound manager, so a match can also begin without one.
void StartMatchSound() {
  WWiseManager* sound = WWiseManager::Instance();
  if (!sound) return;
  sound->LoadGameplayBank();
  sound->PlayMusic(WWiseManager::RandomGameplaySong(), "Menu");
  sound->PlayUiSound(WWiseManager::UiSounds::ScreenTransitionStartMatch);
  sound->CleanDictionary();
  sound->SetState("Gameplay");
  sound->PlayCheerWithCurrentStadium(CheerSystem::Small);
  sound->PlaySound("PlayCrowdAmbient");
  sound->StopMusicRotator();
  sound->SetDefaultCrowdVolume();
}

bool IsIntroOver(Frame& f) {
  const ZarnMatchData& data = *f.GetGameData().matchData;
  // With a cinematic of 5 seconds and a warm-up of 3, the intro is over once the simulation time
  // has passed 8.
  return f.Globals().simulationTime > data.cinematicTime + data.matchWarmUpTime;
}

}  // namespace

// ---- Life

DEFINE_FIELDS(ZarnMatchStatusUI, MatchStatusUI, m_allyLeague, m_enemyLeague, m_userAvatar, m_rivalAvatar, m_downsCount,
              m_playTypeTxt, m_playTypeContainer, m_canvasGroup, m_warnings, m_matchOverLabel, m_hideOnMatchEnd,
              m_emotesCanvas, m_phaseName, m_debugWwise, m_showFPSObject, m_cardSelectorUI, m_exitButton,
              m_forceWinButton, m_forceLossButton, m_showCanvasDelay);

void ZarnMatchStatusUI::OnSingletonAwake() {
  MatchStatusUI::OnSingletonAwake();
  // Read once here; the buttons and both force methods depend on this copy, so a later change of
  // the setting has no effect on this screen.
  m_enabledForceWin = ZarnConfig::Config() && ZarnConfig::Config()->canForceWinMatch;
  // The screen stays hidden and takes no touches until OnFrame finds the intro over.
  ShowUI(false);
  if (m_phaseName) m_phaseName->GetObject().Parent()->SetActive(false);
}

void ZarnMatchStatusUI::OnSingletonDestroy() {
  MatchStatusUI::OnSingletonDestroy();
  WWiseManager::Play(kStopCrowd);
}

void ZarnMatchStatusUI::OnPlayBegun() {
  MatchStatusUI::OnPlayBegun();
  // Clears the label before the first play is announced.
  UpdatePlayType(PlayType::None);
  Subscribe();
  RegisterTutorialHandler<IHideMatchUIFeedback>(*this);
  StartMatchSound();
  // Forcing a result takes the setting, the debug options and an offline match together.
  const bool canForce =
      m_enabledForceWin && UnityCore::ShowDebugOptions() && Match()->Mode() == SDK::MatchMode::Offline;
  m_forceWinButton->GetObject().Parent()->SetActive(canForce);
  SetShown(m_debugWwise, WWiseManager::Instance() && WWiseManager::Instance()->showDebugCrowd);
  SetShown(m_showFPSObject, showFPS);
}

void ZarnMatchStatusUI::Subscribe() {
  OnTap(m_exitButton, *this, [this] { AskToExit(); });
  OnTap(m_forceWinButton, *this, [this] { ForceUserWin(); });
  OnTap(m_forceLossButton, *this, [this] { ForceOpponentWin(); });
  Match()->GetCore().OnCancelMatchDuringWarmUp.Add(*this, [] { WWiseManager::Play(kStopCrowd); });
  EventPhaseChange::OnRaised.Add(*this, [this](const EventPhaseChange& event) { OnPhaseChange(event.phase); });
  EventShowOvertimeUI::OnRaised.Add(*this, [this](const EventShowOvertimeUI&) { ShowOvertimeUI(); });
  // The other team's plays are ignored. The assignment inside the call keeps the play, so that the
  // label can return to it after a prediction.
  EventUpdatePlayTypeUI::OnRaised.Add(*this, [this](const EventUpdatePlayTypeUI& event) {
    if (MatchHelpers::IsLocalTeam(event.teamIdx)) UpdatePlayType(m_playType = event.playType);
  });
  // What follows concerns picking and dropping cards, so a screen without a card selector needs
  // none of it.
  if (!m_cardSelectorUI) return;

  EventPlayCard::OnRaised.Add(*this, [this](const EventPlayCard& event) { OnPlayCard(event); });
  m_cardSelectorUI->EventAttemptPlayCard.Add(*this, [this](Vec3) { OnAttemptPlayCard(); });
  if (InputController* input = InputController::Instance()) {
    // Noted when the finger goes down, because the same touch may have closed the popup by the
    // time its attempt to play a card is reported.
    input->OnInputDown.Add(*this, [this](Vec2, int) { m_touchAnswersPopup = IsTutorialPopupOpen(); });
  }
  if (SelectorPreviewOverrider* preview = MatchDependencyInjector::Preview()) {
    preview->ShowPlayTypePredictionEvent.Add(*this, [this](PlayType predicted) {
      Frame* f = QuantumHelper::CurrentFrame();
      // A prediction counts just before the snap, and m_playType stays untouched, so hiding the
      // prediction brings the announced play back.
      if (f && f->GetGameData().currentState.gamePhase == GamePhase::PreSnap) UpdatePlayType(predicted);
    });
    preview->HidePlayTypePredictionEvent.Add(*this, [this] { UpdatePlayType(m_playType); });
  }
}

void ZarnMatchStatusUI::OnFrame() {
  MatchStatusUI::OnFrame();
  if (!IsPlaying()) return;
  ShowDebugFigures();
  Frame* f = QuantumHelper::CurrentFrame();
  // m_showingUI makes this happen once; without it the fade would start anew on each frame.
  if (!m_showingUI && f && IsIntroOver(*f)) ShowUI(true);
}

void ZarnMatchStatusUI::OnLateFrame() {
  if (!IsPlaying()) return;
  UpdateTimer();
  if (MatchHelpers::IsReplay()) UpdateScores();  // otherwise their animation writes them
  UpdateDowns();
}

void ZarnMatchStatusUI::ShowUI(bool show) {
  // The flag and the touch settings change at once in both directions, so the buttons already
  // answer while the screen is still fading in.
  m_showingUI = m_canvasGroup->interactable = m_canvasGroup->blocksTouches = show;
  if (show) {
    engine::FadeTo(*m_canvasGroup, 1, 0.25f);
  } else {
    m_canvasGroup->alpha = 0;
  }
}

void ZarnMatchStatusUI::ShowDebugFigures() {
  if (const WWiseManager* sound = WWiseManager::Instance(); sound && sound->showDebugCrowd) {
    SetText(m_debugWwise, fmt::format("Current Crowd Volume is: {}, Last number addition was: {}, event:{}",
                                      sound->GetCrowdVolume(), sound->LastNumberAdded(), sound->LastEventTriggered()));
  }
  // A step of 0 would divide by zero, so the figure is left as it was. A step of 0.02 gives
  // "FPS:50".
  if (const float step = engine::Time().realStep; showFPS && step > 0) {
    SetText(m_showFPSObject, fmt::format("FPS:{}", static_cast<int>(1 / step)));
  }
}

// ---- Buttons

// Only an online match is lost by leaving.
void ZarnMatchStatusUI::AskToExit() {
  ZarnConfirmPopupUI* popup = ZarnConfirmPopupUI::Instance();
  // Without a popup to ask with, even an online match is left straight away.
  if (!popup || Match()->Mode() != SDK::MatchMode::Online) return ExitMatch();
  popup->Initialized([this] { ExitMatch(); }, ZarnLoc::GetTranslationOrDefault("Hud/leaveTitle"),
                     ZarnLoc::GetTranslationOrDefault("Hud/leaveMessage"),
                     ZarnLoc::GetTranslationOrDefault("Hud/leave"));
}

void ZarnMatchStatusUI::ExitMatch() {
  // This just announces the wish; leaving the match is up to the listeners.
  ExitMatchButton.Raise();
  WWiseManager::Play(kStopCrowd);
}

void ZarnMatchStatusUI::ForceUserWin() {
  if (m_enabledForceWin) ForceUserWinButton.Raise();
}

void ZarnMatchStatusUI::ForceOpponentWin() {
  if (m_enabledForceWin) ForceOpponentWinButton.Raise();
}

// ---- Clock, down and play

void ZarnMatchStatusUI::UpdateTimer() {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f) return;
  const DebugConfigFields& config = f->GetDebugConfig()->fields;
  // With an override of 120, half is 60. In the first half 100 seconds left show as 40, and in the
  // second half 45 seconds left show as 45.
  const float timeLeft = ToFloat(f->GetTimer()->value), half = ToFloat(config.matchTimeOverride * FP_0_50);
  float shown = timeLeft;
  const int startTime = f->Globals().matchTypeData->startTime;
  // A start time other than 0 has to lie beyond the half: with a half of 60, a match that starts
  // at 40 has no first half to show, and its clock gives the plain time left.
  const bool hasHalves = config.activateHalfTime && (startTime == 0 || static_cast<float>(startTime) > half);
  if (hasHalves && f->GetMatchState()->matchState == MatchState::Normal) {
    const bool secondHalf = f->GetGameData().currentState.halfTimeActivated;
    if (!secondHalf) shown -= half;
    // The exchange comes first in the test, so the half is remembered even without a label, and
    // the label's term is set just when the half changes.
    if (std::exchange(m_lastSecondHalf, secondHalf) != secondHalf && m_regularTimeLabel) {
      m_regularTimeLabel->GetBelow<Text>(true)->SetTerm(secondHalf ? "InGame/inGame_2nd" : "InGame/inGame_1st");
    }
  }
  // Rounding up makes 39.2 show as 40, so 0 appears when the time is really over. A first half
  // that runs on to 58 of 60 would give -2 and shows 0.
  ShowClock(std::max(0, static_cast<int>(std::ceil(shown))));  // the half's last play may outlast it

  // Fires on the frame that crosses the limit, as from 10.02 to 9.98, and not on the frames after
  // it.
  if (timeLeft < kWarningSeconds && m_previousTimeLeft >= kWarningSeconds) {
    WWiseManager::Play(VOContainers::VO10sWarning);
  }
  // Stored after the test, which needs the value of the frame before.
  m_previousTimeLeft = timeLeft;
}

void ZarnMatchStatusUI::UpdateDowns() {
  const MatchGame* game = QuantumHelper::Game();
  // Uses the verified frame, as a predicted one may still be corrected and the count would jump
  // back.
  Frame* f = game ? game->VerifiedFrame() : nullptr;
  ZarnGameData* data = f ? f->GetGameDataInstance() : nullptr;
  // Outside PreSnap the count keeps its last state, so it does not change while a play is running.
  if (!data || !m_downsCount || data->currentState.gamePhase != GamePhase::PreSnap) return;
  const int downs = data->currentState.downs;
  // The parent is hidden with the number, both at 0 downs and when the offense is forced to punt.
  m_downsCount->GetObject().Parent()->SetActive(downs != 0 && data->GetOffenseCoach(*f)->forcedPlay != PlayType::Punt);
  m_downsCount->text = std::to_string(downs);
}

void ZarnMatchStatusUI::OnPhaseChange(GamePhase phase) {
  SetText(m_phaseName, base::NameOf(phase));
  // Depends on the order of the enumerators: phases after PreSnap show the announced play again in
  // place of a prediction, except that DeadBall clears it. PreSnap and those before it leave the
  // label alone.
  if (phase > GamePhase::PreSnap) UpdatePlayType(phase == GamePhase::DeadBall ? PlayType::None : m_playType);
  if ((phase == GamePhase::Setup || phase == GamePhase::DeadBall) && m_warnings) m_warnings->Hide();
}

// Shows the label for a pass or a run of the user's own offense while OnSnap() holds, and hides it
// otherwise, so None serves to clear it. When the debug setting displays plays on the field, the
// label stays hidden. Without a frame or a user team it stays as it was.
void ZarnMatchStatusUI::UpdatePlayType(PlayType playType) {
  Frame* f = QuantumHelper::CurrentFrame();
  if (!f || !UserTeam()) return;
  const ZarnGameData& data = f->GetGameData();
  const bool shown = !f->GetDebugConfig()->fields.displayPlaytypeOnField &&
                     (playType == PlayType::Pass || playType == PlayType::Run) && data.OnSnap() &&
                     data.IsOffenseTeam(f->GetTeam(UserTeam()->TeamIdx()).Ref());
  SetShown(m_playTypeContainer, shown);
  if (shown) SetText(m_playTypeTxt, ZarnLoc::GetPlayType(playType));
}

// ---- Warnings

// Not during a celebration: no card can be picked then, and its banner would be covered.
void ZarnMatchStatusUI::OnAttemptPlayCard() {
  const ZarnGameData* data = QuantumHelper::GameData();
  if (!data || !data->CanPlayCards()) return;
  // A touch that began on a tutorial popup gives no warning, nor does one while the tutorial has
  // hidden "NoCardSelected".
  if (!IsPlaying() || m_touchAnswersPopup || m_hiddenFeedback["NoCardSelected"]) return;
  using enum FloatingWarnings::Kind;
  // A full field is named first, since picking a card would not help then.
  m_warnings->Show(MatchHelpers::ReachedMaxUnitsOnField(UserTeam()->TeamIdx()) ? MaxPlayers : NoCardSelected);
}

void ZarnMatchStatusUI::OnPlayCard(const EventPlayCard& event) {
  if (!MatchHelpers::IsLocalTeam(event.teamIdx) || event.type == PlayCardType::Canceled) return;
  // Of the local team's events, a cancelled card has already returned above, an accepted one
  // clears the warning, and an invalid one is reported as a lack of energy.
  if (event.type != PlayCardType::Invalid) return m_warnings->Hide();
  WWiseManager::Play(WWiseManager::UiSounds::UINEnoughEnergy);
  m_warnings->Show(FloatingWarnings::Kind::NotEnoughEnergy);
}

// ---- The players

void ZarnMatchStatusUI::UpdateTeamMembers() {
  MatchStatusUI::UpdateTeamMembers();
  UpdateTeamMember(true, UserTeamMember());
  UpdateTeamMember(false, UserOpponentTeamMember());
}

void ZarnMatchStatusUI::UpdateTeamMember(bool isLocal, const SDK::MatchTeamMember* member) {
  // An absent member leaves the labels and the avatar as they are.
  if (!member) return;
  // A value that is missing or no string counts as no league and shows the translated text for
  // that.
  const std::string clan = member->GetCustomData("league").As<std::string>().value_or("");
  SetText(isLocal ? m_allyLeague : m_enemyLeague,
          clan.empty() ? ZarnLoc::GetTranslationOrDefault("Common/noLeague") : clan);
  SetAvatar(isLocal, member->CustomData());
}

void ZarnMatchStatusUI::SetAvatar(bool isLocalUser, const base::Value& customData) {
  ShowAvatar(isLocalUser ? *m_userAvatar : *m_rivalAvatar, customData);
}

// ---- The end

void ZarnMatchStatusUI::OnMatchFinished() {
  SetShown(m_matchOverLabel, true);
  SetShown(m_hideOnMatchEnd, false);
  if (m_cardSelectorUI) m_cardSelectorUI->OnSelectedCardChanged(-1);
  if (m_emotesCanvas) m_emotesCanvas->Get<ZarnEmojiButtons>()->SetEmotesContainerVisibility(false, true);
  // The base class is not told yet: ShowResult does that after the delay, so the "match over"
  // label has its time on the screen.
  engine::After(*this, m_showCanvasDelay, [this] { ShowResult(); });
}

void ZarnMatchStatusUI::ShowResult() {
  if (!Match()) return;  // it was left meanwhile
  SetShown(m_matchOverLabel, false);
  if (const auto* scene = ZarnGameObjectManager::Instance()) SetShown(Ref<Object>(scene->UIContainer()), false);
  OnMatchEnd.Raise();
  MatchStatusUI::OnMatchFinished();
  // Asked for after the base class has handled the end. The cast gives null for another kind of
  // result screen or none, and the emotes are then skipped.
  if (auto* result = dynamic_cast<ZarnMatchResultUI*>(MatchResultUI())) {
    if (m_emotesCanvas) result->SetEmotesButton(*m_emotesCanvas->Get<ZarnEmojiButtons>());
    result->SetEnableEmotesButton(static_cast<bool>(m_emotesCanvas));
  }
  // Clears the label once more, as plays may have been announced during the delay.
  UpdatePlayType(PlayType::None);
  if (WWiseManager* sound = WWiseManager::Instance()) sound->SetState("Menu");
  WWiseManager::Play(kStopCrowd);
}

}  // namespace Kalvon::ZarnVorda
