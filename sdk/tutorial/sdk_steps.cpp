/*
 * Defines steps for popups, highlights, delays and waits, and lists the builders by which scripts
 * reach them. Steps that show or highlight something pass their arguments to a handler interface
 * through CallAndComplete. Waiting steps either give the handler a callback or look again in
 * Update until the popup is gone. Arguments are read in the constructors, that is when the
 * tutorial is built and not when the player reaches the step.
 */
#include "sdk/tutorial/sdk_steps.h"

#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "sdk/tutorial/match_steps.h"
#include "sdk/tutorial/offline_steps.h"
#include "sdk/tutorial/tutorial_handlers.h"

namespace Kalvon::SDK {
namespace {

class ShowSimplePopUp : public TutorialStep {
 public:
  // A popup or message argument that is present but no text is logged, whereas the variant is read
  // silently. Each becomes an empty string in that case.
  explicit ShowSimplePopUp(const StepRow& row)
      : m_popUp(row.GetStringArg(0)), m_message(row.GetStringArg(1)), m_variant(row.Text(2)) {}

 private:
  void Execute() override { CallAndComplete(&IShowPopUp::ShowSimplePopUp, m_popUp, m_message, m_variant); }

  std::string m_popUp, m_message, m_variant;
};

class ShowPopUp : public TutorialStep {
 public:
  explicit ShowPopUp(const StepRow& row) : m_popUp(row.Text(0)), m_title(row.Text(1)), m_message(row.Text(2)) {}

 private:
  void Execute() override { CallAndComplete(&IShowPopUp::ShowPopUp, m_popUp, m_title, m_message); }

  std::string m_popUp, m_title, m_message;
};

class Delay : public TutorialStep {
 public:
  explicit Delay(const StepRow& row) {
    // Integer throws on a text that is no number. Catching it here keeps the default of 1000 and
    // lets start-up go on. So "abc" waits 1000 ms, -5 is raised to 0, and an absent argument also
    // gives 0, not the default.
    try {
      m_milliseconds = std::max(0, row.Integer(0));
    } catch (const std::exception&) {
      base::Logger::LogException(std::current_exception(), "Couldn't parse delay");
    }
  }

 private:
  void Execute() override { base::Detach(Wait()); }

  // Completing the step only marks it; Tutorial::Update notices and moves on.
  base::Task<> Wait() {
    co_await base::MainQueue::Delay(m_milliseconds);
    Complete();
  }

  std::int32_t m_milliseconds = 1000;
};

class HighlightLastTutorialMessageStep : public TutorialStep {
  void Execute() override { CallAndComplete(&IHighlightLastMessage::HighlightLastTutorialMessage); }
};

class HighlightUnit : public TutorialStep {
 public:
  explicit HighlightUnit(const StepRow& row) : m_unit(row.GetStringArg(0)) {}

 private:
  void Execute() override { CallAndComplete(&IHighlightUnit::HighlightUnit, m_unit); }

  std::string m_unit;
};

class HighlightStep : public TutorialStep {
 public:
  // Bool accepts numbers, so 1 switches the highlight on and 0 switches it off. An absent argument
  // switches it off too.
  explicit HighlightStep(const StepRow& row) : m_elementId(row.Text(0)), m_highlight(row.Bool(1)) {}

 private:
  void Execute() override {
    base::Logger::Log("Highlight: {} ; {}", m_elementId, base::TextOf(base::Value(m_highlight)));
    CallAndComplete(&IHighlight::Highlight, m_elementId, m_highlight);
  }

  std::string m_elementId;
  bool m_highlight;
};

class EnableStep : public TutorialStep {
 public:
  // JsonBool is stricter than the Bool of HighlightStep: a number counts as false and is logged,
  // so the script has to give a real truth value to enable an element.
  explicit EnableStep(const StepRow& row) : m_elementAddress(row.GetStringArg(0)), m_enable(row.JsonBool(1)) {}

 private:
  void Execute() override { CallAndComplete(&IEnableElement::Enable, m_elementAddress, m_enable); }

  std::string m_elementAddress;
  bool m_enable;
};

class WaitButtonStep : public TutorialStep {
 public:
  explicit WaitButtonStep(const StepRow& row) : m_buttonAddress(row.GetStringArg(0)) {}

 private:
  // Execute only registers the wait. The step completes when the handler calls the callback from
  // Completion().
  void Execute() override {
    if (auto* buttons = Handler<IWaitButton>()) buttons->WaitButtonTap(m_buttonAddress, Completion());
  }

  std::string m_buttonAddress;
};

class WaitCloseLastPopUp : public TutorialStep {
  // A missing handler counts as still waiting, so the step is not passed before the UI can answer.
  void Update() override {
    auto* popUps = Handler<IWaitClosePopUpHandler>();
    if (popUps && !popUps->IsLastTutorialPopupOpen()) Complete();
  }
};

class WaitClosePopUp : public TutorialStep {
 public:
  explicit WaitClosePopUp(const StepRow& row) : m_popUpName(row.GetStringArg(0)) {}

 private:
  // Asks whether the popup is open now, not whether it was ever shown. One that has not appeared
  // yet counts as closed, so the step that opens it must come earlier in the script.
  void Update() override {
    auto* popUps = Handler<IWaitClosePopUpHandler>();
    if (!popUps || popUps->IsPopUpOpen(m_popUpName)) return;
    base::Logger::Log("WaitClosePopUp: UI [{}] closed finishing step", m_popUpName);
    Complete();
  }

  std::string m_popUpName;
};

}  // namespace

// Tutorial::NextStep has recorded this checkpoint's id before entering the step, so the progress
// data already names it when the save is made.
void Checkpoint::Execute() {
  Manager().SaveTutorial();
  Complete();
}

// The words are matched without regard to case. The last entry gives a function instead of a
// class, because the kind of tip depends on argument 0 and an unknown one yields no step.
std::vector<DefaultStepBuilder> SdkTutorialStepBuilders() {
  return {
      BuilderOf<ShowSimplePopUp>("showsimplepopup"),
      BuilderOf<ShowPopUp>("showpopup"),
      BuilderOf<Delay>("delay"),
      BuilderOf<HighlightLastTutorialMessageStep>("highlightlast"),
      BuilderOf<HighlightUnit>("highlightunit"),
      BuilderOf<WaitCloseLastPopUp>("waitcloselastpopup"),
      BuilderOf<HighlightStep>("highlight"),
      BuilderOf<Checkpoint>("checkpoint"),
      BuilderOf<EnableStep>("Enable"),
      BuilderOf<WaitButtonStep>("WaitButton"),
      BuilderOf<StartMatchStep>("StartMatch"),
      BuilderOf<WaitPlayCard>("WaitPlayCard"),
      BuilderOf<BotCommandStep>("botcommand"),
      BuilderOf<WaitClosePopUp>("waitclosepopup"),
      BuilderOf<ClaimItemStep>("claimitem"),
      BuilderOf<OfflineFTUE>("offlineFTUE"),
      {"offlineftuehint", BuildTutorialTip},
  };
}

}  // namespace Kalvon::SDK
