/*
 * Shows the list of past matches and starts the replay of a chosen one. For the list, Show
 * subscribes and sends the request, and UpdateMatches passes the answer to FillData or
 * OnFailUpdateMatches, which ZarnMatchesUI overrides. A replay goes from Replay through
 * DownloadReplay to OnReplayDownloaded, which decodes it and hands it to the core. Between these
 * steps m_request holds the wanted id and two flags, and they decide what an answer means when it
 * arrives. It is dropped when the menu state is left.
 */
#include "client/match/history/match_history.h"

#include "client/app/core/app_core.h"
#include "client/match/history/past_match.h"
#include "client/match/history/replay_decks.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"
#include "sdk/commands/replay_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/recording/match_recording.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

static void TellThatItFailed() { TellPlayer(UnityCore::GetTranslationOrDefault("Replays/loadMatchError")); }

DEFINE_FIELDS(MatchesUI, MonoSingleton, m_visualRoot, m_closeBtn, m_content, m_itemPrefabs);
DEFINE_FIELDS(ZarnMatchesUI, MatchesUI, m_ignoreMatchTypes, m_replayDeckUI, m_loadingAnimation);

// ---- The list

void MatchesUI::OnStart() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
}

void MatchesUI::Show(SDK::MenuState& state) {
  m_visualRoot->SetActive(true);
  engine::DestroyChildren(*m_content);
  ShowLoadingAnimation();
  InitializeReplayCommands(state);
  // Subscribed before the command is executed, so that even an immediate answer is heard.
  m_matchesList = state.GetCore().User()->UpdatedMatchesListEvent.Add(std::bind_front(&MatchesUI::UpdateMatches, this));
  state.Command<SDK::CommandRequestMatches>().Execute();
}

void MatchesUI::Hide() {
  // An answer that arrives after closing no longer fills the list.
  m_matchesList.End();
  if (m_request) m_request->matchId.clear();  // whoever closes it no longer waits for a replay
  m_visualRoot->SetActive(false);
}

// Opened twice in quick succession, it gets two answers.
void MatchesUI::UpdateMatches(bool updateIsOk, SDK::ResponseCode code, const std::string& message) {
  if (!updateIsOk) return OnFailUpdateMatches(code, message);
  LogNumberOfMatches();
  engine::DestroyChildren(*m_content);
  // FillData takes its list by value, so the items can be moved, erased and sorted without
  // touching the user's own list.
  FillData(*SDK::SignedInUser().Matches());
  HideLoadingAnimation();
}

void MatchesUI::LogNumberOfMatches() {
  const std::vector<SDK::MatchStats>* matches = SDK::SignedInUser().Matches();
  Logger::Log("Core.Instance.User.Matches : {}", matches ? std::to_string(matches->size()) : "");
}

void MatchesUI::FillData(std::vector<SDK::MatchStats> matches) {
  for (SDK::MatchStats& match : matches) {
    Logger::Log("matchId {}", match.matchId);
    InstantiateItem().Initialize(std::move(match));
  }
}

MatchItemUI& MatchesUI::InstantiateItem() const { return engine::Copy(*m_itemPrefabs, m_content); }

void MatchesUI::OnFailUpdateMatches(SDK::ResponseCode, const std::string&) { HideLoadingAnimation(); }

void MatchesUI::ShowLoadingAnimation() { PleaseWaitPopup::SetVisible(true); }

void MatchesUI::HideLoadingAnimation() { PleaseWaitPopup::SetVisible(false); }

// ---- Into a replay

void MatchesUI::InitializeReplayCommands(SDK::MenuState& state) {
  // Both Show and Replay come here, but the handlers may be added only once per request. They also
  // capture the request by reference, so it must not be replaced while they are in use.
  if (m_request) return;
  ReplayRequest& request = m_request.emplace();
  request.state = &state;
  auto& download = state.Command<SDK::CommandRequestReplay>();
  download.OnRequest.Add(request,
                         [&request](const std::string& id) { request.isDownloading |= id == request.matchId; });
  download.OnResponse.Add(request, std::bind_front(&MatchesUI::OnReplayDownloaded, this));
  auto& play = state.Command<SDK::CommandPlayDownloadedReplay>();
  play.OnRequest.Add(request, [&request] { request.isStarting = true; });
  play.OnResponse.Add(request, [this](bool started) { OnResponseReplay(started); });
  // The request keeps a pointer to the state, so it must not outlive it.
  state.EventOnExitState.Add(request, [this] { m_request.reset(); });
}

