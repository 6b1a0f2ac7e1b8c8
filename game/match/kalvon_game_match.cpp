/*
 * Adds football to the hosted match: a listener on the simulation passes statistics on to the team
 * members, and each member gets the custom data that the screens show. Those data come online from
 * the room, through InternalSetCustomData, and in an offline match from the signed-in user and the
 * bots, through UpdateOfflineModeCustomData. Buttons are turned from a user id into a player index
 * and handed to the host. The simulation's data can be absent, so whatever reads them has an
 * answer for that case.
 */
#include "game/match/kalvon_game_match.h"

#include "game/match/kalvon_game_builders.h"
#include "game/match/zarn_room_user_data.h"
#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/bots.h"
#include "sdk/gamedata/custom_game_data.h"
#include "sdk/match/match_bot.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

FavoriteTeamData& FavoriteTeamsOf(SDK::Core& core) {
  return KalvonGameBuilders::Of(core).CustomGameData().favoriteTeam;
}

ZarnRoomUserData RoomDataOfCurrentUser(SDK::Core& core) {
  ZarnRoomUserData data(FavoriteTeamsOf(core));
  data.FillWithCurrentUserData(core);
  return data;
}

// Copies by way of the serialized form, so a key in this list must be spelled just as
// ZarnRoomUserData writes it.
void DescribePlayer(SDK::MatchTeamMember& member, const ZarnRoomUserData& data) {
  const base::Value facts = data.Serialize();
  for (const char* key : {"favTeam", "skillrating", "experienceLevel", "league", "avatar", "deck"}) {
    member.SetCustomData(key, facts[key]);
  }
}

// A bot, or the bare name in a snapshot.
void DescribeStandIn(SDK::MatchTeamMember& member, FavoriteTeamData& teams) {
  using base::Value;
  // Null when the controller is not a bot: the texts below are then none and the skill rating is
  // 0.
  const auto* bot = dynamic_cast<const SDK::BaseMatchBot*>(&member.Controller());
  auto textOrNone = [bot](std::string_view key) {
    const std::string text = bot ? base::TextOf(bot->Data().sourceData[key]) : "";
    return text.empty() ? Value() : Value(text);
  };
  Value favorite = textOrNone("favoriteTeamId");
  // A team is drawn only when the data name no favorite. If the draw gives none either, the
  // favorite stays none.
  if (const FavoriteTeamData::Team* team = favorite.IsNone() ? teams.GetRandomTeam() : nullptr) favorite = team->id;

  member.SetCustomData("favTeam", favorite);
  member.SetCustomData("skillrating", bot ? bot->Data().skillRating : 0);
  member.SetCustomData("experienceLevel", member.Controller().ExperienceLevel());
  member.SetCustomData("league", textOrNone("league"));
  member.SetCustomData("avatar", textOrNone("avatarId"));
  // Without known cards "deck" is not set at all, and that is what CheckDecks looks for.
  if (const auto cards = member.Controller().DeckCards()) {
    Value names = Value::List();
    for (const SDK::CardTemplate* card : *cards) names.Add(card->CardName());
    member.SetCustomData("deck", names);
  }
}

}  // namespace

KalvonGameMatch::KalvonGameMatch(SDK::Core& core) : QuantumMatchController(core) {
  PlayerDataUpdated.Add(*this, [this](const SDK::RoomPlayerGroupData& data) { DataUpdated(data); });
}

// The handler added in the constructor captures this object and calls its methods, so the lifetime
// has to end while this part of the object still exists.
KalvonGameMatch::~KalvonGameMatch() { EndLifetime(); }

KalvonGameMatch* KalvonGameMatch::Current() {
  const SDK::Core* core = SDK::Core::Instance();
  // The cast also gives null for a match with a controller of another kind.
  return core ? dynamic_cast<KalvonGameMatch*>(core->MatchController()) : nullptr;
}

