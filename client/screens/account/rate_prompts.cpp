/*
 * Sends the player either to the game's own rating prompt or straight to RateApplication, by a
 * field of the button or by an experiment.
 */
#include "client/screens/account/rate_prompts.h"

#include "client/app/core/app_core.h"
#include "client/app/services/rating.h"
#include "client/ui/common/views.h"
#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/liveops/config/experiments.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(RateButton, Component, m_preRate);

void RateButton::OnWake() {
  OnTap(GetObject().Get<Button>(), *this,
        [this] { m_preRate ? UnityCore::Instance()->PreRateApp() : RateApplication::RateNow(); });
}

void ExperimentRateAppHandler::Show(std::function<void()> completedCallback) {
  // A missing variable counts as "not true" and leads straight to the rating. Case and outer
  // spaces don't matter, so " True " turns the prompt on.
  const std::string prePrompt = SDK::Core::Instance()->Experiments()->GetVariable("PrePrompt").value_or("");
  if (base::EqualsIgnoringCase(base::Trim(prePrompt), "true")) {
    Logger::Log("Display of pre prompt");
    return UnityCore::Instance()->PreRateApp(std::move(completedCallback));
  }
  RateApplication::RateNow();
  // RateNow takes no callback, so the caller is told as soon as that call returns.
  RunIfSet(std::move(completedCallback));
}

}  // namespace Kalvon::ZarnVorda
