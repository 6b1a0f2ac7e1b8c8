// The steps that lead through a task of the menu. The screens report how far the player has come; the step looks at
// that in every tick, and answers each change once.

#include "game/tutorial/game_steps.h"
#include "game/tutorial/handlers.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "sdk/analytics/analytics.h"
#include "sdk/tutorial/tutorial_step.h"

namespace Kalvon::ZarnVorda {
namespace {

// Base of the steps that follow a screen's state. Each tick finds the screen, looks at its state
// and passes the new and the previous one to Answer, a coroutine that may take longer than the
// tick. State must have a value WaitingChangeState, which stands for nothing seen yet.
template <class Screen, class State>
class GuidedStep : public SDK::TutorialStep {
 protected:
  void Execute() override {
    // A step that is executed again starts afresh: no state counts as seen, and no old pass holds
    // up the first tick.
    m_lastState = State::WaitingChangeState;
    m_pass.reset();
  }
  // A pass may wait for the screen to settle; no other begins meanwhile.
  void Update() override {
    Screen* screen = Handler<Screen>();
    // Without a screen m_lastState stays as it is, so the change is answered once a screen is
    // there.
    if (!screen || (m_pass && !m_pass->Done())) return;
    const State state = Look(*screen);
    // The exchange stores the new state before Answer's body runs, so StaysFor compares with the
    // state being answered. Going from Locked to ChestPopUpOpen calls Answer(ChestPopUpOpen,
    // Locked); the next tick without a change passes ChestPopUpOpen twice.
    m_pass = Answer(state, std::exchange(m_lastState, state));
    base::Detach(*m_pass);
  }
  virtual State Look(Screen& screen) { return screen.CurrentState(); }
  // Also called when nothing has changed, with both arguments equal, so an override has to deal
  // with that case itself.
  virtual base::Task<> Answer(State state, State last) = 0;

  // False when the player has gone on meanwhile.
  base::Task<bool> StaysFor(std::int32_t milliseconds) {
    co_await base::MainQueue::Delay(milliseconds);
    // Looked up again, since the screen may have gone during the delay. Only the state at the end
    // counts: one that changed and came back in time is not noticed.
    const Screen* screen = Handler<Screen>();
    co_return screen && screen->CurrentState() == m_lastState;
  }

  void Highlight(const std::string& elementId, bool enabled) {
    if (auto* elements = Handler<SDK::IHighlight>()) elements->Highlight(elementId, enabled);
  }
  void SendAnalytics(std::int32_t microStepId, std::string_view microStepTag) const {
    SDK::Analytics::SendMicroStepTutorialEvent(microStepTag, microStepId, this);
  }

 private:
  State m_lastState = State::WaitingChangeState;
  std::optional<base::Task<>> m_pass;
};

class OpenChestCommand : public GuidedStep<IOpenChest, ChestStates> {
 public:
  // m_slot is declared before m_chest and so is set first, which the joining of prefix and slot
  // relies on. A prefix "chest" and slot 2 give the element "chest2", with "chest2_timer" for its
  // timer.
  explicit OpenChestCommand(const SDK::StepRow& row)
      : m_slot(row.Integer(1)), m_chest(row.Text(0) + std::to_string(m_slot)), m_openButton(row.Text(2)) {}

 private:
  using enum ChestStates;
  static constexpr char kCookieIdAfterChestOpening[] = "TextureCookie_TopBotFilled_MidTransparent";

  void Execute() override {
    GuidedStep::Execute();
    IOpenChest* chests = Handler<IOpenChest>();
    if (!chests) return;
    // Look puts this flag above everything else, so one left over from an earlier run would end
    // the step at once.
    chests->SetCompleted(false);
    // With an empty slot there is nothing to wait for, so the step completes and the script can go
    // on.
    if (chests->HasChest(m_slot)) return;
    base::Logger::LogError("[Tutorial commands] there is no chest in slot {}", m_slot);
    Complete();
  }

  ChestStates Look(IOpenChest& chests) override {
    chests.GetChestState();
    return chests.Completed() ? ChestStates::Completed : chests.CurrentState();
  }