// Null as long as there is no current frame. The callers ask anew each time instead of keeping the
// pointer.
const ZarnGameData* KalvonGameMatch::GameData() const {
  return CurrentFrame() ? CurrentFrame()->GetGameDataInstance() : nullptr;
}

// ---- Start and end

DebugAttributes UnityDebugConfig::Shipped() {
  DebugAttributes shipped;
  shipped.fields.hideOnFieldGameplayEffects = false;
  shipped.fields.displayPlaytypeOnField = false;
  return shipped;
}

// What the first player sends is shown on the opponent's screen too, so online the debug menu has no say.
void KalvonGameMatch::OnSettingRuntimePlayer(RuntimePlayer& player) {
  const bool online = Setup()->mode == SDK::MatchMode::Online;
  player.debugAttributes = online ? UnityDebugConfig::Shipped() : UnityDebugConfig::attributes;
}

// The order matters: the base class starts the host that the listener needs, and the offline data
// must be filled in before CheckDecks looks for the decks.
void KalvonGameMatch::InternalStartMatch() {
  QuantumMatchController::InternalStartMatch();
  // MatchStatistics is a private base, so the conversion has to be made here; make_unique has no
  // access to it.
  MatchStatistics& statistics = *this;
  m_listener = std::make_unique<ZarnVorda::GameEventsListener>(Hosted()->Game(), statistics);
  if (Mode() == SDK::MatchMode::Offline) UpdateOfflineModeCustomData();
  if (Mode() != SDK::MatchMode::Online) CheckDecks();
}

// A recording may lack them, and no screen shows a match before it knows all its cards.
void KalvonGameMatch::CheckDecks() const {
  for (const auto& team : Teams()) {
    for (const auto& member : team->Members()) {
      if (!member->CustomData().Find("deck")) throw std::runtime_error("A player has no deck");
    }
  }
}

void KalvonGameMatch::InternalReconnect() {
  QuantumMatchController::InternalReconnect();
  // The getter is null without a host or without a listener, so one test covers both uses. The
  // same listener is set on the host's present game, which keeps its subscribers.
  if (GameEventsListener()) m_listener->Init(Hosted()->Game());
}

void KalvonGameMatch::InternalExitMatch() {
  QuantumMatchController::InternalExitMatch();
  // Tests the member and not the getter, which would give null if the host is already gone after
  // the base class's exit.
  if (m_listener) m_listener->Destroy();
}

// ---- Buttons

void KalvonGameMatch::SetSelectedPlayType(std::string_view userId, PlayType playType) {
  // Without a host the press is dropped, here and in the two methods below; it is not kept for
  // later.
  if (Hosted()) Hosted()->SelectPlayType(GetPlayerIndexFromUserId(userId), playType);
}

void KalvonGameMatch::ForceUserTeamWin(std::string_view userId) {
  if (Hosted()) Hosted()->ForceUserTeamWin(GetPlayerIndexFromUserId(userId));
}

void KalvonGameMatch::ForceOpponentTeamWin(std::string_view userId) {
  if (Hosted()) Hosted()->ForceOpponentTeamWin(GetPlayerIndexFromUserId(userId));
}

// ---- What the screens show of each player

base::Value KalvonGameMatch::GetDisplayData() const { return RoomDataOfCurrentUser(m_core).Serialize(); }

// The log text is gathered first and written last, so its line appears only once the members have
// their new data.
void KalvonGameMatch::DataUpdated(const SDK::RoomPlayerGroupData& data) {
  std::string text = "Player data updated";
  for (const auto& [userId, player] : data.GetAllPlayersData()) {
    if (const auto* own = dynamic_cast<const ZarnRoomUserData*>(player.customData.get())) {
      text += fmt::format("\n{}\n{}\n{}", own->avatarSpriteName, own->leagueName.value_or(""), own->favoriteTeamId);
    }
  }
  InternalSetCustomData(data);
  base::Logger::Log("data is {}", text);
}

