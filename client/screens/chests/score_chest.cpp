/*
 * Draws the player's points chest and claims it when it is clicked. Initialize takes the chest the
 * user has now, lets it work out its state and has UpdateUI show the group of objects for that
 * state. New user data, the timer and a successful claim lead back there, so m_statChest and
 * m_currentState change together. A click either starts UnlockChestAsync, whose answer goes to
 * HandleChestUnlockResult, or asks for the info popup.
 */
#include "client/screens/chests/score_chest.h"

#include <ranges>

#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_answers.h"
#include "client/screens/chests/chest_info_popup.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ScoreChestScoreIconController, Component, m_innactiveState, m_activeState);

void ScoreChestScoreIconController::SetState(bool lit) {
  // Hiding comes first, so an object that stands in both lists ends up shown.
  SetShown(lit ? m_innactiveState : m_activeState, false);
  SetShown(lit ? m_activeState : m_innactiveState, true);
}

DEFINE_FIELDS(ScoreChestUIController, Component, m_timer, m_earnedScoreIconsContainer, m_scoreIconPrefab,
              m_chestIconNotReady, m_chestIconReady, m_waitingState, m_activeState, m_readyState, m_onStateChanged,
              &ScoreChestUIController::HandleOnClick);

// A match's points may come after the menu has.
void ScoreChestUIController::OnStart() {
  SDK::User* user = SDK::User::GetInstance();
  if (!user) return Logger::LogWarning("Unable to initialize ScoreChest controller. Core is not ready");
  Initialize();
  // User data that brings the same chest object redraws nothing; a different one, or none, starts
  // over.
  user->UserDataReceivedEvent.Add(*this, [this, user] {
    if (user->ChestCollection().GetStatChest() != m_statChest) Initialize();
  });
  // The timer counts frames, which stand still while the machine sleeps.
  auto followClock = [this] {
    // While time remains, the timer is set again from the start date, which corrects its drift. At
    // zero, Initialize works out the state that follows.
    m_statChest->RemainingTime() > 0 ? m_timer->Setup(m_statChest->StartDate()) : Initialize();
  };
  m_timer->OnTick.Add(*this, followClock);
  m_timer->OnComplete.Add(*this, followClock);
}

void ScoreChestUIController::Initialize() {
  m_statChest = SDK::SignedInUser().ChestCollection().GetStatChest();
  // Without a chest the state is None: UpdateUI hides all three groups, and HandleOnClick returns
  // at once.
  if (!m_statChest) {
    Logger::LogWarning("No info about victory chest progress. Disabling element");
    m_currentState = State::None;
    return UpdateUI();
  }
  m_statChest->CalculateCurrentState();  // the profile may be older than the chest's start
  m_currentState = m_statChest->CurrentState();
  // One icon for each point of the target: with 1 of 3 points, icon 0 is lit and icons 1 and 2 are
  // not. Points above the target just light them all. The max keeps a negative target from making
  // a range that never reaches its end.
  engine::FillList(
      *m_earnedScoreIconsContainer, *m_scoreIconPrefab,
      std::views::iota(0, std::max<int>(m_statChest->TargetPoints(), 0)),
      [this](ScoreChestScoreIconController& icon, int point) { icon.SetState(point < m_statChest->Points()); });
  m_chestIconNotReady->sprite = m_chestIconReady->sprite = CardsUtils::GetChestSprite(m_statChest->ItemId());
  UpdateUI();
}

void ScoreChestUIController::UpdateUI() {
  // All groups go off before one comes on, so an object shared by two states is left on if the
  // current one has it. The timer is paused here too, and only Waiting sets it up again.
  for (const auto* look : {&m_waitingState, &m_activeState, &m_readyState}) SetShown(*look, false);
  m_timer->Pause();
  switch (m_currentState) {
    case State::Waiting:
      m_timer->Setup(m_statChest->StartDate());
      return SetShown(m_waitingState, true);
    case State::Active:
      return SetShown(m_activeState, true);
    case State::ReadyToClaim:
      return SetShown(m_readyState, true);
    case State::None:
      return;
  }
}

