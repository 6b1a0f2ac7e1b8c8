#pragma once
// The player's past matches, and the way from one of them into its replay.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
struct MatchStats;
class MenuState;
enum class ResponseCode : std::int32_t;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class MatchItemUI;
class ZarnReplayDeckUI;

class MatchesUI : public MonoSingleton<MatchesUI> {
  DECLARE_FIELDS();

 public:
  void InitializeReplayCommands(SDK::MenuState& state);  // from then on it also tells when a link's replay fails
  void Show(SDK::MenuState& state);
  virtual void Hide();
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }

  void Replay(const std::string& matchId);  // of several that are asked for, the last one plays
  static void LogNumberOfMatches();

 protected:
  void OnStart() override;
  virtual void FillData(std::vector<SDK::MatchStats> matches);
  virtual void OnFailUpdateMatches(SDK::ResponseCode code, const std::string& message);
  virtual void ShowLoadingAnimation();
  virtual void HideLoadingAnimation();
  virtual void RequestReplay() {}
  virtual void OnResponseReplayState(bool /*started*/) {}
  MatchItemUI& InstantiateItem() const;

  Ref<Object> m_content;

 private:
  // It ends with the menu's state, and its subscriptions with it.
  struct ReplayRequest : base::Lifetime {
    SDK::MenuState* state = nullptr;
    std::string matchId;
    bool isDownloading = false, isStarting = false;
  };

  void UpdateMatches(bool updateIsOk, SDK::ResponseCode code, const std::string& message);
  void DownloadReplay();
  void OnReplayDownloaded(bool success, const std::optional<std::string>& bytes, const std::string& matchId);
  void OnResponseReplay(bool started);

  Ref<Object> m_visualRoot;
  Ref<Button> m_closeBtn;
  Ref<MatchItemUI> m_itemPrefabs;

  base::Subscription m_matchesList;
  std::optional<ReplayRequest> m_request;
};

// Newest first, with the decks, and with a loading sign of its own.
class ZarnMatchesUI : public MatchesUI {
  DECLARE_FIELDS();

  void OnStart() override;
  void FillData(std::vector<SDK::MatchStats> matches) override;
  void OnFailUpdateMatches(SDK::ResponseCode code, const std::string& message) override;
  void ShowLoadingAnimation() override;
  void HideLoadingAnimation() override;
  void RequestReplay() override { ShowLoadingAnimation(); }
  void OnResponseReplayState(bool) override { HideLoadingAnimation(); }

  std::vector<std::string> m_ignoreMatchTypes;
  Ref<ZarnReplayDeckUI> m_replayDeckUI;
  Ref<Object> m_loadingAnimation;
};

}  // namespace Kalvon::ZarnVorda
