/*
 * Keeps clans and their members in the database and answers the requests about them. FindClan
 * turns either id of a clan into its own one, which the queries use, and ClanIdFor picks the id
 * that an asker may see. Handlers check rights and terms first, then change the tables through
 * SaveClan, AddMember and RemoveMember, and let the other members know by badge, mail and chat.
 * The first member becomes the administrator, and RemoveMember names an heir when he goes.
 */
#include "server/clans.h"

#include <wctype.h>

#include "platform/base/clock.h"
#include "platform/base/text.h"
#include "platform/base/utf8.h"
#include "platform/services/chat.h"
#include "server/chat.h"
#include "server/mail.h"

namespace server {
namespace {

constexpr std::size_t ShortestClanName = 3;
constexpr std::size_t LongestClanName = 40;
constexpr std::size_t MostClansFound = 50;

// Of every alphabet. SQLite knows only A to Z.
std::string InSmallLetters(std::string_view text) {
  // Created once and kept for the whole run. If the locale cannot be had, the pointer is null and
  // letters stay as they are, so names that differ in case then count as different.
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::string small;
  while (!text.empty()) {
    std::uint32_t letter = base::TakeUtf8(text);
    base::AppendUtf8(small, unicode ? static_cast<std::uint32_t>(towlower_l(letter, unicode)) : letter);
  }
  return small;
}

// {"playerId", "role"}, the oldest first.
std::vector<Value> MembersOf(World& world, const std::string& clan) {
  // RemoveMember takes the first of these as heir, so the order matters; rowid settles it between
  // members who joined at the same time.
  return world.db.Rows("SELECT player AS playerId, role FROM clan_members WHERE clan = ? ORDER BY joined, rowid",
                       {clan});
}

// Derived from the clan's own id, so it needs no column and stays the same from call to call. An
// empty id gives an empty one, on which GetClan relies for a player without a clan.
std::string StrangersId(World& world, const std::string& clan) {
  return base::ToUpper(world.secrets.Hash(clan).substr(0, clan.size()));  // as a clan's own id looks
}

// By either of its ids; empty when there is none.
std::string FindClan(World& world, const std::string& id) {
  if (world.db.Has("SELECT 1 FROM clans WHERE id = ?", {id})) return id;
  // The hash cannot be turned back into the id, so the second id of one clan after another is
  // computed and compared. The cost grows with the number of clans.
  for (const Value& row : world.db.Rows("SELECT id FROM clans")) {
    if (StrangersId(world, Text(row["id"])) == id) return Text(row["id"]);
  }
  return {};
}

// Under the id by which the player knows the clan. Empty when there is no such clan.
Value ClanRecord(World& world, const std::string& knownId) {
  const std::string id = FindClan(world, knownId);
  Value row = world.db.Row("SELECT * FROM clans WHERE id = ?", {id});
  if (row.IsNone()) return Value::Map();
  // Carries the id that was asked with, so that a stranger is not shown the clan's own id, which
  // would admit him to a private clan.
  return Value::Map({{"_id", knownId},
                     {"name", row["name"]},
                     {"description", row["description"]},
                     {"public", Number(row["is_public"]) != 0},
                     {"trophyJoinRequirement", row["requirement"]},
                     {"metadata", Parsed(row["metadata"])},
                     {"language", row["language"]},
                     {"members", Value::List(MembersOf(world, id))}});
}

Reply ReplyWithClan(Call& call, const std::string& id) { return ReplyWith({{"clan", ClanRecord(call.world, id)}}); }

// Gives the clan's own id, whichever of the two was sent. A caller that must know which one came
// has to compare them, as JoinClan does.
std::string ExistingClan(Call& call, const Arguments& arguments, std::string_view key = "id") {
  std::string id = FindClan(call.world, arguments.Text(key));
  if (id.empty()) Refuse(Code::NOT_FOUND, "There is no such clan");
  return id;
}

std::string AdministeredClan(Call& call, const Arguments& arguments, std::string_view key = "id") {
  std::string id = ExistingClan(call, arguments, key);
  if (!IsAdministrator(call.world, id, call.playerId)) Refuse(Code::FORBIDDEN, "Only the clan's leader may do this");
  return id;
}

void RefuseIfInClan(Call& call) {
  if (!ClanOf(call.world, call.playerId).empty()) Refuse(Code::NOT_ACCEPTABLE, "Player is already a member of a clan");
}

Value ClanBadge(World& world, const std::string& clan, const std::string& about) {
  Value name = world.db.Cell("SELECT name FROM clans WHERE id = ?", {clan});
  return Value::Map({{"groupId", clan}, {"groupName", name}, {"playfabId", about}});
}

Value ClanMail(const std::string& clan, const std::string& about) {
  return Value::Map({{"clanId", clan}, {"playerId", about}});
}

// The three ways in which the others learn that a member has come or gone.
struct MemberNews {
  const char* badge;
  const char* mail;
  ClanEvent inChat;
};
constexpr MemberNews HasJoined{"GROUP_PLAYER_JOINED", "CLANS_PLAYER_JOINED", ClanEvent::Joined};
constexpr MemberNews HasLeft{"GROUP_PLAYER_LEFT", "CLANS_PLAYER_LEFT", ClanEvent::Left};
constexpr MemberNews WasKicked{"GROUP_PLAYER_KICKED_OUT", "CLANS_PLAYER_KICKED_OUT", ClanEvent::Kicked};

// The player in question gets neither badge nor mail; after joining he is already among the
// members, so he has to be left out here.
void TellMembers(World& world, const std::string& clan, const MemberNews& news, const std::string& about) {
  BadgeForClan(world, clan, news.badge, about, about);
  for (const Value& member : MembersOf(world, clan)) {
    if (Text(member["playerId"]) != about) Mail(world, Text(member["playerId"]), news.mail, ClanMail(clan, about));
  }
  PostClanEvent(world, clan, news.inChat, about);
}

void RemoveMember(World& world, const std::string& clan, const std::string& player, const MemberNews& news) {
  world.db.Run("DELETE FROM clan_members WHERE player = ?", {player});
  world.db.Run("DELETE FROM donations WHERE player = ?", {player});
  // Read after the deletion, so it holds those who remain. A clan left empty is deleted and nobody
  // is told.
  std::vector<Value> members = MembersOf(world, clan);
  if (members.empty()) {
    world.db.Run("DELETE FROM clans WHERE id = ?", {clan});
    return;
  }
  TellMembers(world, clan, news, player);
  // True once the administrator has gone. If A leads and B and C joined after him in that order,
  // A's leaving makes B the administrator, while C's leaving changes no role.
  if (FindBy(Value::List(members), "role", "ADMIN").IsNone()) {
    std::string heir = Text(members.front()["playerId"]);
    world.db.Run("UPDATE clan_members SET role = 'ADMIN' WHERE player = ?", {heir});
    PostClanEvent(world, clan, ClanEvent::NewAdministrator, heir);
  }
}

ClanTerms ReadClanTerms(Call& call, const Arguments& arguments, const std::string& id) {
  ClanTerms terms{.name = std::string(base::Trim(arguments.Text("name", LongText))),
                  .description = arguments.TextOrEmpty("description", LongText),
                  .isPublic = arguments.Flag("public"),
                  .requirement = arguments.Integer("trophyJoinRequirement"),
                  .metadata = arguments.Has("metadata") ? arguments.Document("metadata", LongText) : Value::Map(),
                  .language = arguments.TextOrEmpty("language")};
  if (terms.requirement < 0 || terms.requirement > MostAmount) RefuseArgument("trophyJoinRequirement");
  // A name for which there is no length counts as 0, falls below the minimum and gets the same
  // refusal.
  std::size_t length = LengthOfName(terms.name).value_or(0);
  if (length < ShortestClanName || length > LongestClanName) {
    Refuse(Code::UNPROCESSABLE_ENTITY, "A clan's name has 3 to 40 characters, without \"<\" and \">\"");
  }
  if (call.world.content.HasBlockedWord(terms.name) || call.world.content.HasBlockedWord(terms.description)) {
    Refuse(Code::UNPROCESSABLE_ENTITY, "The name or the description is not allowed");
  }
  // The clan itself is left out, so that an update may keep its name. For CreateClan the id is
  // new, and the name is compared with those of all clans.
  for (const Value& other : call.db.Rows("SELECT name FROM clans WHERE id != ?", {id})) {
    if (InSmallLetters(Text(other["name"])) == InSmallLetters(terms.name)) {
      Refuse(Code::CONFLICT, "Another clan has this name");
    }
  }
  return terms;
}

// Names that begin with the text come first.
std::vector<std::string> SearchClans(Call& call, std::string_view part) {
  const std::string wanted = InSmallLetters(part);
  std::vector<std::string> ids, others;
  // The order by name holds within both groups. A search for "cat" lists "Cats" (place 0) before
  // "Big cat" (place 4). An empty text is found at place 0 in each name, so it lists the first
  // clans by name.
  for (const Value& row : call.db.Rows("SELECT id, name FROM clans ORDER BY name")) {
    std::size_t place = InSmallLetters(Text(row["name"])).find(wanted);
    if (place != std::string::npos) (place == 0 ? ids : others).push_back(Text(row["id"]));
  }
  ids.insert(ids.end(), others.begin(), others.end());
  // Cut after joining, so names that merely contain the text drop out first. The ids are exchanged
  // last, for just the clans that remain.
  if (ids.size() > MostClansFound) ids.resize(MostClansFound);
  for (std::string& id : ids) id = ClanIdFor(call.world, id, call.playerId);
  return ids;
}

Reply GetClan(Call& call, const Arguments& arguments) {
  if (arguments.Has("playerId")) {
    const std::string clan = ClanOf(call.world, arguments.Text("playerId"));
    // The id depends on who asks, not on whose clan it is. For a player without a clan it is
    // empty, and so is the record in the answer.
    return ReplyWithClan(call, ClanIdFor(call.world, clan, call.playerId));
  }
  bool byIds = arguments.All()["id"].IsList();
  // A single id wins over a name. With neither, the empty id leads to an empty record instead of a
  // refusal.
  if (!byIds && (arguments.Has("id") || !arguments.Has("name"))) {
    return ReplyWithClan(call, arguments.TextOrEmpty("id"));
  }

  Value clans = Value::List();
  for (const std::string& id : byIds ? arguments.Texts("id") : SearchClans(call, arguments.Text("name"))) {
    // An unknown id gives a record without "_id", which is left out of the list.
    if (Value clan = ClanRecord(call.world, id); clan.Find("_id")) clans.Add(clan);
  }
  return ReplyWith({{"clan", clans}});
}

Reply GetClanMembers(Call& call, const Arguments& arguments) {
  return ReplyWith({{"members", Value::List(MembersOf(call.world, ExistingClan(call, arguments)))}});
}

Reply CreateClan(Call& call, const Arguments& arguments) {
  RefuseIfInClan(call);
  std::string id = RandomHex(12);
  SaveClan(call.world, id, ReadClanTerms(call, arguments, id));
  // The terms have been checked before anything is saved. The clan has no members yet, so
  // AddMember makes the founder its administrator.
  AddMember(call.world, id, call.playerId);
  return ReplyWithClan(call, id);
}

Reply UpdateClan(Call& call, const Arguments& arguments) {
  std::string id = AdministeredClan(call, arguments);
  SaveClan(call.world, id, ReadClanTerms(call, arguments, id));
  BadgeForClan(call.world, id, "GROUP_UPDATED", call.playerId, call.playerId);
  PostClanEvent(call.world, id, ClanEvent::Updated, call.playerId);
  return ReplyWithClan(call, id);
}

// The client tells the refusals apart by their texts.
Reply JoinClan(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string id = ExistingClan(call, arguments);
  RefuseIfInClan(call);
  Value clan = ClanRecord(call.world, id);
  if (me.Rating() < Number(clan["trophyJoinRequirement"])) {
    Refuse(Code::NOT_ACCEPTABLE, "Player doesnt meet trophy join requirement!");
  }
  if (std::ssize(clan["members"].Items()) >= me.tables.general.leaguesMemberCountCap) {
    Refuse(Code::NOT_ACCEPTABLE, "Clan is full!");
  }
  // By now id is the clan's own, so it equals the one sent only if the player knew that one. The
  // second id finds the clan too, but lets him only into a public one.
  const bool isInvited = id == arguments.Text("id");
  if (!IsTrue(clan["public"]) && !isInvited) Refuse(Code::NOT_ACCEPTABLE, "Clan is private");
  AddMember(call.world, id, me.id);
  TellMembers(call.world, id, HasJoined, me.id);
  return ReplyWithClan(call, id);
}

Reply LeaveClan(Call& call, const Arguments& arguments) {
  std::string id = arguments.Text("id");
  // The id is not resolved here: a member knows the clan by its own id, and the second one is
  // refused.
  if (!IsMember(call.world, id, call.playerId)) Refuse(Code::NOT_FOUND, "You are not a member of this clan");
  RemoveMember(call.world, id, call.playerId, HasLeft);
  return {};
}

Reply KickOutMemberClan(Call& call, const Arguments& arguments) {
  std::string id = AdministeredClan(call, arguments), player = arguments.Text("playerId");
  // This also keeps the clan from being emptied by the removal, as its name is still read for the
  // badge afterwards.
  if (player == call.playerId) Refuse(Code::NOT_ACCEPTABLE, "You cannot remove yourself");
  if (!IsMember(call.world, id, player)) Refuse(Code::NOT_FOUND, "This player is not a member of the clan");
  RemoveMember(call.world, id, player, WasKicked);
  // He is no longer among the members whom RemoveMember told, so he gets a badge and a mail of his
  // own.
  Badge(call.world, player, "KICKED_FROM_CLAN", ClanBadge(call.world, id, player));
  Mail(call.world, player, "CLANS_YOU_ARE_KICKED_OUT", ClanMail(id, call.playerId));  // shown as from the leader
  return ReplyWithClan(call, id);
}

Reply CreateClanInboxMessages(Call& call, const Arguments& arguments) {
  std::string id = AdministeredClan(call, arguments, "clanId"), message = arguments.Text("message", LongText);
  if (call.world.content.HasBlockedWord(message)) Refuse(Code::UNPROCESSABLE_ENTITY, "The message is not allowed");
  // A message that holds this marker is not mailed, yet the reply is the same. Any other goes to
  // all members, the leader included.
  if (message.find(services::DisabledPinnedMessage) == std::string::npos) {
    Value mail = ClanMail(id, call.playerId);
    mail.Set("message", message);
    for (const Value& member : MembersOf(call.world, id)) {
      Mail(call.world, Text(member["playerId"]), "CLANS_LEADER_MESSAGE", mail);
    }
  }
  return ReplyWithProfile(call.Me());
}

}  // namespace

std::string ClanOf(World& world, const std::string& player) {
  return Text(world.db.Cell("SELECT clan FROM clan_members WHERE player = ?", {player}));
}

std::string ClanIdFor(World& world, const std::string& clan, const std::string& player) {
  return IsMember(world, clan, player) ? clan : StrangersId(world, clan);
}

bool IsMember(World& world, const std::string& clan, const std::string& player) {
  // ClanOf is empty for a player without a clan, so without the first test he would count as a
  // member of an empty id.
  return !clan.empty() && ClanOf(world, player) == clan;
}

bool IsAdministrator(World& world, const std::string& clan, const std::string& player) {
  return world.db.Has("SELECT 1 FROM clan_members WHERE player = ? AND clan = ? AND role = 'ADMIN'", {player, clan});
}

// Creates the clan or replaces its terms, depending on whether the id is in the table. It checks
// nothing itself; for requests ReadClanTerms does so before.
void SaveClan(World& world, const std::string& id, const ClanTerms& terms) {
  world.db.Run(
      "INSERT INTO clans (id, name, description, is_public, requirement, metadata, language) "
      "VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7) ON CONFLICT (id) DO UPDATE "
      "SET name = ?2, description = ?3, is_public = ?4, requirement = ?5, metadata = ?6, language = ?7",
      {id, terms.name, terms.description, terms.isPublic, terms.requirement, terms.metadata, terms.language});
}

// The subquery looks at the members before this row is in, so the first one finds none and gets
// ADMIN. The cap and an earlier membership are not asked about here; JoinClan does that before it
// calls.
void AddMember(World& world, const std::string& clan, const std::string& player) {
  world.db.Run(
      "INSERT INTO clan_members (player, clan, joined, role) "
      "VALUES (?1, ?2, ?3, iif(EXISTS (SELECT 1 FROM clan_members WHERE clan = ?2), 'MEMBER', 'ADMIN'))",
      {player, clan, base::UtcNow()});
}

void LeaveAnyClan(World& world, const std::string& player) {
  // Goes through RemoveMember, so that the others are told and an heir is found.
  if (std::string clan = ClanOf(world, player); !clan.empty()) RemoveMember(world, clan, player, HasLeft);
}

void BadgeForClan(World& world, const std::string& clan, const std::string& type, const std::string& about,
                  const std::string& except) {
  Value badge = ClanBadge(world, clan, about);
  for (const Value& member : MembersOf(world, clan)) {
    if (Text(member["playerId"]) != except) Badge(world, Text(member["playerId"]), type, badge);
  }
}

NamedRequests ClanRequests() {
  return {{"GetClan", NamedRequest::Function, GetClan},
          {"GetClanMembers", NamedRequest::Function, GetClanMembers},
          {"CreateClan", NamedRequest::Function, CreateClan},
          {"UpdateClan", NamedRequest::Function, UpdateClan},
          {"JoinClan", NamedRequest::Function, JoinClan},
          {"LeaveClan", NamedRequest::Function, LeaveClan},
          {"KickOutMemberClan", NamedRequest::Function, KickOutMemberClan},
          {"CreateClanInboxMessages", NamedRequest::Function, CreateClanInboxMessages}};
}

}  // namespace server
