/*
 * Gathers the builders of the game's tutorial commands into one list, and keeps three more in a
 * separate list that GameTutorialStepBuilders leaves out. A builder ties a script's word to the
 * making of a step from a row of arguments.
 */
#include "game/tutorial/game_steps.h"

#include "game/tutorial/handler_step.h"
#include "game/tutorial/handlers.h"
#include "game/tutorial/match_setup.h"
#include "platform/base/logger.h"

namespace Kalvon::ZarnVorda {
namespace {

class LogCommand : public SDK::TutorialStep {
 public:
  explicit LogCommand(const SDK::StepRow& row) : m_logToShow(row.Text(0)) {}

 private:
  // Completes within the same call, so the step never waits for a later tick.
  void Execute() override {
    base::Logger::Log("{}", m_logToShow);
    Complete();
  }

  std::string m_logToShow;
};

}  // namespace

StepBuilders GameTutorialStepBuilders() {
  StepBuilders all;
  for (auto builders : {ScreenStepBuilders, MatchStepBuilders, WaitStepBuilders, GuidedStepBuilders}) {
    // The returned vector lives until this statement ends, long enough for its elements to be
    // moved out.
    std::ranges::move(builders(), std::back_inserter(all));
  }
  return all;
}

StepBuilders UnregisteredStepBuilders() {
  return {
      SDK::BuilderOf<LogCommand>("log"),
      Required<ISetupTutorialMatch>("SetTacklersFilter",
                                    [](const SDK::StepRow& row) {
                                      // The arguments are read from the row here, and the returned
                                      // function keeps their values for the time when it is given
                                      // a holder.
                                      return [ignore = row.JsonBool(0), roles = row.GetStringArg(1)](auto& holder) {
                                        holder.TutorialMatchSetup().ignoreFreeUnitsInTackle = ignore;
                                        holder.TutorialMatchSetup().SetTacklerRolesFilter(roles);
                                      };
                                    }),
      Required<ISetupTutorialMatch>("SetIgnoreTargetsFilter",
                                    [](const SDK::StepRow& row) {
                                      return [roles = row.GetStringArg(0)](auto& holder) {
                                        holder.TutorialMatchSetup().SetTargetIgnoreRoles(roles);
                                      };
                                    }),
  };
}

}  // namespace Kalvon::ZarnVorda
