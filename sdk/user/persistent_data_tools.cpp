/*
 * Changes a player's document in memory and takes such changes back. Adding and removing run
 * through the same helpers with a flag that turns the sign, and the larger operations, upgrading a
 * card or opening a chest, are put together from the single edits. Prices, levels and chest
 * contents are looked up in the loaded game data on each call, so that data must be there first.
 * Amounts are summed in 64 bits and brought back to 32 by Saturate.
 */
#include "sdk/user/persistent_data_tools.h"

#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::PersistentDataTools {
namespace {

// An edit and its revert are one operation, run forwards or backwards.
std::int64_t Signed(std::int32_t amount, bool backwards) { return backwards ? -std::int64_t{amount} : amount; }

void ModifyInventory(PersistentData& data, const ItemCollection& collection, bool remove) {
  for (const Item& item : collection.Items()) {
    // Signed widens the amount before it negates it, because the lowest 32-bit number has no
    // positive counterpart in 32 bits.
    std::int32_t amount = Saturate(Signed(item.amount, remove));
    if (item.type == "card") ModifyCardCount(data, item.id, amount);
    if (item.type == "currency") ModifyCurrency(data, item.id, amount);
  }
}

// The sizes are given as positive amounts; subtract turns 50 into -50 before it reaches
// ModifyCurrency.
void ModifyCurrencies(PersistentData& data, const CurrencyData::Amounts& currencies, bool subtract) {
  for (const auto& [code, size] : currencies) {
    std::int32_t amount = Saturate(Signed(size, subtract));
    Logger::Log("Modifying currency {} by {}", code, amount);
    ModifyCurrency(data, code, amount);
  }
}

// The card's new level; none when nothing was changed.
std::optional<std::int32_t> ChangeCardLevel(PersistentData& data, const std::string& card, bool revert) {
  // Everything that can refuse the change is looked up before the first edit, so a refusal leaves
  // the document as it was.
  CardStatus* status = data.cardCollection.collectedCards.Find(card);
  const CardGameData* definition = LoadedGameData().cardData.Data().Find(card);
  if (!status || !definition) {
    Logger::LogError("Couldn't {} card level, card not found: [{}]", revert ? "decrease" : "increase", card);
    return std::nullopt;
  }
  // The cost belongs to the level that is reached. Going from 3 to 4 asks for level 4, and
  // reverting from 4 asks for level 4 again, so both directions use the same amounts.
  const UpgradeRequirement* cost = definition->rarity->upgrade.GetUpgradeCost(status->level + (revert ? 0 : 1));
  if (!cost) return std::nullopt;

  // Experience is earned by an upgrade while currencies and cards are paid, hence revert here and
  // !revert below. A cost of 10 cards gives -10 on the way up and +10 on the way back.
  AddExperience(data, cost->experience, revert);
  ModifyCurrencies(data, cost->resourceCost.CurrencyById(), !revert);
  ModifyCardCount(data, card, Saturate(Signed(cost->cardCount, !revert)));
  // The pointer still holds: the card is owned, so ModifyCardCount has changed this same entry and
  // added none.
  status->level += revert ? -1 : 1;
  // Snapshots are ordered by this stamp, so the changed document ranks by the time of the change.
  data.timeStamp = {SignedInUser().PlayerClock().ServerTime()};
  return status->level;
}

// Chests are kept by instance id and not by slot, and whether the slot is free is not checked
// here. The document and the caller share the one chest, so a change made through the returned
// pointer shows in both.
std::shared_ptr<Chest> PutChest(PersistentData& data, const std::string& chestId, std::int32_t index) {
  std::shared_ptr<Chest> chest = Chest::CreateTimedChest(chestId);
  chest->SetIndex(index);
  data.chestCollectionUserData.timedChests.Add(chest->ItemInstanceId(), std::shared_ptr(chest));
  return chest;
}

}  // namespace

