/*
 * Keeps a friendship as two mirrored rows, one for each direction, so that a player's list is read
 * from his own rows alone. Both ways of adding somebody go through one check: the other player
 * must exist, must not be a friend yet, and both must have room. The scripted request also tells
 * the other player by badge and mail and answers with the profile, while the quiet route only
 * returns whether the friendship is new.
 */
#include "server/friends.h"

#include "server/mail.h"

namespace server {
namespace {

constexpr std::int64_t MostFriends = 200;

// False when they were friends before.
bool Befriend(Call& call, const std::string& other) {
  if (!call.world.Exists(other)) Refuse(Code::NOT_FOUND, "There is no such player");
  if (call.db.Has("SELECT 1 FROM friends WHERE player = ? AND friend = ?", {call.playerId, other})) return false;
  // Both sides are counted, since the insert below gives each of them a row. With 199 friends a
  // player still gets his 200th; with 200 he is refused.
  for (const std::string& player : {call.playerId, other}) {
    if (Number(call.db.Cell("SELECT count(*) FROM friends WHERE player = ?", {player})) >= MostFriends) {
      Refuse(Code::NOT_ACCEPTABLE,
             player == other ? "This player has no place for more friends" : "You have no place for more friends");
    }
  }
  // One statement writes both directions, so a friendship cannot be left half made. The numbered
  // parameters let two values fill four places.
  call.db.Run("INSERT INTO friends (player, friend) VALUES (?1, ?2), (?2, ?1)", {call.playerId, other});
  return true;
}

bool AddFriendQuietly(Call& call, const std::string& accountId) {
  if (accountId == call.playerId) RefuseArgument("accountId");
  return Befriend(call, accountId);
}

std::vector<services::Friend> GetFriends(Call& call) {
  std::vector<services::Friend> friends;
  for (const Value& row :
       call.db.Rows("SELECT id, alias FROM friends JOIN players ON id = friend WHERE player = ? ORDER BY alias, id",
                    {call.playerId})) {
    friends.push_back({Text(row["id"]), Text(row["alias"])});
  }
  return friends;
}

Reply AddFriend(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string other = arguments.Text("FriendPlayFabId");
  if (other == me.id) Refuse(Code::NOT_ACCEPTABLE, "You cannot add yourself as a friend");
  if (!Befriend(call, other)) Refuse(Code::CONFLICT, "You are friends already");
  Badge(call.world, other, "ADD_FRIEND", Value::Map({{"id", me.id}, {"alias", me.Alias()}}));
  Mail(call.world, other, "FRIENDS_NEW_FRIEND_ADDED", Value::Map({{"playerId", me.id}}));
  return ReplyWithProfile(me);
}

Reply RemoveFriend(Call& call, const Arguments& arguments) {
  // Deletes both directions whoever of the two asks. No deleted row means that there was no
  // friendship.
  if (call.db.Run("DELETE FROM friends WHERE (player = ?1 AND friend = ?2) OR (player = ?2 AND friend = ?1)",
                  {call.playerId, arguments.Text("FriendPlayFabId")}) == 0) {
    Refuse(Code::NOT_FOUND, "This player is not your friend");
  }
  return ReplyWithProfile(call.Me());
}

// No social network carries invitations on this machine, so nobody has accepted one.
Reply RedeemInvitationReward(Call&, const Arguments&) { Refuse(Code::NOT_FOUND, "There is no such invitation"); }

}  // namespace

Routes FriendRoutes() { return {Handle(op::GetFriends, GetFriends), Handle(op::AddFriend, AddFriendQuietly)}; }

NamedRequests FriendRequests() {
  return {{"AddFriend", NamedRequest::Script, AddFriend},
          {"RemoveFriend", NamedRequest::Script, RemoveFriend},
          {"CheckAppRequests", NamedRequest::Script, ProfileOnly},
          {"RedeemFacebookFriendReward", NamedRequest::Script, RedeemInvitationReward}};
}

}  // namespace server
