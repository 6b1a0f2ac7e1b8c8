/*
 * Keeps a player's chests in three groups of slots: timed ones that he unlocks himself, one free
 * chest that refills, and one that opens on score points. NewChest makes the stored form, whose
 * CustomData holds the times, price and stadium that the later steps read. A timed or free chest
 * is locked, then running until unlockEnd, then ready, as IsStarted and IsRunning tell. The score
 * chest stays in its slot and is reset when opened, while the others leave theirs empty.
 */
#include "server/chests.h"

#include "platform/base/random_id.h"
#include "sdk/gamedata/unlock_process.h"
#include "server/ledger.h"

namespace server {
namespace {

// By slot number, as text from "1".
Value SlotsOf(const Player& player, std::string_view group) {
  return MapIn(MapIn(player.Section("chestSlots"), group), "chests");
}

Value TimedSlots(const Player& player) { return SlotsOf(player, "timedChest"); }
Value FreeChest(const Player& player) { return SlotsOf(player, "freeChest")["1"]; }
Value ScoreChest(const Player& player) { return SlotsOf(player, "statChest")["1"]; }

Value NewChest(const Player& player, const SDK::ChestDefinition& definition) {
  // The stadium is noted when the chest is given, and OpenHeldChest goes by it, even if the player
  // has moved on before he opens it.
  Value state = Value::Map({{"unlocking", false},
                            {"unlockStart", 0},
                            {"unlockEnd", 0},
                            {"unlockTime", definition.unlockTime},
                            {"stadium", player.Stadium().index}});
  // Without a currency there is no unlockCost, and UnlockChest then ignores an offer to pay.
  if (!definition.unlockCurrency.empty()) {
    state.Set("unlockCost", Value::Map({{"amount", definition.unlockCost}, {"currency", definition.unlockCurrency}}));
  }
  return Value::Map({{"ItemId", definition.id},
                     {"ItemInstanceId", base::NewRandomId()},
                     {"ItemClass", definition.classId},
                     {"PurchaseDate", IsoDate(player.Now())},
                     {"DisplayName", definition.displayName},
                     {"RemainingUses", 1},
                     {"CatalogVersion", 1},
                     {"UnitPrice", 0},
                     {"CustomData", state}});
}

bool IsStarted(const Value& chest) { return IsTrue(chest["CustomData"]["unlocking"]); }

// The end itself no longer counts: with unlockEnd 5000 it runs at 4999 and is ready at 5000.
bool IsRunning(const Value& chest, std::int64_t now) {
  return IsStarted(chest) && now < Number(chest["CustomData"]["unlockEnd"]);
}

void SetUnlockTimes(const Value& chest, std::int64_t now) {
  Value state = MapIn(chest, "CustomData");
  state.Set("unlockStart", now);
  state.Set("unlockEnd", now + Number(state["unlockTime"]));
}

void StartUnlocking(const Value& chest, std::int64_t now) {
  SetUnlockTimes(chest, now);
  MapIn(chest, "CustomData").Set("unlocking", true);
}

// By the client's own code, so that a player pays what he has seen.
std::int64_t InstantPrice(const Player& player, const Value& chest) {
  struct Clock : SDK::PlayerClock {
    std::int64_t now = 0;
    SDK::UnixMs ServerTime() const override { return now; }
    // No shift, so the remaining time is reckoned from the server's clock alone.
    std::int64_t TimeWarp() const override { return 0; }
  } clock;
  clock.now = player.Now();
  std::int64_t fullPrice = Number(chest["CustomData"]["unlockCost"]["amount"]);
  if (!IsStarted(chest)) return fullPrice;
  if (!IsRunning(chest, clock.now)) return 0;
  SDK::BaseUnLockProcess process({clock, player.tables.chestGameData}, chest["CustomData"], 0);
  return std::min<std::int64_t>(fullPrice, process.RemainingUnlockCost());
}

Items OpenHeldChest(Player& player, const Value& chest) {
  return OpenChest(player, Text(chest["ItemId"]), static_cast<std::int32_t>(Number(chest["CustomData"]["stadium"])));
}

Reply ChestOpened(Player& player, const Value& chest, const Items& items) {
  return ReplyWithProfile(player, {{"chest", chest}, {"unlockResult", ToList(items)}}, "status");
}

Reply ChestWaits(const Value& chest, Code code) { return {Value::Map({{"chest", chest}}), code}; }

[[noreturn]] void RefuseMissingChest() { Refuse(Code::BAD_REQUEST, "There is no such chest"); }

// Paying opens the chest at once, even while another is running. Without payment a locked chest
// starts its time, a running one waits, and one whose time is up passes both branches and is
// opened below.
Reply UnlockChest(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string slot = std::to_string(arguments.Integer("chestSlotId"));
  if (arguments.Has("unlockPay")) arguments.Document("unlockPay", LongText);  // only says that he wants to pay
  Value slots = TimedSlots(me), chest = slots[slot];
  if (!HoldsChest(chest)) RefuseMissingChest();

  std::int64_t now = me.Now();
  const Value& cost = chest["CustomData"]["unlockCost"];
  if (arguments.Has("unlockPay") && cost.IsMap()) {
    Pay(me, Text(cost["currency"]), InstantPrice(me, chest));
  } else if (IsRunning(chest, now)) {
    return ChestWaits(chest, Code::NOT_READY);
  } else if (!IsStarted(chest)) {
    // A chest that is ready but not yet opened does not stand in the way; only a running one does.
    for (const auto& [number, other] : slots.Entries()) {
      if (IsRunning(other, now)) Refuse(Code::FORBIDDEN, "Another chest is being unlocked");
    }
    StartUnlocking(chest, now);
    return ChestWaits(chest, Code::READY);
  }
  // The slot is emptied, but chest still holds the old contents for the opening and the reply.
  slots.Set(slot, Value::Map());
  return ChestOpened(me, chest, OpenHeldChest(me, chest));
}

// Works on a clone, since ShowFullTimeIfLocked writes times into the chest it is given and the
// stored one must stay as it is.
Reply ChestAsItStands(Call& call, const Arguments& arguments) {
  Value chest = TimedSlots(call.Me())[std::to_string(Number(arguments.All()["chestSlotId"]))].Clone();
  ShowFullTimeIfLocked(chest, call.Me().Now());
  return HoldsChest(chest) ? ReplyWith({{"chest", chest}}) : Reply();
}

Reply UnlockFreeChest(Call& call, const Arguments&) {
  Player& me = call.Me();
  Value chest = FreeChest(me);
  if (!HoldsChest(chest)) RefuseMissingChest();
  if (IsRunning(chest, me.Now())) return ChestWaits(chest, Code::NOT_READY);
  // Must be emptied before RefillFreeChest, which leaves a filled slot alone. The next chest's
  // time starts now, not at the next request.
  SlotsOf(me, "freeChest").Set("1", Value::Map());
  RefillFreeChest(me);
  return ChestOpened(me, chest, OpenHeldChest(me, chest));
}

Reply UnlockStatChest(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  Value chest = ScoreChest(me);
  if (!HoldsChest(chest)) RefuseMissingChest();
  // The instance is optional, but if the client names one, it must be the chest now in the slot.
  if (arguments.Has("instanceId") && arguments.Text("instanceId") != Text(chest["ItemInstanceId"])) {
    RefuseMissingChest();
  }

  Value state = MapIn(chest, "CustomData");
  if (Number(state["points"]) < Number(state["targetPoints"]) || me.Now() < Number(state["startDate"])) {
    return ChestWaits(chest, Code::NOT_READY);
  }
  // Opened before the reset, because the stadium set below is meant for the next round.
  Items items = OpenHeldChest(me, chest);
  state.Set("points", 0);
  // Until this time AddScorePoints adds nothing, so the next round starts after a pause of
  // unlockTime.
  state.Set("startDate", me.Now() + DefinitionOfChest(me, Text(chest["ItemId"])).unlockTime);
  state.Set("stadium", me.Stadium().index);
  return ChestOpened(me, chest, items);
}

}  // namespace

// An opened chest leaves an empty map behind, which counts as no chest.
bool HoldsChest(const Value& slot) { return !slot.Entries().empty(); }

// An unknown id is an exception and not a refusal. The reference points into the game tables.
const SDK::ChestDefinition& DefinitionOfChest(const Player& player, std::string_view id) {
  const SDK::ChestDefinition* definition = player.tables.chestGameData.GetById(id);
  if (!definition) throw std::runtime_error(fmt::format("There is no chest {}", id));
  return *definition;
}

// Takes the lowest empty slot, and the chest lies there locked until UnlockChest starts it. If all
// slots are full, no chest is made and the result is false.
bool PutIntoFreeSlot(Player& player, const std::string& id) {
  Value slots = TimedSlots(player);
  for (std::int64_t slot = 1; slot <= Number(player.document["chestSlots"]["timedChest"]["size"]); ++slot) {
    if (HoldsChest(slots[std::to_string(slot)])) continue;
    slots.Set(std::to_string(slot), NewChest(player, DefinitionOfChest(player, id)));
    return true;
  }
  return false;
}

// Does nothing while a chest is there, so CatchUp can call it on every request without restarting
// the time. Unlike a timed chest, the new one starts running at once.
void RefillFreeChest(Player& player) {
  if (HoldsChest(FreeChest(player))) return;
  const std::vector<SDK::ChestDefinition>& definitions = player.tables.chestGameData.Chests();
  auto definition = std::ranges::find(definitions, "chest-free", &SDK::ChestDefinition::classId);
  if (definition == definitions.end()) return;
  Value chest = NewChest(player, *definition);
  StartUnlocking(chest, player.Now());
  SlotsOf(player, "freeChest").Set("1", chest);
}

void AddScorePoints(Player& player, std::int64_t points) {
  Value state = ScoreChest(player)["CustomData"];
  if (points <= 0 || !state.IsMap() || player.Now() < Number(state["startDate"])) return;
  // Points beyond the target are lost: at 8 of 10, a gain of 5 adds 2.
  Increase(state, "points", std::min(points, Number(state["targetPoints"]) - Number(state["points"])));
  state.Set("lastUpdated", player.Now());
}

// Gives a locked chest the times it would have if started now, without marking it as started.
// StartUnlocking sets them afresh later.
void ShowFullTimeIfLocked(const Value& slot, std::int64_t now) {
  if (HoldsChest(slot) && !IsStarted(slot)) SetUnlockTimes(slot, now);
}

NamedRequests ChestRequests() {
  return {{"UnlockChest", NamedRequest::Script, UnlockChest, ChestAsItStands},
          {"UnlockFreeChest", NamedRequest::Script, UnlockFreeChest},
          {"UnlockStatChest", NamedRequest::Script, UnlockStatChest}};
}

}  // namespace server