void KalvonGameMatch::InternalSetCustomData(const SDK::RoomPlayerGroupData& syncData) {
  for (const auto& [userId, player] : syncData.GetAllPlayersData()) {
    const auto* data = dynamic_cast<const ZarnRoomUserData*>(player.customData.get());
    SDK::MatchTeamMember* member = GetTeamMember(userId);
    // An entry without this game's kind of data, or for a user who is in no team, is passed over,
    // and the members keep what they had.
    if (data && member) DescribePlayer(*member, *data);
  }
}

void KalvonGameMatch::UpdateOfflineModeCustomData() {
  for (const auto& team : Teams()) {
    for (const auto& member : team->Members()) {
      if (member->UserId() == m_core.User()->UserID()) {
        ZarnRoomUserData data = RoomDataOfCurrentUser(m_core);
        data.leagueName = data.leagueName.value_or("");
        DescribePlayer(*member, data);
      } else {
        DescribeStandIn(*member, FavoriteTeamsOf(m_core));
      }
    }
  }
}

// ---- Statistics

void KalvonGameMatch::CollectUnitStat(MemberPlace member, std::string_view card, std::string_view stat,
                                      std::int32_t value) {
  MemberOf(member.team, member.member).UnitStats().CollectStat(card, stat, value);
}

void KalvonGameMatch::CollectCardStat(MemberPlace member, std::string_view card, std::string_view stat,
                                      std::int32_t value) {
  MemberOf(member.team, member.member).CardStats().CollectStat(card, stat, value);
}

// The simulation keeps its two sides in the order offense, defense.
std::vector<std::int32_t> KalvonGameMatch::GetTeamsStatChestPoints() const {
  std::vector<std::int32_t> points(ZarnGameData::TeamsDataSize);
  if (const ZarnGameData* data = GameData()) {
    // Points are placed by team number, not by position: if the side at position 0 belongs to team
    // 1 and has 14 points, they go to points[1]. A number outside the list makes at() throw.
    // Without simulation data all points stay 0.
    for (const TeamGameData& side : data->teamsData) points.at(TeamNumber(side.team)) = side.touchDownPoints;
  }
  return points;
}

base::Value KalvonGameMatch::AddAdditionalHeaderAnatyticsGameplayMatch() const {
  const ZarnGameData* data = GameData();
  // The value is a number when there is a frame and the text "N/A" when there is none, so its type
  // varies.
  return base::Value::Map({{"down", data ? base::Value(std::int32_t{data->currentState.downs}) : base::Value("N/A")}});
}

base::Value KalvonGameMatch::AddAdditionalBodyToSendCardDropped(const SDK::MatchTeamMember& member,
                                                                const SDK::CardTemplate&) const {
  // Stays 0 when nobody else is in the teams. With 5.5 for the member and 3.25 for his opponent,
  // the balance reads "5.5-3.25".
  float otherMana = 0;
  for (const auto& team : Teams()) {
    for (const auto& other : team->Members()) {
      if (other.get() != &member) otherMana = other->Mana();
    }
  }
  const ZarnGameData* data = GameData();
  return base::Value::Map({{"play_state", data ? base::ToLower(base::NameOf(data->currentState.gamePhase)) : "N/A"},
                           {"energy_balance", fmt::format("{}-{}", member.Mana(), otherMana)}});
}

// ---- The two kinds of user

bool UserInfo::AreTheSameUser(const SDK::User& user, const User& quantumUser) {
  // The simulation's user is first resolved to a team member, whose user id is then compared.
  // Without a current match nobody is the same.
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  return match && match->MemberOf(quantumUser).UserId() == user.UserID();
}

// Searches the users in the given frame, but matches them through the current match, so the frame
// should be one of that match. A null user gives null.
User* UserInfo::GetQuantumUser(Frame& f, const SDK::User* user) {
  for (User& candidate : f.All<User>()) {
    if (user && AreTheSameUser(*user, candidate)) return &candidate;
  }
  return nullptr;
}

}  // namespace Kalvon::ZarnVorda