  base::Task<> Answer(ChestStates state, ChestStates last) override {
    if (state == last) co_return;
    // The highlight of the state just left goes out before the new state puts on its own.
    if (last == ChestPopUpOpen) Highlight(m_openButton, false);
    if (last == Unlocking) Highlight(m_chest + "_timer", false);
    if (last == Locked || last == Unlocked) Highlight(m_chest, false);

    // A Locked that comes straight after Opening is neither highlighted nor reported.
    if (state == Locked && last != Opening) {
      Highlight(m_chest, true);
      SendAnalytics(0, fmt::format("Main Menu: Chest is locked. Highlighted chest in slot {}", m_slot));
    } else if (state == ChestPopUpOpen) {
      SetCookie(kCookieIdAfterChestOpening);
      // If the popup is gone after 10 ms, the button stays unlit and a later tick answers the new
      // state.
      const bool isOpen = co_await StaysFor(10);
      if (!isOpen) co_return;
      Highlight(m_openButton, true);
      SetCookie(kCookieIdAfterChestOpening);  // a highlight brings the plain one back
      SendAnalytics(1, fmt::format("Main Menu: Clicked on chest in slot {} and opened chest popup", m_slot));
    } else if (state == Unlocking) {
      // Reported only on the way from the popup; the timer's highlight and micro step 3 follow in
      // either case.
      if (last == ChestPopUpOpen) SendAnalytics(2, "Main Menu: Clicked open chest button and closed chest popup");
      Highlight(m_chest + "_timer", true);
      SendAnalytics(3, "Main Menu: Started unlocking chest and highlighted chest timer");
    } else if (state == Unlocked) {
      SendAnalytics(4, fmt::format("Main Menu: Unlocked chest and highlighted chest slot {}", m_slot));
      // The event above is sent at once, but the highlight waits 100 ms and is dropped if the
      // player has moved on by then.
      const bool isUntouched = co_await StaysFor(100);
      if (isUntouched) Highlight(m_chest, true);
    } else if (state == Opening) {
      if (last == Unlocked) SendAnalytics(5, fmt::format("Main Menu: Clicked on opened chest in slot {}", m_slot));
      SendAnalytics(6, "Main Menu: Started chest open animation");
    } else if (state == ChestStates::Completed) {
      if (last == Opening) SendAnalytics(7, "Main Menu: Completed chest open animation");
      SetCookie("");
      Complete();
    }
  }

  void SetCookie(const std::string& spriteId) {
    if (auto* overlay = Handler<IZarnAlterUISetHighlightBGCookie>()) overlay->ZarnAlterUISetHighlightBGCookie(spriteId);
  }

  std::int32_t m_slot;
  std::string m_chest, m_openButton;
};

// Unlike the chest's step, this one also sets the screen's state itself: HighlightCard at the
// start, and Completed after an interruption.
class UpgradeCardCommand : public GuidedStep<IUpgradeCard, UpgradeCardStates> {
 public:
  explicit UpgradeCardCommand(const SDK::StepRow& row)
      : m_slot(row.Integer(1)),
        m_card(row.Text(0) + std::to_string(m_slot)),
        m_infoButton(row.Text(2)),
        m_upgradeButton(row.Text(3)) {}

 private:
  using State = UpgradeCardStates;
  static constexpr char kTimedPopUp[] = "ZarnPopUpTimed", kMenuPopUp[] = "ZarnMainMenuPopUp";
  static constexpr char kTitle[] = "ftue/mainmenu_deck2_title_1";

  void Execute() override {
    GuidedStep::Execute();
    if (IUpgradeCard* cards = Handler<IUpgradeCard>()) {
      cards->SetExpectedCard(m_slot);
      // Differs from the WaitingChangeState that the base has just stored, so the first tick sees
      // a change and highlights the card.
      cards->SetCurrentState(State::HighlightCard);
    }
  }

