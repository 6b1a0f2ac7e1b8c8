/*
 * Counts the callers that want the loading screen and shows the progress of the SDK while at least
 * one remains. OnFrame reads the percentages and hands them to the virtual ShowProgress; the base
 * class writes them straight to the bars, the derived one moves its bar there by a tween.
 * LoadingCover ties one count to a scope. In the derived class Show passes through ShowNow, at
 * once or after a delay, and ShowNow resets bar and tips when the count reaches zero.
 */
#include "client/app/screens/loading_ui.h"

#include <random>

#include "client/app/core/app_core.h"
#include "client/app/core/device_settings.h"
#include "client/match/start/waiting_screen_base.h"
#include "client/ui/common/views.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(LoadingUI, Component, m_visualRoot, m_percentageText, m_percentageBar, m_statusText,
              m_disableOnMatchSceneLoading, m_assetsPercentageText, m_assetsPercentageBar, m_showDebugText,
              m_debugStatusText, &LoadingUI::OnCancelLoading);

void LoadingUI::OnStart() {
  if (!m_showDebugText && m_debugStatusText) m_debugStatusText->SetActive(false);
  UnityCore* app = UnityCore::Instance();
  if (!app) return;
  app->BeforeLoadingMatchScene.Add(*this, [this] { ChangeMatchSceneLoadingObjsVisibility(false); });
}

void LoadingUI::Show(bool show, bool forced) {
  // A forced call sets the count to 1 or 0 outright. After two plain shows the count is 2, so one
  // plain hide leaves the screen up, while a forced hide takes it down at once. The hides still
  // owed then stop at 0 and do not spoil the next show.
  m_loadingReferenceCount = forced ? show : std::max(0, m_loadingReferenceCount + (show ? 1 : -1));
  m_visualRoot->SetActive(m_loadingReferenceCount > 0);
  if (forced || !Active()) ChangeMatchSceneLoadingObjsVisibility(true);  // the waiting screen may be gone
}

void LoadingUI::SetStatusText(const std::string& text) { SetText(m_statusText, text); }

void LoadingUI::SetDebugStatusText(const std::string& text) { SetText(m_debugStatusText, text); }

void LoadingUI::ChangeMatchSceneLoadingObjsVisibility(bool show) {
  // They come back in any case: a match that was cancelled is gone by then.
  if (!show) {
    const SDK::MatchController* match = SDK::Core::Instance() ? SDK::Core::Instance()->MatchController() : nullptr;
    if (!match || match->Mode() != SDK::MatchMode::Online) return;
    // Who comes back into his match has not searched for an opponent, so nothing else covers the screen.
    const WaitingOpponentUI* waiting = UnityCore::Instance()->WaitingOpponentUI();
    if (!waiting || !waiting->IsShown()) return;
  }
  for (const Ref<Object>& object : m_disableOnMatchSceneLoading) {
    SetShown(object, show);
  }
}

void LoadingUI::OnFrame() {
  if (!Active()) return;
  if (m_showDebugText) SetDebugStatusText(std::string(base::NameOf(SDK::Core::ProgressStatus())));
  ShowProgress(SDK::Core::ProgressPercentage(), SDK::Core::AssetLoaderProgressPercentage());
}

static void ShowPercentage(const Ref<Image>& bar, const Ref<Text>& label, float percentage) {
  if (bar) bar->fillAmount = percentage / 100;
  // The cast cuts the fraction off: at 49.7 the bar is filled to 0.497 and the label reads 49%, so
  // 100% appears only when it is reached.
  SetText(label, fmt::format("{}%", static_cast<int>(percentage)));
}

void LoadingUI::ShowProgress(int percentage, int ofAssets) {
  ShowPercentage(m_percentageBar, m_percentageText, static_cast<float>(percentage));
  // Zero leaves the bar and label for the assets as they were.
  if (ofAssets != 0) ShowPercentage(m_assetsPercentageBar, m_assetsPercentageText, static_cast<float>(ofAssets));
}

