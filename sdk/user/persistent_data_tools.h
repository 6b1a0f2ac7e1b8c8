#pragma once
// Edits of the signed-in player's document that the backend does not hear of, and their reverts. Run them through
// CurrentUserProfile::ExecuteUserAction. Decks and slots count from 0.

#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/persistent_data.h"

namespace Kalvon::SDK::PersistentDataTools {

// All that the chest holds for the player's stadium; nothing is drawn by chance.
ItemCollection GetChestRewards(std::string_view chestType);

// Cards and currencies; other items are passed over.
void AddItemsToInventory(PersistentData& data, const ItemCollection& collection);
void RemoveItemsFromInventory(PersistentData& data, const ItemCollection& collection);
ItemCollection AddChestContent(PersistentData& data, std::string_view itemId);
ItemCollection RemoveChestContent(PersistentData& data, std::string_view itemId);

void ModifyCardCount(PersistentData& data, const std::string& card, std::int32_t amount);   // never below 0
void ModifyCurrency(PersistentData& data, std::string_view currency, std::int32_t amount);  // also below 0
void AddCurrency(PersistentData& data, const CurrencyData::Amounts& currencies);
void SubstractCurrency(PersistentData& data, const CurrencyData::Amounts& currencies);

void AddExperience(PersistentData& data, std::int32_t experience, bool revert = false);
void RevertAddExperience(PersistentData& data, std::int32_t experience);
void AddSKillRating(PersistentData& data, std::int32_t amount, bool revert = false);

// Neither asks whether the player can pay. A card that is not owned, or has no such level, changes nothing.
UpgradeCardResult UpgradeCard(PersistentData& data, const std::string& card);
bool RevertUpgradeCard(PersistentData& data, const std::string& card);

std::shared_ptr<Chest> AddChest(PersistentData& data, const std::string& chestId);  // into the lowest free slot
std::shared_ptr<Chest> AddChestAtIndex(PersistentData& data, const std::string& chestId, std::int32_t index);
void RemoveChest(PersistentData& data, std::int32_t index);
ChestUnlockResult OpenTimedChest(PersistentData& data, std::shared_ptr<Chest> chest);
void RevertOpenTimedChest(PersistentData& data, const std::string& chestId, std::int32_t index);

// A deck or slot that the document does not have is an exception.
void SetCardDeck(PersistentData& data, std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot);
void SetCurrentDeck(PersistentData& data, std::int32_t deckIndex);

}  // namespace Kalvon::SDK::PersistentDataTools