void ScoreChestUIController::HandleOnClick() {
  // m_claiming swallows further clicks until the first request has ended.
  if (!m_statChest || m_claiming) return;
  m_statChest->CanBeClaimed() ? base::Detach(UnlockChestAsync(m_statChest)) : ShowInfoPopUp();
}

void ScoreChestUIController::ShowInfoPopUp() {
  Logger::Log("Showing Info PopUp {}", m_statChest->ItemId());
  if (ChestInfoPopup* popup = ChestInfoPopup::Instance()) popup->Show(*m_statChest);
}

// The chest is held by value, because new user data can replace m_statChest while the request is
// still out.
Task<> ScoreChestUIController::UnlockChestAsync(std::shared_ptr<SDK::StatChest> chest) {
  m_claiming = true;
  // Runs on every way out, exceptions too; otherwise the chest would take no more clicks.
  base::OnExit done([this] { m_claiming = false; });
  const Ref<ZarnChestRewardsUI> screen = ZarnChestRewardsUI::Instance();
  if (screen) screen->SaveCurrenciesAndCardsBeforeShow();  // the answer brings the new profile

  ChestAnswer answer;
  // A failed request is only logged. The answer then stays empty and still goes through
  // HandleChestUnlockResult below. The waiting popup's scope ends with this block, before any
  // result is shown.
  try {
    PleaseWaitPopup::Scope waiting;
    answer = co_await SDK::SignedInUser().UnlockStatChest(*chest);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to open chest");
  }
  HandleChestUnlockResult(*chest, answer);
  // What was saved is dropped for every outcome but an opened chest.
  if (screen && OutcomeOf(answer) != ChestOutcome::ChestOpened) screen->ResetSavedCurrenciesAndCards();
}

void ScoreChestUIController::HandleChestUnlockResult(const SDK::StatChest& chest, const ChestAnswer& answer) {
  switch (const ChestOutcome outcome = OutcomeOf(answer)) {
    case ChestOutcome::ChestOpened:
      // Rewards come first: ShowRewards may hand over the sprite of the opened chest, and
      // Initialize can replace it with that of the next one. Listeners are told last, when the new
      // state is already drawn.
      ShowRewards(chest.ItemId(), answer->rewards);
      UpdateBadgesAfterOpening();
      Initialize();
      m_onStateChanged.Raise();
      return Logger::Log("Chest opened without issues. Rewards: {}", answer->rewards.Count());
    case ChestOutcome::UnlockAlreadyInProgress:
      return Logger::Log("ChestUnlockResult.EResultCode.UnlockAlreadyInProgress");
    case ChestOutcome::AnotherChestUnlockInProgress:
      Logger::LogError("... ChestUnlockResult.EResultCode.AnotherChestUnlockInProgress ...");
      return ShowInfoPopUp();
    case ChestOutcome::Error:
    case ChestOutcome::ChestNotFound:
      return ReportChestError(chest.ItemInstanceId(), answer);
    default:
      return Logger::LogError("Unhandled open chest request response: {}", base::NameOf(outcome));
  }
}

// The game's screen is told which chest it is, or it would open the one that it showed last.
void ScoreChestUIController::ShowRewards(const std::string& chestId, const SDK::ItemCollection& rewards) {
  Logger::Log("Showing Rewards PopUp {}", chestId);
  // The first screen that exists gets the rewards. The second is given the picture instead of the
  // chest's id.
  if (ZarnChestRewardsUI* screen = ZarnChestRewardsUI::Instance()) return screen->ShowReward(rewards, chestId);
  if (ChestRewardsUI* screen = ChestRewardsUI::Instance()) screen->Show(rewards, m_chestIconNotReady->sprite);
}

DEFINE_FIELDS(ZarnScoreChestUIController, ScoreChestUIController, m_scoreText);

// Being virtual, this also runs for each refresh that the base class starts, so the text keeps
// pace with the icons. The base goes first because it fetches the chest; without one the text is
// left alone.
void ZarnScoreChestUIController::Initialize() {
  ScoreChestUIController::Initialize();
  if (m_statChest) SetText(m_scoreText, fmt::format("{}/{}", m_statChest->Points(), m_statChest->TargetPoints()));
}

}  // namespace Kalvon::ZarnVorda