// Keeps the screen it raised, so that the destructor lowers the count on that same one. Without an
// app core both do nothing.
LoadingCover::LoadingCover() : m_screen(UnityCore::HasInstance() ? UnityCore::Instance()->LoadingUI() : nullptr) {
  if (m_screen) m_screen->Show(true, false);
}

LoadingCover::~LoadingCover() {
  if (m_screen) m_screen->Show(false, false);
}

// ---- The game's

DEFINE_FIELDS(ZarnLoadingUI, LoadingUI, m_delayedShowTime, m_downloadingMessageHolder, m_downloadingMessage,
              m_downloadingShowPosition, m_downloadingHidePosition, m_downloadingShowEase, m_downloadingShowDuration,
              m_playfulMessageHolder, m_playfulMessage, m_totalPlayfulMessages, m_playfulFadeDuration,
              m_playfulStayDuration, m_playfulFadeEase, m_showPlayfulMessagesOnlyOnStartup, m_smoothStepDuration,
              m_smoothStepEase);

void ZarnLoadingUI::OnStart() {
  LoadingUI::OnStart();
  SetDisplayedProgress(0);
  if (Active()) SetNextPlayfulText();
  engine::Localization::Changed().Add(*this, [this] {
    const std::string chosen = DeviceSettings::CurrentLocale();
    // If the language now in use is not the one chosen on this device, the chosen one is set
    // again; only when the two agree are the tips asked for anew.
    chosen == engine::Localization::Code() ? SetNextPlayfulText() : DeviceSettings::SetCurrentLocale(chosen);
  });
}

// A plain hide lowers the count only after the delay. If another load calls Show(true, false)
// meanwhile, the count goes 1, 2, 1 and never touches 0, so the bar keeps its place.
void ZarnLoadingUI::Show(bool show, bool forced) {
  if (show || forced) return ShowNow(show, forced);
  Run(HideSoon());
}

// The first frames of a scene can take longer than the delay. Whatever loads next gets its turn first, else the bar
// would begin again between the two.
Routine ZarnLoadingUI::HideSoon() {
  for (int frame = 0; frame < 3; ++frame) co_await engine::NextFrame{};
  co_await engine::RealSeconds{m_delayedShowTime};
  ShowNow(false, false);
}

void ZarnLoadingUI::ShowNow(bool show, bool forced) {
  LoadingUI::Show(show, forced);
  if (show) SetNextPlayfulText();
  // Someone else still holds the screen, so its progress and tips must run on.
  if (m_loadingReferenceCount > 0) return;
  m_tips.Kill();
  m_progressTween.Kill();
  // An empty value differs from every number, so the next load starts its tween even if its first
  // percentage equals the last one seen here.
  m_previousProgress.reset();
  // Comes after the tween is killed, which could otherwise write its own value over the zero.
  SetDisplayedProgress(0);
  m_playfulMessage->text.clear();
}

void ZarnLoadingUI::ShowProgress(int percentage, int ofAssets) {
  const auto target = static_cast<float>(percentage);
  // A new tween starts only when the percentage has changed and is not below what is shown. With
  // 40 on the bar, a report of 30 is noted but moves nothing, and a following 60 runs from 40 to
  // 60.
  if (std::exchange(m_previousProgress, percentage) != percentage && m_displayedProgress <= target) {
    m_progressTween.Kill();
    m_progressTween = engine::NumberTo(*this, m_displayedProgress, target, m_smoothStepDuration,
                                       [this](float value) { SetDisplayedProgress(value); });
    m_progressTween.SetEase(m_smoothStepEase).RealTime();
  }
  SetText(m_downloadingMessage, fmt::format("{} {}%", UnityCore::GetTranslationOrDefault("Downloading"), ofAssets));
  // Checking for content and reading ahead what is there move the percentage too.
  const bool isDownloading =
      SDK::Core::AssetLoaderProgressStatus() == SDK::AssetLoaderProgressStage::DownloadBundlesStart;
  // The slide starts only when the state flips; otherwise it would begin again in each frame.
  if (std::exchange(m_showsDownload, isDownloading) != isDownloading) SetLoadingAssetsMessage(isDownloading);
}