// An unknown chest is logged and gives an empty collection. A known one without contents for the
// current stadium gives an empty collection too, but silently.
ItemCollection GetChestRewards(std::string_view chestType) {
  const ChestGameData& chests = LoadedGameData().chestGameData;
  ItemCollection rewards;
  if (!chests.GetById(chestType)) {
    Logger::LogError("Couldn't find chest definition in gamedata, ID: {}", chestType);
  } else if (auto contents = chests.GetBundleContentDefinition(chestType, SignedInUser().CurrentStadiumIndex())) {
    for (const auto& entry : *contents) rewards.AddItem({entry.itemType, entry.itemId, Saturate(entry.quantity)});
  }
  return rewards;
}

void AddItemsToInventory(PersistentData& data, const ItemCollection& collection) {
  ModifyInventory(data, collection, false);
}

void RemoveItemsFromInventory(PersistentData& data, const ItemCollection& collection) {
  ModifyInventory(data, collection, true);
}

// Returns what the chest holds, which includes items of other types that the inventory has passed
// over.
ItemCollection AddChestContent(PersistentData& data, std::string_view itemId) {
  ItemCollection rewards = GetChestRewards(itemId);
  AddItemsToInventory(data, rewards);
  return rewards;
}

// The list is again the chest's full content, even where a card count stopped at 0 before all of
// it was taken.
ItemCollection RemoveChestContent(PersistentData& data, std::string_view itemId) {
  ItemCollection rewards = GetChestRewards(itemId);
  RemoveItemsFromInventory(data, rewards);
  return rewards;
}

void ModifyCardCount(PersistentData& data, const std::string& card, std::int32_t amount) {
  Logger::Log("Modifying card {} count by {}", card, amount);
  const CardGameData* definition = LoadedGameData().cardData.Data().Find(card);
  if (!definition) {
    Logger::LogError("Can't modify not defined card: {}", card);
  } else if (CardStatus* status = data.cardCollection.collectedCards.Find(card)) {
    // With 3 copies and an amount of -5 this gives -2; the error is logged and 0 is stored. The
    // entry stays in the collection at 0 copies, so the card still counts as owned and keeps its
    // level.
    std::int32_t copies = Saturate(std::int64_t{status->repetitions} + amount);
    if (copies < 0) {
      Logger::LogError("Substracting too many cards of {}: trying to substract {} from {}", card, amount,
                       status->repetitions);
    }
    status->repetitions = std::max(copies, 0);
  } else if (amount > 0) {
    // A card that is not owned yet starts at its lowest defined level, with the whole amount as
    // copies.
    data.cardCollection.collectedCards.Add(card, {card, definition->MinDefinedLevel(), amount});
  } else {
    Logger::LogError("Trying to substract more cards than current count");
  }
}

void ModifyCurrency(PersistentData& data, std::string_view currency, std::int32_t amount) {
  data.currency.ModifyCurrency(currency, amount);
}

void AddCurrency(PersistentData& data, const CurrencyData::Amounts& currencies) {
  ModifyCurrencies(data, currencies, false);
}

void SubstractCurrency(PersistentData& data, const CurrencyData::Amounts& currencies) {
  ModifyCurrencies(data, currencies, true);
}

void AddExperience(PersistentData& data, std::int32_t experience, bool revert) {
  UserProfileData& user = data.userProfile;
  // Signed makes the sum 64 bits wide, so it cannot overflow before it is limited. Taking 50 from
  // 30 ends at 0.
  user.experience = std::max(0, Saturate(user.experience + Signed(experience, revert)));
  // The level is derived from the new total and not counted up or down, so a revert lowers it as
  // well. When no level is found the old one stays.
  if (const auto* level = LoadedGameData().user.GetHighestLevel(user.experience)) user.experienceLevel = level->level;
}

void RevertAddExperience(PersistentData& data, std::int32_t experience) { AddExperience(data, experience, true); }

