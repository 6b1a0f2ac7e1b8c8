#pragma once
// What covers the menu while an opponent is looked for: a status, the time that is left, and a way to give up.

#include "client/engine.h"

namespace Kalvon::SDK {
class WaitingOpponentState;
}

namespace Kalvon::ZarnVorda {

// Only the basis: the game's ZarnWaitingOpponentUI shows what MatchSceneFlow tells it, and listens to nothing itself.
class WaitingOpponentUI : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Show(bool show);
  bool IsShown() const { return m_active; }
  virtual void SetStatusText(std::string_view text);

  virtual void Cancel();  // the player's wish; the two after it are the SDK's answers
  virtual void OnCancel() { Show(false); }
  virtual void OnCancelMatchDuringWarmUp() { Show(false); }
  virtual void SetCancellingState() {}

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnFrame() override;

  static std::optional<float> EstimatedTime();  // none unless the search is on and has one
  virtual void UpdateRemainingTime();
  virtual void ShowRemainingTime(float timeInSeconds);
  virtual void HideRemainingTime();
  virtual bool IsRematch() const;
  virtual void ShowCancelButton(bool show);
  virtual void ShowOpponentRoot(bool show);
  virtual void OnMatchFound() { ShowCancelButton(false); }
  virtual void OnMatchAttributes(const base::Value& attributes);

  Ref<Object> m_visualRoot;
  Ref<Button> m_cancelButton;
  Ref<Text> m_statusText, m_remainingTimeText;
  Ref<Object> m_opponentRoot;
  Ref<Image> m_opponentAvatar;
  Ref<Text> m_opponentName;
  bool m_showDebugText = true;
  Ref<Text> m_debugStatusText;

  bool m_active = false;
  std::string m_originalStatusText;

 private:
  std::vector<base::Subscription> m_matchListeners;
};

// The view of the SDK's waiting state. The screen outlives that state, so there is nothing to do but follow it.
class WaitingOpponentView : public base::Lifetime {
 public:
  explicit WaitingOpponentView(SDK::WaitingOpponentState& state);
  bool IsBound() const { return m_state != nullptr; }

 private:
  SDK::WaitingOpponentState* m_state;
};

}  // namespace Kalvon::ZarnVorda
