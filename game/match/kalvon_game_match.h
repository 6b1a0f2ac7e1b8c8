#pragma once
// The game's match controller. To the host it adds football: play calls, the cards' statistics, and what the screens
// show of each player.

#include "game/match/quantum_match_controller.h"
#include "sim/host/game_events_listener.h"

namespace Kalvon::SDK {
class User;
}

namespace Kalvon::ZarnVorda {

// The developers' match rules, which the signed-in player takes into his next match.
struct UnityDebugConfig {
  // The usual rules, with arrows and ghosts on the field and the play type in the bar.
  static DebugAttributes Shipped();
  static inline DebugAttributes attributes = Shipped();
};

// Each member's custom data has "favTeam", "skillrating", "experienceLevel", "league", "avatar" and "deck": online as
// soon as the teams are known, in a local match from the warm-up on.
class KalvonGameMatch : public QuantumMatchController, private MatchStatistics {
 public:
  explicit KalvonGameMatch(SDK::Core& core);
  ~KalvonGameMatch() override;

  static KalvonGameMatch* Current();  // null without a core or a match

  ZarnVorda::GameEventsListener* GameEventsListener() const { return Hosted() ? m_listener.get() : nullptr; }

  // Buttons of the player's next input.
  void SetSelectedPlayType(std::string_view userId, PlayType playType);
  void ForceUserTeamWin(std::string_view userId);
  void ForceOpponentTeamWin(std::string_view userId);

  void InternalReconnect() override;
  std::vector<std::int32_t> GetTeamsStatChestPoints() const override;
  base::Value GetDisplayData() const override;
  base::Value AddAdditionalHeaderAnatyticsGameplayMatch() const override;
  base::Value AddAdditionalBodyToSendCardDropped(const SDK::MatchTeamMember& member,
                                                 const SDK::CardTemplate& card) const override;

 protected:
  void InternalStartMatch() override;
  void InternalExitMatch() override;
  void InternalSetCustomData(const SDK::RoomPlayerGroupData& syncData) override;
  void OnSettingRuntimePlayer(RuntimePlayer& player) override;

 private:
  const ZarnGameData* GameData() const;
  void DataUpdated(const SDK::RoomPlayerGroupData& data);
  void UpdateOfflineModeCustomData();
  void CheckDecks() const;
  void CollectUnitStat(MemberPlace member, std::string_view card, std::string_view stat, std::int32_t value) override;
  void CollectCardStat(MemberPlace member, std::string_view card, std::string_view stat, std::int32_t value) override;

  std::unique_ptr<ZarnVorda::GameEventsListener> m_listener;  // it stays: one of its subscribers may leave the match
};

// Between the SDK's player and the simulation's, in the current match.
namespace UserInfo {
bool AreTheSameUser(const SDK::User& user, const User& quantumUser);
User* GetQuantumUser(Frame& f, const SDK::User* user);  // null when he does not play
}  // namespace UserInfo

}  // namespace Kalvon::ZarnVorda
