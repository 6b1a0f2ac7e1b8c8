/*
 * Runs the login bonus screen: it opens when the bonus is unlocked and active, fills the steps of
 * the current cycle and claims the one that is due. Show starts FillCycle, which loads the
 * optional info panel and then hands over to FillSteps; updates of the user's data go straight to
 * FillSteps. If the step is not ready yet, m_waiting makes OnFrame show the screen anew when it
 * becomes so. A claim ends by filling the cycle again, as long as one is still active.
 */
#include "client/screens/progress/login_bonus_base.h"

#include "client/app/content/asset_loader.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(TimedLoginUI, MonoSingleton, m_root, m_stepsArea, m_stepPrefab, m_infoRoot, m_infoContainer,
              m_infoCloseButton, m_openButton, m_closeButton, m_claimButton, m_errorLocalizationKey);

void TimedLoginUI::OnStart() {
  OnTap(m_infoCloseButton, *this, [this] { HideInfo(); });
  OnTap(m_openButton, *this, [this] { Show(); });
  OnTap(m_closeButton, *this, [this] { Hide(); });
  OnTap(m_claimButton, *this, [this] { ClaimCurrent(); });
}

// ---- Opening and closing

void TimedLoginUI::Show() {
  if (!PlayersLoginBonus().IsUnlocked()) return OnFeatureLocked();
  if (!PlayersLoginBonus().IsActive()) return OnFeatureInactive();
  SubscribeToUserDataReceivedEvent();
  m_root->SetActive(true);
  base::Detach(FillCycle(false));
}

// True means that Show was called. A missing step is logged as an error, while a step whose time
// has not come is an ordinary false.
bool TimedLoginUI::ShowIfReady() {
  if (!PlayersLoginBonus().GetActiveStep()) {
    Logger::LogError(
        "User lacks active timed login cycle. all players are expected to be in a cycle if feature is enabled");
    return false;
  }
  if (!PlayersLoginBonus().StepReady()) return false;
  Show();
  return true;
}

void TimedLoginUI::OnFrame() {
  if (!m_waiting || !SDK::User::GetInstance() || !PlayersLoginBonus().StepReady()) return;
  // Cleared before Show, or the next frame would open the screen again. FillCycle sets it anew if
  // the step turns out not to be ready.
  m_waiting = false;
  Show();
}

void TimedLoginUI::Hide() {
  m_userData.End();
  m_root->SetActive(false);
  // A screen the player has closed must not reopen by itself when the step becomes ready.
  m_waiting = false;
}

void TimedLoginUI::SubscribeToUserDataReceivedEvent() {
  m_userData = SDK::SignedInUser().UserDataReceivedEvent.Add([this] {
    Logger::Log("Timedlogin steps updated from event");
    // The steps alone are refreshed, so the info panel is not loaded again with each update.
    FillSteps(false);
  });
}

void TimedLoginUI::OnFeatureLocked() { ShowMessage("Feature lock Timed Login"); }
void TimedLoginUI::OnFeatureInactive() { ShowMessage("Timed Login not available"); }

void TimedLoginUI::ShowMessage(std::string_view message) { TellPlayer(message); }

// ---- The panel and the days

Task<> TimedLoginUI::FillCycle(bool forceWait) {
  m_waiting = !PlayersLoginBonus().StepReady();
  // FillSteps can show this button but does not hide it, so it has to be hidden here, before the
  // wait for the panel.
  SetShown(m_claimButton, false);
  if (!PlayersLoginBonus().GetActiveCycle().data) co_return Logger::LogError("Cant fill cycle. cycle not found");
  const InfoLoad info = co_await LoadInfo();
  if (info == InfoLoad::InvalidAddress) {
    Logger::LogError("Failed to load specified Timed login info asset. invalid address");
  }
  // A panel that fails to load is merely logged; the steps are filled regardless. A cycle that
  // names no panel is not an error and logs nothing.
  if (info == InfoLoad::Failed) Logger::LogError("Failed to load specified Timed login info asset");
  FillSteps(forceWait);
}

Task<TimedLoginUI::InfoLoad> TimedLoginUI::LoadInfo() {
  const auto* cycle = PlayersLoginBonus().GetActiveCycle().data;
  // Copied before the first wait, as the cycle's data may be replaced while the panel loads.
  const std::string address = cycle ? cycle->asset : "";
  HideInfoPanel();
  if (address.empty()) co_return InfoLoad::NoAsset;
  const bool isValid = co_await AssetLoader::ValidateAddress(address);
  if (!isValid) co_return InfoLoad::InvalidAddress;
  const auto panel = co_await AssetLoader::TryLoadAddressable<engine::Template>(address, false);
  if (!panel) co_return InfoLoad::Failed;
  // Cleared a second time because another load may have put its panel there during the waits, and
  // the copy below would then stand beside it.
  HideInfoPanel();
  Copy(*panel->root, m_infoContainer);
  m_infoRoot->SetActive(true);
  co_return InfoLoad::Shown;
}

void TimedLoginUI::HideInfo() { HideInfoPanel(); }

void TimedLoginUI::HideInfoPanel() {
  m_infoRoot->SetActive(false);
  DestroyChildren(*m_infoContainer);
}

void TimedLoginUI::FillSteps(bool forceWait) {
  // The cycle may have ended since the screen opened, for instance when an update of the user's
  // data arrives.
  if (!PlayersLoginBonus().IsActive()) return Hide();
  const auto& steps = PlayersLoginBonus().GetActiveCycle().steps;
  KeepViews(m_steps, steps.size(), *m_stepPrefab, *m_stepsArea);
  for (std::size_t i = 0; i < steps.size(); ++i) m_steps[i]->Show(steps[i], forceWait);
  // With forceWait the button stays hidden even if the step still counts as claimable.
  if (!forceWait && IsStepClaimable()) SetShown(m_claimButton, true);
}

// ---- The claim

bool TimedLoginUI::IsStepClaimable() {
  const SDK::TimedLoginCycleStep* step = PlayersLoginBonus().GetActiveStep();
  return step && step->GetStatus() == SDK::StepStatus::Claimable;
}

Task<> TimedLoginUI::ClaimCurrentAsync() {
  // A second tap during a claim, or one after the step has changed, ends here without a request.
  if (m_claiming || !IsStepClaimable()) co_return;
  m_claiming = true;
  m_closeButton->interactable = false;
  try {
    PleaseWaitPopup::Scope waiting;
    const auto items = co_await PlayersLoginBonus().TryClaimCurrent();
    waiting.End();
    // A claim without items passes true as forceWait, so the claim button stays away after the
    // refill; a successful one passes false, and the button returns if another step is claimable.
    // When the claim has ended the cycle, there is nothing to refill.
    if (PlayersLoginBonus().IsActive()) co_await OnClaimComplete(!items);
    if (!items) ShowMessage(ZarnLoc::GetTranslationOrDefault(m_errorLocalizationKey));
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Exception while claiming currency async");
  }
  // Placed after the catch, so that a failed claim does not leave the screen impossible to close
  // or to claim from.
  m_closeButton->interactable = true;
  m_claiming = false;
}

}  // namespace Kalvon::ZarnVorda
