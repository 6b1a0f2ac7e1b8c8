#pragma once
// Covers the screen while the app starts and while a scene loads. It stays until the last of its callers has let go.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class LoadingUI : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Show(bool show, bool forced);  // forced: whatever the others want
  bool Active() const { return m_visualRoot->ActiveSelf(); }
  void SetStatusText(const std::string& text);
  virtual void SetDebugStatusText(const std::string& text);
  void OnCancelLoading() { Show(false, true); }

 protected:
  void OnStart() override;
  void OnFrame() override;
  virtual void ShowProgress(int percentage, int ofAssets);
  void ChangeMatchSceneLoadingObjsVisibility(bool show);  // hides behind the waiting screen only

  Ref<Text> m_percentageText;
  Ref<Image> m_percentageBar;
  int m_loadingReferenceCount = 0;

 private:
  Ref<Object> m_visualRoot;
  Ref<Text> m_statusText, m_assetsPercentageText, m_debugStatusText;
  Ref<Image> m_assetsPercentageBar;
  std::vector<Ref<Object>> m_disableOnMatchSceneLoading;
  bool m_showDebugText = true;
};

// The loading screen, for as long as this lives.
class LoadingCover {
 public:
  LoadingCover();
  LoadingCover(const LoadingCover&) = delete;
  ~LoadingCover();

 private:
  Ref<LoadingUI> m_screen;
};

// The game's: the bar moves smoothly and never back, tips take turns, and a line slides in while content is fetched.
class ZarnLoadingUI : public LoadingUI {
  DECLARE_FIELDS();

 public:
  void Show(bool show, bool forced) override;  // a plain hide takes effect a moment later
  void SetDebugStatusText(const std::string&) override {}

 private:
  void OnStart() override;
  void ShowProgress(int percentage, int ofAssets) override;
  Routine HideSoon();
  void ShowNow(bool show, bool forced);
  void SetDisplayedProgress(float percentage);
  void SetLoadingAssetsMessage(bool show);
  void SetNextPlayfulText();

  float m_delayedShowTime = 0.1f;
  Ref<CanvasGroup> m_downloadingMessageHolder, m_playfulMessageHolder;
  Ref<Text> m_downloadingMessage, m_playfulMessage;
  Vec2 m_downloadingShowPosition{0}, m_downloadingHidePosition{0};
  engine::Ease m_downloadingShowEase = engine::Ease::OutQuad, m_playfulFadeEase = engine::Ease::OutQuad,
               m_smoothStepEase = engine::Ease::OutQuad;
  float m_downloadingShowDuration = 0.4f, m_playfulFadeDuration = 0.5f, m_playfulStayDuration = 3;
  float m_smoothStepDuration = 0.2f;
  int m_totalPlayfulMessages = 12;
  bool m_showPlayfulMessagesOnlyOnStartup = true;

  std::optional<int> m_previousProgress;
  float m_displayedProgress = 0;
  engine::Tween m_progressTween, m_tips, m_downloadLine;
  bool m_tipsWereShown = false, m_showsDownload = false;
};

}  // namespace Kalvon::ZarnVorda
