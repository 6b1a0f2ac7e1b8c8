/*
 * Answers the client's requests about its own player, and about what it may see of others. The two
 * functions at the end tie operations and request names to the handlers above them. Handlers that
 * change something work on the player from call.Me(), and apart from the one for the tutorial
 * steps they reply with his profile. Refusals are thrown, so names and documents are checked
 * before anything is changed or charged.
 */
#include "server/profile.h"

#include "platform/base/clock.h"
#include "platform/base/text.h"
#include "server/catch_up.h"
#include "server/clans.h"
#include "server/commerce.h"
#include "server/ledger.h"
#include "server/mail.h"
#include "server/sessions.h"

namespace server {
namespace {

// Only ChangeAlias holds names to the lower limit; InitPlayer checks the upper one alone.
constexpr std::size_t ShortestAlias = 3;
constexpr std::size_t LongestAlias = 32;

void Welcome(Player& me, const std::string& alias) {
  me.Section("aliasInfo").Set("alias", alias);
  Badge(me.world, me.id, "CREATE_PLAYER", Value::Map({{"createdAt", base::UtcNow()}}));
  for (const Value& mail : me.world.content.Live()["welcomeMail"].Items()) {
    Mail(me.world, me.id, Text(mail["type"]), mail["payload"]);
  }
}

Reply InitPlayer(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string alias(base::Trim(arguments.Text("alias")));
  // A name for which LengthOfName has no value counts as 33, one over the limit, and is refused.
  if (LengthOfName(alias).value_or(LongestAlias + 1) > LongestAlias) RefuseArgument("alias");
  // On later starts the alias sent along is still checked, but no longer taken up.
  if (Once(me, "welcome")) Welcome(me, alias);
  // Takes the machine's clock, not me.Now(), which includes the player's time warp.
  call.db.Run("UPDATE players SET last_login = ?1, last_seen = ?1 WHERE id = ?2", {base::UtcNow(), me.id});
  Increase(me.Section("sessionCount"), "loginCount", 1);
  RefundOpenOrders(me);
  return ReplyWithProfile(me, {{"titleData", me.tables.json}});
}

Reply GetTitleData(Call& call, const Arguments&) { return ReplyWith({{"titleData", call.Me().tables.json}}); }

Reply GetPlayer(Call& call, const Arguments& arguments) {
  // A missing id, or his own, gives the full profile. With another's id only the public one is
  // sent, and an unknown id is refused by the Player constructor.
  if (!arguments.Has("PlayFabId") || arguments.Text("PlayFabId") == call.playerId) return ReplyWithProfile(call.Me());
  return ReplyWith({{"profile", Player(call.world, arguments.Text("PlayFabId")).PublicProfile()}});
}

Reply GetProfile(Call& call, const Arguments& arguments) {
  std::vector<std::string> keys = arguments.Texts("keys");
  Value profiles = Value::List();
  for (const std::string& id : arguments.Texts("playerIds")) {
    Value known = call.db.Row("SELECT id AS playerId, alias FROM players WHERE id = ?", {id});
    // Unknown ids are passed over, so the answer may hold fewer profiles than ids were asked for.
    // A caller who wants to match them up has to ask for playerId among the keys.
    if (known.IsNone()) continue;
    known.Set("lastConnection", IsoTime(call.world.LastConnection(id)));
    known.Set("clanId", ClanIdFor(call.world, ClanOf(call.world, id), call.playerId));
    Value profile = Value::Map();
    // Only the keys asked for are copied: playerId, alias, lastConnection and clanId can be had,
    // and others are passed over. Asking for alias and rank gives alias alone.
    for (const std::string& key : keys) {
      if (const Value* value = known.Find(key)) profile.Set(key, *value);
    }
    profiles.Add(profile);
  }
  return ReplyWith({{"profiles", profiles}});
}

// Serves both the free and the paid change. Length, blocked words and an unchanged name are dealt
// with before Pay, so neither a refused name nor his present one costs anything.
Reply ChangeAlias(Call& call, const Arguments& arguments, bool paid) {
  Player& me = call.Me();
  std::string alias(base::Trim(arguments.Text("DisplayName", LongText)));
  // A name without a length counts as 0 here, which the lower limit refuses.
  std::size_t length = LengthOfName(alias).value_or(0);
  if (length < ShortestAlias || length > LongestAlias) {
    Refuse(Code::NOT_ACCEPTABLE, "A name has 3 to 32 characters, without \"<\" and \">\"");
  }
  if (call.world.content.HasBlockedWord(alias)) Refuse(Code::UNPROCESSABLE_ENTITY, "This name is not allowed");
  if (alias == me.Alias()) return ReplyWithProfile(me);

  if (paid) {
    Pay(me, me.tables.general.changeAliasCurrency, me.tables.general.changeAliasCost);
  } else if (!me.CanChangeAlias()) {
    Refuse(Code::FORBIDDEN, "The name cannot be changed for free any more");
  }
  Value info = me.Section("aliasInfo");
  info.Set("alias", alias);
  info.Set("lastChange", me.Now());
  if (!Once(me, "own alias")) Increase(info, "changesCount", 1);  // he did not choose the one that he began with
  return ReplyWithProfile(me);
}

Reply SetAlias(Call& call, const Arguments& arguments) { return ChangeAlias(call, arguments, false); }

Reply PayChangeAndSetAlias(Call& call, const Arguments& arguments) { return ChangeAlias(call, arguments, true); }

Reply UpdateAvatar(Call& call, const Arguments& arguments) {
  call.Me().document.Set("avatar", arguments.Text("imageUrl"));
  return ReplyWithProfile(call.Me());
}

Reply SetPlayerCustomData(Call& call, const Arguments& arguments) {
  // The whole argument map becomes customData, so it is checked as a whole, and what was there
  // before is replaced, not merged.
  CheckDocument("customData", arguments.All(), LargeDocument);
  call.Me().document.Set("customData", arguments.All());
  return ReplyWithProfile(call.Me());
}

Reply SaveTutorialSteps(Call& call, const Arguments& arguments) {
  call.Me().document.Set("tutorialSteps", arguments.Document("steps", LargeDocument));
  return {};
}

// The account stays, with its ways in and its sessions. All that he has played for goes.
Reply DeleteCurrentPlayer(Call& call, const Arguments&) {
  Player& me = call.Me();
  LeaveAnyClan(call.world, me.id);
  // A friendship names two players, so the first statement matches him in either column; ?1 lets
  // it use the one bound id twice.
  constexpr Sql Deletions[] = {"DELETE FROM friends WHERE player = ?1 OR friend = ?1",
                               "DELETE FROM badges WHERE player = ?",
                               "DELETE FROM inbox WHERE player = ?",
                               "DELETE FROM grants WHERE player = ?",
                               "DELETE FROM match_reports WHERE player = ?",
                               "DELETE FROM orders WHERE player = ?",
                               "DELETE FROM division_members WHERE player = ?"};
  for (Sql deletion : Deletions) call.db.Run(deletion, {me.id});

  // Read before the document is replaced, because the new one is made without knowing his name.
  std::string alias = me.Alias();  // until his next start gives him a new one
  me.document = Player::NewDocument(call.world);
  me.Section("aliasInfo").Set("alias", alias);
  CatchUp(me);
  return ReplyWithProfile(me);
}

// Accepts the request without reading or storing anything.
Reply Acknowledge(Call&, const Arguments&) { return {}; }

Reply NoExperiments(Call&, const Arguments&) { return ReplyWith({{"userExperiments", Value::List()}}); }

Reply NoMoneySpent(Call&, const Arguments&) { return ReplyWith({{"TotalValueToDateInUSD", 0}}); }

}  // namespace

// The realtime token issued here is checked later by OwnerOfRealtimeToken of the server, under the
// same token kind.
Routes ProfileRoutes() {
  return {
      Handle(op::GetTime, [](Call&) { return base::UtcNow(); }),
      Handle(op::GetSegments,
             [](Call&) {
               return std::vector<services::Segment>{{"all", "all", ""}};
             }),
      Handle(op::GetRealtimeToken,
             [](Call& call, const std::string&) { return IssueToken(call.world, TokenKind::Realtime, call.playerId); }),
      // News come as documents, the client writes its telemetry itself, and nobody pushes to this machine.
      Handle(op::GetTitleNews, [](Call&, std::int32_t) { return std::vector<Value>(); }),
      Handle(op::WriteTelemetry, [](Call&, const std::vector<services::TelemetryEvent>&) { return Nothing(); }),
      Handle(op::RegisterPushDevice, [](Call&, const std::string&, bool, const std::string&) { return Nothing(); })};
}

// ProcessDeprecatedCards and AnalyzeProfileStatistics have no handler of their own here and go to
// ProfileOnly.
NamedRequests ProfileRequests() {
  return {{"InitPlayer", NamedRequest::Script, InitPlayer},
          {"GetTitleData", NamedRequest::Script, GetTitleData},
          {"GetPlayer", NamedRequest::Script, GetPlayer},
          {"GetProfile", NamedRequest::Function, GetProfile},
          {"SetAlias", NamedRequest::Script, SetAlias},
          {"PayChangeAndSetAlias", NamedRequest::Script, PayChangeAndSetAlias, ProfileOnly},
          {"UpdateAvatar", NamedRequest::Script, UpdateAvatar},
          {"SetPlayerCustomData", NamedRequest::Script, SetPlayerCustomData},
          {"SaveTutorialSteps", NamedRequest::Script, SaveTutorialSteps},
          {"DeleteCurrentPlayer", NamedRequest::Script, DeleteCurrentPlayer},
          {"UpdatePlayerRegionalSettings", NamedRequest::Script, Acknowledge},
          {"ExperimentVariants", NamedRequest::Script, NoExperiments},
          {"ValueToDate", NamedRequest::Script, NoMoneySpent},
          {"ProcessDeprecatedCards", NamedRequest::Script, ProfileOnly},
          {"AnalyzeProfileStatistics", NamedRequest::Script, ProfileOnly}};
}

}  // namespace server