void AddSKillRating(PersistentData& data, std::int32_t amount, bool revert) {
  UserProfileData& user = data.userProfile;
  std::int64_t change = Signed(amount, revert);
  // This must be asked before the rating changes. At 100 with a highest of 100, a gain of 20 gives
  // 120 and 120; its revert finds them equal again and brings both back to 100.
  bool wasAtHighest = user.skillRating == user.maxSkillRatingReached;
  user.skillRating = Saturate(user.skillRating + change);
  // The limit comes before the highest rating is updated, so a negative value never gets there.
  if (user.skillRating < 0) {
    Logger::LogWarning("Skill rating decreased bellow 0, limiting the value to 0");
    user.skillRating = 0;
  }
  // The highest rating follows downwards too, so that a reverted gain leaves no trace.
  if (wasAtHighest || (change > 0 && user.skillRating > user.maxSkillRatingReached)) {
    user.maxSkillRatingReached = user.skillRating;
  }
}

UpgradeCardResult UpgradeCard(PersistentData& data, const std::string& card) {
  std::optional<std::int32_t> level = ChangeCardLevel(data, card, false);
  if (!level) return {.success = false, .card = card};
  // The level is already the new one, so the former is one less: a result of 4 means from 3 to 4.
  return {.success = true, .card = card, .fromLevel = *level - 1, .toLevel = *level};
}

bool RevertUpgradeCard(PersistentData& data, const std::string& card) {
  return ChangeCardLevel(data, card, true).has_value();
}

// Counts up from 0 to the first index without a chest: with 0, 1 and 3 taken it is 2. There is no
// upper limit, so with 0 to 3 taken it is 4.
std::shared_ptr<Chest> AddChest(PersistentData& data, const std::string& chestId) {
  std::int32_t index = 0;
  while (data.chestCollectionUserData.GetTimedChestByIndex(index)) ++index;
  std::shared_ptr<Chest> chest = PutChest(data, chestId, index);
  Logger::Log("Created chest {} in index {} instanceID {}", chestId, index, chest->ItemInstanceId());
  return chest;
}

std::shared_ptr<Chest> AddChestAtIndex(PersistentData& data, const std::string& chestId, std::int32_t index) {
  std::shared_ptr<Chest> chest = PutChest(data, chestId, index);
  Logger::Log("Creating chest: chest: {}, index: {} instanceId: {}", chestId, index, chest->ItemInstanceId());
  return chest;
}

void RemoveChest(PersistentData& data, std::int32_t index) {
  if (std::shared_ptr<Chest> chest = data.chestCollectionUserData.GetTimedChestByIndex(index)) {
    // The container is keyed by instance id, so the slot has to be turned into its chest first.
    data.chestCollectionUserData.timedChests.Remove(chest->ItemInstanceId());
  } else {
    Logger::LogError("Couldn't find chest of index : {}", index);
  }
}

// The chest is taken by value, which keeps it alive once the document has let go of it. Its id is
// read before the pointer moves into the result.
ChestUnlockResult OpenTimedChest(PersistentData& data, std::shared_ptr<Chest> chest) {
  data.chestCollectionUserData.timedChests.Remove(chest->ItemInstanceId());  // first: one that is gone gives nothing
  ChestUnlockResult result(ResponseCode::SUCCESS);
  result.rewards = AddChestContent(data, chest->ItemId());
  result.chest = std::move(chest);
  // shared_from_this throws unless a shared_ptr owns the document, so one on the stack cannot be
  // used here.
  result.status = UserProfileState(data.shared_from_this());
  return result;
}

// The contents are looked up again, so this takes back exactly what was given only while game data
// and stadium are the same. The chest that returns is made from its id and slot alone.
void RevertOpenTimedChest(PersistentData& data, const std::string& chestId, std::int32_t index) {
  ItemCollection rewards = RemoveChestContent(data, chestId);
  AddChestAtIndex(data, chestId, index);
  Logger::Log("Removed {}", rewards.ToHumanReadableString());
}

void SetCardDeck(PersistentData& data, std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot) {
  // A negative slot becomes a huge number in the cast, so at() refuses it just like one that is
  // too high.
  data.decks.decks.at(static_cast<std::size_t>(deckSlot)).at(static_cast<std::size_t>(cardSlot)) = std::move(cardId);
}

// The document counts decks from 1: index 0 is stored as 1.
void SetCurrentDeck(PersistentData& data, std::int32_t deckIndex) { data.userProfile.currentDeck = deckIndex + 1; }

}  // namespace Kalvon::SDK::PersistentDataTools
