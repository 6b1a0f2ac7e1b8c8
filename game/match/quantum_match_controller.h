#pragma once
// Runs the SDK's match in the simulation: local, online or from a recording. What the players do goes in as commands;
// scores, energy and hands come back into the teams.
//
// A screen finds the rest here too. From Core's OnMatchWarmUp until OnMatchExited:
//
//   CurrentFrame(), Hosted()->Game()     the match now, the frame before it, and how far time is between them
//   QuantumCallbacks()                   start, every tick, every update, end; the same set after a reconnection
//   EventOnScore::OnRaised, ...          the match's events
//   LocalPlayerIndex(), MemberOf(...)    player, team and user have one number, here and in the simulation

#include "sdk/match/match_controller.h"
#include "sim/host/hosted_match.h"

namespace Kalvon::ZarnVorda {

enum class EQuantumMatchState { WaitingSessionStart, WaitingPlayersData, Playing };

class QuantumMatchController : public SDK::MatchController {
 public:
  explicit QuantumMatchController(SDK::Core& core);
  ~QuantumMatchController() override;

  // ---- The running match; all null while there is none

  HostedMatch* Hosted() const { return m_running ? m_match.get() : nullptr; }
  Frame* CurrentFrame() const;  // every frame is a verified one
  GameCallbacks* QuantumCallbacks() const;
  EQuantumMatchState QuantumControllerState() const { return m_hostState; }

  // ---- Who is who

  std::int32_t GetPlayerIndexFromUserId(std::string_view userId) const;  // online always this device's player
  std::int32_t LocalPlayerIndex() const;  // the signed-in player's; 0 when he only watches
  SDK::MatchTeamMember& MemberOf(std::size_t teamIdx, std::size_t memberIdx = 0) const;  // a wrong number throws
  SDK::MatchTeamMember& MemberOf(const User& user) const;
  const SDK::CardTemplate* GetCardTemplate(const CardData* card) const;

  // ---- For the presentation, to be set at Core's OnMatchInit

  // The numbered assets, just before they go into the database. Others may be put in their places, or after them.
  base::Event<std::vector<std::shared_ptr<Asset>>&> OnSyncQuantumDB;

  // ---- What a player does; nothing while no match runs

  void SelectCard(const std::string& userId, std::int32_t handIndex) override;
  bool PlaySelectedCard(const std::string& userId, SDK::WorldPosition position, std::int32_t handIdx) override;
  bool PlaySelectedCardConfirmed(const std::string& userId, SDK::WorldPosition position, std::int32_t handIdx) override;
  void SendEmoji(const std::string& userId, std::int32_t emojiIndex) override;
  std::optional<SDK::WorldPosition> GetValidDropPosition(const std::string& userId,
                                                         SDK::WorldPosition desired) override;

  void EndDeserted() { base::Detach(FinishMatchAsync()); }  // reports it as it stands

  // ---- For the SDK

  std::shared_ptr<SDK::MatchReplay> GenerateMatchReplay() override;
  std::shared_ptr<SDK::MatchSnapshot> TakeSnapshot() override;
  void InternalReconnect() override;
  std::int32_t GetSimulationLastFrame() const override;
  float GetSimulationTime() const override;
  void UpdateTeamsStatMatchEnd() override;

 protected:
  void InternalStartMatch() override;
  void InternalUpdateSimulation(float timeDelta) override;
  void InternalExitMatch() override;

  virtual void OnSettingRuntimePlayer(RuntimePlayer&) {}  // the signed-in player's, before it is sent

 private:
  // quantum_match_start.cpp
  void CheckTeams() const;
  void CreateAssetsList();
  MatchArguments SetupQuantumSessionForMatch();
  MatchArguments SetupQuantumSessionForReplay() const;
  RuntimePlayer RuntimePlayerOf(const SDK::MatchTeamMember& member);
  void Subscribe();
  void OnGameStart();

  void CheckMatchStarted(float timeDelta);
  void CheckMatchFinished(float timeDelta, bool hasMoved);
  void OnUpdateView();
  void UpdateTimeLeft(Frame& f);
  void UpdateMember(Frame& f, const User& user);
  void OnCardPlayed(const EventPlayCard& event);
  void OnEmojiRaised(const EventEmojiTriggered& event);

  // It stays when the match is left, which may happen in the middle of its own update.
  std::unique_ptr<HostedMatch> m_match;
  bool m_running = false;
  EQuantumMatchState m_hostState = EQuantumMatchState::WaitingSessionStart;
  std::vector<base::Subscription> m_subscriptions;
  std::int32_t m_assetsGeneration = 0;
  std::vector<simulation::InputSet> m_inputsBeforeRejoin;
  float m_quantumSessionWaitTime = 0;  // seconds in the warm-up
  float m_standstillTime = 0;          // seconds since the last tick
  SDK::MatchTeamMember::Cards m_hand;  // kept for its memory
};

}  // namespace Kalvon::ZarnVorda