  base::Task<> Answer(State state, State last) override {
    if (state == last) {
      const auto* popups = Handler<SDK::IWaitClosePopUpHandler>();
      // An unchanged state still has work here: the player closes the explanation without a change
      // of state, and only then may the upgrade button light up. This repeats in each tick while
      // the card info stays open.
      if (state == State::OpenCardInfo && popups && !popups->IsPopUpOpen(kMenuPopUp)) Highlight(m_upgradeButton, true);
      co_return;
    }
    if (last == State::HighlightCard) Highlight(m_card, false);
    // On the way to HighlightInfo the button keeps its light; ExplainUpgrade puts it out later.
    if (last == State::ClickedCard && state != State::HighlightInfo) Highlight(m_infoButton, false);
    // The player may leave the card info before closing the explanation, so that is closed for
    // him.
    if (last == State::OpenCardInfo) {
      Highlight(m_upgradeButton, false);
      Close(kMenuPopUp);
    }

    if (state == State::HighlightCard) {
      SendAnalytics(0, fmt::format("Main Menu: Highlighted card in deck slot {}", m_slot));
      Highlight(m_card, true);
    } else if (state == State::ClickedCard) {
      co_await PointAtInfoButton();
    } else if (state == State::OpenCardInfo) {
      co_await ExplainUpgrade();
    } else if (state == State::Upgrading) {
      SendAnalytics(3, "Main Menu: Clicked upgrade card button and started upgrading animation");
    } else if (state == State::Interrupted) {
      SendAnalytics(5, "Main Menu: Upgrade card interrupted");
      ClosePopUps();
      // The next tick then answers Completed, which cleans up and ends the step. An interrupted
      // flow thus sends micro step 5 and then 4.
      Handler<IUpgradeCard>()->SetCurrentState(State::Completed);
    } else if (state == State::Completed) {
      // Completed can follow on different states, so all three highlights are put out, whichever
      // was on.
      for (const std::string& element : {m_infoButton, m_upgradeButton, m_card}) Highlight(element, false);
      ClosePopUps();
      SendAnalytics(4, "Main Menu: Upgrade card flow completed");
      Complete();
    }
  }

  base::Task<> PointAtInfoButton() {
    const bool isClicked = co_await StaysFor(10);
    if (!isClicked) co_return;
    if (auto* popups = Handler<ZarnPopUp>()) {
      popups->ShowTimedPopUp(kTimedPopUp, "ftue/mainmenu_deck2_msg_6", kTitle, 0);
    }
    Highlight(m_infoButton, true);
    SendAnalytics(1, fmt::format("Main Menu: Clicked card in deck slot {} and Highlighted info button", m_slot));
  }

  base::Task<> ExplainUpgrade() {
    SendAnalytics(2, "Main Menu: Clicked info button and opened card info popup");
    // A plain delay, so the timed popup is closed even if the player has already left the card
    // info. The explanation opens only if the card info is still there another 15 ms later.
    co_await base::MainQueue::Delay(10);
    Close(kTimedPopUp);
    const bool isOpen = co_await StaysFor(15);
    if (auto* popups = isOpen ? Handler<ZarnPopUp>() : nullptr) {
      popups->ZarnShowPopUp(kMenuPopUp, "ftue/mainmenu_deck2_msg_5", kTitle, "Common/tapToContinue", false, false);
    }
    Highlight(m_infoButton, false);
  }

  void Close(const std::string& popUpId) {
    if (auto* popups = Handler<ZarnPopUp>()) popups->CloseZarnPopUp(popUpId);
  }
  void ClosePopUps() {
    Close(kTimedPopUp);
    Close(kMenuPopUp);
  }

  std::int32_t m_slot;
  std::string m_card, m_infoButton, m_upgradeButton;
};

}  // namespace

// The names given here are the words by which scripts call the two steps.
StepBuilders GuidedStepBuilders() {
  return {SDK::BuilderOf<OpenChestCommand>("OpenChest"), SDK::BuilderOf<UpgradeCardCommand>("UpgradeCard")};
}

}  // namespace Kalvon::ZarnVorda