void ZarnLoadingUI::SetDisplayedProgress(float percentage) {
  m_displayedProgress = percentage;
  ShowPercentage(m_percentageBar, m_percentageText, percentage);
}

void ZarnLoadingUI::SetLoadingAssetsMessage(bool show) {
  if (m_playfulMessageHolder) {
    engine::KillTweens(*m_playfulMessageHolder);
    // Takes half the time of the slide, so the tip has faded before the line is fully in.
    engine::FadeTo(*m_playfulMessageHolder, show ? 0 : 1, m_downloadingShowDuration / 2);
  }
  if (!m_downloadingMessageHolder) return;
  Rect& line = *m_downloadingMessageHolder->GetRect();
  // Each slide starts from its proper end, hidden and transparent to show, in place and opaque to
  // hide, wherever an interrupted one left the line.
  line.SetAnchoredPosition(show ? m_downloadingHidePosition : m_downloadingShowPosition);
  m_downloadingMessageHolder->alpha = show ? 0 : 1;
  m_downloadLine.Kill();
  engine::Sequence slide(*this);
  slide.Append(
      engine::AnchorTo(line, show ? m_downloadingShowPosition : m_downloadingHidePosition, m_downloadingShowDuration));
  slide.Join(engine::FadeTo(*m_downloadingMessageHolder, show ? 1 : 0, m_downloadingShowDuration));
  m_downloadLine = slide.SetEase(m_downloadingShowEase);
}

void ZarnLoadingUI::SetNextPlayfulText() {
  if (m_showPlayfulMessagesOnlyOnStartup && m_tipsWereShown) return;
  std::vector<std::string> tips;
  for (int i = 1; i <= m_totalPlayfulMessages; ++i) {
    // The terms are numbered from 1. Missing or empty ones are passed over, so
    // m_totalPlayfulMessages may exceed the number of tips a language has.
    auto tip = engine::Localization::Find(fmt::format("Loading/AppLoadingPlayfulMessages_{}", i));
    if (tip && !tip->empty()) tips.push_back(*tip);
  }
  if (tips.empty()) return;
  std::ranges::shuffle(tips, std::minstd_rand(static_cast<std::uint32_t>(engine::Time().utcMilliseconds)));

  m_tips.Kill();
  engine::Sequence pass(*this);
  bool isBlank = m_playfulMessage->text.empty();
  for (const std::string& tip : tips) {
    // Only the first tip of a pass can find the label blank, and then there is nothing to fade
    // out. With the default times each later tip takes 0.5 + 0.5 + 3 = 4 seconds.
    const float fadeOut = std::exchange(isBlank, false) ? 0 : m_playfulFadeDuration;
    pass.Append(engine::FadeTo(*m_playfulMessage, 0, fadeOut).SetEase(m_playfulFadeEase));
    // The text changes while the label is transparent. The tip is copied, because the vector is
    // gone by the time this runs.
    pass.AppendCall([this, tip] { m_playfulMessage->text = tip; });
    pass.Append(engine::FadeTo(*m_playfulMessage, 1, m_playfulFadeDuration).SetEase(m_playfulFadeEase));
    pass.AppendInterval(m_playfulStayDuration);
  }
  // The next pass shuffles anew. With m_showPlayfulMessagesOnlyOnStartup set, the check at the top
  // returns instead, and the last tip stays.
  m_tips = pass.RealTime().OnEnd([this] { SetNextPlayfulText(); });
  m_tipsWereShown = true;
}

}  // namespace Kalvon::ZarnVorda