void MatchesUI::Replay(const std::string& matchId) {
  auto* state = SDK::Core::Instance()->GameStateManager()->GetState<SDK::MenuState>();
  if (!state) return;
  RequestReplay();
  // Leaving an earlier menu state may have dropped the request; it has to exist before the id is
  // stored.
  InitializeReplayCommands(*state);
  m_request->matchId = matchId;
  DownloadReplay();
}

void MatchesUI::DownloadReplay() {
  // While a download runs, a new choice only replaces the id; OnReplayDownloaded notices the
  // difference and asks again.
  if (m_request->isStarting || m_request->isDownloading) return;
  Logger::Log("CommandRequestReplay {}", m_request->matchId);
  base::Detach(m_request->state->Command<SDK::CommandRequestReplay>().Execute(m_request->matchId, false));
}

void MatchesUI::OnReplayDownloaded(bool success, const std::optional<std::string>& bytes, const std::string& matchId) {
  // Clears the flag and tells whose answer this is. If nothing was being downloaded for this
  // screen, only a failure is reported and the rest is left alone.
  if (!std::exchange(m_request->isDownloading, false)) return success ? void() : TellThatItFailed();  // a link's
  if (m_request->isStarting) return;
  // Hide has emptied the id: nobody waits any more, so this ends without an error message.
  if (m_request->matchId.empty()) return OnResponseReplayState(false);
  // If A was chosen and then B, the answer for A arrives with B stored, and B is requested now.
  if (matchId != m_request->matchId) return DownloadReplay();
  m_request->matchId.clear();
  SDK::Core& core = m_request->state->GetCore();
  const std::shared_ptr<SDK::MatchReplay> replay = core.Builders().CreateMatchReplay();
  // Each step runs only if the one before succeeded: the match is started only with bytes that
  // were received and decoded. A failure anywhere ends as one and the same message.
  OnResponseReplay(success && bytes && replay->LoadFromEncodedData(*bytes) && core.ReplayMatch(replay));
}

void MatchesUI::OnResponseReplay(bool started) {
  // Leaving the menu state resets the request, so it may be gone by now.
  if (m_request) m_request->isStarting = false;
  if (!started) TellThatItFailed();
  OnResponseReplayState(started);
}

// ---- The game's

void ZarnMatchesUI::OnStart() {
  MatchesUI::OnStart();
  HideLoadingAnimation();
}

void ZarnMatchesUI::FillData(std::vector<SDK::MatchStats> matches) {
  // Filtering comes before the check for an empty list, so a list of nothing but ignored types
  // counts as empty.
  std::erase_if(matches, [this](const auto& match) { return std::ranges::count(m_ignoreMatchTypes, match.matchType); });
  // Latest first; matches that finished at the same time keep their order.
  std::ranges::stable_sort(matches, std::greater(), &SDK::MatchStats::finishedAt);
  engine::ShowListFilled(*m_content, matches.empty());
  for (SDK::MatchStats& match : matches) {
    Logger::Log("matchId {}", match.matchId);
    // The item prefab must carry a ZarnMatchItemUI: a cast to a reference throws if it does not.
    dynamic_cast<ZarnMatchItemUI&>(InstantiateItem()).OnInit(std::move(match), [this](ZarnMemberTeamMatch& member) {
      m_replayDeckUI->SetupDecks(member.Cards());
      m_replayDeckUI->Show();
    });
  }
}

void ZarnMatchesUI::OnFailUpdateMatches(SDK::ResponseCode code, const std::string& message) {
  HideLoadingAnimation();
  // Code and message go only to the log; the player gets the default text.
  Logger::LogError("[ZarnMatchesUI.OnFailUpdateMatches] Replays Load Error Code: {} message: {}", SDK::NameOf(code),
                   message);
  ResponsePopup* popup = ResponsePopup::Instance();
  if (!popup) return;
  // The popup may outlast this screen, so the callback checks that it is still there before hiding
  // it.
  popup->Show(DefaultErrorText(), true, [self = Ref(this)] {
    if (self) self->Hide();
  });
}

void ZarnMatchesUI::ShowLoadingAnimation() { m_loadingAnimation->SetActive(true); }

void ZarnMatchesUI::HideLoadingAnimation() { m_loadingAnimation->SetActive(false); }

}  // namespace Kalvon::ZarnVorda
