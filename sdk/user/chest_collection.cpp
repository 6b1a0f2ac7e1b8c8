/*
 * Reads the three slot groups of a profile into tables of chests keyed by instance id, and looks
 * chests up by id or slot. The document numbers slots from 1, the chests from 0, and the shift
 * happens once, while reading. A new profile replaces the whole snapshot, but look-ups return
 * shared pointers, so a chest already handed out outlives it. Reading needs the running core,
 * whose offline mode decides what the free slots hold.
 */
#include "sdk/user/chest_collection.h"

#include <charconv>

#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::SDK {
namespace {

// {"size": 4, "chests": {"1": {...}, "2": {}}}. Without both keys it has no slots.
struct SlotGroup {
  std::int32_t size = 0;
  Value slots;

  explicit SlotGroup(const Value& group) {
    // Without a map of chests the size is not even read and stays 0, so the size check on timed
    // chests finds 0 and 0 and keeps quiet.
    if (group["chests"].IsMap() && Read(group, "size", size, EOnNotFound::Nothing)) slots = group["chests"];
  }
};

// "1" becomes 0 and "4" becomes 3. The whole text must be a number: "", "2a" and " 2" throw.
// INT32_MIN is refused because subtracting 1 from it would overflow.
std::int32_t SlotIndexOf(std::string_view number) {
  std::int32_t slot = 0;
  auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), slot);
  if (error != std::errc() || end != number.data() + number.size() || slot == INT32_MIN) {
    throw std::runtime_error(fmt::format("The chest slot [{}] is no number", number));
  }
  return slot - 1;
}

template <class C>
std::shared_ptr<C> ChestInSlot(const Value& slot) {
  // An empty map stands for a slot without a chest and gives null, which ReadChests skips.
  return slot.Entries().empty() ? nullptr : std::make_shared<C>(slot);
}

std::shared_ptr<Chest> FreeChestInSlot(const Value& slot) {
  // Offline the slot's content is ignored, so even an empty slot shows a chest.
  return RunningCore().Config().offlineMode ? Chest::CreateOfflineFreeChest() : ChestInSlot<Chest>(slot);
}

template <class C>
ChestsById<C> ReadChests(const SlotGroup& group, std::shared_ptr<C> (*chestInSlot)(const Value&)) {
  ChestsById<C> chests;
  for (const auto& [number, slot] : group.slots.Entries()) {
    // Parsed before the slot is looked at, so a bad number fails the reading even when its slot is
    // empty.
    std::int32_t index = SlotIndexOf(number);
    std::shared_ptr<C> chest = chestInSlot(slot);
    if (!chest) continue;
    chest->SetIndex(index);
    // Copied first because the order in which arguments are evaluated is not fixed: the id could
    // otherwise be read through a pointer that has already been moved away.
    std::string id = chest->ItemInstanceId();
    chests.Add(id, std::move(chest));
  }
  return chests;
}

template <class C>
Value DumpChests(const ChestsById<C>& chests) {
  Value dump = Value::Map();
  for (const std::shared_ptr<C>& chest : chests) dump.Set(chest->ItemInstanceId(), chest->ToDictionary());
  return dump;
}

std::shared_ptr<Chest> ChestWithId(const ChestsById<Chest>& chests, std::string_view instanceId) {
  const std::shared_ptr<Chest>* chest = chests.Find(instanceId);
  return chest ? *chest : nullptr;
}

// Each keeps its chest alive.
std::vector<std::shared_ptr<IUnlockable>> ProcessesOf(const ChestsById<Chest>& chests) {
  std::vector<std::shared_ptr<IUnlockable>> processes;
  // This shared_ptr constructor shares the ownership of the chest but points at the process inside
  // it. One made from the bare address would try to delete a member of the chest.
  for (const std::shared_ptr<Chest>& chest : chests) processes.emplace_back(chest, chest->UnlockData());
  return processes;
}

}  // namespace

// A wrong size is no failure, just a warning for the timed group. Empty slots count as entries:
// size 4 with the slots "1" and "2" logs "4 - 2", and both are still read.
ChestCollectionUserData::ChestCollectionUserData(const Value& chestSlots) {
  SlotGroup timed(chestSlots["timedChest"]);
  if (timed.size != std::ssize(timed.slots.Entries())) {
    Logger::LogWarning("chests size does not match chest contents: {} - {}", timed.size, timed.slots.Entries().size());
  }
  timedChests = ReadChests(timed, ChestInSlot<Chest>);
  freeChests = ReadChests(SlotGroup(chestSlots["freeChest"]), FreeChestInSlot);
  statChests = ReadChests(SlotGroup(chestSlots["statChest"]), ChestInSlot<StatChest>);
}

std::shared_ptr<Chest> ChestCollectionUserData::GetTimedChestByIndex(std::int32_t index) const {
  // A search through all timed chests, since the table is keyed by instance id and not by slot.
  auto found = std::ranges::find(timedChests, index, &Chest::Index);
  return found == timedChests.end() ? nullptr : *found;
}

Value ChestCollectionUserData::ToDictionary() const {
  return Value::Map({{"TimedChests", DumpChests(timedChests)},
                     {"FreeChests", DumpChests(freeChests)},
                     {"StatChest", DumpChests(statChests)}});
}

std::shared_ptr<Chest> ChestCollection::GetTimedChestById(std::string_view instanceId) const {
  return ChestWithId(TimedChests(), instanceId);
}

std::shared_ptr<Chest> ChestCollection::GetFreeChestById(std::string_view instanceId) const {
  return ChestWithId(FreeChests(), instanceId);
}

std::shared_ptr<StatChest> ChestCollection::GetStatChest() const {
  // With several stat chests the first one in the table is taken; null without any.
  return StatChests().Count() > 0 ? *StatChests().begin() : nullptr;
}

std::vector<std::shared_ptr<IUnlockable>> ChestCollection::GetTimedChests() const { return ProcessesOf(TimedChests()); }

// After the error the caller still gets a list, an empty one.
std::vector<std::shared_ptr<IUnlockable>> ChestCollection::GetFreeChests() const {
  if (FreeChests().Count() == 0) Logger::LogError("No free chests registered!");
  return ProcessesOf(FreeChests());
}

}  // namespace Kalvon::SDK
